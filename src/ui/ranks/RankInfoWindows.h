// The contents of a RankRewardsRankEntry: RankSafeInfoWindowView for the safes and token limits of a rank,
// RankTownInfoWindowView for the benefits of a town level, and RankMeteorInfoWindowView for the possible contents of a
// meteor.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class LocalizedText;
class MeteorLevelEntry;
class Picture;
class SafeSlot;

class RankSafeInfoWindowView final : public Component {
  QORV_TYPE(RankSafeInfoWindowView, Component)
 public:
  RankSafeInfoWindowView();
  ~RankSafeInfoWindowView() override;

  void RefreshView(int32_t a_bandLevel, bool a_loadSafes);

 private:
  // Set by the .tree file.
  std::vector<Ref<SafeSlot>> m_safeViews;
  Ref<Label> m_requestAmountCommon;
  Ref<Label> m_requestAmountRare;
  Ref<Label> m_donateAmountCommon;
  Ref<Label> m_donateAmountRare;
  Ref<LocalizedText> m_requestsAllowedText;
};

class RankTownInfoWindowView final : public Component {
  QORV_TYPE(RankTownInfoWindowView, Component)
 public:
  RankTownInfoWindowView();
  ~RankTownInfoWindowView() override;

  void RefreshView(int32_t a_level, int32_t a_newPOIs);

 private:
  // Hides the line if a_num is 0 or less.
  static void SetNumText(int32_t a_num, const Ref<LocalizedText>& a_text);

  // Set by the .tree file.
  Ref<Label> m_levelText;
  Ref<LocalizedText> m_towerSlotText;
  Ref<LocalizedText> m_newWallsText;
  Ref<LocalizedText> m_newBuildingsText;
  Ref<LocalizedText> m_buildingHPText;
  Ref<LocalizedText> m_newPOIText;
  Ref<LocalizedText> m_newTowerPointsText;
  Ref<LocalizedText> m_newConstructionPointsText;
  Ref<SceneObject> m_guildAccessObject;
  Ref<SceneObject> m_newTowerZonesObject;
  Ref<SceneObject> m_bonusRewardGO;
  Ref<Picture> m_bonusRewardIcon;
};

class RankMeteorInfoWindowView final : public Component {
  QORV_TYPE(RankMeteorInfoWindowView, Component)
 public:
  RankMeteorInfoWindowView();
  ~RankMeteorInfoWindowView() override;

  void RefreshView(int32_t a_rarity);
  void ClearData();

 private:
  // Set by the .tree file.
  Ref<LocalizedText> m_meteorNameText;
  Ref<Picture> m_meteorImage;
  Ref<Label> m_artifactMinAmountText;
  Ref<Label> m_artifactMaxAmountText;
  Ref<SceneObject> m_meteorLevelParent;
  int32_t m_meteorLevelEntryTID = 0;

  std::vector<Ref<MeteorLevelEntry>> m_meteorLevelEntries;
};

}  // namespace qorv
