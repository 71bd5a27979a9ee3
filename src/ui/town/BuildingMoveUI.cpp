#include "ui/town/BuildingMoveUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BuildingMoveUI) {}

void BuildingMoveUI::SetAcceptButtonEnabled(bool /*a_enabled*/) {
  NotBuilt("BuildingMoveUI::SetAcceptButtonEnabled");
}
void BuildingMoveUI::CancelBtnClicked() {
  NotBuilt("BuildingMoveUI::CancelBtnClicked");
}

}  // namespace qorv
