#include "ui/events/EventProgressBanners.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/scores/Leaderboard.h"
#include "services/scores/ScoreData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "simulation/world/events/WorldEventClient.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

// --- EventProgressBanner ---

QORV_DESCRIBE_STRUCT(EventProgressBanner::ShowerOverride) {
  type.In<EventProgressBanner>();
  QORV_FIELDS(m_resource, m_resourceSpriteTID);
}
QORV_DESCRIBE(EventProgressBanner) {
  QORV_FIELDS(m_animateTime, m_resourceShower, m_locationTransforms, m_showerOverrides);
  QORV_METHODS(OnClicked);
}

EventProgressBanner::EventProgressBanner() = default;
EventProgressBanner::~EventProgressBanner() = default;

bool EventProgressBanner::Begin(const EventData& a_data) {
  const TownHUDUI* town = Screens::TownHUD();
  const PlayerData* player = PlayerData::Current();
  const bool isReady = town && town->ReadyForEvents() && player && player->QorvEventData;
  m_qorvEvent = isReady ? player->QorvEventData->FindActiveEventWithID(a_data.EventID) : nullptr;
  m_gain = a_data.TicketIncrease;
  m_source = a_data.TicketSource;
  if (!m_qorvEvent) CloseUI();
  return m_qorvEvent != nullptr;
}

int32_t EventProgressBanner::IconOfEvent() const {
  const QorvEventTemplate* authored = m_qorvEvent->Template();
  if (!authored) return 0;
  const auto found =
      std::ranges::find(m_showerOverrides, authored->m_overrideResourceType, &ShowerOverride::m_resource);
  return found == m_showerOverrides.end() ? 0 : found->m_resourceSpriteTID;
}

std::string EventProgressBanner::TitleOfEvent() const {
  const QorvEventTemplate* authored = m_qorvEvent->Template();
  return authored && authored->TitleText ? authored->TitleText->ToString() : "";
}

void EventProgressBanner::OnClicked() {
  InspectionScreens* inspection = Screens::Inspection();
  if (m_qorvEvent && inspection) inspection->OpenEvents(m_qorvEvent->m_templateId);
  CloseUI();
}

Routine EventProgressBanner::AnimateCR(SceneObject* a_target, float a_secondsBeforeCount) {
  const auto place = static_cast<size_t>(std::max(0, static_cast<int32_t>(m_source)));
  if (m_resourceShower && place > 0 && place < m_locationTransforms.size() && m_locationTransforms[place]) {
    const Vector3 from = m_locationTransforms[place]->LocalPosition();
    m_resourceShower->Owner().SetLocalPosition({from.x, from.y, 0});
  }
  const Ref<SceneObject> target(a_target);
  co_await Seconds(0.2f);
  m_showerComplete = !m_resourceShower;
  if (m_resourceShower) {
    const std::function<void()> onComplete = [this] { m_showerComplete = true; };
    m_resourceShower->Init(target.Get(), m_gain, nullptr, SpriteDisplayData::GetIcon(IconOfEvent()), onComplete,
                           nullptr, nullptr);
  }
  co_await Seconds(a_secondsBeforeCount);
  co_await Run(CountUpCR());
  co_await While([this] { return !m_showerComplete; });
  co_await Run(HideAfterDelayCR());
}

// --- ProgressNotificationEventUI ---

QORV_DESCRIBE(ProgressNotificationEventUI) {
  QORV_FIELDS(m_progressBarText, m_progressBarImage, m_totalGoalText, m_ticketImage);
}

void ProgressNotificationEventUI::Init(const EventData& a_data) {
  if (!Begin(a_data)) return;
  m_thermometer = PlayerData::Current()->QorvEventData->m_activeThermometerContainer.FindInLast(a_data.EventID);
  const RewardProgressBarTemplate* steps = m_thermometer && m_thermometer->m_progressBarInstance
                                               ? m_thermometer->m_progressBarInstance->Template()
                                               : nullptr;
  const int32_t before = m_thermometer ? m_thermometer->Progress() - m_gain : 0;
  const bool isOver =
      !steps || before < 0 ||
      steps->GetRewardBreakpointIndexForProgress(before) >= static_cast<int32_t>(steps->m_breakpoints.size());
  if (isOver) {  // all rewards were reached before, or the progress no longer includes the gain
    CloseUI();
    return;
  }
  ProgressNotificationUI::Init(TitleOfEvent(), IconOfEvent());
  ShowProgress(static_cast<float>(before), StepAt(static_cast<float>(before)), true);
  Start(AnimateCR(m_ticketImage ? &m_ticketImage->Owner() : nullptr, 1));
}

