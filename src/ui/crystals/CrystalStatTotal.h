// What a unit reaches with all its crystals in the property that one of them changes, as the inspection of crystals
// shows it: hit points, damage of its power, size of its minions' area.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CrystalPropertyModifier;
class LocalizationText;

struct CrystalStatTotal {
  // Unfit: the unit has no such thing at all, so that the crystal's own value is shown. Unknown: nothing can be said.
  enum class Outcome { Known, Unknown, Unfit };

  static CrystalStatTotal Find(const CrystalPropertyModifier& a_modifier, const CitizenData& a_citizen);

  static CrystalStatTotal Unfit();

  Outcome Result = Outcome::Unknown;
  Enums::StatBlockType Stat = Enums::StatBlockType::None;
  FixedValue Value;
  bool IsModded = false;  // by crystals
  bool IsDecimal = false;
  LocalizationText* Text = nullptr;  // none: the one of numbers
};

}  // namespace qorv
