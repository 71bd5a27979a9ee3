#include "analytics/notices/QorvPushNotificationDataManager.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"

namespace qorv {

QORV_DESCRIBE(PushNotificationSettingsTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_secondsBeforeFirstDelivery, m_secondsBetweenDelivery, m_deliveryWindowStartTime,
              m_deliveryWindowEndTime, m_hoursBeforeSnoozePNs, m_hoursBetweenServerPNs, m_adjectives);
}
QORV_DESCRIBE(QorvPushNotificationsDataContainer) {
  type.Namespace("QorvSim.Common");
  type.With(New<CreateETLObjectTypeAttribute>("QorvPushNotificationsDataContainer"));
  QORV_FIELDS(LocalNotificationMessageData, SettingsTemplate);
}
QORV_DESCRIBE(QorvPushNotificationDataManager::QorvPushNotificationDataManifest) {
  type.In<QorvPushNotificationDataManager>();
  QORV_FIELDS(LocalNotificationMessageData, SettingsTemplate);
}
QORV_DESCRIBE(QorvPushNotificationDataManager) {
  type.Namespace("QorvSim.Common");
}

bool QorvPushNotificationDataManager::QorvPushNotificationDataManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<QorvPushNotificationsDataContainer>(a_asset);
  if (!container) return false;
  std::set<NotificationType> kinds;
  for (const Ref<PNMessageTemplate>& message : container->LocalNotificationMessageData) {
    if (!kinds.insert(message->m_notifType).second) {
      throw std::invalid_argument("Duplicate notification type " + Value(message->m_notifType).ToText());
    }
  }
  LocalNotificationMessageData = container->LocalNotificationMessageData;
  SettingsTemplate = container->SettingsTemplate;
  return true;
}

QorvPushNotificationDataManager::QorvPushNotificationDataManager() {
  InitializeManager();
}
void QorvPushNotificationDataManager::InitializeManager() {
  Manifest = LoadManifestJSON<QorvPushNotificationDataManifest>(QORV_PUSH_NOTIF_DATA_MANIFEST_TID);
}

PNMessageTemplate* QorvPushNotificationDataManager::GetNotificationDataTemplate(NotificationType a_type) const {
  if (!Manifest) return nullptr;
  const auto& all = Manifest->LocalNotificationMessageData;
  const auto found = std::ranges::find(all, a_type, [](const auto& a_message) { return a_message->m_notifType; });
  return found == all.end() ? nullptr : found->Get();
}

const PushNotificationSettingsTemplate* QorvPushNotificationDataManager::Settings() {
  return Get().Manifest ? Get().Manifest->SettingsTemplate.Get() : nullptr;
}

}  // namespace qorv
