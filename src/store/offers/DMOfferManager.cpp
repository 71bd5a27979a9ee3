#include "store/offers/DMOfferManager.h"

#include "foundation/time/Clock.h"
#include "foundation/time/EpochTimeConversion_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMOfferManager) {}

Event<> DMOfferManager::OnOffersAdded;

void DMOfferManager::CheckAndShowDMOffers() {}

DMOfferGroup* DMOfferManager::GetOfferGroupFromItem(const Item& /*a_item*/) {
  return nullptr;
}

bool DMOfferManager::DMOfferEnabled(const DMOfferGroup& /*a_group*/) const {
  return false;
}

bool DMOfferManager::IsPurchasedItem(const Item& /*a_item*/) {
  return false;
}

void DMOfferManager::ItemPurchased(const Item& /*a_item*/) {}

std::string DMOfferManager::GetUnviewedOfferId() const {
  return {};
}

void DMOfferManager::AddViewedPreBoosterGroup(const std::string& /*a_offerId*/) {}

void DMOfferManager::CreateAndDisplayOffer(DMOfferGroup& /*a_group*/, std::function<void()> a_onOfferClosed,
                                           bool /*a_openedFromShop*/, bool /*a_buyState*/) {
  if (a_onOfferClosed) a_onOfferClosed();
}

float DMOfferManager::CalculateTimeRemaining(const std::string& a_expireTime) {
  if (a_expireTime.empty()) return 0;
  const TimeSpan left = EpochTimeConversion_Extension::TryParseUTC(a_expireTime) - Clock::Utc();
  return static_cast<float>(left.TotalSeconds());
}

TimeSpan DMOfferManager::CSRDMTimeAdjustment() {
  return {};
}

}  // namespace qorv
