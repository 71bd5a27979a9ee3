// Where the patcher stands, and how its last step ended.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

enum class PatcherProcessState : int32_t {
  Uninitialized,
  Dead,           // failed for good
  ReturnToReady,  // a step is at work
  Ready,
  // What can be asked for.
  Initialize,
  LoadPlayerBundles,
  CheckForPatchOnWeb,
  DownloadPatchedBundles,
  Locked,
  // The same, begun.
  Initializing,
  LoadingPlayerBundles,
  CheckingForPatchOnWeb,
  DownloadingPatchedBundles,
};
QORV_ENUM(PatcherProcessState)

enum class PatcherEndState : int32_t {
  Unknown,
  BundleManifestNotValid,
  PlayerBundlesIncorrect,  // those that ship with the program
  SuccessfulUpdatesButBundlesStillOutOfDate,
  PatchingComplete,
  ClientOutOfDate,
};
QORV_ENUM(PatcherEndState)

}  // namespace qorv
