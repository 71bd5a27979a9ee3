#include "simulation/units/TowerGunStates.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

HandleActivationState* HandleActivationState::Instance() {
  static HandleActivationState instance;
  return &instance;
}
FindTargetState* FindTargetState::Instance() {
  static FindTargetState instance;
  return &instance;
}
TurnToTargetState* TurnToTargetState::Instance() {
  static TurnToTargetState instance;
  return &instance;
}
FireState* FireState::Instance() {
  static FireState instance;
  return &instance;
}
CooldownState* CooldownState::Instance() {
  static CooldownState instance;
  return &instance;
}
IdleState* IdleState::Instance() {
  static IdleState instance;
  return &instance;
}

static TargetableInstance* TargetOf(const TowerGun& a_gun) {
  return a_gun.Instance.GetTarget(a_gun.m_gunID);
}
static bool CanBeAimedAt(const TargetableInstance* a_target) {
  return a_target && a_target->ValidTarget() && a_target->CanBeTargeted(TargetableInstance::TargetingFlags::Direct);
}

bool TowerGunState::CheckCancelToFindTarget(const TowerGun& a_gun) {
  const TowerDataTemplate& tower = a_gun.Instance.Template();
  if (tower.m_numTargets < 1) return false;
  TargetableInstance* target = TargetOf(a_gun);
  return !CanBeAimedAt(target) || !a_gun.Instance.TargetInRange(*target) ||
         !IsWithin(target->MovementType(), tower.m_targetTypes);
}

void HandleActivationState::EnterState(TowerGun& a_gun) {
  a_gun.m_activationDelay = 0;
}

QorvState<TowerGun>* HandleActivationState::UpdateState(TowerGun& a_gun) {
  TowerControl& control = a_gun.Instance;
  const TowerDataTemplate& tower = control.Template();
  if (const TowerActivateMethod* method = tower.ActivateMethod()) {
    const BuildingInstance& building = control.Building();
    if (!method->EvaluateActivation(control, building, building.Game->CurrentTown->Attackers(),
                                    a_gun.m_activationDelay)) {
      return nullptr;
    }
  }
  control.OnActivate();
  if (tower.m_numTargets > 0) return FindTargetState::Instance();
  if (tower.AttackEffectData.empty()) return IdleState::Instance();
  return FireState::Instance();
}

void HandleActivationState::ExitState(TowerGun& a_gun) {
  BuildingInstance& building = a_gun.Instance.Building();
  building.Game->Combat->NotifyInstanceActivate(&building);
  a_gun.Instance.View().StartActiveEffect();
}

QorvState<TowerGun>* FindTargetState::UpdateState(TowerGun& a_gun) {
  a_gun.Instance.EvaluateTarget(a_gun.m_gunID);
  if (!CanBeAimedAt(TargetOf(a_gun))) return nullptr;
  if (a_gun.Instance.Template().m_maxRotSpeed < 1) return FireState::Instance();
  return TurnToTargetState::Instance();
}

void TurnToTargetState::CheckTargetRange(TowerGun& a_gun) {
  TargetableInstance* target = TargetOf(a_gun);
  if (a_gun.m_targetEnteredRange || !target || !a_gun.Instance.TargetInRange(*target)) return;
  a_gun.m_targetEnteredRange = true;
  a_gun.m_timeToTurn = a_gun.Instance.TurnToTarget(a_gun.m_gunID);
}
void TurnToTargetState::EnterState(TowerGun& a_gun) {
  a_gun.m_targetEnteredRange = false;
  a_gun.m_timeToTurn = 0;
  CheckTargetRange(a_gun);
}
QorvState<TowerGun>* TurnToTargetState::UpdateState(TowerGun& a_gun) {
  if (CheckCancelToFindTarget(a_gun)) return FindTargetState::Instance();
  a_gun.Instance.Building().EngagedTarget = TargetOf(a_gun);
  CheckTargetRange(a_gun);
  if (!a_gun.m_targetEnteredRange) return nullptr;
  if (--a_gun.m_timeToTurn > 0) return nullptr;
  return FireState::Instance();
}

QorvState<TowerGun>* FireState::UpdateState(TowerGun& a_gun) {
  if (CheckCancelToFindTarget(a_gun)) return FindTargetState::Instance();
  a_gun.Instance.Building().EngagedTarget = TargetOf(a_gun);
  a_gun.Instance.Fire(a_gun.m_gunID);
  return CooldownState::Instance();
}

void CooldownState::EnterState(TowerGun& a_gun) {
  a_gun.m_cooldownTickCount = 0;
}
QorvState<TowerGun>* CooldownState::UpdateState(TowerGun& a_gun) {
  const int32_t cooldown = a_gun.Instance.TowerData().GetModifiedAttackCooldownInTicks();
  ++a_gun.m_cooldownTickCount;
  a_gun.Instance.Building().EngagedTarget = TargetOf(a_gun);
  if (a_gun.m_cooldownTickCount < cooldown) return nullptr;
  if (a_gun.Instance.Template().m_numTargets < 1) return FireState::Instance();
  return FindTargetState::Instance();
}

QorvState<TowerGun>* IdleState::UpdateState(TowerGun& /*a_gun*/) {
  return nullptr;
}

}  // namespace qorv
