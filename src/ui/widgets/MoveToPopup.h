// Temporarily moves a group of controls, such as a resource bar, above a popup, and restores its place and state
// afterwards.
#pragma once

#include <functional>

#include "foundation/Ref.h"

namespace qorv {

class FadeGroup;
class SceneObject;

class MoveToPopup {
 public:
  static constexpr float c_untilRemoved = -1;

  // Without a_overridePlaceholder, the group becomes a child of the object with the tag "SpeechBubbleAnchor". After
  // a_secsToShow, the group returns to its place, and a_callback is called. If the group is already shown, only its
  // remaining time and callback are replaced.
  static void Popup(FadeGroup* a_cg, float a_secsToShow, bool a_fade, bool a_allowInteraction,
                    std::function<void()> a_callback = nullptr, SceneObject* a_overridePlaceholder = nullptr);
  // Does nothing, and does not call a_callback, if the group is not shown above a popup.
  static void Remove(FadeGroup* a_cg, bool a_fade, std::function<void()> a_callback = nullptr);
};

}  // namespace qorv
