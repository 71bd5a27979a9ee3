#include "ui/safes/SafeOpenDMBadge.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenDMBadge) {
  QORV_FIELDS(m_badgeText);
}

SafeOpenDMBadge::SafeOpenDMBadge() = default;
SafeOpenDMBadge::~SafeOpenDMBadge() = default;

void SafeOpenDMBadge::SetBadgeText(LocalizationText* a_text) {
  UIUtils::SetText(m_badgeText, a_text);
}

}  // namespace qorv
