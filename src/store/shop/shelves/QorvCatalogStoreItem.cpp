/*
 * Turns a catalog item or an offer group into a shop item and follows its purchase to the end. Buy
 * hands a completed response to ReportPurchaseSuccess, which waits for the loot bundle if there is
 * one. If the goods arrive, ReportPrice settles the payment with the server; otherwise
 * ReportMissingGoods decides between a refund and goods that are still owed. The player's data can
 * be replaced between these steps, so the payer is remembered and compared with the current player
 * before a balance changes.
 */
#include "store/shop/shelves/QorvCatalogStoreItem.h"

#include <algorithm>

#include "analytics/marketing/QSMarketingManager.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/Account.h"
#include "net/TimeUtility.h"
#include "net/ports/MessageBoxPort.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/ClientPort.h"
#include "store/catalog/Catalog.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/CrateCreator.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogStoreItem) {}
QORV_DESCRIBE(QorvCatalogBundleItem) {}

Event<> QorvCatalogStoreItem::OnDecrementResource;

// No text means no expiration. Otherwise the text holds milliseconds since EPOCH_START, so
// "86400000" is one day after it. Text that is not a number gives an end 33 days from now.
static std::optional<DateTime> ExpirationOf(const Item* a_item) {
  if (!a_item || a_item->expireTime.empty()) return std::nullopt;
  int64_t milliseconds = 0;
  if (!TryParse(a_item->expireTime, milliseconds)) return Clock::Utc() + TimeSpan::FromDays(33);
  return TimeUtility::EPOCH_START + TimeSpan::FromMilliseconds(static_cast<double>(milliseconds));
}

QorvCatalogStoreItem::QorvCatalogStoreItem(Ref<Item> a_item, bool a_isFake)
    : m_item(std::move(a_item)), m_isFake(a_isFake) {
  m_expiration = ExpirationOf(m_item.Get());
  // Count() reads m_item, so it works only after the initializer list has run. Exactly one product
  // makes an instant purchase; an item with none or with two is a bundle.
  IsInstabuy = Count() == 1;
  IsBundle = !IsInstabuy;
}
QorvCatalogStoreItem::~QorvCatalogStoreItem() = default;

// An item that has left the catalog keeps its last version, so title and price can still be
// displayed, while m_isGone makes Availability() refuse it. The flag is cleared if a later refresh
// finds the SKU again.
void QorvCatalogStoreItem::RefreshCatalogItem() {
  const Ref<Item> fresh(Catalog::Get().GetItem(Sku()));
  m_isGone = !fresh;
  if (fresh) m_item = fresh;
}

// --- Display data ---

bool QorvCatalogStoreItem::LooksLike(const QorvStoreItem& a_other) const {
  // The types must be identical, which also makes the cast below valid.
  if (&a_other.Type() != &Type()) return false;
  const auto& other = static_cast<const QorvCatalogStoreItem&>(a_other);
  return m_item == other.m_item && m_isGone == other.m_isGone && m_isFake == other.m_isFake;
}

Item::Availability QorvCatalogStoreItem::Availability() const {
  if (!m_item || m_isGone) return Item::Availability::NotAvailable;
  const Item::Availability availability = m_item->availability();
  // The catalog's answer is final unless it is Available and the item is an offer. Only offers are
  // also checked for an earlier purchase and for their expiration.
  if (availability != Item::Availability::Available || !m_item->offer) return availability;
  const PlayerData* player = PlayerData::Current();
  const bool isBought = player && player->Info->OfferPurchaseData &&
                        player->Info->OfferPurchaseData->HasPurchased(m_item->sku, m_item->expireTime);
  return isBought || IsExpired() ? Item::Availability::NotAvailable : Item::Availability::Available;
}

const std::vector<Product>& QorvCatalogStoreItem::GetBundleProducts() const {
  // The method returns a reference, so the empty list must outlive the call. A list from m_item
  // belongs to that version of the item and should not be kept across RefreshCatalogItem.
  static const std::vector<Product> c_none;
  return m_item ? m_item->products : c_none;
}
std::string QorvCatalogStoreItem::GetFirstProductSku() const {
  return GetBundleProducts().empty() ? "" : GetBundleProducts()[0].itemId;
}

