#include "ui/widgets/ToggleItem.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ToggleItem) {
  type.Add("index", &Self::index);
  type.Add("OnSelected", &Self::OnSelected);
}

void ToggleItem::OnStarted() {
  NotBuilt("ToggleItem::OnStarted");
}

}  // namespace qorv
