#include "ui/army/StatFigures.h"

#include "localisation/LocSettings.h"
#include "simulation/units/UnitManager.h"

namespace qorv::StatFigures {

const LocSettings& Texts() {
  return LocSettings::Current();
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
  return UnitManager::Get().FindUnit(a_id);
}

}  // namespace qorv::StatFigures
