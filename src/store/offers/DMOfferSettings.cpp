#include "store/offers/DMOfferSettings.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(DMOfferSettings) {
  type.Add("m_preDMOfferUITID", &Self::m_preDMOfferUITID);
  type.Add("m_artifactModelTID", &Self::m_artifactModelTID);
  type.Add("m_multiOfferBoosterTitle", &Self::m_multiOfferBoosterTitle);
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

}  // namespace qorv
