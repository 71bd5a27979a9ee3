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

void UprightScale::Fit() {
  const ScreenRect* parent = Place().Parent();
  if (!parent || parent->Size() == m_room || !(m_width > 0)) return;
  m_room = parent->Size();
  const float scale = m_room.y > m_room.x ? std::max(1.0f, m_room.x / m_width) : 1;
  Place().SetSizeDelta(m_room * (1 / scale - 1));
  Owner().SetLocalScale(Vector3::One * scale);
}

}  // namespace qorv
