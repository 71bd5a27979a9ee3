// Popups on what a screen shows without a name of its own: a unit of the army bar, a crystal, a card of the arsenal.
// They lie there as PopupAction has it, from the start of the step on.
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

// From there to a place of the battlefield.
class AttachMovingPopupToArmyUnitAction : public MovingPopupAction {
  QORV_TYPE(AttachMovingPopupToArmyUnitAction, MovingPopupAction)
 public:
  bool CanStart() override;

 protected:
  Routine MovePopup() override;

 private:
  int32_t m_citizenID = 0;
  Vector2 m_worldPos;  // along x and z
  bool m_endOnDeploymentZone = false;
};

// In the inventory of the arsenal: the first that matches.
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

// At the locksmith, wherever it lies; without such a safe on the first that is locked.
class AttachPopupToSafeAction : public PopupAction {
  QORV_TYPE(AttachPopupToSafeAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_safeID = 0;
};

// Its seat in the arsenal, or else its card in the library.
class AttachPopupToUnitViewAction : public PopupAction {
  QORV_TYPE(AttachPopupToUnitViewAction, PopupAction)
 public:
  bool CanStart() override;

 private:
  int32_t m_unitID = 0;
  LockUnitViewsAction::UnitType m_unitType = LockUnitViewsAction::UnitType::Citizen;
};

}  // namespace qorv
