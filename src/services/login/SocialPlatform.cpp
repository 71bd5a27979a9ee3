/*
 * Registers the base type of the social platforms and passes a request for friends on to the user
 * object itself.
 */
#include "services/login/SocialPlatform.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SocialPlatform) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IPlatformSocial>();
}

void SocialPlatform::LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) {
  a_user.LoadFriends(std::move(a_onLoaded));
}

}  // namespace qorv
