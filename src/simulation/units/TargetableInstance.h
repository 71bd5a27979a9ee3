// The base class of everything that can be targeted and hit: units and buildings, including walls. Stores hit points,
// modifiers, shields, reserved damage, immunities, and summoned instances.
//
// Attacks and effects call ApplyDamage and ApplyHeal. If an instance dies in a battle, HasDied is called.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/PropertyModifier.h"
#include "simulation/units/EMovementType.h"
#include "simulation/units/IShield.h"

namespace qorv {

class CombatEffectParticipant;
class FloatTextHelper;
class GameInstance;
class PositionProvider;
class SceneObject;
class StatusEffectSet;
class TargetableInstanceRecordData;

// The lists of a town that contain the possible targets.
enum class TargetListType : int32_t { None, Attackers, Defenders, Both };

class TargetableInstance : public Object {
  QORV_TYPE(TargetableInstance, Object)
 public:
  enum class BattleSide : int32_t { Attacker, Defender };
  // Bit flags.
  enum class TargetingFlags : int32_t { None, All, Direct, AOE = 4 };

  static constexpr int32_t NoSourceResultPriorityID = -1;

  ~TargetableInstance() override;

  GameInstance* Game = nullptr;
  int32_t HP = 0;  // 0: dead
  Ref<TargetableInstance> EngagedTarget;
  bool IsInvulnerable = false;
  Event<TargetableInstance*> OnChildSpawned;
  Event<TargetableInstance*> OnInstanceDied;

  // Properties.
  virtual int32_t BaseMaxHP() const = 0;
  virtual int32_t TemplateID() const = 0;
  virtual int32_t Level() const = 0;
  virtual int32_t MaxLevel() const = 0;
  virtual Enums::DAMAGEMODCAT DamageModifierCategory() const = 0;
  virtual BattleSide Side() const = 0;
  virtual FixedVector3 Position() const = 0;
  virtual void SetPosition(FixedVector3 a_position) = 0;
  virtual int32_t Rotation() const = 0;  // see FixedMath for the unit of angles
  virtual void SetRotation(int32_t a_rotation) = 0;
  virtual bool ValidTarget() const = 0;
  virtual bool IsAlive() const = 0;
  virtual std::string DebugName() const = 0;
  virtual int32_t InstanceID() const = 0;
  virtual EMovementType MovementType() const = 0;
  virtual void SetDealDamageEnabled(bool /*a_enabled*/) {}
  virtual bool DealDamageEnabled() const { return true; }
  virtual bool IsWall() const { return false; }
  virtual FixedValue BaseRange() const { return FixedValue::ZERO; }
  virtual StatusEffectSet* StatusEffects() const = 0;
  virtual FixedValue RangeSquared() const;

  // The scene objects of the view. Null if there is no view.
  virtual SceneObject* ViewTransform() const = 0;
  virtual SceneObject* ViewObject() const = 0;

  // Targeting, damage and status effects.
  virtual bool IsTargetValidType(TargetableInstance* a_target) = 0;
  virtual void InvalidateTarget(TargetableInstance* a_target) = 0;
  virtual void ApplyHeal(TargetableInstance* a_source, int32_t a_heal) = 0;
  // Reduces the HP without regard to shields. Use ApplyDamage for attacks.
  virtual void CommitFinalDamage(TargetableInstance* a_source, int32_t a_damage, bool a_replay) = 0;
  virtual void Destroy(bool a_immediate, TargetableInstance* a_source) = 0;
  virtual void OnStatusEffectAdded() {}
  virtual void StunStart() = 0;
  virtual void StunEnd() = 0;
  virtual void TauntStart() = 0;
  virtual void TauntEnd() = 0;
  virtual Ref<TargetableInstanceRecordData> CreateInstanceRecordData() const = 0;
  virtual int32_t GetBaseAttackCooldownInTicks() const = 0;
  virtual int32_t GetModifiedAttackCooldownInTicks() const = 0;

