// A row of RankRewardsDetailsUI for a rank, a town level or a meteor. For a rank it shows either the unlocked units and
// towers or the safes. Also used without a list, for the new units in the summary of a battle.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class LocalizedText;
class RankIconPanel;
class RankMeteorInfoWindowView;
class RankRewardsDetailsUI;
class RankRewardsTokenEntry;
class RankSafeInfoWindowView;
class RankTownInfoWindowView;
class Shadow;
class Toggle;

class RankRewardsRankEntry final : public Component {
  QORV_TYPE(RankRewardsRankEntry, Component)
 public:
  RankRewardsRankEntry();
  ~RankRewardsRankEntry() override;

  // a_parent is null if the row is not part of a list.
  void RefreshView(int32_t a_bandLevel, RankRewardsDetailsUI* a_parent, bool a_unitView);
  int32_t BandLevel() const { return m_bandLevel; }
  bool IsUnitView() const { return m_unitView; }

  void OnSafeButton(bool a_safeView);

  // Sorts units before towers, then by rank, cost (only units) and name. Cleared entries are sorted between units and
  // towers.
  static int Compare(const Ref<RankRewardsTokenEntry>& a_left, const Ref<RankRewardsTokenEntry>& a_right);

 private:
  void UpdateTabType();
  void ShowRank();
  void ShowUnits();
  RankRewardsTokenEntry* NextTile(size_t a_index);

  // Set by the .tree file.
  Ref<RankIconPanel> m_rankIcon;
  Ref<LocalizedText> m_rankFlavorText;
  Ref<LocalizedText> m_safeViewToggleText;
  Ref<Shadow> m_safeViewToggleTextOutline;
  Color m_safeViewToggleTextOutlineColorTokens;
  Color m_safeViewToggleTextOutlineColorSafes;
  Ref<Toggle> m_unitToggle;
  Ref<RankSafeInfoWindowView> m_safeView;
  Ref<RankTownInfoWindowView> m_townView;
  Ref<RankMeteorInfoWindowView> m_meteorView;
  Ref<SceneObject> m_rankUnitViewParent;
  Ref<SceneObject> m_noUnitsGO;  // visible if the rank unlocks no units or towers
  Ref<SceneObject> m_citizenViewParent;
  Ref<SceneObject> m_towerViewParent;
  int32_t m_rankUnitViewTID = 0;

  std::vector<Ref<RankRewardsTokenEntry>> m_unitViews;
  Ref<RankRewardsDetailsUI> m_parent;
  int32_t m_bandLevel = 0;
  bool m_unitView = true;
};

}  // namespace qorv
