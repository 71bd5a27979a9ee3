// Sets the caption of a button that continues without logging in. The caption depends on whether the player has an
// account with a provider.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class LocalizedText;

class SkipAuthenticationButton final : public Component {
  QORV_TYPE(SkipAuthenticationButton, Component)
 public:
  SkipAuthenticationButton();
  ~SkipAuthenticationButton() override;
  void OnStarted() override;

 private:
  Ref<LocalizedText> m_label;
  Ref<LocalizationText> m_authenticatedLabelText;
  Ref<LocalizationText> m_anonymousLabelText;
};

}  // namespace qorv
