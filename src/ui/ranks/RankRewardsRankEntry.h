// One row of what ranks, town levels and meteors bring. Of a rank it shows the units and towers that it unlocks, or its
// safes. The summary of a battle shows the units of a new rank with it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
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

  // a_parent: the list that it is a part of; may be none.
  void RefreshView(int32_t a_bandLevel, RankRewardsDetailsUI* a_parent, bool a_unitView);
  int32_t BandLevel() const { return m_bandLevel; }
  bool IsUnitView() const { return m_unitView; }

  void OnSafeButton(bool a_safeView);

  // Units before towers, then by rank, cost and name; cleared ones between both.
  static int Compare(const Ref<RankRewardsTokenEntry>& a_left, const Ref<RankRewardsTokenEntry>& a_right);

 private:
  void UpdateTabType();
  void ShowRank();
  void ShowUnits();
  RankRewardsTokenEntry* NextTile(size_t a_index);

  // Set in the tree.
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
  Ref<SceneObject> m_noUnitsGO;  // in their place where a rank brings none
  Ref<SceneObject> m_citizenViewParent;
  Ref<SceneObject> m_towerViewParent;
  int32_t m_rankUnitViewTID = 0;

  std::vector<Ref<RankRewardsTokenEntry>> m_unitViews;
  Ref<RankRewardsDetailsUI> m_parent;
  int32_t m_bandLevel = 0;
  bool m_unitView = true;
};

}  // namespace qorv
