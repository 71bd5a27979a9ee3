#include "simulation/guild/GuildSafe.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/PlayerGuildData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildSafe::TimerState) {
  QORV_MEMBERS(GuildSafe::TimerState, ACTIVE, INACTIVE);
}
QORV_DESCRIBE(GuildSafe) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_timer", &Self::m_timer).InJson();
  type.Add("m_timerState", &Self::m_timerState).InJson();
  type.Add("m_starsEarned", &Self::m_starsEarned).InJson();
  type.Add("m_participants", &Self::m_participants).InJson();
  type.Add("m_exclusions", &Self::m_exclusions).InJson();
}
QORV_DESCRIBE(GuildSafePackage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(GuildSafe, PlayerSafe);
}

Event<int32_t> GuildSafe::OnStarsAdded;

Ref<GuildSafe>& GuildSafe::Current() {
  static Ref<GuildSafe> s_current;
  return s_current;
}

GuildSafe::GuildSafe() = default;
GuildSafe::~GuildSafe() = default;

GuildSafePackage::GuildSafePackage() = default;
GuildSafePackage::~GuildSafePackage() = default;

// --- Weekly schedule ---

static int32_t DaysBetween(DayOfWeek a_from, DayOfWeek a_to) {
  return (static_cast<int32_t>(a_to) - static_cast<int32_t>(a_from) + 7) % 7;
}

TimeSpan GuildSafe::TimeRemaining() const {
  return m_timer ? m_timer->GetRemainingTime() : TimeSpan();
}
DateTime GuildSafe::StartTime() const {
  return m_timer ? m_timer->StartTime() : TimeUtility::EPOCH_START;
}
DateTime GuildSafe::EndTime() const {
  return m_timer ? m_timer->EndTime() : TimeUtility::EPOCH_START;
}
bool GuildSafe::IsComplete() const {
  return !m_timer || m_timer->IsComplete();
}
void GuildSafe::SetTimer(TimeSpan a_length) {
  m_timer = New<SyncedTimer>(a_length);
}

void GuildSafe::ChangeState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay) {
  if (m_timerState == TimerState::INACTIVE) {
    ChangeToActive(DaysBetween(a_activeStartDay, a_inactiveStartDay), a_activeStartDay);
  } else {
    ChangeToInActive(DaysBetween(a_inactiveStartDay, a_activeStartDay), a_inactiveStartDay);
  }
}
void GuildSafe::ChangeToActive(int32_t a_activeTime, DayOfWeek a_startDay) {
  Begin(TimerState::ACTIVE, a_activeTime, a_startDay);
  m_starsEarned = 0;
  m_participants.clear();
  m_exclusions.clear();
}
void GuildSafe::ChangeToInActive(int32_t a_inactiveTime, DayOfWeek a_startDay) {
  Begin(TimerState::INACTIVE, a_inactiveTime, a_startDay);
}
void GuildSafe::Begin(TimerState a_state, int32_t a_days, DayOfWeek a_startDay) {
  const int32_t since = DaysBetween(a_startDay, TimeUtility::ServerAdjusted().DayOfWeek());
  const DateTime start = TimeUtility::ApplyOffset(TimeUtility::Server() - TimeSpan::FromDays(since));
  m_timerState = a_state;
  m_timer = New<SyncedTimer>(start, TimeSpan::FromDays(a_days));
}

// Uses the calendar day, not the game day, which starts at a later hour.
GuildSafe::TimerState GuildSafe::GetNewState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay) {
  const DayOfWeek today = TimeUtility::Server().DayOfWeek();
  const bool isInOneWeek = a_activeStartDay < a_inactiveStartDay;
  const bool isInactive = isInOneWeek ? today < a_activeStartDay || today >= a_inactiveStartDay
                                      : today >= a_inactiveStartDay && today < a_activeStartDay;
  return isInactive ? TimerState::INACTIVE : TimerState::ACTIVE;
}

// --- Stars ---

void GuildSafe::AddStars(int32_t a_stars, const std::string& a_playerID) {
  if (m_timerState != TimerState::ACTIVE || PlayerIsExcluded(a_playerID)) return;
  m_starsEarned += a_stars;
  m_participants[a_playerID] += a_stars;
  OnStarsAdded.Raise(a_stars);
}

int32_t GuildSafe::GetContribution(const std::string& a_playerID) const {
  const auto found = m_participants.find(a_playerID);
  return found == m_participants.end() ? 0 : found->second;
}
bool GuildSafe::PlayerIsExcluded(const std::string& a_playerID) const {
  return std::ranges::find(m_exclusions, a_playerID) != m_exclusions.end();
}

// --- Tiers ---

static int32_t StarsFor(int32_t a_tier) {
  return GuildSafeManager::Get().GetRequiredStarsForGuildSafeTier(a_tier);
}

int32_t GuildSafe::GetMaxTier() const {
  return GuildSafeManager::Get().GetGuildSafeMaxTier();
}
int32_t GuildSafe::GetTierForStars(int32_t a_stars) const {
  const GuildSafeTier* tier = GuildSafeManager::Get().GetGuildSafeTier(a_stars);
  return tier ? tier->m_tier : 0;
}
int32_t GuildSafe::GetStarsForCurrentTier() const {
  return StarsFor(std::max(GetTier(), 1));
}
int32_t GuildSafe::GetStarsForNextDisplayTier(int32_t a_displayStars) const {
  return StarsFor(GetTierForStars(a_displayStars) + 1);
}
bool GuildSafe::IsSafeCloseToNextTier(float a_percent, int32_t a_starsToBeAdded) const {
  if (GetTier() == GetMaxTier()) return false;
  const float stars = static_cast<float>(a_starsToBeAdded + m_starsEarned);
  return a_percent <= stars / static_cast<float>(GetStarsForNextTier());
}

// --- Rewards ---

static SafeTemplate* SafeOf(int32_t a_tier) {
  return SafeManager::Find(GuildSafeManager::Get().GetTierGuildSafe(a_tier));
}
static LootAmountsTemplate* AmountsOf(const SafeTemplate* a_safe) {
  return a_safe ? LootManager::Get().GetLootAmounts(a_safe->m_lootAmountID) : nullptr;
}

SafeTemplate* GuildSafe::GetGuildSafeTemplate() const {
  return SafeOf(GetTier());
}
SafeTemplate* GuildSafe::GetCurrentGuildSafeTemplate() const {
  return SafeOf(GetTierForStars(GetStarsForCurrentTier()));
}
SafeTemplate* GuildSafe::GetNextGuildSafeTemplate() const {
  return SafeOf(GetTierForStars(GetStarsForNextTier()));
}
SafeTemplate* GuildSafe::GetFirstTierGuildSafeTemplate() const {
  return SafeOf(1);
}
LootAmountsTemplate* GuildSafe::GetCurrentTierAmountsTemplate(int32_t /*a_pvpBand*/) const {
  return AmountsOf(GetGuildSafeTemplate());
}
LootAmountsTemplate* GuildSafe::GetNextTierAmountsTemplate(int32_t /*a_pvpBand*/) const {
  return AmountsOf(GetNextGuildSafeTemplate());
}
LootAmountsTemplate* GuildSafe::GetNextNextTierAmountsTemplate(int32_t /*a_pvpBand*/) const {
  return GetTier() == GetMaxTier() ? nullptr : AmountsOf(SafeOf(GetTier() + 2));
}

}  // namespace qorv
