#include "ui/base/layout/KeepInParent.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"

namespace qorv {

// If the area is larger than the parent, its upper left corner stays visible.
void KeepInParent(SceneObject& a_object, const Rect& a_area) {
  constexpr float c_margin = 8;
  const SceneObject* parent = a_object.Parent();
  if (!parent || !parent->Rect()) return;
  const Rect room = parent->Rect()->Area();
  Vector3 place = a_object.LocalPosition();
  place.x = std::min(place.x, room.x + room.width - c_margin - a_area.x - a_area.width);
  place.x = std::max(place.x, room.x + c_margin - a_area.x);
  place.y = std::max(place.y, room.y + c_margin - a_area.y);
  place.y = std::min(place.y, room.y + room.height - c_margin - a_area.y - a_area.height);
  a_object.SetLocalPosition(place);
}

}  // namespace qorv
