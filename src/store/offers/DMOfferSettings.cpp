#include "store/offers/DMOfferSettings.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(DMOfferSettings) {
  QORV_FIELDS(m_preDMOfferUITID, m_artifactModelTID, m_multiOfferBoosterTitle, m_textRarityColors,
              m_animationGlowColors, m_displayEntryBackgrounds, m_displayEntryCardBGs, m_alacarteRarityTokenBGs,
              m_unitRarityText, m_towerRarityText, m_tokenText, m_artifactSprite, m_rareArtifactText,
              m_epicArtifactText, m_legendArtifactText, m_goldText, m_tpText, m_dustText);
}

DMOfferSettings::DMOfferSettings() = default;
DMOfferSettings::~DMOfferSettings() = default;

LocalizationText* DMOfferSettings::MultiOfferBoosterTitle() const {
  return m_multiOfferBoosterTitle.Get();
}

LocalizationText* DMOfferSettings::GetDMOfferTitleFromSku(const std::string& /*a_sku*/) const {
  return nullptr;
}

int32_t DMOfferSettings::GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity) {
  return std::max(0, a_listLength + static_cast<int32_t>(a_rarity) - 5);
}

template <class T>
static T ByRarity(const std::vector<T>& a_list, Enums::RARITY a_rarity, T a_without) {
  const auto length = static_cast<int32_t>(a_list.size());
  return a_list.empty() ? a_without
                        : a_list[static_cast<size_t>(DMOfferSettings::GetIndexFromRarity(length, a_rarity))];
}
Color DMOfferSettings::GetDisplayEntryTextColor(Enums::RARITY a_rarity) const {
  return ByRarity(m_textRarityColors, a_rarity, Color(1, 1, 1, 1));
}
Color DMOfferSettings::GetAnimationGlowColor(Enums::RARITY a_rarity) const {
  return ByRarity(m_animationGlowColors, a_rarity, Color(1, 1, 1, 1));
}
int32_t DMOfferSettings::GetDisplayEntryBackgrounds(Enums::RARITY a_rarity) const {
  return ByRarity(m_displayEntryBackgrounds, a_rarity, 0);
}
int32_t DMOfferSettings::GetDisplayEntryCardBackgrounds(Enums::RARITY a_rarity) const {
  return ByRarity(m_displayEntryCardBGs, a_rarity, 0);
}
int32_t DMOfferSettings::GetAlacarteRarityTokenBG(Enums::RARITY a_rarity) const {
  return ByRarity(m_alacarteRarityTokenBGs, a_rarity, 0);
}
LocalizationText* DMOfferSettings::UnitRarityText() const {
  return m_unitRarityText.Get();
}
LocalizationText* DMOfferSettings::TowerRarityText() const {
  return m_towerRarityText.Get();
}
LocalizationText* DMOfferSettings::TokenText() const {
  return m_tokenText.Get();
}
LocalizationText* DMOfferSettings::GetArtifactText(Enums::RARITY a_rarity) const {
  if (a_rarity == Enums::RARITY::RARE) return m_rareArtifactText.Get();
  return a_rarity == Enums::RARITY::EPIC ? m_epicArtifactText.Get() : m_legendArtifactText.Get();
}
LocalizationText* DMOfferSettings::GetCurrencyText(Enums::RTYPE a_type) const {
  if (a_type == Enums::RTYPE::GOLD) return m_goldText.Get();
  return a_type == Enums::RTYPE::TP ? m_tpText.Get() : m_dustText.Get();
}

}  // namespace qorv
