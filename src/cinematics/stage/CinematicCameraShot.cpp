#include "cinematics/stage/CinematicCameraShot.h"

#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(CinematicCameraShot::ActorEntry) {
  QORV_FIELDS(m_renderBehavior, m_offsetSettings);
}
QORV_DESCRIBE(CinematicCameraShot) {
  QORV_FIELDS(m_actors);
}

void CinematicCameraShot::OnCreated() {
  for (const ActorEntry& actor : m_actors) {
    if (actor.m_renderBehavior) actor.m_renderBehavior->SetUnitSettings(actor.m_offsetSettings.Get());
  }
}

}  // namespace qorv
