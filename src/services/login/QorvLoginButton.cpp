#include "services/login/QorvLoginButton.h"

#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/missions/MissionEvents.h"

namespace qorv {

QORV_DESCRIBE(QorvLoginButton) {
  QORV_FIELDS(m_providerID);
}

void QorvLoginButton::HandleFacebookAchievement() {
  ServerActionManager::SendAction(New<ConnectToFacebookAction>());
  if (QorvSimClient* client = QorvSimClient::Instance()) {
    client->HandleMissionEvent(New<MissionConnectToFacebookData>(), false, true);
  }
}

}  // namespace qorv
