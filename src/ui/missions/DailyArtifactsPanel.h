// The kinds of artifacts that safes hold today.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class DailyArtifactsPanel final : public Component {
  QORV_TYPE(DailyArtifactsPanel, Component)
 public:
  void Init();
};

}  // namespace qorv
