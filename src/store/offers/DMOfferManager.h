// Makes offer groups of the catalog's offers, finds out which are new to the player, and opens each new one once, at a
// quiet moment. Everybody else asks here: whether there are offers, which group an item belongs to, whether it was
// bought. An offer is seen as soon as it was found in the catalog, on any device.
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

  // Once a catalog has come.
  void CheckAndShowDMOffers();
  void ForgetOffers();     // those of the player before
  bool HasOffers() const;  // that run and were not bought, whether or not they are switched on
  bool HasOffersWaitingToShow() const { return !m_unseenDMOfferGroups.empty(); }
  bool ContainsOffer(const std::string& a_sku) const;
  bool ContainsUnseenOffer(const std::string& a_sku) const;
  // Since the shop was opened last. Kept on the device.
  bool HasUnviewedDMOffers() const { return m_hasUnviewedDMOffers; }
  void SetHasUnviewedDMOffers(bool a_has);

  DMOfferGroup* GetOfferGroupFromItem(const Item& a_item);  // may be none
  bool DMOfferEnabled(const DMOfferGroup& a_group) const;
  bool IsPurchasedItem(const Item& a_item);
  void ItemPurchased(const Item& a_item);

  // Opens the offer's screen unless it was bought or is over. a_openedFromShop and a_buyState: see DMOfferUISingle.
  void CreateAndDisplayOffer(const Item& a_item, std::function<void()> a_onOfferClosed, bool a_openedFromShop,
                             bool a_buyState);
  // In any case.
  void CreateAndDisplayOffer(DMOfferGroup& a_group, std::function<void()> a_onOfferClosed, bool a_openedFromShop,
                             bool a_buyState);

  // Of the next new group that a booster announces; empty without one.
  std::string GetUnviewedOfferId() const;
  void AddViewedPreBoosterGroup(const std::string& a_offerId);

  // Seconds by the device's clock until a moment given in milliseconds since 1970; 0 for an empty text.
  static double CalculateTimeRemaining(const std::string& a_expireTime);
  static bool IsItemExpired(const Item& a_item);
  // The player looks at his own town, which he does not edit and which has no new level to show, or at the map.
  static bool IsHomeOrOnMap();

  // By the console. The span by which offers end sooner reads as none while there is no console; setting adds to it.
  static TimeSpan CSRDMTimeAdjustment();
  static void SetCSRDMTimeAdjustment(TimeSpan a_more);
  void CSRMarkOffersUnpurchased();
  static inline bool CSRDisableDMOffers = false;  // new offers count as seen, and none opens

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static void AddToGroup(Groups& a_groups, const Ref<Item>& a_item);
  static bool CanShowOffers();
  void BuildGroups();
  Routine PresentCR();
  bool ShowNextOffer();
  void OnStorePurchase(const Purchasing::Response* a_response, const std::function<void()>& a_continue);

  // An offer that was new when it was found stands in both lists, in groups of their own.
  Groups m_unseenDMOfferGroups;
  Groups m_allDMOfferGroups;
  Groups m_viewedPreBoosterGroups;  // of the unseen ones
  RoutineHandle m_presentation;
  bool m_isBuilding = false;
  bool m_hasUnviewedDMOffers = false;
  static inline TimeSpan sm_csrDMTimeAdjustment;
};

}  // namespace qorv
