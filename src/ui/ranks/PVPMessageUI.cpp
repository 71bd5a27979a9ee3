#include "ui/ranks/PVPMessageUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PVPMessageUI) {}

void PVPMessageUI::Init(bool /*a_victory*/, const std::string& /*a_opponentTownName*/) {
  NotBuilt("PVPMessageUI::Init");
}

}  // namespace qorv
