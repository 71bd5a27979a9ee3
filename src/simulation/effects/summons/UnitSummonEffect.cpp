/*
 * Checks whether an owner may summon, then creates the unit, places it, turns it and enters it
 * with the town and the owner. SpawnUnit tests none of the conditions itself, so CanSpawnUnit has
 * to be asked first. The number of active units is kept by the owner, not by the effect: SpawnUnit
 * adds to it, and CanSpawnUnit compares it with the limit. Presentation effects are looked up by
 * id when first needed and then kept.
 */
#include "simulation/effects/summons/UnitSummonEffect.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

LogSubSystem& UnitSummonEffect::SubSys = LogSubSystem::Create("UnitSummonEffect", LogLevel::All, LogLevel::Status);

QORV_DESCRIBE(UnitSummonEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_summonID, m_unitLevel, m_maxActiveUnits, m_abilityEffectID, m_spawnedUnitsAreRessable,
              m_requiresTargetInRange);
}
QORV_DESCRIBE(SummonCreatueLevelOverrideData) {}

UnitSummonEffect::UnitSummonEffect() = default;
// The cached flag is set from the member, not from the moved parameter, so m_abilityEffects must
// stay declared before it. An empty list is looked up by id on first use.
UnitSummonEffect::UnitSummonEffect(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_summonId,
                                   int32_t a_unitLevel, int32_t a_maxActiveUnits, int32_t a_abilityEffectID,
                                   EffectList a_abilityEffects, bool a_isRessable, bool a_requiresInRange)
    : StatusEffect(std::move(a_target), a_duration),
      m_summonID(a_summonId),
      m_unitLevel(a_unitLevel),
      m_maxActiveUnits(a_maxActiveUnits),
      m_abilityEffectID(a_abilityEffectID),
      m_spawnedUnitsAreRessable(a_isRessable),
      m_requiresTargetInRange(a_requiresInRange),
      m_abilityEffects(std::move(a_abilityEffects)),
      m_abilityEffectsCached(!m_abilityEffects.empty()) {}
UnitSummonEffect::~UnitSummonEffect() = default;

AvoidanceFlags UnitSummonEffect::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

void UnitSummonEffect::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.AddDisplayValue(CreateDisplayData());
}

const UnitSummonEffect::EffectList& UnitSummonEffect::AbilityEffects() {
  if (!m_abilityEffectsCached) {
    DelayedEffectManager::Find(m_abilityEffectID, m_abilityEffects);
    CombatEffectsHelper::PreloadEffect(m_abilityEffects);
    // Set even if the lookup finds nothing, so the lookup is not repeated.
    m_abilityEffectsCached = true;
  }
  return m_abilityEffects;
}

int32_t UnitSummonEffect::SpawnsInBattle(int32_t a_summonInterval) {
  // The factor 30 turns the combat time into ticks, the unit of the interval. A combat time of 180
  // and an interval of 700 give 5400 / 700 = 7, without the remainder. The first test also
  // prevents a division by zero.
  return a_summonInterval < 1 ? 0 : CombatManager::TOTAL_COMBAT_TIME() * 30 / a_summonInterval;
}

bool UnitSummonEffect::CanSpawnUnit(TargetableInstance* a_engagedTarget) const {
  if (m_target->Game->Combat->CurrentStage == CombatManager::Stage::PostCombat) return false;
  if (m_requiresTargetInRange && !EngagedTargetInRange(a_engagedTarget)) return false;
  // A negative limit skips this test, 0 forbids every summon, and 3 forbids a fourth unit while
  // three are counted.
  if (m_maxActiveUnits >= 0 && SpawnCount() >= m_maxActiveUnits) return false;
  return !IsStunned(m_target.Get());
}

bool UnitSummonEffect::EngagedTargetInRange(TargetableInstance* a_engagedTarget) const {
  if (!a_engagedTarget || m_target == a_engagedTarget) return false;
  const FixedValue range = m_target->Range();
  // Comparing squares needs no root: with a range of 5, a target 3 and 4 away along two axes is
  // just in range, 25 <= 25.
  return FixedVector3::SqrDistance(a_engagedTarget->Position(), m_target->Position()) <= range * range;
}

int32_t UnitSummonEffect::SpawnCount() const {
  return m_target->SpawnedInstancesCount();
}

FixedVector3 UnitSummonEffect::GetEntryNodePosition(TownData& a_townData, TargetableInstance& a_instance) {
  FixedVector3 position = a_instance.Position();
  if (auto* building = As<BuildingInstance>(&a_instance)) {
    const Ref<NodeBlock>& nodes = building->Template()->m_nodes;
    // A spawn node is used as it is, whereas a home node or a unit's own position only serves as
    // the start of the search below.
    if (nodes && !nodes->m_spawnNodes.empty()) return nodes->m_spawnNodes[0].GetPosition(*building);
    position = building->HomeNode().GetPosition(*building);
  }
  return a_townData.Grid->FindValidSpawnPosition(NodePassageRules::DEFAULT_RULES, position, false);
}

