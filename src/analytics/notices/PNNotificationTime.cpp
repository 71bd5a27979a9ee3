#include "analytics/notices/PNNotificationTime.h"

#include <algorithm>

#include "client/ports/TownScreensPort.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

static constexpr int32_t c_none = PNNotificationTime::INVALID_TIME;

static int32_t Seconds(TimeSpan a_span) {
  constexpr double c_most = 1 << 30;  // 34 years; leaves room for adding hours
  return static_cast<int32_t>(std::clamp(a_span.TotalSeconds(), -c_most, c_most));
}
static int32_t SecondsUntil(const DateTime& a_moment) {
  return Seconds(a_moment - TimeUtility::Server());
}

// --- Safes ---

static const Locksmith* PlayersLocksmith() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->Locksmith.Get() : nullptr;
}
static int32_t FindSlot(const Locksmith& a_locksmith, Locksmith::SlotStatus a_status) {
  for (int32_t slot = 0; slot < a_locksmith.MaxCapacity(); ++slot) {
    if (a_locksmith.GetSlotStatus(slot) == a_status) return slot;
  }
  return -1;
}

int32_t PNSafeReadyTime::GetTime() const {
  const Locksmith* locksmith = PlayersLocksmith();
  const int32_t slot = locksmith ? FindSlot(*locksmith, Locksmith::SlotStatus::Unlocking) : -1;
  return slot < 0 ? c_none : Seconds(locksmith->GetSafe(slot)->UnlockTimer->GetRemainingTime());
}

int32_t PNNoSafeUnlockingTime::GetTime() const {
  const Locksmith* locksmith = PlayersLocksmith();
  const bool isIdle = locksmith && FindSlot(*locksmith, Locksmith::SlotStatus::Unlocking) < 0 &&
                      FindSlot(*locksmith, Locksmith::SlotStatus::Locked) >= 0;
  return isIdle ? m_secondsToWait : c_none;
}

// --- Defense rewards ---

// Returns the timer of the next report, which brings a crate. Returns null if there is none.
static const SyncedTimer* ReportTimer(int32_t& a_crates) {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Info || !player->PvP) return nullptr;
  a_crates = player->PvP->NumCratesToOpen();
  return player->PvP->NextReportTimer();
}
static int32_t AtLeastOne(int32_t a_seconds) {
  return a_seconds < 1 ? c_none : a_seconds;
}

int32_t PNDefenseRewardsReadyTime::GetTime() const {
  int32_t crates = 0;
  const SyncedTimer* timer = ReportTimer(crates);
  if (!timer || crates >= PvPData::MaxNumCrates() - 1) return c_none;
  return AtLeastOne(Seconds(timer->GetRemainingTime()));
}

int32_t PNDefenseRewardsSlotsFullTime::GetTime() const {
  int32_t crates = 0;
  const SyncedTimer* timer = ReportTimer(crates);
  if (!timer || crates >= PvPData::MaxNumCrates()) return c_none;
  return AtLeastOne(Seconds(timer->GetRemainingTime() + (crates == 0 ? timer->Length() : TimeSpan())));
}

// --- Meteors ---

int32_t PNNewMeteorTime::GetTime(int32_t a_index) const {
  constexpr int32_t c_meteors = 1;
  constexpr int32_t c_most = 3;
  const PlayerData* player = PlayerData::Current();
  const LimitedTimePOIData* points =
      player && player->Challenges ? player->Challenges->m_limitedTimePOIData.Get() : nullptr;
  const Ref<PeriodicPOIControllerTimerData> timers = points ? points->GetTimerDataForController(c_meteors) : nullptr;
  if (!timers) return c_none;
  const int32_t next = Seconds(timers->m_replenishTimeRemaining);
  if (next <= 0) return c_none;
  const auto& due = timers->m_refreshTimeRemaining;
  const auto count = static_cast<int32_t>(due.size());
  if (a_index == 0 && count < c_most) return next;
  if (count >= c_most - a_index) return Seconds(due[static_cast<size_t>(c_most - 1 - a_index)].second);
  const PeriodicPOIControllerTemplate* controller = WorldMapManager::Get().GetPeriodicPOIController(c_meteors);
  return controller ? next + a_index * controller->m_replenishTime * SECONDS_PER_HOUR : c_none;
}

// --- Live events ---

static const std::vector<Ref<QorvEventInstance>>& Events() {
  static const std::vector<Ref<QorvEventInstance>> none;
  const PlayerData* player = PlayerData::Current();
  const bool isReady = player && player->QorvEventData && TownScreensPort::Get().ReadyForEvents();
  return isReady ? player->QorvEventData->m_events : none;
}
static DateTime AsDate(const std::optional<QorvTime>& a_time) {
  return a_time ? a_time->AsDateTime() : DateTime();
}

int32_t PNEventTime::SecondsUntilWarning(const QorvEventInstance& a_event) const {
  return SecondsUntil(End(a_event)) - m_hoursToWarn * SECONDS_PER_HOUR;
}

