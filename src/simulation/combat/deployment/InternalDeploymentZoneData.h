// Stores the zone that CombatResultCreateDeploymentArea has opened, so that its next run can close it.
#pragma once

#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

class InternalDeploymentZoneData final : public CombatEffectData {
  QORV_TYPE(InternalDeploymentZoneData, CombatEffectData)
 public:
  explicit InternalDeploymentZoneData(Ref<DeploymentZone> a_zone) : Zone(std::move(a_zone)) {}
  Ref<ServerShared::EventData> Clone() const override { return New<InternalDeploymentZoneData>(Zone); }
  bool ShouldBeForwarded() const override { return false; }

  Ref<DeploymentZone> Zone;
};

}  // namespace qorv
