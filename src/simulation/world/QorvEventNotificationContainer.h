// Remembers on this device which live events were announced to the player.
#pragma once

#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class QorvEventInstanceIdentifier;

class QorvEventNotificationState : public Object {
  QORV_TYPE(QorvEventNotificationState, Object)
 public:
  bool IsOf(const QorvEventInstanceIdentifier& a_event) const;

  int32_t TemplateId = 0;
  QorvTime GMTActiveEndTime;
  bool NewNotificationShown = false;
};

class QorvEventNotificationContainer : public Object {
  QORV_TYPE(QorvEventNotificationContainer, Object)
 public:
  using Identifiers = std::vector<Ref<QorvEventInstanceIdentifier>>;

  // The events that the server lists now. True when anything changed.
  bool OnSyncEventData(const Identifiers& a_events);
  void GetNewEventIdentifiers(Identifiers& a_outList) const;  // those that were not announced
  QorvEventNotificationState* GetNotificationState(const QorvEventInstanceIdentifier& a_event) const;  // may be none

  std::vector<Ref<QorvEventNotificationState>> QorvEventNotificationStates;
};

}  // namespace qorv
