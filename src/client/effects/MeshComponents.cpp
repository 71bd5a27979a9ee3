#include "client/effects/MeshComponents.h"

#include <cmath>

#include "engine/view/MeshDrawn.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ExtendBounds) {
  QORV_FIELDS(m_boundsOffset, m_applyToChildren);
}
QORV_DESCRIBE(VertexColors) {
  QORV_FIELDS(m_vertexColor);
}

void ExtendBounds::OnEnabled() {
  std::vector<MeshHolder*> holders;
  if (m_applyToChildren) {
    holders = Owner().GetAllInChildren<MeshHolder>();
  } else if (MeshHolder* own = Get<MeshHolder>()) {
    holders.push_back(own);
  }
  const Vector3 reach(std::abs(m_boundsOffset.x), std::abs(m_boundsOffset.y), std::abs(m_boundsOffset.z));
  for (MeshHolder* holder : holders) {
    const Ref<Mesh> mesh = holder->Own();
    if (!mesh) continue;
    const Bounds box = mesh->Box();
    m_meshes.push_back({mesh, box});
    mesh->SetBox({box.center + m_boundsOffset, (box.extents + reach * 2) * 2});
  }
}

void ExtendBounds::OnDisabled() {
  for (const Extended& extended : m_meshes) {
    if (extended.mesh) extended.mesh->SetBox(extended.box);
  }
  m_meshes.clear();
}

void VertexColors::OnEnabled() {
  MeshHolder* holder = m_currentMesh ? nullptr : Get<MeshHolder>();
  if (holder && holder->Own()) {
    m_currentMesh = holder->Own();
    m_initialColors = m_currentMesh->Colors();
  }
  UpdateColors();
}

void VertexColors::OnFrame() {
  if (!m_currentMesh || m_initialColors.empty()) {
    SetEnabled(false);
  } else {
    UpdateColors();
  }
}

void VertexColors::UpdateColors() {
  if (!m_currentMesh || m_initialColors.empty() || m_vertexColor == m_previousColor) return;
  std::vector<Color> colors(static_cast<size_t>(m_currentMesh->VertexCount()), Color(0, 0, 0, 0));
  for (size_t i = 0; i < std::min(colors.size(), m_initialColors.size()); ++i) {
    const Color& initial = m_initialColors[i];
    colors[i] = {m_vertexColor.r * initial.r, m_vertexColor.g * initial.g, m_vertexColor.b * initial.b,
                 m_vertexColor.a * initial.a};
  }
  m_currentMesh->SetColors(std::move(colors));
  m_previousColor = m_vertexColor;
}

}  // namespace qorv
