// UnitInstance: attacks, damage and death.
#include <algorithm>

#include "foundation/types/QuickAs.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/InputRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TargetableInstanceRecordData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

int32_t UnitInstance::GetBaseAttackCooldownInTicks() const {
  return m_template ? (m_template->AttackCooldownTime * InputRecorder::COMBAT_FRAME_RATE).ToInt() : 0;
}
int32_t UnitInstance::GetModifiedAttackCooldownInTicks() const {
  if (!m_template) return 0;
  const FixedValue base = m_template->AttackCooldownTime;
  const FixedValue share =
      m_attackCooldownModifier.GetModifierAtPriority(static_cast<int>(ModifierPriority::Percentage), FixedValue::ZERO);
  const FixedValue seconds =
      m_attackCooldownModifier.GetModifierAtPriority(static_cast<int>(ModifierPriority::Flat), base + base * share);
  return (InputRecorder::COMBAT_FRAME_RATE * seconds).ToInt();
}
void UnitInstance::AddAttackCooldownModifier(const PropertyModifierDelegate<FixedValue>& a_modifier,
                                             ModifierPriority a_priority) {
  m_attackCooldownModifier.GetModifierAtPriority(static_cast<int>(a_priority)).AddModifier(a_modifier);
}
void UnitInstance::RemoveAttackCooldownModifier(const PropertyModifierDelegate<FixedValue>& a_modifier,
                                                ModifierPriority a_priority) {
  m_attackCooldownModifier.GetModifierAtPriority(static_cast<int>(a_priority)).RemoveModifier(a_modifier);
}
void UnitInstance::ClearAttackCooldownModifiers() {
  m_attackCooldownModifier.Reset();
}
void UnitInstance::ClearModifiedProperties() {
  TargetableInstance::ClearModifiedProperties();
  m_moveSpeedModifier.ResetProperty();
  ClearAttackCooldownModifiers();
}

void UnitInstance::ActivateSingleAttack(TargetableInstance* a_target) {
  if (!Game->Logic->PerformingCatchUp()) View().PlaySingleAttack();
  Game->Combat->NotifyInstanceAttack(this, a_target);
  m_attackEffects = CombatEffectsHelper::PlayUnitAttackEffects(this, a_target, -1);
}

void UnitInstance::ActivateMultipleAttacks(const std::vector<Ref<TargetableInstance>>& a_targets) {
  m_attackEffects.clear();
  for (size_t i = 0; i < a_targets.size(); ++i) {
    TargetableInstance* target = a_targets[i].Get();
    if (!Game->Logic->PerformingCatchUp()) View().PlayMultipleAttacks(a_targets);
    Game->Combat->NotifyInstanceAttack(this, target);
    const auto effects = CombatEffectsHelper::PlayUnitAttackEffects(this, target, static_cast<int32_t>(i));
    m_attackEffects.insert(m_attackEffects.end(), effects.begin(), effects.end());
  }
}

bool UnitInstance::InterruptAttackEffects() {
  const size_t count = m_attackEffects.size();
  for (size_t i = count; i-- > 0;) {
    if (!m_attackEffects[i]->IsWaitingToStart()) continue;
    m_attackEffects[i]->DestroyEarly();
    m_attackEffects.erase(m_attackEffects.begin() + static_cast<ptrdiff_t>(i));
  }
  if (m_attackEffects.size() == count) return false;
  if (m_currentTarget.Instance) m_currentTarget.Instance->EraseDamageFromTarget(this);
  return true;
}

void UnitInstance::PlayEffects(const std::vector<Ref<CombatEffectLevelData>>& a_effects, TargetableInstance* a_target) {
  for (const Ref<CombatEffectLevelData>& effect : a_effects) {
    const Ref<CombatEffectParticipant> participant = Game->Combat->CreateNewCombatEffectParticipant();
    CombatEffectsHelper::PlayUnitCombatEffectsNoList(*participant, effect, this, a_target, Level(), -1);
  }
}

void UnitInstance::Activate() {
  if (m_template) PlayEffects(m_template->ActivateEffectData, nullptr);
}

void UnitInstance::ApplyHeal(TargetableInstance* /*a_source*/, int32_t a_heal) {
  if (HP < 1) return;
  // If a boost of the maximum has ended, this also removes the hit points above the maximum.
  HP = static_cast<int32_t>(std::min(int64_t{HP} + a_heal, int64_t{MaxHP()}));
  View().NotifyHealthBarChanged();
}

