/*
 * Keeps one state for each run of an event and remembers whether the player was told about it. A
 * run is identified by template id and active end time together. Each sync drops the states of
 * runs that are no longer listed and adds states for new ones, which GetNewEventIdentifiers then
 * reports until they are marked as shown.
 */
#include "simulation/world/events/QorvEventNotificationContainer.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(QorvEventNotificationState) {
  QORV_FIELDS(TemplateId, GMTActiveEndTime, NewNotificationShown);
}
QORV_DESCRIBE(QorvEventNotificationContainer) {
  QORV_FIELDS(QorvEventNotificationStates);
}

template <class States>
static QorvEventNotificationState* FindState(const States& a_states, int32_t a_templateId,
                                             const std::optional<QorvTime>& a_activeEndTime) {
  // A state does not match an event without an end time, because an empty optional is unequal to
  // every time.
  const auto found =
      std::ranges::find_if(a_states, [&](const auto& a_state) { return a_state->IsOf(a_templateId, a_activeEndTime); });
  return found == a_states.end() ? nullptr : found->Get();
}
QorvEventNotificationState* QorvEventNotificationContainer::GetNotificationState(
    const QorvEventInstanceIdentifier& a_event) const {
  return FindState(QorvEventNotificationStates, a_event.TemplateId, a_event.GMTActiveEndTime);
}

bool QorvEventNotificationContainer::OnSyncEventData(const std::vector<Ref<QorvEventInstance>>& a_events) {
  // If template 7 is listed with a later end than before, its old state goes here and the loop
  // below adds a fresh one, so it counts as new again.
  bool isChanged = std::erase_if(QorvEventNotificationStates, [&](const auto& a_state) {
                     return std::ranges::none_of(a_events, [&](const auto& a_event) {
                       return a_state->IsOf(a_event->m_templateId, a_event->GMTActiveEndTime);
                     });
                   }) > 0;
  for (const Ref<QorvEventInstance>& event : a_events) {
    // An ended event gets no new state, but keeps the one it has for as long as it is listed.
    if (event->HasEventEnded()) continue;
    if (FindState(QorvEventNotificationStates, event->m_templateId, event->GMTActiveEndTime)) continue;
    const auto state = New<QorvEventNotificationState>();
    state->TemplateId = event->m_templateId;
    // Events that get this far must have an end time, since it is half of the key.
    state->GMTActiveEndTime = *event->GMTActiveEndTime;
    QorvEventNotificationStates.push_back(state);
    isChanged = true;
  }
  return isChanged;
}

// Does not mark anything as shown, so repeated calls return the same events until
// NewNotificationShown is set.
void QorvEventNotificationContainer::GetNewEventIdentifiers(Identifiers& a_outList) const {
  for (const auto& state : QorvEventNotificationStates) {
    if (state->NewNotificationShown) continue;
    a_outList.push_back(New<QorvEventInstanceIdentifier>(state->TemplateId, state->GMTActiveEndTime));
  }
}

}  // namespace qorv
