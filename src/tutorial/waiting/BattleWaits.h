// Steps that wait for something in a fight, for example until a building is destroyed, a unit has arrived or a power is
// ready. They never fail. Most of them only start when the object that they wait for exists.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class CombatEffectParticipant;
class CombatHUDAbilityButton;
class CombatManager;
class CombatPower;
class UnitInstance;
enum class CinematicResponse : int32_t;

// Waits until any star building is destroyed.
class StarBuildingDestroyedAction : public StatefulAction {
  QORV_TYPE(StarBuildingDestroyedAction, StatefulAction)
 public:
  StarBuildingDestroyedAction();
  ~StarBuildingDestroyedAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_starBuildingDestroyed ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnBuildingDestroyed(CombatEffectParticipant& a_participant);

  bool m_starBuildingDestroyed = false;
  Ref<CombatManager> m_combat;
};

// Waits for the end of a cinematic, also if it is skipped.
class CombatCinematicCompleteAction : public StatefulAction {
  QORV_TYPE(CombatCinematicCompleteAction, StatefulAction)
 public:
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_cinematicComplete ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnCinematicComplete(CinematicResponse a_response);

  bool m_cinematicComplete = false;
};

// This step and WaitForUnitAnimationToCompleteAction use the first attacker with this template id or, if there is none,
// the first defender.
class WaitForUnitSpawnAction : public StatefulAction {
  QORV_TYPE(WaitForUnitSpawnAction, StatefulAction)
 public:
  WaitForUnitSpawnAction();
  ~WaitForUnitSpawnAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_unitID = 0;

  Ref<UnitInstance> m_unitInstance;
};
// Waits for the duration of the animation that plays when the step starts.
class WaitForUnitAnimationToCompleteAction : public StatefulAction {
  QORV_TYPE(WaitForUnitAnimationToCompleteAction, StatefulAction)
 public:
  WaitForUnitAnimationToCompleteAction();
  ~WaitForUnitAnimationToCompleteAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_unitID = 0;

  Ref<UnitInstance> m_unitInstance;
  float m_duration = 0;
  double m_startTime = 0;
};

class WaitForUnitPowerOffCooldownAction : public StatefulAction {
  QORV_TYPE(WaitForUnitPowerOffCooldownAction, StatefulAction)
 public:
  WaitForUnitPowerOffCooldownAction();
  ~WaitForUnitPowerOffCooldownAction() override;

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_unitID = 0;

  Ref<CombatPower> m_power;  // null if the unit has no power in this fight
};

// Waits until the player has let go of the unit's power, or the button of the power is gone.
class AbilityIconStopDragAction : public StatefulAction {
  QORV_TYPE(AbilityIconStopDragAction, StatefulAction)
 public:
  AbilityIconStopDragAction();
  ~AbilityIconStopDragAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  void PowerSelected(bool a_selected, int32_t a_powerID);

  int32_t m_unitID = 0;

  int32_t m_powerID = 0;
  Ref<CombatHUDAbilityButton> m_abilityButton;
  bool m_bPowerSelected = false;  // true once the power has been deselected
};

// Waits until the combat summary is closed and the next screen or town is shown.
class ListenForWonLostDisplaysClosedAction : public StatefulAction {
  QORV_TYPE(ListenForWonLostDisplaysClosedAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_bClosed ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void Closed();

  bool m_bClosed = false;
};

}  // namespace qorv
