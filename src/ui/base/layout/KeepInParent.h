// For popups next to a tapped object, which may be close to the edge of the display.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

// Moves the object so that a_area (in the object's local space) lies inside its parent's rectangle.
void KeepInParent(SceneObject& a_object, const Rect& a_area);

}  // namespace qorv
