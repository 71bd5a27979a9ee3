// Popups at parts of screens that cannot be found by name, such as units in the army bar, crystals and arsenal cards.
// They are placed like any PopupAction when the step starts.
#pragma once

#include "foundation/types/Enums.h"
#include "tutorial/blocking/LockUnitViewsAction.h"
#include "tutorial/popups/MovingPopupAction.h"

namespace qorv {

class AttachPopupToArmyUnitAction : public PopupAction {
  QORV_TYPE(AttachPopupToArmyUnitAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_citizenID = 0;
};

// Moves from the unit's entry in the army bar to a place on the battlefield, which it follows when the camera moves.
class AttachMovingPopupToArmyUnitAction : public MovingPopupAction {
  QORV_TYPE(AttachMovingPopupToArmyUnitAction, MovingPopupAction)
 public:
  bool CanStart() override;

 protected:
  Vector2 End() const override;

 private:
  int32_t m_citizenID = 0;
  Vector2 m_worldPos;  // x and z in the world
  bool m_endOnDeploymentZone = false;
};

// Placed at the first matching crystal in the inventory of the arsenal.
class AttachPopupToCrystalAction : public PopupAction {
  QORV_TYPE(AttachPopupToCrystalAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_slotNum = 0;                            // below 1: any
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // NONE: any
  Enums::CrystalModifierCategory m_modCat = {};
  Enums::CrystalModifierType m_modType = {};
};
class AttachPopupToUnitCrystalSlotAction : public PopupAction {
  QORV_TYPE(AttachPopupToUnitCrystalSlotAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_unitID = 0;
  int32_t m_slotID = 0;
};

// Placed at the safe in the locksmith's slots or, if it is not there, at the first locked safe.
class AttachPopupToSafeAction : public PopupAction {
  QORV_TYPE(AttachPopupToSafeAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_safeID = 0;
};

// Placed at the unit's slot in the arsenal or, if it has none, at its card in the library.
class AttachPopupToUnitViewAction : public PopupAction {
  QORV_TYPE(AttachPopupToUnitViewAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_unitID = 0;
  LockUnitViewsAction::UnitType m_unitType = LockUnitViewsAction::UnitType::Citizen;
};

}  // namespace qorv
