// How many tokens members may ask for and give.
#pragma once

#include <cstdint>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class TokenGiftingManager final : public CoreManager {
  QORV_TYPE(TokenGiftingManager, CoreManager)
 public:
  TokenGiftingManager();
  static TokenGiftingManager* Instance();
  void InitializeManager() override;

  // By the player's band and the token's rarity. 0 where nothing is set.
  int32_t GetRequestLimit(int32_t a_band, Enums::RARITY a_rarity) const;
  int32_t GetDonationLimit(int32_t a_band, Enums::RARITY a_rarity) const;
};

}  // namespace qorv
