// A unit or tower in the reward summary of SafeOpenUI: portrait, rarity, level, and progress to the next level.
#pragma once

#include <cstdint>
#include <string>

#include "ui/army/TokenView.h"

namespace qorv {

class Label;
struct LevelProgress;

class RewardSummaryUnitPanel final : public TokenView {
  QORV_TYPE(RewardSummaryUnitPanel, TokenView)
 public:
  RewardSummaryUnitPanel();
  ~RewardSummaryUnitPanel() override;

  bool ShowName = false;

  // If the data is null, the panel stays empty.
  void LoadCitizenData(Ref<CitizenData> a_citizen, bool a_isNew);
  void LoadDefenseTowerData(Ref<DefenseTowerUnitData> a_tower, bool a_isNew);
  void UpdateCitizenData(const CitizenData& a_citizen);
  void UpdateTokenAmount(int32_t a_tokenCount);
  void SetLevelProgressBars(const LevelProgress& a_progress);

  void SetAsNew();
  void EnableNewObject(bool a_enable);
  void SetRarityBGActive(bool a_active);
  void SetRarity(Enums::RARITY a_rarity);
  void ClearLevelUpTag();
  UnitTemplate* GetCitizenTemplate() const;  // null for towers
  void ClearData();

  void OnDestroyed() override { ClearData(); }

 private:
  void ShowLevel(int32_t a_level);
  void ShowRaised(bool a_starts);
  LevelProgress Progress() const;

  // Set by the .tree file.
  Ref<Picture> m_commonBG;
  int32_t m_newGOTID = 0;
  Ref<SceneObject> m_newGOParent;
  Ref<SceneObject> m_levelRootGO;
  Ref<Label> m_levelData;
  Ref<Label> m_levelProgressTF;
  Ref<Picture> m_levelFillImage;
  Ref<SceneObject> m_levelUpAvailableTag;
  Ref<SceneObject> m_gooBuildingPortrait;

  Ref<CitizenData> m_CitizenData;
  Ref<DefenseTowerUnitData> m_TowerData;
  Ref<SceneObject> m_newObject;
  bool m_isNew = false;
};

}  // namespace qorv
