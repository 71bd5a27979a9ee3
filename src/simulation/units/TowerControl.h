// Controls a defence tower in battle. The tower has one gun for each target that it can attack at the same time. Each
// gun runs its own state machine (TowerGunStates.h): wait for the activation, find a target, turn, fire, cool down. All
// guns share the rotation of the tower.
//
// BuildingInstance creates the control, calls EnterCombatMode and ExitCombatMode, and updates it once per tick.
#pragma once

#include <memory>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/units/QorvStateMachine.h"
#include "simulation/units/TowerActivateMethod.h"

namespace qorv {

class BuildingDataDefenseTower;
class BuildingInstance;
class CombatEffect;
class CombatEffectLevelData;
class PresentationEffectInfo;
class TargetableInstance;
class TowerControl;
class TowerDataTemplate;
class UnitInstance;

// The data of a single gun.
class TowerGun {
 public:
  TowerGun(TowerControl& a_tower, int32_t a_gunID) : Instance(a_tower), m_gunID(a_gunID), m_machine(*this) {}

  TowerControl& Instance;
  const int32_t m_gunID;  // also the index of its target
  bool m_targetEnteredRange = false;
  int32_t m_timeToTurn = 0;         // ticks
  int32_t m_cooldownTickCount = 0;  // elapsed ticks of the current cooldown
  int32_t m_activationDelay = 0;    // ticks waited for the activation

  QorvStateMachine<TowerGun>& Machine() { return m_machine; }

 private:
  QorvStateMachine<TowerGun> m_machine;
};

class TowerControl : public Object, public IDefenseBuilding {
 public:
  static bool s_AllDefenseBuildingsPaused;  // set by a console command

  explicit TowerControl(BuildingInstance& a_building);
  ~TowerControl() override;

  // Raised after each evaluation of a gun's target. The argument may be null.
  Event<TargetableInstance*> TargetAcquired;

  void EnterCombatMode();
  void ExitCombatMode();
  void UpdateTick();
  void StunStart();
  void StunEnd();

  bool Paused() const override { return m_paused; }
  void SetPaused(bool a_paused) override;
  bool Operating() const { return m_operating; }
  void SetOperating(bool a_operating) { m_operating = a_operating; }
  BuildingInstance& Building() const { return m_buildingInstance; }
  BuildingDataDefenseTower& TowerData() const;
  void SetTowerData(Ref<BuildingDataDefenseTower> a_data);
  const TowerDataTemplate& Template() const;
  int32_t GunCount() const { return static_cast<int32_t>(m_targets.size()); }
  // Optional: if no view is set, EnterCombatMode finds it.
  void SetView(InterfaceRef<TowerView> a_view) { m_towerClientData = std::move(a_view); }
  TowerView& View() const { return m_towerClientData ? *m_towerClientData : TowerView::None(); }

  virtual void Fire(int32_t a_gunIndex);
  void Fire(BuildingInstance& a_attacker, TargetableInstance* a_victim, int32_t a_gunIndex);
  void OnActivate();
  void OnDeath(TargetableInstance* a_target);
  void OnEnterScoutingMode();
  void TowerDestroyed(TargetableInstance* a_tower);
  // Lets the gun fire in its next tick.
  void ResetAttackCooldown(int32_t a_gunIndex);
  bool InterruptAttackEffects(int32_t a_gunIndex);  // returns true if a shot was cancelled
  void TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& a_effects, TargetableInstance* a_target);

  // --- Targets ---
  TargetableInstance* GetTarget(int32_t a_gunIndex) const;
  int32_t GetIndexOfTarget(const TargetableInstance* a_target) const;  // -1 if no gun targets it
  void InvalidateTarget(const TargetableInstance* a_target);
  void ResetTargets();
  // Returns true if another gun targets it. If a_gunIndex is -1, checks all guns.
  bool CurrentlyTargeted(const TargetableInstance* a_target, int32_t a_gunIndex) const;
  bool TargetInRange(TargetableInstance& a_target) const;
  bool TargetInRangeSelf(TargetableInstance& a_target) const;
  bool TargetInRangeArtilleryTargets(TargetableInstance& a_target) const;
  bool SatisfiesMinimumTargetingConstraints(TargetableInstance* a_target) const;
  FixedValue CalculateRating(TargetableInstance& a_target) const;
  TargetableInstance* GetBestTargetFromAttackers(const TargetableInstance* a_currentTarget);
  TargetableInstance* GetBestTargetFromTargetList() const;
  TargetableInstance* FindTarget(TargetableInstance* a_currentTarget);
  void EvaluateTarget(int32_t a_gunIndex);

  // --- Turning; the functions that turn the tower return the required ticks ---
  int32_t TurnToTarget(int32_t a_gunIndex);
  int32_t TurnToDirection(int32_t a_gunIndex, FixedVector3 a_direction);
  int32_t CinematicTurnToUnit(UnitInstance& a_unit);
  int32_t CinematicTurnToPosition(FixedVector3 a_position);
  int32_t GetRotation() const { return m_currYaw; }
  void ResetRotation() { m_currYaw = m_currPitch = 0; }

 private:
  void EnterPausedState();
  void ExitPausedState();
  void PlayEffects(const std::vector<Ref<CombatEffectLevelData>>& a_effects, TargetableInstance* a_target);
  FixedVector3 OffsetTo(const TargetableInstance& a_target) const;  // includes the aiming height
  int32_t CinematicTurn(FixedVector3 a_offset);
  int32_t StepOfTurn() const;

  Ref<BuildingDataDefenseTower> m_towerData;
  InterfaceRef<TowerView> m_towerClientData;
  BuildingInstance& m_buildingInstance;
  int32_t m_currYaw = 0;
  int32_t m_currPitch = 0;
  bool m_rangeIsMinTargetingConstraint = false;
  bool m_aimsAtItself = false;  // true for towers without targets, until their first battle
  bool m_paused = false;
  bool m_operating = false;
  std::vector<std::unique_ptr<TowerGun>> m_towerStates;         // created when the first combat starts
  std::vector<Ref<TargetableInstance>> m_targets;               // by gun
  std::vector<std::vector<Ref<CombatEffect>>> m_attackEffects;  // by gun; the effects of its last shot
};

}  // namespace qorv
