// The value that a unit reaches with all its crystals, for the property that one of them modifies: for example its
// health, the damage of its power, or the attack radius of its minions. Displayed by CrystalInspectionStatEntry.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CrystalPropertyModifier;
class LocalizationText;

struct CrystalStatTotal {
  // Unfit: the unit does not have this property, so the value of the crystal itself is displayed. Unknown: nothing is
  // displayed.
  enum class Outcome { Known, Unknown, Unfit };

  static CrystalStatTotal Find(const CrystalPropertyModifier& a_modifier, const CitizenData& a_citizen);

  static CrystalStatTotal Unfit();

  Outcome Result = Outcome::Unknown;
  Enums::StatBlockType Stat = Enums::StatBlockType::None;
  FixedValue Value;
  bool IsModded = false;  // true if crystals change the value
  bool IsDecimal = false;
  LocalizationText* Text = nullptr;  // null: use LocSettings::GenericNumber()
};

}  // namespace qorv
