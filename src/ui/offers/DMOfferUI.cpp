#include "ui/offers/DMOfferUI.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUI) {}

Event<bool, bool> DMOfferUI::OnOpened;

bool DMOfferUI::InstanceOpen() {
  return false;
}

}  // namespace qorv
