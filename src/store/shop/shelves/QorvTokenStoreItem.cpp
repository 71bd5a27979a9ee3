/*
 * Sells tokens from one daily slot, at a price that depends on how many were bought today. Slot()
 * finds the player's record for the slot; pricing and availability depend on it, so an item whose
 * offer has changed is no longer for sale. PendingPurchaseCount holds unconfirmed taps, which the
 * displayed price, availability and HUD balance already include. Buy sends a quantity with its
 * total price, and Take applies the reply to the gold, the purchase count and the displayed price.
 */
#include "store/shop/shelves/QorvTokenStoreItem.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/ITokenResourceObject.h"
#include "simulation/world/PvPData.h"
#include "store/purchases/Creator.h"
#include "store/shop/goods/GrantToPlayer.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenStoreItem) {}

static const PvpBandShopSettings& Prices() {
  return *PvpBandShopManager::Get().Manifest->PvpBandShopSettings;
}

QorvTokenStoreItem::QorvTokenStoreItem(int32_t a_slot, Ref<qorv::Currency> a_currency, ITokenResourceObject* a_tokens,
                                       const DateTime& a_resetTime)
    : m_tokenPurchaseIndex(a_slot), m_tokenCurrency(std::move(a_currency)), m_resourceObject(a_tokens) {
  // Slot() returns null if a_tokens is null, so the pointer is only used when it is set. Without a
  // slot or creator, m_expiration stays empty and IsExpired returns false.
  const auto* creator = Slot() ? Factory::ItemFactory().GetCreator<Creator>(a_tokens->TokenResourceID()) : nullptr;
  if (creator) {
    m_itemType = creator->ItemType;
    m_templateID = creator->ID();
    m_expiration = a_resetTime;
  }
  RefreshDisplayCost();
  IsInstabuy = true;
}
QorvTokenStoreItem::~QorvTokenStoreItem() = default;

TokenPurchaseData* QorvTokenStoreItem::Slot() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->PvP || !m_tokenCurrency || !m_resourceObject) return nullptr;
  const auto& slots = player->PvP->m_tokenPurchaseInfo;
  // A negative index becomes a very large size_t and fails the range test below.
  const auto index = static_cast<size_t>(m_tokenPurchaseIndex);
  if (index >= slots.size() || index >= Prices().SlotProperties.size() || !slots[index]) return nullptr;
  // If a new day has started, the slot contains other tokens.
  return slots[index]->TokenResourceID == m_resourceObject->TokenResourceID() ? slots[index].Get() : nullptr;
}

// --- Display data ---

std::string QorvTokenStoreItem::Sku() const {
  return m_tokenCurrency ? m_tokenCurrency->ID() : "";
}
std::string QorvTokenStoreItem::Title() const {
  return m_resourceObject ? m_resourceObject->ResourceTitle() : "";
}
std::string QorvTokenStoreItem::Description() const {
  return m_resourceObject ? m_resourceObject->ResourceDescription() : "";
}
std::string QorvTokenStoreItem::CurrencyName() const {
  return QorvCurrencyConverter::GOLD_BASIC_CURRENCY;
}

// --- Price ---

void QorvTokenStoreItem::RefreshDisplayCost() {
  const TokenPurchaseData* slot = Slot();
  if (!slot) return;
  // Price of the purchase after the pending ones: with 2 confirmed and 1 pending, this asks for
  // purchase number 4.
  m_cost = Prices().GetSlotPrice(m_tokenPurchaseIndex, slot->TokenPurchaseCount + PendingPurchaseCount + 1);
}

int32_t QorvTokenStoreItem::PriceOfNext(int32_t a_quantity) const {
  const TokenPurchaseData* slot = Slot();
  if (!slot || a_quantity < 1) return 0;
  // Total for the next purchases, counted from the confirmed ones only: with 2 already bought and
  // a_quantity 3, the sum covers purchases 3, 4 and 5.
  return Prices().GetCumulativeCost(m_tokenPurchaseIndex, slot->TokenPurchaseCount + 1, a_quantity);
}

