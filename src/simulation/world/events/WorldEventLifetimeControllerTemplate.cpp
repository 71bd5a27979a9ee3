/*
 * Decides which world event a player's live event runs on and whether a new instance may start
 * now. GetWorldEvent chooses the world event, FindWindow gets its window, and the remaining checks
 * compare that window and the player's record with the template's settings. The entries of
 * m_qorvEventIDList and m_worldEventMap belong together by index, so their order must be changed
 * in both.
 */
#include "simulation/world/events/WorldEventLifetimeControllerTemplate.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(WorldEventLifetimeControllerTemplate::EventStartRequirment) {
  type.In<WorldEventLifetimeControllerTemplate>();
  QORV_MEMBERS(WorldEventLifetimeControllerTemplate::EventStartRequirment, None, CompleteTutorial, CompleteWorldEvent,
               CompleteMissionEvent);
}
QORV_DESCRIBE(WorldEventLifetimeControllerTemplate) {
  QORV_FIELDS(m_qorvEventIDList, m_worldEventMap, m_exclusive, m_startRequirement);
  type.Add("m_exclusiveWorldEventControllerCompletionRequirement",
           &Self::m_exclusiveWorldEventControllerCompletionRequirement);
  QORV_FIELDS(m_requiredCompletedTutorialID, m_trackedMissionEventRequirement);
}

// The result points into m_worldEventMap and is valid only as long as that vector is not changed.
// An entry without a counterpart in the map gives null, like an unknown id.
const WorldEventSelectionList* WorldEventLifetimeControllerTemplate::GetWorldEventsOf(int32_t a_eventTemplateID) const {
  const int32_t index = m_qorvEventIDList.IndexOfTemplateID(a_eventTemplateID);
  return index >= 0 && index < std::ssize(m_worldEventMap) ? &m_worldEventMap[static_cast<size_t>(index)] : nullptr;
}

WorldEvent* WorldEventLifetimeControllerTemplate::GetWorldEvent(
    const ServerShared::EventParticipant& a_participant) const {
  const auto* update = a_participant.GetDataByType<QorvEventUpdateData>();
  return update ? GetWorldEvent(*update) : nullptr;
}

WorldEvent* WorldEventLifetimeControllerTemplate::GetWorldEvent(const QorvEventUpdateData& a_update) const {
  // Callers rely on this check: once they have a world event, they use PlayerData and its
  // QorvEventData without testing them again.
  if (!a_update.EventList || !a_update.PlayerData || !a_update.PlayerData->QorvEventData) return nullptr;
  const auto& events = m_qorvEventIDList.m_entries;
  // A live event that is active or in its grace period keeps its own world events, even if the
  // rules would now choose differently. With the ids 7 and 9 in the list and 9 running, the index
  // is 1 and m_worldEventMap[1] is searched in order.
  const auto running = std::ranges::find_if(events, [&](const Ref<QorvEventSelector>& a_event) {
    return a_update.PlayerData->QorvEventData->FindActiveOrGraceEventWithID(a_event->m_data) != nullptr;
  });
  const auto index = static_cast<size_t>(running - events.begin());
  if (running != events.end() && index < m_worldEventMap.size()) {
    for (const Ref<WorldEventSelector>& carrier : m_worldEventMap[index].m_entries) {
      if (WorldEvent* event = a_update.EventList->GetWorldEvent(carrier->m_data)) return event;
    }
  }
  // Also reached if a live event is running but EventList contains none of its world events.
  const int32_t id = m_qorvEventIDList.Select(a_update, *this);
  const WorldEventSelectionList* carriers = id > 0 ? GetWorldEventsOf(id) : nullptr;
  return carriers ? a_update.EventList->GetWorldEvent(carriers->Select(a_update, *this)) : nullptr;
}

// The current or next window. Returns null if the event was aborted.
static const WorldEvent::EventWindow* FindWindow(const WorldEvent* a_event, const DateTime& a_now) {
  if (!a_event || a_event->Status == WorldEvent::EventStatus::ABORTED) return nullptr;
  return a_event->GetActiveOrNextEventWindow(a_now);
}

bool WorldEventLifetimeControllerTemplate::IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) {
  const auto* update = a_participant.GetDataByType<QorvEventUpdateData>();
  if (!update) return false;
  const WorldEvent::EventWindow* window = FindWindow(GetWorldEvent(*update), update->UTCNow);
  // FindWindow also returns windows that are in their grace period or have not opened yet, and
  // neither may start an instance. For a window from 10:00 to 12:00 with grace until 13:00, an
  // instance can start at 12:00 but not at 12:30.
  if (!window || update->UTCNow < window->GMTStartTime || window->GMTEndTime < update->UTCNow) return false;
  const QorvEventData& record = *update->PlayerData->QorvEventData;
  // One running live event of this controller, even in its grace period, blocks all the others in
  // the list.
  const bool runs = std::ranges::any_of(m_qorvEventIDList.m_entries, [&](const Ref<QorvEventSelector>& a_event) {
    return record.FindActiveOrGraceEventWithID(a_event->m_data) != nullptr;
  });
  if (runs || !MeetsStartRequirement(*update->PlayerData, *window)) return false;
  return !m_exclusive || !record.m_completedExclusiveControllers.contains(TemplateID);
}

// Unlike IsNewInstanceRequired, this accepts the grace period. The window is tested first, since
// only a window that was found guarantees that the player's data exists.
bool WorldEventLifetimeControllerTemplate::MeetsStartRequirement(const QorvEventUpdateData& a_update) const {
  const WorldEvent::EventWindow* window = FindWindow(GetWorldEvent(a_update), a_update.UTCNow);
  return window && window->GMTStartTime <= a_update.UTCNow && a_update.UTCNow <= window->GMTGracePeriodEndTime &&
         MeetsStartRequirement(*a_update.PlayerData, *window);
}

bool WorldEventLifetimeControllerTemplate::MeetsStartRequirement(const PlayerData& a_player,
                                                                 const WorldEvent::EventWindow& a_activeWindow) const {
  const QorvEventData& record = *a_player.QorvEventData;
  switch (m_startRequirement) {
    case EventStartRequirment::CompleteTutorial:
      return a_player.Challenges && a_player.Challenges->HasCompletedTutorial(m_requiredCompletedTutorialID);
    // The other controller must have been completed by the time this window opened. If the window
    // opens at 10:00, completion at 09:50 counts, but completion at 10:05 counts only for a later
    // window. An entry without a time does not count.
    case EventStartRequirment::CompleteWorldEvent: {
      const auto completed =
          record.m_completedExclusiveControllers.find(m_exclusiveWorldEventControllerCompletionRequirement);
      return completed != record.m_completedExclusiveControllers.end() && completed->second &&
             completed->second->AsDateTime() <= a_activeWindow.GMTStartTime;
    }
    case EventStartRequirment::CompleteMissionEvent:
      // An empty list sets no condition. Otherwise one id found in both lists is enough: 4 and 8
      // are met by a player who has completed 8 and 15.
      return m_trackedMissionEventRequirement.empty() ||
             std::ranges::find_first_of(m_trackedMissionEventRequirement, record.m_completedTrackedMissionEvents) !=
                 m_trackedMissionEventRequirement.end();
    case EventStartRequirment::None:
      break;
  }
  return true;
}

}  // namespace qorv
