#include "ui/offers/DMOfferUISingle.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUISingle) {}

Event<> DMOfferUISingle::OnCollectItems;

DMOfferUISingle::DMOfferUISingle() = default;
DMOfferUISingle::~DMOfferUISingle() = default;

void DMOfferUISingle::Init(DMOfferGroup& /*a_group*/, std::function<void()> /*a_closedCallback*/,
                           std::function<void()> /*a_onBeginAnimateClose*/, bool /*a_openedFromShop*/,
                           bool /*a_buyState*/) {
  NotBuilt("DMOfferUISingle::Init");
}

void DMOfferUISingle::Init(Item& /*a_item*/, DMOfferGroup& /*a_group*/, std::function<void()> /*a_closedCallback*/,
                           std::function<void()> /*a_onBeginAnimateClose*/, bool /*a_openedFromShop*/,
                           bool /*a_buyState*/) {
  NotBuilt("DMOfferUISingle::Init");
}

void DMOfferUISingle::SetTitles(const std::string& /*a_title*/, const std::string& /*a_subTitle*/) {
  NotBuilt("DMOfferUISingle::SetTitles");
}

void DMOfferUISingle::OnActionButton() {
  NotBuilt("DMOfferUISingle::OnActionButton");
}

void DMOfferUISingle::BuyOffer(QorvCatalogStoreItem& /*a_storeItem*/) {
  NotBuilt("DMOfferUISingle::BuyOffer");
}

void DMOfferUISingle::ShowFX(bool /*a_show*/) {}

void DMOfferUISingle::CreateUnitOrTowerDisplay(const DMOfferDisplayData& /*a_data*/) {}

void DMOfferUISingle::UpdateLayout() {}

}  // namespace qorv
