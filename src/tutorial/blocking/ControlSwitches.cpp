#include "tutorial/blocking/ControlSwitches.h"

#include <algorithm>

#include "engine/screen/Button.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE(ControlSwitchAction) {}
QORV_DESCRIBE(DeactivateButtonAction) {
  QORV_FIELDS(m_buttonNames);
}
QORV_DESCRIBE(ButtonInteractableAction) {
  QORV_FIELDS(m_buttonNames, m_errorMsgBoxBtnNames);
}
QORV_DESCRIBE(ToggleInteractableAction) {
  QORV_FIELDS(m_toggleNames);
}

// Returns all visible controls of this type below TutorialManager::TutorialTransform.
template <class T>
static std::vector<T*> OnScreens() {
  const TutorialManager* tutorials = TutorialManager::Instance();
  const SceneObject* screens = tutorials ? tutorials->TutorialTransform() : nullptr;
  return screens ? screens->GetAllInChildren<T>() : std::vector<T*>();
}

bool DeactivateButtonAction::CanStart() {
  const std::vector<Button*> named = FindAllNamed<Button>(m_buttonNames);
  return AreAllThere<Button>(m_buttonNames) &&
         std::ranges::all_of(named, [](const Button* a_button) { return a_button->Interactive(); });
}
void DeactivateButtonAction::Start() {
  const std::vector<Button*> named = FindAllNamed<Button>(m_buttonNames);
  for (Button* button : OnScreens<Button>()) {
    if (std::ranges::count(named, button) > 0) m_controls.SwitchOff(button);
  }
}

bool ButtonInteractableAction::CanStart() {
  return AreAllThere<Button>(m_buttonNames);
}
void ButtonInteractableAction::Start() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return;
  std::vector<const Button*> usable;
  for (const Button* named : FindAllNamed<Button>(m_buttonNames)) usable.push_back(named);
  if (const TutorialManager* tutorials = TutorialManager::Instance()) {
    for (const Ref<Button>& button : tutorials->AlwaysOnButtons()) usable.push_back(button.Get());
  }
  for (Button* button : canvas->Owner().GetAllInChildren<Button>()) {
    const bool isOfMessageBox = std::ranges::count(m_errorMsgBoxBtnNames, button->Name()) > 0;
    if (!isOfMessageBox && std::ranges::count(usable, button) == 0) m_controls.SwitchOff(button);
  }
}

bool ToggleInteractableAction::CanStart() {
  return AreAllThere<Toggle>(m_toggleNames);
}
void ToggleInteractableAction::Start() {
  const std::vector<Toggle*> named = FindAllNamed<Toggle>(m_toggleNames);
  for (Toggle* toggle : OnScreens<Toggle>()) {
    if (std::ranges::count(named, toggle) == 0) m_controls.SwitchOff(toggle);
  }
}

}  // namespace qorv
