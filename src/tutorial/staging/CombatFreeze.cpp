#include "tutorial/staging/CombatFreeze.h"

#include <algorithm>

#include "client/combat/UnitRenderBehavior.h"
#include "client/town/TownClientManager.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "ui/base/Screens.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(CombatFreeze) {}

Ref<CombatFreeze> CombatFreeze::s_current;

CombatFreeze::CombatFreeze(GameInstance& a_game)
    : m_game(&a_game), m_combat(a_game.Combat), m_town(a_game.CurrentTown) {}
CombatFreeze::~CombatFreeze() = default;

Ref<CombatFreeze> CombatFreeze::Acquire(GameInstance& a_game) {
  if (!s_current) {
    s_current = Ref<CombatFreeze>::Adopt(new CombatFreeze(a_game));
    s_current->Start();
  }
  ++s_current->m_holders;
  return s_current;
}

static std::vector<Ref<BuildingInstance>> BuildingsOf(const TownInstance& a_town) {
  std::vector<Ref<BuildingInstance>> buildings;
  for (const Ref<BuildingTileOccupant>& tile : a_town.Data->Grid->GetBuildings(false)) {
    if (tile->BuildingInstance()) buildings.push_back(tile->BuildingInstance());
  }
  return buildings;
}

// --- Pausing ---

void CombatFreeze::Start() {
  m_isOn = true;
  GameLogicProcessManager& logic = *m_game->Logic;
  m_combat->SetUpdating(false);
  m_combat->OnUnitDeployed.Add(this, &CombatFreeze::CitizenDeployed);
  m_combat->OnCurrentStageChanged.Add(this, &CombatFreeze::OnStageChanged);
  // Marks the recording as modified, since a replay may have another result.
  if (BattleRecording* recording = m_game->Input->Recording()) recording->m_adj = true;

  logic.RemoveProcess(m_combat);
  logic.RemoveProcess(m_combat->m_combatEffects);
  logic.RemoveProcess(&m_combat->Powers());
  m_combatEffects = std::exchange(m_combat->m_combatEffects, New<CombatEffectContainer>());
  logic.AddProcess(m_combat->m_combatEffects);

  for (const Ref<BuildingInstance>& building : BuildingsOf(*m_town)) {
    SceneObject* view = building->ViewTransform();
    if (view) {
      for (Animator* animator : view->GetAllInChildren<Animator>()) StopAnimator(animator);
    }
    if (building->TowerControl) building->TowerControl->SetPaused(true);
    logic.RemoveProcess(building);
    StopView(view);
  }
  for (const Ref<UnitInstance>& unit : m_town->ActiveCombatUnits()) {
    if (!unit->HasSpawned()) m_spawningUnits.push_back(unit);
    m_units.push_back(unit);
    unit->SetPaused(true);
    logic.RemoveProcess(unit);
    if (const UnitRenderBehavior* view = UnitRenderBehavior::Of(unit.Get())) StopAnimator(view->Animator());
    StopView(unit->ViewTransform());
  }
  StopView(TownClientManager::EffectContainer.Get());
}

void CombatFreeze::StopAnimator(Animator* a_animator) {
  if (!a_animator || !a_animator->Enabled()) return;
  a_animator->SetEnabled(false);
  m_animators.push_back(a_animator);
}
void CombatFreeze::StopView(SceneObject* a_view) {
  if (!a_view) return;
  for (Particles* particles : a_view->GetAllInChildren<Particles>()) {
    if (!particles->Playing()) continue;
    particles->Pause(false);
    m_particles.push_back(particles);
  }
}

// --- Units deployed during the freeze ---

