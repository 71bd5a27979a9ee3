// The player who is signed in on this device.
#pragma once

#include "foundation/Ref.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class LocalPlayerHandle;

class LocalClientUser final : public Object {
  QORV_TYPE(LocalClientUser, Object)
 public:
  LocalClientUser();
  ~LocalClientUser() override;

  LocalPlayerHandle* playerHandle() const;  // none before the first sign-in
  void SetPlayerHandle(Ref<LocalPlayerHandle> a_handle);
  void UpdatePlayerHandle(Ref<LocalPlayerHandle> a_handle);  // into the present one
  void ClearImage();

  LoginResult Status = LoginResult::LR_CONNECTING;
  bool FirstLogin = false;  // the account is new

 private:
  Ref<LocalPlayerHandle> m_playerHandle;
};

}  // namespace qorv
