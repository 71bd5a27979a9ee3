// As long as its screen is open, nobody is told that the client is out of date.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class VersionCriticalSectionBehaviour final : public Component {
  QORV_TYPE(VersionCriticalSectionBehaviour, Component)
 public:
  VersionCriticalSectionBehaviour() = default;
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace qorv
