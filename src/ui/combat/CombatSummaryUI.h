// The summary of a battle: victory or defeat, stars, remaining time, change of rank, the units that fought, and the
// rewards, which open as safes or meteors. From here, the player returns home or tries again.
//
// FightSummary creates it after each battle and calls InitDisplay(). From then on, its animation clips call the
// Animator_ and Animation_ functions, and the player continues by tapping. Implemented in CombatSummaryUI.cpp,
// CombatSummaryRewards.cpp and CombatSummaryUnits.cpp.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/view/Color32.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "net/ServerActionManager.h"
#include "ui/flow/CombatMode.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class AnimationEventSoundBehavior;
class Animator;
class BattleResultPvP;
class CrateReward;
class Label;
class LocalizationText;
class LogSubSystem;
class LootRewardInfo;
class LootTableRewards;
class MeteorModelData;
class MeteorRewardEntry;
class Picture;
class PvPData;
class RankIconPanel;
class RankRewardsRankEntry;
class SafeModelSettings;
class SafeTemplate;
class SpecificSoundGroup;
class TapToContinueView;
class TownArmyList;
class UnitOffsetSettings;
class UnitTemplate;
enum class SafePrefabType : int32_t;
struct CombatCompletionState;

// The place for one unit of the army.
class UnitAttachPointInfo final : public Object {
  QORV_TYPE(UnitAttachPointInfo, Object)
 public:
  UnitAttachPointInfo() = default;

  SceneObject* AttachPoint() const { return m_attachPoint.Get(); }
  SceneObject* RadiationIconFX() const { return m_radiationIconFX.Get(); }
  SceneObject* RadiationFogFX() const { return m_radiationFogFX.Get(); }

 private:
  // Set by the .tree file.
  Ref<SceneObject> m_attachPoint;
  Ref<SceneObject> m_radiationIconFX;
  Ref<SceneObject> m_radiationFogFX;
};

// CombatSummaryUI has an event named OnDestroyed, so it cannot override the function of that name itself.
class CombatSummaryHooks : public Component {
  QORV_TYPE(CombatSummaryHooks, Component)
 public:
  void OnDestroyed() final { WhenDestroyed(); }

 protected:
  virtual void WhenDestroyed() = 0;
};

class CombatSummaryUI final : public CombatSummaryHooks, public IQorvUIFocus {
  QORV_TYPE(CombatSummaryUI, CombatSummaryHooks)
 public:
  static LogSubSystem& SubSys;

  CombatSummaryUI();
  ~CombatSummaryUI() override;

  Event<> GooApplied;  // raised after exhausted units have been tinted, even if there are none
  Event<> OnDestroyed;

  // a_startingRank and a_result are for attacks on other players. Each may be null.
  void InitDisplay(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army,
                   PvPData* a_startingRank, BattleResultPvP* a_result);
  void CloseUI();
  void CloseUI(bool a_force) override;  // the back key continues, like a tap
  bool IsActive() const;
  bool IsBGAnimatorStateActive(const std::string& a_state) const;
  void AddToRewards(LootTableRewards* a_rewards) { SetupRewards(a_rewards); }
  static bool IsCrateMeteor(const CrateReward* a_reward);

  // --- Taps ---
  void ClickContinueBtn();
  void ClickSafeButton();
  void ClickRetryButton();  // the button appears after the rewards have been displayed

  // --- Called by the animation clips ---
  void AllowClickToContinue(bool a_allows) { m_allowClickToContinue = a_allows; }
  void HideUI(bool a_showBlackScreen);
  void HideUnitAttachPoints();
  void Animator_InitAnimators();
  void Animator_ShowResults();
  void Animator_ShowUnits();
  void Animation_HideUnits();
  void Animator_AnimateUnits();
  void Animation_ShowRank();
  void Animation_HideRank();
  void ShowRankChange();
  void ShowELO(bool a_shows);
  Routine ScaleUpEloCR();
  void PlayELOGainSound();
  void PlayELOLossSound();
  void PlayStarRevealedSound(int32_t a_starNum);
  void Animation_PlayIntroSound();
  void Animation_PlaySafeDropSound();
  void Animation_ShowPvEReward();
  void Animation_ShowQuestSafe();
  void Animation_ShowTapToContinue();
  void Animator_TriggerRadiatedBackgrond();
  void Animator_TriggerRadiationIcons();
  void Animator_TriggerGooFog();
  void Animation_ApplyGooTintToUnits();

  void OnDisabled() override;

 protected:
  void WhenDestroyed() override;

