// Records of events in which a guild decides whether somebody may do something.
#pragma once

#include <map>
#include <string>

#include "simulation/economy/rules/EventData.h"

namespace qorv {

class GuildActionData : public ServerShared::EventData {
  QORV_TYPE(GuildActionData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<GuildActionData>(*this); }
};

// Conditions that fail tell here what they expected.
class GuildTransactionFailureData : public ServerShared::EventData {
  QORV_TYPE(GuildTransactionFailureData, ServerShared::EventData)
 public:
  std::map<std::string, int32_t> m_values;
};

}  // namespace qorv
