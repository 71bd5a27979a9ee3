// Newspaper entry for the last attack on the player's town.
#pragma once

#include <vector>

#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class BattleRecordPvP;
class ImageSwapper;
class Label;

class DefenseLogNewsEntry final : public NewspaperEntry {
  QORV_TYPE(DefenseLogNewsEntry, NewspaperEntry)
 public:
  DefenseLogNewsEntry();
  ~DefenseLogNewsEntry() override;

  bool Init() override;
  void OnClicked() override;
  void SetPVPMessage();
  void OnPVPMessagesRetrieved();

  void OnCreated() override;

 private:
  // Set by the .tree file. Each may be null.
  Ref<SceneObject> m_logTransform;
  Ref<SceneObject> m_noLogTransform;
  Ref<Label> m_attackerNameTxt;
  Ref<Label> m_attackerLevelTxt;
  Ref<Label> m_attackerELOTxt;
  Ref<Label> m_eloDeltaTxt;
  Ref<SceneObject> m_msgParent;
  Ref<Label> m_msgTxt;
  std::vector<Ref<ImageSwapper>> m_stars;

  Ref<BattleRecordPvP> m_displayingRecord;
  bool m_foundCustomPVPMessage = true;
};

}  // namespace qorv
