// The push notifications in the content: their types, the hours of the day in which they are sent, and the categories
// that the player can disable.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "analytics/notices/PNMessageTemplate.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class PushNotificationSettingsTemplate final : public Object {
  QORV_TYPE(PushNotificationSettingsTemplate, Object)
 public:
  int32_t m_secondsBeforeFirstDelivery = 0;
  int32_t m_secondsBetweenDelivery = 0;
  int32_t m_deliveryWindowStartTime = 0;  // hours in the device's time zone, 0 to 23
  int32_t m_deliveryWindowEndTime = 0;
  int32_t m_hoursBeforeSnoozePNs = 0;     // no notifications are sent after this time
  int32_t m_hoursBetweenServerPNs = 0;    // only used by the server
  std::vector<std::string> m_adjectives;  // the categories that the player can disable
};

// The asset that contains the notifications and their settings.
class QorvPushNotificationsDataContainer final : public TemplateObject {
  QORV_TYPE(QorvPushNotificationsDataContainer, TemplateObject)
 public:
  std::vector<Ref<PNMessageTemplate>> LocalNotificationMessageData;
  Ref<PushNotificationSettingsTemplate> SettingsTemplate = New<PushNotificationSettingsTemplate>();
};

class QorvPushNotificationDataManager final : public ManagerOf<QorvPushNotificationDataManager> {
  QORV_TYPE(QorvPushNotificationDataManager, CoreManager)
 public:
  using NotificationType = qorv::NotificationType;
  static constexpr int32_t QORV_PUSH_NOTIF_DATA_MANIFEST_TID = 1378783089;

  class QorvPushNotificationDataManifest final : public CoreManifest {
    QORV_TYPE(QorvPushNotificationDataManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;  // throws if a type is defined twice
    std::vector<Ref<PNMessageTemplate>> LocalNotificationMessageData;
    Ref<PushNotificationSettingsTemplate> SettingsTemplate = New<PushNotificationSettingsTemplate>();
  };

  QorvPushNotificationDataManager();
  void InitializeManager() override;

  PNMessageTemplate* GetNotificationDataTemplate(NotificationType a_type) const;  // may be null
  static const PushNotificationSettingsTemplate* Settings();                      // may be null

  Ref<QorvPushNotificationDataManifest> Manifest;  // null if the asset is missing
};

}  // namespace qorv
