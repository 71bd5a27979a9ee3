#include "simulation/units/TowerControl.h"

#include <algorithm>

#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/TowerGunStates.h"

namespace qorv {

bool TowerControl::s_AllDefenseBuildingsPaused = false;

TowerControl::TowerControl(BuildingInstance& a_building)
    : m_towerData(As<BuildingDataDefenseTower>(a_building.Data)), m_buildingInstance(a_building) {
  const int32_t targets = Template().m_numTargets;
  const size_t guns = static_cast<size_t>(std::max(targets, 1));
  m_towerStates.resize(guns);
  m_targets.resize(guns);
  m_attackEffects.resize(guns);
  m_aimsAtItself = targets == 0;
  m_rangeIsMinTargetingConstraint = static_cast<bool>(As<BuildingDataArtilleryDefenseTower>(m_towerData));
}
TowerControl::~TowerControl() = default;

BuildingDataDefenseTower& TowerControl::TowerData() const {
  return *m_towerData;
}
void TowerControl::SetTowerData(Ref<BuildingDataDefenseTower> a_data) {
  m_towerData = std::move(a_data);
}
const TowerDataTemplate& TowerControl::Template() const {
  return *m_towerData->DataTemplate();
}

void TowerControl::EnterCombatMode() {
  if (!m_towerClientData) {
    m_towerClientData = TowerViewPort::Get().FindView(m_buildingInstance);
    View().Initialize(*this);
  }
  View().StartCombat();
  m_paused = s_AllDefenseBuildingsPaused;
  m_operating = true;
  m_buildingInstance.OnInstanceDied.Add(this, &TowerControl::TowerDestroyed);
  ResetTargets();
  for (size_t i = 0; i < m_towerStates.size(); ++i) {
    if (!m_towerStates[i]) m_towerStates[i] = std::make_unique<TowerGun>(*this, static_cast<int32_t>(i));
    m_towerStates[i]->Machine().SetCurrentState(HandleActivationState::Instance());
  }
  ResetRotation();
}

void TowerControl::ExitCombatMode() {
  if (m_operating) m_buildingInstance.OnInstanceDied.Remove(this, &TowerControl::TowerDestroyed);
  ResetTargets();
  for (const std::unique_ptr<TowerGun>& gun : m_towerStates) {
    if (gun) gun->Machine().SetCurrentState(nullptr);
  }
  for (auto& effects : m_attackEffects) effects.clear();
  m_operating = false;
  View().EndCombat();
  ResetRotation();
}

void TowerControl::UpdateTick() {
  if (!m_paused && m_operating) {
    for (const std::unique_ptr<TowerGun>& gun : m_towerStates) {
      if (gun) gun->Machine().UpdateTick();
    }
  }
  View().UpdateTick();
}

void TowerControl::SetPaused(bool a_paused) {
  m_paused = a_paused;
  if (a_paused) {
    EnterPausedState();
  } else {
    ExitPausedState();
  }
}
void TowerControl::EnterPausedState() {
  View().EnterPausedState();
}
void TowerControl::ExitPausedState() {
  if (m_buildingInstance.HP > 0) View().ExitPausedState();
}

void TowerControl::StunStart() {
  SetPaused(true);
  for (int32_t i = 0; i < GunCount(); ++i) {
    if (InterruptAttackEffects(i)) ResetAttackCooldown(i);
  }
}
void TowerControl::StunEnd() {
  SetPaused(false);
}

bool TowerControl::InterruptAttackEffects(int32_t a_gunIndex) {
  auto& effects = m_attackEffects[static_cast<size_t>(a_gunIndex)];
  const size_t count = effects.size();
  for (size_t i = count; i-- > 0;) {
    if (!effects[i]->IsWaitingToStart()) continue;
    effects[i]->DestroyEarly();
    effects.erase(effects.begin() + static_cast<ptrdiff_t>(i));
  }
  return effects.size() != count;
}
void TowerControl::ResetAttackCooldown(int32_t a_gunIndex) {
  const std::unique_ptr<TowerGun>& gun = m_towerStates[static_cast<size_t>(a_gunIndex)];
  if (gun) gun->Machine().SetCurrentState(FireState::Instance());
}

void TowerControl::Fire(int32_t a_gunIndex) {
  Fire(m_buildingInstance, GetTarget(a_gunIndex), a_gunIndex);
}

void TowerControl::Fire(BuildingInstance& a_attacker, TargetableInstance* a_victim, int32_t a_gunIndex) {
  const TowerDataTemplate& tower = Template();
  if (tower.AttackEffectData.empty()) return;
  CombatManager& combat = *m_buildingInstance.Game->Combat;
  View().Fire(a_gunIndex);
  combat.NotifyInstanceAttack(&a_attacker, a_victim);

  auto& effects = m_attackEffects[static_cast<size_t>(a_gunIndex)];
  effects.clear();
  CombatEffectsHelper::EffectList made;
  for (const Ref<CombatEffectLevelData>& levelData : tower.AttackEffectData) {
    const Ref<CombatEffectParticipant> participant = combat.CreateNewCombatEffectParticipant();
    CombatEffectsHelper::PlayTowerCombatEffects(*participant, levelData, m_buildingInstance, a_victim,
                                                m_towerData->Level(), a_gunIndex, &made);
    effects.insert(effects.end(), made.begin(), made.end());
  }
}

void TowerControl::PlayEffects(const std::vector<Ref<CombatEffectLevelData>>& a_effects, TargetableInstance* a_target) {
  for (const Ref<CombatEffectLevelData>& levelData : a_effects) {
    const Ref<CombatEffectParticipant> participant =
        m_buildingInstance.Game->Combat->CreateNewCombatEffectParticipant();
    CombatEffectsHelper::PlayTowerCombatEffects(*participant, levelData, m_buildingInstance, a_target,
                                                m_towerData->Level(), -1);
  }
}

void TowerControl::OnActivate() {
  View().Activate();
  PlayEffects(Template().ActivateEffectData, &m_buildingInstance);
}
void TowerControl::OnEnterScoutingMode() {
  PlayEffects(Template().ScoutingEffectData, &m_buildingInstance);
}

void TowerControl::OnDeath(TargetableInstance* a_target) {
  // Creates a participant that is not used, because it takes an id, and the ids are part of recorded battles.
  TargetableInstance* target = a_target ? a_target : &m_buildingInstance;
  m_buildingInstance.Game->Combat->CreateNewCombatEffectParticipant()->AddCombatEffectData(
      New<CombatResultTargetData>(target, &m_buildingInstance));
  PlayEffects(Template().DeathEffectData, a_target);
}

void TowerControl::TowerDestroyed(TargetableInstance* a_tower) {
  a_tower->OnInstanceDied.Remove(this, &TowerControl::TowerDestroyed);
  m_operating = false;
  OnDeath(nullptr);
  View().TowerDestroyed();
}

void TowerControl::TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& a_effects,
                                  TargetableInstance* a_target) {
  View().TriggerAbility(a_effects, a_target);
}

}  // namespace qorv
