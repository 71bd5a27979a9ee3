// Finds the managers of the services by what they are, for code that does not name the game's own classes:
//
//   if (IPersistManager* storage = CoreManagers::PersistManager()) storage->FlushImmediate(...);
//
// "ReflectionFiles/CoreManagerInterfaces" lists the classes; the most derived one of a kind counts. The first answer
// stays for the whole run, also when there was no manager. Main thread.
#pragma once

#include "platform/ports/ServiceManagers.h"

namespace qorv {

class TypeInfo;

class CoreManagers {
 public:
  static constexpr const char* REFLECTION_FILE = "CoreManagerInterfaces";

  // Each may be none.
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

  // A class that can be listed.
  static bool IsCoreManagerInterface(const TypeInfo& a_filterType);

 private:
  template <class T>
  static T* FindManager() {
    return dynamic_cast<T*>(Find(T::StaticType()));
  }
  static Object* Find(const TypeInfo& a_interface);
};

}  // namespace qorv
