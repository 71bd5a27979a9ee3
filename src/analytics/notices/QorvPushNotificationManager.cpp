#include "analytics/notices/QorvPushNotificationManager.h"

#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

QORV_DESCRIBE(QorvPushNotificationManager) {}

void QorvPushNotificationManager::Register(bool /*a_showMessageBox*/) {}

void QorvPushNotificationManager::Unregister() {}

void QorvPushNotificationManager::SetCanRequestFlag() {
  const QorvSimClient* client = QorvSimClient::Instance();
  PlayerInfoData* info = client && client->PlayerDataContainer ? client->PlayerDataContainer->Info.Get() : nullptr;
  if (!info || info->CanRequestPN) return;
  info->CanRequestPN = true;
  ServerActionManager::SendAction(New<MarkCanRequestPNAction>());
}

}  // namespace qorv
