// Hides a screen while SafeOpenUI reveals rewards on top of it. Needs a FadeGroup on the same object.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class HidesBehindReveal final : public Component {
  QORV_TYPE(HidesBehindReveal, Component)
 public:
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnRevealShown(bool a_isShown);

  bool m_isHidden = false;
};

}  // namespace qorv
