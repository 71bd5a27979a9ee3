#include "store/offers/DMOfferSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

using RARITY = Enums::RARITY;

QORV_DESCRIBE_ENUM(PackValue) {
  QORV_MEMBERS(PackValue, Bronze, Silver, Gold);
}
QORV_DESCRIBE(DMOfferSettings::DMOfferNameData) {
  QORV_FIELDS(m_sku, m_offerLocTitle);
}
QORV_DESCRIBE(DMOfferSettings) {
  QORV_FIELDS(m_dmOfferNameData, m_dmOfferSingleTID, m_dmOfferMultiUITID, m_dmOfferAlacarteUITID,
              m_dmOfferAlacarteArtifactUITID, m_preDMOfferUITID, m_artifactModelTID, m_artifactSprite, m_towerSprite,
              m_unitSprite, m_freeSafeImageTID, m_freeGoldImageTID, m_freeTPImageTID, m_singleArtifactDisplayTID,
              m_dustDisplayTID, m_multiCardEpicBGSprite, m_multiCardLegendBGSprite, m_multiItemEpicBGSprite,
              m_multiItemLegendBGSprite, m_alacarteNormalBGTID, m_normalAmountTextSize, m_goldAmountTextSize,
              m_fxFadeDuration, m_artifactIcons);
  QORV_FIELDS(m_textRarityColors, m_displayEntryBackgrounds, m_displayEntryCardBGs, m_animationGlowColors,
              m_alacarteRarityTokenBGs, m_alacarteSelectedBGTIDs, m_inventoryItemBackgrounds,
              m_inventoryItemTitleColors, m_inventoryItemGradientColors, m_rarityBackgrounds, m_titleBGTIDs,
              m_offPanelBackgrounds, m_raritySubTitleColors, m_fxObjects, m_revealFX, m_burstFX, m_tagSprites,
              m_labelColors, m_singleOfferBackgroundColors, m_singleOfferGradientColors, m_fadeFXGradients,
              m_epicTextColor, m_legendTextColor, m_backgroundRareGradient);
  QORV_FIELDS(m_backgroundEpicGradient, m_backgroundLegendGradient, m_multiBGCardEpicGradient,
              m_multiBGCardLegendGradient, m_bronzeEpicGradientColor, m_silverEpicGradientColor,
              m_goldEpicGradientColor, m_bronzeLegendGradientColor, m_silverLegendGradientColor,
              m_goldLegendGradientColor, m_rareArtifactText, m_epicArtifactText, m_legendArtifactText, m_unitRarityText,
              m_towerRarityText, m_buyButtonText, m_collectButtonText, m_multiOfferBoosterTitle, m_goldText, m_tpText,
              m_dustText, m_dmOffersDisabled, m_dmPurchaseFailed, m_alacarteExplanationUnit);
  QORV_FIELDS(m_alacarteExplanationTower, m_earlyAccessText, m_tokenText);
}

DMOfferSettings::DMOfferNameData::DMOfferNameData() = default;
DMOfferSettings::DMOfferNameData::~DMOfferNameData() = default;
DMOfferSettings::DMOfferSettings() = default;
DMOfferSettings::~DMOfferSettings() = default;

Ref<DMOfferSettings> DMOfferSettings::Current() {
  const GameDataContainer* game = GameDataContainer::Instance();
  const Ref<DMOfferSettings> settings = game ? As<DMOfferSettings>(game->DMOfferSettings()) : nullptr;
  return settings ? settings : New<DMOfferSettings>();
}

// --- Texts ---

