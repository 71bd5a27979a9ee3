/*
 * Wraps a provider's user object and forwards profile queries to it. Picture calls go through
 * Pictures(), which finds out whether the wrapped object can also load pictures; if it can't, each
 * call has its own fallback. The constructor rejects a null user, so the other methods use it
 * unchecked.
 */
#include "services/login/UserAccount.h"

#include "engine/view/Texture.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"

namespace qorv {

QORV_DESCRIBE(UserAccount) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IPlatformUserProfile, IUserProfileExt>();
}

UserAccount::UserAccount(AuthenProvider a_providerID, InterfaceRef<IPlatformUserProfile> a_user)
    : m_providerID(a_providerID), m_internalUser(std::move(a_user)) {
  if (a_providerID == AuthenProvider::AP_UNSUPPORTED) {
    throw std::invalid_argument(Fill("a_providerID cannot be {0}", Enum_Extension::GetDescription(a_providerID)));
  }
  if (!m_internalUser) throw std::invalid_argument("a_user cannot be null");
}

IUserProfileExt* UserAccount::Pictures() const {
  return As<IUserProfileExt>(m_internalUser.Holder());
}

Ref<Texture> UserAccount::image() const {
  return m_internalUser->image();
}
void UserAccount::ClearImage() {
  if (Pictures()) Pictures()->ClearImage();
}
void UserAccount::LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) {
  if (Pictures()) {
    Pictures()->LoadImage(std::move(a_params), std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded(false);
  }
}
bool UserAccount::IsImageLoaded(const SocialImageLoadParams* a_params) const {
  // Without picture support, the image counts as loaded as soon as the wrapped user returns one,
  // whatever a_params asks for.
  return Pictures() ? Pictures()->IsImageLoaded(a_params) : static_cast<bool>(image());
}

}  // namespace qorv
