// Steps that wait for what the player does in a fight: units that are sent, powers that are chosen and used, its end.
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

// Of the power that a unit has in a fight. For one without there is nothing to wait for.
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

// Fails when the fight is lost.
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

// Until the summary of a fight has tinted those who are exhausted, or is gone.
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
