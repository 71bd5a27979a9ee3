// Fighters who meet may stand closer in the simulation than they are wide. Each view asks here, once a frame, how far
// it steps aside so that all are seen. The fight knows nothing of it.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class UnitRenderBehavior;

class ElbowRoom {
 public:
  // From the unit's place to where it is shown.
  Vector3 Aside() const { return m_aside; }
  void Step(const UnitRenderBehavior& a_view);
  void Reset() { m_aside = {}; }

 private:
  Vector3 m_aside;
};

}  // namespace qorv
