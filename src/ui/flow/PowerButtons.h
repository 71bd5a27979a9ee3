// The buttons of the powers in a fight: which are there, which is chosen, and what happens when one is used.
// Screens::Powers() finds it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

class CombatHUDAbilityButton;
class CombatPower;

class PowerButtons {
 public:
  static Event<int32_t> OnPowerActivated;  // the power's template id
  Event<int32_t> del_powerSelected;        // the power's template id

  CombatHUDAbilityButton* SelectedPowerElement() const;
  void AddPowerUI(Ref<CombatHUDAbilityButton> a_button);
  void RemovePowerUI(CombatHUDAbilityButton* a_button);
  void DeselectPower();
  void DeactivatePowerButtons();
  void OnSelectedPower(Ref<CombatHUDAbilityButton> a_button);
  // Whether the power was used and is no longer ready.
  bool OnActivatedPower(CombatPower& a_power, const FixedVector3& a_position, bool a_wasSelected);

 private:
  std::vector<Ref<CombatHUDAbilityButton>> m_activePowerElements;
  Ref<CombatHUDAbilityButton> m_selectedPowerElement;
};

}  // namespace qorv
