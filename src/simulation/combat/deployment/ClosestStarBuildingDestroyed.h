// Zones in a ring around a town. When a star building falls, the nearest of them open, so that each star building opens
// its share. All zones of this kind in a battle form one group.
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
  FixedValue GetDistanceFromPoint(FixedVector2 a_point) const;  // to its centre, in tiles
  void ActivateZone(TownInstance& a_town);
  // Round the ring; none for a zone that is not in the group.
  ClosestStarBuildingDestroyed* GetNextZoneWithOffset(int32_t a_offset) const;
  // None also when only the zone itself is left.
  ClosestStarBuildingDestroyed* GetNextNonActiveZoneWithOffset(int32_t a_offset) const;

  int32_t m_linkedIndex = 0;  // its place in the ring

 private:
  static void OpenZonesFor(const BuildingInstance& a_building);
  static bool IsRing();

  CombatManager* m_combat = nullptr;
  bool m_isActive = false;
};

}  // namespace qorv
