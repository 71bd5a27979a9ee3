// Event data for the decision whether a player may perform a guild action.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "simulation/economy/rules/EventData.h"

namespace qorv {

class GuildError;

class GuildActionData : public ServerShared::EventData {
  QORV_TYPE(GuildActionData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<GuildActionData>(*this); }
};

enum class GuildTransactionFailureReason : int32_t { Unknown, InvalidData, InsufficentFunds, FailedRequirementsCheck };
QORV_ENUM(GuildTransactionFailureReason)

// Requirements that fail add the expected values here.
class GuildTransactionFailureData : public ServerShared::EventData {
  QORV_TYPE(GuildTransactionFailureData, ServerShared::EventData)
 public:
  // Has no effect if the parameter is already set.
  void AddParam(const std::string& a_key, const std::string& a_value) { m_params.emplace(a_key, a_value); }
  Ref<GuildError> ConstructError() const;

  GuildTransactionFailureReason Reason = GuildTransactionFailureReason::Unknown;
  std::map<std::string, std::string> m_params;
};

}  // namespace qorv
