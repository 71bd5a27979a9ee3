#include "ui/safes/MeteorRankData.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameDataContainer.h"
#include "ui/base/GameSettings.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(MeteorRankData::RarityChance) {
  type.In<MeteorRankData>();
  QORV_FIELDS(m_rarity, m_rarityChance);
}

QORV_DESCRIBE_STRUCT(MeteorRankData::MeteorLevelInfo) {
  type.In<MeteorRankData>();
  QORV_FIELDS(m_level, m_rarityChances);
}

QORV_DESCRIBE_STRUCT(MeteorRankData::MeteorRarityInfo) {
  type.In<MeteorRankData>();
  QORV_FIELDS(m_rarity, m_minAmount, m_maxAmount, m_meteorLevels);
}

QORV_DESCRIBE(MeteorRankData) {
  QORV_FIELDS(m_meteorRarityInfos, m_meteorRaritySprites);
}

template <class T>
static const T* FindRarity(const std::vector<T>& a_list, Enums::RARITY a_rarity) {
  const auto found = std::ranges::find(a_list, a_rarity, &T::m_rarity);
  return found == a_list.end() ? nullptr : &*found;
}

Ref<LocalizationText> MeteorRankData::RarityChance::GetLocalizedChance() const {
  static constexpr const char* c_keys[] = {"Guaranteed", "Excellent", "Great",  "Good",
                                           "Fair",       "Small",     "Slight", "Tiny"};
  const auto index = static_cast<size_t>(m_rarityChance);
  return index < std::size(c_keys) ? New<LocalizationText>("Rarity", c_keys[index]) : nullptr;
}

const MeteorRankData::RarityChance* MeteorRankData::MeteorLevelInfo::GetRarityChance(Enums::RARITY a_rarity) const {
  return FindRarity(m_rarityChances, a_rarity);
}

MeteorRankData* MeteorRankData::Instance() {
  return As<MeteorRankData>(GameSettings::Game().MeteorRankData()).Get();
}

const MeteorRankData::MeteorRarityInfo* MeteorRankData::GetInfoFromRarity(Enums::RARITY a_rarity) const {
  return FindRarity(m_meteorRarityInfos, a_rarity);
}

Ref<Sprite> MeteorRankData::GetMeteorTokenRaritySprite(Enums::RARITY a_rarity) const {
  const auto index = static_cast<size_t>(a_rarity);
  return index < m_meteorRaritySprites.size() ? m_meteorRaritySprites[index] : nullptr;
}

}  // namespace qorv
