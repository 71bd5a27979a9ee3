/*
 * Keeps one notification state per run of a live event. OnSyncEventData brings the states in line
 * with the server's list, and GetNewEventIdentifiers then turns those not yet marked into
 * identifiers. Nothing here sets NewNotificationShown, so a run is reported as new until a caller
 * sets the flag on its state.
 */
#include "simulation/world/QorvEventNotificationContainer.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/world/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(QorvEventNotificationState) {
  type.Add("TemplateId", &Self::TemplateId);
  type.Add("GMTActiveEndTime", &Self::GMTActiveEndTime);
  type.Add("NewNotificationShown", &Self::NewNotificationShown);
}
QORV_DESCRIBE(QorvEventNotificationContainer) {
  type.Add("QorvEventNotificationStates", &Self::QorvEventNotificationStates);
}

bool QorvEventNotificationState::IsOf(const QorvEventInstanceIdentifier& a_event) const {
  return TemplateId == a_event.TemplateId && a_event.GMTActiveEndTime &&
         GMTActiveEndTime.AsDateTime() == a_event.GMTActiveEndTime->AsDateTime();
}

QorvEventNotificationState* QorvEventNotificationContainer::GetNotificationState(
    const QorvEventInstanceIdentifier& a_event) const {
  const auto found =
      std::ranges::find_if(QorvEventNotificationStates, [&](const auto& a_state) { return a_state->IsOf(a_event); });
  return found == QorvEventNotificationStates.end() ? nullptr : found->Get();
}

bool QorvEventNotificationContainer::OnSyncEventData(const Identifiers& a_events) {
  // A state goes, with its shown flag, once its run is no longer listed; an empty list removes
  // them all. The same template with another end time is another run, so it gets a fresh state and
  // counts as new again.
  bool isChanged =
      std::erase_if(QorvEventNotificationStates, [&](const auto& a_state) {
        return std::ranges::none_of(a_events, [&](const auto& a_event) { return a_state->IsOf(*a_event); });
      }) > 0;
  for (const auto& event : a_events) {
    // This also catches duplicates in a_events, because the state pushed for the first one is
    // found for the second.
    if (!event->GMTActiveEndTime || GetNotificationState(*event)) continue;
    // An ended run gets no new state, but one that already has a state keeps it while the server
    // lists the run.
    if (TimeUtility::Server() >= event->GMTActiveEndTime->AsDateTime()) continue;
    const auto state = New<QorvEventNotificationState>();
    state->TemplateId = event->TemplateId;
    state->GMTActiveEndTime = *event->GMTActiveEndTime;
    QorvEventNotificationStates.push_back(state);
    isChanged = true;
  }
  return isChanged;
}

void QorvEventNotificationContainer::GetNewEventIdentifiers(Identifiers& a_outList) const {
  for (const auto& state : QorvEventNotificationStates) {
    if (state->NewNotificationShown) continue;
    a_outList.push_back(New<QorvEventInstanceIdentifier>(state->TemplateId, state->GMTActiveEndTime));
  }
}

}  // namespace qorv