// Items that contain several types of goods or several safes are bundles.
QorvStoreItem::ShopViewCategory QorvCatalogStoreItem::GetViewCategory() const {
  using enum ShopViewCategory;
  ShopViewCategory category = None;
  for (const Product& product : GetBundleProducts()) {
    const IItemDisplayProvider* goods = GetProductItemDisplayProvider(product);
    if (!goods) continue;
    const ShopViewCategory next = goods->ShopViewCategory();
    // A Safe followed by any other displayable product gives Bundle, even by a second Safe. Two
    // products of another equal category keep that category. Products without a display provider
    // don't count, and if none has one, the result is None.
    if (next == Bundle || category == Safe || (category != None && category != next)) return Bundle;
    category = next;
  }
  return category;
}

SafeTemplate* QorvCatalogStoreItem::GetSafeTemplate() const {
  for (const Product& product : GetBundleProducts()) {
    const auto* creator = Factory::ItemFactory().GetCreator<CrateCreator>(product.itemId);
    if (SafeTemplate* safe = creator ? SafeManager::Find(creator->CrateID()) : nullptr) return safe;
  }
  return nullptr;
}

// --- Purchase ---

void QorvCatalogStoreItem::Buy(const Purchasing::Callback& a_callback) {
  // Keeps the item alive until the response arrives, even if the shop drops it meanwhile.
  const Ref<QorvCatalogStoreItem> self(this);
  Purchasing::Purchase(Sku(), [self, a_callback](const Purchasing::Response& a_response) {
    Guarded(self.Get(), "reporting a purchase", [&] {
      if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->RecordPurchase(a_response);
      self->ReportPurchaseSuccess(a_response);
    });
    // Runs after the reporting has started, but the loot bundle may still be unfinished at this
    // point.
    if (a_callback) a_callback(a_response);
  });
}

// Waits for the goods before the purchase is reported, because the game server may reject them.
void QorvCatalogStoreItem::ReportPurchaseSuccess(const Purchasing::Response& a_response) {
  if (a_response.State != Purchasing::State::Completed || a_response.ResponseCode != 0) return;
  const Ref<LootBundle> bundle(QorvStoreManager::Get().ActiveLootBundle());
  // If the player's data is reloaded meanwhile, it already contains the balance after the payment.
  const Ref<PlayerData> payer(PlayerData::Current());
  // Without a loot bundle there is nothing to wait for, so the price is reported at once.
  if (!bundle) {
    NoteBought(*a_response.Item);
    ReportPrice(payer);
    return;
  }
  // The bundle is captured as a plain pointer, because a Ref inside a callback that the bundle
  // stores would keep the bundle alive through itself.
  bundle->CallWhenFinished([self = Ref<QorvCatalogStoreItem>(this), payer, bundle = bundle.Get(),
                            item = a_response.Item, account = Account::Number()] {
    // After a change of account, neither a payment nor a refund may reach the new player.
    if (Account::HasChangedSince(account)) return;
    if (bundle->HasGoods()) {
      NoteBought(*item);
      self->ReportPrice(payer);
    } else {
      self->ReportMissingGoods(payer, *item, bundle->IsAnswered());
    }
  });
}

void QorvCatalogStoreItem::NoteBought(const Item& a_item) {
  if (a_item.offer) DMOfferManager::Get().ItemPurchased(a_item);
}

void QorvCatalogStoreItem::ReportPrice(const Ref<PlayerData>& a_payer) const {
  const auto message = New<PurchaseCostMessage>();
  message->CurrencyType = QorvCurrencyConverter::GetResourceTypeForCurrencyName(CurrencyName());
  message->Amount = ActualCost().ToInt32();  // the price that was displayed
  message->SKU = Sku();
  message->IsOffer = m_item->offer;
  message->RelID = m_item->publicRelId;
  message->ExpireTime = m_item->expireTime;
  // A currency without a resource type is still reported, but no payment is begun or finished for
  // it. BeginPayment comes before the message so that the amount is already pending when the reply
  // arrives.
  if (a_payer && message->CurrencyType != Enums::RTYPE::NONE) {
    a_payer->Info->BeginPayment(message->CurrencyType, message->Amount);
  }
  StoreGrant::Send("QorvStoreAPI/RepPS", "a_msg", message,
                   [message, payer = a_payer](const StoreGrant::Reply* a_reply) {
                     if (message->CurrencyType == Enums::RTYPE::NONE) return;
                     if (!payer || payer.Get() != PlayerData::Current()) return;
                     if (!QorvStoreCreator::HandleErrorResponse(a_reply)) {
                       // The price has already been paid, but only the server knows the balance.
                       ClientPort::Get().ReloadWhenIdle();
                       return;
                     }
                     // Uses the type and amount stored in the message, so it matches BeginPayment
                     // even if the item's price has changed since.
                     payer->Info->FinishPayment(message->CurrencyType, message->Amount);
                     OnDecrementResource.Raise();
                   });
}

