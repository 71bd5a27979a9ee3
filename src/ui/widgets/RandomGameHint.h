// Shows a random loading screen tip each time it is activated.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;

class RandomGameHint final : public Component {
  QORV_TYPE(RandomGameHint, Component)
 public:
  RandomGameHint();
  ~RandomGameHint() override;

  void SetRandomTip();
  void OnEnabled() override { SetRandomTip(); }

 private:
  Ref<Animator> m_animator;
  Ref<Label> m_loadingText;
};

}  // namespace qorv
