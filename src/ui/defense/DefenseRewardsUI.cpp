#include "ui/defense/DefenseRewardsUI.h"

#include <algorithm>
#include <cmath>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "net/VTSRequest.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/defense/PvPHistoryPopup.h"
#include "ui/defense/StarAverage.h"
#include "ui/defense/SurvivalRewardPopup.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/HUDClickBarrier.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(DefenseRewardsUI) {
  QORV_FIELDS(m_timeRemainingTxt, m_nextUpSafeGO, m_nextUpSafeIcon, m_buildNextUpAnimator, m_defenseLogsNotificationGO,
              m_defenseLog, m_attackStarAvgText, m_defenseStarAvgText, m_totalStarText, m_meterTotalText,
              m_PlayerScoreGO, m_safeSlot0, m_safeSlot1, m_closeButton, m_bgFadeObject, m_leaderboardInfoButton,
              m_rewardsPopupInfoButton, m_safesPanelObject, m_barsObject, m_historyPopup, m_closePopupClickblocker,
              m_rewardsPopupTID, m_inactiveRewardTab, m_inactiveDefenseLogTab, m_activeRewardTab, m_activeDefenseLogTab,
              m_bandFillImages, m_bandFXAnimator, m_bandThreholdText, m_barFillSound);
  QORV_METHODS(OnDefenseLogButtonClicked, OnDefenseRewardButtonClicked, CollectButtonClicked, OnOpenBandInfoPopup,
               OpenHistoryPopup, CloseHistoryPopup, OpenRewards, OpenLeaderboards, OnCloseClicked);
}

static constexpr Vector2 c_endOfBand{220, 8};  // position of the marker in a full band
// Frames until a failed request is repeated: one second, then twice as long each time, up to a minute.
static constexpr int32_t c_shortestPause = 30;
static constexpr int32_t c_longestPause = 1800;

Event<> DefenseRewardsUI::OnPvpRankUpdated;

DefenseRewardsUI::DefenseRewardsUI() = default;
DefenseRewardsUI::~DefenseRewardsUI() = default;

static const std::vector<Ref<SurvivalReward>>& Tiers() {
  static const std::vector<Ref<SurvivalReward>> s_none;
  const SurvivalRewardManager& manager = SurvivalRewardManager::Get();
  return manager.Manifest ? manager.Manifest->Rewards : s_none;
}

// --- Opening and closing ---

void DefenseRewardsUI::OnCreated() {
  SafeOpenUI::OnOpened.AddWhileRunning(this, &DefenseRewardsUI::OnOpenSafeShown);
  m_getPvPDataRequest = New<PendingVTSRequestContainer>(
      "PlayerDataStore/GetPvPData",
      [this](const QVServiceClient::ServiceResponse* a_response) { OnGetPvPData(a_response); },
      [this] { OnFailGetPvPData(); });
  m_displaySlots = {DisplaySlot{m_safeSlot0, false, nullptr}, DisplaySlot{m_safeSlot1, false, nullptr}};
}
void DefenseRewardsUI::OnDestroyed() {
  m_getPvPDataRequest->Cleanup();
}

void DefenseRewardsUI::Init(bool a_showDefenseRewards) {
  UIUtils::SetActive(m_defenseLogsNotificationGO, DefenseLogPanel::HasActions());
  const PvPData* pvp = PvPData::Current();
  m_hideNextTilAllCratesOpened = pvp && pvp->HasMaxNumCrates();
  UIUtils::SetActive(m_nextUpSafeGO, false);
  for (const Ref<Label>& threshold : m_bandThreholdText) UIUtils::SetMadlibArgs(threshold, "NUM", std::string(), true);
  UpdateView(a_showDefenseRewards);
}

void DefenseRewardsUI::UpdateView(bool a_defenseRewards) {
  UIUtils::SetActive(m_inactiveDefenseLogTab, a_defenseRewards);
  UIUtils::SetActive(m_inactiveRewardTab, !a_defenseRewards);
  UIUtils::SetActive(m_activeRewardTab, a_defenseRewards);
  UIUtils::SetActive(m_activeDefenseLogTab, !a_defenseRewards);
  UIUtils::SetActive(m_defenseLog, !a_defenseRewards);
  UIUtils::SetActive(m_safesPanelObject, a_defenseRewards);
  UIUtils::SetActive(m_barsObject, a_defenseRewards);
  AnimationCR.Stop();
  if (a_defenseRewards) {
    SetupRewardBandBar();
  } else if (m_defenseLog) {
    m_defenseLog->SetupPanel(this);
    UIUtils::SetActive(m_defenseLogsNotificationGO, DefenseLogPanel::HasActions());
  }
}

