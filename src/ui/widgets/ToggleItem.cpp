/*
 * Connects the toggle of the same object to ParentToggleValueChanged at the start; without a
 * toggle, nothing is subscribed.
 */
#include "ui/widgets/ToggleItem.h"

#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ToggleItem) {
  QORV_FIELDS(index, OnSelected);
}

void ToggleItem::OnStarted() {
  if (Toggle* toggle = Get<Toggle>()) toggle->onChanged.Add(this, &ToggleItem::ParentToggleValueChanged);
}

}  // namespace qorv
