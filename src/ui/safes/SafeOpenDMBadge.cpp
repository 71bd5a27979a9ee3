#include "ui/safes/SafeOpenDMBadge.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenDMBadge) {
  type.Add("m_badgeText", &Self::m_badgeText);
}

SafeOpenDMBadge::SafeOpenDMBadge() = default;
SafeOpenDMBadge::~SafeOpenDMBadge() = default;

void SafeOpenDMBadge::SetBadgeText(LocalizationText* /*a_text*/) {
  NotBuilt("SafeOpenDMBadge::SetBadgeText");
}

}  // namespace qorv
