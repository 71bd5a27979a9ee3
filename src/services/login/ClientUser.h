// A player as the client knows him: his handle, and his accounts at the providers that are linked here. There is one
// user for a player, however often services name him.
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

  // The user who has this id. What the handle tells goes into the one that he has.
  static Ref<ClientUser> Of(const Ref<PlayerHandle>& a_handle);

  // Without a handle he is nobody, and away.
  std::string id() const override;
  std::string userName() const override;
  bool isFriend() const override;
  PlatformUserState state() const override;
  Ref<Texture> image() const override;
  void ClearImage() override;  // and those of his accounts
  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;

  // Throws for the player's own handle, as that of another, and the other way round.
  PlayerHandle* playerHandle() const override;
  void UpdatePlayerHandle(Ref<PlayerHandle> a_handle) override;  // into the present one, which screens may hold
  void ReplacePlayerHandle(Ref<PlayerHandle> a_handle);

  // Each may give none.
  UserAccount* GetAccount(AuthenProvider a_providerID) const;
  void SetAccount(AuthenProvider a_providerID, Ref<UserAccount> a_account);
  void ForEachAccount(const std::function<void(UserAccount&)>& a_call) const;

  // Without an account there: "0", none, and false at once.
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
  Ref<PlayerHandle> m_playerHandle;  // may be none
  std::array<Ref<UserAccount>, NUM_AUTHENTICATORS> m_accounts;
};

}  // namespace qorv
