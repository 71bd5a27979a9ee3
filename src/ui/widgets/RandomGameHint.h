// Shows another one of the tips of the loading screens each time that it is shown.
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
