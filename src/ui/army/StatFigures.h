// Helpers that convert combat values for display, such as distances to tiles and ticks to seconds. Used by the source
// files of UnitDetailsStatEntryList.
#pragma once

#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/crystals/CrystalModificationContainerView.h"

namespace qorv::StatFigures {

using ModifierType = Enums::CrystalModifierType;
using Text = Ref<LocalizationText>;
using View = CrystalModificationContainerView;

const LocSettings& Texts();
template <class T>
T* Find(const CombatDisplayDataContainer* a_data) {
  return a_data ? a_data->GetDisplayDataByType<T>() : nullptr;
}

inline FixedValue Tiles(FixedValue a_distance) {
  return a_distance / TILE_SIZE;
}
// For differences made by crystals, which are converted in single precision.
inline FixedValue TilesOfDifference(FixedValue a_distance) {
  return a_distance.ToFloat() / TILE_SIZE.ToFloat();
}
inline FixedValue SecondsOfTicks(FixedValue a_ticks) {
  return a_ticks / InputRecorder::COMBAT_FRAME_RATE;
}
inline FixedValue SecondsOfTicks(float a_ticks) {
  return a_ticks / InputRecorder::COMBAT_FRAME_RATE.ToFloat();
}
inline int32_t WholeSecondsOfTicks(int32_t a_ticks) {
  return a_ticks / InputRecorder::COMBAT_FRAME_RATE.ToInt();
}
inline FixedValue AttackInterval(const UnitTemplate& a_unit) {
  return static_cast<float>(a_unit.RateOfFireCentiSeconds) / 100.0f;
}
// Truncated. Returns 0 if the interval is not positive.
inline int32_t PerSecond(int32_t a_damage, FixedValue a_interval) {
  if (a_interval <= FixedValue::ZERO) return 0;
  return FixedValue::Truncate(static_cast<float>(a_damage) / a_interval.ToFloat());
}

Text TileCount(FixedValue a_range, bool a_convert);
// The text for "40 x 3" if an attack hits several targets at once, otherwise null.
Text ManyTargets(int32_t a_targets);
FixedValue ManyTargetsNumber(int32_t a_targets);

Ref<UnitTemplate> FindUnit(int32_t a_id);  // null if the id is unknown

}  // namespace qorv::StatFigures
