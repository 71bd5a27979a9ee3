// A player as known to the client: his PlayerHandle, and his accounts at the linked providers. ClientSocial stores one
// ClientUser for each player.
#pragma once

#include <array>

#include "services/login/LoginInterfaces.h"

namespace qorv {

class UserAccount;

class ClientUser : public Object, public virtual IAuthUser {
  QORV_TYPE(ClientUser, Object)
 public:
  explicit ClientUser(Ref<PlayerHandle> a_handle);
  ~ClientUser() override;

  // Returns the ClientUser with the id of a_handle, and copies the data of a_handle to it. Creates the user if it is
  // unknown.
  static Ref<ClientUser> Of(const Ref<PlayerHandle>& a_handle);

  // Without a handle, the id is "0", the name is empty and the state is Offline.
  std::string id() const override;
  std::string userName() const override;
  bool isFriend() const override;
  PlatformUserState state() const override;
  Ref<Texture> image() const override;
  void ClearImage() override;  // also clears the pictures of the accounts
  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;

  // Updating or replacing the handle throws if a LocalPlayerHandle is set for another player, or another kind of handle
  // for the local player.
  PlayerHandle* playerHandle() const override;
  void UpdatePlayerHandle(Ref<PlayerHandle> a_handle) override;  // copies to the existing handle, which screens may use
  void ReplacePlayerHandle(Ref<PlayerHandle> a_handle);

  // GetAccount may return null.
  UserAccount* GetAccount(AuthenProvider a_providerID) const;
  void SetAccount(AuthenProvider a_providerID, Ref<UserAccount> a_account);
  void ForEachAccount(const std::function<void(UserAccount&)>& a_call) const;

  // Without an account at the provider, these return "0", null, an empty string or false.
  std::string GetAccountID(AuthenProvider a_providerID) const override;
  Ref<Texture> GetAccountImage(AuthenProvider a_providerID) const override;
  std::string GetAccountUserName(AuthenProvider a_providerID) const override;
  bool IsAccountFriend(AuthenProvider a_providerID) const override;
  bool IsAccountImageLoaded(AuthenProvider a_providerID, const SocialImageLoadParams* a_params) const;
  void LoadAccountImage(AuthenProvider a_providerID, Ref<SocialImageLoadParams> a_params,
                        std::function<void(bool)> a_onLoaded) override;

 protected:
  virtual void VerifyPlayerHandle(const PlayerHandle* a_handle) const;
  virtual void OnPlayerHandleReplaced() {}

 private:
  Ref<PlayerHandle> m_playerHandle;  // may be null
  std::array<Ref<UserAccount>, NUM_AUTHENTICATORS> m_accounts;
};

}  // namespace qorv
