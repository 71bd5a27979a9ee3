#include "simulation/guild/TokenGiftingManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TokenGiftingManager) {}

static Ref<TokenGiftingManager> s_instance;

TokenGiftingManager::TokenGiftingManager() {
  s_instance = this;
  InitializeManager();
}

TokenGiftingManager* TokenGiftingManager::Instance() {
  return s_instance.Get();
}

void TokenGiftingManager::InitializeManager() {}

int32_t TokenGiftingManager::GetRequestLimit(int32_t /*a_band*/, Enums::RARITY /*a_rarity*/) const {
  return 0;
}

int32_t TokenGiftingManager::GetDonationLimit(int32_t /*a_band*/, Enums::RARITY /*a_rarity*/) const {
  return 0;
}

}  // namespace qorv
