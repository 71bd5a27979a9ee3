// A control that raises an event when it is tapped.
#pragma once

#include <cstdint>

#include "engine/content/BoundEvent.h"
#include "engine/screen/Control.h"

namespace qorv {

class Button : public Control, public PointerClickHandler {
  QORV_TYPE(Button, Control)
 public:
  Button() = default;

  BoundEvent<> onClick;
  // Raised when the button is tapped while it is not interactive, for example to explain why.
  BoundEvent<> onRefused;

  // For buttons that spend or start something. If such a button appears where the player is tapping, it ignores taps
  // until the player has paused for half a second, or for 3 seconds if the tapping continues.
  bool needsRest = false;
  // For tabs that are hidden while their page is shown. If the player taps such a button, then another tab, and then
  // the first one again, it accepts the tap although it has just reappeared. The same applies if each page is a screen
  // with tabs of its own, at the same places.
  bool isTab = false;
  // For buttons that spend, delete or end something without another question. If such a button appears where the player
  // has just tapped, it ignores taps for 1.5 seconds, because players repeat a tap after about a second if the device
  // is slow. With needsRest, the pause must last 1.5 seconds, too.
  bool isFinal = false;
  // For buttons on which a second tap repeats or undoes the first one. Ignores the second tap of a double tap.
  bool ignoresDoubleTaps = false;

  // Raises onClick if the button is usable.
  void Press();
  // True if a tap raises onClick, or if it raises onRefused and that has listeners.
  bool RespondsToTaps() const { return GroupsAllow() && (Interactive() || onRefused.Has()); }

  void OnPointerClick(PointerData& a_data) override;
  void OnDestroyed() override;

 private:
  bool IsSecondTap();

  // Of the last tap that was not ignored: Clock::Game() and Clock::Frame().
  double m_tappedAt = 0;
  uint64_t m_tappedInFrame = 0;  // 0: never
};

}  // namespace qorv
