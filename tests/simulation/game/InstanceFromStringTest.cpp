/*
 * Creates objects by class name; the name must match exactly, including case, and belong to a
 * class derived from the requested one.
 */
#include "simulation/game/InstanceFromString.h"

#include <gtest/gtest.h>

#include "simulation/combat/deployment/DeploymentZone.h"

namespace qorv {
namespace {

TEST(InstanceFromString, CreatesOnlyDerivedClasses) {
  EXPECT_TRUE(As<BuildingIDDeploymentZone>(
      InstanceFromString::CreateInstance<ActivatableDeploymentZone>("BuildingIDDeploymentZone").Get()));
  // The requested class itself is refused as well.
  for (const char* name : {"ActivatableDeploymentZone", "DeploymentZone", "TownData", "buildingIDDeploymentZone", ""}) {
    EXPECT_THROW(InstanceFromString::CreateInstance<ActivatableDeploymentZone>(name), std::invalid_argument) << name;
  }
}

}  // namespace
}  // namespace qorv
