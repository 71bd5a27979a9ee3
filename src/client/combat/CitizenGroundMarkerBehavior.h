// The mark below a unit that the player drags over the battlefield: on the tile where it would stand, green where it
// may.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Drawn;

class CitizenGroundMarkerBehavior final : public Component {
  QORV_TYPE(CitizenGroundMarkerBehavior, Component)
 public:
  CitizenGroundMarkerBehavior();
  ~CitizenGroundMarkerBehavior() override;

  bool m_validPosition = false;  // whoever drags the unit says so

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Ref<SceneObject> m_groundMarker;
  Ref<Drawn> m_groundMarkerRenderer;
};

}  // namespace qorv
