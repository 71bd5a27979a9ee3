// Data that the results of an effect use: its target and source, the power that caused it, the modifiers of the source
// at that time, and the icon to show on its targets.
#pragma once

#include "foundation/types/Enums.h"
#include "simulation/effects/CombatEffectData.h"
#include "simulation/effects/status/PropertyModifier.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatPower;
class GameEventParticipant;

class CombatResultTargetData : public CombatEffectData {
  QORV_TYPE(CombatResultTargetData, CombatEffectData)
 public:
  CombatResultTargetData();
  CombatResultTargetData(Ref<TargetableInstance> a_target, Ref<TargetableInstance> a_source);
  ~CombatResultTargetData() override;
  bool ShouldBeForwarded() const override { return false; }

  // Return m_target for Primary, m_source for Source, and null for other values.
  TargetableInstance* GetTarget(CombatResultTargetSelector a_selector) const;
  TargetableInstance* GetTarget(Enums::CombatEffectTarget a_target) const;
  static TargetableInstance* GetTargetFromParticipant(const GameEventParticipant& a_participant);

  Ref<TargetableInstance> m_target;  // may be null, for example if the effect is aimed at a position
  Ref<TargetableInstance> m_source;
};

class CombatPowerData : public CombatEffectData {
  QORV_TYPE(CombatPowerData, CombatEffectData)
 public:
  explicit CombatPowerData(Ref<CombatPower> a_combatPower);
  ~CombatPowerData() override;
  bool ShouldBeForwarded() const override { return false; }

  Ref<CombatPower> m_combatPower;
};

// The modifiers of the source. Effects of units and towers have copies of them, so that later changes of the source do
// not affect a running effect.
class CombatResultModificationData : public CombatEffectData {
  QORV_TYPE(CombatResultModificationData, CombatEffectData)
 public:
  CombatResultModificationData() = default;
  explicit CombatResultModificationData(const TargetableInstance& a_launcher);
  CombatResultModificationData(Ref<ScalableIntPropertyModifier> a_damageModifier,
                               Ref<ScalableFixedValuePropertyModifier> a_areaRadiusModifier,
                               Ref<PropertyModifier<int32_t>> a_presentationIDModifiers = nullptr);
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override;  // the clone shares the modifiers

  // Return the argument if there is no modifier.
  int32_t GetModifiedDamage(int32_t a_baseDamage) const;
  FixedValue GetAreaRadius(FixedValue a_baseAreaRadius) const;
  int32_t GetPresentationID(int32_t a_collectionID) const;

  Ref<ScalableIntPropertyModifier> m_damageModifier;
  Ref<ScalableFixedValuePropertyModifier> m_areaRadiusModifier;
  Ref<PropertyModifier<int32_t>> m_presentationIDModifiers;
};

class CombatEffectIconData : public CombatEffectData {
  QORV_TYPE(CombatEffectIconData, CombatEffectData)
 public:
  explicit CombatEffectIconData(int32_t a_iconTID) : m_iconTID(a_iconTID) {}
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override { return New<CombatEffectIconData>(m_iconTID); }
  int32_t GetIconTID() const { return m_iconTID; }

 private:
  int32_t m_iconTID;
};

}  // namespace qorv
