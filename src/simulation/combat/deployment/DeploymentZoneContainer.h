// The deployment zones of one town or layout: those that are there from the start, those that open during a battle, and
// those that stand for certain buildings.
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
  Ref<BuildingAliveDeploymentZone> FindZoneOf(int32_t a_buildingId) const;  // none for most
  int32_t AllocID() const;                                                  // the first from 1 on that is free
  // Battles go by the second list, records of the server fill the first one.
  void ConvertToSerializedDeploymentZones() { m_serializedActivatableZones = m_activatableZones; }

  std::vector<Ref<DeploymentZone>> m_initialZones;
  std::vector<Ref<ActivatableDeploymentZone>> m_activatableZones;
  std::vector<Ref<BuildingAliveDeploymentZone>> m_buildingAliveZones;
  std::vector<Ref<ActivatableDeploymentZone>> m_serializedActivatableZones;
};

// The zones of players' towns that have none of their own.
class PlayerDeploymentZoneTemplate : public Object {
  QORV_TYPE(PlayerDeploymentZoneTemplate, Object)
 public:
  PlayerDeploymentZoneTemplate() : m_zoneContainer(New<DeploymentZoneContainer>()) {}
  Ref<DeploymentZoneContainer> m_zoneContainer;
};

}  // namespace qorv
