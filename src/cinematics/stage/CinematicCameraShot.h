// The root component of a camera shot: a small scene with a camera and optionally a light and units that only pose.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class UnitOffsetSettings;
class UnitRenderBehavior;

class CinematicCameraShot final : public Component {
  QORV_TYPE(CinematicCameraShot, Component)
 public:
  struct ActorEntry {
    QORV_STRUCT(ActorEntry)
    Ref<UnitRenderBehavior> m_renderBehavior;
    Ref<UnitOffsetSettings> m_offsetSettings;  // of the unit's model
    bool operator==(const ActorEntry&) const = default;
  };

  void OnCreated() override;

 private:
  std::vector<ActorEntry> m_actors;  // set by the content
};

}  // namespace qorv
