// The pane of ActiveEventsUI in which the currencies of events are spent.
#include "client/NotBuilt.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/EventMarketSectionView.h"

namespace qorv {

void ActiveEventsUI::InitShop() {}
void ActiveEventsUI::SetupSectionViews() {}
void ActiveEventsUI::CleanupSectionViews() {}

void ActiveEventsUI::OnShopButtonClicked(ActiveEventEntry* /*a_eventView*/) {
  NotBuilt("ActiveEventsUI::OnShopButtonClicked");
}
void ActiveEventsUI::FilterShop(int32_t /*a_marketComponentID*/) {
  NotBuilt("ActiveEventsUI::FilterShop");
}
void ActiveEventsUI::SelectTab(int32_t /*a_num*/) {
  NotBuilt("ActiveEventsUI::SelectTab");
}
void ActiveEventsUI::OnScroll(Vector2 /*a_val*/) {
  NotBuilt("ActiveEventsUI::OnScroll");
}
void ActiveEventsUI::UpdateTabViews(int32_t /*a_num*/) {
  NotBuilt("ActiveEventsUI::UpdateTabViews");
}
void ActiveEventsUI::OnShopItemDetailsShown(EventMarketItemEntry* /*a_shopItem*/) {
  NotBuilt("ActiveEventsUI::OnShopItemDetailsShown");
}

void ActiveEventsUI::UpdateShopResourceBar(QorvEventMarketComponentInstance* /*a_marketComponentInstance*/,
                                           bool /*m_immediateUpdate*/) {}

}  // namespace qorv
