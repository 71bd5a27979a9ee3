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
  type.Add("m_rarity", &Self::m_rarity);
  type.Add("m_vfxTID", &Self::m_vfxTID);
}
QORV_DESCRIBE_STRUCT(TokenSettings::RarityDisplayData) {
  type.In<TokenSettings>();
  type.Add("m_rarity", &Self::m_rarity);
  type.Add("m_spriteData", &Self::m_spriteData);
  type.Add("m_text", &Self::m_text);
  type.Add("m_unitText", &Self::m_unitText);
  type.Add("m_towerText", &Self::m_towerText);
}
QORV_DESCRIBE_STRUCT(TokenSettings::FactionDisplayData) {
  type.In<TokenSettings>();
  type.Add("m_faction", &Self::m_faction);
  type.Add("m_text", &Self::m_text);
  type.Add("m_largeIconTID", &Self::m_largeIconTID);
  type.Add("m_smallIconTID", &Self::m_smallIconTID);
  type.Add("m_eventPanelIconTID", &Self::m_eventPanelIconTID);
  type.Add("m_eventPanelDarkIconTID", &Self::m_eventPanelDarkIconTID);
  type.Add("m_eventTabIconTID", &Self::m_eventTabIconTID);
  type.Add("m_eventTabDarkIconTID", &Self::m_eventTabDarkIconTID);
  type.Add("m_eventTopBackgroundColor", &Self::m_eventTopBackgroundColor);
  type.Add("m_eventBottomBackgroundColor", &Self::m_eventBottomBackgroundColor);
  type.Add("m_eventOutlineColor", &Self::m_eventOutlineColor);
  type.Add("m_eventOutlineAccentColor", &Self::m_eventOutlineAccentColor);
  type.Add("m_eventCurrencyLargeIconTID", &Self::m_eventCurrencyLargeIconTID);
  type.Add("m_eventCurrencySmallIconTID", &Self::m_eventCurrencySmallIconTID);
  type.Add("m_eventShopTopBackgroundColor", &Self::m_eventShopTopBackgroundColor);
  type.Add("m_eventShopBottomBackgroundColor", &Self::m_eventShopBottomBackgroundColor);
}
QORV_DESCRIBE(TokenSettings) {
  type.Add("m_rarityVFXs", &Self::m_rarityVFXs);
  type.Add("m_rarityColorTint", &Self::m_rarityColorTint);
  type.Add("m_tokenBackIconTIDs", &Self::m_tokenBackIconTIDs);
  type.Add("m_goonShellSpriteTID", &Self::m_goonShellSpriteTID);
  type.Add("m_towerShellSpriteTID", &Self::m_towerShellSpriteTID);
  type.Add("m_portraitRadiatedColor", &Self::m_portraitRadiatedColor);
  type.Add("m_largeResourceIcons", &Self::m_largeResourceIcons);
  type.Add("m_panelBackgrounds", &Self::m_panelBackgrounds);
  type.Add("m_shopGradientColors", &Self::m_shopGradientColors);
  type.Add("m_textOutlineColors", &Self::m_textOutlineColors);
  type.Add("m_resourceFont", &Self::m_resourceFont);
  type.Add("m_tokenFont", &Self::m_tokenFont);
  type.Add("m_factionDisplayData", &Self::m_factionDisplayData);
  type.Add("m_rarityDisplayData", &Self::m_rarityDisplayData);
}

// The first record of that kind; none when the content has no such one.
template <class Record, class Kind>
static const Record* Find(const std::vector<Record>& a_records, Kind Record::*a_kind, Kind a_wanted) {
  const auto found = std::find_if(a_records.begin(), a_records.end(),
                                  [&](const Record& a_record) { return a_record.*a_kind == a_wanted; });
  return found == a_records.end() ? nullptr : &*found;
}

int32_t TokenSettings::GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity) {
  return std::max(0, a_listLength + static_cast<int32_t>(a_rarity) - 5);
}

// An index past the end of a short list takes its last entry.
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
