// Finds the managers of services by their interface, for code that does not know the classes of the game:
//
//   if (IPersistManager* storage = CoreManagers::PersistManager()) storage->FlushImmediate(...);
//
// "ReflectionFiles/CoreManagerInterfaces" lists the classes. If several implement an interface, the most derived one is
// used. The first result is cached for the whole program run, even if it is null. Main thread only.
#pragma once

#include "platform/ports/ServiceManagers.h"

namespace qorv {

class TypeInfo;

class CoreManagers {
 public:
  static constexpr const char* REFLECTION_FILE = "CoreManagerInterfaces";

  // All of these may return null.
  static IAppsFlyerManager* AppsFlyerManager() { return FindManager<IAppsFlyerManager>(); }
  static ICatalogManager* CatalogManager() { return FindManager<ICatalogManager>(); }
  static ICurrencyManager* CurrencyManager() { return FindManager<ICurrencyManager>(); }
  static ICustomerSupportManager* CustomerSupportManager() { return FindManager<ICustomerSupportManager>(); }
  static IFriendManager* FriendManager() { return FindManager<IFriendManager>(); }
  static ILoginManager* LoginManager() { return FindManager<ILoginManager>(); }
  static IMailboxManager* MailboxManager() { return FindManager<IMailboxManager>(); }
  static IMarketingManager* MarketingManager() { return FindManager<IMarketingManager>(); }
  static IPersistManager* PersistManager() { return FindManager<IPersistManager>(); }
  static IPushNotificationManager* PushNotificationManager() { return FindManager<IPushNotificationManager>(); }
  static ITapjoyManager* TapjoyManager() { return FindManager<ITapjoyManager>(); }
  static IUserManager* UserManager() { return FindManager<IUserManager>(); }

  // True for classes that the list may contain.
  static bool IsCoreManagerInterface(const TypeInfo& a_filterType);

 private:
  template <class T>
  static T* FindManager() {
    return dynamic_cast<T*>(Find(T::StaticType()));
  }
  static Object* Find(const TypeInfo& a_interface);
};

}  // namespace qorv
