#include "engine/screen/UprightScale.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UprightScale) {
  type.Namespace("Engine");
  type.Add("width", &Self::m_width);
}

float UprightScale::Of(const SceneObject& a_object) {
  const auto* scale = a_object.Get<UprightScale>();
  return scale ? scale->Scale() : 1;
}

void UprightScale::Fit() {
  const ScreenRect* parent = Place().Parent();
  const Vector3 now = Owner().LocalScale();
  if (!parent || !(m_width > 0) || now == Vector3::Zero) return;
  const bool isShownAgain = now == Vector3::One && m_scale != 1;
  if (parent->Size() == m_room && m_width == m_fittedWidth && !isShownAgain) return;
  m_room = parent->Size();
  m_fittedWidth = m_width;
  // If a parent is already enlarged by its own UprightScale, its scale may be reverted if necessary.
  const float smallest = Owner().Parent() ? 1 / Of(*Owner().Parent()) : 1;
  // Nearly square displays would otherwise be too low for the enlarged screen.
  constexpr float c_widestShape = 0.75f;
  const float width = std::min(m_room.x, m_room.y * c_widestShape);
  m_scale = m_room.y > m_room.x ? std::max(smallest, width / m_width) : 1;
  if (Place().AnchorMin() != Place().AnchorMax()) Place().SetSizeDelta(m_room * (1 / m_scale - 1));
  Owner().SetLocalScale(Vector3::One * m_scale);
}

}  // namespace qorv
