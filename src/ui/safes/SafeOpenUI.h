// The reveal of what safes, crates and other wins hold: one reward after the other, safe after safe, with a summary at
// the end. Every screen that hands out more than a single resource opens it. Its animation leads it.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/hud/BarHold.h"
#include "ui/safes/RevealedReward.h"
#include "ui/safes/SafeModelSettings.h"

namespace qorv {

class AnimationEventSoundBehavior;
class Animator;
class FadeGroup;
class Label;
class LootRewardInfo;
class LogSubSystem;
class LootTableReward;
class LootTableRewards;
class OpenedSafe;
class Picture;
class RankIconPanel;
class ResourceShowerSettings;
class SafeOpenRewardSummaryPanel;
class SafeOpenRewardsPanel;
class TexturePicture;

class SafeOpenUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(SafeOpenUI, Component)
 public:
  using PrefabType = SafePrefabType;
  using Rewards = std::vector<Ref<LootRewardInfo>>;

  static LogSubSystem& SubSys;
  static constexpr const char* REMAINING_REWARDS_NEXT_TOKEN_TRIGGER_NAME = "tNextToken";
  static constexpr const char* REMAINING_REWARDS_NEXT_TOKEN_RARITY_INT_NAME = "nNextTokenRarity";

  SafeOpenUI();
  ~SafeOpenUI() override;

  // a_forcedPvPBand: the rank that is shown; none below 1. a_closedCallback may be empty.
  static void OpenSafeOpen(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate,
                           std::function<void()> a_closedCallback, PrefabType a_type, int32_t a_forcedPvPBand);
  // a_triggerCallbackEarly: when the exit begins, not when it is over.
  static void OpenSafeOpen(Ref<LootRewardInfo> a_reward, std::function<void()> a_closedCallback,
                           bool a_triggerCallbackEarly, PrefabType a_type, int32_t a_forcedPvPBand);
  // a_noGold: gold is passed over. a_skipClose: the caller closes the screen.
  static void OpenSafeOpen(Rewards a_rewardInfos, std::function<void()> a_closedCallback, bool a_triggerCallbackEarly,
                           PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand, bool a_noGold, bool a_skipClose);
  // The safe alone, while the server still works out what it holds.
  static void OpenSafePreview(PrefabType a_type);
  // At once; whoever waits for its end is told.
  static void CloseSafeOpen();
  static bool IsOpen();
  // In which tokens come that were in none.
  static PrefabType CrateFor(const LootTableRewards& a_rewards);

  static Event<bool> OnOpened;         // false: closed
  static Event<bool> OnFadeInOutPeak;  // true: of the fade in
  static Event<bool> OnFadeOutBegin;
  static Event<int32_t> OnUnitDisplayed;  // the template of the unit or tower

  void Show(Rewards a_rewardInfos, std::function<void()> a_closedCallback, bool a_triggerCallbackEarly,
            PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand, bool a_noGold, bool a_skipClose);
  void CloseUI(bool a_force) override;

  // Called by the animation.
  void Animator_UpdateCrateAssets();
  void Animator_SetupNextReward();
  void Animator_SwapCrates();
  void Animator_OnFadeInPeak();
  void Animator_OnFadeOutPeak();
  void Animator_OnFadeOutBegin();
  void Animator_DecrementRewardCounter();
  void Animator_TriggerRewardIncrease();
  void Animator_ClearTapForNextStepTrigger();
  void Animator_ShowTapToContinue();
  void Animator_HideTapToContinue();
  void Animator_AllowTapToExit();
  void Animator_DisallowTapToExit();
  void Animator_CreateDMBadge(int32_t a_index);
  void Animator_OnClick();  // a tap, too
  void Animator_OnExit();
  void Animator_SwapTokenBackIcon();
  void Animator_DMBoosterAnimComplete();
  void Animator_TriggerSafeVolumeLightFX();
  void Animator_ClearVolumeLight();
  void Animator_ShowShadow();
  void Animator_HideShadow();
  void Animator_CreateSummaryPanel();
  void Animator_HideSummaryPanel();
  void Animator_TriggerSafeRevealSound();
  void Animator_TriggerSafeDoorOpenSound();
  void Animator_TriggerSafeExitSound();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static SafeOpenUI* Open();  // may be none