LocalizationText* DMOfferSettings::RareArtifactText() const {
  return m_rareArtifactText.Get();
}
LocalizationText* DMOfferSettings::EpicArtifactText() const {
  return m_epicArtifactText.Get();
}
LocalizationText* DMOfferSettings::LegendArtifactText() const {
  return m_legendArtifactText.Get();
}
LocalizationText* DMOfferSettings::UnitRarityText() const {
  return m_unitRarityText.Get();
}
LocalizationText* DMOfferSettings::TowerRarityText() const {
  return m_towerRarityText.Get();
}
LocalizationText* DMOfferSettings::BuyButtonText() const {
  return m_buyButtonText.Get();
}
LocalizationText* DMOfferSettings::CollectButtonText() const {
  return m_collectButtonText.Get();
}
LocalizationText* DMOfferSettings::MultiOfferBoosterTitle() const {
  return m_multiOfferBoosterTitle.Get();
}
LocalizationText* DMOfferSettings::GoldText() const {
  return m_goldText.Get();
}
LocalizationText* DMOfferSettings::TPText() const {
  return m_tpText.Get();
}
LocalizationText* DMOfferSettings::DustText() const {
  return m_dustText.Get();
}
LocalizationText* DMOfferSettings::DMOffersDisabled() const {
  return m_dmOffersDisabled.Get();
}
LocalizationText* DMOfferSettings::DMPurchaseFailed() const {
  return m_dmPurchaseFailed.Get();
}
LocalizationText* DMOfferSettings::AlacarteExplanationUnit() const {
  return m_alacarteExplanationUnit.Get();
}
LocalizationText* DMOfferSettings::AlacarteExplanationTower() const {
  return m_alacarteExplanationTower.Get();
}
LocalizationText* DMOfferSettings::EarlyAccessText() const {
  return m_earlyAccessText.Get();
}
LocalizationText* DMOfferSettings::TokenText() const {
  return m_tokenText.Get();
}
LocalizationText* DMOfferSettings::GetDMOfferTitleFromSku(const std::string& a_sku) const {
  const auto found = std::ranges::find_if(m_dmOfferNameData, [&](const auto& a) { return a->m_sku == a_sku; });
  return found == m_dmOfferNameData.end() ? nullptr : (*found)->m_offerLocTitle.Get();
}
LocalizationText* DMOfferSettings::GetArtifactText(RARITY a_rarity) const {
  if (a_rarity == RARITY::RARE) return m_rareArtifactText.Get();
  return a_rarity == RARITY::EPIC ? m_epicArtifactText.Get() : m_legendArtifactText.Get();
}
LocalizationText* DMOfferSettings::GetCurrencyText(Enums::RTYPE a_type) const {
  if (a_type == Enums::RTYPE::GOLD) return m_goldText.Get();
  return a_type == Enums::RTYPE::TP ? m_tpText.Get() : m_dustText.Get();
}

// --- By rarity ---

int32_t DMOfferSettings::GetIndexFromRarity(int32_t a_listLength, RARITY a_rarity) {
  return std::max(0, a_listLength + static_cast<int32_t>(a_rarity) - 5);
}

template <class T>
static T ByRarity(const std::vector<T>& a_list, RARITY a_rarity, T a_without) {
  const auto length = static_cast<int32_t>(a_list.size());
  return a_list.empty() ? a_without
                        : a_list[static_cast<size_t>(DMOfferSettings::GetIndexFromRarity(length, a_rarity))];
}

static constexpr Color c_white(1, 1, 1, 1);

Color DMOfferSettings::GetDisplayEntryTextColor(RARITY a_rarity) const {
  return ByRarity(m_textRarityColors, a_rarity, c_white);
}
int32_t DMOfferSettings::GetDisplayEntryBackgrounds(RARITY a_rarity) const {
  return ByRarity(m_displayEntryBackgrounds, a_rarity, 0);
}
int32_t DMOfferSettings::GetDisplayEntryCardBackgrounds(RARITY a_rarity) const {
  return ByRarity(m_displayEntryCardBGs, a_rarity, 0);
}
Color DMOfferSettings::GetAnimationGlowColor(RARITY a_rarity) const {
  return ByRarity(m_animationGlowColors, a_rarity, c_white);
}
int32_t DMOfferSettings::GetAlacarteRarityTokenBG(RARITY a_rarity) const {
  return ByRarity(m_alacarteRarityTokenBGs, a_rarity, 0);
}
int32_t DMOfferSettings::GetAlacarteSelectedBackground(RARITY a_rarity) const {
  return ByRarity(m_alacarteSelectedBGTIDs, a_rarity, 0);
}
int32_t DMOfferSettings::GetInventoryItemBG(RARITY a_rarity) const {
  return ByRarity(m_inventoryItemBackgrounds, a_rarity, 0);
}
Color DMOfferSettings::GetInventoryTitleColor(RARITY a_rarity) const {
  return ByRarity(m_inventoryItemTitleColors, a_rarity, c_white);
}
Color DMOfferSettings::GetInventoryGradientColor(RARITY a_rarity) const {
  return ByRarity(m_inventoryItemGradientColors, a_rarity, c_white);
}
int32_t DMOfferSettings::GetMultiBackgroundSprite(RARITY a_rarity) const {
  return ByRarity(m_rarityBackgrounds, a_rarity, 0);
}
int32_t DMOfferSettings::GetTitleBackground(RARITY a_rarity) const {
  return ByRarity(m_titleBGTIDs, a_rarity, 0);
}
int32_t DMOfferSettings::GetOffPanelBackground(RARITY a_rarity) const {
  return ByRarity(m_offPanelBackgrounds, a_rarity, 0);
}
Color DMOfferSettings::GetRaritySubtitleColor(RARITY a_rarity) const {
  return ByRarity(m_raritySubTitleColors, a_rarity, c_white);
}
int32_t DMOfferSettings::GetFXObjects(RARITY a_rarity) const {
  return ByRarity(m_fxObjects, a_rarity, 0);
}
int32_t DMOfferSettings::GetRevealFX(RARITY a_rarity) const {
  return ByRarity(m_revealFX, a_rarity, 0);
}
int32_t DMOfferSettings::GetBurstFX(RARITY a_rarity) const {
  return ByRarity(m_burstFX, a_rarity, 0);
}
int32_t DMOfferSettings::GetTagSprite(RARITY a_rarity) const {
  return ByRarity(m_tagSprites, a_rarity, 0);
}
Color DMOfferSettings::GetLabelColors(RARITY a_rarity) const {
  return ByRarity(m_labelColors, a_rarity, c_white);
}
Color DMOfferSettings::GetSingleOfferBackgroundColor(RARITY a_rarity) const {
  return ByRarity(m_singleOfferBackgroundColors, a_rarity, c_white);
}
Color DMOfferSettings::GetSingleOfferGradientColor(RARITY a_rarity) const {
  return ByRarity(m_singleOfferGradientColors, a_rarity, c_white);
}
Gradient DMOfferSettings::GetFadeFXGradient(RARITY a_rarity) const {
  return ByRarity(m_fadeFXGradients, a_rarity, Gradient());
}

