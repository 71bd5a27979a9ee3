#include "ui/shop/CurrencyDetailsPopupUI.h"

#include "engine/screen/Picture.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "store/catalog/ImageCache.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"

namespace qorv {

using RTYPE = Enums::RTYPE;

QORV_DESCRIBE(CurrencyDetailsPopupUI) {
  QORV_FIELDS(m_bundleImage, m_goodsImage, m_bundleNameText, m_currencyNameText, m_currencyIcon, m_currencyAmountText,
              m_buyButtonAmountText, m_buyButtonIcon);
  QORV_METHODS(OnBuyButton, OnCloseButton);
}

CurrencyDetailsPopupUI::CurrencyDetailsPopupUI() = default;
CurrencyDetailsPopupUI::~CurrencyDetailsPopupUI() = default;

static void SetText(const Ref<Visual>& a_label, const Value& a_text) {
  UIUtils::SetMadlibArgs(a_label, LocSettings::GENERIC_MESSAGE_MADLIB, a_text, true);
}

RTYPE CurrencyDetailsPopupUI::TypeOf(const QorvCatalogStoreItem& a_item) {
  for (const Product& product : a_item.GetBundleProducts()) {
    const DMOfferDisplayData data(product);
    if (data.GetTotalGold(false) > 0) return RTYPE::GOLD;
    if (data.GetTotalDust(false) > 0) return RTYPE::DUST;
    if (data.GetTotalTP(false) >= 1) return RTYPE::TP;
  }
  return RTYPE::NONE;
}

void CurrencyDetailsPopupUI::Init(Ref<QorvCatalogStoreItem> a_storeItem, std::function<void()> a_buyCallback) {
  m_storeItem = std::move(a_storeItem);
  m_buyCallback = std::move(a_buyCallback);
  m_currencyType = TypeOf(*m_storeItem);
  SetText(m_bundleNameText, Value(m_storeItem->Title()));
  SpriteDisplayData::UpdateImage(m_currencyIcon, GameSettings::Resources().GetResourceIcon(m_currencyType, true));
  const Ref<DMOfferSettings> texts = DMOfferSettings::Current();
  UIUtils::SetText(m_currencyNameText, Ref<LocalizationText>(m_currencyType == RTYPE::GOLD   ? texts->GoldText()
                                                             : m_currencyType == RTYPE::DUST ? texts->DustText()
                                                                                             : texts->TPText()));
  SetText(m_currencyAmountText, Value(m_storeItem->Description()));
  ShowPrice();
  ShowPicture();
}

void CurrencyDetailsPopupUI::ShowPrice() {
  const bool isReal = m_storeItem->Currency() == TenderType::Real;
  SetText(m_buyButtonAmountText, Value(isReal ? m_storeItem->CostStr() : m_storeItem->ActualCost().ToText()));
  UIUtils::SetActive(m_buyButtonIcon, !isReal);
  const RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(m_storeItem->CurrencyName());
  if (type == RTYPE::NONE) return;
  SpriteDisplayData::UpdateImage(m_buyButtonIcon, GameSettings::Resources().GetResourceIcon(type, true));
}

void CurrencyDetailsPopupUI::ShowPicture() {
  UIUtils::SetActive(m_bundleImage, false);
  UIUtils::SetActive(m_goodsImage, true);
  SpriteDisplayData::UpdateImage(m_goodsImage, GameSettings::Resources().GetResourceIcon(m_currencyType, false));
  Item* item = m_storeItem->CatalogItem();
  if (!item) return;
  if (item->icon()) return ShowDownloaded(item->icon());
  if (item->imagePath.empty()) return;
  if (const Ref<Texture> earlier = ImageCache::InMemory(item->imagePath)) ShowDownloaded(earlier);
  item->LoadImage([self = Ref(this), shown = m_storeItem](const Ref<Texture>& a_texture) {
    if (self && a_texture && self->m_storeItem == shown) self->ShowDownloaded(a_texture);
  });
}
void CurrencyDetailsPopupUI::ShowDownloaded(const Ref<Texture>& a_texture) {
  if (!m_bundleImage) return;
  m_bundleImage->SetTexture(a_texture);
  UIUtils::SetActive(m_bundleImage, true);
  UIUtils::SetActive(m_goodsImage, false);
}

void CurrencyDetailsPopupUI::OnBuyButton() {
  if (IsClosing()) return;
  if (const auto buy = m_buyCallback) buy();
  BaseClose(true);
}

}  // namespace qorv
