// How offers look. A record of the content.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;

class DMOfferSettings final : public TemplateObject {
  QORV_TYPE(DMOfferSettings, TemplateObject)
 public:
  DMOfferSettings();
  ~DMOfferSettings() override;

  int32_t PreDMOfferUITID() const { return m_preDMOfferUITID; }
  int32_t ArtifactModelTID() const { return m_artifactModelTID; }
  LocalizationText* MultiOfferBoosterTitle() const;
  LocalizationText* GetDMOfferTitleFromSku(const std::string& a_sku) const;  // may be none

  // Tiles with rewards. Template ids; white and 0 without an entry.
  Color GetDisplayEntryTextColor(Enums::RARITY a_rarity) const;
  Color GetAnimationGlowColor(Enums::RARITY a_rarity) const;
  int32_t GetDisplayEntryBackgrounds(Enums::RARITY a_rarity) const;
  int32_t GetDisplayEntryCardBackgrounds(Enums::RARITY a_rarity) const;
  int32_t GetAlacarteRarityTokenBG(Enums::RARITY a_rarity) const;
  LocalizationText* UnitRarityText() const;
  LocalizationText* TowerRarityText() const;
  LocalizationText* TokenText() const;
  LocalizationText* GetArtifactText(Enums::RARITY a_rarity) const;
  LocalizationText* GetCurrencyText(Enums::RTYPE a_type) const;
  int32_t ArtifactSprite() const { return m_artifactSprite; }

  // Where the entry of a rarity stands in a list that ends with the legendary one.
  static int32_t GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity);

 private:
  int32_t m_preDMOfferUITID = 0;
  int32_t m_artifactModelTID = 0;
  Ref<LocalizationText> m_multiOfferBoosterTitle;
  std::vector<Color> m_textRarityColors;
  std::vector<Color> m_animationGlowColors;
  std::vector<int32_t> m_displayEntryBackgrounds;
  std::vector<int32_t> m_displayEntryCardBGs;
  std::vector<int32_t> m_alacarteRarityTokenBGs;
  Ref<LocalizationText> m_unitRarityText;
  Ref<LocalizationText> m_towerRarityText;
  Ref<LocalizationText> m_tokenText;
  int32_t m_artifactSprite = 0;
  Ref<LocalizationText> m_rareArtifactText;
  Ref<LocalizationText> m_epicArtifactText;
  Ref<LocalizationText> m_legendArtifactText;
  Ref<LocalizationText> m_goldText;
  Ref<LocalizationText> m_tpText;
  Ref<LocalizationText> m_dustText;
};

}  // namespace qorv
