// Part of QorvUICentralizer: the buttons for powers in a fight, the selected one, and the use of a power. Access it
// with Screens::Powers().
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
  static Event<int32_t> OnPowerActivated;  // receives the template id of the power
  Event<int32_t> del_powerSelected;        // receives the template id of the power

  CombatHUDAbilityButton* SelectedPowerElement() const;
  void AddPowerUI(Ref<CombatHUDAbilityButton> a_button);
  void RemovePowerUI(CombatHUDAbilityButton* a_button);
  void DeselectPower();
  void DeactivatePowerButtons();
  void OnSelectedPower(Ref<CombatHUDAbilityButton> a_button);
  // Does nothing unless a fight is under way. Returns true if the power was used and now has to recharge.
  bool OnActivatedPower(CombatPower& a_power, const FixedVector3& a_position, bool a_wasSelected);

 private:
  std::vector<Ref<CombatHUDAbilityButton>> m_activePowerElements;
  Ref<CombatHUDAbilityButton> m_selectedPowerElement;
};

}  // namespace qorv
