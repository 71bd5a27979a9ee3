// The caption of a button that goes on without signing in: who has an account of another service reads another one.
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
