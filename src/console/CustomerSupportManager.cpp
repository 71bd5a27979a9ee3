#include "console/CustomerSupportManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CustomerSupportManager) {
  type.Implements<ICustomerSupportManager>();
}

bool CustomerSupportManager::CreateSupportTicket() {
  return false;
}

void CustomerSupportManager::OpenFAQ() {}

}  // namespace qorv
