// Stands over the selected building: manage it, move it, choose the whole wall.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class BuildingSelectedUI final : public Component {
  QORV_TYPE(BuildingSelectedUI, Component)
};

}  // namespace qorv
