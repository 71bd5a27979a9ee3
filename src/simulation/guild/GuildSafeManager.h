// The tiers of the guild safe: how many stars each needs, and which safe it gives.
#pragma once

#include <cstdint>

#include "simulation/game/CoreManager.h"

namespace qorv {

class GuildSafeManager final : public CoreManager {
  QORV_TYPE(GuildSafeManager, CoreManager)
 public:
  GuildSafeManager();
  static GuildSafeManager* Instance();
  void InitializeManager() override;

  // -1 for a tier that does not exist.
  int32_t GetRequiredStarsForGuildSafeTier(int32_t a_tier) const;
  int32_t GetTierGuildSafe(int32_t a_tier) const;
};

}  // namespace qorv
