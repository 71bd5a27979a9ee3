#include "ui/safes/MeteorRankData.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(MeteorRankData::RarityChance) {
  type.In<MeteorRankData>();
  type.Add("m_rarity", &Self::m_rarity);
  type.Add("m_rarityChance", &Self::m_rarityChance);
}

QORV_DESCRIBE_STRUCT(MeteorRankData::MeteorLevelInfo) {
  type.In<MeteorRankData>();
  type.Add("m_level", &Self::m_level);
  type.Add("m_rarityChances", &Self::m_rarityChances);
}

QORV_DESCRIBE_STRUCT(MeteorRankData::MeteorRarityInfo) {
  type.In<MeteorRankData>();
  type.Add("m_rarity", &Self::m_rarity);
  type.Add("m_minAmount", &Self::m_minAmount);
  type.Add("m_maxAmount", &Self::m_maxAmount);
  type.Add("m_meteorLevels", &Self::m_meteorLevels);
}

QORV_DESCRIBE(MeteorRankData) {
  type.Add("m_meteorRarityInfos", &Self::m_meteorRarityInfos);
  type.Add("m_meteorRaritySprites", &Self::m_meteorRaritySprites);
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
  const GameDataContainer* game = GameDataContainer::Instance();
  return game ? As<MeteorRankData>(game->MeteorRankData()).Get() : nullptr;
}

const MeteorRankData::MeteorRarityInfo* MeteorRankData::GetInfoFromRarity(Enums::RARITY a_rarity) const {
  return FindRarity(m_meteorRarityInfos, a_rarity);
}

Ref<Sprite> MeteorRankData::GetMeteorTokenRaritySprite(Enums::RARITY a_rarity) const {
  const auto index = static_cast<size_t>(a_rarity);
  return index < m_meteorRaritySprites.size() ? m_meteorRaritySprites[index] : nullptr;
}

}  // namespace qorv