void DefenseRewardsUI::OnEnabled() {
  QorvBaseUI::OnEnabled();
  UpdateSurvivalScore();
  timerCompleted = false;
  if (AttackLedgerManager* ledger = AttackLedgerManager::Instance()) ledger->ForceBattleRecordUpdate();
  SetValues();
  Start(PollCR());
}
void DefenseRewardsUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  m_delayedRequestCR = {};
}

void DefenseRewardsUI::FinishClose() {
  SafeOpenUI::CloseSafeOpen();
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowDefenseNotification();
  AnimationCR.Stop();
  m_delayedRequestCR.Stop();
  DestroySelf();
}

// --- Requesting the player's data ---

void DefenseRewardsUI::UpdateSurvivalScore() {
  if (m_updatingSurvivalScore || m_openingSurvivalCrate) return;
  m_updatingSurvivalScore = true;
  SetSafeButtonsInteractable(false);
  m_getPvPDataRequest->Send({{"ID", QorvUserManager::LocalPlayerHandleID()}});
}

void DefenseRewardsUI::OnGetPvPData(const QVServiceClient::ServiceResponse* a_response) {
  const bool isDone = a_response && a_response->StatusCode == 0;
  const Ref<PvPData> standing = isDone ? a_response->Get<Ref<PvPData>>() : nullptr;
  PlayerData* player = PlayerData::Current();
  if (standing && player) {
    player->SetNewPvPRankData(standing);
    timerCompleted = !standing->NextReportTimer();
    m_lastNumCrates = -1;
  }
  m_framesToRetry = 0;
  OnPvpRankUpdated.Raise();
  m_updatingSurvivalScore = false;
  SetValues();
  const bool isBarShown = m_barsObject && m_barsObject->Active();
  if (const PvPData* pvp = PvPData::Current();
      pvp && isBarShown && StarAverage(pvp->TotalStarAvg()) != m_shownAverage) {
    SetupRewardBandBar();
  }
}

void DefenseRewardsUI::OnFailGetPvPData() {
  m_updatingSurvivalScore = false;
  SetSafeButtonsInteractable(true);
  m_framesToRetry = std::clamp(2 * m_framesToRetry, c_shortestPause, c_longestPause);
  RepeatRequestWithDelay(m_framesToRetry, [this] { UpdateSurvivalScore(); });
}

void DefenseRewardsUI::RepeatRequestWithDelay(int32_t a_frameDelay, std::function<void()> a_requestAction) {
  m_delayedRequestCR.Stop();
  const QorvSimClient* client = QorvSimClient::Instance();  // null if a request fails while the program quits
  if (client && client->ReconnectingPlayer) return;
  m_delayedRequestCR = Start(RunAfterFramesCR(a_frameDelay, std::move(a_requestAction)));
}
Routine DefenseRewardsUI::RunAfterFramesCR(int32_t a_frameDelay, std::function<void()> a_requestAction) {
  for (int32_t i = 0; i < a_frameDelay; ++i) co_await NextFrame();
  m_delayedRequestCR = {};
  a_requestAction();
}

// --- Averages, crates and remaining time ---

void DefenseRewardsUI::SetValues() {
  UpdateTimeRemaining();
  SetSafeButtonsInteractable(!m_updatingSurvivalScore);
  const PvPData* pvp = PvPData::Current();
  if (!pvp) return;
  ShowStarAverage(m_meterTotalText, pvp->TotalStarAvg());
  ShowStarAverage(m_totalStarText, pvp->TotalStarAvg());
  ShowStarAverage(m_attackStarAvgText, pvp->AttackStarAvg());
  ShowStarAverage(m_defenseStarAvgText, pvp->DefenseStarAvg());
  if (m_hideNextTilAllCratesOpened || pvp->HasMaxNumCrates()) {
    UIUtils::SetActive(m_timeRemainingTxt, false);
    UIUtils::SetActive(m_nextUpSafeGO, false);
  }
}

