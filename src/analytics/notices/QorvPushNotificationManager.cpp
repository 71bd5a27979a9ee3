#include "analytics/notices/QorvPushNotificationManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvPushNotificationManager) {}

void QorvPushNotificationManager::Register(bool /*a_showMessageBox*/) {}

void QorvPushNotificationManager::Unregister() {}

}  // namespace qorv
