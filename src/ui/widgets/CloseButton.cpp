/*
 * Closes the screen around a tapped button. A parent with IQorvUIFocus closes itself through its
 * own CloseUI; otherwise UIManager closes the nearest UIPrefab, and without either nothing
 * happens.
 */
#include "ui/widgets/CloseButton.h"

#include "client/input/IQorvUIFocus.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(CloseButton) {
  QORV_METHODS(Close);
}

Event<> CloseButton::OnHidden;

void CloseButton::OnCreated() {
  Button* button = Get<Button>();
  if (button && button->onClick.calls.empty()) button->onClick.Add(this, &CloseButton::Close);
}

void CloseButton::Close() {
  if (IQorvUIFocus* screen = Owner().GetInParents<IQorvUIFocus>()) {
    screen->CloseUI(false);
  } else if (UIPrefab* plain = Owner().GetInParents<UIPrefab>()) {
    UIManager::Get().CloseUI(plain);
  }
}

}  // namespace qorv
