/*
 * Picks the entry of a selection list that applies to a player at a given time. Select walks the
 * entries in order, ShouldSelect tests each one by its rule, and the data of the first match is
 * returned. Entries for Qorv events hold an integer id and entries for world events hold a name,
 * so each kind has its own tests for the weekday and for a running world event.
 */
#include "simulation/world/events/EventSelectors.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/WorldEvent.h"
#include "simulation/world/events/WorldEventLifetimeControllerTemplate.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DayOfWeek) {
  QORV_MEMBERS(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday);
}
QORV_DESCRIBE_ENUM(EventSelectionRule) {
  QORV_MEMBERS(EventSelectionRule, None, PvPRankRange, DayOfWeek, IsWorldEventActive);
}
QORV_DESCRIBE(EventSelector) {
  // The rule decides which of the other fields are read: the weekday only for DayOfWeek, the two
  // ranks only for PvPRankRange.
  QORV_FIELDS(m_rule, m_dayOfWeek, m_minRank, m_maxRank);
}
QORV_DESCRIBE(QorvEventSelector) {
  QORV_FIELDS(m_data);
}
QORV_DESCRIBE(WorldEventSelector) {
  QORV_FIELDS(m_data);
}
QORV_DESCRIBE_STRUCT(QorvEventSelectionList) {
  QORV_FIELDS(m_entries);
}
QORV_DESCRIBE_STRUCT(WorldEventSelectionList) {
  QORV_FIELDS(m_entries);
}

int32_t EventSelector::GetPvPRank(const PlayerData& a_player) {
  // The caller must make sure that PvP is not null, as ShouldSelect does.
  return a_player.PvP->CurrentBandID();
}

bool EventSelector::ShouldSelect(const QorvEventUpdateData& a_data,
                                 const WorldEventLifetimeControllerTemplate& a_template) const {
  switch (m_rule) {
    case EventSelectionRule::None:
      // Matches in every case, so entries placed after this one in a list are never reached.
      return true;
    case EventSelectionRule::PvPRankRange: {
      if (!a_data.PlayerData || !a_data.PlayerData->PvP) return false;
      const int32_t rank = GetPvPRank(*a_data.PlayerData);
      // Both ends belong to the range. With 3 and 5, ranks 3 and 5 match and 6 does not.
      return m_minRank <= rank && rank <= m_maxRank;
    }
    case EventSelectionRule::DayOfWeek:
      return DayOfWeekMatches(a_data);
    case EventSelectionRule::IsWorldEventActive:
      return IsWorldEventActive(a_data, a_template);
  }
  // Reached only if the rule holds a value outside the enum.
  return false;
}

static const WorldEvent* FindWorldEvent(const QorvEventUpdateData& a_data, const std::string& a_name) {
  return a_data.EventList ? a_data.EventList->GetWorldEvent(a_name) : nullptr;
}
// Uses the server's current time, not a_data.UTCNow.
static bool IsRunning(const QorvEventUpdateData& a_data, const std::string& a_name) {
  const WorldEvent* event = FindWorldEvent(a_data, a_name);
  return event && event->IsActive(TimeUtility::Server());
}

bool QorvEventSelector::DayOfWeekMatches(const QorvEventUpdateData& a_data) const {
  return a_data.UTCNow.DayOfWeek() == m_dayOfWeek;
}
// Today must be the right weekday, and the event's active or next window must also start on it. On
// a Monday, a window that began on Sunday and is still active does not match a Monday entry.
bool WorldEventSelector::DayOfWeekMatches(const QorvEventUpdateData& a_data) const {
  if (a_data.UTCNow.DayOfWeek() != m_dayOfWeek) return false;
  const WorldEvent* event = FindWorldEvent(a_data, m_data);
  const WorldEvent::EventWindow* window = event ? event->GetActiveOrNextEventWindow(a_data.UTCNow) : nullptr;
  return window && window->GMTStartTime.DayOfWeek() == m_dayOfWeek;
}

bool QorvEventSelector::IsWorldEventActive(const QorvEventUpdateData& a_data,
                                           const WorldEventLifetimeControllerTemplate& a_template) const {
  // Here m_data is the id of a Qorv event, so the template is asked which world events carry it.
  // One running carrier is enough.
  const WorldEventSelectionList* carriers = a_template.GetWorldEventsOf(m_data);
  return carriers && std::ranges::any_of(carriers->m_entries,
                                         [&](const auto& a_carrier) { return IsRunning(a_data, a_carrier->m_data); });
}
bool WorldEventSelector::IsWorldEventActive(const QorvEventUpdateData& a_data,
                                            const WorldEventLifetimeControllerTemplate&) const {
  return IsRunning(a_data, m_data);
}

template <class Entries, class... Arguments>
static auto SelectFrom(const Entries& a_entries, const Arguments&... a_arguments) {
  const auto found =
      std::ranges::find_if(a_entries, [&](const auto& a_entry) { return a_entry->ShouldSelect(a_arguments...); });
  // Without a match the result is a default value: 0 for ids and an empty string for names.
  return found == a_entries.end() ? decltype((*found)->m_data)() : (*found)->m_data;
}
int32_t QorvEventSelectionList::Select(const QorvEventUpdateData& a_data,
                                       const WorldEventLifetimeControllerTemplate& a_template) const {
  return SelectFrom(m_entries, a_data, a_template);
}
std::string WorldEventSelectionList::Select(const QorvEventUpdateData& a_data,
                                            const WorldEventLifetimeControllerTemplate& a_template) const {
  return SelectFrom(m_entries, a_data, a_template);
}

int32_t QorvEventSelectionList::IndexOfTemplateID(int32_t a_templateID) const {
  // Compares ids only and does not test the rules. In a list with ids 7, 9 and 9, looking for 9
  // gives 1.
  const auto found = std::ranges::find(m_entries, a_templateID, &QorvEventSelector::m_data);
  return found == m_entries.end() ? -1 : static_cast<int32_t>(found - m_entries.begin());
}

}  // namespace qorv
