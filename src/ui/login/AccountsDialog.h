// Lists the providers with which the player can sign in on this device.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class LoginDialog;

class AccountsDialog final : public Component {
  QORV_TYPE(AccountsDialog, Component)
 public:
  AccountsDialog();
  ~AccountsDialog() override;

  std::function<void()> OnClose;  // it is gone
  bool HasValidAccountList() const;
  // As soon as the player has signed in with one of them.
  void EnableCloseOnLogin();
  void CloseOnLogin(AuthenProvider a_providerID);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::vector<Ref<LoginDialog>> m_accounts;  // set in the tree
};

}  // namespace qorv
