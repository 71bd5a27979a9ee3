#include "ui/login/SkipAuthenticationButton.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "services/login/QorvLoginManager.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(SkipAuthenticationButton) {
  QORV_FIELDS(m_label, m_authenticatedLabelText, m_anonymousLabelText);
}

SkipAuthenticationButton::SkipAuthenticationButton() = default;
SkipAuthenticationButton::~SkipAuthenticationButton() = default;

void SkipAuthenticationButton::OnStarted() {
  UIUtils::SetText(m_label, QorvLoginManager::IsAuthenticated() ? m_authenticatedLabelText : m_anonymousLabelText);
}

}  // namespace qorv
