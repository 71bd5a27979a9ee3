// What the client's own platform and those that it wraps have in common. Achievements and boards have services of their
// own in this game.
#pragma once

#include "services/login/LoginInterfaces.h"

namespace qorv {

class SocialPlatform : public Object, public virtual IPlatformSocial {
  QORV_TYPE(SocialPlatform, Object)
 public:
  virtual void OnApplicationPause(bool a_paused) = 0;
  virtual void Logoff() = 0;

  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;
};

}  // namespace qorv
