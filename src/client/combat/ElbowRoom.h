// Fighters who meet may stand closer in the simulation than they are wide, and strike a building from farther off than
// their arms are long. Each view asks here, once a frame, how far it steps aside so that all are seen, and up to the
// wall. The fight knows nothing of it.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class UnitRenderBehavior;

class ElbowRoom {
 public:
  // From the unit's place to where it is shown.
  Vector3 Aside() const { return m_aside + m_closer; }
  void Step(const UnitRenderBehavior& a_view);
  void Reset() { m_aside = m_closer = {}; }

 private:
  Vector3 m_aside;
  Vector3 m_closer;
};

}  // namespace qorv
