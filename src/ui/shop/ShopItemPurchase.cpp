// Part of ShopItemEntry: the details before a purchase, and the purchase itself.
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/login/LoginManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"
#include "store/shop/purchases/QorvDustStoreCrystalSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvDustStoreMeteorSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvTokenPurchaseProcess.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "ui/army/UnitDetailsShopUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeDetailsPopupUI.h"
#include "ui/shop/CurrencyDetailsPopupUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

using RTYPE = Enums::RTYPE;
using ViewCategory = QorvStoreItem::ShopViewCategory;

static RTYPE TypeOf(const QorvStoreItem& a_item) {
  return QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item.CurrencyName());
}
static bool Has(RTYPE a_type, const QorvStoreItem& a_item) {
  const PlayerData* player = PlayerData::Current();
  return player && Decimal(player->Info->GetResourceBalance(a_type)) >= a_item.ActualCost();
}

bool ShopItemEntry::CanAffordItem(const QorvStoreItem& a_item) {
  const TenderType tender = a_item.Currency();
  if (tender != TenderType::Premium && tender != TenderType::Basic) return true;
  return Has(tender == TenderType::Premium ? RTYPE::TP : TypeOf(a_item), a_item);
}
bool ShopItemEntry::CanAffordItem() const {
  return m_item && CanAffordItem(*m_item);
}

static void PromptFor(RTYPE a_type) {
  QorvShopUI* shop = QorvShopUI::Instance();
  if (!shop) return;
  if (a_type == RTYPE::TP) shop->PromptForTPJump();
  if (a_type == RTYPE::DUST) shop->PromptForDustJump();
  if (a_type == RTYPE::GOLD) shop->PromptForGoldJump();
}

// --- Taps ---

// Returns the callback for the buy button of a popup. If the shop has closed or the card has got another item since the
// popup was opened, the callback only closes the popup, and informs the player if the offer has expired.
static std::function<void()> BuyCallback(ShopItemEntry& a_card, int32_t a_popupTID,
                                         void (ShopItemEntry::*a_buy)() = &ShopItemEntry::BuyItem) {
  return [card = Ref<ShopItemEntry>(&a_card), item = Ref<QorvStoreItem>(a_card.StoreItem()), a_popupTID, a_buy] {
    if (card && card->StoreItem() == item.Get()) return (card.Get()->*a_buy)();
    if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(a_popupTID);
    if (item->IsExpired()) QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Store", "NoLongerOnSale"));
  };
}

void ShopItemEntry::OnCurrencyButtonClicked() {
  if (!m_item || m_item->IsFake() || (LoginManager::HasInstance() && LoginManager::Instance()->IsClientOutOfDate())) {
    return;
  }
  const bool isInShop = QorvShopUI::Instance() != nullptr;
  const ViewCategory category = m_item->GetViewCategory();
  if (isInShop && category == ViewCategory::Safe) return ShowBuyDetails();
  if (isInShop && category == ViewCategory::DustStoreMeteor) return ShowMeteorBuyDetails();
  const bool isForSale = m_item->Availability() == Item::Availability::Available;
  if (isForSale && category != ViewCategory::DustStoreMeteor && !CanAffordItem()) {
    return PromptFor(m_item->Currency() == TenderType::Premium ? RTYPE::TP : TypeOf(*m_item));
  }
  if (isInShop && category == ViewCategory::DustStoreCrystal) return ShowCrystalBuyDetails();
  if (isInShop && category == ViewCategory::Resource) return ShowResourceBuyDetails();
  if (isInShop && category == ViewCategory::Token) return ShowTokenBuyDetails();
  BuyItem();
}

// --- Details popups ---

template <class T>
static T* OpenPopup(int32_t a_tid) {
  T* popup = UIManager::HasInstance() ? UIManager::Instance()->OpenUI<T>(a_tid) : nullptr;
  if (popup) popup->Owner().MoveLast();
  return popup;
}

void ShopItemEntry::ShowBuyDetails() {
  auto* item = As<QorvCatalogStoreItem>(m_item.Get());
  if (!item) return;
  SafeTemplate* safe = item->GetSafeTemplate();
  if (!safe) return BuyItem();
  ShowSafe(*safe, TypeOf(*item), item->ActualCost().ToInt32());
}

void ShopItemEntry::ShowMeteorBuyDetails() {
  auto* item = As<QorvDustStoreMeteorSlotItem>(m_item.Get());
  if (!item || !HasRoomForCrystals() || !item->m_safeTemplate) return;
  ShowSafe(*item->m_safeTemplate, item->m_resourceType, item->ActualCost().ToInt32());
  OnPurchaseCompleted();
}

