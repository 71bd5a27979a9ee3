// The player's friends, and the way to their towns.
#pragma once

#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class IAuthUser;

class QorvFriendManager final : public MonoSingleton<QorvFriendManager>, public IFriendManager {
  QORV_TYPE(QorvFriendManager, MonoSingleton<QorvFriendManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }

  // Shows the town; a_isGuildMate only changes how the player is led home.
  void GetFriendTown(IAuthUser* a_user, bool a_isGuildMate);
};

}  // namespace qorv
