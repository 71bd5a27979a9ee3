/*
 * Registers the names of the start-up and town loading steps for the type description; a step
 * added to the enum has to be added here as well.
 */
#include "client/start/UpdateStep.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(UpdateStep) {
  QORV_MEMBERS(UpdateStep, LoginToServer, LoadingLocalData, ExternalAuthentication, LinkAccount, LoadingPlayerData,
               DeserializingLocalData, DeserializingPlayerData, CreatingNewPlayerData, StartingLoadLevel,
               LoadingManifests, Finishing, DespawnTown, LoadingNewTown, ConstructingNewTown, SpawningNewTown,
               LoadingEnvironmentPrep, LoadingEnvironment);
}

}  // namespace qorv
