// A player's account at a provider. Wraps the user object of the provider's platform.
#pragma once

#include "services/login/LoginInterfaces.h"

namespace qorv {

class UserAccount : public Object, public virtual IPlatformUserProfile, public IUserProfileExt {
  QORV_TYPE(UserAccount, Object)
 public:
  UserAccount(AuthenProvider a_providerID, InterfaceRef<IPlatformUserProfile> a_user);

  AuthenProvider ProviderID() const { return m_providerID; }
  IPlatformUserProfile& Internal() const { return *m_internalUser; }
  const Object* InternalObject() const { return m_internalUser.Holder().Get(); }

  std::string userName() const override { return m_internalUser->userName(); }
  std::string id() const override { return m_internalUser->id(); }
  bool isFriend() const override { return m_internalUser->isFriend(); }
  PlatformUserState state() const override { return m_internalUser->state(); }
  Ref<Texture> image() const override;

  // If the provider has no pictures, nothing is loaded and the callback gets false.
  void ClearImage() override;
  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;

 private:
  IUserProfileExt* Pictures() const;  // may be null

  const AuthenProvider m_providerID;
  const InterfaceRef<IPlatformUserProfile> m_internalUser;
};

}  // namespace qorv
