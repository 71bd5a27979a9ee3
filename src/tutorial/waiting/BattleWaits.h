// Steps that wait for something in a fight: a building falls, a unit has arrived, a power is ready. None of them fails;
// what is missing keeps the step from starting.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class CombatEffectParticipant;
class CombatHUDAbilityButton;
class CombatManager;
class CombatPower;
class UnitInstance;
enum class CinematicResponse : int32_t;

// The first star building, from the start of the step on.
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

// However it ended.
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

// These two follow the first attacker of that template, or the first defender when no attacker has it.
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
// What it does at the start of the step.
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
  float m_startTime = 0;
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

  Ref<CombatPower> m_power;  // none: the unit has none in this fight
};

// The player puts the unit's power down again, or its button is gone.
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
  bool m_bPowerSelected = false;  // and let go of
};

// The summary of the fight is closed, and the player is where it has led him.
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
