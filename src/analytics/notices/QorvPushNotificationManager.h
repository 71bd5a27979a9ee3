// Tells the player of what happens in his town while he is away.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class QorvPushNotificationManager final : public MonoSingleton<QorvPushNotificationManager> {
  QORV_TYPE(QorvPushNotificationManager, MonoSingleton<QorvPushNotificationManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  void Register(bool a_showMessageBox);
  void Unregister();
  void SetCanRequestFlag();  // from now on the player may be asked whether he wants to be told
  bool ClientPNStarted() const { return false; }
};

}  // namespace qorv