Routine DefenseRewardsUI::PollCR() {
  while (true) {
    UpdateTimeRemaining();
    co_await RealSeconds(1);
  }
}

void DefenseRewardsUI::UpdateTimeRemaining() {
  const PvPData* pvp = PvPData::Current();
  if (!pvp) return;
  if (pvp->NumCratesToOpen() != m_lastNumCrates) FillSlots(*pvp);

  SyncedTimer* timer = pvp->NextReportTimer();
  if (!pvp->HasMaxNumCrates() && !timerCompleted && timer && timer->IsComplete()) {
    UpdateSurvivalScore();
    timerCompleted = true;
    return;
  }
  const TimeSpan remaining = timer ? timer->GetRemainingTime() : TimeSpan();
  const bool waitsForCrates = m_hideNextTilAllCratesOpened && pvp->HasCratesToOpen();
  UIUtils::SetActive(m_timeRemainingTxt, timer && remaining.TotalDays() < c_longestWait && !waitsForCrates);
  if (timer) LocSettings::Current().FormatWithTime(m_timeRemainingTxt, remaining);
}

void DefenseRewardsUI::FillSlots(const PvPData& a_pvp) {
  for (DisplaySlot& slot : m_displaySlots) slot.IsFilled = false;
  m_lastNumCrates = a_pvp.NumCratesToOpen();
  std::vector<Ref<SurvivalRewardData>> rewards;
  for (int32_t i = 0; i < m_lastNumCrates; ++i) rewards.emplace_back(a_pvp.GetRewardData(i));
  // Crates that are already displayed stay where they are, even if an equal one was opened.
  for (DisplaySlot& slot : m_displaySlots) {
    const auto same = std::ranges::find_if(rewards, [&](const Ref<SurvivalRewardData>& a_reward) {
      return slot.Reward && a_reward && a_reward->m_crateData && a_reward->m_id == slot.Reward->m_id;
    });
    if (same == rewards.end()) continue;
    slot.Reward = *same;
    slot.IsFilled = true;
    rewards.erase(same);
  }
  const auto place = [this](const Ref<SurvivalRewardData>& a_reward) {
    const int32_t index = a_reward && a_reward->m_crateData ? GetDisplaySlotIndex(*a_reward->m_crateData) : -1;
    if (index < 0) return false;
    m_displaySlots[static_cast<size_t>(index)].Reward = a_reward;
    m_displaySlots[static_cast<size_t>(index)].IsFilled = true;
    return true;
  };
  std::erase_if(rewards, place);
  for (DisplaySlot& slot : m_displaySlots) {
    if (!slot.IsFilled) slot.Reward = nullptr;  // the next crate may be of another kind
  }
  std::ranges::for_each(rewards, place);
  for (DisplaySlot& slot : m_displaySlots) {
    if (!slot.SafeSlot) continue;
    slot.SafeSlot->SetupSlot(slot.IsFilled ? slot.Reward->m_crateData : nullptr, true);
    if (slot.IsFilled) slot.SafeSlot->SetBand(PvPData::GetCrateRewardBand(slot.Reward.Get()));
  }
}

int32_t DefenseRewardsUI::GetDisplaySlotIndex(const CrateData& a_crate) const {
  int32_t unused = -1;
  for (int32_t i = 0; i < static_cast<int32_t>(m_displaySlots.size()); ++i) {
    const DisplaySlot& slot = m_displaySlots[static_cast<size_t>(i)];
    const CrateData* shown = slot.Reward ? slot.Reward->m_crateData.Get() : nullptr;
    if (!shown) {
      if (unused < 0) unused = i;
    } else if (!slot.IsFilled && shown->TemplateID == a_crate.TemplateID && shown->AmountID == a_crate.AmountID &&
               shown->Level == a_crate.Level) {
      return i;
    }
  }
  return unused;
}

// --- Bar with the bands ---

