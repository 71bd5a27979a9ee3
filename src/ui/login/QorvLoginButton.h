// The game's LinkAccountButton. Shows whether the account is linked, and reports new links to the missions and to
// attribution.
#pragma once

#include <vector>

#include "engine/content/BoundEvent.h"
#include "foundation/events/Event.h"
#include "ui/login/LinkAccountButton.h"

namespace qorv {

class Picture;
class Visual;

class QorvLoginButton final : public LinkAccountButton {
  QORV_TYPE(QorvLoginButton, LinkAccountButton)
 public:
  static constexpr float ACTIVE_ALPHA = 1;
  static constexpr float INACTIVE_ALPHA = 0.5f;

  QorvLoginButton();
  ~QorvLoginButton() override;

  Event<AuthenProvider> m_OnLoginSuccessEvent;
  Event<> OnFailed;  // raised after a login or a change of the link has failed
  void SetButtonActive(bool a_active);
  // Reports the link to the server and to the missions.
  static void HandleFacebookAchievement();

  void OnEnabled() override;
  void OnStarted() override;

 protected:
  void AskConfirmStartNewGame() override;
  void StartLogin() override;
  void StartNewGame() override;
  void StartTakeoverAccount() override;
  void OnLoginSuccess(AuthenProvider a_providerID) override;
  void ReportError(AuthenProvider a_providerID, LoginResult a_result) override;

 private:
  void RefreshCheckBox();
  void OnAnyLogin(const LoginDetails& /*a_details*/) { RefreshCheckBox(); }
  void TakeOverAfterFlush() { LinkAccountButton::StartTakeoverAccount(); }
  void ReportNextAccount();
  void OnAccountAttached(AuthenProvider a_providerID);

  static inline bool s_GameCenterAuthenticationFailed = false;  // stays true until the program ends

  // Set by the .tree file.
  Ref<Picture> m_checkBoxImage;
  BoundEvent<> m_OnLogoutEvent;
  std::vector<Ref<Visual>> m_displayComponents;

  bool m_startingNewGame = false;  // also true while taking over another account's town
};

}  // namespace qorv
