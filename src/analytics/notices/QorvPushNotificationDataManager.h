// What there is of reminders in the content: their kinds, the hours in which they go out, and the categories that the
// player can switch off.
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
  int32_t m_deliveryWindowStartTime = 0;  // hours of the device's day, 0 to 23
  int32_t m_deliveryWindowEndTime = 0;
  int32_t m_hoursBeforeSnoozePNs = 0;     // who stays away longer is left alone
  int32_t m_hoursBetweenServerPNs = 0;    // the server's
  std::vector<std::string> m_adjectives;  // the categories, as the player sees them
};

// The authored asset.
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
    bool InitFromAsset(TemplateObject* a_asset) override;  // throws when a kind is there twice
    std::vector<Ref<PNMessageTemplate>> LocalNotificationMessageData;
    Ref<PushNotificationSettingsTemplate> SettingsTemplate = New<PushNotificationSettingsTemplate>();
  };

  QorvPushNotificationDataManager();
  void InitializeManager() override;

  PNMessageTemplate* GetNotificationDataTemplate(NotificationType a_type) const;  // may be none
  static const PushNotificationSettingsTemplate* Settings();                      // may be none

  Ref<QorvPushNotificationDataManifest> Manifest;  // none without the asset
};

}  // namespace qorv