 private:
  // --- Result and rank ---
  bool InitRankPanel();  // returns true if the player has reached a higher rank
  void SendSnapshot() const;
  void InitRatingTexts();
  void InitTitle(const TownArmyList* a_army);
  void InitForMode(const CombatCompletionState& a_state);
  void InitQuestPanel(const TownArmyList& a_army);
  void WarnOfFullInventory(const CombatCompletionState& a_state) const;
  void OnGetPvPData(const QVServiceClient::ServiceResponse* a_response);
  Enums::SURVIVALREWARDBAND RewardBand() const;
  // Sets a parameter or trigger as soon as the animator is ready.
  void SetWhenReady(const Ref<Animator>& a_animator, const char* a_parameter, bool a_value = true);
  Routine SetWhenReadyCR(Ref<Animator> a_animator, std::string a_parameter, bool a_value);
  Routine KeepDescriptionInPlaceCR();

  // --- Leaving ---
  bool DismissRankPanel();  // returns false if there is nothing else to display
  void ProcessRewardState();
  void ExitScreen(bool a_isRetry);
  Routine LeaveWhenLoadingScreenIsShownCR(bool a_isRetry);
  void Leave(bool a_isRetry);
  bool ShouldShowDefeatTips(bool a_isRetry) const;

  // --- Rewards ---
  void SetupRewards(LootTableRewards* a_rewards);
  void ShowNoRewards();
  void ShowSafes(const LootTableRewards& a_rewards);
  void ShowGold(const LootTableRewards& a_rewards);  // of attacks on other players
  void ShowNumberOfPrizes();
  void ShowCrates(const CrateReward* a_chosen);  // may be null
  void CrateRewardsRetrieved(LootTableRewards* a_rewards, CrateReward* a_reward);
  void ShowSafe(const SafeTemplate& a_kind);
  void Setup3DSafeView(SafePrefabType a_type);
  void Setup3DMeteorView();
  Routine PreloadMeteorScreenCR();
  void InstanceSkunk();
  void InstanceCanNotCollect();

  // --- Units ---
  struct ShownUnit {
    ShownUnit(int32_t a_id, Ref<UnitOffsetSettings> a_model) : id(a_id), model(std::move(a_model)) {}

    int32_t id;
    Ref<UnitOffsetSettings> model;
    Ref<UnitAttachPointInfo> point;  // null for units of a quest
    // Original state, for returning the model to its pool.
    std::vector<std::pair<Ref<SceneObject>, int>> layers;
    Vector3 shadowPosition;
    std::string shadowLayer;
  };
  void SetAttackingUnitModels(const TownArmyList& a_army);
  void SetArmyModels(const TownArmyList& a_army);
  void SetQuestModels(const TownArmyList& a_army);
  static UnitOffsetSettings* MakeModel(const UnitTemplate& a_unit, SceneObject* a_parent);
  void AttachUnitToPoint(ShownUnit a_unit, SceneObject* a_point, bool a_isQuest);
  void ReturnUnits();
  std::vector<const ShownUnit*> RadiatedUnits() const;
  Routine CelebrateCR(bool a_isRankUp);
  Routine PlayIdleCR(Ref<Animator> a_animator);

  // Set by the .tree file: the screen and its panels.
  Ref<SceneObject> m_rootViewGO;
  Ref<Animator> m_animator;
  Ref<TapToContinueView> m_clickContinuePrompt;
  Ref<Label> m_victoryTitleText;
  Ref<Label> m_defeatTitleText;
  std::vector<Ref<SceneObject>> m_stars;
  std::vector<Ref<SceneObject>> m_unitPlatforms;
  std::vector<Ref<UnitAttachPointInfo>> m_attachPointInfos;  // the front row comes first
  Ref<SceneObject> m_unitAttachPointQuest;
  Ref<SceneObject> m_secondaryUnitAttachPointQuest;
  Ref<Label> m_timeRemainingText;
  Ref<SceneObject> m_blackScreenObject;
  Ref<SceneObject> m_buttonsParentObject;
  Ref<Animator> m_bgAnimator;
  Ref<Animator> m_resultsAnimator;
  Ref<Animator> m_unitsAttachPointsAnimator;
  Ref<Animator> m_questUnitsAttachPointsAnimator;
  Ref<Animator> m_questPanelAnimator;
  Ref<Animator> m_rankAnimator;
  Ref<Animator> m_rewardsAnimator;
  Ref<Animator> m_rankUpUnitsAnimator;
  Ref<SceneObject> m_playerELOObj;
  Ref<Label> m_playerELOText;
  Ref<Label> m_playerELOChangeText;
  Ref<Label> m_newRankText;  // part of the change that comes from the new rank
  Color32 ELOIncreaseColor{8, 255, 0};
  Color32 ELODecreaseColor{255, 0, 0};
  Ref<SceneObject> m_retryButtonGO;
  Ref<Label> m_tokenGoldRewardValueText;
  Ref<Picture> m_safeCardImage;  // background, by rarity
  Ref<Label> m_safeNameText;
  Ref<Label> m_noRewardText;
  Ref<Label> m_questDescriptionText;
  Ref<SceneObject> m_retryQuestButton;
  Ref<RankIconPanel> m_rankIconView;
  Ref<RankRewardsRankEntry> m_rankUnits;
  float m_waitTimeToCelebrateRankUp = 2;  // seconds
  float m_waitTimeToCelebrate = 1;
  float m_waitTimeBetweenCelebrates = 0.25f;
  float m_eloScaleTime = 0.25f;
  float m_waitToShowEloTime = 1;

