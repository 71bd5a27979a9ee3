#include "ui/army/TokenSettings.h"

#include <algorithm>

#include "engine/screen/text/Font.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TokenSettings::TokenDisplayType) {
  QORV_MEMBERS(TokenSettings::TokenDisplayType, Unit, Tower, Gold, TP, Dust);
}
QORV_DESCRIBE_STRUCT(TokenSettings::RarityFXItem) {
  type.In<TokenSettings>();
  QORV_FIELDS(m_rarity, m_vfxTID);
}
QORV_DESCRIBE_STRUCT(TokenSettings::RarityDisplayData) {
  type.In<TokenSettings>();
  QORV_FIELDS(m_rarity, m_spriteData, m_text, m_unitText, m_towerText);
}
QORV_DESCRIBE_STRUCT(TokenSettings::FactionDisplayData) {
  type.In<TokenSettings>();
  QORV_FIELDS(m_faction, m_text, m_largeIconTID, m_smallIconTID, m_eventPanelIconTID, m_eventPanelDarkIconTID,
              m_eventTabIconTID, m_eventTabDarkIconTID, m_eventTopBackgroundColor, m_eventBottomBackgroundColor,
              m_eventOutlineColor, m_eventOutlineAccentColor, m_eventCurrencyLargeIconTID, m_eventCurrencySmallIconTID,
              m_eventShopTopBackgroundColor, m_eventShopBottomBackgroundColor);
}
QORV_DESCRIBE(TokenSettings) {
  QORV_FIELDS(m_rarityVFXs, m_rarityColorTint, m_tokenBackIconTIDs, m_goonShellSpriteTID, m_towerShellSpriteTID,
              m_portraitRadiatedColor, m_largeResourceIcons, m_panelBackgrounds, m_shopGradientColors,
              m_textOutlineColors, m_resourceFont, m_tokenFont, m_factionDisplayData, m_rarityDisplayData);
}

// Returns the first entry of this kind, or null.
template <class Record, class Kind>
static const Record* Find(const std::vector<Record>& a_records, Kind Record::* a_kind, Kind a_wanted) {
  const auto found = std::find_if(a_records.begin(), a_records.end(),
                                  [&](const Record& a_record) { return a_record.*a_kind == a_wanted; });
  return found == a_records.end() ? nullptr : &*found;
}

int32_t TokenSettings::GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity) {
  return std::max(0, a_listLength + static_cast<int32_t>(a_rarity) - 5);
}

// Clamps the index to the list. Returns a_without if the list is empty.
template <class T>
static T At(const std::vector<T>& a_list, int32_t a_index, T a_without) {
  if (a_list.empty()) return a_without;
  return a_list[static_cast<size_t>(std::clamp(a_index, 0, static_cast<int32_t>(a_list.size()) - 1))];
}
template <class T>
static T ByRarity(const std::vector<T>& a_list, Enums::RARITY a_rarity, T a_without) {
  const auto length = static_cast<int32_t>(a_list.size());
  return At(a_list, TokenSettings::GetIndexFromRarity(length, a_rarity), a_without);
}

int32_t TokenSettings::GetRarityVFXTID(Enums::RARITY a_rarity) const {
  const RarityFXItem* item = Find(m_rarityVFXs, &RarityFXItem::m_rarity, a_rarity);
  return item ? item->m_vfxTID : 0;
}
int32_t TokenSettings::GetShopBackground(Enums::RARITY a_rarity) const {
  return ByRarity(m_panelBackgrounds, a_rarity, 0);
}
int32_t TokenSettings::GetTokenBackIcon(TokenDisplayType a_type) const {
  return At(m_tokenBackIconTIDs, static_cast<int32_t>(a_type), 0);
}
int32_t TokenSettings::GetLargeCurrencyIcon(Enums::RTYPE a_type) const {
  return At(m_largeResourceIcons, static_cast<int32_t>(a_type), 0);
}

Color TokenSettings::GetRarityColorTint(Enums::RARITY a_rarity) const {
  return ByRarity(m_rarityColorTint, a_rarity, Color(1, 1, 1, 1));
}
Color TokenSettings::GetShopGradientColor(Enums::RARITY a_rarity) const {
  return ByRarity(m_shopGradientColors, a_rarity, Color(1, 1, 1, 1));
}
Color TokenSettings::GetTextOutlineColors(Enums::RARITY a_rarity) const {
  return ByRarity(m_textOutlineColors, a_rarity, Color(1, 1, 1, 1));
}

const TokenSettings::FactionDisplayData* TokenSettings::GetFactionData(Enums::FACTION a_faction) const {
  return Find(m_factionDisplayData, &FactionDisplayData::m_faction, a_faction);
}
int32_t TokenSettings::GetIconForFaction(Enums::FACTION a_faction, bool a_large) const {
  const FactionDisplayData* data = GetFactionData(a_faction);
  if (!data) return 0;
  return a_large ? data->m_largeIconTID : data->m_smallIconTID;
}
LocalizationText* TokenSettings::GetTextForFaction(Enums::FACTION a_faction) const {
  const FactionDisplayData* data = GetFactionData(a_faction);
  return data ? data->m_text.Get() : nullptr;
}

int32_t TokenSettings::GetRarityImage(Enums::RARITY a_rarity) const {
  const RarityDisplayData* data = Find(m_rarityDisplayData, &RarityDisplayData::m_rarity, a_rarity);
  return data ? data->m_spriteData : 0;
}
LocalizationText* TokenSettings::GetTextForRarity(Enums::RARITY a_rarity) const {
  const RarityDisplayData* data = Find(m_rarityDisplayData, &RarityDisplayData::m_rarity, a_rarity);
  return data ? data->m_text.Get() : nullptr;
}
LocalizationText* TokenSettings::GetTextForRarityUnit(Enums::RARITY a_rarity) const {
  const RarityDisplayData* data = Find(m_rarityDisplayData, &RarityDisplayData::m_rarity, a_rarity);
  return data ? data->m_unitText.Get() : nullptr;
}
LocalizationText* TokenSettings::GetTextForRarityTower(Enums::RARITY a_rarity) const {
  const RarityDisplayData* data = Find(m_rarityDisplayData, &RarityDisplayData::m_rarity, a_rarity);
  return data ? data->m_towerText.Get() : nullptr;
}

}  // namespace qorv
