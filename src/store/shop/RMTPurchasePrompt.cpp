/*
 * Decides whether the player can afford a price and answers through one of two callbacks before
 * returning. Nothing is deducted here: the accepting callback receives the resource type and the
 * cost and has to act on them.
 */
#include "store/shop/RMTPurchasePrompt.h"

#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

void RMTPurchasePrompt::QueryPurchaseNormal(Enums::RTYPE a_type, int32_t a_cost, const std::string& /*a_accessPoint*/,
                                            NormalCallback a_willCost, std::function<void()> a_decline) {
  const PlayerData* player = PlayerData::Current();
  // An exact balance is enough: 100 covers a cost of 100, but not 101. Without a current player
  // the purchase is declined. Unlike a_decline, a_willCost is not tested and must not be empty.
  if (player && player->Info->GetResourceBalance(a_type) >= a_cost) {
    a_willCost(a_type, a_cost);
  } else if (a_decline) {
    a_decline();
  }
}

void RMTPurchasePrompt::QueryPurchasePayThrough(Enums::RTYPE a_primaryCostType, int32_t a_primaryCost,
                                                bool /*a_hasPayThroughMinimum*/, const std::string& a_accessPoint,
                                                PayThroughCallback /*a_payThrough*/, NormalCallback a_normal,
                                                std::function<void()> a_decline) {
  QueryPurchaseNormal(a_primaryCostType, a_primaryCost, a_accessPoint, std::move(a_normal), std::move(a_decline));
}

}  // namespace qorv
