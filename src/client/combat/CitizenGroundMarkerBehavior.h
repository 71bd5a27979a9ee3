// The marker on the ground below a unit that the player drags over the battlefield. It shows the tile, in green if the
// unit can be deployed there.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Drawn;

class CitizenGroundMarkerBehavior final : public Component {
  QORV_TYPE(CitizenGroundMarkerBehavior, Component)
 public:
  CitizenGroundMarkerBehavior();
  ~CitizenGroundMarkerBehavior() override;

  bool m_validPosition = false;  // set by the code that drags the unit

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Ref<SceneObject> m_groundMarker;
  Ref<Drawn> m_groundMarkerRenderer;
};

}  // namespace qorv
