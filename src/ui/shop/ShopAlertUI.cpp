#include "ui/shop/ShopAlertUI.h"

#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/world/PvPData.h"
#include "store/offers/DMOfferManager.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(ShopAlertUI) {}

void ShopAlertUI::OnEnabled() {
  CheckAlertStatus();
  Start(UpdateCR());
}
// Updates the badge every second, because the daily reset or the end of an offer raises no event.
Routine ShopAlertUI::UpdateCR() {
  while (true) {
    co_await RealSeconds(1);
    CheckAlertStatus();
  }
}
void ShopAlertUI::OnStarted() {
  QorvShopUI::OnStoreClose.Add(this, &ShopAlertUI::CheckAlertStatus);
  DMOfferManager::OnOffersAdded.Add(this, &ShopAlertUI::CheckAlertStatus);
}

void ShopAlertUI::CheckAlertStatus() {
  const bool hasOffers = DMOfferManager::HasInstance() && DMOfferManager::Instance()->HasOffers();
  const PvPData* standing = PvPData::Current();
  const bool isNewDay = !standing || !standing->ViewedStoreSinceReset ||
                        (standing->DailyRecordResetTime && standing->DailyRecordResetTime->IsExpired());
  EnableAlert(!hasOffers && isNewDay);
}

}  // namespace qorv
