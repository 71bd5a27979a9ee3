// A minimal target for tests.
#pragma once

#include "simulation/units/TargetableInstance.h"
#include "simulation/units/TargetableInstanceRecordData.h"

namespace qorv {

class TestTarget : public TargetableInstance {
 public:
  int32_t maxHP = 100;
  FixedValue range;
  BattleSide side = BattleSide::Defender;
  FixedVector3 position;
  int32_t committed = 0;

  int32_t BaseMaxHP() const override { return maxHP; }
  int32_t TemplateID() const override { return 77; }
  int32_t Level() const override { return 1; }
  int32_t MaxLevel() const override { return 1; }
  Enums::DAMAGEMODCAT DamageModifierCategory() const override { return Enums::DAMAGEMODCAT::NONE; }
  BattleSide Side() const override { return side; }
  FixedVector3 Position() const override { return position; }
  void SetPosition(FixedVector3 a_position) override { position = a_position; }
  int32_t Rotation() const override { return 0; }
  void SetRotation(int32_t) override {}
  bool ValidTarget() const override { return HP > 0; }
  bool IsAlive() const override { return HP > 0; }
  std::string DebugName() const override { return "target"; }
  int32_t InstanceID() const override { return 1; }
  EMovementType MovementType() const override { return EMovementType::Ground; }
  FixedValue BaseRange() const override { return range; }
  StatusEffectSet* StatusEffects() const override { return nullptr; }
  SceneObject* ViewTransform() const override { return nullptr; }
  SceneObject* ViewObject() const override { return nullptr; }
  bool IsTargetValidType(TargetableInstance*) override { return true; }
  void InvalidateTarget(TargetableInstance*) override {}
  void ApplyHeal(TargetableInstance*, int32_t a_heal) override { HP += a_heal; }
  void CommitFinalDamage(TargetableInstance*, int32_t a_damage, bool) override {
    committed += a_damage;
    HP -= a_damage;
  }
  void Destroy(bool, TargetableInstance*) override { HP = 0; }
  void StunStart() override {}
  void StunEnd() override {}
  void TauntStart() override {}
  void TauntEnd() override {}
  Ref<TargetableInstanceRecordData> CreateInstanceRecordData() const override { return nullptr; }
  int32_t GetBaseAttackCooldownInTicks() const override { return 1; }
  int32_t GetModifiedAttackCooldownInTicks() const override { return 1; }
  void ShowCombatIcon(int32_t) override {}
  void SetActiveCurve(const std::string&, float) override {}
  void StartTintCurve(const std::string&) override {}
  void StopTintCurve(const std::string&) override {}
  std::optional<Vector3> GetChatNodePosition() const override { return std::nullopt; }
  SceneObject* GetChatNode() const override { return nullptr; }
  SceneObject* GetAttachNode(const std::string&, int32_t, Vector3) override { return nullptr; }
  void PopulateAttackTintCurveData(CombatEffectParticipant&) override {}
  void RegisterAttachNodeOverrides(const std::string&, std::vector<Ref<SceneObject>>) override {}
  void UnregisterAttachNodeOverrides(const std::string&) override {}
};

}  // namespace qorv
