#include "services/login/LoginInterfaces.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IPlatformUserProfile) {}

QORV_DESCRIBE(SocialImageLoadParams) {}

QORV_DESCRIBE_INTERFACE(IUserProfileExt) {}

QORV_DESCRIBE_INTERFACE(IPlatformLocalUser) {}

QORV_DESCRIBE_INTERFACE(IPlatformSocial) {}

QORV_DESCRIBE_INTERFACE(ILoginClient) {}

QORV_DESCRIBE_INTERFACE(IAuthUser) {}

QORV_DESCRIBE_INTERFACE(IAuthLocalUser) {}

QORV_DESCRIBE_INTERFACE(ILocalUserExt) {}

QORV_DESCRIBE_INTERFACE(ILocalUserMore) {}

QORV_DESCRIBE_INTERFACE(IActiveSocial) {}

QORV_DESCRIBE_INTERFACE(ISocialCreator) {}

QORV_DESCRIBE_INTERFACE(ISocialPlatformFeed) {}

QORV_DESCRIBE_INTERFACE(ISocialPlatformInvite) {}

QORV_DESCRIBE_INTERFACE(ISocialPlatformLogoff) {}

QORV_DESCRIBE_INTERFACE(ISocialPlatformManaged) {}

QORV_DESCRIBE_INTERFACE(ISocialPlatformPausable) {}

static InterfaceRef<IPlatformSocial>& Active() {
  static InterfaceRef<IPlatformSocial> active;
  return active;
}

const InterfaceRef<IPlatformSocial>& ActiveSocialPlatform::Get() {
  return Active();
}
void ActiveSocialPlatform::Set(InterfaceRef<IPlatformSocial> a_platform) {
  Active() = std::move(a_platform);
}

}  // namespace qorv