  // Presentation. Most of these functions forward to the view.
  virtual void ShowCombatIcon(int32_t a_iconTID) = 0;
  virtual void SetActiveCurve(const std::string& a_tintCurveIdentifier, float a_durationInSeconds) = 0;
  virtual void StartTintCurve(const std::string& a_curveName) = 0;
  virtual void StopTintCurve(const std::string& a_curveName) = 0;
  virtual std::optional<Vector3> GetChatNodePosition() const = 0;
  virtual SceneObject* GetChatNode() const = 0;
  virtual SceneObject* GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex, Vector3 a_location) = 0;
  virtual void PopulateAttackTintCurveData(CombatEffectParticipant& a_participant) = 0;
  virtual void RegisterAttachNodeOverrides(const std::string& a_nodeKey,
                                           std::vector<Ref<SceneObject>> a_transforms) = 0;
  virtual void UnregisterAttachNodeOverrides(const std::string& a_nodeKey) = 0;

  // Resets the instance for reuse, except HP, Game and the result priority.
  virtual void Reset();
  virtual void ClearModifiedProperties();

  virtual int32_t GetMaxTargetCount() const { return 0; }
  virtual int32_t GetIndexOfTarget(TargetableInstance* /*a_target*/) const { return -1; }
  virtual FixedValue DistanceFromPoint(FixedVector3 a_point) const;
  virtual FixedValue SqrDistanceFromPoint(FixedVector3 a_point) const;
  virtual FixedVector3 GetNearestLOSTarget(FixedVector3 /*a_point*/) const { return Position(); }
  virtual FixedVector3 GetClosestTargetPoint(FixedVector3 /*a_point*/) const { return Position(); }
  virtual FixedVector3 GetClosestTargetImpactPoint(FixedVector3 /*a_point*/) const { return Position(); }
  virtual std::string GetTemplateIdentifier() const;  // for example "Attacker1234"
  virtual TargetingFlags GetIgnoreTargetingFlags() const { return m_ignoreTargetingFlags; }

  // Modified properties are calculated in each call. Only the range is cached. It is updated by CacheRange, by
  // ClearModifiedProperties, and by the functions that add or remove range modifiers.
  int32_t MaxHP() const;
  int32_t GetModifiedDamage(int32_t a_base) const;
  FixedValue GetModifiedAreaRange(FixedValue a_base) const;
  FixedValue GetModifiedMaxRange(FixedValue a_base) const;
  FixedValue Range() const;
  void CacheRange() const;
  void AddHPModifier(const PropertyModifierDelegate<int32_t>& a_modifier);
  void RemoveHPModifier(const PropertyModifierDelegate<int32_t>& a_modifier);
  void AddMaxRangeFlatModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  void AddMaxRangeScalarModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  void RemoveMaxRangeFlatModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  void RemoveMaxRangeStalarModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  ScalableIntPropertyModifier& MaxHPModifier() { return Boosted().maxHP; }
  ScalableIntPropertyModifier& DamageModifier() { return Boosted().damage; }
  ScalableFixedValuePropertyModifier& AreaRangeModifier() { return Boosted().areaRange; }
  ScalableFixedValuePropertyModifier& MaxRangeModifier() { return Boosted().maxRange; }
  // Changes the presentation ids of the effects that this instance creates.
  PropertyModifier<int32_t>& PresentationIDModifier() { return Boosted().presentationID; }
  const ScalableIntPropertyModifier& DamageModifier() const { return CurrentBoosts().damage; }
  const ScalableFixedValuePropertyModifier& AreaRangeModifier() const { return CurrentBoosts().areaRange; }
  const PropertyModifier<int32_t>& PresentationIDModifier() const { return CurrentBoosts().presentationID; }

  // Reserved damage is the number of hit points that attackers expect to take, so that others choose another target. A
  // new reservation replaces the previous one of the same attacker.
  void ReserveDamage(TargetableInstance* a_source, int32_t a_hp);
  // Subtracts the reservation from the total, but does not remove it. The next ReserveDamage subtracts it again.
  void EraseDamageFromTarget(TargetableInstance* a_source);
  void ReleaseDamage(TargetableInstance* a_source);
  void ClearAllDamageReservations();
  int32_t GetHPAfterAllReservedDamage() const { return HP - m_totalReservedDamage; }
  bool HasReservedDamage(const TargetableInstance* a_attacker) const;

  // Summoned instances that are still alive.
  void AddSpawnedInstance(Ref<TargetableInstance> a_child);
  int32_t SpawnedInstancesCount() const { return static_cast<int32_t>(m_spawnedInstances.size()); }
  const std::vector<Ref<TargetableInstance>>& SpawnedInstances() const { return m_spawnedInstances; }
  void ClearSpawnedInstances();
  void OnSpawnedInstanceDied(TargetableInstance* a_child);

