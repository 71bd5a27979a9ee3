// Stands over a building that is moved: keep it here, turn it, put it back.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class BuildingMoveUI final : public Component {
  QORV_TYPE(BuildingMoveUI, Component)
 public:
  void SetAcceptButtonEnabled(bool a_enabled);
  void CancelBtnClicked();  // a moved building goes back, a new one is removed
};

}  // namespace qorv
