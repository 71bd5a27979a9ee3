// The current state of AssetFactoryPatcher and the result of its last step.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

enum class PatcherProcessState : int32_t {
  Uninitialized,
  Dead,           // an unrecoverable error has occurred
  ReturnToReady,  // a step is being performed
  Ready,
  // These steps can be requested with ChangeState.
  Initialize,
  LoadPlayerBundles,
  CheckForPatchOnWeb,
  DownloadPatchedBundles,
  Locked,  // not used
  // The same steps after they have started.
  Initializing,
  LoadingPlayerBundles,
  CheckingForPatchOnWeb,
  DownloadingPatchedBundles,
};
QORV_ENUM(PatcherProcessState)

enum class PatcherEndState : int32_t {
  Unknown,
  BundleManifestNotValid,
  PlayerBundlesIncorrect,  // the bundles that were shipped with the program
  SuccessfulUpdatesButBundlesStillOutOfDate,
  PatchingComplete,
  ClientOutOfDate,
};
QORV_ENUM(PatcherEndState)

}  // namespace qorv
