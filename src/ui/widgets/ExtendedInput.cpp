/*
 * Turns presses into events and animator triggers. A double click is raised on the press, a long
 * press by OnFrame while the pointer is down, and the release raises either the short click or the
 * end of the long press. Leaving the control cancels the press, so its release raises nothing.
 */
#include "ui/widgets/ExtendedInput.h"

#include "engine/animation/Animator.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(ExtendedInput) {
  QORV_FIELDS(onShortClick, onDoubleClick, onLongPress, onLongPressUp, shortClickTrigger, doubleClickTrigger,
              longPressTrigger, checkDoubleClick, doubleClickTime, checkLongPress, pressTime);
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
  // Presses at 10.0 and 10.2 make a double click; one at 10.4 is then compared with 0 and counts
  // as a first press.
  if (startTime - lastClickStartTime < doubleClickTime) {
    lastClickStartTime = 0;  // a third press starts a new double click
    onDoubleClick.Raise();
    UIUtils::SetTrigger(animator, doubleClickTrigger);
  } else {
    lastClickStartTime = startTime;
  }
}

void ExtendedInput::OnFrame() {
  // longPressStarted limits the event to one per press.
  if (!checkLongPress || !isPointerDown || longPressStarted || Clock::Game() - startTime <= pressTime) return;
  longPressStarted = true;
  onLongPress.Raise();
  UIUtils::SetTrigger(animator, longPressTrigger);
}

void ExtendedInput::OnPointerUp(PointerData& /*a_data*/) {
  // Both flags are cleared before the events, so handlers meet a finished press.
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
  // longPressStarted may stay set; the next release or press clears it.
  isPointerDown = false;
  UIUtils::ResetTrigger(animator, longPressTrigger);
}

}  // namespace qorv
