#include "ui/offers/DMPreOfferTagUI.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(DMPreOfferTagUI) {
  QORV_FIELDS(m_text, m_background, m_glowImage, m_labelOutline, m_shadowOutline);
}

DMPreOfferTagUI::DMPreOfferTagUI() = default;
DMPreOfferTagUI::~DMPreOfferTagUI() = default;

void DMPreOfferTagUI::Init(const std::string& a_text, Enums::RARITY a_rarity) {
  Owner().SetActive(true);
  const Ref<DMOfferSettings> settings = DMOfferSettings::Current();
  UIUtils::SetMadlibArgs(m_text, LocSettings::GENERIC_MESSAGE_MADLIB, a_text, true);
  SpriteDisplayData::UpdateImage(m_background, settings->GetTagSprite(a_rarity));
  SpriteDisplayData::UpdateImage(m_glowImage, settings->GetTagSprite(a_rarity));
  for (const Ref<Shadow>& outline : {m_labelOutline, m_shadowOutline}) {
    if (outline) outline->SetColor(settings->GetLabelColors(a_rarity));
  }
}

}  // namespace qorv
