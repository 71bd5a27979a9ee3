// Suppresses the message that the client is outdated while its screen is open.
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
