// Access to the player's live events for screens. Synchronising with the server replaces all event data, so screens
// store only the event and use these functions to get its current components.
#pragma once

#include "simulation/world/events/QorvEventData.h"

namespace qorv {

struct LiveEvents {
  static QorvEventData* Record();  // may be null
  static bool AreEnabled();        // false if the server has disabled live events

  // Returns the same event from the current data, or a_event itself if it no longer exists there.
  static Ref<QorvEventInstance> Newest(const Ref<QorvEventInstance>& a_event);

  // Returns null if the event has no such component.
  //   LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, event, componentId)
  template <class Container>
  static auto Find(Container QorvEventData::* a_container, const QorvEventInstance& a_event, int32_t a_componentID)
      -> decltype((Record()->*a_container).Find(a_event, a_componentID)) {
    QorvEventData* record = Record();
    return record ? (record->*a_container).Find(a_event, a_componentID) : nullptr;
  }

  // True if a reward was reached but not collected.
  static bool HasReward(const QorvEventThermometerComponentInstance& a_bar);
  static bool HasReward(const QorvEventLeaderboardComponentInstance& a_board);

  // The first component of the event, which determines how the event is shown; may be null.
  static QorvEventComponentData* FirstPart(const QorvEventInstance& a_event);
  // Returns null if the event's first component is not a leaderboard.
  static Ref<QorvEventLeaderboardComponentInstance> LeaderboardOf(const QorvEventInstance& a_event);
};

}  // namespace qorv