void UnitInstance::CommitFinalDamage(TargetableInstance* a_source, int32_t a_damage, bool a_replay) {
  if (HP < 1) return;
  const InputRecorder& input = *Game->Input;
  const bool isRecordedDeath = a_replay && input.ActOnDeathNotices;
  if (!isRecordedDeath && (!ReceiveDamageEnabled || !CombatManager::s_damageEnabled)) return;
  if (!IsInCombatMode()) return;

  int32_t damage = std::min(HP, a_damage);
  if (input.IsPlayback() && !a_replay && input.ActOnDeathNotices) damage = std::min(damage, HP - 1);
  HP -= damage;
  if (HP == 0) OnDeath(a_source);
  View().OnDamageApplied();
  if (a_source) ReportDamage(*a_source, damage);
}

void UnitInstance::ReportDamage(TargetableInstance& a_source, int32_t a_damage) const {
  AnalyticsPort& analytics = AnalyticsPort::Get();
  if (a_source.Side() == BattleSide::Attacker && IsDefender()) {
    if (auto* citizen = dynamic_cast<CitizenInstance*>(&a_source)) {
      analytics.InflictDamage(*citizen, a_damage);
    } else if (auto* unit = dynamic_cast<UnitInstance*>(&a_source); unit && unit->HasParent()) {
      analytics.TryLogExternalDamage(unit->ParentTemplateID, a_damage);
    }
  }
}

// Called in every tick, so it reports ticks instead of engagements.
void UnitInstance::CountFodderEngagement() const {
  if (!EngagedTarget || !Game->Input->IsRecording()) return;
  const auto* building = QuickAs<BuildingInstance>(EngagedTarget.Get());
  if (building && building->Template()->IsFodderBuilding()) AnalyticsPort::Get().FodderEngaged();
}

void UnitInstance::Destroy(bool a_immediate, TargetableInstance* a_source) {
  if (a_immediate) {
    DeathImmediate(a_source);
  } else {
    ForceDeath(a_source);
  }
}

void UnitInstance::ForceDeath(TargetableInstance* a_source) {
  if (std::exchange(HP, 0) < 1) return;
  if (Game->Input->IsRecording()) {
    Game->Input->Record(New<UnitDeathRecord>(Game, CreateInstanceRecordData(),
                                             a_source ? a_source->CreateInstanceRecordData() : nullptr));
  }
  OnDeath(a_source);
  View().OnDamageApplied();
}
void UnitInstance::DeathImmediate(TargetableInstance* a_source) {
  if (std::exchange(HP, 0) < 1) return;
  OnDeath(a_source);
  View().OnDeathImmediate();
}

void UnitInstance::OnDeath(TargetableInstance* a_source) {
  m_deathTimer = c_deadRemovalTicks;
  StopMoving();
  InvalidateCurrentTarget();
  ReportUnitDeath(a_source);
  if (m_template) PlayEffects(m_template->DeathEffectData, a_source);
  HasDied();
}

void UnitInstance::ReportUnitDeath(TargetableInstance* a_source) {
  if (IsDefender()) {
    Game->Combat->ReportDefenderDeath(*this, a_source);
  } else {
    Game->Combat->ReportAttackingUnitDeath(*this, a_source);
  }
}

Ref<TargetableInstanceRecordData> UnitInstance::CreateInstanceRecordData() const {
  if (IsDefender()) return New<DefenderUnitInstanceRecordData>(m_instanceID);
  return New<AttackerUnitInstanceRecordData>(m_instanceID);
}

void UnitInstance::StunStart() {
  m_isPaused = true;
  View().OnStunStart();
  if (InterruptAttackEffects()) ResetAttackCooldown();
  StatusEffects()->SetStunState(true);
}
void UnitInstance::StunEnd() {
  m_isPaused = Game->Combat->CurrentStage == CombatManager::Stage::PostCombat;  // set by HandleEndOfCombat
  View().OnStunEnd();
  StatusEffects()->SetStunState(false);
}
void UnitInstance::TauntStart() {
  View().OnTauntStart();
}
void UnitInstance::TauntEnd() {
  View().OnTauntEnd();
}

}  // namespace qorv