int32_t ProgressNotificationEventUI::StepAt(float a_progress) const {
  const RewardProgressBarTemplate& steps = *m_thermometer->m_progressBarInstance->Template();
  return std::min(steps.GetRewardBreakpointIndexForProgress(static_cast<int32_t>(a_progress)),
                  static_cast<int32_t>(steps.m_breakpoints.size()) - 1);
}

void ProgressNotificationEventUI::ShowProgress(float a_progress, int32_t a_step, bool a_updateString) {
  const RewardProgressBarTemplate& steps = *m_thermometer->m_progressBarInstance->Template();
  const RewardProgressBarTemplate::RewardBreakpoint& next = *steps.m_breakpoints[static_cast<size_t>(a_step)];
  Fill(m_progressBarImage, next.m_value > 0 ? a_progress / static_cast<float>(next.m_value) : 1);
  if (!a_updateString) return;
  ShowAmount(m_progressBarText, static_cast<int32_t>(a_progress), next.m_value);
  ShowAmount(m_totalGoalText, static_cast<int32_t>(a_progress), m_thermometer->MaxProgress());
  const SafeTemplate* safe = next.m_rewardIDs.empty() ? nullptr : SafeManager::Find(next.m_rewardIDs.front());
  if (safe) SetIcon(safe->GetIcon());
}

// Opens the popup for collecting a reward of a tiered spender event, unless it was opened for this step before or the
// events screen is open.
void ProgressNotificationEventUI::OfferReward(int32_t a_step) const {
  if (a_step <= TieredSpenderEventTimer::LastSeenTieredSpenderPopupIndex || !m_qorvEvent->IsTieredSpenderEvent() ||
      UIManager::Get().IsOpen(GameSettings::Screens().EventsUITID())) {
    return;
  }
  TieredSpenderEventTimer::OpenPopup(m_qorvEvent);
}

Routine ProgressNotificationEventUI::CountUpCR() {
  const auto last = static_cast<float>(m_thermometer->MaxProgress());
  const auto start = static_cast<float>(m_thermometer->Progress() - m_gain);
  const float end = std::min(static_cast<float>(m_thermometer->Progress()), last);
  int32_t step = StepAt(start);
  const Counted show = [this, last, &step](float a_value, bool a_isNew) {
    const float value = std::min(a_value, last);
    const int32_t before = std::exchange(step, StepAt(value));
    ShowProgress(value, step, a_isNew);
    if (before < step) OfferReward(step);
  };
  co_await Run(CountCR(start, end, m_animateTime, show));
  show(end, true);
}

// --- ProgressNotificationLeaderboardEventUI ---

QORV_DESCRIBE(ProgressNotificationLeaderboardEventUI) {
  QORV_FIELDS(m_showerEndPoint, m_containerObject, m_leaderboardRankText, m_leaderboardStarsText,
              m_leaderboardTownNameText, m_delayBeforeAnimateIncrease);
}

ProgressNotificationLeaderboardEventUI::ProgressNotificationLeaderboardEventUI() = default;
ProgressNotificationLeaderboardEventUI::~ProgressNotificationLeaderboardEventUI() = default;

void ProgressNotificationLeaderboardEventUI::Init(const EventData& a_data) {
  if (!Begin(a_data)) return;
  const auto* board = PlayerData::Current()->QorvEventData->m_activeLeaderboardContainer.FindInLast(a_data.EventID);
  m_leaderboard = board ? As<Leaderboard>(board->GetLeaderboard().Get()) : nullptr;
  if (!m_qorvEvent->IsLeaderboardEvent() || !m_leaderboard) {
    CloseUI();
    return;
  }
  ProgressNotificationUI::Init(TitleOfEvent(), IconOfEvent());
  ShowView(false);
  Start(LoadBoardCR());
}

