#include "ui/flow/PowerButtons.h"

#include <algorithm>
#include <utility>

#include "client/input/InputManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/game/Current.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

Event<int32_t> PowerButtons::OnPowerActivated;

CombatHUDAbilityButton* PowerButtons::SelectedPowerElement() const {
  return m_selectedPowerElement.Get();
}

static void ShowPrompt(bool a_show) {
  if (CombatHUDUI* hud = Screens::Fight()->CombatHUD()) hud->ShowUsePowerPrompt(a_show);
}

void PowerButtons::AddPowerUI(Ref<CombatHUDAbilityButton> a_button) {
  m_activePowerElements.push_back(std::move(a_button));
}

void PowerButtons::RemovePowerUI(CombatHUDAbilityButton* a_button) {
  const auto found = std::ranges::find(m_activePowerElements, a_button);
  if (a_button && found != m_activePowerElements.end()) m_activePowerElements.erase(found);
}

void PowerButtons::DeselectPower() {
  ShowPrompt(false);
  const std::vector<Ref<CombatHUDAbilityButton>> buttons = m_activePowerElements;
  for (const Ref<CombatHUDAbilityButton>& button : buttons) {
    if (button) button->AbilityDeselected();
  }
}

// Destroy returns each button to its pool, which also removes it from m_activePowerElements.
void PowerButtons::DeactivatePowerButtons() {
  DeselectPower();
  m_selectedPowerElement = nullptr;
  const std::vector<Ref<CombatHUDAbilityButton>> buttons = m_activePowerElements;
  for (const Ref<CombatHUDAbilityButton>& button : buttons) {
    if (button) button->Destroy();
  }
}

void PowerButtons::OnSelectedPower(Ref<CombatHUDAbilityButton> a_button) {
  if (!a_button || !a_button->ActivePower()) return;
  InputManager* input = InputManager::Instance();
  if (input) input->DeselectPower();
  m_selectedPowerElement = a_button;
  if (input) input->OnPowerSelected(a_button->ActivePower().Get());
  if (a_button->BattleSquadEntry()) a_button->BattleSquadEntry()->SetRaised(true);
  ShowPrompt(true);
  del_powerSelected.Raise(a_button->ActivePower()->Template->TemplateID());
}

bool PowerButtons::OnActivatedPower(CombatPower& a_power, const FixedVector3& a_position, bool a_wasSelected) {
  CombatManager* combat = Current::Combat();
  if (!combat || !combat->InCombat() || !a_power.IsReady() || !a_power.HasSources()) return false;
  const Ref<CombatPower> power = &a_power;
  const int32_t tid = power->Template->TemplateID();
  combat->Powers().ActivatePower(tid, a_position);
  const bool isUsedUp = !power->IsReady();
  if (a_wasSelected && m_selectedPowerElement) {
    m_selectedPowerElement->AbilityActivated();
    if (isUsedUp) m_selectedPowerElement = nullptr;
  }
  OnPowerActivated.Raise(tid);
  return isUsedUp;
}

}  // namespace qorv
