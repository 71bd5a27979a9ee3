#include "ui/army/StatFigures.h"

#include "client/start/QorvSimClient.h"
#include "simulation/units/UnitManager.h"

namespace qorv::StatFigures {

const LocSettings& Texts() {
  return *QorvSimClient::Instance()->LocSettings();
}

Text TileCount(FixedValue a_range, bool a_convert) {
  return Texts().GetTileCountLocText(a_range, a_convert, false);
}

Text ManyTargets(int32_t a_targets) {
  return a_targets >= 2 ? Texts().MultiAttackGenericNumber() : nullptr;
}
FixedValue ManyTargetsNumber(int32_t a_targets) {
  return a_targets >= 2 ? FixedValue(a_targets) : FixedValue::ZERO;
}

Ref<UnitTemplate> FindUnit(int32_t a_id) {
  const UnitManager* units = UnitManager::Instance();
  return units ? units->FindUnit(a_id) : nullptr;
}

}  // namespace qorv::StatFigures
