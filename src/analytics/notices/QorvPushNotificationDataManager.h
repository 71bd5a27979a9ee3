// What the notices say that bring the player back.
#pragma once

#include "simulation/game/CoreManager.h"

namespace qorv {

class QorvPushNotificationDataManager final : public CoreManager {
  QORV_TYPE(QorvPushNotificationDataManager, CoreManager)
 public:
  QorvPushNotificationDataManager();
  static QorvPushNotificationDataManager* Instance();
  void InitializeManager() override {}
};

}  // namespace qorv