FixedVector3 UnitSummonEffect::EntryPosition() const {
  return GetEntryNodePosition(*TownOf(*m_target->Game).Data, *m_target);
}

void UnitSummonEffect::SpawnUnit(FixedVector3 a_position) {
  GameInstance& game = *m_target->Game;
  TownInstance& town = TownOf(game);
  const GridData& grid = *town.Data->Grid;
  const bool isDefender = m_target->Side() == TargetableInstance::BattleSide::Defender;
  const Ref<UnitInstance> unit = town.CreateCombatant(game, m_summonID, m_target->Side(), m_unitLevel, false,
                                                      m_spawnedUnitsAreRessable, isDefender);
  FixedVector3 position = a_position;
  // The position may have been found with the default rules, which can differ from the unit's own,
  // so units that do not fly are checked again.
  if (unit->MovementType() != EMovementType::Air && !grid.IsValidPosition(position, unit->PassageRules())) {
    position = grid.FindValidSpawnPosition(unit->PassageRules(), position, false);
  }
  // Must come before the turning, which reads the unit's position.
  unit->AddToWorld(position);

  auto* building = As<BuildingInstance>(m_target.Get());
  const NodeBlock* nodes = building ? building->Template()->m_nodes.Get() : nullptr;
  if (!building) {
    unit->TurnToFaceTargetInstantly(unit->Position() + FixedVector3::Forward(m_target->Rotation()));
  } else if (nodes && !nodes->m_spawnNodes.empty()) {
    unit->TurnToFaceTargetInstantly(unit->Position() + nodes->m_spawnNodes[0].m_fwd);
  }
  town.AddCombatant(unit, isDefender, m_target.Get());
  // From here on the unit counts in SpawnCount and so towards m_maxActiveUnits.
  m_target->AddSpawnedInstance(unit);

  // Buildings play the effects through their TowerControl; a building without one plays none.
  if (!building) {
    CombatEffectsHelper::PlayPresentationEffects(unit.Get(), As<UnitInstance>(m_target.Get()), AbilityEffects());
  } else if (building->TowerControl) {
    building->TowerControl->TriggerAbility(AbilityEffects(), unit.Get());
  }
}

// --- SummonStages ---

SummonStages::SummonStages() = default;
SummonStages::~SummonStages() = default;

// The id is base plus stage: base 100 and stage 2 load 102. Only the stage is remembered, so one
// object must keep to one base id. A base below 1 loads nothing.
const UnitSummonEffect::EffectList& SummonStages::Effects(int32_t a_baseID, int32_t a_stage) {
  if (a_baseID >= 1 && a_stage != m_stateEffectsStage) {
    DelayedEffectManager::Find(a_baseID + a_stage, m_stateEffects);
    CombatEffectsHelper::PreloadEffect(m_stateEffects);
    m_stateEffectsStage = a_stage;
  }
  return m_stateEffects;
}

const UnitSummonEffect::EffectList& SummonStages::EffectsForPreload(int32_t a_baseID, int32_t a_stage) {
  const UnitSummonEffect::EffectList& effects = Effects(a_baseID, a_stage);
  // Marks the list as belonging to no stage, so the next call of Effects loads again. The returned
  // list stays filled until then.
  m_stateEffectsStage = -1;
  return effects;
}

void SummonStages::Show(TargetableInstance& a_owner, int32_t a_baseID, int32_t a_stage) {
  ShowTowerStage(&a_owner, a_stage);
  // Ends the previous stage first, otherwise its handles would be overwritten and its effects
  // could no longer be stopped here.
  Stop(a_owner);
  m_activeEffects = CombatEffectsHelper::PlayPresentationEffects(&a_owner, &a_owner, Effects(a_baseID, a_stage));
}

void SummonStages::Stop(TargetableInstance& a_owner) {
  if (!m_activeEffects.empty()) a_owner.Game->Combat->m_combatEffects->DestroyEffects(m_activeEffects);
  m_activeEffects.clear();
}

// --- SummonCreatueLevelOverrideData ---

int32_t SummonCreatueLevelOverrideData::GetSummonedCreatureLevelData(const TargetableInstance& a_source,
                                                                     int32_t a_creatureTemplateID) const {
  const auto creature = UnitManager::Get().FindUnit(a_creatureTemplateID);
  // An unknown template has no number of levels to measure against, so the source's own level is
  // used.
  if (!creature) return a_source.Level();
  // A source at level 7 of 10 is 3 below its maximum, so a creature with 8 levels gets 5. With
  // only 2 levels the sum is -1 and becomes 0.
  return std::max(a_source.Level() - a_source.MaxLevel() + static_cast<int32_t>(creature->LevelData.size()), 0);
}

}  // namespace qorv
