#include "ui/offers/DMOfferViewMulti.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMOfferUIMulti.h"

namespace qorv {

QORV_DESCRIBE(DMOfferViewMulti) {
  QORV_FIELDS(m_titleText, m_baseUnitDisplay, m_safeDisplayTID, m_goldDisplayTID, m_safeParent, m_goldParent,
              m_viewButton, m_backgroundImage, m_backgroundGradient, m_titleTextOutline, m_titlePanelImage,
              m_descriptionText, m_stickerObject, m_stickerText, m_glowImage);
  QORV_METHODS(OnViewButton);
}

DMOfferViewMulti::DMOfferViewMulti() = default;
DMOfferViewMulti::~DMOfferViewMulti() = default;

void DMOfferViewMulti::Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent, PackValue a_packValue) {
  DMOfferView::Init(std::move(a_item), a_parent);
  const Item* item = m_storeItem->CatalogItem();
  Init(m_storeItem->GetBundleProducts(), a_packValue, DMOfferGroup::GetUIStickerKey(*item).value_or(""));
}

void DMOfferViewMulti::Init(const std::vector<Product>& a_products, PackValue a_packValue,
                            const std::string& a_stickerKey) {
  m_packValue = a_packValue;
  Ref<UnitTemplate> unit;
  Ref<TowerDataTemplate> tower;
  for (const Product& product : a_products) {
    const DMOfferDisplayData data(product);
    int32_t leadAmount = 0;
    if (!unit && !tower) {
      leadAmount = data.GetUnit(unit);
      if (!unit) leadAmount = data.GetTower(tower);
      if ((unit || tower) && m_baseUnitDisplay) m_baseUnitDisplay->Init(data, TokenSize::Large, true);
    }
    std::vector<Ref<SafeTemplate::LootEntry>> tokens;
    data.GetGenericUnitsAndTowers(tokens);
    if (leadAmount < 1 && data.GetSafe() && tokens.empty()) {
      DMDisplayEntry* safe = CreateEntry(m_safeDisplayTID, m_safeParent);
      if (safe) safe->Init(data, TokenSize::Large, false);
    }
    if (const int32_t gold = data.GetTotalGold(false); gold > 0) ShowGold(gold);
  }
  UIUtils::SetActive(m_baseUnitDisplay, unit || tower);
  m_rarity = unit ? unit->Rarity : tower ? tower->m_rarity : Enums::RARITY::EPIC;

  if (m_titleText) {
    m_titleText->SetText(m_storeItem->Title());
    m_titleText->SetColor(m_dmSettings->GetRaritySubtitleColor(m_rarity));
  }
  if (m_descriptionText) {
    m_descriptionText->SetText(m_storeItem->Description());
    m_descriptionText->SetColor(m_dmSettings->GetColorForText(m_rarity));
  }
  SpriteDisplayData::UpdateImage(m_backgroundImage, m_dmSettings->GetMultiItemCardBG(m_rarity));
  SpriteDisplayData::UpdateImage(m_titlePanelImage, m_dmSettings->GetMultiItemCardBG(m_rarity));
  if (m_backgroundGradient) {
    m_backgroundGradient->SetColor(m_dmSettings->GetValueGradientColor(a_packValue, m_rarity));
  }
  UIUtils::SetActive(m_glowImage, a_packValue == PackValue::Gold);
  if (!a_stickerKey.empty()) {
    UIUtils::SetText(m_stickerText, New<LocalizationText>(STICKER_LOCALIZATION_TABLE, a_stickerKey));
  }
  UIUtils::SetActive(m_stickerObject, !a_stickerKey.empty());
}

DMDisplayEntry* DMOfferViewMulti::CreateEntry(int32_t a_tid, const Ref<SceneObject>& a_parent) {
  auto* entry =
      a_tid != 0 && a_parent ? AssetCacher::Get().InstantiateComponent<DMDisplayEntry>(a_tid, a_parent.Get()) : nullptr;
  if (entry) m_displayEntries.emplace_back(entry);
  return entry;
}

void DMOfferViewMulti::ShowGold(int32_t a_amount) {
  DMDisplayEntry* gold = CreateEntry(m_goldDisplayTID, m_goldParent);
  if (!gold) return;
  gold->Init(Enums::RTYPE::GOLD, a_amount, false);
  gold->SetItemNameActive(false);
  if (const int32_t size = m_dmSettings->GetGoldTextSize(m_packValue)) gold->SetAmountTextSize(size);
  gold->ShowExtraGoldImage(m_packValue == PackValue::Gold);
}

void DMOfferViewMulti::OnViewButton() {
  if (auto* screen = dynamic_cast<DMOfferUIMulti*>(m_parent.Get())) screen->CreateDetailView(*m_storeItem, nullptr);
}
void DMOfferViewMulti::LockButtons(bool a_lock) {
  UIUtils::SetInteractive(m_viewButton, !a_lock);
}
void DMOfferViewMulti::AnimateClose() {
  UIUtils::SetTrigger(m_animator, "tExit");
}
void DMOfferViewMulti::Clear() {
  while (!m_displayEntries.empty()) {
    if (m_displayEntries.back()) Destroy(&m_displayEntries.back()->Owner());
    m_displayEntries.pop_back();
  }
}

}  // namespace qorv
