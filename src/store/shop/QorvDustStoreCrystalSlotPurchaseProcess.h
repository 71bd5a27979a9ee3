// Buys the crystal of a slot of the dust store.
#pragma once

#include "foundation/events/Event.h"

namespace qorv {

class QorvDustStoreCrystalSlotPurchaseProcess final {
 public:
  static inline Event<> OnPurchaseCrystalFail;
};

}  // namespace qorv
