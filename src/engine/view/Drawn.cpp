#include "engine/view/Drawn.h"

#include "engine/screen/Canvas.h"
#include "engine/view/ShownList.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Drawn) {
  type.Namespace("Engine");
  type.Add("material", &Self::m_material);
  type.Add("sortingLayer", &Self::m_sortingLayer);
  type.Add("sortingOrder", &Self::m_sortingOrder);
  QORV_FIELDS(castsShadows);
}

const std::vector<Drawn*>& Drawn::All() {
  return ShownList<Drawn>::The().Items();
}

void Drawn::OnAttached() {
  Canvas::LooksChanged(Owner());
}
void Drawn::OnEnabled() {
  ShownList<Drawn>::The().Add(this, m_place);
}
void Drawn::OnDisabled() {
  ShownList<Drawn>::The().Remove(m_place);
}

Bounds Drawn::Box() const {
  return {Owner().Position(), Vector3::Zero};
}

void Drawn::SetSharedMaterial(Ref<Material> a_material) {
  m_material = std::move(a_material);
  m_ownsMaterial = false;
  ++m_change;
}

const Ref<Material>& Drawn::OwnMaterial() {
  if (m_material && !m_ownsMaterial) {
    m_material = m_material->Copy();
    m_ownsMaterial = true;
    ++m_change;
  }
  return m_material;
}

void Drawn::SetOverrides(Overrides a_overrides) {
  m_overrides = std::move(a_overrides);
  ++m_change;
}

}  // namespace qorv
