#include "ui/town/TownEditHUDUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TownEditHUDUI) {}

void TownEditHUDUI::Init(bool /*a_fromTestDefenses*/) {
  NotBuilt("TownEditHUDUI::Init");
}
void TownEditHUDUI::SetReserveSlotForUnlockAnimation(bool /*a_reserve*/) {
  NotBuilt("TownEditHUDUI::SetReserveSlotForUnlockAnimation");
}
void TownEditHUDUI::RefreshCardForBuildingData(BuildingData* /*a_data*/) {
  NotBuilt("TownEditHUDUI::RefreshCardForBuildingData");
}
void TownEditHUDUI::OpenTowerSwapping(int32_t /*a_buildingTemplateID*/) {
  NotBuilt("TownEditHUDUI::OpenTowerSwapping");
}
void TownEditHUDUI::OnResetButtonClicked() {
  NotBuilt("TownEditHUDUI::OnResetButtonClicked");
}
void TownEditHUDUI::OnCancelButtonClicked() {
  NotBuilt("TownEditHUDUI::OnCancelButtonClicked");
}

}  // namespace qorv
