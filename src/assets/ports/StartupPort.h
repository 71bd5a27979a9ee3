// The functions of other layers that the start of the game needs: the privacy policy, the login and the console. These
// layers install an implementation. The default one requires neither consent nor a login.
#pragma once

#include <functional>
#include <string>

#include "foundation/Object.h"
#include "foundation/Port.h"

namespace qorv {

class StartupPort : public PortOf<StartupPort> {
 public:
  enum class Loading { Going, Done, Failed };

  virtual ~StartupPort() = default;

  // The state of the settings for the privacy policy. The first call starts loading them.
  virtual Loading PrivacyPolicySettings() { return Loading::Done; }
  // True if the player has to accept a new version of the policy.
  virtual bool IsConsentRequired() { return false; }

  // Starts the login, or repeats it after a failure. Throws if that is not possible.
  virtual void BeginLogin() {}
  virtual bool HasLoggedIn() { return true; }

  // True if a file on this device enables the customer service console.
  virtual bool IsConsoleEnabled() { return false; }
};

// A view that shows the progress while the game starts.
class ILoadingProgress {
  QORV_INTERFACE(ILoadingProgress)
  virtual ~ILoadingProgress() = default;
  virtual void AnimateIntro() = 0;
  virtual void SetSoundBannerActive(bool a_active) = 0;
  virtual void SetBarFill(float a_fill) = 0;  // 0 to 1
  virtual void SetBarFillActive(bool a_active) = 0;
  virtual void SetHintText(const std::string& a_text) = 0;
  virtual void SetLoadingText(const std::string& a_text) = 0;
  virtual void SetVersionText(const std::string& a_text) = 0;
};

// A view that shows the privacy policy and stores the player's answer.
class IPrivacyPolicyView {
  QORV_INTERFACE(IPrivacyPolicyView)
  virtual ~IPrivacyPolicyView() = default;
  virtual void SetOnClose(std::function<void()> a_onClose) = 0;
};

}  // namespace qorv
