// Deployment zones in a ring around a town. When a star building is destroyed, the closest zones open. Each star
// building opens an equal share. All zones of this type in a battle form one group.
#pragma once

#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/combat/deployment/DeploymentZone.h"

namespace qorv {

class ClosestStarBuildingDestroyed : public ActivatableDeploymentZone {
  QORV_TYPE(ClosestStarBuildingDestroyed, ActivatableDeploymentZone)
 public:
  using ActivatableDeploymentZone::ActivatableDeploymentZone;

  void Register(CombatManager& a_combat) override;
  void Clear() override;
  void OnBuildingDestroyed(CombatEffectParticipant& a_participant);
  FixedValue GetDistanceFromPoint(FixedVector2 a_point) const;  // distance from the zone's centre, in tiles
  void ActivateZone(TownInstance& a_town);
  // Returns the zone at that offset in the ring, or null if this zone is not in the group.
  ClosestStarBuildingDestroyed* GetNextZoneWithOffset(int32_t a_offset) const;
  // Returns the next closed zone, searching in steps of a_offset, or null if no other zone is closed.
  ClosestStarBuildingDestroyed* GetNextNonActiveZoneWithOffset(int32_t a_offset) const;

  int32_t m_linkedIndex = 0;  // position in the ring

 private:
  static void OpenZonesFor(const BuildingInstance& a_building);
  static bool IsRing();

  CombatManager* m_combat = nullptr;
  bool m_isActive = false;
};

}  // namespace qorv
