#include "store/shop/goods/StoreGrant.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "store/catalog/Item.h"
#include "store/purchases/OwedGoods.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(StoreGrant) {}

void StoreGrant::RequestGoods(const Creator& a_creator, const Creator::StoreCreateParams& a_params, Request a_request) {
  const auto grant = New<StoreGrant>();
  grant->m_product = a_creator.Name();
  grant->m_request = std::move(a_request);
  grant->m_info = a_creator.Info(a_params.Quantity, a_params.TransRefNum, a_params.Reason);
  grant->m_mayBeMade = a_params.MayBeMade;
  grant->m_mayFail = a_params.MayFail;
  grant->Note("Create");
  if (!grant->m_request.isStored) grant->Note("Collect");
  const QorvMailboxManager* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  grant->m_request.message->SKU = a_params.StoreSKU;
  grant->m_request.message->Price = a_params.Price;
  // Other code may grant goods while a mail is being collected, so compare the reference.
  const std::string mail = mailbox ? mailbox->GetCollectingMessageKey() : "";
  const bool isFromMail = mail == a_params.TransRefNum;
  grant->m_request.message->MailKey = isFromMail ? mail : "";
  // Gifts from friends are not displayed. In the current bundle, they would appear with the next purchase.
  const bool isRevealed = isFromMail || a_params.Reason != LedgerReason::Gift;
  grant->m_bundle = isRevealed ? QorvStoreManager::Get().RegisterLootRequest() : New<LootBundle>();
  grant->Start();
}

void StoreGrant::RequestAgain(const Creator& a_creator, const OwedProduct& a_product, const Ref<LootBundle>& a_bundle,
                              Request a_request) {
  const auto grant = New<StoreGrant>();
  grant->m_product = a_creator.Name();
  grant->m_request = std::move(a_request);
  grant->m_info = a_creator.Info(a_product.quantity, a_product.transRefNum,
                                 a_product.mailKey.empty() ? LedgerReason::Purchase : LedgerReason::Gift);
  grant->m_bundle = a_bundle;
  grant->m_isApplied = false;
  grant->m_request.message->SKU = a_product.sku;
  grant->m_request.message->MailKey = a_product.mailKey;
  // If the server has not received the first request, it charges the item now. The price may have changed since.
  const Ref<Item> bought = a_product.mailKey.empty() ? TransactionReceiptDB::Get().GetBought(a_product.sku) : nullptr;
  if (bought && bought->currency != TenderType::Real) grant->m_request.message->Price = bought->sale.ToInt32();
  grant->Start();
}

void StoreGrant::Start() {
  m_request.message->TransactionRef = m_info->transactionReferenceNumber;
  m_request.message->Quantity = m_info->quantity;
  m_player = Ref<PlayerData>(PlayerData::Current());
  const bool isOwed = m_isApplied && !m_mayFail && IsOwed();  // goods of an earlier run are requested in the background
  const bool isGift = m_info->reason == LedgerReason::Gift && !m_request.giftAction.empty();
  Send(
      isGift ? m_request.giftAction : m_request.action, "a_msg", m_request.message,
      [self = Ref<StoreGrant>(this)](const Reply* a_reply) { self->OnReply(a_reply); }, isOwed);
}

bool StoreGrant::IsOwed() const {
  return TransactionReceiptDB::Get().IsOwed(m_info->transactionReferenceNumber, m_product);
}

void StoreGrant::Send(const std::string& a_action, const char* a_field, const Ref<Object>& a_message,
                      std::function<void(const Reply*)> a_onReply, bool a_isOwed) {
  ServerActionManager::SendVTSRequest(
      a_action, {{a_field, Value(a_message)}}, std::move(a_onReply),
      {.callNormalCallbackOnFailure = true, .autoRetry = a_isOwed, .retriesSilently = true});
}

void StoreGrant::Note(const char* a_event) const {
  QorvAnalytics::StoreProductState(m_info->transactionReferenceNumber, m_product, m_info->quantity, a_event);
}

void StoreGrant::OnReply(const Reply* a_reply) {
  if (a_reply && !a_reply->IsProcessed()) a_reply = nullptr;
  // After any response, the server owes nothing more.
  Guarded(this, "updating the journal of purchases", [&] {
    if (a_reply || m_mayFail) TransactionReceiptDB::Get().RemoveOwed(m_info->transactionReferenceNumber, m_product);
    if (a_reply) return;
    if (IsOwed()) {
      OwedGoods::RequestWhenReloaded(m_info->transactionReferenceNumber, m_player);
    } else {
      ClientPort::Get().ReloadWhenIdle();  // only the server knows whether it has created the goods
    }
  });
  // If the player's data was reloaded since the request, it may already contain the goods.
  const bool isReloaded = m_isApplied && (m_mayBeMade || m_player.Get() != PlayerData::Current());
  if (isReloaded) m_isApplied = false;
  std::optional<Loot> loot;
  const bool isGood = Guarded(this, "granting purchased goods", [&] {
    if (QorvStoreCreator::HandleErrorResponse(a_reply) && PlayerData::Current()) loot = m_request.read(*a_reply);
    if (loot && m_isApplied) loot->apply(m_info);
  });
  if (!isGood || !loot) {
    m_bundle->ReportLootError(a_reply != nullptr);
    Note("Fail");
    // The player may have spent the money on another device.
    if (a_reply && a_reply->StatusCode == QVServiceClient::ERROR) ClientPort::Get().ReloadWhenIdle();
    return;
  }
  if (isReloaded) ClientPort::Get().ReloadWhenIdle();
  loot->rewards ? m_bundle->ReportLootRewards(loot->rewards, loot->crateID) : m_bundle->ReportLootPlacedInStorage();
  if (loot->afterwards && m_isApplied) Guarded(this, "the callback after granting purchased goods", loot->afterwards);
}

}  // namespace qorv
