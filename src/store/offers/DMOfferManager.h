// The offers that are made to the player, and which of them he has seen.
#pragma once

#include <functional>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class DMOfferGroup;
class Item;

class DMOfferManager final : public MonoSingleton<DMOfferManager> {
  QORV_TYPE(DMOfferManager, MonoSingleton<DMOfferManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }

  static Event<> OnOffersAdded;

  bool HasOffers() const { return false; }
  bool HasOffersWaitingToShow() const { return false; }
  void CheckAndShowDMOffers();
  DMOfferGroup* GetOfferGroupFromItem(const Item& a_item);  // may be none
  bool DMOfferEnabled(const DMOfferGroup& a_group) const;
  bool IsPurchasedItem(const Item& a_item);
  void ItemPurchased(const Item& a_item);
  std::string GetUnviewedOfferId() const;  // empty without one
  void AddViewedPreBoosterGroup(const std::string& a_offerId);
  void CreateAndDisplayOffer(DMOfferGroup& a_group, std::function<void()> a_onOfferClosed, bool a_openedFromShop,
                             bool a_buyState);

  // Seconds until a moment given in milliseconds since 1970; 0 for an empty text.
  static float CalculateTimeRemaining(const std::string& a_expireTime);
  static TimeSpan CSRDMTimeAdjustment();  // of the console
  // By the console: offers that the player has not seen count as seen.
  static inline bool CSRDisableDMOffers = false;
};

}  // namespace qorv
