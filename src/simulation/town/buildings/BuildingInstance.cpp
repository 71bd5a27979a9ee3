#include "simulation/town/buildings/BuildingInstance.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BuildingDestroyedRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstanceRecordData.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE(BuildingInstance) {
  type.Namespace("QorvSim.Common");
  type.With(New<PropertyFlagsAttribute>(PropertyFlags::PF_SAVE));
  type.Add("m_position", &Self::m_position).InJson();
  type.Add("m_rotation", &Self::m_rotation).InJson();
  type.Add("Data", &Self::Data).InJson();
}

LogSubSystem& BuildingInstance::SubSys = LogSubSystem::Create("BuildingInstance", LogLevel::All, LogLevel::Status);
float BuildingInstance::DebugDamageFactor = 1.0f;

BuildingInstance::BuildingInstance() : m_statusEffects(New<StatusEffectSet>(this)) {}
BuildingInstance::~BuildingInstance() = default;

BuildingInstance::BuildingInstance(Ref<BuildingData> a_data, GameInstance* a_game) : BuildingInstance() {
  Bind(std::move(a_data), a_game);
  HP = MaxHP();
  CacheRange();
}
BuildingInstance::BuildingInstance(Ref<BuildingData> a_data, GameInstance* a_game, int32_t a_level)
    : BuildingInstance() {
  Bind(std::move(a_data), a_game);
  const auto* provider = Template()->IsDefenseBuilding() ? As<IBuildingDataLevelProvider>(Data) : nullptr;
  HP = Data->GetHealthForLevel(provider ? provider->GetLevel() : a_level);
  CacheRange();
}

void BuildingInstance::Bind(Ref<BuildingData> a_data, GameInstance* a_game) {
  Game = a_game;
  Data = std::move(a_data);
  Data->Game = a_game;
  // Otherwise the first view would reset the rotation, which would then be saved.
  m_rot = Data->m_buildingRotation / 90;
  if (As<BuildingDataDefenseTower>(Data)) TowerControl = New<qorv::TowerControl>(*this);
}

// --- Properties ---

BuildingAppearanceTemplate* BuildingInstance::AppearanceTemplate() const {
  return Data->AppearanceTemplate();
}

int32_t BuildingInstance::TownLevel() const {
  return Game && Game->CurrentTown ? Game->CurrentTown->TownLevel() : 1;
}
int32_t BuildingInstance::BaseMaxHP() const {
  const auto* provider = As<IBuildingDataLevelProvider>(Data);
  return Data->GetHealthForLevel(provider ? provider->GetLevel() : TownLevel());
}
int32_t BuildingInstance::Level() const {
  if (Template()->IsDefenseBuilding()) {
    if (const auto tower = As<BuildingDataDefenseTower>(Data)) return tower->Level();
    const auto generator = As<BuildingDataTowerSupportShieldGenerator>(Data);
    if (generator && generator->LinkedTower()) return generator->LinkedTower()->Level();
  }
  return TownLevel();
}
int32_t BuildingInstance::MaxLevel() const {
  return static_cast<int32_t>(Template()->HealthProgression.size());
}

int32_t BuildingInstance::TemplateID() const {
  return Template()->TemplateID;
}
int32_t BuildingInstance::InstanceID() const {
  return Data ? Data->m_buildingId : 0;
}
EMovementType BuildingInstance::MovementType() const {
  return Template()->m_movementType;
}
Enums::DAMAGEMODCAT BuildingInstance::DamageModifierCategory() const {
  return Template()->m_modifiedDamageCategory;
}
bool BuildingInstance::IsWall() const {
  const BuildingTemplate* kind = Template();
  return kind && kind->m_WallType != WallType::NotAWall;
}
FixedValue BuildingInstance::BaseRange() const {
  const auto* tower = TowerControl ? As<TowerDataTemplate>(Template()) : nullptr;
  return tower ? tower->m_maxRange : FixedValue::ZERO;
}

StatusEffectSet* BuildingInstance::StatusEffects() const {
  return m_statusEffects.Get();
}

std::string BuildingInstance::DebugName() const {
  if (m_debugName.empty() && Template()) m_debugName = Template()->DebugName + " " + std::to_string(Data->m_buildingId);
  return m_debugName;
}
std::string BuildingInstance::GetTemplateIdentifier() const {
  return "B" + TargetableInstance::GetTemplateIdentifier();
}

void BuildingInstance::SetPosition(FixedVector3 a_position) {
  m_position = a_position;
  View().SetPosition(a_position.ToVector());
}
void BuildingInstance::SetQuarterTurns(int32_t a_turns) {
  m_rot = a_turns;
  View().SetBuildingRotation(static_cast<float>(a_turns) * 90.0f);
}

