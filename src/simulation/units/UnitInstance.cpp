#include "simulation/units/UnitInstance.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/EmptyPathDebugTracker.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/navigation/PathResult.h"

namespace qorv {

QORV_DESCRIBE(UnitInstance) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& UnitInstance::SubSys = LogSubSystem::Create("UnitInstance", LogLevel::All, LogLevel::Status);
bool UnitInstance::DebugUnitPathFindingOnSpawn = false;
bool UnitInstance::DebugUnitLogicDriverOnSpawn = false;

UnitInstance::UnitInstance() : m_statusEffects(New<StatusEffectSet>()), m_currPath(std::make_unique<PathResult>()) {}

UnitInstance::UnitInstance(GameInstance& a_game, int32_t a_templateID, BattleSide a_side, int32_t a_level,
                           bool a_cinematicMode)
    : UnitInstance() {
  SetData(a_game, a_templateID, a_side, a_level, a_cinematicMode, true, false);
}

UnitInstance::~UnitInstance() = default;

void UnitInstance::SetData(GameInstance& a_game, int32_t a_templateID, BattleSide a_side, int32_t a_level,
                           bool a_cinematicMode, bool a_ressable, bool a_wandering) {
  Game = &a_game;
  m_templateID = a_templateID;
  SetTemplate(UnitManager::Get().FindUnit(a_templateID), a_game.Input->GetNextCreatureID(), a_side, a_cinematicMode);
  m_level = std::max(1, a_level);
  m_nodePassageRules.m_ignoreGates = IsDefender();
  m_ressable = a_ressable;
  m_wandering = a_wandering;
  ClearImmunities();
  SetResultPrioritySourceID(NoSourceResultPriorityID);
  SetCurrentResultPriority(Enums::CombatResultPriority::None);
  CacheRange();
}

void UnitInstance::SetTemplate(Ref<UnitTemplate> a_template, int32_t a_instanceID, BattleSide a_side,
                               bool a_cinematicMode) {
  m_template = std::move(a_template);
  m_instanceID = a_instanceID;
  m_side = a_side;
  m_cinematicMode = a_cinematicMode;
  m_nodePassageRules.m_canUseIntermediateNodes = !m_template || !m_template->IsLarge;
}

void UnitInstance::Reset() {
  TargetableInstance::Reset();
  EngagedTarget = nullptr;
  OnInstanceDied.Clear();
  OnChildSpawned.Clear();
  OnMoveComplete.Clear();
  OnTurnComplete.Clear();
  OnFoundTargetCB.Clear();

  m_dealDamageEnabled = true;
  m_templateID = 0;
  m_level = 1;
  m_logicTask = BehaviourNode();
  m_statusEffects = New<StatusEffectSet>();
  m_moveTarget.ToZero();
  m_jumpState = JumpState::NotJumping;
  m_jumpTimer.ToZero();
  m_possibleTargetsWork.clear();
  m_selectedTargetsWork.clear();
  m_targetableWorkList.clear();
  m_attackCooldownModifier.Reset();
  m_moveSpeedModifier.ResetProperty();
  m_useRoads = false;
  m_debugName.clear();
  m_nodePassageRules = NodePassageRules();
  m_currPath->Clear();
  m_pathToleranceWork = nullptr;
  m_pathNode = 0;
  m_currPathLength.ToZero();
  m_shouldStepPathGen = false;
  m_position.ToZero();
  m_lastBlockedFrame = 0;
  m_blockFrameDelay = 0;
  m_cinematicMoveSpeed = FixedValue::NEGONE;
  m_deathTimer = 0;
  m_isMoving = false;
  m_template = nullptr;
  m_spawnTime = 0;
  m_attackCooldownTime = 0;
  m_timeSinceLastScheduleCheck = 0;
  m_currentTarget.Clear();
  m_suggestedTarget.Clear();
  m_attackEffects.clear();
  m_instanceID = 0;
  m_walkSpeed = FixedValue(10);
  m_movingToTarget = false;
  m_turningToTarget = false;
  m_stuckCount = 0;
  m_lastDistToTarget.ToZero();
  m_freePlace = {};
  PushesOthers = false;
  m_isPaused = false;
  m_touchingMobWithSameDestination = false;
  m_touchingStationaryUnit = false;
  m_debugTracker = nullptr;
  m_attackingTarget = false;
  m_cinematicMode = false;
  m_side = BattleSide::Attacker;
  m_ressable = true;
  m_wandering = false;
  m_canPush = true;
  m_push.ToZero();
  ReceiveDamageEnabled = true;
  CurrentLogicStepState = LogicStepState::Active;
  CinematicControl = false;
  JumpStartDuration.ToZero();
  JumpEndDuration.ToZero();
  ShouldStepPathFollow = false;
  SetRotation(0);
  SetResultPrioritySourceID(NoSourceResultPriorityID);
  SetCurrentResultPriority(Enums::CombatResultPriority::None);
}

// --- Properties ---

std::string UnitInstance::ToString() const {
  return (m_template ? m_template->DebugName : std::string()) + " " + std::to_string(m_instanceID);
}
std::string UnitInstance::GenerateDebugName() const {
  return "Unit: " + (m_template ? m_template->DebugName : std::string()) + " [" + std::to_string(m_instanceID) + "]";
}
std::string UnitInstance::GetTemplateIdentifier() const {
  return "U" + TargetableInstance::GetTemplateIdentifier();
}

int32_t UnitInstance::BaseMaxHP() const {
  return m_template ? m_template->GetMaxHealth(Level()) : 0;
}
int32_t UnitInstance::MaxLevel() const {
  return m_template ? static_cast<int32_t>(m_template->LevelData.size()) : 0;
}
FixedValue UnitInstance::SightRange() const {
  return m_template ? m_template->SightRange : FixedValue::ZERO;
}
bool UnitInstance::AttackOverWalls() const {
  return m_template && m_template->AttackOverWalls;
}
FixedValue UnitInstance::BaseRange() const {
  return m_template ? m_template->MaxAttackRange : FixedValue::ZERO;
}
FixedValue UnitInstance::RangeSquared() const {
  const FixedValue range = Range() + FixedValue::ONE;
  return range * range;
}
FixedValue UnitInstance::MoveSpeed() const {
  return m_template ? m_template->MoveSpeed : FixedValue::ZERO;
}
int32_t UnitInstance::GetMaxTargetCount() const {
  return m_template ? m_template->NumAttackTargets : 0;
}
StatusEffectSet* UnitInstance::StatusEffects() const {
  return m_statusEffects.Get();
}

GridData& UnitInstance::Grid() const {
  return *Game->CurrentTown->Data->Grid;
}
bool UnitInstance::IsInCombatMode() const {
  return Game->Combat->InCombat();
}
bool UnitInstance::ShouldWander() const {
  return m_wandering || IsInCombatMode();
}
bool UnitInstance::UseRoadsWhenPathing() const {
  return m_useRoads && !IsInCombatMode();
}

TargetListType UnitInstance::MyTargetList() const {
  const bool enemies = m_template && m_template->TargetsEnemies();
  const bool friendlies = m_template && m_template->TargetsFriendlies();
  if (enemies && friendlies) return TargetListType::Both;
  if (enemies) return IsAttacker() ? TargetListType::Defenders : TargetListType::Attackers;
  if (friendlies) return IsAttacker() ? TargetListType::Attackers : TargetListType::Defenders;
  return TargetListType::None;
}

// --- Adding to and removing from the world ---

FixedVector3 UnitInstance::GetDefaultSpawnPoint() {
  return GenerateRandomPosition();
}

// The points are the corners of five squares around the origin. The last one is never used, because NextInt excludes
// the upper limit.
FixedVector3 UnitInstance::GenerateRandomPosition() {
  constexpr int32_t c_corners[4][2] = {{1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
  const int32_t index = Game->Random->NextInt(0, 19);
  const int32_t distance = 2 + 3 * (index / 4);
  const auto& corner = c_corners[index % 4];
  return FixedVector3(distance * corner[0], 0, distance * corner[1]);
}

void UnitInstance::AddToWorld(std::optional<FixedVector3> a_position, bool a_preparingPlayback) {
  AddToWorldAtPoint(a_position ? *a_position : GetDefaultSpawnPoint(), a_preparingPlayback);
}

void UnitInstance::AddToWorldAtPoint(FixedVector3 a_position, bool a_preparingPlayback) {
  HP = MaxHP();
  if (AddedToWorld) return;
  m_blockFrameDelay = BASE_BLOCKED_DELAY + (m_instanceID & BLOCKED_DELAY_OFFSET_MASK);
  const FixedVector3 position = Grid().ClampPointToGridBounds(a_position);
  if (!m_template) return;
  m_debugName = GenerateDebugName();

  if (UnitViewPort::IsInstalled()) {
    SetUnitRenderBehavior(UnitViewPort::Get().AcquireView(BasePrefabTID()));
    if (m_unitRenderBehavior) {
      if (!CreateGameObject(View())) {
        UnitViewPort::Get().ReleaseView(View());
        m_unitRenderBehavior = nullptr;
        return;
      }
      View().PlaceInTown(ObjectName());
    }
  }
  InitLogic();

  SetDebugTracking(DebugUnitPathFindingOnSpawn);
  SetShouldStepPathGen(DebugUnitPathFindingOnSpawn);
  ShouldStepPathFollow = DebugUnitPathFindingOnSpawn;

  SetPosition(position);
  View().SyncPositionAndRotation();
  View().ShowUnit(true);
  AddedToWorld = true;
  UpdateUnitGridPosition();
  m_walkSpeed = MoveSpeed();
  RecordSpawnTime();
  if (!a_preparingPlayback) Game->Logic->AddProcess(this);
}

bool UnitInstance::CreateGameObject(UnitView& a_view) {
  return a_view.CreateModel(m_template->CombatPrefabID);
}

void UnitInstance::RemoveFromWorld() {
  const Ref<UnitInstance> self = this;  // keeps the unit alive: the town's lists may hold the last references
  ClearSpawnedInstances();
  if (AddedToWorld) {
    Stop();
    View().OnRemovedFromWorld();
  }
  m_unitRenderBehavior = nullptr;
  AddedToWorld = false;

  // Units, their targets and their effects refer to each other. Break these reference cycles.
  ReleaseReferences();
  m_logicTask = BehaviourNode();
  m_statusEffects = New<StatusEffectSet>();
  m_targetableWorkList.clear();
  m_attackEffects.clear();
  m_currentTarget.Clear();
  m_suggestedTarget.Clear();
  EngagedTarget = nullptr;
  RemoveAnalyzerFromWorld();
}

void UnitInstance::RemoveAnalyzerFromWorld() {
  const Ref<UnitInstance> self = this;
  RemoveFromGrid();
  Game->Logic->RemoveProcess(this);
  if (Game->CurrentTown) Game->CurrentTown->Remove(*this);
}

void UnitInstance::RemoveFromGrid() {
  if (m_gridX < 0) return;
  Game->UnitGrid->Leave(*this, m_gridY);
  m_gridX = -1;
}

void UnitInstance::UpdateUnitGridPosition() {
  if (!AddedToWorld) return;
  UnitGridTracker& grid = *Game->UnitGrid;
  const int32_t x = grid.GridX(m_position.x);
  const int32_t y = grid.GridY(m_position.z);
  if (m_gridX >= 0) {
    if (x == m_gridX && y == m_gridY) return;
    grid.Leave(*this, m_gridY);
  }
  grid.Enter(*this, x, y);
  m_gridX = x;
  m_gridY = y;
}

// --- Logic tick ---

void UnitInstance::LogicUpdate() {
  if (HP < 1) return DoUnitDeadLogicUpdate();
  if (CinematicControl) return DoCinematicMovementUpdate();

  ++m_timeSinceLastScheduleCheck;
  if (!m_isPaused) --m_attackCooldownTime;
  UpdateSchedule();
  MovementUpdate();
  StatusEffects()->UpdateTick();
  if (HasSpawned()) StepLogic();
  if (AnalyticsPort::IsInstalled()) CountFodderEngagement();
  m_touchingStationaryUnit = false;
}

void UnitInstance::DoUnitDeadLogicUpdate() {
  if (--m_deathTimer >= 0) return;
  RemoveFromWorld();
  ClearModifiedProperties();  // a boost that was applied after its death would keep the unit alive
}
void UnitInstance::DoCinematicMovementUpdate() {
  MovementUpdate();
  StatusEffects()->UpdateTick();
}

void UnitInstance::UpdateCombatSchedule() {
  if (m_timeSinceLastScheduleCheck <= c_ticksUntilScheduleCheck || !HasSpawned() ||
      m_timeSinceLastScheduleCheck <= TicksUntilScheduleCheck()) {
    return;
  }
  TargetableInstance* suggested = m_suggestedTarget.Instance.Get();
  if (m_shouldStepPathGen && suggested && suggested->ValidTarget() &&
      suggested->CanBeTargeted(TargetingFlags::Direct)) {
    return;
  }
  if (m_template->FirstTargetCategory() == UnitTemplate::TargetCategory::None) return;
  m_timeSinceLastScheduleCheck = 0;
  if (HP > 0) FindTarget();
}

void UnitInstance::StepLogic() {
  if (CurrentLogicStepState == LogicStepState::Paused) return;
  if (!IsLogicStopped) {
    // The running node may replace m_logicTask by calling RestartAI. The new node starts in the next tick.
    BehaviourNode running = std::move(m_logicTask);
    const bool goesOn = running.Advance();
    if (!m_logicTask && AddedToWorld) {
      if (!goesOn) IsLogicStopped = true;
      m_logicTask = goesOn && running.Result() == NodeResult::Success ? MainLogic() : std::move(running);
    }
  }
  if (CurrentLogicStepState == LogicStepState::Step) CurrentLogicStepState = LogicStepState::Paused;
}

void UnitInstance::InitLogic() {
  m_logicTask = MainLogic();
  IsLogicStopped = DebugUnitLogicDriverOnSpawn;
}
void UnitInstance::RestartAI() {
  InitLogic();
  ForceScheduleEvaluation();
}
void UnitInstance::ForceScheduleEvaluation() {
  InvalidateCurrentTarget();
  EvaluateInNextTick();
}
void UnitInstance::EvaluateInNextTick() {
  m_timeSinceLastScheduleCheck = TicksUntilScheduleCheck() + 1;
}
void UnitInstance::ClearScheduleCheckTimer() {
  InitLogic();
  m_timeSinceLastScheduleCheck = 0;
}
void UnitInstance::RecordSpawnTime() {
  m_spawnTime = IsInCombatMode() ? Frame() : 0;
}

void UnitInstance::Stop() {
  StopMoving();
  IsLogicStopped = true;
  InterruptAttackEffects();
}
void UnitInstance::StopAndHideUnit() {
  Stop();
  View().ShowUnit(false);
}
void UnitInstance::ShowUnit() {
  SetPosition(Grid().GetNearestOpenNodePosition(m_position));
  RestartAI();
  View().SyncPositionAndRotation();
  View().ShowUnit(true);
}

void UnitInstance::HandleEndOfCombat(bool a_isWinner, float a_delay) {
  constexpr int32_t c_ticksPerSecond = 30;
  m_isPaused = true;
  StopMoving();
  View().HandlePostCombatSequence(a_isWinner, IsAttacker(), a_delay,
                                  m_template ? m_template->PostCombatCelebrateDuration / c_ticksPerSecond : 0);
}

// --- View ---

void UnitInstance::SetUnitRenderBehavior(InterfaceRef<UnitView> a_view) {
  m_unitRenderBehavior = std::move(a_view);
  if (m_unitRenderBehavior) m_unitRenderBehavior->SetUnit(this);
}
void UnitInstance::ShowCombatIcon(int32_t a_iconTID) {
  View().ShowCombatIcon(a_iconTID);
}
void UnitInstance::SetActiveCurve(const std::string& a_tintCurveIdentifier, float a_durationInSeconds) {
  View().StartTintCurve(a_tintCurveIdentifier, a_durationInSeconds);
}
void UnitInstance::StartTintCurve(const std::string& a_curveName) {
  View().StartTintCurve(a_curveName, -1);
}
void UnitInstance::StopTintCurve(const std::string& a_curveName) {
  View().StopTintCurve(a_curveName);
}
std::optional<Vector3> UnitInstance::GetChatNodePosition() const {
  return View().GetChatNodePosition();
}
SceneObject* UnitInstance::GetChatNode() const {
  return View().GetChatNode();
}
SceneObject* UnitInstance::GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex, Vector3 a_location) {
  return View().GetAttachNode(a_nodeName, a_effectIndex, a_location);
}
void UnitInstance::RegisterAttachNodeOverrides(const std::string&, std::vector<Ref<SceneObject>>) {}
void UnitInstance::UnregisterAttachNodeOverrides(const std::string&) {}
void UnitInstance::PopulateAttackTintCurveData(CombatEffectParticipant& a_participant) {
  if (!m_template) return;
  a_participant.AddCombatEffectData(
      New<CombatImpactTintCurveData>(m_template->AttackTintCurveName, m_template->AttackTintCurveDuration));
}

// --- Debugging of path searches ---

IPathDebugTracker& UnitInstance::DebugTracker() const {
  return m_debugTracker ? *m_debugTracker : EmptyPathDebugTracker::Instance();
}
bool UnitInstance::DebugTracking() const {
  return &DebugTracker() != &EmptyPathDebugTracker::Instance();
}
void UnitInstance::SetDebugTracking(bool a_tracks) {
  m_debugTracker = a_tracks ? &LoggingOnlyTracker::Instance() : nullptr;
}
void UnitInstance::SetShouldStepPathGen(bool a_steps) {
  m_shouldStepPathGen = a_steps;
  DebugTracker().SetShouldStepPathGen(a_steps);
  if (a_steps) return;
  DebugTracker().SetAllowNextPathStep(true);
  DebugTracker().SetWaitingOnNextPathStep(false);
}
bool UnitInstance::AllowNextPathGenStep() const {
  return DebugTracker().AllowNextPathStep();
}
void UnitInstance::SetAllowNextPathGenStep(bool a_allows) {
  DebugTracker().SetAllowNextPathStep(a_allows);
}
bool UnitInstance::WaitingOnNextPathGenStep() const {
  return DebugTracker().WaitingOnNextPathStep();
}
bool UnitInstance::ShouldSkipToPathConstruction() const {
  return DebugTracker().ShouldSkipToPathConstruction();
}
void UnitInstance::SetShouldSkipToPathConstruction(bool a_skips) {
  DebugTracker().SetShouldSkipToPathConstruction(a_skips);
}
bool UnitInstance::IsReconstructingPath() const {
  return DebugTracker().IsReconstructingPath();
}
bool UnitInstance::HasRewindData() const {
  return DebugTracker().HasRewindData();
}
bool UnitInstance::ShowSearchedNodes() const {
  return DebugTracker().ShowSearchedNodes();
}
void UnitInstance::SetShowSearchedNodes(bool a_shows) {
  DebugTracker().SetShowSearchedNodes(a_shows);
}
bool UnitInstance::ShowDebugPoints() const {
  return DebugTracker().ShowDebugPoints();
}
void UnitInstance::SetShowDebugPoints(bool a_shows) {
  DebugTracker().SetShowDebugPoints(a_shows);
}
bool UnitInstance::ShowQueue() const {
  return DebugTracker().ShowQueue();
}
void UnitInstance::SetShowQueue(bool a_shows) {
  DebugTracker().SetShowQueue(a_shows);
}
bool UnitInstance::ShowPathNodes() const {
  return DebugTracker().ShowPathNodes();
}
void UnitInstance::SetShowPathNodes(bool a_shows) {
  DebugTracker().SetShowPathNodes(a_shows);
}
void UnitInstance::DisplayTrackedDebugInfo() {
  DebugTracker().DisplayTrackedData(m_currPath->m_path, Grid(), m_currPath->m_startPos);
}
void UnitInstance::LogTrack(const std::string& a_text) {
  DebugTracker().LogTrack("UnitInstance", a_text);
}

}  // namespace qorv
