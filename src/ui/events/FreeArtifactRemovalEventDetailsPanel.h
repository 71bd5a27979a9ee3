// The details of an event in which crystals are taken out of units for nothing: the way to the arsenal, where that is
// done.
#pragma once

#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class FreeArtifactRemovalEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(FreeArtifactRemovalEventDetailsPanel, ActiveEventEntry)
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<SceneObject> m_arsenalButtonGO;  // set in the tree
};

}  // namespace qorv
