// Slots that hold template ids: the player's army or the defence towers of a town. Screens edit both through this
// interface.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

class ITemplateSlotContainer {
  QORV_INTERFACE(ITemplateSlotContainer)
  virtual ~ITemplateSlotContainer() = default;

  virtual int32_t GetSlotCount() const = 0;
  virtual int32_t FindOccupant(int32_t a_id) const = 0;   // -1 if not found
  virtual int32_t GetOccupant(int32_t a_slot) const = 0;  // -1 if there is no such slot
  virtual bool ReplaceOccupant(int32_t a_slot, int32_t a_id) = 0;
  virtual bool SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) = 0;
  virtual bool IsSlotLocked(int32_t a_slot) const = 0;
};

}  // namespace qorv
