#include "simulation/guild/TokenRequest.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TokenDonation) {
  QORV_FIELDS(m_playerID, m_requestID, m_amount, m_donationTime);
}

QORV_DESCRIBE(TokenRequestData) {}

QORV_DESCRIBE(CitizenTokenRequestData) {}

QORV_DESCRIBE(TowerTokenRequestData) {}

QORV_DESCRIBE(TokenRequest) {
  QORV_FIELDS(m_data, m_expireTime, m_id);
}

TokenRequestData::TokenRequestData() = default;
TokenRequestData::~TokenRequestData() = default;

const std::vector<Ref<TokenDonation>>& TokenRequestData::DonationRecord() const {
  return m_donationRecord;
}

void TokenRequestData::ModifyTokenAmount(TownData& /*a_town*/, int32_t /*a_amount*/, PurchaseInfo* /*a_purchaseInfo*/,
                                         bool /*a_updateLedger*/) {}

TokenRequest::TokenRequest() = default;
TokenRequest::~TokenRequest() = default;

}  // namespace qorv
