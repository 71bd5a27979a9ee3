// Steps that wait for events in a fight: deployed units, selected, dragged or activated powers, and the end of the
// fight.
#pragma once

#include <vector>

#include "tutorial/waiting/ListenerAction.h"

namespace qorv {

class CombatManager;
class CombatSummaryUI;
class DraggableBattleSquadEntry;
class UnitInstance;
struct CombatCompletionState;

class UnitDeployedAction : public ListenerAction {
  QORV_TYPE(UnitDeployedAction, ListenerAction)
 public:
  UnitDeployedAction();
  ~UnitDeployedAction() override;

  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void UnitDeployed(UnitInstance* /*a_unit*/) { Happen(); }

  Ref<CombatManager> m_combat;
};

class UnitDraggedAndDroppedAction : public ListenerAction {
  QORV_TYPE(UnitDraggedAndDroppedAction, ListenerAction)
 public:
  UnitDraggedAndDroppedAction();
  ~UnitDraggedAndDroppedAction() override;

  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void UnitDropped() { Happen(); }

  int32_t m_unitID = -1;  // below 1: any

  std::vector<Ref<DraggableBattleSquadEntry>> m_units;
};

// Base class of steps that wait for the power of a unit. Succeeds immediately if the unit has no power.
class PowerListenerAction : public ListenerAction {
  QORV_TYPE(PowerListenerAction, ListenerAction)
 protected:
  void Listen() final;
  virtual void ListenToPowers() = 0;
  void OnPower(int32_t a_powerID);

 private:
  int32_t m_unitID = 0;

  int32_t m_powerID = -1;
};
class PowerSelectedAction : public PowerListenerAction {
  QORV_TYPE(PowerSelectedAction, PowerListenerAction)
 protected:
  void ListenToPowers() override;
  void StopListening() override;

 private:
  void PowerSelected(int32_t a_powerID) { OnPower(a_powerID); }
};
class PowerIconDraggedAction : public PowerListenerAction {
  QORV_TYPE(PowerIconDraggedAction, PowerListenerAction)
 protected:
  void ListenToPowers() override;
  void StopListening() override;

 private:
  void PowerDragged(int32_t a_powerID) { OnPower(a_powerID); }
};
class WaitForPowerActivatedAction : public PowerListenerAction {
  QORV_TYPE(WaitForPowerActivatedAction, PowerListenerAction)
 protected:
  void ListenToPowers() override;
  void StopListening() override;

 private:
  void PowerActivated(int32_t a_powerID) { OnPower(a_powerID); }
};

// Waits for the end of the fight. Fails if the player has lost.
class CombatResultListenAction : public ListenerAction {
  QORV_TYPE(CombatResultListenAction, ListenerAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void OnCombatComplete(const CombatCompletionState& a_state);

  bool m_victory = false;
};

// Waits until the combat summary has tinted the exhausted units, or is closed.
class WaitForCombatSummaryGooAction : public ListenerAction {
  QORV_TYPE(WaitForCombatSummaryGooAction, ListenerAction)
 public:
  WaitForCombatSummaryGooAction();
  ~WaitForCombatSummaryGooAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void GooApplied() { Happen(); }

  Ref<CombatSummaryUI> m_summary;
};

}  // namespace qorv
