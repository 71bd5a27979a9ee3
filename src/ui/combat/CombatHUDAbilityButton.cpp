#include "ui/combat/CombatHUDAbilityButton.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatHUDAbilityButton) {}

CombatHUDAbilityButton::CombatHUDAbilityButton() = default;
CombatHUDAbilityButton::~CombatHUDAbilityButton() = default;

void CombatHUDAbilityButton::AbilityDeselected() {
  NotBuilt("CombatHUDAbilityButton::AbilityDeselected");
}
void CombatHUDAbilityButton::AbilityActivated() {
  NotBuilt("CombatHUDAbilityButton::AbilityActivated");
}
void CombatHUDAbilityButton::Destroy() {
  NotBuilt("CombatHUDAbilityButton::Destroy");
}

}  // namespace qorv
