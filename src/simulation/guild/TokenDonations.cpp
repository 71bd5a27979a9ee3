#include "simulation/guild/TokenDonations.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TokenRequestMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_data);
}
QORV_DESCRIBE(TokenDonationRequest) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_requestID, m_amount);
}
QORV_DESCRIBE(BatchTokenDonateMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_donateList);
}
QORV_DESCRIBE(TokenDonationResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_request, m_tokensDonated, m_resetTime);
}
QORV_DESCRIBE(BatchTokenDonateResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_completedDonations, m_donationErrors);
}
QORV_DESCRIBE(PendingTokenDonation) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(TemplateID, Amount, ID);
}
QORV_DESCRIBE(PendingCitizenTokenDonation) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(PendingTowerTokenDonation) {
  type.Namespace("QorvSim.Common");
}

}  // namespace qorv
