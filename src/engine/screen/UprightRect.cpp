#include "engine/screen/UprightRect.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/LayoutGroup.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UprightRect) {
  type.Namespace("Engine");
  type.Add("anchorMin", &Self::m_anchorMin);
  type.Add("anchorMax", &Self::m_anchorMax);
  type.Add("pivot", &Self::m_pivot);
  type.Add("at", &Self::m_at);
  type.Add("size", &Self::m_size);
  type.Add("scale", &Self::m_scale);
  type.Add("isTaken", &Self::m_isTaken);  // so that copies know which values are in use
}

void UprightRect::Fit() {
  if (Display::IsUpright() == m_isTaken) return;
  m_isTaken = !m_isTaken;
  ScreenRect& place = Place();
  const Vector2 min = std::exchange(m_anchorMin, place.AnchorMin());
  const Vector2 max = std::exchange(m_anchorMax, place.AnchorMax());
  const Vector2 pivot = std::exchange(m_pivot, place.Pivot());
  const Vector2 at = std::exchange(m_at, place.At());
  const Vector2 size = std::exchange(m_size, place.SizeDelta());
  place.SetAnchors(min, max);
  place.SetPivot(pivot);
  place.SetSizeDelta(size);
  place.SetAt(at);
  if (m_scale > 0) {
    const float scale = std::exchange(m_scale, Owner().LocalScale().x);
    Owner().SetLocalScale(Vector3::One * scale);
  }
  // A layout group must position it again: the stored position is that from before the last rotation.
  const ScreenRect* parent = place.Parent();
  if (parent && parent->m_group) parent->m_group->ItemsChanged();
}

}  // namespace qorv
