/*
 * Shows or hides a badge by activating its anchor object, which IsEnabled then reads back.
 */
#include "ui/base/AlertUI.h"

#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(AlertUI) {
  QORV_FIELDS(m_alertAnchor);
}

void AlertUI::EnableAlert(bool a_enabled) {
  UIUtils::SetActive(m_alertAnchor, a_enabled);
}

}  // namespace qorv
