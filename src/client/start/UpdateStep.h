// Steps of the start-up and of loading a town. Used to report the progress to the loading screens.
#pragma once

#include "foundation/Object.h"

namespace qorv {

enum class UpdateStep : int32_t {
  LoginToServer = 0,
  LoadingLocalData = 1,
  ExternalAuthentication = 2,
  LinkAccount = 3,
  LoadingPlayerData = 4,
  DeserializingLocalData = 5,
  DeserializingPlayerData = 6,
  CreatingNewPlayerData = 7,
  StartingLoadLevel = 8,
  LoadingManifests = 9,
  Finishing = 10,
  DespawnTown = 11,
  LoadingNewTown = 12,
  ConstructingNewTown = 13,
  SpawningNewTown = 14,
  LoadingEnvironmentPrep = 15,
  LoadingEnvironment = 16,
};
QORV_ENUM(UpdateStep)

}  // namespace qorv
