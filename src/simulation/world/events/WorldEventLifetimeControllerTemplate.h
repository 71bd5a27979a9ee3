// Starts a live event in the windows of a world event. A controller can have several live events, and each of them
// several world events. Rules choose between them.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/world/events/EventSelectors.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/WorldEvent.h"

namespace qorv {

class WorldEventLifetimeControllerTemplate : public QorvEventLifetimeControllerTemplate {
  QORV_TYPE(WorldEventLifetimeControllerTemplate, QorvEventLifetimeControllerTemplate)
 public:
  // What the player must have completed before a live event starts.
  enum class EventStartRequirment : int32_t { None, CompleteTutorial, CompleteWorldEvent, CompleteMissionEvent };

  // If one of the live events is already running, returns the first of its world events that EventList contains,
  // otherwise the one that the rules choose. May return null.
  WorldEvent* GetWorldEvent(const QorvEventUpdateData& a_update) const;
  WorldEvent* GetWorldEvent(const ServerShared::EventParticipant& a_participant) const;
  bool IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) override;
  // Returns true if m_startRequirement is met. The first overload also requires that the world event is running or in
  // its grace period.
  bool MeetsStartRequirement(const QorvEventUpdateData& a_update) const;
  bool MeetsStartRequirement(const PlayerData& a_player, const WorldEvent::EventWindow& a_activeWindow) const;
  // The world events on which the live event can run. Null if the live event does not belong to this controller.
  const WorldEventSelectionList* GetWorldEventsOf(int32_t a_eventTemplateID) const;

  QorvEventSelectionList m_qorvEventIDList;
  std::vector<WorldEventSelectionList> m_worldEventMap;  // one for each entry of m_qorvEventIDList
  bool m_exclusive = false;                              // starts only once
  EventStartRequirment m_startRequirement = EventStartRequirment::None;
  int32_t m_exclusiveWorldEventControllerCompletionRequirement = 0;
  int32_t m_requiredCompletedTutorialID = 0;
  std::vector<int32_t> m_trackedMissionEventRequirement;  // ids of controllers; one of them is enough
};
QORV_ENUM(WorldEventLifetimeControllerTemplate::EventStartRequirment)

}  // namespace qorv
