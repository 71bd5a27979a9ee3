// How many artifacts a meteor holds, and how likely each rarity is, told in words. One record of the content, which the
// game data names; the rank rewards show it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
class Sprite;

class MeteorRankData final : public TemplateObject {
  QORV_TYPE(MeteorRankData, TemplateObject)
 public:
  struct RarityChance {
    QORV_STRUCT(RarityChance)
    Ref<LocalizationText> GetLocalizedChance() const;  // may be none

    Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // of the artifact
    Enums::RARITYCHANCE m_rarityChance = Enums::RARITYCHANCE::GUARANTEED;
  };
  struct MeteorLevelInfo {
    QORV_STRUCT(MeteorLevelInfo)
    const RarityChance* GetRarityChance(Enums::RARITY a_rarity) const;  // may be none

    int32_t m_level = 0;
    std::vector<RarityChance> m_rarityChances;
  };
  struct MeteorRarityInfo {
    QORV_STRUCT(MeteorRarityInfo)
    Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // of the meteor
    int32_t m_minAmount = 0;                          // of artifacts
    int32_t m_maxAmount = 0;
    std::vector<MeteorLevelInfo> m_meteorLevels;
  };

  static MeteorRankData* Instance();  // that of the game data; may be none

  const std::vector<MeteorRarityInfo>& MeteorRarityInfos() const { return m_meteorRarityInfos; }
  const MeteorRarityInfo* GetInfoFromRarity(Enums::RARITY a_rarity) const;  // may be none
  Ref<Sprite> GetMeteorTokenRaritySprite(Enums::RARITY a_rarity) const;     // behind an artifact; may be none

 private:
  // Set in the content.
  std::vector<MeteorRarityInfo> m_meteorRarityInfos;
  std::vector<Ref<Sprite>> m_meteorRaritySprites;
};

}  // namespace qorv
