#include "ui/town/BuildingSelectedUI.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BuildingSelectedUI) {}

}  // namespace qorv
