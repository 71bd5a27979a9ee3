// Links the player's account with one of another service.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class QorvLoginButton final : public Component {
  QORV_TYPE(QorvLoginButton, Component)
 public:
  AuthenProvider ProviderID() const { return m_providerID; }
  Event<AuthenProvider> m_OnLoginSuccessEvent;
  // Told to the server and to the missions.
  static void HandleFacebookAchievement();

 private:
  AuthenProvider m_providerID = AuthenProvider::AP_FACEBOOK;
};

}  // namespace qorv