  // --- The safe ---
  void SetupSafeView(PrefabType a_type, bool a_preview);
  void ShowSafeLevel();
  Ref<LootRewardInfo> GetNextCrate();
  void SpawnNextCrate();

  // --- Its rewards ---
  LootTableReward* FindNextReward();  // from m_currentRewardIndex on; may be none
  bool ShowReward(LootTableReward& a_reward);
  bool IsSkipped(LootTableReward* a_reward) const;
  std::vector<Ref<LootTableReward>> CoveredRewards() const;  // after the one at m_currentRewardIndex, of all safes
  void SetNextTokenRarity();
  Routine TriggerRewardIncreaseWhenReady();

  // --- The end ---
  void ExitAnimationSequence();
  void HandleSkipClose();
  void RunClosedCallback();  // once in each opening
  void DestroySummaryPanel();

  // Set in the tree.
  Ref<Animator> m_animator;
  Ref<SafeOpenRewardsPanel> m_rewardView;
  Ref<SceneObject> m_numRewardBaseGO;
  Ref<Label> m_numRewards;
  Ref<Label> m_rewardValueAdded;
  Ref<FadeGroup> m_rewardValueAddedCanvasGroup;
  Ref<SceneObject> m_rewardValueAddedStartPos;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Ref<Animator> m_tapToContinueAnimator;
  Ref<SceneObject> m_collectRewardsPanel;
  Ref<FadeGroup> m_collectRewardsPanelCG;
  int32_t m_summaryPanelTID = 0;
  Ref<SceneObject> m_summaryPanelAnchor;
  Ref<SceneObject> m_rewardCountPanelTrans;
  Vector2 m_positionScaleRatio{0, 2.5f};
  Ref<AnimationEventSoundBehavior> m_animationSound;
  Ref<Picture> m_crateNumberImage;
  Ref<Label> m_crateNumberText;
  Ref<SceneObject> m_crateLevelGO;
  Ref<Label> m_crateLevelValueText;
  Ref<RankIconPanel> m_cratePvPRankIcon;
  Ref<Label> m_safeName;
  Ref<TexturePicture> m_unitRenderTexture;
  Ref<SafeModelSettings> m_safeModelData;
  Ref<SceneObject> m_scaleableSafeNode;
  Ref<SceneObject> m_safeShadow;
  Ref<SceneObject> m_safeNode;
  Ref<SceneObject> m_doorNode;
  Ref<SceneObject> m_lockNode;
  Ref<Animator> m_remainingRewardsAnimator;
  std::vector<int32_t> m_dmBages;  // templates of the badges, in their order
  Ref<SceneObject> m_dmBadgesAnchor;

  Rewards m_totalRewards;  // the safes that still wait
  Ref<LootRewardInfo> m_currentReward;
  int32_t m_currentRewardIndex = 0;  // of the next one
  bool m_counterDecremented = false;
  bool m_rewardIncreased = false;
  bool m_isCardOut = false;
  const Ref<OpenedSafe> m_safe;
  RevealedReward m_reward;
  bool m_canAdvance = false;
  bool m_isFadedIn = false;  // others have hidden themselves
  bool m_previewed = false;  // a safe was shown; stays set, so a closed screen cannot be used again
  std::function<void()> m_closedCallback;
  bool m_triggerCallbackEarly = false;
  bool m_isPvE = false;
  bool m_noGold = false;
  bool m_skipClose = false;
  int32_t m_forcedPvPBand = -1;
  bool m_summaryShown = false;  // the exit has begun
  bool m_dmBoosterShown = false;
  bool m_dmBoosterAnimComplete = false;
  bool m_isExitingReward = false;  // a tap goes to the next one at once
  std::vector<Ref<LootTableReward>> m_rewardsToAddToSummary;
  Ref<SafeOpenRewardSummaryPanel> m_summaryPanel;
  BarHold m_heldBars;  // those at the top count afterwards
};

}  // namespace qorv
