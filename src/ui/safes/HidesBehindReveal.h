// On a screen from which a safe is opened: nothing of it stands between the gains while they are shown. It fades the
// group beside it.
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
