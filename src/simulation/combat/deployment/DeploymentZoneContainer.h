// The deployment zones of a town or layout: the initial zones, those that open during a battle, and those that replace
// the default zones of certain buildings.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/combat/deployment/DeploymentZone.h"

namespace qorv {

class DeploymentZoneContainer : public Object {
  QORV_TYPE(DeploymentZoneContainer, Object)
 public:
  const std::vector<Ref<ActivatableDeploymentZone>>& ActivatableZones() const { return m_activatableZones; }
  bool IsEmpty() const { return m_initialZones.empty() && m_serializedActivatableZones.empty(); }
  void RegisterActivatableZones(CombatManager& a_combat) const;
  void ClearActivatableZones() const;
  void ClearZoneById(int32_t a_id) const;
  Ref<BuildingAliveDeploymentZone> FindZoneOf(int32_t a_buildingId) const;  // null: the default zone is used
  int32_t AllocID() const;  // returns the lowest unused id, starting with 1
  // Battles use m_serializedActivatableZones. Deserialization fills m_activatableZones and then calls this function.
  void ConvertToSerializedDeploymentZones() { m_serializedActivatableZones = m_activatableZones; }

  std::vector<Ref<DeploymentZone>> m_initialZones;
  std::vector<Ref<ActivatableDeploymentZone>> m_activatableZones;
  std::vector<Ref<BuildingAliveDeploymentZone>> m_buildingAliveZones;
  std::vector<Ref<ActivatableDeploymentZone>> m_serializedActivatableZones;
};

// The default zones for players' towns.
class PlayerDeploymentZoneTemplate : public Object {
  QORV_TYPE(PlayerDeploymentZoneTemplate, Object)
 public:
  PlayerDeploymentZoneTemplate() : m_zoneContainer(New<DeploymentZoneContainer>()) {}
  Ref<DeploymentZoneContainer> m_zoneContainer;
};

}  // namespace qorv
