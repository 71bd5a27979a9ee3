#include "engine/view/Light.h"

#include "engine/view/ShownList.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LightKind) {
  type.Namespace("Engine");
  QORV_MEMBERS(LightKind, Sun, Point, Spot);
}

QORV_DESCRIBE_STRUCT(Haze) {
  type.Namespace("Engine");
  QORV_FIELDS(color, start, end);
}

QORV_DESCRIBE(Light) {
  type.Namespace("Engine");
  QORV_FIELDS(kind, color, haze);
}

const std::vector<Light*>& Light::All() {
  return ShownList<Light>::The().Items();
}
const Light* Light::Sun() {
  const Light* newest = nullptr;
  for (const Light* light : All()) {
    if (light->kind == LightKind::Sun && (!newest || light->m_shown > newest->m_shown)) newest = light;
  }
  return newest;
}
void Light::OnEnabled() {
  static uint32_t s_shown = 0;
  m_shown = ++s_shown;
  ShownList<Light>::The().Add(this, m_place);
}
void Light::OnDisabled() {
  ShownList<Light>::The().Remove(m_place);
}

}  // namespace qorv
