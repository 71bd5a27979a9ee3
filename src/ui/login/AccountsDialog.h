// Lists the login providers that are available on this device.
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

  std::function<void()> OnClose;  // called when the dialog is destroyed
  bool HasValidAccountList() const;
  // Closes the dialog when the player has logged in with one of the providers.
  void EnableCloseOnLogin();
  void CloseOnLogin(AuthenProvider a_providerID);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::vector<Ref<LoginDialog>> m_accounts;  // set by the .tree file
};

}  // namespace qorv