void QorvCatalogStoreItem::ReportMissingGoods(const Ref<PlayerData>& a_payer, Item& a_item, bool a_isAnswered) const {
  const LocSettings& texts = LocSettings::Current();
  // If only the response was lost, the player will still receive the goods.
  const bool isOwed = std::ranges::any_of(TransactionReceiptDB::Get().GetOwed(),
                                          [&](const OwedProduct& a_product) { return a_product.sku == Sku(); });
  // Owed goods count as bought, so there is no refund. Otherwise the money goes back, whether the
  // server refused or did not answer.
  isOwed ? NoteBought(a_item) : GiveMoneyBack(a_payer, a_item);
  // The server refuses an old price. The player sees one if the response with the new catalog was lost.
  if (a_isAnswered && !isOwed) QorvStoreManager::Get().ReloadCatalog();
  const auto madlibs = New<MadlibBlock>();
  madlibs->AddArg("ITEM", Title());
  Ref<LocalizationText> text = New<LocalizationText>("Shared", "PurchaseRefused");
  // The later assignment wins: owed goods show the receipt text even if the answer was lost.
  if (!a_isAnswered) text = texts.PurchaseTokenError();
  if (isOwed) text = texts.PurchaseReceiptVerification();
  MessageBoxPort::Get().ShowMessage(text, madlibs);
}

void QorvCatalogStoreItem::GiveMoneyBack(const Ref<PlayerData>& a_payer, Item& a_item) const {
  qorv::Currency* currency = Exchange::GetCurrency(CurrencyName());
  // Only currencies recorded in the ledger are returned here, and only while the payer's data is
  // still the current one. Leaving here also skips the purchase limit below.
  if (!currency || !currency->RecordInLedger() || a_payer.Get() != PlayerData::Current()) return;
  const auto info = New<PurchaseInfo>(LedgerReason::Refund);
  info->gameDetails = Sku();
  currency->Add(SaleCost(), info.Get());
  if (!a_item.offer || a_item.purchasable < 0) return;  // negative: no limit
  // Gives back the purchase that was used up: a limit that had dropped from 1 to 0 is 1 again. The
  // catalog is then saved to keep the new count.
  ++a_item.purchasable;
  Catalog::Get().RequestSave();
}

// --- Offers ---

static Ref<Item> FirstOffer(const DMOfferGroup& a_group) {
  // An empty group gives a null item, for which the getters return empty values.
  return a_group.DMOffers().empty() ? nullptr : a_group.DMOffers()[0];
}

// The base class is initialized before m_dmOfferGroup, so a_group is still filled when FirstOffer
// reads it and is moved only afterwards.
QorvCatalogBundleItem::QorvCatalogBundleItem(Ref<qorv::DMOfferGroup> a_group)
    : QorvCatalogStoreItem(FirstOffer(*a_group), false), m_dmOfferGroup(std::move(a_group)) {
  // The base constructor judges by the first offer alone and would leave this false if that offer
  // has a single product.
  IsBundle = true;
}
QorvCatalogBundleItem::~QorvCatalogBundleItem() = default;

DMOfferGroup* QorvCatalogBundleItem::DMOfferGroup() const {
  return m_dmOfferGroup.Get();
}
void QorvCatalogBundleItem::ShowDMOffer(std::function<void()> a_onClosed, bool a_openedFromShop) {
  DMOfferManager::Get().CreateAndDisplayOffer(*m_dmOfferGroup, std::move(a_onClosed), a_openedFromShop, true);
}

}  // namespace qorv
