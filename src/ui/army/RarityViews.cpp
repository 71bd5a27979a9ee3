#include "ui/army/RarityViews.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(RarityCollection) {
  QORV_FIELDS(m_starter, m_common, m_rare, m_epic, m_legendary, m_rarity);
}

void RarityCollection::SetRarity(Enums::RARITY a_rarity) {
  m_rarity = a_rarity;
  UpdateRarityVisibility();
}

void RarityCollection::UpdateRarityVisibility() {
  auto rarity = Enums::RARITY::STARTER;
  for (const auto* objects : {&m_starter, &m_common, &m_rare, &m_epic, &m_legendary}) {
    for (const Ref<SceneObject>& object : *objects) UIUtils::SetActive(object, m_rarity == rarity);
    rarity = Enums::RARITY(int32_t(rarity) + 1);
  }
}

QORV_DESCRIBE(RarityImageSwitcher) {
  QORV_FIELDS(m_image);
  QORV_METHODS(Animator_SetRarityImage);
}

void RarityImageSwitcher::Animator_SetRarityImage(int32_t a_rarity) {
  const Ref<QVImage> image = m_image ? m_image : Ref<QVImage>(Owner().Get<QVImage>());
  SpriteDisplayData::UpdateImage(image, GameSettings::Tokens().GetRarityImage(a_rarity));
}

QORV_DESCRIBE(TokenRewardEntry) {
  QORV_FIELDS(m_rarityImage, m_tokenImage, m_titleText, m_quantityText);
}

void TokenRewardEntry::InitUnit(UnitTemplate* a_unit, LocalizationText* a_text, int32_t a_quantity) {
  if (a_unit) ShowToken(a_unit->GetInspectionIcon(), a_unit->Rarity);
  ShowTexts(a_text, a_quantity);
}
void TokenRewardEntry::InitTower(TowerDataTemplate* a_tower, LocalizationText* a_text, int32_t a_quantity) {
  if (a_tower) ShowToken(a_tower->GetInspectionIcon(), a_tower->m_rarity);
  ShowTexts(a_text, a_quantity);
}
void TokenRewardEntry::ShowToken(int32_t a_icon, Enums::RARITY a_rarity) {
  SpriteDisplayData::UpdateImage(m_tokenImage, a_icon);
  SpriteDisplayData::UpdateImage(m_rarityImage, GameSettings::Game().GetGenericTokenIcon(TokenSize::Large, a_rarity));
}
void TokenRewardEntry::ShowTexts(LocalizationText* a_text, int32_t a_quantity) {
  UIUtils::SetText(m_titleText, a_text);
  LocSettings::Current().SetAsMultipleText(m_quantityText, a_quantity);
}

void TokenRewardEntry::SetQuantityActive(bool a_active) {
  UIUtils::SetActive(m_quantityText, a_active);
}
void TokenRewardEntry::SetItemNameActive(bool a_active) {
  UIUtils::SetActive(m_titleText, a_active);
}

}  // namespace qorv