int32_t BuildingInstance::GetMaxTargetCount() const {
  const auto* tower = As<TowerDataTemplate>(Template());
  return tower ? tower->m_numTargets : TargetableInstance::GetMaxTargetCount();
}
int32_t BuildingInstance::GetIndexOfTarget(TargetableInstance* a_target) const {
  return TowerControl ? TowerControl->GetIndexOfTarget(a_target) : TargetableInstance::GetIndexOfTarget(a_target);
}
static bool IsFighting(const GameInstance* a_game) {
  return a_game && a_game->Combat && a_game->Combat->CurrentStage == CombatManager::Stage::CombatUnderWay;
}
TargetableInstance::TargetingFlags BuildingInstance::GetIgnoreTargetingFlags() const {
  return IsFighting(Game) ? TargetableInstance::GetIgnoreTargetingFlags() : Data->DefaultIgnoreTargetingFlags();
}

// --- Battle ---

void BuildingInstance::EnterCombatMode() {
  if (TowerControl) TowerControl->EnterCombatMode();
  Data->OnStartCombat(*this);
  HP = MaxHP();
  View().EnterCombat();
  Game->Logic->AddProcess(this, !TowerControl && m_statusEffects->Count() == 0);
}
void BuildingInstance::OnStatusEffectAdded() {
  if (Game && Game->Logic) Game->Logic->WakeProcess(*this);
}

void BuildingInstance::ExitCombatMode() {
  Game->Logic->RemoveProcess(this);
  ClearSpawnedInstances();
  if (TowerControl) TowerControl->ExitCombatMode();
  Data->OnEndCombat(*this);
  m_statusEffects->ClearStatusEffects();
  ClearAllDamageReservations();
  ClearModifiedProperties();
  View().ExitCombat();
}

void BuildingInstance::Reset() {
  TargetableInstance::Reset();
  HP = MaxHP();
  View().RefreshAppearance(false);
}

void BuildingInstance::LogicUpdate() {
  m_statusEffects->UpdateTick();
  if (!TowerControl) return;
  EngagedTarget = nullptr;
  TowerControl->UpdateTick();
  if (EngagedTarget && Game->Input->IsRecording()) AnalyticsPort::Get().TowerEngaged(*this);
}

bool BuildingInstance::IsTargetValidType(TargetableInstance* a_target) {
  const auto* tower = As<TowerDataTemplate>(Template());
  return a_target && tower && TowerControl && !tower->AttackEffectData.empty() && a_target->ValidTarget() &&
         a_target->CanBeTargeted(TargetingFlags::Direct) && IsWithin(a_target->MovementType(), tower->m_targetTypes) &&
         TowerControl->TargetInRange(*a_target);
}
void BuildingInstance::InvalidateTarget(TargetableInstance* a_target) {
  if (TowerControl) TowerControl->InvalidateTarget(a_target);
}

void BuildingInstance::ApplyHeal(TargetableInstance* /*a_source*/, int32_t a_heal) {
  if (HP > 0) HP = static_cast<int32_t>(std::min(int64_t{HP} + a_heal, int64_t{MaxHP()}));
}

void BuildingInstance::CommitFinalDamage(TargetableInstance* a_source, int32_t a_damage, bool a_replay) {
  if (HP <= 0 || !IsFighting(Game)) return;
  CombatManager& combat = *Game->Combat;
  InputRecorder& input = *Game->Input;
  const bool isDeathNotice = a_replay && input.ActOnDeathNotices;
  if (!CombatManager::s_damageEnabled && !isDeathNotice) return;

  int32_t damage = a_damage;
  if (DebugDamageFactor > 1.0f) damage = FixedValue::Truncate(static_cast<float>(damage) * DebugDamageFactor);
  damage = std::min(damage, HP);
  // In a replay, buildings are only destroyed by the recorded destruction.
  if (input.IsPlayback() && input.ActOnDeathNotices && !a_replay) damage = std::min(damage, HP - 1);

  if (damage == HP) {
    HP = 0;
    HandleDestruction(a_source);
  } else {
    HP -= damage;
  }
  View().OnDamageApplied();

  ReportDamage(a_source, damage);
  if (HP == 0 && Template()->IsDefenseBuilding()) AnalyticsPort::Get().TowerDestroyed(*this);
  if (!IsWall()) combat.ReportBuildingDamage(*this, damage);
}

void BuildingInstance::ReportDamage(TargetableInstance* a_source, int32_t a_damage) {
  if (!a_source || a_source->Side() != BattleSide::Attacker) return;
  if (auto* citizen = As<CitizenInstance>(a_source)) {
    AnalyticsPort::Get().InflictDamage(*citizen, a_damage);
  } else if (const auto* unit = As<UnitInstance>(a_source); unit && unit->HasParent()) {
    AnalyticsPort::Get().TryLogExternalDamage(unit->ParentTemplateID, a_damage);
  }
}