void DefenseRewardsUI::SetupRewardBandBar() {
  const PvPData* pvp = PvPData::Current();
  if (!pvp) return;
  AnimationCR.Stop();
  for (const Ref<Picture>& fill : m_bandFillImages) {
    if (fill) fill->SetFillAmount(0);
  }
  const float average = StarAverage(pvp->TotalStarAvg());
  m_shownAverage = average;
  m_bandIndex = static_cast<int32_t>(SurvivalRewardManager::Get().GetSurvivalRewardBand(average));
  float previous = 0;
  for (size_t i = 0; i < Tiers().size(); ++i) {
    const float breakpoint = Tiers()[i]->m_breakpoint;
    if (i < m_bandThreholdText.size()) ShowBreakpoint(m_bandThreholdText[i], breakpoint);
    if (static_cast<int32_t>(i) == m_bandIndex) {
      const float part = breakpoint > previous ? (average - previous) / (breakpoint - previous) : 1;
      if (m_PlayerScoreGO && i < m_bandFillImages.size() && m_bandFillImages[i]) {
        m_PlayerScoreGO->SetParent(&m_bandFillImages[i]->Owner(), Keep::World);
      }
      // Averages above the last band are displayed at its end.
      AnimationCR = Start(FillBarCR(m_bandIndex, std::min(part, 1.0f)));
    }
    previous = breakpoint;
  }
}

Routine DefenseRewardsUI::FillBarCR(int32_t a_band, float a_part) {
  if (m_barFillSound) m_barFillSound->Play(this);
  ScreenRect* marker = m_PlayerScoreGO ? m_PlayerScoreGO->Rect() : nullptr;
  const auto setFill = [this](int32_t a_index, float a_fill) {
    const auto index = static_cast<size_t>(a_index);
    if (index < m_bandFillImages.size() && m_bandFillImages[index]) m_bandFillImages[index]->SetFillAmount(a_fill);
  };
  const float start = marker ? marker->At().x : 0;
  const double begin = Clock::Game();
  const auto duration = static_cast<float>(a_band) * 0.2f + 0.5f;
  while (true) {
    const float t = std::clamp(static_cast<float>(Clock::Game() - begin) / duration, 0.0f, 1.0f);
    const float progress = t * t * (3 - 2 * t);
    if (progress >= 1) break;
    const float position = (static_cast<float>(a_band) + a_part) * progress;
    const auto band = static_cast<int32_t>(position);
    setFill(band, position - static_cast<float>(band));
    if (band > 0) setFill(band - 1, 1);
    if (marker) marker->SetAt({start + (c_endOfBand.x * a_part - start) * progress, c_endOfBand.y});
    co_await NextFrame();
  }
  for (int32_t i = 0; i < a_band; ++i) setFill(i, 1);
  setFill(a_band, a_part);
  if (marker) marker->SetAt({c_endOfBand.x * a_part, c_endOfBand.y});
  const auto band = static_cast<size_t>(a_band);
  if (band < m_bandFXAnimator.size()) UIUtils::SetEnabled(m_bandFXAnimator[band], true);
  if (m_timeRemainingTxt && m_timeRemainingTxt->Owner().Active()) SetNextUpSafe(a_band);
  AnimationCR = {};
  UIUtils::SetInteractive(m_leaderboardInfoButton, true);
  UIUtils::SetInteractive(m_rewardsPopupInfoButton, true);
  if (m_rewardsPopup) m_rewardsPopup->SetPlayerInfo(m_bandIndex, m_shownAverage, m_bandFillImages);
}

void DefenseRewardsUI::SetNextUpSafe(int32_t a_rankIndex) {
  if (m_nextUpSafeIcon) m_nextUpSafeIcon->SetCurrentIndex(a_rankIndex);
  UIUtils::SetEnabled(m_buildNextUpAnimator, true);
  UIUtils::SetActive(m_nextUpSafeGO, true);
}

// --- Collecting a crate ---

void DefenseRewardsUI::CollectButtonClicked(int32_t a_displayIndex) {
  PvPData* pvp = PvPData::Current();
  if (m_openingSurvivalCrate || m_updatingSurvivalScore || !pvp || !pvp->HasCratesToOpen()) return;
  if (a_displayIndex < 0 || a_displayIndex >= static_cast<int32_t>(m_displaySlots.size())) return;
  DisplaySlot& slot = m_displaySlots[static_cast<size_t>(a_displayIndex)];
  const Ref<SurvivalRewardData> reward = slot.Reward;
  if (!slot.IsFilled || !reward || !reward->m_crateData) return;
  m_openingSurvivalCrate = true;
  slot.IsFilled = false;
  SetCloseButtonsActive(false);
  SafeOpenUI::OpenSafePreview(CollectedRewards::KindOf(reward->m_crateData->Template));
  pvp->RewardCrate(reward, [self = Ref(this), reward](LootTableRewards* a_rewards) {
    if (self) {
      self->SetCloseButtonsActive(true);
      self->m_openingSurvivalCrate = false;
      if (a_rewards) {
        self->timerCompleted = false;
        self->m_hideNextTilAllCratesOpened = false;
      } else {
        self->m_lastNumCrates = -1;  // updates the slots, because the crate still exists
      }
    }
    ShowCrate(a_rewards, *reward);
  });
}

