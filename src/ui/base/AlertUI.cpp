#include "ui/base/AlertUI.h"

#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(AlertUI) {
  type.Add("m_alertAnchor", &Self::m_alertAnchor);
}

void AlertUI::EnableAlert(bool a_enabled) {
  UIUtils::SetActive(m_alertAnchor, a_enabled);
}

}  // namespace qorv