void BuildingInstance::HandleDestruction(TargetableInstance* a_source) {
  InputRecorder& input = *Game->Input;
  // Walls have no ReplayDeathFrame, because records cannot refer to them.
  if (input.IsPlayback() && !IsWall() && Game->Logic->FrameNumber() != ReplayDeathFrame) {
    Game->Combat->BuildingDestructionOutOfSync = true;
  }
  if (Tile) Game->CurrentTown->Data->Grid->RemovePathNodeOccupant(*Tile, true);  // units can walk over the rubble
  HasDied();
  if (TowerControl) TowerControl->ExitCombatMode();
  Data->OnDestruction(*this, a_source);
  if (input.IsRecording())
    input.Record(New<BuildingDestroyedRecord>(Game, CreateInstanceRecordData(),
                                              a_source ? a_source->CreateInstanceRecordData() : nullptr));
  if (!IsWall()) Game->Combat->ReportBuildingDestroyed(*this, a_source);
  View().HideShield();
}

void BuildingInstance::Destroy(bool /*a_immediate*/, TargetableInstance* a_source) {
  CommitFinalDamage(a_source, MaxHP(), false);
}

void BuildingInstance::StunStart() {
  if (TowerControl) {
    TowerControl->StunStart();
    View().DisplayStunnedFX();
  }
  Data->OnStunStart(*this);
  m_statusEffects->SetStunState(true);
}
void BuildingInstance::StunEnd() {
  if (TowerControl) {
    const bool isFightOver = Game->Combat->CurrentStage == CombatManager::Stage::PostCombat;
    TowerControl->SetPaused(isFightOver || qorv::TowerControl::s_AllDefenseBuildingsPaused);
    View().RemoveStunnedFX();
  }
  Data->OnStunEnd(*this);
  m_statusEffects->SetStunState(false);
}
void BuildingInstance::TauntStart() {
  View().DisplayTauntedFX();
}
void BuildingInstance::TauntEnd() {
  View().RemoveTauntedFX();
}
void BuildingInstance::OnShieldApplied() {
  View().OnShieldApplied();
}
void BuildingInstance::OnShieldRemoved() {
  View().OnShieldRemoved();
}

Ref<TargetableInstanceRecordData> BuildingInstance::CreateInstanceRecordData() const {
  return New<BuildingInstanceRecordData>(InstanceID());
}
int32_t BuildingInstance::GetBaseAttackCooldownInTicks() const {
  const auto tower = As<BuildingDataDefenseTower>(Data);
  return tower ? tower->GetBaseAttackCooldownInTicks() : 1;
}
int32_t BuildingInstance::GetModifiedAttackCooldownInTicks() const {
  const auto tower = As<BuildingDataDefenseTower>(Data);
  return tower ? tower->GetModifiedAttackCooldownInTicks() : 1;
}

// --- View ---

BuildingView& BuildingInstance::View() const {
  return m_renderBehavior ? *m_renderBehavior : BuildingView::None();
}
void BuildingInstance::SetRenderBehavior(InterfaceRef<BuildingView> a_view) {
  m_renderBehavior = std::move(a_view);
  if (m_rot >= 0) View().SetBuildingRotation(static_cast<float>(m_rot) * 90.0f);
}
SceneObject* BuildingInstance::ViewTransform() const {
  return View().Object();
}
SceneObject* BuildingInstance::ViewObject() const {
  return View().Object();
}
void BuildingInstance::ShowCombatIcon(int32_t a_iconTID) {
  if (a_iconTID > 0) View().ShowStatusEffectIndicator(a_iconTID);
}
void BuildingInstance::SetActiveCurve(const std::string& a_tintCurveIdentifier, float a_durationInSeconds) {
  View().StartTintCurve(a_tintCurveIdentifier, a_durationInSeconds);
}
void BuildingInstance::StartTintCurve(const std::string& a_curveName) {
  View().StartTintCurve(a_curveName, -1.0f);
}
void BuildingInstance::StopTintCurve(const std::string& a_curveName) {
  View().StopTintCurve(a_curveName);
}
std::optional<Vector3> BuildingInstance::GetChatNodePosition() const {
  return View().GetChatNodePosition();
}
SceneObject* BuildingInstance::GetChatNode() const {
  return View().GetChatNode();
}
SceneObject* BuildingInstance::GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex, Vector3 a_location) {
  return View().GetAttachNode(a_nodeName, a_effectIndex, a_location);
}
void BuildingInstance::PopulateAttackTintCurveData(CombatEffectParticipant& a_participant) {
  const auto* tower = TowerControl ? As<TowerDataTemplate>(Template()) : nullptr;
  if (tower)
    a_participant.AddCombatEffectData(New<CombatImpactTintCurveData>(tower->AttackTintCurveName, tower->m_cooldown));
}
void BuildingInstance::RegisterAttachNodeOverrides(const std::string& a_nodeKey,
                                                   std::vector<Ref<SceneObject>> a_transforms) {
  View().RegisterAttachNodeOverrides(a_nodeKey, std::move(a_transforms));
}
void BuildingInstance::UnregisterAttachNodeOverrides(const std::string& a_nodeKey) {
  View().UnregisterAttachNodeOverrides(a_nodeKey);
}
void BuildingInstance::ShowHealthBar(bool a_show) {
  View().ShowHealthBar(a_show);
}

}  // namespace qorv
