// Popups that move from one object to another. MovingPopupTargetAction finds them by name; MovingPopupTowerCardAction
// starts at a card of the town editor; MovingPopupUMVAction uses the cards and slots of the arsenal.
#pragma once

#include "tutorial/blocking/LockUnitViewsAction.h"
#include "tutorial/popups/MovingPopupAction.h"

namespace qorv {

class MovingPopupTargetAction : public MovingPopupAction {
  QORV_TYPE(MovingPopupTargetAction, MovingPopupAction)
 public:
  bool CanStart() override;

 private:
  std::string m_endTargetName;
};

// Starts at the card of TutorialTargets::UnbuiltTowerSlot, or at the first card if there is no such slot.
class MovingPopupTowerCardAction : public MovingPopupTargetAction {
  QORV_TYPE(MovingPopupTowerCardAction, MovingPopupTargetAction)
 public:
  bool CanStart() override;
};

class MovingPopupUMVAction : public MovingPopupAction {
  QORV_TYPE(MovingPopupUMVAction, MovingPopupAction)
 public:
  bool CanStart() override;

  // Returns the unit's slot if a_isUnitSlot is true, otherwise its card in the library. May return null.
  SceneObject* GetUnitCard(int32_t a_unitID, LockUnitViewsAction::UnitType a_type, bool a_isUnitSlot);

 private:
  int32_t m_startingUnitID = 0;
  int32_t m_endUnitID = 0;
  bool m_startIsUnitManagementSlot = false;
  bool m_endIsUnitManagementSlot = true;
  LockUnitViewsAction::UnitType m_type = LockUnitViewsAction::UnitType::Citizen;
};

}  // namespace qorv
