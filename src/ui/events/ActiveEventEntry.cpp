#include "ui/events/ActiveEventEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "ui/events/ActiveEventsUI.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventEntry) {}

ActiveEventEntry::ActiveEventEntry() = default;
ActiveEventEntry::~ActiveEventEntry() = default;

void ActiveEventEntry::Init(Ref<QorvEventInstance> /*a_instance*/, ActiveEventsUI* /*a_parentUI*/) {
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
QorvEventInstance* ActiveEventEntry::EventInstance() const {
  return m_eventInstance.Get();
}
QorvEventMarketComponentInstance* ActiveEventEntry::MarketComponentInstance() const {
  NotBuilt("ActiveEventEntry::MarketComponentInstance");
}
bool ActiveEventEntry::EventHasUnclaimedRewards() const {
  NotBuilt("ActiveEventEntry::EventHasUnclaimedRewards");
}
void ActiveEventEntry::RemoveRewardsAvailableBanner() {
  NotBuilt("ActiveEventEntry::RemoveRewardsAvailableBanner");
}
void ActiveEventEntry::RevealDetails() {
  NotBuilt("ActiveEventEntry::RevealDetails");
}
void ActiveEventEntry::RevealDetails(bool /*a_loadMap*/) {
  NotBuilt("ActiveEventEntry::RevealDetails");
}
void ActiveEventEntry::OnArsenalButtonClicked() {
  NotBuilt("ActiveEventEntry::OnArsenalButtonClicked");
}
void ActiveEventEntry::OnAcceleratorButtonClicked() {
  NotBuilt("ActiveEventEntry::OnAcceleratorButtonClicked");
}

void ActiveEventEntry::OnStarted() {}
void ActiveEventEntry::OnFrame() {}

void ActiveEventEntry::UpdateTime() {
  NotBuilt("ActiveEventEntry::UpdateTime");
}

FixedValue ActiveEventEntry::ActivityMultiplier() const {
  return m_booster && m_eventInstance && m_eventInstance->Boosted() ? m_booster->m_multiplier : FixedValue(1);
}

}  // namespace qorv