void CombatFreeze::CitizenDeployed(UnitInstance* a_unit) {
  if (!a_unit) return;
  a_unit->SetPaused(true);
  m_game->Logic->RemoveProcess(a_unit);
  m_spawningUnits.push_back(a_unit);
  m_units.push_back(a_unit);
  // CombatHudPort does not update the energy display while the fight is paused.
  CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  if (hud) hud->SetRemainingDeployEnergy(m_combat->Goo, true, false);
  ++m_arriving;
  Runnable::Run(WaitForAnimator(this, a_unit), "WaitForAnimator");
}
Routine CombatFreeze::WaitForAnimator(Ref<CombatFreeze> a_self, Ref<UnitInstance> a_unit) {
  const InputRecorder& clock = *a_self->m_game->Input;
  const int32_t arrival = clock.FrameNumber() + (a_unit->Template() ? a_unit->Template()->CombatSpawnDuration : 0);
  while (a_self->m_isOn && clock.FrameNumber() < arrival) co_await NextFrame();
  if (a_self->m_isOn) {
    if (const UnitRenderBehavior* view = UnitRenderBehavior::Of(a_unit.Get())) a_self->StopAnimator(view->Animator());
    a_self->StopView(a_unit->ViewTransform());
  }
  co_await EndOfFrame();
  --a_self->m_arriving;
}

// --- Resuming ---

void CombatFreeze::Release() {
  Runnable::Run(ReleaseCR(this), "WaitForStopCombatProcessToEnd");
}
Routine CombatFreeze::ReleaseCR(Ref<CombatFreeze> a_self) {
  while (a_self->m_arriving > 0) co_await NextFrame();
  co_await EndOfFrame();
  co_await EndOfFrame();
  while (a_self->m_arriving > 0) co_await NextFrame();
  if (--a_self->m_holders == 0) a_self->RestartProcesses();
}

void CombatFreeze::ResumeIfConceded() {
  if (m_combat->BailOutOfCombat) RestartProcesses();
}

void CombatFreeze::RestartProcesses() {
  if (!m_isOn) return;
  // If the fight has ended or another town is shown, the processes must not be added again.
  if (!m_combat->InCombat() || m_game->CurrentTown != m_town) return OnStageChanged(m_combat->CurrentStage);
  StopListening();
  GameLogicProcessManager& logic = *m_game->Logic;
  m_combat->SetUpdating(true);
  for (const Ref<BuildingInstance>& building : BuildingsOf(*m_town)) {
    logic.AddProcess(building, !building->TowerControl && building->StatusEffects()->Count() == 0);
  }
  for (const Ref<UnitInstance>& unit : m_units) {
    if (!unit->AddedToWorld) continue;
    if (std::ranges::find(m_spawningUnits, unit) != m_spawningUnits.end()) unit->RecordSpawnTime();
    logic.AddProcess(unit);
  }
  RestartViews();

  const Ref<CombatEffectContainer> meanwhile = std::exchange(m_combat->m_combatEffects, m_combatEffects);
  logic.RemoveProcess(meanwhile);
  for (const Ref<CombatEffect>& effect : meanwhile->FindEffectInstances([](CombatEffect&) { return true; })) {
    m_combatEffects->AddEffect(effect);
  }
  logic.AddProcess(m_combat);
  logic.AddProcess(m_combatEffects);
  logic.AddProcess(&m_combat->Powers());
  m_combatEffects = nullptr;
}

// Also needed after the end of the fight, since models, towers and units may be used again in another one.
void CombatFreeze::RestartViews() {
  for (const Ref<BuildingInstance>& building : BuildingsOf(*m_town)) {
    if (building->TowerControl) building->TowerControl->SetPaused(false);
  }
  for (const Ref<UnitInstance>& unit : std::exchange(m_units, {})) unit->SetPaused(false);
  m_spawningUnits.clear();
  for (const Ref<Animator>& animator : std::exchange(m_animators, {})) {
    if (animator) animator->SetEnabled(true);
  }
  for (const Ref<Particles>& particles : std::exchange(m_particles, {})) {
    if (particles && particles->Paused()) particles->Play(false);
  }
}

void CombatFreeze::StopListening() {
  m_isOn = false;
  if (s_current == this) s_current = nullptr;
  m_combat->OnUnitDeployed.Remove(this, &CombatFreeze::CitizenDeployed);
  m_combat->OnCurrentStageChanged.Remove(this, &CombatFreeze::OnStageChanged);
}

// Ends the freeze without resuming the fight, since the fight has ended or its town was left.
void CombatFreeze::OnStageChanged(CombatManager::Stage) {
  if (!m_isOn) return;
  StopListening();
  m_combat->SetUpdating(true);
  if (const auto effects = std::exchange(m_combatEffects, nullptr)) effects->DestroyEffects();
  RestartViews();
}

}  // namespace qorv
