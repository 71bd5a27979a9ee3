// The game's login manager: what the rest of the client and the model ask about the sign-in.
#pragma once

#include "services/login/LoginManagerV2.h"

namespace qorv {

class QorvLoginManager final : public LoginManagerV2 {
  QORV_TYPE(QorvLoginManager, LoginManagerV2)
 public:
  // Made at first use, from its tree; from then on the program signs in. May be none.
  static QorvLoginManager* Instance();
  static Component* CreateSingleton();

  bool HasReceievedLoginResponse() const;  // whatever it was
  bool IsInDisconnectedState() const;
  bool IsFirstLogin() const { return CurrentPID().empty(); }
  bool IsClientLoaded() const override;
  static bool IsValidAuthenticator(AuthenProvider a_providerID);
  static bool IsAuthenticated();  // with an account of another service
  static bool AreExternalAuthenticatorsAvailable();
  void RemoveAllAuthenticators();  // one after another

  // By the provider with which the player has tried.
  const Ref<LocalizationText>& MessageGenericLoginFailure() const;
  AuthenProvider LastLoggedInProvider = AuthenProvider::AP_UNSUPPORTED;

  void OnCreated() override;

 protected:
  bool ResetCIDOnUninstall() const override { return true; }
  void ShowClientOutOfDate() override;
  void ShowDataOutOfDate() override;
  void BeforePersistence() override;

 private:
  Routine RemoveAllAuthenticatorsCR();
  static Routine RemoveAuthenticator(AuthenProvider a_providerID);

  Ref<LocalizationText> m_messageFacebookGenericLoginFailure;
  Ref<LocalizationText> m_messageGameCenterGenericLoginFailure;
  Ref<LocalizationText> m_messageGooglePlayGenericLoginFailure;
};

}  // namespace qorv
