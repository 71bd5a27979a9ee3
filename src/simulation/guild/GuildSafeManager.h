// The tiers of the guild safe: the stars that each tier requires and the safe that it contains.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class GuildSafeTier : public Object {
  QORV_TYPE(GuildSafeTier, Object)
 public:
  int32_t m_tier = 0;  // starts at 1
  int32_t m_breakpoint = 0;
  int32_t m_safeID = 0;
};

// The asset with the tiers.
class GuildSafeManifestContainer : public TemplateObject {
  QORV_TYPE(GuildSafeManifestContainer, TemplateObject)
 public:
  std::vector<Ref<GuildSafeTier>> GuildSafes;  // sorted by m_breakpoint, ascending
};

class GuildSafeManager final : public ManagerOf<GuildSafeManager> {
  QORV_TYPE(GuildSafeManager, CoreManager)
 public:
  static constexpr int32_t GUILD_SAFE_MANIFEST_TID = 1374936152;

  class GuildSafeManifest : public CoreManifest {
    QORV_TYPE(GuildSafeManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<GuildSafeTier>> GuildSafes;
    std::map<int32_t, Ref<GuildSafeTier>> GuildSafeDictionary;  // by m_tier; the first of duplicate tiers is kept
  };

  GuildSafeManager();
  ~GuildSafeManager() override;
  void InitializeManager() override;

  GuildSafeTier* GetGuildSafeTier(int32_t a_numStars) const;  // the highest tier reached; may be null
  int32_t GetGuildSafeMaxTier() const;                        // 0 without tiers
  // Both return -1 if the tier does not exist.
  int32_t GetRequiredStarsForGuildSafeTier(int32_t a_tier) const;
  int32_t GetTierGuildSafe(int32_t a_tier) const;

  Ref<GuildSafeManifest> Manifest;
};

}  // namespace qorv
