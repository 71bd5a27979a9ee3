// The editor of the town: cards of what can be placed, and what the layout costs.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class BuildingData;

class TownEditHUDUI final : public Component {
  QORV_TYPE(TownEditHUDUI, Component)
 public:
  void Init(bool a_fromTestDefenses);
  void SetReserveSlotForUnlockAnimation(bool a_reserve);
  void RefreshCardForBuildingData(BuildingData* a_data);
  void OpenTowerSwapping(int32_t a_buildingTemplateID);
  void OnResetButtonClicked();
  void OnCancelButtonClicked();
};

}  // namespace qorv
