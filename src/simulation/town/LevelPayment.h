// How the player pays for the next level of a unit or tower.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

class PayThroughTemplate;
class PlayerInfoData;

struct LevelPayment {
  // The amount of the first resource that the player has. The missing part is paid with the secondary amount, according
  // to the rule.
  Enums::RTYPE type = Enums::RTYPE::GOLD;
  int32_t primary = 0;
  int32_t secondary = 0;
  const PayThroughTemplate* rule = nullptr;  // null if the first resource is sufficient

  void Charge(PlayerInfoData& a_player, int32_t a_cost, PurchaseInfo& a_booking) const;
};

// The tokens and the price of one level share a transaction id.
struct LevelBookings {
  LevelBookings(int32_t a_templateID, const std::string& a_details);

  Ref<PurchaseInfo> tokens = PurchaseInfo::Booked(LedgerReason::Consume);
  Ref<PurchaseInfo> price = PurchaseInfo::Booked(LedgerReason::Purchase);
};

}  // namespace qorv
