/*
 * Registers the slot interface with the type system, listing no members.
 */
#include "simulation/player/ITemplateSlotContainer.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ITemplateSlotContainer) {}

}  // namespace qorv
