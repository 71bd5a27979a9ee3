#include "ui/events/EventUIAlert.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/world/events/QorvEventData.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/ThermometerEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(EventUIAlert) {}

void EventUIAlert::OnStarted() {
  ActiveEventsUI::OnOpen.Add(this, &EventUIAlert::OnEventsOpened);
  QorvEventData::OnAddEventProgress.Add(this, &EventUIAlert::CheckAlertStatus);
  QorvEventData::OnSynced.Add(this, &EventUIAlert::CheckAlertStatus);
  ThermometerEventDetailsPanel::OnRewardCollected.Add(this, &EventUIAlert::CheckAlertStatus);
  Start(CheckOnceLoadedCR());
}
Routine EventUIAlert::CheckOnceLoadedCR() {
  co_await While([] { return !Current::Player(); });
  CheckAlertStatus();
}
void EventUIAlert::OnEventsOpened(bool a_opened) {
  if (!a_opened) CheckAlertStatus();
}

static bool HasReward(const QorvEventData& a_record, const QorvEventThermometerComponentInstance& a_bar) {
  const QorvEventInstance* event = a_record.FindEventInstance(a_bar);
  return event && event->IsEventStillValid() && LiveEvents::HasReward(a_bar);
}
void EventUIAlert::CheckAlertStatus() {
  const QorvEventData* record = LiveEvents::Record();
  EnableAlert(record && std::ranges::any_of(record->m_activeThermometerContainer.m_componentInstances,
                                            [&](const auto& a_bar) { return HasReward(*record, *a_bar); }));
}

}  // namespace qorv
