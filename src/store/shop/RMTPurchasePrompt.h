// Before something is bought: whether the player has enough, and the way to more.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/types/Enums.h"

namespace qorv {

class PayThroughTemplate;

struct RMTPurchasePrompt {
  using NormalCallback = std::function<void(Enums::RTYPE, int32_t)>;
  using PayThroughCallback = std::function<void(PayThroughTemplate&, int32_t, int32_t)>;

  // Calls a_willCost at once when the player has enough; else a_decline, which may be empty.
  static void QueryPurchaseNormal(Enums::RTYPE a_type, int32_t a_cost, const std::string& a_accessPoint,
                                  NormalCallback a_willCost, std::function<void()> a_decline);
  // The same, with the offer to pay what is missing with another resource.
  static void QueryPurchasePayThrough(Enums::RTYPE a_primaryCostType, int32_t a_primaryCost,
                                      bool a_hasPayThroughMinimum, const std::string& a_accessPoint,
                                      PayThroughCallback a_payThrough, NormalCallback a_normal,
                                      std::function<void()> a_decline);
};

}  // namespace qorv
