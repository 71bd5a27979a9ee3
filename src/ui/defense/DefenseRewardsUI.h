// The defence screen. One tab displays the average stars of the player's attacks and defences, the crates for them, and
// the time until the next crate. The other tab is the log of attacks (DefenseLogPanel). The screen is created each time
// it is opened.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "net/QVServiceClient.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Animator;
class Button;
class CrateData;
class DefenseLogPanel;
class ImageSwapper;
class Label;
class LootTableRewards;
class PendingVTSRequestContainer;
class Picture;
class PvPData;
class PvPHistoryPopup;
class SafeSlot;
class SpecificSoundGroup;
class SurvivalRewardData;
class SurvivalRewardPopup;

class DefenseRewardsUI final : public QorvBaseUI {
  QORV_TYPE(DefenseRewardsUI, QorvBaseUI)
 public:
  static constexpr double c_longestWait = 10;  // days; longer times are not displayed
  static Event<> OnPvpRankUpdated;

  DefenseRewardsUI();
  ~DefenseRewardsUI() override;

  void Init(bool a_showDefenseRewards);
  void UpdateView(bool a_defenseRewards);
  void SetValues();
  void UpdateSurvivalScore();  // requests the player's PvPData from the server
  void SetNextUpSafe(int32_t a_rankIndex);
  void RepeatRequestWithDelay(int32_t a_frameDelay, std::function<void()> a_requestAction);

  // --- Controls ---
  void OnDefenseLogButtonClicked() { UpdateView(false); }
  void OnDefenseRewardButtonClicked() { UpdateView(true); }
  void CollectButtonClicked(int32_t a_displayIndex);
  void OnOpenBandInfoPopup();
  void OpenHistoryPopup();
  void CloseHistoryPopup();
  void OpenRewards();
  void OpenLeaderboards();
  void OnCloseClicked() { BaseClose(true); }

  void OnOpenSafeShown(bool a_shown);
  void OnGetBandLeaders(const QVServiceClient::ServiceResponse* a_response);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  void FinishClose() override;

 private:
  // A slot keeps the kind of crate that it displayed first, so that crates do not change places.
  struct DisplaySlot {
    Ref<qorv::SafeSlot> SafeSlot;
    bool IsFilled = false;
    Ref<SurvivalRewardData> Reward;
  };

  Routine PollCR();
  void UpdateTimeRemaining();
  void FillSlots(const PvPData& a_pvp);
  int32_t GetDisplaySlotIndex(const CrateData& a_crate) const;
  void OnGetPvPData(const QVServiceClient::ServiceResponse* a_response);
  void OnFailGetPvPData();
  Routine RunAfterFramesCR(int32_t a_frameDelay, std::function<void()> a_requestAction);
  void SetupRewardBandBar();
  Routine FillBarCR(int32_t a_band, float a_part);
  Routine ShowNextUpSafeCR();
  static void ShowCrate(LootTableRewards* a_rewards, const SurvivalRewardData& a_reward);
  void SetCloseButtonsActive(bool a_active);
  void SetSafeButtonsInteractable(bool a_interactable);

  // Set by the .tree file.
  Ref<Label> m_timeRemainingTxt;
  Ref<SceneObject> m_nextUpSafeGO;
  Ref<ImageSwapper> m_nextUpSafeIcon;
  Ref<Animator> m_buildNextUpAnimator;
  Ref<SceneObject> m_defenseLogsNotificationGO;
  Ref<DefenseLogPanel> m_defenseLog;
  Ref<Label> m_attackStarAvgText;
  Ref<Label> m_defenseStarAvgText;
  Ref<Label> m_totalStarText;
  Ref<Label> m_meterTotalText;
  Ref<SceneObject> m_PlayerScoreGO;
  Ref<SafeSlot> m_safeSlot0;
  Ref<SafeSlot> m_safeSlot1;
  Ref<Button> m_closeButton;
  Ref<Button> m_bgFadeObject;
  Ref<Button> m_leaderboardInfoButton;
  Ref<Button> m_rewardsPopupInfoButton;
  Ref<SceneObject> m_safesPanelObject;
  Ref<SceneObject> m_barsObject;
  Ref<PvPHistoryPopup> m_historyPopup;
  Ref<SceneObject> m_closePopupClickblocker;
  int32_t m_rewardsPopupTID = 0;
  Ref<Button> m_inactiveRewardTab;
  Ref<Button> m_inactiveDefenseLogTab;
  Ref<SceneObject> m_activeRewardTab;
  Ref<SceneObject> m_activeDefenseLogTab;
  std::vector<Ref<Picture>> m_bandFillImages;  // one per band, like the next two fields
  std::vector<Ref<Animator>> m_bandFXAnimator;
  std::vector<Ref<Label>> m_bandThreholdText;
  Ref<SpecificSoundGroup> m_barFillSound;

  bool timerCompleted = false;  // the crate that is due has been requested from the server
  int32_t m_lastNumCrates = -1;
  RoutineHandle AnimationCR;
  bool m_hideNextTilAllCratesOpened = false;
  Ref<PendingVTSRequestContainer> m_getPvPDataRequest;
  std::array<DisplaySlot, 2> m_displaySlots;
  int32_t m_bandIndex = 0;
  float m_shownAverage = -1;  // the average that the bar displays
  RoutineHandle m_delayedRequestCR;
  int32_t m_framesToRetry = 0;
  Ref<SurvivalRewardPopup> m_rewardsPopup;
  bool m_openingSurvivalCrate = false;
  bool m_updatingSurvivalScore = false;
};

}  // namespace qorv