Ref<QorvEventInstance> PNEventTime::FindNext() const {
  std::vector<Ref<QorvEventInstance>> events;
  std::ranges::copy_if(Events(), std::back_inserter(events), [this](const auto& a_event) { return Counts(*a_event); });
  const EventSorter sorter(m_order);
  std::ranges::stable_sort(events, [&](const auto& a_x, const auto& a_y) { return sorter.Compare(*a_x, *a_y) < 0; });
  const auto next = std::ranges::find_if(events, [this](const auto& a) { return SecondsUntilWarning(*a) > 0; });
  return next == events.end() ? nullptr : *next;
}

int32_t PNEventTime::GetTime() const {
  const Ref<QorvEventInstance> event = FindNext();
  return event ? SecondsUntilWarning(*event) : c_none;
}

std::string PNEventTime::GetDeepLinkData() const {
  const auto found = std::ranges::find_if(Events(), [this](const auto& a_event) { return Counts(*a_event); });
  return found == Events().end() ? "" : std::to_string((*found)->m_templateId);
}

bool PNEventStartTime::IsComing(const QorvEventInstance& a_event) {
  const QorvEventTemplate* event = a_event.Template();
  return event && event->m_timerDisplayMode == QorvEventTemplate::TimerDisplayMode::ComingSoon &&
         a_event.IsEventStillValid();
}
DateTime PNEventStartTime::End(const QorvEventInstance& a_event) const {
  return AsDate(a_event.GMTActiveEndTime);
}

// An announcement ends when its event begins.
bool PNEventGracePeriodStartTime::Counts(const QorvEventInstance& a_event) const {
  return !a_event.HasEventEnded() && !PNEventStartTime::IsComing(a_event);
}
DateTime PNEventGracePeriodStartTime::End(const QorvEventInstance& a_event) const {
  return AsDate(a_event.GMTActiveEndTime);
}
std::string PNEventGracePeriodStartTime::GetDeepLinkData() const {
  const Ref<QorvEventInstance> event = FindNext();
  return event ? std::to_string(event->m_templateId) : "";
}

bool PNEventGracePeriodEndTime::Counts(const QorvEventInstance& a_event) const {
  return a_event.IsEventInGracePeriod();
}
DateTime PNEventGracePeriodEndTime::End(const QorvEventInstance& a_event) const {
  return AsDate(a_event.GMTGracePeriodEndTime);
}

// --- Guild ---

static const GuildSafe* PlayersGuildSafe() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildSafePackage* safe = guilds && guilds->LocalGuildInfo() ? guilds->GuildSafeInfo() : nullptr;
  return safe ? safe->GuildSafe.Get() : nullptr;
}
static bool IsExcluded(const GuildSafe& a_safe) {
  return a_safe.PlayerIsExcluded(QorvUserManager::LocalPlayerHandleID());
}

int32_t PNGuildSafeBegunTime::GetTime() const {
  constexpr int32_t c_week = 7;
  const GuildSafe* safe = PlayersGuildSafe();
  if (!safe) return c_none;
  if (safe->State() == GuildSafe::TimerState::INACTIVE) return Seconds(safe->TimeRemaining());
  if (!IsExcluded(*safe)) return SecondsUntil(safe->StartTime() + TimeSpan::FromDays(c_week));
  const int32_t days =
      static_cast<int32_t>(safe->StartTime().DayOfWeek()) - static_cast<int32_t>(safe->EndTime().DayOfWeek());
  return Seconds(safe->TimeRemaining() + TimeSpan::FromDays((days + c_week) % c_week));
}

int32_t PNGuildSafeEndTime::GetTime() const {
  const GuildSafe* safe = PlayersGuildSafe();
  const bool counts =
      safe && safe->State() == GuildSafe::TimerState::ACTIVE && !safe->IsComplete() && !IsExcluded(*safe);
  return counts ? Seconds(safe->TimeRemaining()) : c_none;
}

int32_t PNDonationRequestReadyTime::GetTime() const {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !guilds->LocalPlayerIsGuildMember()) return c_none;
  if (const PlayerGuildData* player = guilds->PlayerGuildData()) {
    const TimeSpan wait = guilds->GetGuildConfig().TokenActionDelay() - player->GuildMembershipDuration();
    if (wait > TimeSpan() && player->JoinedGuild) return Seconds(wait);
  }
  const std::string id = QorvUserManager::LocalPlayerHandleID();
  for (const Ref<TokenRequest>& request : guilds->LocalGuildInfo()->ActiveTokenRequests()) {
    const bool isOwn = request->m_data && request->m_data->PlayerID() == id;
    if (isOwn && request->m_expireTime.AsDateTime() > TimeUtility::Server()) {
      return SecondsUntil(request->m_expireTime.AsDateTime());
    }
  }
  return c_none;
}

}  // namespace qorv
