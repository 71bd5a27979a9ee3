// The pages on which the player finds help.
#pragma once

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class CustomerSupportManager final : public MonoSingleton<CustomerSupportManager> {
  QORV_TYPE(CustomerSupportManager, MonoSingleton<CustomerSupportManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  Event<bool> OnClose;         // with an error
  bool CreateSupportTicket();  // whether the page opens
  void OpenFAQ();
};

}  // namespace qorv
