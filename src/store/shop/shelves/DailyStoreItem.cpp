#include "store/shop/shelves/DailyStoreItem.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/GrantToPlayer.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/StoreGrant.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(DailyStoreItem) {}

DailyStoreItem::DailyStoreItem() = default;
DailyStoreItem::~DailyStoreItem() = default;

bool DailyStoreItem::SendPurchase(Purchase a_purchase, Callback a_callback) {
  if (m_waitingForResponse) return false;
  if (IsExpired()) {
    // The server may already have the offers of the next day, with another crystal at the same price in this slot.
    Reply refusal(static_cast<int32_t>(ErrorCodes::InvalidPurchase), std::nullopt);
    refusal.StatusMessage = LocalizationText("Store", "NoLongerOnSale").Text();
    if (a_callback) a_callback(&refusal);
    return true;
  }
  m_waitingForResponse = true;
  const auto info = New<PurchaseInfo>();
  info->itemType = m_itemType;
  info->quantity = a_purchase.quantity;
  info->templateId = m_templateID;
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  a_purchase.message->TransactionRef = info->transactionReferenceNumber;
  a_purchase.message->HandleID = QorvUserManager::LocalPlayerHandleID();
  const Ref<LootBundle> bundle = QorvStoreManager::Get().RegisterLootRequest();
  const auto onReply = [self = Ref<DailyStoreItem>(this), info, bundle, purchase = a_purchase,
                        callback = std::move(a_callback)](const Reply* a_reply) {
    Ref<LootTableRewards> rewards;
    Guarded(self.Get(), "granting purchased goods", [&] {
      if (!QorvStoreCreator::HandleErrorResponse(a_reply) || !PlayerData::Current()) return;
      rewards = purchase.take(*a_reply, *info);
      if (!rewards) return;
      GrantToPlayer::Rewards(*rewards, info);
      TellMissions({TownOfPlayer()}, ToldTo::Missions);
    });
    rewards ? bundle->ReportLootRewards(rewards, purchase.crateID) : bundle->ReportLootError(a_reply != nullptr);
    // Without a response, only the server knows whether it has sold the goods. It refuses a purchase if the player has
    // spent the money or bought the goods on another device.
    if (!a_reply || a_reply->StatusCode == QVServiceClient::ERROR) ClientPort::Get().ReloadWhenIdle();
    self->m_waitingForResponse = false;
    if (callback) callback(a_reply);
  };
  StoreGrant::Send(a_purchase.action, "a_purchaseMessage", a_purchase.message, onReply);
  return true;
}

}  // namespace qorv
