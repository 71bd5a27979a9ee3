// Runs a defence tower in battle. It has one gun for each target that it can hold; each gun steps through its own
// states (TowerStates.h): wait for the activation, find a target, turn, fire, cool down. The tower's aim belongs to all
// guns.
//
// The building makes its control, enters and leaves the battle with it, and updates it once per tick.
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

// One gun: what its states remember.
class TowerGun {
 public:
  TowerGun(TowerControl& a_tower, int32_t a_gunID) : Instance(a_tower), m_gunID(a_gunID), m_machine(*this) {}

  TowerControl& Instance;
  const int32_t m_gunID;  // the index of its target
  bool m_targetEnteredRange = false;
  int32_t m_timeToTurn = 0;         // in ticks
  int32_t m_cooldownTickCount = 0;  // ticks of the present cooldown
  int32_t m_activationDelay = 0;    // ticks that it waited for its activation

  QorvStateMachine<TowerGun>& Machine() { return m_machine; }

 private:
  QorvStateMachine<TowerGun> m_machine;
};

class TowerControl : public Object, public IDefenseBuilding {
 public:
  static bool s_AllDefenseBuildingsPaused;  // switched by the console

  explicit TowerControl(BuildingInstance& a_building);
  ~TowerControl() override;

  // Raised after each evaluation with the gun's target, which may be none.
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
  // Otherwise it finds its view when a fight begins.
  void SetView(InterfaceRef<TowerView> a_view) { m_towerClientData = std::move(a_view); }
  TowerView& View() const { return m_towerClientData ? *m_towerClientData : TowerView::None(); }

  virtual void Fire(int32_t a_gunIndex);
  void Fire(BuildingInstance& a_attacker, TargetableInstance* a_victim, int32_t a_gunIndex);
  void OnActivate();
  void OnDeath(TargetableInstance* a_target);
  void OnEnterScoutingMode();
  void TowerDestroyed(TargetableInstance* a_tower);
  // The gun fires again in its next tick.
  void ResetAttackCooldown(int32_t a_gunIndex);
  bool InterruptAttackEffects(int32_t a_gunIndex);  // whether a shot was taken back
  void TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& a_effects, TargetableInstance* a_target);

  // --- Targets ---
  TargetableInstance* GetTarget(int32_t a_gunIndex) const;
  int32_t GetIndexOfTarget(const TargetableInstance* a_target) const;  // -1 when no gun has it
  void InvalidateTarget(const TargetableInstance* a_target);
  void ResetTargets();
  // By another gun; with -1 by any.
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

  // --- Turning; each gives the ticks that it takes ---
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
  FixedVector3 OffsetTo(const TargetableInstance& a_target) const;  // with the aiming height
  int32_t CinematicTurn(FixedVector3 a_offset);
  int32_t StepOfTurn() const;

  Ref<BuildingDataDefenseTower> m_towerData;
  InterfaceRef<TowerView> m_towerClientData;
  BuildingInstance& m_buildingInstance;
  int32_t m_currYaw = 0;
  int32_t m_currPitch = 0;
  bool m_rangeIsMinTargetingConstraint = false;
  bool m_aimsAtItself = false;  // a tower without targets, before its first battle
  bool m_paused = false;
  bool m_operating = false;
  std::vector<std::unique_ptr<TowerGun>> m_towerStates;         // made at the first combat start
  std::vector<Ref<TargetableInstance>> m_targets;               // by gun
  std::vector<std::vector<Ref<CombatEffect>>> m_attackEffects;  // of each gun's last shot
};

}  // namespace qorv
