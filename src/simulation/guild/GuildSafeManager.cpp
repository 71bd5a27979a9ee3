#include "simulation/guild/GuildSafeManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeManager) {}

static Ref<GuildSafeManager> s_instance;

GuildSafeManager::GuildSafeManager() {
  s_instance = this;
  InitializeManager();
}

GuildSafeManager* GuildSafeManager::Instance() {
  return s_instance.Get();
}

void GuildSafeManager::InitializeManager() {}

int32_t GuildSafeManager::GetRequiredStarsForGuildSafeTier(int32_t /*a_tier*/) const {
  return -1;
}

int32_t GuildSafeManager::GetTierGuildSafe(int32_t /*a_tier*/) const {
  return -1;
}

}  // namespace qorv
