// Places a label on the main canvas over a position in the world. Must be called each frame, after the camera has
// moved.
#pragma once

#include "engine/scene/SceneObject.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

inline void PlaceOnCanvas(SceneObject& a_label, const Vector3& a_worldPosition) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (canvas) a_label.SetLocalPosition(canvas->WorldToCanvas(a_worldPosition));
}

}  // namespace qorv
