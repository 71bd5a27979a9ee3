// Defines the appearance of offers: their screens, their images, colors and effects by rarity, and their texts. An
// asset that GameDataContainer refers to.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/animation/Gradient.h"
#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;

// Value of a pack compared to the other packs of the same offer.
enum class PackValue : int32_t { Bronze, Silver, Gold };
QORV_ENUM(PackValue)

class DMOfferSettings final : public TemplateObject {
  QORV_TYPE(DMOfferSettings, TemplateObject)
 public:
  // A special title for one offer.
  class DMOfferNameData final : public Object {
    QORV_TYPE(DMOfferNameData, Object)
   public:
    DMOfferNameData();
    ~DMOfferNameData() override;
    std::string m_sku;
    Ref<LocalizationText> m_offerLocTitle;
  };

  DMOfferSettings();
  ~DMOfferSettings() override;
  static Ref<DMOfferSettings> Current();  // returns default settings if GameDataContainer has none

  // Template ids; 0 if there is none.
  int32_t DMOfferSingleTID() const { return m_dmOfferSingleTID; }
  int32_t DMOfferMultiUITID() const { return m_dmOfferMultiUITID; }
  int32_t DMOfferAlacarteUITID() const { return m_dmOfferAlacarteUITID; }
  int32_t DMOfferAlacarteArtifactUITID() const { return m_dmOfferAlacarteArtifactUITID; }
  int32_t PreDMOfferUITID() const { return m_preDMOfferUITID; }
  int32_t ArtifactModelTID() const { return m_artifactModelTID; }
  int32_t ArtifactSprite() const { return m_artifactSprite; }
  int32_t TowerSprite() const { return m_towerSprite; }
  int32_t UnitSprite() const { return m_unitSprite; }
  int32_t FreeSafeSprite() const { return m_freeSafeImageTID; }
  int32_t FreeGoldSprite() const { return m_freeGoldImageTID; }
  int32_t FreeTPSprite() const { return m_freeTPImageTID; }
  int32_t SingleArtifactDisplayTID() const { return m_singleArtifactDisplayTID; }
  int32_t DustDisplayTID() const { return m_dustDisplayTID; }

  // May return null.
  LocalizationText* RareArtifactText() const;
  LocalizationText* EpicArtifactText() const;
  LocalizationText* LegendArtifactText() const;
  LocalizationText* UnitRarityText() const;
  LocalizationText* TowerRarityText() const;
  LocalizationText* BuyButtonText() const;
  LocalizationText* CollectButtonText() const;
  LocalizationText* MultiOfferBoosterTitle() const;
  LocalizationText* GoldText() const;
  LocalizationText* TPText() const;
  LocalizationText* DustText() const;
  LocalizationText* DMOffersDisabled() const;
  LocalizationText* DMPurchaseFailed() const;
  LocalizationText* AlacarteExplanationUnit() const;
  LocalizationText* AlacarteExplanationTower() const;
  LocalizationText* EarlyAccessText() const;
  LocalizationText* TokenText() const;
  LocalizationText* GetDMOfferTitleFromSku(const std::string& a_sku) const;
  LocalizationText* GetArtifactText(Enums::RARITY a_rarity) const;
  LocalizationText* GetCurrencyText(Enums::RTYPE a_type) const;

  // Appearance by rarity, faction or value of the pack. White or 0 if the asset defines nothing.
  Color GetDisplayEntryTextColor(Enums::RARITY a_rarity) const;
  int32_t GetDisplayEntryBackgrounds(Enums::RARITY a_rarity) const;
  int32_t GetDisplayEntryCardBackgrounds(Enums::RARITY a_rarity) const;
  Color GetAnimationGlowColor(Enums::RARITY a_rarity) const;
  int32_t GetAlacarteRarityTokenBG(Enums::RARITY a_rarity) const;
  int32_t GetAlacarteSelectedBackground(Enums::RARITY a_rarity) const;
  int32_t GetInventoryItemBG(Enums::RARITY a_rarity) const;
  Color GetInventoryTitleColor(Enums::RARITY a_rarity) const;
  Color GetInventoryGradientColor(Enums::RARITY a_rarity) const;
  int32_t GetMultiBackgroundSprite(Enums::RARITY a_rarity) const;
  int32_t GetTitleBackground(Enums::RARITY a_rarity) const;
  int32_t GetOffPanelBackground(Enums::RARITY a_rarity) const;
  Color GetRaritySubtitleColor(Enums::RARITY a_rarity) const;
  int32_t GetFXObjects(Enums::RARITY a_rarity) const;
  int32_t GetRevealFX(Enums::RARITY a_rarity) const;
  int32_t GetBurstFX(Enums::RARITY a_rarity) const;
  int32_t GetTagSprite(Enums::RARITY a_rarity) const;
  Color GetLabelColors(Enums::RARITY a_rarity) const;
  Color GetSingleOfferBackgroundColor(Enums::RARITY a_rarity) const;
  Color GetSingleOfferGradientColor(Enums::RARITY a_rarity) const;
  Gradient GetFadeFXGradient(Enums::RARITY a_rarity) const;
  float FXFadeDuration() const { return m_fxFadeDuration; }  // seconds

