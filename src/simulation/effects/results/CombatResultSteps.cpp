/*
 * Carries out the short steps that move the aim, speed up a cooldown, repeat activation effects or
 * destroy an instance. Each step takes its input from the records of the participant and ends
 * quietly if something it needs is missing. The steps write to the same records, so a change made
 * by one is seen by those that run after it. None of them tests IsDataValid, which is left to the
 * caller. Only reactivation keeps state outside the participant, and only while it is running.
 */
#include "simulation/effects/results/CombatResultSteps.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CooldownTimeHandler.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/results/CombatResult.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatResultSetPosition) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_setPosition, m_distance);
}
QORV_DESCRIBE(CombatResultReducePowerCooldown) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_reducePowerCooldown, m_reducePowerReductionTime);
}
QORV_DESCRIBE(CombatResultReactivate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetToReactivate);
}
QORV_DESCRIBE(CombatResultDestroyUnit) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetToDestroy, m_destroyImmediate);
}

void CombatResultSetPosition::SetPosition(CombatEffectParticipant& a_participant) {
  auto* aim = a_participant.GetDataByType<TargetPositionData>();
  const auto* origin = a_participant.GetDataByType<OriginPositionData>();
  if (!aim || !origin) return;
  // Only the direction of the old aim matters, not how far away it was. With the origin at (0, 0,
  // 0), the aim at (3, 0, 4) and a distance of 10, the direction is (0.6, 0, 0.8) and the new aim
  // is (6, 0, 8).
  FixedVector3 direction = aim->Position() - origin->Position();
  direction.Normalize();
  // Zero is a valid distance and puts the aim on the origin; only negative values select the width
  // of the town.
  const FixedValue distance = m_distance >= FixedValue::ZERO ? m_distance : TownWidth(a_participant);
  aim->SetPosition(origin->Position() + direction * distance);
  // Later steps that use the primary target of this participant now find none and do nothing. The
  // source stays available.
  if (auto* record = a_participant.GetDataByType<CombatResultTargetData>()) record->m_target = nullptr;
}

void CombatResultReducePowerCooldown::ReducePowerCooldown(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  const auto unit = record ? As<UnitInstance>(record->m_target) : nullptr;
  if (!unit) return;
  CombatPower* power = CombatOf(a_participant).FindCombatPower(unit->Template()->ActivePowerTID);
  if (!power || !power->HasSources() || power->IsReady()) return;
  const auto handler = As<CooldownTimeHandler>(power->ReadyHandler());
  if (!handler) return;

  const FixedValue cost(static_cast<float>(unit->Template()->DeploymentCost));
  // There are 30 ticks in a second. With 0.5 seconds per unit of cost and a cost of 3, this gives
  // 30 * 1.5 = 45 ticks. The conversion to whole ticks comes last, since rounding the seconds
  // first would lose the half second.
  handler->AccelerateTicks((FixedValue(30) * (m_reducePowerReductionTime * cost)).ToInt());
  if (const auto* icon = a_participant.GetDataByType<CombatEffectIconData>()) {
    unit->View().ApplyStatusEffectForDuration(icon->GetIconTID(), 1.5f);
  }
  // Added only after the cooldown was really shortened; the early returns above leave no such
  // record.
  auto reached = New<CombatEffectTargetData>();
  reached->m_effectedTargets->push_back(unit);
  a_participant.AddCombatEffectData(std::move(reached));
}

namespace {

// Prevents an endless recursion if two instances reactivate each other.
class Reactivation {
 public:
  // The search must come before the push, or the instance would find itself. The push happens even
  // for a repeated instance, so that the destructor can remove one entry in every case. If A
  // reactivates B and B reactivates A, the list is A, B when A is found again, and the chain ends.
  explicit Reactivation(const TargetableInstance* a_instance)
      : m_isNew(std::find(s_underWay.begin(), s_underWay.end(), a_instance) == s_underWay.end()) {
    s_underWay.push_back(a_instance);
  }
  // A copy would remove an entry that it never added. Objects of this class must also end in
  // reverse order of creation, as local variables do.
  Reactivation(const Reactivation&) = delete;
  Reactivation& operator=(const Reactivation&) = delete;
  ~Reactivation() { s_underWay.pop_back(); }
  bool IsNew() const { return m_isNew; }

 private:
  static inline std::vector<const TargetableInstance*> s_underWay;
  bool m_isNew;
};

}  // namespace

void CombatResultReactivate::Reactivate(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  const Ref<TargetableInstance> instance(record ? record->GetTarget(m_targetToReactivate) : nullptr);
  const auto unit = As<UnitInstance>(instance);
  const auto building = As<BuildingInstance>(instance);
  // Must be a named local: the entry has to stay in the list until the results at the end have
  // run.
  const Reactivation reactivation(instance.Get());
  if ((!unit && !building) || !reactivation.IsNew()) return;

  // All blocks are collected before the first one runs, so they all match the level that the
  // instance has now, even if a result changes it.
  std::vector<Ref<CombatEffectLevelResults>> levels;
  const auto collect = [&](const std::vector<Ref<CombatEffectLevelData>>& a_effects, int32_t a_level) {
    for (const Ref<CombatEffectLevelData>& effect : a_effects) {
      if (auto results = effect ? effect->GetResults(a_level) : nullptr) levels.push_back(std::move(results));
    }
  };
  if (unit) {
    collect(unit->Template()->ActivateEffectData, unit->Level());
  } else if (const auto tower = As<BuildingDataDefenseTower>(building->Data)) {
    collect(tower->DataTemplate()->ActivateEffectData, tower->Level());
  }

  // The blocks run on a new participant made for the instance, not on the one of the effect that
  // triggered them.
  const Ref<CombatEffectParticipant> participant =
      CombatOf(a_participant).CreateNewCombatEffectParticipant(nullptr, instance.Get());
  for (const Ref<CombatEffectLevelResults>& results : levels) results->RunResults(*participant);
}

void CombatResultDestroyUnit::DestroyUnit(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  if (!record) return;
  // Every value other than Primary selects the source, even None, so IsDataValid must be tested
  // before this call.
  const bool isTarget = m_targetToDestroy == Enums::CombatEffectTarget::Primary;
  // The Refs keep both instances alive during Destroy, because the instance is still registered
  // afterwards. If the source is selected, it is also passed as its own destroyer.
  const Ref<TargetableInstance> source = record->m_source;
  const Ref<TargetableInstance> instance = isTarget ? record->m_target : source;
  if (!instance) return;
  instance->Destroy(m_destroyImmediate, source.Get());
  CombatResult::RegisterEffectTarget(instance.Get(), a_participant);
}

}  // namespace qorv
