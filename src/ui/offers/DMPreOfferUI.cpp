#include "ui/offers/DMPreOfferUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMPreOfferUI) {}

Event<> DMPreOfferUI::OnClosed;

void DMPreOfferUI::Init(DMBoosterTemplate& /*a_booster*/, std::function<void()> /*a_onClosed*/) {
  NotBuilt("DMPreOfferUI::Init");
}

}  // namespace qorv
