// The small bar on a unit's card that rates its crystals for the current level of the town.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class CitizenData;
class Picture;
class SceneObject;

// Hides the bar if a_unit is null or the player has not received any crystals yet.
void ShowCrystalEfficiency(const Ref<SceneObject>& a_bar, const Ref<Picture>& a_fill, const CitizenData* a_unit);

}  // namespace qorv
