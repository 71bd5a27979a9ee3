// Stores on this device which live events have been announced to the player.
#pragma once

#include <optional>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class QorvEventInstance;
class QorvEventInstanceIdentifier;

class QorvEventNotificationState : public Object {
  QORV_TYPE(QorvEventNotificationState, Object)
 public:
  bool IsOf(int32_t a_templateId, const std::optional<QorvTime>& a_activeEndTime) const {
    return TemplateId == a_templateId && GMTActiveEndTime == a_activeEndTime;
  }

  int32_t TemplateId = 0;
  QorvTime GMTActiveEndTime;
  bool NewNotificationShown = false;
};

class QorvEventNotificationContainer : public Object {
  QORV_TYPE(QorvEventNotificationContainer, Object)
 public:
  using Identifiers = std::vector<Ref<QorvEventInstanceIdentifier>>;

  // Takes the events that the server lists now. Returns true if anything has changed.
  bool OnSyncEventData(const std::vector<Ref<QorvEventInstance>>& a_events);
  void GetNewEventIdentifiers(Identifiers& a_outList) const;  // adds the events that have not been announced yet
  // May return null.
  QorvEventNotificationState* GetNotificationState(const QorvEventInstanceIdentifier& a_event) const;

  std::vector<Ref<QorvEventNotificationState>> QorvEventNotificationStates;
};

}  // namespace qorv
