#include "client/buildings/BuildingClientMeshData.h"

#include "engine/animation/Animator.h"
#include "engine/view/Drawn.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(BuildingClientMeshData) {
  QORV_FIELDS(m_mesh, m_shadow, m_renderers);
}

static const NameHash c_gateOpenTrigger = "GateOpen";
static const NameHash c_gateCloseTrigger = "GateClose";
static const NameHash c_inspectionCelebrateAnim = "InspectionCelebrate";

BuildingClientMeshData::BuildingClientMeshData() = default;
BuildingClientMeshData::~BuildingClientMeshData() = default;

void BuildingClientMeshData::FindAnimators() {
  if (m_init) return;
  m_init = true;
  if (m_mesh) m_meshAnimator = m_mesh->Get<qorv::Animator>();
  if (m_shadow) m_shadowAnimator = m_shadow->Get<qorv::Animator>();
}
Animator* BuildingClientMeshData::Animator() {
  FindAnimators();
  return m_meshAnimator.Get();
}

void BuildingClientMeshData::SetShadowVisibility(bool a_visible) {
  UIUtils::SetActive(m_shadow, a_visible);
}

void BuildingClientMeshData::SetGateOpenState(bool a_isOpen) {
  FindAnimators();
  const NameHash trigger = a_isOpen ? c_gateOpenTrigger : c_gateCloseTrigger;
  UIUtils::SetTrigger(m_meshAnimator, trigger);
  UIUtils::SetTrigger(m_shadowAnimator, trigger);
}
void BuildingClientMeshData::Celebrate() {
  FindAnimators();
  UIUtils::Play(m_meshAnimator, c_inspectionCelebrateAnim);
  UIUtils::Play(m_shadowAnimator, c_inspectionCelebrateAnim);
}

void BuildingClientMeshData::SetVisible(bool a_visible) {
  UIUtils::SetEnabled(m_meshAnimator, a_visible);
  UIUtils::SetEnabled(m_shadowAnimator, a_visible);
  for (const Ref<Drawn>& renderer : m_renderers) UIUtils::SetEnabled(renderer, a_visible);
  for (const Particles* smoke : Owner().GetAllInChildren<Particles>(true)) smoke->Owner().SetActive(a_visible);
}

}  // namespace qorv
