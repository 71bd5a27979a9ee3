// A player as the client knows him: by his handle, which tells his accounts at other services, too. There is one user
// for a player, however often services name him.
#pragma once

#include "services/login/LoginInterfaces.h"

namespace qorv {

class ClientUser final : public Object, public IAuthUser {
  QORV_TYPE(ClientUser, Object)
 public:
  explicit ClientUser(Ref<PlayerHandle> a_handle);
  ~ClientUser() override;

  // The user who has this id; he takes the handle over when it is newer.
  static Ref<ClientUser> Of(const Ref<PlayerHandle>& a_handle);

  std::string id() const override;
  std::string userName() const override;
  bool isFriend() const override;
  PlatformUserState state() const override;
  Ref<Texture> image() const override;
  void ClearImage() override {}
  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;

  PlayerHandle* playerHandle() const override;
  std::string GetAccountID(AuthenProvider a_providerID) const override;
  Ref<Texture> GetAccountImage(AuthenProvider a_providerID) const override;
  std::string GetAccountUserName(AuthenProvider a_providerID) const override;
  bool IsAccountFriend(AuthenProvider a_providerID) const override;
  void LoadAccountImage(AuthenProvider a_providerID, Ref<SocialImageLoadParams> a_params,
                        std::function<void(bool)> a_onLoaded) override;
  void UpdatePlayerHandle(Ref<PlayerHandle> a_handle) override;

 private:
  Ref<PlayerHandle> m_playerHandle;  // may be none
};

}  // namespace qorv
