#include "simulation/economy/rules/GuildActionData.h"

#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildTransactionFailureReason) {
  QORV_MEMBERS(GuildTransactionFailureReason, Unknown, InvalidData, InsufficentFunds, FailedRequirementsCheck);
}
QORV_DESCRIBE(GuildActionData) {}
QORV_DESCRIBE(GuildTransactionFailureData) {
  QORV_FIELDS(Reason, m_params);
}

Ref<GuildError> GuildTransactionFailureData::ConstructError() const {
  const auto error = New<GuildError>(GuildErrorCode::TransactionFail);
  error->AddParam("reason", EnumTable::Describe(TypeOf<GuildTransactionFailureReason>(), int64_t(Reason)));
  error->AppendParams(m_params);
  return error;
}

}  // namespace qorv
