/*
 * Holds a town's zone lists and passes the start and end of a battle on to the activatable zones.
 * Those calls work on m_serializedActivatableZones, which is a copy of the list that is read from
 * JSON.
 */
#include "simulation/combat/deployment/DeploymentZoneContainer.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DeploymentZoneContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_initialZones, m_activatableZones, m_buildingAliveZones);
  // m_serializedActivatableZones is not among the fields above. Without this call it would not
  // receive the zones that were read, and none of them would be registered for battle.
  type.Method("OnAfterDeserialize", &Self::ConvertToSerializedDeploymentZones).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(PlayerDeploymentZoneTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_zoneContainer);
}

// The loops use copies of the list, because the functions of a zone may change it.
void DeploymentZoneContainer::RegisterActivatableZones(CombatManager& a_combat) const {
  for (const auto& zone : std::vector(m_serializedActivatableZones)) {
    if (zone) zone->Register(a_combat);
  }
}

void DeploymentZoneContainer::ClearActivatableZones() const {
  for (const auto& zone : std::vector(m_serializedActivatableZones)) {
    if (zone) zone->Clear();
  }
}

void DeploymentZoneContainer::ClearZoneById(int32_t a_id) const {
  for (const auto& zone : std::vector(m_serializedActivatableZones)) {
    if (zone && zone->ID == a_id) zone->Clear();
  }
}

Ref<BuildingAliveDeploymentZone> DeploymentZoneContainer::FindZoneOf(int32_t a_buildingId) const {
  for (const auto& zone : m_buildingAliveZones) {
    // If several zones name the same building, the first one counts.
    if (zone && zone->m_buildinInstanceID == a_buildingId) return zone;
  }
  return nullptr;
}

// With 1, 2 and 4 in use, this returns 3. The id is not reserved: until a zone with it is in one
// of the two lists, the next call returns it again.
int32_t DeploymentZoneContainer::AllocID() const {
  const auto isUsed = [&](int32_t a_id) {
    const auto has = [&](const auto& a_zone) { return a_zone && a_zone->ID == a_id; };
    return std::ranges::any_of(m_initialZones, has) || std::ranges::any_of(m_serializedActivatableZones, has);
  };
  int32_t id = 1;
  while (isUsed(id)) ++id;
  return id;
}

}  // namespace qorv
