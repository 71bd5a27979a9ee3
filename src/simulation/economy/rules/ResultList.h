// Effects that run one after the other, each if its own conditions are met. All see the same event, with the records
// that the ones before them added.
#pragma once

#include "serialization/formats/SerializedListBridge.h"
#include "simulation/economy/rules/Result.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv::ServerShared {

class ResultList : public RuleChain::Results<Result, EventParticipant, SerializedListBridge> {
  QORV_TYPE(ResultList, Object)
};

}  // namespace qorv::ServerShared