  int32_t GetArtifactIcon(Enums::FACTION a_faction) const;
  int32_t GetMultiCardBGSprite(Enums::RARITY a_rarity) const;
  Color GetMultiColorForGradient(Enums::RARITY a_rarity) const;
  Color GetMultiColorForCardGradient(Enums::RARITY a_rarity) const;
  Color GetColorForText(Enums::RARITY a_rarity) const;
  Color GetValueGradientColor(PackValue a_value, Enums::RARITY a_rarity) const;
  int32_t GetMultiItemCardBG(Enums::RARITY a_rarity) const;
  int32_t GetGoldTextSize(PackValue a_value) const;
  int32_t GetAlacarteBackground(Enums::RARITY a_rarity, bool a_selected) const;

  // Returns the index for a rarity in a list whose last entry is for legendary.
  static int32_t GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity);

 private:
  std::vector<Ref<DMOfferNameData>> m_dmOfferNameData;
  int32_t m_dmOfferSingleTID = 0;
  int32_t m_dmOfferMultiUITID = 0;
  int32_t m_dmOfferAlacarteUITID = 0;
  int32_t m_dmOfferAlacarteArtifactUITID = 0;
  int32_t m_preDMOfferUITID = 0;
  int32_t m_artifactModelTID = 0;
  int32_t m_artifactSprite = 0;
  int32_t m_towerSprite = 0;
  int32_t m_unitSprite = 0;
  int32_t m_freeSafeImageTID = 0;
  int32_t m_freeGoldImageTID = 0;
  int32_t m_freeTPImageTID = 0;
  int32_t m_singleArtifactDisplayTID = 0;
  int32_t m_dustDisplayTID = 0;
  int32_t m_multiCardEpicBGSprite = 0;
  int32_t m_multiCardLegendBGSprite = 0;
  int32_t m_multiItemEpicBGSprite = 0;
  int32_t m_multiItemLegendBGSprite = 0;
  int32_t m_alacarteNormalBGTID = 0;
  int32_t m_normalAmountTextSize = 0;
  int32_t m_goldAmountTextSize = 0;  // for the best pack
  float m_fxFadeDuration = 6;
  std::vector<int32_t> m_artifactIcons;  // by faction, starting with GENERIC
  std::vector<Color> m_textRarityColors;
  std::vector<int32_t> m_displayEntryBackgrounds;
  std::vector<int32_t> m_displayEntryCardBGs;
  std::vector<Color> m_animationGlowColors;
  std::vector<int32_t> m_alacarteRarityTokenBGs;
  std::vector<int32_t> m_alacarteSelectedBGTIDs;
  std::vector<int32_t> m_inventoryItemBackgrounds;
  std::vector<Color> m_inventoryItemTitleColors;
  std::vector<Color> m_inventoryItemGradientColors;
  std::vector<int32_t> m_rarityBackgrounds;
  std::vector<int32_t> m_titleBGTIDs;
  std::vector<int32_t> m_offPanelBackgrounds;
  std::vector<Color> m_raritySubTitleColors;
  std::vector<int32_t> m_fxObjects;
  std::vector<int32_t> m_revealFX;
  std::vector<int32_t> m_burstFX;
  std::vector<int32_t> m_tagSprites;
  std::vector<Color> m_labelColors;
  std::vector<Color> m_singleOfferBackgroundColors;
  std::vector<Color> m_singleOfferGradientColors;
  std::vector<Gradient> m_fadeFXGradients;
  Color m_epicTextColor{1, 1, 1, 1};
  Color m_legendTextColor{1, 1, 1, 1};
  Color m_backgroundRareGradient{1, 1, 1, 1};
  Color m_backgroundEpicGradient{1, 1, 1, 1};
  Color m_backgroundLegendGradient{1, 1, 1, 1};
  Color m_multiBGCardEpicGradient{1, 1, 1, 1};
  Color m_multiBGCardLegendGradient{1, 1, 1, 1};
  Color m_bronzeEpicGradientColor{1, 1, 1, 1};
  Color m_silverEpicGradientColor{1, 1, 1, 1};
  Color m_goldEpicGradientColor{1, 1, 1, 1};
  Color m_bronzeLegendGradientColor{1, 1, 1, 1};
  Color m_silverLegendGradientColor{1, 1, 1, 1};
  Color m_goldLegendGradientColor{1, 1, 1, 1};
  Ref<LocalizationText> m_rareArtifactText;
  Ref<LocalizationText> m_epicArtifactText;
  Ref<LocalizationText> m_legendArtifactText;
  Ref<LocalizationText> m_unitRarityText;
  Ref<LocalizationText> m_towerRarityText;
  Ref<LocalizationText> m_buyButtonText;
  Ref<LocalizationText> m_collectButtonText;
  Ref<LocalizationText> m_multiOfferBoosterTitle;
  Ref<LocalizationText> m_goldText;
  Ref<LocalizationText> m_tpText;
  Ref<LocalizationText> m_dustText;
  Ref<LocalizationText> m_dmOffersDisabled;
  Ref<LocalizationText> m_dmPurchaseFailed;
  Ref<LocalizationText> m_alacarteExplanationUnit;
  Ref<LocalizationText> m_alacarteExplanationTower;
  Ref<LocalizationText> m_earlyAccessText;
  Ref<LocalizationText> m_tokenText;
};

}  // namespace qorv
