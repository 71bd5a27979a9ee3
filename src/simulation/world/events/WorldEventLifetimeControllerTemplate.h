// Starts a live event in the windows of a world event. One controller can serve several live events, and each of them
// several world events; rules choose.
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
  // What the player must have done before.
  enum class EventStartRequirment : int32_t { None, CompleteTutorial, CompleteWorldEvent, CompleteMissionEvent };

  // The one on which an event runs already, or else the one that the rules choose; may be none.
  WorldEvent* GetWorldEvent(const QorvEventUpdateData& a_update) const;
  WorldEvent* GetWorldEvent(const ServerShared::EventParticipant& a_participant) const;
  bool IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) override;
  // In the window that runs now, its grace period included.
  bool MeetsStartRequirement(const QorvEventUpdateData& a_update) const;
  bool MeetsStartRequirement(const PlayerData& a_player, const WorldEvent::EventWindow& a_activeWindow) const;
  // Those that can carry the live event; none for one that is not the controller's.
  const WorldEventSelectionList* GetWorldEventsOf(int32_t a_eventTemplateID) const;

  QorvEventSelectionList m_qorvEventIDList;
  std::vector<WorldEventSelectionList> m_worldEventMap;  // for each entry above, in the same order
  bool m_exclusive = false;                              // starts once only
  EventStartRequirment m_startRequirement = EventStartRequirment::None;
  int32_t m_exclusiveWorldEventControllerCompletionRequirement = 0;
  int32_t m_requiredCompletedTutorialID = 0;
  std::vector<int32_t> m_trackedMissionEventRequirement;  // controllers, of which one is enough
};
QORV_ENUM(WorldEventLifetimeControllerTemplate::EventStartRequirment)

}  // namespace qorv
