// One unit of the army bar stays usable while units are sent.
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
  bool m_disallowDeployment = false;  // what is being dragged is let go of

  int32_t m_selectedUnitHolder = -1;  // its place in the bar, to be selected again
  LockedControls m_buttons;
};

}  // namespace qorv
