// Disables all units in the army bar except one. Starts when units can be deployed.
#pragma once

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class LockArmyElementsAction : public StatefulAction {
  QORV_TYPE(LockArmyElementsAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  bool IsHeldBack() const { return m_keepSelectedUnit && m_disallowDeployment; }

  int32_t m_citizenID = 0;
  bool m_keepSelectedUnit = false;
  bool m_disallowDeployment = false;  // with m_keepSelectedUnit: cancels the drag that is in progress

  int32_t m_selectedUnitHolder = -1;  // index in the army bar of the unit that CleanUp selects again; -1: none
  LockedControls m_buttons;
};

}  // namespace qorv
