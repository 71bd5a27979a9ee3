// How offers look. A record of the content.
#pragma once

#include <cstdint>
#include <string>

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
  // Where the entry of a rarity stands in a list that ends with the legendary one.
  static int32_t GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity);

 private:
  int32_t m_preDMOfferUITID = 0;
  int32_t m_artifactModelTID = 0;
  Ref<LocalizationText> m_multiOfferBoosterTitle;
};

}  // namespace qorv
