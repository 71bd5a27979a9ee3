#include "engine/screen/Button.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Button) {
  type.Namespace("Engine");
  QORV_FIELDS(onClick, onRefused, needsRest, isTab, isFinal, ignoresDoubleTaps);
  QORV_METHODS(Press);
}

void Button::Press() {
  if (Usable()) onClick.Raise();
}

// Removes the listeners, since they may hold references to the button.
void Button::OnDestroyed() {
  onClick.Clear();
  onRefused.Clear();
}

// The first tap may cause a long frame. The second one, which happened meanwhile, follows a few frames later.
bool Button::IsSecondTap() {
  constexpr double c_seconds = 0.3;
  constexpr uint64_t c_frames = 4;
  const bool isRecent = Clock::Game() - m_tappedAt < c_seconds || Clock::Frame() - m_tappedInFrame < c_frames;
  if (m_tappedInFrame > 0 && isRecent) return true;
  m_tappedAt = Clock::Game();
  m_tappedInFrame = Clock::Frame();
  return false;
}

void Button::OnPointerClick(PointerData&) {
  if (ignoresDoubleTaps && IsSecondTap()) return;
  if (!Interactive() && GroupsAllow()) {
    onRefused.Raise();
  } else {
    Press();
  }
}

}  // namespace qorv