  // Set by the .tree file: rewards and sounds.
  Ref<AnimationEventSoundBehavior> m_animationSound;
  std::string m_questVictoryIntroSound;
  std::string m_questDefeatIntroSound;
  std::string m_victoryIntroSound;
  std::string m_defeatIntroSound;
  Ref<SpecificSoundGroup> m_starRevealedSound;
  Ref<SpecificSoundGroup> m_eloGainRevealedSound;
  Ref<SpecificSoundGroup> m_eloLossRevealedSound;
  Ref<SpecificSoundGroup> m_safeDropSound;
  Ref<SafeModelSettings> m_safeModelData;
  Ref<SceneObject> m_scaleableSafeNode;
  Ref<SceneObject> m_safeNode;
  Ref<SceneObject> m_doorNode;
  Ref<SceneObject> m_lockNode;
  Ref<MeteorModelData> m_meteorData;
  Ref<MeteorRewardEntry> m_meteorNodeA;
  Ref<MeteorRewardEntry> m_meteorNodeB;
  Ref<MeteorRewardEntry> m_meteorNodeC;
  Ref<MeteorRewardEntry> m_meteorNodeD;
  Ref<LocalizationText> m_safeSlotsFullText;
  int32_t m_skunkUnitTID = 0;
  Ref<SceneObject> m_skunkAnchorPoint;
  std::string m_skunkTriggerName;
  int32_t m_cannotCollectTID = 0;
  Ref<SceneObject> m_cannotCollectAnchorPoint;

  Ref<LocalizationText> m_pveSuccessText;
  Ref<LocalizationText> m_pvpSucessText;
  Ref<LocalizationText> m_pveFailText;
  Ref<LocalizationText> m_pvpFailText;
  Ref<LocalizationText> m_noSafeRewardText;
  Ref<LocalizationText> m_noMeteorsRewardText;
  Ref<LocalizationText> m_noCratesRewardText;
  Ref<LocalizationText> m_noRewardsText;

  bool m_isVictory = false;
  bool m_isUndelivered = false;
  bool m_hasRankUpdate = false;
  bool m_isQuest = false;
  CombatMode m_combatType = CombatMode::SUPPLYRUN;
  Ref<PvPData> m_startingRank;
  Ref<BattleResultPvP> m_rankChange;
  bool m_locksmithWasFull = false;
  bool m_showNewRankUnits = false;
  bool m_rankDismissed = false;
  bool m_allowClickToContinue = false;
  bool m_showGoldAfterExit = false;
  Ref<ServerActionManager::PendingVTSRequestContainer> m_getPvPDataRequest;
  Ref<Animator> m_unitAnimator;  // of the visible row of units

  std::vector<ShownUnit> m_attachedUnits;

  bool m_hasSafeReward = false;
  int32_t m_safeCount = 0;
  std::vector<Ref<LootRewardInfo>> m_rewardInfos;  // opened before the player leaves
  bool m_isRadiated = false;                       // true if the rewards are meteors
  SafePrefabType m_rewardType{1};                  // of the rarest crate
  Enums::RARITY m_rewardRarity = Enums::RARITY::NONE;
  int32_t m_postCombatGoldReward = 0;  // displayed separately
  BarHold m_heldBars;                  // held from the request of the rewards until the player leaves
  bool m_showNoReward = false;
  bool m_awaitsCrates = false;
  bool m_isRewardDue = false;  // Animation_ShowPvEReward has been called
  bool m_showCannotCollect = false;
  Ref<UnitOffsetSettings> m_skunkInstance;
  Ref<SceneObject> m_cannotCollectInstance;
  RoutineHandle m_meteorPreload;  // taps are ignored while it is running
};

// Forwards calls from the animation of the units to CombatSummaryUI.
class CombatSummaryUnitsAnimationHelper final : public Component {
  QORV_TYPE(CombatSummaryUnitsAnimationHelper, Component)
 public:
  CombatSummaryUnitsAnimationHelper() = default;

  void Animator_TriggerRadiationIcons();
  void Animator_TriggerGooFog();
  void Animator_ApplyGooTintToUnits();

 private:
  // Set by the .tree file.
  Ref<CombatSummaryUI> m_parentCombatSummary;
};

}  // namespace qorv
