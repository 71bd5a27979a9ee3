// The small bar on a unit's card that tells how well it is equipped for the level of the town.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class CitizenData;
class Picture;
class SceneObject;

// Hidden without a unit, and until the player has got his first crystal.
void ShowCrystalEfficiency(const Ref<SceneObject>& a_bar, const Ref<Picture>& a_fill, const CitizenData* a_unit);

}  // namespace qorv
