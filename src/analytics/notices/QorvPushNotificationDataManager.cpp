#include "analytics/notices/QorvPushNotificationDataManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvPushNotificationDataManager) {}

static Ref<QorvPushNotificationDataManager> s_instance;

QorvPushNotificationDataManager::QorvPushNotificationDataManager() {
  s_instance = this;
  InitializeManager();
}

QorvPushNotificationDataManager* QorvPushNotificationDataManager::Instance() {
  return s_instance.Get();
}

}  // namespace qorv
