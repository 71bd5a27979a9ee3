// The login manager of this game. Also implements LoginPort, through which the simulation accesses the login.
#pragma once

#include "services/login/LoginManagerV2.h"

namespace qorv {

class QorvLoginManager final : public LoginManagerV2 {
  QORV_TYPE(QorvLoginManager, LoginManagerV2)
 public:
  // The first call creates the manager from its .tree file, which starts the first login. May return null.
  static QorvLoginManager* Instance();
  static Component* CreateSingleton();

  bool HasReceievedLoginResponse() const;  // true after the first login has ended, even if it has failed
  bool IsInDisconnectedState() const;
  bool IsFirstLogin() const { return CurrentPID().empty(); }
  bool IsClientLoaded() const override;
  static bool IsValidAuthenticator(AuthenProvider a_providerID);
  static bool IsAuthenticated();  // with an account of another service
  static bool AreExternalAuthenticatorsAvailable();
  void RemoveAllAuthenticators();  // one after another

  // Depends on LastLoggedInProvider.
  const Ref<LocalizationText>& MessageGenericLoginFailure() const;
  AuthenProvider LastLoggedInProvider = AuthenProvider::AP_UNSUPPORTED;

  void OnCreated() override;

 protected:
  bool ResetCIDOnUninstall() const override { return true; }
  void ShowClientOutOfDate() override;
  void ShowDataOutOfDate() override;
  void OnPlayerHandleDownloaded() override;
  void BeforePersistence() override;

 private:
  Routine RemoveAllAuthenticatorsCR();
  static Routine RemoveAuthenticator(AuthenProvider a_providerID);

  Ref<LocalizationText> m_messageFacebookGenericLoginFailure;
  Ref<LocalizationText> m_messageGameCenterGenericLoginFailure;
  Ref<LocalizationText> m_messageGooglePlayGenericLoginFailure;
};

}  // namespace qorv
