// The screen that reveals the contents of safes, crates and other rewards one by one, followed by a summary. Its
// animation controls the sequence by calling the Animator_ methods. Meteors have their own screen (OpenMeteorUI).
//
//   SafeOpenUI::OpenSafePreview(safe->OpenSafePrefabType);  // while the server determines the rewards
//   SafeOpenUI::OpenSafeOpen(rewards, safe, onClosed, safe->OpenSafePrefabType, -1);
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

  // a_forcedPvPBand: the rank to show, or -1 for none. a_closedCallback may be empty.
  static void OpenSafeOpen(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate,
                           std::function<void()> a_closedCallback, PrefabType a_type, int32_t a_forcedPvPBand);
  // a_triggerCallbackEarly: run the callback when the exit animation starts instead of when it ends.
  static void OpenSafeOpen(Ref<LootRewardInfo> a_reward, std::function<void()> a_closedCallback,
                           bool a_triggerCallbackEarly, PrefabType a_type, int32_t a_forcedPvPBand);
  // a_noGold: skip gold. a_skipClose: the caller closes the screen.
  static void OpenSafeOpen(Rewards a_rewardInfos, std::function<void()> a_closedCallback, bool a_triggerCallbackEarly,
                           PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand, bool a_noGold, bool a_skipClose);
  // Shows the closed safe until OpenSafeOpen is called with its rewards.
  static void OpenSafePreview(PrefabType a_type);
  static bool IsPreviewOpen();
  // Closes the screen without an animation and runs its callback.
  static void CloseSafeOpen();
  static bool IsOpen();
  // Chooses the type of safe to show for rewards without a safe, by the highest rarity of their tokens.
  static PrefabType CrateFor(const LootTableRewards& a_rewards);

  static Event<bool> OnOpened;            // false when it closes
  static Event<bool> OnFadeInOutPeak;     // true after the fade-in, false after the fade-out
  static Event<bool> OnFadeOutBegin;      // always false
  static Event<int32_t> OnUnitDisplayed;  // template id of the unit or tower

  void Show(Rewards a_rewardInfos, std::function<void()> a_closedCallback, bool a_triggerCallbackEarly,
            PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand, bool a_noGold, bool a_skipClose);
  void CloseUI(bool a_force) override;

  // Callbacks for the animation, which does not use all of them.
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
  void Animator_OnClick();  // called when the player taps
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
  static SafeOpenUI* Open();  // may be null

  // --- Current safe ---
  void SetupSafeView(PrefabType a_type, bool a_preview);
  void ShowSafeLevel();
  Ref<LootRewardInfo> GetNextCrate();
  void SpawnNextCrate();

  // --- Rewards ---
  LootTableReward* FindNextReward();  // starts at m_currentRewardIndex; may return null
  bool ShowReward(LootTableReward& a_reward);
  bool IsSkipped(LootTableReward* a_reward) const;
  std::vector<Ref<LootTableReward>> CoveredRewards() const;  // those after m_currentRewardIndex, in all safes
  void SetNextTokenRarity();
  Routine TriggerRewardIncreaseWhenReady();

  // --- Exit ---
  void ExitAnimationSequence();
  void HandleSkipClose();
  void RunClosedCallback();  // at most once per opening
  void RemoveModel();        // at most once, because the next reveal may already show its own
  void DestroySummaryPanel();

  // Set by the .tree file.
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
  std::vector<int32_t> m_dmBages;  // template ids of the booster badges
  Ref<SceneObject> m_dmBadgesAnchor;

  Rewards m_totalRewards;  // safes that are not opened yet
  Ref<LootRewardInfo> m_currentReward;
  int32_t m_currentRewardIndex = 0;  // of the next reward in m_currentReward
  bool m_counterDecremented = false;
  bool m_rewardIncreased = false;
  bool m_isCardOut = false;
  const Ref<OpenedSafe> m_safe;
  RevealedReward m_reward;
  bool m_canAdvance = false;
  bool m_isFadedIn = false;  // other screens are hidden
  bool m_hasModel = true;    // RemoveModel was not called yet
  bool m_previewed = false;  // never reset: the screen must be destroyed when it closes
  std::function<void()> m_closedCallback;
  bool m_triggerCallbackEarly = false;
  bool m_isPvE = false;
  bool m_noGold = false;
  bool m_skipClose = false;
  int32_t m_forcedPvPBand = -1;
  bool m_summaryShown = false;  // the exit animation has started
  bool m_dmBoosterShown = false;
  bool m_dmBoosterAnimComplete = false;
  bool m_isExitingReward = false;  // a tap skips to the next reward
  std::vector<Ref<LootTableReward>> m_rewardsToAddToSummary;
  Ref<SafeOpenRewardSummaryPanel> m_summaryPanel;
  BarHold m_heldBars;  // prevents the top bar from showing gains until the screen closes
};

}  // namespace qorv