void ShopItemEntry::ShowSafe(SafeTemplate& a_safe, RTYPE a_type, int32_t a_cost) {
  LootAmountsTemplate* amounts = SafeContents::AmountsOf(a_safe);
  const int32_t tid = GameSettings::Screens().SafeDetailsShopPopupTID();
  auto* details = amounts ? OpenPopup<SafeDetailsShopPopupUI>(tid) : nullptr;
  if (!details) return;
  details->InitFromShop(a_safe, *amounts, a_type, a_cost,
                        BuyCallback(*this, tid, &ShopItemEntry::ConfirmPurchaseFromDetails),
                        &ShopItemEntry::CancelPurchaseFromDetails);
  details->SetSoldOut(m_item->Availability() == Item::Availability::NotAvailable);
}

void ShopItemEntry::ShowCrystalBuyDetails() {
  auto* item = As<QorvDustStoreCrystalSlotItem>(m_item.Get());
  if (!item || !item->m_crystalSlotData || !HasRoomForCrystals()) return;
  m_crystalInspectionUI =
      Ref<CrystalInspectionUI>(OpenPopup<CrystalInspectionUI>(GameSettings::Screens().CrystalInspectionTID()));
  if (m_crystalInspectionUI) {
    m_crystalInspectionUI->UpdateWithStoreView(Ref<QorvDustStoreCrystalSlotItem>(item),
                                               BuyCallback(*this, GameSettings::Screens().CrystalInspectionTID()));
  }
}
void ShopItemEntry::ShowResourceBuyDetails() {
  auto* item = As<QorvCatalogStoreItem>(m_item.Get());
  auto* details =
      item ? OpenPopup<CurrencyDetailsPopupUI>(GameSettings::Screens().CurrencyDetailsPopupUITID()) : nullptr;
  if (details)
    details->Init(Ref<QorvCatalogStoreItem>(item),
                  BuyCallback(*this, GameSettings::Screens().CurrencyDetailsPopupUITID()));
}
void ShopItemEntry::ShowTokenBuyDetails() {
  auto* item = As<QorvTokenStoreItem>(m_item.Get());
  if (!item) return BuyItem();  // a pack of tokens from the catalog
  auto* details = OpenPopup<UnitDetailsShopUI>(GameSettings::Screens().UnitDetailsShopUITID());
  if (details)
    details->RefreshView(Ref<QorvTokenStoreItem>(item),
                         BuyCallback(*this, GameSettings::Screens().UnitDetailsShopUITID()));
}