// The banner is hidden while the leaderboard is loading.
void ProgressNotificationLeaderboardEventUI::ShowView(bool a_isShown) {
  UIUtils::SetActive(m_containerObject, a_isShown);
  UIUtils::SetActive(m_resourceShower, a_isShown);
  UIUtils::SetEnabled(m_animator, a_isShown);
}

Routine ProgressNotificationLeaderboardEventUI::LoadBoardCR() {
  // Waits for a leaderboard that includes the gain.
  co_await While(
      [] { return WorldEventClient::HasInstance() && WorldEventClient::Instance()->IsUpdatingLeaderboards(); });
  const Ref<QorvEventLeaderboardComponentInstance> part = LiveEvents::LeaderboardOf(*m_qorvEvent);
  if (const Ref<Leaderboard> newest = part ? As<Leaderboard>(part->GetLeaderboard()) : nullptr) m_leaderboard = newest;
  co_await While([this] { return m_leaderboard->loading; });
  if (!FindRanks()) {
    CloseUI();
    co_return;
  }
  ShowView(true);
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  const std::string name = player ? EscapeTags(player->userName()) : "";
  UIUtils::SetMadlibArgs(m_leaderboardTownNameText, "TEXT", Value(name), true);
  UIUtils::SetMadlibArgs(m_leaderboardRankText, "NUM", Value(m_previousRank), true);
  UIUtils::SetMadlibArgs(m_leaderboardStarsText, "NUM", Value(m_scoreData->value - m_gain), true);
  co_await Run(AnimateCR(m_showerEndPoint.Get(), m_delayBeforeAnimateIncrease));
}

// The previous rank is that of the lowest player whose score is not below the player's score before the gain.
bool ProgressNotificationLeaderboardEventUI::FindRanks() {
  const Leaderboard::Scores& scores = m_leaderboard->scores();
  if (scores.empty()) return false;
  const auto own = std::ranges::find_if(scores.begin(), scores.end() - 1,
                                        [](const Ref<ScoreData>& a_score) { return a_score->IsLocalPlayerScore(); });
  if (own == scores.end() - 1) return false;  // the last score of a leaderboard is never shown
  m_scoreData = *own;
  if (m_scoreData->value < m_gain) return false;  // the leaderboard does not include the gain
  m_currentRank = m_scoreData->rank();
  Leaderboard::Scores fromBelow = scores;
  std::ranges::stable_sort(fromBelow, [](const Ref<ScoreData>& a_x, const Ref<ScoreData>& a_y) {
    return a_x->value != a_y->value ? a_x->value < a_y->value : a_x->rank() > a_y->rank();
  });
  for (const Ref<ScoreData>& score : fromBelow) {
    m_previousRank = score->rank();
    if (score == m_scoreData || score->value + m_gain >= m_scoreData->value) break;
  }
  return true;
}

Routine ProgressNotificationLeaderboardEventUI::CountUpCR() {
  const auto end = static_cast<float>(m_scoreData->value);
  int32_t shownRank = -1;
  const Counted show = [this, end, &shownRank](float a_value, bool a_isNew) {
    if (a_isNew) UIUtils::SetMadlibArgs(m_leaderboardStarsText, "NUM", Value(static_cast<int64_t>(a_value)), true);
    const float share = m_gain > 0 ? 1 - (end - a_value) / static_cast<float>(m_gain) : 1;
    const auto rank =
        static_cast<int32_t>(std::lerp(static_cast<float>(m_previousRank), static_cast<float>(m_currentRank), share));
    if (rank == shownRank) return;
    UIUtils::SetMadlibArgs(m_leaderboardRankText, "NUM", Value(rank), true);
    if (shownRank != -1 && m_previousRank != m_currentRank) UIUtils::SetTrigger(m_animator, "tPlaceChange");
    shownRank = rank;
  };
  co_await Run(CountCR(end - static_cast<float>(m_gain), end, m_animateTime, show));
  UIUtils::SetMadlibArgs(m_leaderboardStarsText, "NUM", Value(m_scoreData->value), true);
  UIUtils::SetMadlibArgs(m_leaderboardRankText, "NUM", Value(m_currentRank), true);
}

}  // namespace qorv