// --- Other appearance settings ---

int32_t DMOfferSettings::GetArtifactIcon(Enums::FACTION a_faction) const {
  const auto index = static_cast<size_t>(static_cast<int32_t>(a_faction) + 1);
  return index < m_artifactIcons.size() ? m_artifactIcons[index] : 0;
}
int32_t DMOfferSettings::GetMultiCardBGSprite(RARITY a_rarity) const {
  if (a_rarity == RARITY::LEGENDARY) return m_multiCardLegendBGSprite;
  return a_rarity == RARITY::EPIC ? m_multiCardEpicBGSprite : 0;
}
Color DMOfferSettings::GetMultiColorForGradient(RARITY a_rarity) const {
  if (a_rarity == RARITY::RARE) return m_backgroundRareGradient;
  if (a_rarity == RARITY::EPIC) return m_backgroundEpicGradient;
  return a_rarity == RARITY::LEGENDARY ? m_backgroundLegendGradient : c_white;
}
Color DMOfferSettings::GetMultiColorForCardGradient(RARITY a_rarity) const {
  if (a_rarity == RARITY::LEGENDARY) return m_multiBGCardLegendGradient;
  return a_rarity == RARITY::EPIC ? m_multiBGCardEpicGradient : c_white;
}
Color DMOfferSettings::GetColorForText(RARITY a_rarity) const {
  return a_rarity == RARITY::EPIC ? m_epicTextColor : m_legendTextColor;
}
Color DMOfferSettings::GetValueGradientColor(PackValue a_value, RARITY a_rarity) const {
  const bool isEpic = a_rarity == RARITY::EPIC;
  if (a_value == PackValue::Bronze) return isEpic ? m_bronzeEpicGradientColor : m_bronzeLegendGradientColor;
  if (a_value == PackValue::Silver) return isEpic ? m_silverEpicGradientColor : m_silverLegendGradientColor;
  return isEpic ? m_goldEpicGradientColor : m_goldLegendGradientColor;
}
int32_t DMOfferSettings::GetMultiItemCardBG(RARITY a_rarity) const {
  return a_rarity == RARITY::EPIC ? m_multiItemEpicBGSprite : m_multiItemLegendBGSprite;
}
int32_t DMOfferSettings::GetGoldTextSize(PackValue a_value) const {
  return a_value == PackValue::Gold ? m_goldAmountTextSize : m_normalAmountTextSize;
}
int32_t DMOfferSettings::GetAlacarteBackground(RARITY a_rarity, bool a_selected) const {
  return a_selected ? GetAlacarteSelectedBackground(a_rarity) : m_alacarteNormalBGTID;
}

}  // namespace qorv