  bool IsAlly(const TargetableInstance& a_other) const { return Side() == a_other.Side(); }
  void HasDied();

  void AddShield(InterfaceRef<IShield> a_shield);
  void RemoveShield(const InterfaceRef<IShield>& a_shield);
  // Shields absorb the damage first, starting with the last one added. Replayed damage ignores invulnerability.
  void ApplyDamage(TargetableInstance* a_source, int32_t a_damage, CombatEffectParticipant* a_participant,
                   bool a_replay = false);

  void AddAvoidanceFlags(AvoidanceFlags a_flags) { m_avoidanceFlags = m_avoidanceFlags | a_flags; }
  void RemoveAvoidanceFlags(AvoidanceFlags a_flags) { m_avoidanceFlags = m_avoidanceFlags & ~a_flags; }
  bool IsAvoiding(AvoidanceFlags a_flags) const;
  void AddIgnoreTargetingFlag(TargetingFlags a_flags);
  void RemoveIgnoreTargetingFlag(TargetingFlags a_flags);
  bool CanBeTargeted(TargetingFlags a_flags) const;

  // Returns the start position of effects that are shown on this instance. Null if there is no presentation.
  PositionProvider* DefaultPositionProvider();
  // Returns the helper for texts that float above the instance. Null if there is no presentation.
  FloatTextHelper* GetFloatTextHelper();

  // The lock with which a result pauses and moves this instance (see UnitLogicSteps.h): the instance id of the source
  // that holds it, and the priority of the result.
  int32_t ResultPrioritySourceID() const { return m_resultPrioritySourceID; }
  void SetResultPrioritySourceID(int32_t a_id) { m_resultPrioritySourceID = a_id; }
  Enums::CombatResultPriority CurrentResultPriority() const { return m_currentResultPriority; }
  void SetCurrentResultPriority(Enums::CombatResultPriority a_priority) { m_currentResultPriority = a_priority; }

 protected:
  TargetableInstance();

  void ClearImmunities();
  void ReleaseReferences();  // releases objects that may refer back to this instance

 private:
  struct Reservation {
    Ref<TargetableInstance> source;
    int32_t hp;
  };
  const Reservation* FindReservation(const TargetableInstance* a_source) const;

  // Created with the first modifier, because most instances never have any.
  struct Boosts {
    ScalableIntPropertyModifier maxHP;
    ScalableIntPropertyModifier damage;
    ScalableFixedValuePropertyModifier areaRange;
    ScalableFixedValuePropertyModifier maxRange;
    PropertyModifier<int32_t> presentationID;
  };
  Boosts& Boosted();
  const Boosts& CurrentBoosts() const { return m_boosts ? *m_boosts : c_noBoosts; }
  void ResetModifiers();
  static const Boosts c_noBoosts;

  // The fields that every search for a target reads are adjacent in memory.
  int32_t m_totalReservedDamage = 0;
  mutable std::optional<FixedValue> m_range;
  int32_t m_resultPrioritySourceID = NoSourceResultPriorityID;
  Enums::CombatResultPriority m_currentResultPriority = Enums::CombatResultPriority::None;
  AvoidanceFlags m_avoidanceFlags = AvoidanceFlags::None;
  TargetingFlags m_ignoreTargetingFlags = TargetingFlags::None;

  std::unique_ptr<Boosts> m_boosts;
  std::vector<Ref<TargetableInstance>> m_spawnedInstances;
  std::vector<Reservation> m_damageReservations;
  Ref<PositionProvider> m_positionProvider;
  Ref<FloatTextHelper> m_floatTextHelper;
  std::vector<InterfaceRef<IShield>> m_shields;
};

constexpr TargetableInstance::TargetingFlags operator|(TargetableInstance::TargetingFlags a,
                                                       TargetableInstance::TargetingFlags b) {
  return static_cast<TargetableInstance::TargetingFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool HasAny(TargetableInstance::TargetingFlags a_flags, TargetableInstance::TargetingFlags a_asked) {
  return (static_cast<int32_t>(a_flags) & static_cast<int32_t>(a_asked)) != 0;
}

QORV_ENUM(TargetableInstance::BattleSide)
QORV_ENUM(TargetableInstance::TargetingFlags)

}  // namespace qorv
