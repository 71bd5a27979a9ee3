// Creates offer groups from the catalog, detects new offers, and shows each new group once when the player is not busy.
// Also tells whether there are offers, which group an item belongs to, and whether it was bought. An offer counts as
// seen as soon as it was found in the catalog on any device.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "platform/instances/Singleton.h"
#include "store/purchases/Purchasing.h"

namespace qorv {

class DMOfferGroup;
class DMOfferUI;
class Item;
class LogSubSystem;

class DMOfferManager final : public MonoSingleton<DMOfferManager> {
  QORV_TYPE(DMOfferManager, MonoSingleton<DMOfferManager>)
 public:
  using Groups = std::vector<Ref<DMOfferGroup>>;

  static constexpr const char* HAS_UNVIEWED_DMS_KEY = "HasUnviewedDMOffers";
  static LogSubSystem& SubSys;
  static Event<> OnOffersAdded;

  DMOfferManager();
  ~DMOfferManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Must be called after the catalog was loaded.
  void CheckAndShowDMOffers();
  void ForgetOffers();     // called when the account changes
  bool HasOffers() const;  // true if there are active offers that were not bought, even if they are disabled
  bool HasOffersWaitingToShow() const { return !m_unseenDMOfferGroups.empty(); }
  bool ContainsOffer(const std::string& a_sku) const;
  bool ContainsUnseenOffer(const std::string& a_sku) const;
  // True if there are new offers since the shop was last opened. Saved on the device.
  bool HasUnviewedDMOffers() const { return m_hasUnviewedDMOffers; }
  void SetHasUnviewedDMOffers(bool a_has);

  DMOfferGroup* GetOfferGroupFromItem(const Item& a_item);  // may be null
  bool DMOfferEnabled(const DMOfferGroup& a_group) const;
  bool IsPurchasedItem(const Item& a_item);
  void ItemPurchased(const Item& a_item);

  // Opens the screen of the offer, unless the offer was bought or has expired. For a_openedFromShop and a_buyState see
  // DMOfferUISingle.
  void CreateAndDisplayOffer(const Item& a_item, std::function<void()> a_onOfferClosed, bool a_openedFromShop,
                             bool a_buyState);
  // Always opens the screen. Returns null if it cannot be created.
  Ref<DMOfferUI> CreateAndDisplayOffer(DMOfferGroup& a_group, std::function<void()> a_onOfferClosed,
                                       bool a_openedFromShop, bool a_buyState);

  // Returns the group id of the next new offer that a booster has yet to announce, or an empty string.
  std::string GetUnviewedOfferId() const;
  void AddViewedPreBoosterGroup(const std::string& a_offerId);

  // Returns the seconds until a_expireTime, based on the device's clock. a_expireTime is in milliseconds since 1970.
  // Returns 0 if it is empty.
  static double CalculateTimeRemaining(const std::string& a_expireTime);
  static bool IsItemExpired(const Item& a_item);
  // True if the player is on the map or in his own town. In the town, false while he edits it, and while a new town
  // level or an open safe is shown.
  static bool IsHomeOrOnMap();

  // Makes offers expire earlier. Set adds to the current value. Get returns 0 if the console is disabled.
  static TimeSpan CSRDMTimeAdjustment();
  static void SetCSRDMTimeAdjustment(TimeSpan a_more);
  void CSRMarkOffersUnpurchased();
  static inline bool CSRDisableDMOffers = false;  // set by the console: new offers count as seen and are not shown

  void OnCreated() override;

 private:
  static void AddToGroup(Groups& a_groups, const Ref<Item>& a_item);
  static bool CanShowOffers();
  void BuildGroups();
  Routine PresentCR();
  bool ShowNextOffer();
  void OnStorePurchase(const Purchasing::Response* a_response, const std::function<void()>& a_continue);

  // An offer that is new is in both lists, in separate groups.
  Groups m_unseenDMOfferGroups;
  Groups m_allDMOfferGroups;
  Groups m_viewedPreBoosterGroups;  // part of the unseen groups
  RoutineHandle m_presentation;
  bool m_isBuilding = false;
  bool m_hasUnviewedDMOffers = false;
  static inline TimeSpan sm_csrDMTimeAdjustment;
};

}  // namespace qorv
