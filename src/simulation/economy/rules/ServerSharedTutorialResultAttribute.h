// Marks the effects that the game server applies, too, when a tutorial has them:
//
//   QORV_DESCRIBE(RewardPlayerWithSafeResult) { type.With(New<ServerSharedTutorialResultAttribute>()); ... }
//
// The steps of tutorials tell the server of these, and of no others.
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class ServerSharedTutorialResultAttribute final : public Mark {
  QORV_TYPE(ServerSharedTutorialResultAttribute, Mark)
};

}  // namespace qorv
