#include "simulation/guild/TokenRequest.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TokenDonation) {
  type.Add("m_playerID", &Self::m_playerID);
  type.Add("m_requestID", &Self::m_requestID);
  type.Add("m_amount", &Self::m_amount);
  type.Add("m_donationTime", &Self::m_donationTime);
}

QORV_DESCRIBE(TokenRequestData) {}

QORV_DESCRIBE(CitizenTokenRequestData) {}

QORV_DESCRIBE(TowerTokenRequestData) {}

QORV_DESCRIBE(TokenRequest) {
  type.Add("m_data", &Self::m_data);
  type.Add("m_expireTime", &Self::m_expireTime);
  type.Add("m_id", &Self::m_id);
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
