// What the start of the game asks of the layers around it: the privacy policy, the account, the console. They install
// their side. Without it there is nothing to agree to and nobody to wait for.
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

  // The settings of the privacy policy. The first call begins to load them.
  virtual Loading PrivacyPolicySettings() { return Loading::Done; }
  // Whether the player has to agree to a newer policy than the one that he knows.
  virtual bool IsConsentRequired() { return false; }

  // Begins the login to the account, anew after one that failed. Throws when it cannot.
  virtual void BeginLogin() {}
  virtual bool HasLoggedIn() { return true; }

  // Whether this client has the console of the customer service.
  virtual bool IsConsoleEnabled() { return false; }

  static StartupPort& None();
};

// The view that shows the progress of the start.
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

// The view in which the player reads the privacy policy. It keeps his answer itself.
class IPrivacyPolicyView {
  QORV_INTERFACE(IPrivacyPolicyView)
  virtual ~IPrivacyPolicyView() = default;
  virtual void SetOnClose(std::function<void()> a_onClose) = 0;
};

}  // namespace qorv
