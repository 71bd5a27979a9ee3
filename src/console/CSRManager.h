// The console of the customer service, if this client has one.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class CSRManager final : public MonoSingleton<CSRManager> {
  QORV_TYPE(CSRManager, MonoSingleton<CSRManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  bool CSREnabled() const { return false; }
  bool CSRMenuIsOn() const { return false; }
  void ToggleCSRMenu();
};

}  // namespace qorv
