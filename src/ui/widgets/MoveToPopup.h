// Lifts a group of controls out of its place, a resource bar maybe, over a popup, and puts it back as it was.
#pragma once

#include <functional>

#include "foundation/Ref.h"

namespace qorv {

class FadeGroup;
class SceneObject;

class MoveToPopup {
 public:
  static constexpr float c_untilRemoved = -1;

  // Without a placeholder it goes below the object tagged "SpeechBubbleAnchor". Again while it is up: only its time is
  // another one.
  static void Popup(FadeGroup* a_cg, float a_secsToShow, bool a_fade, bool a_allowInteraction,
                    std::function<void()> a_callback = nullptr, SceneObject* a_overridePlaceholder = nullptr);
  // Nothing happens, and nobody is called, when it is not up.
  static void Remove(FadeGroup* a_cg, bool a_fade, std::function<void()> a_callback = nullptr);
};

}  // namespace qorv
