// The pages on which the player finds help.
#pragma once

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class CustomerSupportManager final : public MonoSingleton<CustomerSupportManager>, public ICustomerSupportManager {
  QORV_TYPE(CustomerSupportManager, MonoSingleton<CustomerSupportManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  Event<bool> OnClose;  // with an error
  bool CreateSupportTicket() override;
  void OpenFAQ();
};

}  // namespace qorv
