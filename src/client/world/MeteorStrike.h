// A meteor that falls onto an island of the world or onto a point of a region's map. When it is down the camera shakes,
// and both maps hear of it and show the new reward.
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

  static Event<MeteorStrike*, int32_t, int32_t> OnImpact;  // which, in which region, for which point

  void Init(int32_t a_regionID, int32_t a_poiID);
  bool HasHit() const { return m_impact; }

  void OnEnabled() override;

 private:
  Routine FallCR();

  // Set in the content.
  Ref<Particles> m_meteor;  // its duration is the time until it is down

  int32_t m_poiID = 0;
  int32_t m_regionID = 0;
  bool m_impact = false;
};

}  // namespace qorv
