#include "ui/events/ActiveEventEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventInstance.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventEntry) {}

ActiveEventEntry::ActiveEventEntry() = default;
ActiveEventEntry::~ActiveEventEntry() = default;

void ActiveEventEntry::Init(Ref<QorvEventInstance> /*a_event*/, ActiveEventsUI* /*a_parent*/) {
  NotBuilt("ActiveEventEntry::Init");
}

void ActiveEventEntry::RefreshView() {
  NotBuilt("ActiveEventEntry::RefreshView");
}

void ActiveEventEntry::Clear() {
  NotBuilt("ActiveEventEntry::Clear");
}

void ActiveEventEntry::OnShopButtonClicked() {
  NotBuilt("ActiveEventEntry::OnShopButtonClicked");
}

void ActiveEventEntry::RevealDetails() {
  NotBuilt("ActiveEventEntry::RevealDetails");
}

void ActiveEventEntry::RemoveRewardsAvailableBanner() {
  NotBuilt("ActiveEventEntry::RemoveRewardsAvailableBanner");
}

QorvEventInstance* ActiveEventEntry::EventInstance() const {
  return m_eventInstance.Get();
}

}  // namespace qorv
