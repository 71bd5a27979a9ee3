// On the backdrop of a screen: keeps fingers off the world behind it, and closes the screen when the player taps beside
// it, which HUDClickBarrier notices.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

// As long as one is shown, the input manager leaves the world alone.
class BaseBlockWorldInteractionBehavior : public Component {
  QORV_TYPE(BaseBlockWorldInteractionBehavior, Component)
};

class BlockWorldInteractionBehavior final : public BaseBlockWorldInteractionBehavior {
  QORV_TYPE(BlockWorldInteractionBehavior, BaseBlockWorldInteractionBehavior)
 public:
  std::function<void()> OnHideCallback;  // in place of hiding its own object

  void Hide();
  void OnEnabled() override;
  void OnDisabled() override;

  // Set in the tree.
  bool useInvisibleBarrier = false;  // when it is the first that wants the barrier
  bool m_gameObjectStateOnHide = false;
};

}  // namespace qorv
