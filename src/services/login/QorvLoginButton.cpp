#include "services/login/QorvLoginButton.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvLoginButton) {
  QORV_FIELDS(m_providerID);
}

void QorvLoginButton::HandleFacebookAchievement() {
  NotBuilt("QorvLoginButton::HandleFacebookAchievement");
}

}  // namespace qorv
