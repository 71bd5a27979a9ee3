// The player's live events for the screens. A sync with the server replaces the whole record: screens keep an event,
// and ask here for its parts as they stand now.
#pragma once

#include "simulation/world/events/QorvEventData.h"

namespace qorv {

struct LiveEvents {
  static QorvEventData* Record();  // may be none
  static bool AreEnabled();        // the game's status can switch them off

  // The same event in the current record; the given one when it is gone there.
  static Ref<QorvEventInstance> Newest(const Ref<QorvEventInstance>& a_event);

  // None when the event has no such part.
  //   LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, event, componentId)
  template <class Container>
  static auto Find(Container QorvEventData::*a_container, const QorvEventInstance& a_event, int32_t a_componentID)
      -> decltype((Record()->*a_container).Find(a_event, a_componentID)) {
    QorvEventData* record = Record();
    return record ? (record->*a_container).Find(a_event, a_componentID) : nullptr;
  }

  // Something was reached and is not collected yet.
  static bool HasReward(const QorvEventThermometerComponentInstance& a_bar);

  // The first part that the event is made of; it decides how the event is shown. May be none.
  static QorvEventComponentData* FirstPart(const QorvEventInstance& a_event);
  // Of an event that is about its leaderboard; none for others.
  static Ref<QorvEventLeaderboardComponentInstance> LeaderboardOf(const QorvEventInstance& a_event);
};

}  // namespace qorv