bool ShopItemEntry::HasRoomForCrystals() const {
  const CrystalInventory* crystals = CrystalServices::Inventory();
  if (!crystals || !crystals->IsBeyondCapacity()) return true;
  HUDFloatyTxt::EmitFloatyTextFromObject(Ref<LocalizationText>(LocSettings::Current().ArtifactInventoryFull()),
                                         &Owner(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  return false;
}

void ShopItemEntry::CancelPurchaseFromDetails() {
  if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(GameSettings::Screens().SafeDetailsShopPopupTID());
}

void ShopItemEntry::ConfirmPurchaseFromDetails() {
  RTYPE missing = RTYPE::NONE;
  if (auto* item = As<QorvCatalogStoreItem>(m_item.Get())) {
    if (!CanAffordItem()) missing = item->Currency() == TenderType::Premium ? RTYPE::TP : TypeOf(*item);
    if (missing == RTYPE::NONE) {
      BlockClicks();
      BuyItem();
    }
  } else if (As<QorvTokenStoreItem>(m_item.Get())) {
    BuyItem();
  } else if (auto* meteor = As<QorvDustStoreMeteorSlotItem>(m_item.Get())) {
    if (meteor->m_resourceType != RTYPE::NONE && !Has(meteor->m_resourceType, *meteor)) {
      missing = meteor->m_resourceType;
    } else {
      BlockClicks();
      BuyMeteor(*meteor);
    }
  }
  CancelPurchaseFromDetails();
  if (missing != RTYPE::NONE) PromptFor(missing);
}

void ShopItemEntry::BlockClicks() {
  if (QorvShopUI* shop = QorvShopUI::Instance()) shop->BlockClicks();
}

// --- Purchase ---

void ShopItemEntry::BuyItem() {
  if (auto* item = As<QorvCatalogStoreItem>(m_item.Get())) return BuyCatalogItem(*item);
  if (auto* tokens = As<QorvTokenStoreItem>(m_item.Get())) return BuyToken(*tokens);
  if (auto* crystal = As<QorvDustStoreCrystalSlotItem>(m_item.Get())) BuyDustCrystal(*crystal);
}

static void Queue(Ref<QorvShopProcess> a_process) {
  QorvStoreManager::Get().ProcessQueue().EnqueueProcess(std::move(a_process));
}
// Wraps a_step in a callback that does nothing if the card was destroyed during the purchase.
static std::function<void()> Later(ShopItemEntry& a_card, void (ShopItemEntry::*a_step)()) {
  return [card = Ref<ShopItemEntry>(&a_card), a_step] {
    if (card) (card.Get()->*a_step)();
  };
}
static std::function<void(bool, LootBundle&)> DisplayStart(const QorvStoreItem& a_item) {
  return [shop = Ref<QorvShopUI>(QorvShopUI::Instance()), title = a_item.Title()](bool a_isSafe, LootBundle& a_bundle) {
    if (!shop) return;
    shop->OnRewardsDisplayed(a_isSafe, a_bundle);
    if (!a_isSafe && a_bundle.IsStored()) shop->ShowBundlePurchasedUI(title);
  };
}
static std::function<void()> DisplayEnd() {
  return [shop = Ref<QorvShopUI>(QorvShopUI::Instance())] {
    if (shop) shop->ClosedCrateRewardsCallback();
  };
}

void ShopItemEntry::BuyCatalogItem(QorvCatalogStoreItem& a_item) {
  QorvShopUI* shop = QorvShopUI::Instance();
  if (!shop || !shop->SetupBuy(&a_item)) return;
  Queue(New<QorvCatalogPurchaseProcess>(
      Ref<QorvCatalogStoreItem>(&a_item), [] { OnPurchaseComplete.Raise(); }, this, DisplayStart(a_item),
      DisplayEnd()));
}

// Missions count the tap, even if no purchase starts.
void ShopItemEntry::BuyToken(QorvTokenStoreItem& a_item) {
  TellMissions({New<MissionBuyTokenData>()}, ToldTo::Missions);
  ServerActionManager::SendAction(New<BuyTokenAction>());
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->TriggerDidiCelebrate();
  QorvShopUI* shop = QorvShopUI::Instance();
  if (shop && shop->SetupBuy(&a_item)) {
    Queue(New<QorvTokenPurchaseProcess>(Ref<QorvTokenStoreItem>(&a_item), [item = Ref<QorvTokenStoreItem>(&a_item)] {
      item->UpdateHudWithPendingResourceChange();
      OnPurchaseComplete.Raise();
    }));
  }
  Refresh();
  OnTokenPurchased.Raise();
}

void ShopItemEntry::BuyMeteor(QorvDustStoreMeteorSlotItem& a_item) {
  QorvShopUI* shop = QorvShopUI::Instance();
  if (!shop || !shop->SetupBuy(&a_item)) return;
  Queue(New<QorvDustStoreMeteorSlotPurchaseProcess>(Ref<QorvDustStoreMeteorSlotItem>(&a_item),
                                                    Later(*this, &ShopItemEntry::Refresh), this, DisplayStart(a_item),
                                                    DisplayEnd()));
}

void ShopItemEntry::BuyDustCrystal(QorvDustStoreCrystalSlotItem& a_item) {
  if (!HasRoomForCrystals()) return;
  QorvShopUI* shop = QorvShopUI::Instance();
  if (shop && shop->SetupBuy(&a_item)) {
    Queue(New<QorvDustStoreCrystalSlotPurchaseProcess>(Ref<QorvDustStoreCrystalSlotItem>(&a_item),
                                                       Later(*this, &ShopItemEntry::Refresh), this));
  }
  Refresh();
}

// --- Reveal of a purchased crystal ---

void ShopItemEntry::TriggerCrystalRevealStart() {
  m_playingCrystalBuyAnim = true;
  UIUtils::SetActive(m_soldOutObject, false);
}
void ShopItemEntry::TriggerCrystalRevealSuccess(const CrystalAttributeData& a_data) {
  const CrystalInventory* crystals = CrystalServices::Inventory();
  CrystalInstance* crystal = crystals ? crystals->GetNewCrystalWithAttributeData(&a_data) : nullptr;
  if (m_crystalInspectionUI && crystal) m_crystalInspectionUI->CrystalPurchaseSuccess(crystal);
}

}  // namespace qorv
