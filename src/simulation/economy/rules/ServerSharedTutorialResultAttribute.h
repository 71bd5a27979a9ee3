// Marks results that the game server also applies when they are part of a tutorial:
//
//   QORV_DESCRIBE(RewardPlayerWithSafeResult) { type.With(New<ServerSharedTutorialResultAttribute>()); ... }
//
// The steps of tutorials report only these results to the server.
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class ServerSharedTutorialResultAttribute final : public Mark {
  QORV_TYPE(ServerSharedTutorialResultAttribute, Mark)
};

}  // namespace qorv
