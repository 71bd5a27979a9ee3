#include "ui/army/UnitDetailsShopUI.h"

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "ui/army/ArmyToken.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(UnitDetailsShopUI) {
  QORV_FIELDS(m_buyButtonText, m_buyButtonIcon, m_buyButton, m_soldOutObject, m_maxLevelObject,
              m_upgradeAvailableObject);
  QORV_METHODS(OnBuyButton);
}

UnitDetailsShopUI::UnitDetailsShopUI() = default;
UnitDetailsShopUI::~UnitDetailsShopUI() = default;

void UnitDetailsShopUI::OnCreated() {
  ShopItemEntry::OnTokenPurchased.AddWhileRunning(this, &UnitDetailsShopUI::OnTokenPurchased);
  ShopItemEntry::OnPurchaseComplete.AddWhileRunning(this, &UnitDetailsShopUI::OnTokenPurchased);
}
void UnitDetailsShopUI::OnEnabled() {
  Super::OnEnabled();
  SkipUIRendererCleanup = true;  // the shop below still displays the portrait
}
void UnitDetailsShopUI::OnTokenPurchased() {
  RefreshView(m_storeItem, m_buyCallback);
}

void UnitDetailsShopUI::RefreshView(Ref<QorvTokenStoreItem> a_storeItem, std::function<void()> a_buyCallback) {
  m_storeItem = std::move(a_storeItem);
  m_buyCallback = std::move(a_buyCallback);
  if (!m_storeItem) return;
  SetUpBuyButton();

  Progress progress = ShowOffered();
  progress.held += m_storeItem->PendingPurchaseCount;
  const float share =
      progress.needed == 0 ? 0 : static_cast<float>(progress.held) / static_cast<float>(progress.needed);
  UIUtils::SetActive(m_upgradeAvailableObject, share >= 1);
  const LocSettings& texts = LocSettings::Current();
  if (progress.isOwned) {
    // ShowOffered may have started this routine with other values. The one that is started last wins.
    Start(UpdateUpgradeStatus(progress.held, progress.needed, 0, true, 0));
  } else {
    texts.SetAsNumberOutOfNumber(m_tokensProgressBarText, progress.held, progress.needed);
    m_tokensProgressBarFill->SetFillAmount(progress.needed < 1 ? 0 : share);
  }

  const QorvUISettings& settings = GameSettings::Screens();
  UIUtils::SetActive(m_maxLevelObject, m_storeItem->AtMaxCapacity());
  if (m_storeItem->AtMaxCapacity()) {
    UIUtils::SetText(m_tokensProgressBarText, settings.MaxTokenText());
    UIUtils::SetActive(m_buyButton, false);
    UIUtils::SetActive(m_soldOutObject, false);
  }
  m_tokensProgressBarFill->SetColor(Color(progress.needed < 1                         ? settings.XPBarMaxedColor()
                                          : m_tokensProgressBarFill->FillAmount() < 1 ? settings.XPBarNormalColor()
                                                                                      : settings.XPBarFullColor()));
}

void UnitDetailsShopUI::SetUpBuyButton() {
  const bool isReal = m_storeItem->Currency() == TenderType::Real;
  if (auto* price = As<Label>(m_buyButtonText.Get())) {
    price->SetText(isReal ? m_storeItem->CostStr() : m_storeItem->ActualCost().ToText());
  }
  UIUtils::SetActive(m_buyButtonIcon, !isReal);
  const RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(m_storeItem->CurrencyName());
  if (type != RTYPE::NONE) {
    SpriteDisplayData::UpdateImage(m_buyButtonIcon, GameSettings::Resources().GetResourceIcon(type, true));
  }
  // While a purchase is pending, the button remains visible but is disabled.
  const Item::Availability availability = m_storeItem->Availability();
  const bool isSoldOut = availability == Item::Availability::NotAvailable;
  UIUtils::SetActive(m_buyButton, !isSoldOut);
  UIUtils::SetInteractive(m_buyButton, availability == Item::Availability::Available);
  UIUtils::SetActive(m_soldOutObject, isSoldOut);
}

UnitDetailsShopUI::Progress UnitDetailsShopUI::ShowOffered() {
  const TownInstance* town = Current::PlayerTown();
  auto* tower = dynamic_cast<TowerDataTemplate*>(m_storeItem->ResourceObject());
  auto* unit = dynamic_cast<UnitTemplate*>(m_storeItem->ResourceObject());
  if (!town || (!tower && !unit)) return {};
  const bool isDisplayed = tower ? DisplayedTower() == tower : DisplayedUnit() == unit;
  const bool isOwned = tower ? town->Data->GetTowerDataByID(tower->TemplateID) != nullptr
                             : town->Data->GetCitizenDataByID(unit->UnitTemplateID) != nullptr;
  // Displaying it again after each purchase would restart the portrait and select the first tab.
  if (!isDisplayed || Displayed().IsOwned() != isOwned) tower ? DisplayAsOwned(*tower) : DisplayAsOwned(*unit);
  const ArmyToken shown = Displayed();
  return {shown.Held(), shown.Needed(), shown.IsOwned()};
}

void UnitDetailsShopUI::OnBuyButton() {
  if (!m_storeItem) return;
  const TenderType tender = m_storeItem->Currency();
  const bool canPay = ShopItemEntry::CanAffordItem(*m_storeItem);
  if (canPay || (tender != TenderType::Basic && tender != TenderType::Premium)) {
    if (const auto buy = m_buyCallback) buy();
    return;
  }
  QorvShopUI* shop = QorvShopUI::Instance();
  if (!shop) return;
  const RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(m_storeItem->CurrencyName());
  if (tender == TenderType::Premium) {
    shop->PromptForTPJump();
  } else if (type == RTYPE::DUST) {
    shop->PromptForDustJump();
  } else if (type == RTYPE::GOLD) {
    shop->PromptForGoldJump();
  }
}

}  // namespace qorv
