// The number of artifacts in a meteor and the chance of each rarity, as the rank rewards screen shows them.
// GameDataContainer refers to the only record.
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
    Ref<LocalizationText> GetLocalizedChance() const;  // null if the chance is unknown

    Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // of the artifact
    Enums::RARITYCHANCE m_rarityChance = Enums::RARITYCHANCE::GUARANTEED;
  };
  struct MeteorLevelInfo {
    QORV_STRUCT(MeteorLevelInfo)
    const RarityChance* GetRarityChance(Enums::RARITY a_rarity) const;  // may be null

    int32_t m_level = 0;
    std::vector<RarityChance> m_rarityChances;
  };
  struct MeteorRarityInfo {
    QORV_STRUCT(MeteorRarityInfo)
    Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // of the meteor
    int32_t m_minAmount = 0;                          // number of artifacts
    int32_t m_maxAmount = 0;
    std::vector<MeteorLevelInfo> m_meteorLevels;
  };

  static MeteorRankData* Instance();  // the record of GameDataContainer; may be null

  const std::vector<MeteorRarityInfo>& MeteorRarityInfos() const { return m_meteorRarityInfos; }
  const MeteorRarityInfo* GetInfoFromRarity(Enums::RARITY a_rarity) const;  // may be null
  Ref<Sprite> GetMeteorTokenRaritySprite(Enums::RARITY a_rarity) const;     // background of an artifact; may be null

 private:
  // Loaded from the content.
  std::vector<MeteorRarityInfo> m_meteorRarityInfos;
  std::vector<Ref<Sprite>> m_meteorRaritySprites;
};

}  // namespace qorv