void DefenseRewardsUI::ShowCrate(LootTableRewards* a_rewards, const SurvivalRewardData& a_reward) {
  const CrateData& crate = *a_reward.m_crateData;
  const PvPData* pvp = PvPData::Current();
  if (!a_rewards || !pvp) {
    SafeOpenUI::CloseSafeOpen();
    return;
  }
  SafeOpenUI::OpenSafeOpen(a_rewards, crate.Template, nullptr, CollectedRewards::KindOf(crate.Template),
                           crate.AmountsTemplate()->m_level);
  const TimeSpan waited = TimeUtility::Server() - a_reward.m_timeAwarded.AsDateTime();
  QorvAnalytics::SurvivalAward(crate.TemplateID, pvp->CurrentBandID(), pvp->Shared->ELO, pvp->CurrentBandID(),
                               a_reward.m_attackedCount, static_cast<int32_t>(waited.TotalSeconds()),
                               a_reward.m_defenseSuccessCount);
  TellMissions({New<TowersUsedData>(a_reward.m_towersUsed)}, ToldTo::Both);
}

void DefenseRewardsUI::OnOpenSafeShown(bool a_shown) {
  if (a_shown) return;
  Start(ShowNextUpSafeCR());
  m_lastNumCrates = -1;
  SetValues();
}
Routine DefenseRewardsUI::ShowNextUpSafeCR() {
  co_await Seconds(0.5f);
  SetNextUpSafe(m_bandIndex);
}

void DefenseRewardsUI::SetCloseButtonsActive(bool a_active) {
  for (const Ref<Button>& button : {m_inactiveRewardTab, m_inactiveDefenseLogTab, m_closeButton, m_bgFadeObject}) {
    UIUtils::SetInteractive(button, a_active);
  }
  if (!HUDClickBarrier::HasInstance()) return;
  for (auto* blocker : Owner().GetAllInChildren<BlockWorldInteractionBehavior>(true)) {
    if (a_active) {
      HUDClickBarrier::Instance()->Register(blocker);
    } else {
      HUDClickBarrier::Instance()->Unregister(blocker);
    }
  }
}

void DefenseRewardsUI::OnGetBandLeaders(const QVServiceClient::ServiceResponse* /*a_response*/) {
  SetSafeButtonsInteractable(true);
}
void DefenseRewardsUI::SetSafeButtonsInteractable(bool a_interactable) {
  for (const DisplaySlot& slot : m_displaySlots) {
    if (slot.SafeSlot && slot.IsFilled) slot.SafeSlot->SetInteractable(a_interactable);
  }
}

// --- Other screens ---

void DefenseRewardsUI::OnOpenBandInfoPopup() {
  if (!m_rewardsPopup) {
    m_rewardsPopup = AssetCacher::Get().InstantiateComponent<SurvivalRewardPopup>(m_rewardsPopupTID, &Owner());
  }
  const PvPData* pvp = PvPData::Current();
  if (!m_rewardsPopup || !pvp) return;
  m_rewardsPopup->SetPlayerInfo(m_bandIndex, StarAverage(pvp->TotalStarAvg()), m_bandFillImages);
  UIUtils::SetActive(m_rewardsPopup, true);
}
void DefenseRewardsUI::OpenHistoryPopup() {
  if (m_historyPopup) m_historyPopup->Show(true);
  UIUtils::SetActive(m_closePopupClickblocker, true);
}
void DefenseRewardsUI::CloseHistoryPopup() {
  if (m_historyPopup) m_historyPopup->Show(false);
  UIUtils::SetActive(m_closePopupClickblocker, false);
}
void DefenseRewardsUI::OpenRewards() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OpenRewards();
}
void DefenseRewardsUI::OpenLeaderboards() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OpenLeaderboards();
}

}  // namespace qorv
