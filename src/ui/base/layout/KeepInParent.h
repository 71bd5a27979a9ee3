// For what pops up beside something that was tapped near the rim of the display.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

// Moves the object so that the area, told in its own space, lies inside the rectangle of its parent.
void KeepInParent(SceneObject& a_object, const Rect& a_area);

}  // namespace qorv
