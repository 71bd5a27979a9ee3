#include "simulation/units/CitizenInstance.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadTileOccupant.h"

namespace qorv {

QORV_DESCRIBE(CitizenInstance) {
  type.Namespace("QorvSim.Common");
}

CitizenInstance::CitizenInstance() = default;
CitizenInstance::CitizenInstance(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID,
                                 bool a_cinematicMode) {
  SetData(std::move(a_data), a_game, a_instanceID, a_cinematicMode);
}
CitizenInstance::~CitizenInstance() = default;

void CitizenInstance::SetData(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID,
                              bool a_cinematicMode) {
  Game = &a_game;
  Data = std::move(a_data);
  SetPassageRules(NodePassageRules::BASE_CITIZEN_RULES);
  SetTemplate(Data->Template(), a_instanceID < 0 ? Data->TemplateID() : a_instanceID, BattleSide::Attacker,
              a_cinematicMode);
  m_citizenStatusEffects = New<StatusEffectSet>(this);
  CacheRange();
}

void CitizenInstance::RemoveFromWorld() {
  const Ref<CitizenInstance> self = this;
  UnitInstance::RemoveFromWorld();
  m_citizenStatusEffects = New<StatusEffectSet>(this);  // permanent effects refer to the unit (reference cycle)
}

void CitizenInstance::Reset() {
  UnitInstance::Reset();
  m_citizenStatusEffects = nullptr;
  m_combatMode = false;
}

std::string CitizenInstance::Name() const {
  return Data ? Data->DisplayName() : std::string();
}
std::string CitizenInstance::ShortBio() const {
  return Template() && Template()->ShortBioText ? Template()->ShortBioText->Text() : std::string();
}
bool CitizenInstance::IsNew() const {
  return Data->IsNew();
}
void CitizenInstance::SetIsNew(bool a_isNew) {
  Data->SetIsNew(a_isNew);
}

void CitizenInstance::SetCombatMode(bool a_combatMode) {
  if (AddedToWorld && a_combatMode != m_combatMode) {
    SetIgnoresGates(!a_combatMode);
    SetWallThreshold(0);
    if (CitizenView* view = CitizenRenderBehavior()) view->OnCombatModeChanged(a_combatMode);
  }
  m_combatMode = a_combatMode;
}
void CitizenInstance::EnterCombatMode() {
  if (AddedToWorld && !m_combatMode) SetCombatMode(true);
}

const TargetInfo& CitizenInstance::GetInitialTarget() {
  if (!SuggestedTarget().Instance) {
    SetTimeSinceLastScheduleCheck(0);
    FindTarget();
  }
  return SuggestedTarget();
}

// --- UnitInstance overrides ---

int32_t CitizenInstance::BaseMaxHP() const {
  return Data ? Data->BaseMaxHP() : 0;
}
int32_t CitizenInstance::TemplateID() const {
  return Data ? Data->TemplateID() : 0;
}
int32_t CitizenInstance::Level() const {
  return Data ? Data->Level() : 1;
}
StatusEffectSet* CitizenInstance::StatusEffects() const {
  return m_citizenStatusEffects.Get();
}
FixedValue CitizenInstance::MoveSpeed() const {
  if (!Template()) return FixedValue::ZERO;
  return Game->Combat->InCombat() ? Template()->MoveSpeed : Template()->TownMoveSpeed;
}
int32_t CitizenInstance::TicksUntilScheduleCheck() const {
  const TargetableInstance* target = CurrentTarget().Instance.Get();
  return target && target->IsWall() ? WALL_SCHEDULE_TICK : c_ticksUntilScheduleCheck;
}
bool CitizenInstance::UseRoadsWhenPathing() const {
  return IsInCinematicMode() ? UnitInstance::UseRoadsWhenPathing() : !m_combatMode;
}
std::string CitizenInstance::GenerateDebugName() const {
  constexpr int32_t c_offset = 256;
  const int32_t id = InstanceID();
  return id < c_offset ? Name() : Name() + " [" + std::to_string(id - c_offset) + "]";
}
void CitizenInstance::StopAndHideUnit() {
  UnitInstance::StopAndHideUnit();
  HideQuestPrompt();
}
void CitizenInstance::ReportUnitDeath(TargetableInstance* a_source) {
  Game->Combat->ReportCitizenDeath(*this, a_source);
}
void CitizenInstance::UpdateSchedule() {
  if (m_combatMode) {
    UpdateCombatSchedule();
  } else if (TimeSinceLastScheduleCheck() > c_ticksUntilScheduleCheck) {
    SetTimeSinceLastScheduleCheck(0);
  }
}

BehaviourNode CitizenInstance::MainLogic() {
  while (!IsDead()) {
    if (m_combatMode && Template()->FirstTargetCategory() != UnitTemplate::TargetCategory::None) {
      BehaviourNode fight = Fight();
      while (fight.Advance()) co_yield fight.Result();
    }
    if (IsInCinematicMode()) {
      BehaviourNode cinematic = RunCinematic();
      while (cinematic.Advance() && cinematic.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
      co_yield cinematic.Result();
    }
    BehaviourNode loiter = Loiter();
    while (loiter.Advance() && loiter.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
    co_yield NodeResult::Success;
  }
}

// Walks to a random road tile and rests there.
BehaviourNode CitizenInstance::Loiter() {
  constexpr int32_t c_restInTicks = 600;
  if (m_combatMode) co_yield NodeResult::Success;
  const RoadTileOccupant* road = Game->CurrentTown->Data->Grid->GetRandomRoadTile(*Game->Random);
  if (!road) {
    co_yield NodeResult::Failure;
    co_return;
  }
  const FixedVector3 destination(11.0f * static_cast<float>(road->GridPos.X) + 5.5f, 0.0f,
                                 11.0f * static_cast<float>(road->GridPos.Y) + 5.5f);
  // Walking adds up all turns. After more than one and a half, the citizen would turn the long way round.
  SetRotation(FixedMath::DeltaAngle(0, Rotation() % FixedMath::c_divsPerCircle));
  while (!UnitInstance::MoveToTarget(destination, false, false)) co_yield NodeResult::Continue;
  while (MovingToLocation()) {
    if (m_combatMode || Stuck()) co_yield NodeResult::Success;
    co_yield NodeResult::Continue;
  }

  for (int32_t rest = c_restInTicks; rest > 0 && !m_combatMode; --rest) co_yield NodeResult::Continue;
  ShowNoState();
  co_yield NodeResult::Success;
}

BehaviourNode CitizenInstance::GoToWork() {
  co_yield NodeResult::Failure;
}

// --- View ---

CitizenView* CitizenInstance::CitizenRenderBehavior() const {
  return dynamic_cast<CitizenView*>(UnitRenderBehavior().Get());
}
void CitizenInstance::ShowNoState() {
  if (CitizenView* view = CitizenRenderBehavior()) view->SetState(Enums::UnitStates::None);
}
void CitizenInstance::ShowNewQuestPrompt() {
  if (CitizenView* view = CitizenRenderBehavior()) view->ShowNewQuestPrompt();
}
void CitizenInstance::HideQuestPrompt() {
  if (CitizenView* view = CitizenRenderBehavior()) view->HideQuestPrompt();
}
void CitizenInstance::OnCitizenRestart() {
  if (CitizenView* view = CitizenRenderBehavior()) view->OnCitizenRestart(Data->HasQuest());
}

int32_t CitizenInstance::ChooseModel(const UnitTemplate& a_template, bool a_forceTownPrefab,
                                     bool a_allowNonCitizen) const {
  if (!a_allowNonCitizen && !a_template.IsCitizen && !TownViewPort::Get().ForcesNonCitizens()) return 0;
  const bool isAtHome = TownViewPort::IsHomeTown() && !Game->Combat->InCombat();
  const bool usesTownModel = a_forceTownPrefab || WorldMapPort::Get().IsOpen() || isAtHome;
  const int32_t model = usesTownModel ? a_template.TownPrefabID : a_template.CombatPrefabID;
  return model == 0 && a_allowNonCitizen ? a_template.CombatPrefabID : model;
}
bool CitizenInstance::CreateGameObject(UnitView& a_view) {
  const int32_t model = ChooseModel(*Template(), IsInCinematicMode(), false);
  return model > 0 && a_view.CreateModel(model);
}

void CitizenInstance::CreateCitizenAnalyzer() {
  HP = 0;
  if (AddedToWorld || CitizenRenderBehavior()) return;
  InterfaceRef<UnitView> view = UnitViewPort::Get().AcquireView(CITIZEN_ANALYZER_BASE_TID);
  if (!view) return;
  SetUnitRenderBehavior(std::move(view));
  SetWalkSpeed(MoveSpeed());
  SetPaused(true);
  View().PlaceInTown("CitizenTargetAnalysis: " + Name());
  AddedToWorld = true;
  SetCombatMode(true);
}

}  // namespace qorv
