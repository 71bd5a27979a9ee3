#include "ui/safes/MeteorLevelEntry.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(MeteorLevelEntry) {
  QORV_FIELDS(m_levelText, m_meteorRarityParent, m_meteorRarityEntryTID);
}

QORV_DESCRIBE(MeteorRarityEntry) {
  QORV_FIELDS(m_rarityText, m_chanceText, m_background, m_grayscaleMaterial);
}

MeteorLevelEntry::MeteorLevelEntry() = default;
MeteorLevelEntry::~MeteorLevelEntry() = default;
MeteorRarityEntry::MeteorRarityEntry() = default;
MeteorRarityEntry::~MeteorRarityEntry() = default;

void MeteorLevelEntry::Init(const MeteorRankData::MeteorLevelInfo& a_levelInfo,
                            const std::vector<Enums::RARITY>& a_mustShowRarities) {
  if (m_levelText) m_levelText->SetText(std::to_string(a_levelInfo.m_level));
  using enum Enums::RARITY;
  for (const Enums::RARITY rarity : {STARTER, COMMON, RARE, EPIC, LEGENDARY}) {
    const MeteorRankData::RarityChance* chance = a_levelInfo.GetRarityChance(rarity);
    if (!chance && std::ranges::find(a_mustShowRarities, rarity) == a_mustShowRarities.end()) continue;
    auto* entry =
        AssetCacher::Get().InstantiateComponent<MeteorRarityEntry>(m_meteorRarityEntryTID, m_meteorRarityParent.Get());
    if (!entry) continue;
    chance ? entry->Init(*chance) : entry->InitGrayscale();
  }
}

static Ref<Sprite> BackgroundOf(Enums::RARITY a_rarity) {
  const MeteorRankData* data = MeteorRankData::Instance();
  return data ? data->GetMeteorTokenRaritySprite(a_rarity) : nullptr;
}

void MeteorRarityEntry::Init(const MeteorRankData::RarityChance& a_chance) {
  UIUtils::SetText(m_rarityText, GameSettings::Tokens().GetTextForRarity(a_chance.m_rarity));
  UIUtils::SetText(m_chanceText, a_chance.GetLocalizedChance());
  if (m_background) m_background->SetSprite(BackgroundOf(a_chance.m_rarity));
}

void MeteorRarityEntry::InitGrayscale() {
  UIUtils::SetActive(m_rarityText, false);
  UIUtils::SetActive(m_chanceText, false);
  if (!m_background) return;
  m_background->SetSprite(BackgroundOf(Enums::RARITY::RARE));
  m_background->SetMaterial(m_grayscaleMaterial);
}

}  // namespace qorv
