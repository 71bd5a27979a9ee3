// The details of an event in which crystals can be removed from units for free. Its button opens the arsenal, where
// this is done.
#pragma once

#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class FreeArtifactRemovalEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(FreeArtifactRemovalEventDetailsPanel, ActiveEventEntry)
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<SceneObject> m_arsenalButtonGO;  // set by the .tree file
};

}  // namespace qorv
