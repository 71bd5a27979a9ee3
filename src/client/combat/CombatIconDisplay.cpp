#include "client/combat/CombatIconDisplay.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatIconDisplay) {}

CombatIconDisplay::CombatIconDisplay() = default;
CombatIconDisplay::~CombatIconDisplay() = default;

void CombatIconDisplay::CreateIconContainer(SceneObject* /*a_attachToNode*/, Vector3 /*a_position*/) {
  NotBuilt("CombatIconDisplay::CreateIconContainer");
}
void CombatIconDisplay::CreateIconContainer(Vector3 /*a_worldPosition*/) {
  NotBuilt("CombatIconDisplay::CreateIconContainer");
}
void CombatIconDisplay::ShowCombatIcon(int32_t /*a_iconTID*/, bool /*a_animate*/) {
  NotBuilt("CombatIconDisplay::ShowCombatIcon");
}
void CombatIconDisplay::ReleaseObjectsToPool() {
  NotBuilt("CombatIconDisplay::ReleaseObjectsToPool");
}

}  // namespace qorv
