#include "simulation/guild/GuildSafeManager.h"

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeTier) {
  type.In<GuildSafeManager>();
  QORV_FIELDS(m_tier, m_breakpoint, m_safeID);
}
QORV_DESCRIBE(GuildSafeManifestContainer) {
  QORV_FIELDS(GuildSafes);
}
QORV_DESCRIBE(GuildSafeManager) {}
QORV_DESCRIBE(GuildSafeManager::GuildSafeManifest) {
  type.In<GuildSafeManager>();
  QORV_FIELDS(GuildSafes);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

GuildSafeManager::GuildSafeManager() {
  InitializeManager();
}
GuildSafeManager::~GuildSafeManager() = default;

void GuildSafeManager::InitializeManager() {
  Manifest = LoadManifestJSON<GuildSafeManifest>(GUILD_SAFE_MANIFEST_TID);
}

bool GuildSafeManager::GuildSafeManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, GuildSafes, a_asset, &GuildSafeManifestContainer::GuildSafes);
}
void GuildSafeManager::GuildSafeManifest::OnPostLoad() {
  GuildSafeDictionary.clear();
  for (const Ref<GuildSafeTier>& tier : GuildSafes) GuildSafeDictionary.emplace(tier->m_tier, tier);
}

GuildSafeTier* GuildSafeManager::GetGuildSafeTier(int32_t a_numStars) const {
  GuildSafeTier* reached = nullptr;
  if (!Manifest) return nullptr;
  for (const Ref<GuildSafeTier>& tier : Manifest->GuildSafes) {
    if (a_numStars < tier->m_breakpoint) break;
    reached = tier.Get();
  }
  return reached;
}

int32_t GuildSafeManager::GetGuildSafeMaxTier() const {
  return Manifest && !Manifest->GuildSafes.empty() ? Manifest->GuildSafes.back()->m_tier : 0;
}
int32_t GuildSafeManager::GetRequiredStarsForGuildSafeTier(int32_t a_tier) const {
  const GuildSafeTier* tier = Manifest ? FindIn(Manifest->GuildSafeDictionary, a_tier) : nullptr;
  return tier ? tier->m_breakpoint : -1;
}
int32_t GuildSafeManager::GetTierGuildSafe(int32_t a_tier) const {
  const GuildSafeTier* tier = Manifest ? FindIn(Manifest->GuildSafeDictionary, a_tier) : nullptr;
  return tier ? tier->m_safeID : -1;
}

}  // namespace qorv
