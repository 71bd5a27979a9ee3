// A meteor that falls on an island of the world map or on a point of a region's map. On impact, it shakes the camera
// and raises OnImpact, so that the maps show the new reward.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Particles;

class MeteorStrike final : public Component {
  QORV_TYPE(MeteorStrike, Component)
 public:
  MeteorStrike();
  ~MeteorStrike() override;

  // Arguments: this object, region id, template id of the point.
  static Event<MeteorStrike*, int32_t, int32_t> OnImpact;

  void Init(int32_t a_regionID, int32_t a_poiID);
  bool HasHit() const { return m_impact; }

  void OnEnabled() override;

 private:
  Routine FallCR();

  // Set by the .tree file.
  Ref<Particles> m_meteor;  // its duration is the time until the impact

  int32_t m_poiID = 0;
  int32_t m_regionID = 0;
  bool m_impact = false;
};

}  // namespace qorv
