// Results that run one after the other, each only if its own requirements are met. They share the event, so that later
// results can use data that earlier ones have added.
#pragma once

#include "serialization/formats/SerializedListBridge.h"
#include "simulation/economy/rules/Result.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv::ServerShared {

class ResultList : public RuleChain::Results<Result, EventParticipant, SerializedListBridge> {
  QORV_TYPE(ResultList, Object)
};

}  // namespace qorv::ServerShared
