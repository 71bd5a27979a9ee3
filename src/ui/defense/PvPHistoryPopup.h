// The stars of the latest attacks and defences, from which the averages are calculated.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;

class DefenseHistoryEntry final : public Component {
  QORV_TYPE(DefenseHistoryEntry, Component)
 public:
  DefenseHistoryEntry();
  ~DefenseHistoryEntry() override;

  void Init(int32_t a_stars);

 private:
  // Set by the .tree file.
  Ref<Label> m_starText;
};

class PvPHistoryPopup final : public Component {
  QORV_TYPE(PvPHistoryPopup, Component)
 public:
  PvPHistoryPopup();
  ~PvPHistoryPopup() override;

  void Show(bool a_show);

  void OnEnabled() override;

 private:
  using Entries = std::vector<Ref<DefenseHistoryEntry>>;
  void AddEntries(const std::vector<int32_t>& a_stars, const Ref<SceneObject>& a_parent, Entries& a_entries);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Label> m_attackStarAvgText;
  Ref<Label> m_defenseStarAvgText;
  int32_t m_defenseHistoryEntryTID = 0;
  Ref<SceneObject> m_historyAttackEntryParent;
  Ref<SceneObject> m_historyDefenseEntryParent;

  Entries m_attackHistoryEntries;
  Entries m_defenseHistoryEntries;
};

}  // namespace qorv
