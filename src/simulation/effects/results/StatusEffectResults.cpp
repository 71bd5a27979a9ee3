#include "simulation/effects/results/StatusEffectResults.h"

#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(ResApplyStatusEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_statusEffect, m_targetToAdd, m_iconTID);
}
QORV_DESCRIBE(ResRemoveStatusEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_typeToRemove, m_targetSelector);
}

// --- ResApplyStatusEffect ---

ResApplyStatusEffect::ResApplyStatusEffect() = default;
ResApplyStatusEffect::ResApplyStatusEffect(Ref<StatusEffect> a_statusEffect, CombatResultTargetSelector a_targetToAdd,
                                           int32_t a_iconTID)
    : m_statusEffect(std::move(a_statusEffect)), m_targetToAdd(a_targetToAdd), m_iconTID(a_iconTID) {}
ResApplyStatusEffect::~ResApplyStatusEffect() = default;

StatusEffect* ResApplyStatusEffect::Prototype() const {
  return m_statusEffect.Get();
}

bool ResApplyStatusEffect::TestConditions(ServerShared::EventParticipant& a_participant) {
  return m_statusEffect && ValidateTargetData(a_participant.GetDataByType<CombatResultTargetData>()) &&
         CombatResult::TestConditions(a_participant);
}

bool ResApplyStatusEffect::ValidateTargetData(const CombatResultTargetData* a_targetData) const {
  const TargetableInstance* receiver = a_targetData ? a_targetData->GetTarget(m_targetToAdd) : nullptr;
  return receiver && !receiver->IsAvoiding(m_statusEffect->GetAvoidanceFlags());
}

bool ResApplyStatusEffect::ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                                         CombatEffectParticipant& a_participant) {
  const Ref<StatusEffect> effect = m_statusEffect->Clone();
  effect->UpdateValuesWithContext(a_participant);
  const auto* iconData = a_participant.GetDataByType<CombatEffectIconData>();
  const int32_t icon = iconData ? iconData->GetIconTID() : m_iconTID;
  if (auto* curve = a_participant.GetDataByType<CombatEffectTintCurveData>(); curve && !curve->m_curveName.empty()) {
    effect->SetCurveData(Ref<CombatEffectTintCurveData>(curve));
  }

  const bool isOnSource = m_targetToAdd == CombatResultTargetSelector::Source;
  TargetableInstance* receiver = isOnSource ? a_source : a_target;
  if (!receiver || !receiver->IsAlive()) return true;  // another hit in the same tick may have killed it
  // The effect refers to the unit. A unit that has left the battle would never remove it (reference cycle).
  if (const auto* unit = As<UnitInstance>(receiver); unit && !unit->AddedToWorld) return true;
  effect->SetTarget(Ref<TargetableInstance>(receiver));
  effect->SetSource(Ref<TargetableInstance>(isOnSource ? a_target : a_source));
  receiver->StatusEffects()->Add(effect);
  RegisterEffectTarget(receiver, a_participant);
  if (iconData || icon > 0) receiver->ShowCombatIcon(icon);
  return true;
}

void ResApplyStatusEffect::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  if (m_statusEffect) m_statusEffect->PopulateDisplayData(a_container);
}

int32_t ResApplyStatusEffect::GetScalableAmount() const {
  const auto* scalable = As<IScalablePower>(m_statusEffect);
  return scalable ? scalable->GetScalableAmount() : 1;
}

// --- ResRemoveStatusEffect ---

ResRemoveStatusEffect::ResRemoveStatusEffect(const TypeInfo& a_typeToRemove,
                                             CombatResultTargetSelector a_targetSelector)
    : m_typeToRemove(a_typeToRemove.FullName()), m_targetSelector(a_targetSelector) {}

const TypeInfo* ResRemoveStatusEffect::TypeToRemove() {
  if (!m_foundType) {
    // m_typeToRemove may end with a comma and the name of a module.
    const TypeInfo* found = Types::Find(m_typeToRemove.substr(0, m_typeToRemove.find(',')));
    if (found && found->Is(StatusEffect::StaticType())) m_foundType = found;
  }
  return m_foundType;
}

bool ResRemoveStatusEffect::TestConditions(ServerShared::EventParticipant& a_participant) {
  return TypeToRemove() && ValidateTargetData(a_participant.GetDataByType<CombatResultTargetData>()) &&
         CombatResult::TestConditions(a_participant);
}

bool ResRemoveStatusEffect::ValidateTargetData(const CombatResultTargetData* a_targetData) const {
  return a_targetData && a_targetData->GetTarget(m_targetSelector);
}

bool ResRemoveStatusEffect::ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                                          CombatEffectParticipant&) {
  TargetableInstance* instance = m_targetSelector == CombatResultTargetSelector::Primary ? a_target : a_source;
  instance->StatusEffects()->Remove(*TypeToRemove());
  return true;
}

}  // namespace qorv
