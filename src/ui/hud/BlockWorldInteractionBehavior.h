// A component of a screen. While the screen is shown, touches do not reach the world, and a tap outside of the screen
// closes it (see HUDClickBarrier).
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

// While an instance is active, InputManager ignores touches on the world.
class BaseBlockWorldInteractionBehavior : public Component {
  QORV_TYPE(BaseBlockWorldInteractionBehavior, Component)
};

class BlockWorldInteractionBehavior final : public BaseBlockWorldInteractionBehavior {
  QORV_TYPE(BlockWorldInteractionBehavior, BaseBlockWorldInteractionBehavior)
 public:
  std::function<void()> OnHideCallback;  // if set, called instead of deactivating the object

  void Hide();
  void OnEnabled() override;
  void OnDisabled() override;

  // Set by the .tree file.
  bool useInvisibleBarrier = false;  // applies if no other screen is using the barrier yet
  bool m_gameObjectStateOnHide = false;
};

}  // namespace qorv
