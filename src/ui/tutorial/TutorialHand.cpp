#include "ui/tutorial/TutorialHand.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"

namespace qorv {

QORV_DESCRIBE(TutorialHand) {
  QORV_FIELDS(m_animator);
  QORV_METHODS(DeployObject);
}

TutorialHand::TutorialHand() = default;
TutorialHand::~TutorialHand() = default;

void TutorialHand::InitMultiTap(Ref<SceneObject> a_deployable, Vector3 a_target) {
  m_deployableObj = std::move(a_deployable);
  m_target = a_target;
  m_canDeploy = true;
  m_deployedObjects.clear();
  if (m_animator) m_animator->Set("MultiTap", true);
  if (CombatManager* combat = Current::Combat()) combat->OnUnitDeployed.Add(this, &TutorialHand::UnitDeployed);
}

void TutorialHand::DeployObject() {
  constexpr float c_seconds = 3;
  if (!m_canDeploy || !m_deployableObj) return;
  SceneObject* shown = SceneObject::Clone(*m_deployableObj);
  shown->SetPosition(m_target);
  shown->SetRotation(Quaternion());
  shown->LookAt({0, shown->Position().y, 0});
  m_deployedObjects.emplace_back(shown);
  Destroy(shown, c_seconds);
}

void TutorialHand::OnFrame() {
  if (m_canDeploy && !m_deployedObjects.empty() && !m_deployedObjects.front()) m_deployedObjects.pop_front();
}

void TutorialHand::UnitDeployed(UnitInstance* /*a_unit*/) {
  m_canDeploy = false;
  for (const Ref<SceneObject>& shown : std::exchange(m_deployedObjects, {})) Destroy(shown);
}

}  // namespace qorv