void QorvTokenStoreItem::UpdateHudWithPendingResourceChange() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->PvP) return;
  // PendingCost is kept per slot in the player's data, so the total below includes pending
  // purchases of other items. Costs of 100 and 50 give a change of -150. This slot must be updated
  // before summing.
  if (TokenPurchaseData* slot = Slot()) slot->PendingCost = PriceOfNext(PendingPurchaseCount);
  int32_t total = 0;
  for (const Ref<TokenPurchaseData>& slot : player->PvP->m_tokenPurchaseInfo) total += slot ? slot->PendingCost : 0;
  player->Info->SetPendingResourceChange(Enums::RTYPE::GOLD, -total);
}

// --- Availability ---

bool QorvTokenStoreItem::HasMaxTokens(int32_t a_ordered) const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town && m_resourceObject &&
         !LevelInfoManager::Get().NeedsTokens(*player->Town, *m_resourceObject, a_ordered);
}
bool QorvTokenStoreItem::AtMaxCapacity() const {
  return m_atMax || HasMaxTokens(PendingPurchaseCount);
}

Item::Availability QorvTokenStoreItem::Availability() const {
  // Tested with 0 ordered tokens because m_atMax is never reset; counting taps here would keep the
  // item blocked even if their purchase fails.
  m_atMax = m_atMax || HasMaxTokens(0);
  if (m_waitingForResponse) return Item::Availability::Pending;
  const TokenPurchaseData* slot = Slot();
  // Pending taps count towards the daily limit: with a limit of 5, 3 bought and 2 pending, 5 < 5
  // is false and the item is not available.
  const bool isForSale = slot && !AtMaxCapacity() &&
                         slot->TokenPurchaseCount + PendingPurchaseCount < Prices().GetDailyLimit(m_tokenPurchaseIndex);
  return isForSale ? Item::Availability::Available : Item::Availability::NotAvailable;
}

// --- Purchase ---

bool QorvTokenStoreItem::Buy(Callback a_callback, int32_t a_quantity) {
  const TokenPurchaseData* slot = Slot();
  const auto message = New<PurchasePvpTokenMessage>();
  message->ResourceID = m_resourceObject ? m_resourceObject->TokenResourceID() : "";
  message->SlotIndex = m_tokenPurchaseIndex;
  message->Quantity = a_quantity;
  message->PurchaseCost = PriceOfNext(a_quantity);
  // The count on which PurchaseCost is based; both are 0 when Slot() finds no match.
  message->StartCount = slot ? slot->TokenPurchaseCount : 0;
  const auto take = [this, a_quantity](const Reply& a_reply, PurchaseInfo& a_info) {
    return Take(a_reply, a_quantity, a_info);
  };
  return SendPurchase(
      {.action = "QorvStoreAPI/RequestPurchasePvpStoreToken", .message = message, .quantity = a_quantity, .take = take},
      std::move(a_callback));
}

// The server may have sold more tokens than this client knows. In this case, it sells nothing now and reports its own
// numbers.
Ref<LootTableRewards> QorvTokenStoreItem::Take(const Reply& a_reply, int32_t a_quantity, PurchaseInfo& a_info) {
  const auto sold = a_reply.Get<Ref<PurchasePvpTokenResponse>>();
  if (!sold) return nullptr;
  const PlayerData& player = *PlayerData::Current();
  player.Info->DecrementResource(Enums::RTYPE::GOLD, sold->Gold, &a_info);
  int32_t amount = sold->TokenCount;
  const auto& slots = player.PvP->m_tokenPurchaseInfo;
  if (const auto index = static_cast<size_t>(sold->SlotIndex); index < slots.size()) {
    int32_t& count = slots[index]->TokenPurchaseCount;
    // In a sync reply TokenCount is the day's total, so only the difference is granted, and it
    // must be taken before count is overwritten. With count 2 and TokenCount 5, amount becomes 3
    // and count 5. In a normal reply with count 2 and a_quantity 1, count becomes 3.
    if (sold->IsSyncMessage) amount -= count;
    count = sold->IsSyncMessage ? sold->TokenCount : count + a_quantity;
  }
  RefreshDisplayCost();
  return GrantToPlayer::CreateTokenRewards(sold->ResourceID, amount);
}

}  // namespace qorv
