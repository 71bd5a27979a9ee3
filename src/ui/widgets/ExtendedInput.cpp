#include "ui/widgets/ExtendedInput.h"

#include "engine/animation/Animator.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(ExtendedInput) {
  type.Add("onShortClick", &Self::onShortClick);
  type.Add("onDoubleClick", &Self::onDoubleClick);
  type.Add("onLongPress", &Self::onLongPress);
  type.Add("onLongPressUp", &Self::onLongPressUp);
  type.Add("shortClickTrigger", &Self::shortClickTrigger);
  type.Add("doubleClickTrigger", &Self::doubleClickTrigger);
  type.Add("longPressTrigger", &Self::longPressTrigger);
  type.Add("checkDoubleClick", &Self::checkDoubleClick);
  type.Add("doubleClickTime", &Self::doubleClickTime);
  type.Add("checkLongPress", &Self::checkLongPress);
  type.Add("pressTime", &Self::pressTime);
}

ExtendedInput::ExtendedInput() = default;
ExtendedInput::~ExtendedInput() = default;

void ExtendedInput::OnStarted() {
  animator = Get<Animator>();
}

void ExtendedInput::OnPointerDown(PointerData& /*a_data*/) {
  startTime = Clock::Game();
  isPointerDown = true;
  longPressStarted = false;
  if (!checkDoubleClick) return;
  if (startTime - lastClickStartTime < doubleClickTime) {
    lastClickStartTime = 0;  // a third press begins anew
    onDoubleClick.Raise();
    UIUtils::SetTrigger(animator, doubleClickTrigger);
  } else {
    lastClickStartTime = startTime;
  }
}

void ExtendedInput::OnFrame() {
  if (!checkLongPress || !isPointerDown || longPressStarted || Clock::Game() - startTime <= pressTime) return;
  longPressStarted = true;
  onLongPress.Raise();
  UIUtils::SetTrigger(animator, longPressTrigger);
}

void ExtendedInput::OnPointerUp(PointerData& /*a_data*/) {
  const bool wasDown = std::exchange(isPointerDown, false);
  const bool wasLong = std::exchange(longPressStarted, false);
  if (!wasDown) return;
  UIUtils::ResetTrigger(animator, longPressTrigger);
  if (wasLong) {
    onLongPressUp.Raise();
  } else {
    UIUtils::SetTrigger(animator, shortClickTrigger);
    onShortClick.Raise();
  }
}

void ExtendedInput::OnPointerExit(PointerData& /*a_data*/) {
  isPointerDown = false;
  UIUtils::ResetTrigger(animator, longPressTrigger);
}

}  // namespace qorv
