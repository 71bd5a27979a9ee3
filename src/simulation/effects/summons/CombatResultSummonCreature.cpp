/*
 * Creates a group of units for a combat effect. SelectByPowerSources chooses one template by the
 * number of power sources, a ValueProvider gives the number of units, and SummonCreature reads its
 * input from the data attached to the participant. Each unit is created, placed, turned and added
 * to the town in that order, and then registered as a target of the effect. PopulateDisplayData
 * describes the same settings without summoning.
 */
#include "simulation/effects/summons/CombatResultSummonCreature.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResult.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/summons/UnitSummonEffect.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatResultSummonCreature) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_creatureIDs, m_scaleValue, m_creatureLevel, m_numToSpawn, m_randomRange, m_sourceIsParent,
              m_wanderIfNotCombat);
}

CombatResultSummonCreature::CombatResultSummonCreature() = default;
CombatResultSummonCreature::CombatResultSummonCreature(std::vector<int32_t> a_creatureIDs, int32_t a_scaleValue,
                                                       int32_t a_creatureLevel, Ref<ValueProvider> a_numToSpawn,
                                                       FixedValue a_randomRange, bool a_sourceIsParent,
                                                       bool a_wanderIfNotCombat)
    : m_creatureIDs(std::move(a_creatureIDs)),
      m_scaleValue(a_scaleValue),
      m_creatureLevel(a_creatureLevel),
      m_numToSpawn(std::move(a_numToSpawn)),
      m_randomRange(a_randomRange),
      m_sourceIsParent(a_sourceIsParent),
      m_wanderIfNotCombat(a_wanderIfNotCombat) {}
CombatResultSummonCreature::~CombatResultSummonCreature() = default;

int32_t SelectByPowerSources(const std::vector<int32_t>& a_ids, int32_t a_scaleValue,
                             const CombatEffectParticipant& a_participant) {
  // The clamp below needs at least one id, since its upper bound would otherwise be -1.
  if (a_ids.empty()) return -1;
  int32_t stage = 0;
  if (const auto* power = a_participant.GetDataByType<PowerSourcesEventData>()) {
    // The division drops the remainder: with 3 ids and a scale of 2, up to 3 sources give the
    // first id, 4 or 5 the second, and 6 or more the last. A scale of 0 counts as 1 to avoid
    // dividing by zero.
    stage = power->NumSources() / (a_scaleValue == 0 ? 1 : a_scaleValue) - 1;
  }
  return a_ids[static_cast<size_t>(std::clamp(stage, 0, static_cast<int32_t>(a_ids.size()) - 1))];
}

int32_t CombatResultSummonCreature::EvaluateValue(const CombatEffectParticipant& a_participant) const {
  return SelectByPowerSources(m_creatureIDs, m_scaleValue, a_participant);
}

int32_t CombatResultSummonCreature::MaxSpawnable() const {
  return m_numToSpawn ? m_numToSpawn->GetMaxValue() : 0;
}

int32_t CombatResultSummonCreature::GetScalableAmount() const {
  // The type and the number of units scale separately, so the larger number of levels counts.
  return std::max(CreatureCount(), m_numToSpawn ? m_numToSpawn->GetLevels() : 0);
}

void CombatResultSummonCreature::SummonCreature(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  const auto* aim = a_participant.GetDataByType<TargetPositionData>();
  // An aimed position can stand in for the target, but a source is required because the side of
  // the units comes from it.
  if (!record || !record->m_source || (!aim && !record->m_target)) return;
  if (!m_numToSpawn || !m_numToSpawn->ValidateData(a_participant)) return;

  // Holds a reference of its own, so the source stays alive while units are added to the town.
  const Ref<TargetableInstance> source = record->m_source;
  const int32_t templateID = EvaluateValue(a_participant);
  const auto* levelData = a_participant.GetDataByType<SummonCreatueLevelOverrideData>();
  const int32_t level = levelData ? levelData->GetSummonedCreatureLevelData(*source, templateID) : m_creatureLevel;
  const FixedVector3 centre = aim ? aim->Position() : source->Position();
  const bool isDefender = source->Side() == TargetableInstance::BattleSide::Defender;
  // Evaluated once, so units registered as targets inside the loop cannot change the number. A
  // result of 0 or less summons nothing.
  const int32_t count = m_numToSpawn->EvaluateValue(a_participant);
  TownInstance& town = TownOf(a_participant);
  RandomManager& random = RandomOf(a_participant);

  for (int32_t i = 0; i < count; ++i) {
    const bool wanders = isDefender || (m_wanderIfNotCombat && !CombatOf(a_participant).InCombat());
    const Ref<UnitInstance> unit =
        town.CreateCombatant(*a_participant.Game, templateID, source->Side(), level, false, true, wanders);
    // Separate statements fix the order of the two draws, which would be unspecified within one
    // argument list. With a range of 2 around x = 10 and z = 5, x lies between 8 and 12 and z
    // between 3 and 7.
    const FixedValue x = centre.x + random.NextFixed(-m_randomRange, m_randomRange);
    const FixedValue z = centre.z + random.NextFixed(-m_randomRange, m_randomRange);
    FixedVector3 position(x, FixedValue::ZERO, z);
    const GridData& grid = GridOf(a_participant);
    // Air units stay where they were drawn. Others are moved if the grid does not accept the
    // position for their passage rules.
    if (unit->MovementType() != EMovementType::Air && !grid.IsValidPosition(position, unit->PassageRules())) {
      position = grid.FindValidSpawnPosition(unit->PassageRules(), position, true);
    }
    unit->AddToWorld(position, false);
    if (!m_sourceIsParent) {
      unit->TurnToFaceTargetInstantly(centre);
    } else if (!As<BuildingInstance>(source)) {
      // The unit looks the way its parent does, by turning to a point ahead of itself. If the
      // parent is a building, it is not turned here.
      unit->TurnToFaceTargetInstantly(position + FixedVector3::Forward(source->Rotation()));
    }
    town.AddCombatant(unit, isDefender, source.Get());
    if (m_sourceIsParent) source->AddSpawnedInstance(unit);
    CombatResult::RegisterEffectTarget(unit.Get(), a_participant);
  }
}

void CombatResultSummonCreature::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  if (!m_numToSpawn) return;
  const int32_t base = m_numToSpawn->BaseValue();
  if (CreatureCount() != 1) {
    if (base >= 1) a_container.Add<SummonScalableDisplayData>(m_creatureIDs, m_scaleValue, m_creatureLevel, base);
  } else if (m_numToSpawn->ValueTypeInfo() == ValueProvider::ValueType::Scalable) {
    // Exactly one id exists in this branch, so index 0 is valid. The count is passed as -1, and
    // the second entry carries the base, scale and cap.
    a_container.Add<SummonDisplayData>(m_creatureIDs[0], m_creatureLevel, 0.0f, -1);
    a_container.Add<ScalablePowerDisplayData>(base, m_numToSpawn->ScaleValue(), m_numToSpawn->CapValue());
  } else {
    a_container.Add<SummonDisplayData>(m_creatureIDs[0], m_creatureLevel, 0.0f, base);
  }
}

}  // namespace qorv
