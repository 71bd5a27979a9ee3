/*
 * Gives each manager interface a type description without fields, and defines the two destructors
 * that are declared pure.
 */
#include "platform/ports/ServiceManagers.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IAppsFlyerManager) {}
QORV_DESCRIBE_INTERFACE(ICatalogManager) {}
QORV_DESCRIBE_INTERFACE(ICurrencyManager) {}
QORV_DESCRIBE_INTERFACE(ICustomerSupportManager) {}
QORV_DESCRIBE_INTERFACE(IFriendManager) {}
QORV_DESCRIBE_INTERFACE(ILoginManager) {}
QORV_DESCRIBE_INTERFACE(IMailboxManager) {}
QORV_DESCRIBE_INTERFACE(IMarketingManager) {}
QORV_DESCRIBE_INTERFACE(IPersistManager) {}
QORV_DESCRIBE_INTERFACE(IPushNotificationManager) {}
QORV_DESCRIBE_INTERFACE(ITapjoyManager) {}
QORV_DESCRIBE_INTERFACE(IUserManager) {}

// A pure virtual destructor still needs a body, because the destructors of derived classes call
// it; without these two, implementations would not link.
ILoginManager::~ILoginManager() = default;
IPushNotificationManager::~IPushNotificationManager() = default;

}  // namespace qorv
