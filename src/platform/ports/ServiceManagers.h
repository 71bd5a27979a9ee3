// Interfaces of the service managers, for code that does not know the classes of the game. Each manager implements one
// of them; CoreManagers finds it by its interface. (Interfaces without functions have a pure virtual destructor, which
// makes them abstract.)
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Value.h"

namespace qorv {

class Decimal;
class IPlatformUserProfile;
class SocialGift;

class IAppsFlyerManager {
  QORV_INTERFACE(IAppsFlyerManager)
  struct KeyValuePair {
    QORV_STRUCT(KeyValuePair)
    std::string Key;
    std::string Text;
  };
  virtual ~IAppsFlyerManager() = default;
  // a_args holds pairs, or a single map of texts; throws for anything else. The Post functions return false if there is
  // no attribution service.
  virtual bool PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args) = 0;
  virtual bool PostPlayTimerEvent() = 0;
  // For purchases with real money.
  virtual bool PostPurchaseEvent(const std::string& a_currency, const Decimal& a_cost, const std::string& a_sku) = 0;
  virtual void Register() = 0;  // registers the player who is signed in
};
class ICatalogManager {
  QORV_INTERFACE(ICatalogManager)
  virtual ~ICatalogManager() = default;
  virtual void StartStore() = 0;
};
class ICurrencyManager {
  QORV_INTERFACE(ICurrencyManager)
  virtual ~ICurrencyManager() = default;
  virtual void StartExchange() = 0;
};
class ICustomerSupportManager {
  QORV_INTERFACE(ICustomerSupportManager)
  virtual ~ICustomerSupportManager() = default;
  virtual bool CreateSupportTicket() = 0;  // returns true if the support page opens
  // Adds callbacks to those that are already registered.
  virtual void SetCallbacks(std::function<void()> a_OnError, std::function<void(bool a_withError)> a_OnClose) = 0;
};
class IFriendManager {
  QORV_INTERFACE(IFriendManager)
  virtual ~IFriendManager() = default;
  virtual bool CanCollectSocialGifts() = 0;
  // True if the store supports the contents of the gift.
  virtual bool IsGiftValid(const SocialGift* a_gift) = 0;
  virtual void NotifyGiftsReceived(const std::string& a_title, const std::string& a_body,
                                   const std::vector<Ref<SocialGift>>& a_gifts) = 0;
};
class ILoginManager {
  QORV_INTERFACE(ILoginManager)
  virtual ~ILoginManager() = 0;
};
class IMailboxManager {
  QORV_INTERFACE(IMailboxManager)
  virtual ~IMailboxManager() = default;
  virtual void Init() = 0;  // for the account that is signed in
};
class IMarketingManager {
  QORV_INTERFACE(IMarketingManager)
  virtual ~IMarketingManager() = default;
  virtual void Init() = 0;              // for the account that is signed in
  virtual bool PostLoginEvent() = 0;    // call after each login; returns false if no service received the event
  virtual void SetupAdvertising() = 0;  // call after the store has started
};
class IPersistManager {
  QORV_INTERFACE(IPersistManager)
  virtual ~IPersistManager() = default;
  // a_forceRestart: a different player has signed in.
  virtual void StartPersistence(bool a_forceRestart, std::function<void()> a_onPersistenceStarted) = 0;
  virtual void FlushImmediate(std::function<void()> a_onFlushComplete) = 0;
  virtual void LoadPlayerData() = 0;  // loads the player's picture
};
class IPushNotificationManager {
  QORV_INTERFACE(IPushNotificationManager)
  virtual ~IPushNotificationManager() = 0;
};
// An advertising network. This game has none.
class ITapjoyManager {
  QORV_INTERFACE(ITapjoyManager)
  virtual ~ITapjoyManager() = default;
  virtual void DisplayClientRewardedVideoAd(const std::string& a_event) = 0;
  virtual void DisplayOfferWall() = 0;
  virtual void DisplayVideoAd() = 0;
  virtual bool PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args) = 0;
  virtual void Register() = 0;
  virtual void RegisterViewEvents(std::function<void()> a_started, std::function<void()> a_finished,
                                  std::function<void(bool)> a_adComplete) = 0;
  virtual void UnregisterViewEvents() = 0;
};
class IUserManager {
  QORV_INTERFACE(IUserManager)
  virtual ~IUserManager() = default;
  // Loads users by the ids of their handles. Unknown users are omitted from the result.
  virtual void LoadUsers(const std::vector<std::string>& a_handleIDs,
                         std::function<void(const std::vector<InterfaceRef<IPlatformUserProfile>>&)> a_onLoaded) = 0;
  virtual void NotifyFriendRequestAccepted() = 0;
  virtual void NotifyTooManyFriends() = 0;
};

}  // namespace qorv
