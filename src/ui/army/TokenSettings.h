// Colours, pictures, effects and names of tokens, by rarity and faction. Use GameSettings::Tokens().
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Font;
class LocalizationText;

class TokenSettings final : public TemplateObject {
  QORV_TYPE(TokenSettings, TemplateObject)
 public:
  enum class TokenDisplayType : int32_t { Unit, Tower, Gold, TP, Dust };

  struct RarityFXItem {
    QORV_STRUCT(RarityFXItem)
    Enums::RARITY m_rarity = Enums::RARITY::NONE;
    int32_t m_vfxTID = 0;
  };
  struct RarityDisplayData {
    QORV_STRUCT(RarityDisplayData)
    Enums::RARITY m_rarity = Enums::RARITY::NONE;
    int32_t m_spriteData = 0;
    Ref<LocalizationText> m_text;
    Ref<LocalizationText> m_unitText;
    Ref<LocalizationText> m_towerText;
  };
  struct FactionDisplayData {
    QORV_STRUCT(FactionDisplayData)
    Enums::FACTION m_faction = Enums::FACTION::GENERIC;
    Ref<LocalizationText> m_text;
    int32_t m_largeIconTID = 0;
    int32_t m_smallIconTID = 0;
    int32_t m_eventPanelIconTID = 0;
    int32_t m_eventPanelDarkIconTID = 0;
    int32_t m_eventTabIconTID = 0;      // not used
    int32_t m_eventTabDarkIconTID = 0;  // not used
    Color m_eventTopBackgroundColor;
    Color m_eventBottomBackgroundColor;
    Color m_eventOutlineColor;
    Color m_eventOutlineAccentColor;
    int32_t m_eventCurrencyLargeIconTID = 0;
    int32_t m_eventCurrencySmallIconTID = 0;
    Color m_eventShopTopBackgroundColor;
    Color m_eventShopBottomBackgroundColor;
  };

  const Ref<Font>& TokenFont() const { return m_tokenFont; }
  const Ref<Font>& ResourceFont() const { return m_resourceFont; }
  int32_t GoonShellSprite() const { return m_goonShellSpriteTID; }
  int32_t TowerShellSprite() const { return m_towerShellSpriteTID; }
  Color RadiationColor() const { return m_portraitRadiatedColor; }

  // Each returns a template id, or 0 if there is none.
  int32_t GetRarityVFXTID(Enums::RARITY a_rarity) const;
  int32_t GetShopBackground(Enums::RARITY a_rarity) const;
  int32_t GetTokenBackIcon(TokenDisplayType a_type) const;
  int32_t GetLargeCurrencyIcon(Enums::RTYPE a_type) const;
  int32_t GetIconForFaction(Enums::FACTION a_faction, bool a_large) const;
  int32_t GetRarityImage(Enums::RARITY a_rarity) const;
  int32_t GetRarityImage(int32_t a_rarity) const { return GetRarityImage(Enums::RARITY(a_rarity)); }

  Color GetRarityColorTint(Enums::RARITY a_rarity) const;
  Color GetRarityColorTint(int32_t a_rarity) const { return GetRarityColorTint(Enums::RARITY(a_rarity)); }
  Color GetShopGradientColor(Enums::RARITY a_rarity) const;
  Color GetTextOutlineColors(Enums::RARITY a_rarity) const;

  // Each returns null if there is no entry.
  const FactionDisplayData* GetFactionData(Enums::FACTION a_faction) const;
  LocalizationText* GetTextForFaction(Enums::FACTION a_faction) const;
  LocalizationText* GetTextForRarity(Enums::RARITY a_rarity) const;
  LocalizationText* GetTextForRarityUnit(Enums::RARITY a_rarity) const;
  LocalizationText* GetTextForRarityTower(Enums::RARITY a_rarity) const;

  // The last entry of a list by rarity is for LEGENDARY. In shorter lists, the lowest rarities share the first entry.
  static int32_t GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity);

 private:
  // Set by the .data file.
  std::vector<RarityFXItem> m_rarityVFXs;
  std::vector<Color> m_rarityColorTint;
  std::vector<int32_t> m_tokenBackIconTIDs;
  int32_t m_goonShellSpriteTID = 0;
  int32_t m_towerShellSpriteTID = 0;
  Color m_portraitRadiatedColor;
  std::vector<int32_t> m_largeResourceIcons;
  std::vector<int32_t> m_panelBackgrounds;
  std::vector<Color> m_shopGradientColors;
  std::vector<Color> m_textOutlineColors;
  Ref<Font> m_resourceFont;
  Ref<Font> m_tokenFont;
  std::vector<FactionDisplayData> m_factionDisplayData;
  std::vector<RarityDisplayData> m_rarityDisplayData;
};

QORV_ENUM(TokenSettings::TokenDisplayType)

}  // namespace qorv
