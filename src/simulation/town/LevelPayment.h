// What the player gives for the next level of a unit or tower.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

class PayThroughTemplate;
class PlayerInfoData;

struct LevelPayment {
  // As much as was there of the first resource; the rule covers the rest with the secondary amount.
  Enums::RTYPE type = Enums::RTYPE::GOLD;
  int32_t primary = 0;
  int32_t secondary = 0;
  const PayThroughTemplate* rule = nullptr;  // none when the first resource pays it all

  void Take(PlayerInfoData& a_player, int32_t a_cost, PurchaseInfo& a_booking) const;
};

// The tokens and the price of one level are one transaction.
struct LevelBookings {
  LevelBookings(int32_t a_templateID, const std::string& a_details);

  Ref<PurchaseInfo> tokens = PurchaseInfo::Booked(LedgerReason::Consume);
  Ref<PurchaseInfo> price = PurchaseInfo::Booked(LedgerReason::Purchase);
};

}  // namespace qorv
