#include "ui/shop/AcceleratorPopupUI.h"

#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "store/catalog/Item.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/EventBoosterPurchase.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(AcceleratorPopupUI) {
  QORV_FIELDS(m_canvasGroup, m_acceleratorTitleText, m_acceleratorDescriptionText, m_acceleratorCostText,
              m_acceleratorCostIcon, m_acceleratorPopupBuyButton);
  QORV_METHODS(OnPurchaseAcceleratorConfirmButtonClicked);
}

constexpr const char* m_bPurchasedAnimationParam = "bPurchased";

AcceleratorPopupUI::AcceleratorPopupUI() = default;
AcceleratorPopupUI::~AcceleratorPopupUI() = default;

void AcceleratorPopupUI::OnCreated() {
  Super::OnCreated();
  QorvShopUI::OnStoreOpen.AddWhileRunning(this, &AcceleratorPopupUI::OnStoreOpen);
  QorvShopUI::OnStoreClose.AddWhileRunning(this, &AcceleratorPopupUI::OnStoreClose);
}

// The popup would be visible behind QorvShopUI, whose background is translucent.
void AcceleratorPopupUI::ShowContent(bool a_show) {
  for (int i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i)->SetActive(a_show);
}

void AcceleratorPopupUI::Init(const Ref<QorvEventBooster>& a_booster, std::function<void()> a_onPurchaseSuccess) {
  m_booster = a_booster;
  m_onPurchaseSuccessCallback = std::move(a_onPurchaseSuccess);
  if (m_canvasGroup) m_canvasGroup->SetInteractive(true);
  m_canPurchase = false;  // until the price is known
  SetPurchaseButtonInteractable(false);
  UIUtils::SetActive(m_acceleratorCostText, false);
  UIUtils::SetActive(m_acceleratorCostIcon, false);
  if (!m_booster) return;
  UIUtils::SetText(m_acceleratorTitleText, m_booster->m_displayName);
  UIUtils::SetText(m_acceleratorDescriptionText, m_booster->m_description);
  const auto onItem = [self = Ref<AcceleratorPopupUI>(this)](Item* a_item) {
    if (self && a_item) self->Show(*a_item);
  };
  QorvStoreManager::Get().GetSpecificCatalogItemBundle(m_booster->m_bundleSKU, onItem);
}

void AcceleratorPopupUI::Show(const Item& a_item) {
  if (m_price && *m_price != a_item.sale) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Store", "Changed"));
  }
  m_price = a_item.sale;
  const std::string price = a_item.costStr().empty() ? a_item.sale.ToText() : a_item.costStr();
  UIUtils::SetMadlibArgs(m_acceleratorCostText, "NUM", Value(price), true);
  UIUtils::SetActive(m_acceleratorCostText, true);
  const Enums::RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item.currencyType);
  UIUtils::SetActive(m_acceleratorCostIcon, type != Enums::RTYPE::NONE);
  SpriteDisplayData::UpdateImage(m_acceleratorCostIcon, GameSettings::Resources().GetResourceIcon(type, true));
  m_canPurchase = true;
  SetPurchaseButtonInteractable(true);
}

void AcceleratorPopupUI::OnPurchaseAcceleratorConfirmButtonClicked() {
  if (!m_booster) return;
  if (m_canvasGroup) m_canvasGroup->SetInteractive(false);
  m_canPurchase = false;
  SetPurchaseButtonInteractable(false);
  const Ref<AcceleratorPopupUI> self(this);
  const auto onPurchased = [self, done = m_onPurchaseSuccessCallback] {
    if (done) done();
    if (self) self->OnPurchased();
  };
  const auto onChanged = [self] {
    if (self) self->Init(self->m_booster, self->m_onPurchaseSuccessCallback);
  };
  PurchaseBooster(*m_booster, onPurchased, m_price, onChanged);
}

void AcceleratorPopupUI::OnPurchased() {
  if (m_baseAnimator) m_baseAnimator->Set(m_bPurchasedAnimationParam, true);
  if (!IsClosing()) BackButtonClicked();
}

// Releases the callback, which may own the screen that owns this popup (reference cycle).
void AcceleratorPopupUI::OnDestroyed() {
  m_onPurchaseSuccessCallback = nullptr;
  Super::OnDestroyed();
}

void AcceleratorPopupUI::SetPurchaseButtonInteractable(bool a_interactable) {
  UIUtils::SetInteractive(m_acceleratorPopupBuyButton, a_interactable && m_canPurchase);
}

}  // namespace qorv
