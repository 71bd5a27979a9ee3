// One reward in the summary of SafeOpenUI. A tap on a unit or tower opens its details.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class LootTableReward;
class Picture;
class ResourceReward;
class RewardSummaryCrystalInfoPanel;
class RewardSummaryUnitPanel;
class UnitTokenReward;

class RewardSummaryEntry final : public Component {
  QORV_TYPE(RewardSummaryEntry, Component)
 public:
  RewardSummaryEntry();
  ~RewardSummaryEntry() override;

  void Init(Ref<LootTableReward> a_reward);
  void SetFakeResourceData(Ref<ResourceReward> a_reward, int32_t a_amount);
  void RefreshView();
  void ResetHidden();
  void UpdateLevelProgress();
  void Clear();

  void TriggerTokenAnimation();  // called when the fade-out starts: tokens fly to the arsenal
  void OnExit();                 // called when the screen closes in the player's town: adds a new citizen
  void ShowDetails();
  void Animator_SwapTokenBackIcon();

 private:
  void ShowUnit(UnitTokenReward& a_reward);

  // Set by the .tree file.
  Ref<SceneObject> m_resourceGO;
  Ref<Picture> m_resourceRewardImage;
  Ref<SceneObject> m_unitGO;
  Ref<RewardSummaryUnitPanel> m_unitView;
  Ref<RewardSummaryCrystalInfoPanel> m_crystalInfoPanel;
  Ref<Label> m_rewardQuantity;
  Ref<Label> m_overflowValue;  // gold for surplus tokens
  Ref<SceneObject> m_overflowAmountGO;

  Ref<LootTableReward> m_lootTableReward;
};

}  // namespace qorv
