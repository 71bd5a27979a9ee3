#include "ui/login/AccountsDialog.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "services/login/AuthenProviderFactory.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/login/LoginDialog.h"

namespace qorv {

QORV_DESCRIBE(AccountsDialog) {
  QORV_FIELDS(m_accounts);
}

AccountsDialog::AccountsDialog() = default;
AccountsDialog::~AccountsDialog() = default;

void AccountsDialog::OnCreated() {
  for (const Ref<LoginDialog>& account : m_accounts) {
    if (account) UIUtils::SetActive(account, AuthenProviderFactory::Get().IsValid(account->ProviderID()));
  }
}
void AccountsDialog::OnDestroyed() {
  if (OnClose) OnClose();
}

bool AccountsDialog::HasValidAccountList() const {
  return !m_accounts.empty() && std::ranges::all_of(m_accounts, [](const Ref<LoginDialog>& a_account) {
    return a_account && a_account->ProviderID() != AuthenProvider::AP_UNSUPPORTED;
  });
}

void AccountsDialog::EnableCloseOnLogin() {
  for (const Ref<LoginDialog>& account : m_accounts) {
    if (!account) continue;
    account->RegisterLoginSuccessEvent(this, &AccountsDialog::CloseOnLogin);
    account->EnableCloseOnLogin();
  }
}
void AccountsDialog::CloseOnLogin(AuthenProvider a_providerID) {
  for (const Ref<LoginDialog>& account : m_accounts) {
    if (account) account->UnregisterLoginSuccessEvent(this, &AccountsDialog::CloseOnLogin);
  }
  UIPrefab* screen = Get<UIPrefab>();
  if (screen && screen->DestroyOnClose()) {
    screen->CloseSelf();
  } else {
    Destroy(&Owner());
  }
  if (a_providerID == AuthenProvider::AP_FACEBOOK) QorvLoginButton::HandleFacebookAchievement();
}

}  // namespace qorv
