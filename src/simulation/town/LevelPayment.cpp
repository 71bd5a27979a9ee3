#include "simulation/town/LevelPayment.h"

#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

void LevelPayment::Charge(PlayerInfoData& a_player, int32_t a_cost, PurchaseInfo& a_booking) const {
  if (rule && secondary > 0) {
    a_player.HandlePayThrough(rule, primary, secondary, a_cost, &a_booking);
  } else {
    a_player.DecrementResource(type, a_cost, &a_booking);
  }
}

LevelBookings::LevelBookings(int32_t a_templateID, const std::string& a_details) {
  const std::string transaction = GenerateTransactionID();
  for (const Ref<PurchaseInfo>& booking : {tokens, price}) {
    booking->itemType = QorvCurrencyManager::TokenLevelType();
    booking->quantity = 1;
    booking->templateId = static_cast<uint32_t>(a_templateID);
    booking->transactionReferenceNumber = transaction;
    booking->gameDetails = a_details;
  }
}

}  // namespace qorv
