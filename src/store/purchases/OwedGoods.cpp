#include "store/purchases/OwedGoods.h"

#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "foundation/logging/Guarded.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/Creator.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/goods/LootBundle.h"

namespace qorv {
namespace {

using Products = std::vector<OwedProduct>;

// Grants goods that do not come from the game server, unless that has already been done.
void Grant(Creator& a_creator, const OwedProduct& a_product) {
  TransactionReceiptDB& journal = TransactionReceiptDB::Get();
  if (!journal.HasCreatedItem(a_product.transRefNum, a_product.product)) {
    Creator::StoreCreateParams params;
    params.Quantity = a_product.quantity;
    params.TransRefNum = a_product.transRefNum;
    params.Reason = a_product.mailKey.empty() ? LedgerReason::Purchase : LedgerReason::Gift;
    params.GameDetail = a_product.sku;
    params.StoreSKU = a_product.sku;
    a_creator.Create(params);
  }
  journal.RemoveOwed(a_product.transRefNum, a_product.product);
}

// The requests of one call of RequestGoods. When the last response has arrived, the player is informed.
struct OwedRequests : Object {
  struct Purchase {
    std::string sku;
    Products products;
    Ref<LootBundle> bundle = New<LootBundle>();
  };
  std::vector<Purchase> purchases;
  size_t answers = 0;
};

Ref<Item> ItemOf(const OwedRequests::Purchase& a_purchase) {
  Ref<Item> item(Catalog::Get().GetItem(a_purchase.sku));
  return item ? item : TransactionReceiptDB::Get().GetBought(a_purchase.sku);
}

void Tell(const OwedRequests::Purchase& a_purchase) {
  QorvMailboxManager* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  const Ref<Item> item = ItemOf(a_purchase);
  if (!mailbox || !item || a_purchase.bundle->GetAllRewards()->Rewards.empty()) return;
  Guarded(mailbox, "sending the message about a purchase",
          [&] { mailbox->SendPendingPurchaseMessage(*item, *a_purchase.bundle); });
}

void OnAnswered(OwedRequests& a_requests) {
  if (++a_requests.answers < a_requests.purchases.size()) return;
  bool hasNews = false;
  for (const OwedRequests::Purchase& purchase : a_requests.purchases) {
    for (const OwedProduct& product : purchase.products) {
      hasNews = hasNews || !TransactionReceiptDB::Get().IsOwed(product.transRefNum, product.product);
    }
  }
  if (!hasNews) return;
  for (const OwedRequests::Purchase& purchase : a_requests.purchases) {
    const Ref<Item> item = purchase.bundle->HasGoods() ? ItemOf(purchase) : nullptr;
    if (item && item->offer) DMOfferManager::Get().ItemPurchased(*item);
  }
  ClientPort::Get().ReloadWhenIdle();
  for (const OwedRequests::Purchase& purchase : a_requests.purchases) Tell(purchase);
}

void RequestGoods(const std::vector<OwedProduct>& a_owed) {
  std::map<std::string, Products> byReference;
  for (const OwedProduct& product : a_owed) {
    auto* creator = Factory::ItemFactory().GetCreator<Creator>(product.product);
    if (creator && creator->UsesServer()) {
      byReference[product.transRefNum].push_back(product);
    } else if (creator) {
      Guarded(creator, "granting owed goods", [&] { Grant(*creator, product); });
    }
  }
  const auto requests = New<OwedRequests>();
  for (auto& [reference, products] : byReference) {
    const OwedRequests::Purchase& purchase =
        requests->purchases.emplace_back(products.front().sku, std::move(products));
    purchase.bundle->ExpectedCount = static_cast<int32_t>(purchase.products.size());
    purchase.bundle->DelayedLootRewardsHandler = [requests](LootBundle& a_bundle) {
      a_bundle.DelayedLootRewardsHandler = nullptr;
      OnAnswered(*requests);
    };
  }
  for (const OwedRequests::Purchase& purchase : std::vector(requests->purchases)) {
    for (const OwedProduct& product : purchase.products) {
      Factory::ItemFactory().GetCreator<Creator>(product.product)->RequestAgain(product, purchase.bundle);
    }
  }
}

// First waits until all receipts listed by the device's store are verified, because they may belong to owed goods.
Routine RequestAgainCR(std::vector<OwedProduct> a_owed) {
  co_await While([&] {
    return Purchasing::HasInstance() && std::ranges::any_of(a_owed, [](const OwedProduct& a_product) {
             return Purchasing::Instance()->IsUnverified(a_product.sku);
           });
  });
  std::erase_if(a_owed, [](const OwedProduct& a_product) {
    return !Purchasing::HasInstance() || Purchasing::Instance()->HasReference(a_product.transRefNum) ||
           !TransactionReceiptDB::Get().IsOwed(a_product.transRefNum, a_product.product);
  });
  ClientPort::Get().CallWhenStartupComplete([owed = std::move(a_owed)] {
    RequestGoods(owed);
    // No transaction is left that could use these records.
    TransactionReceiptDB& journal = TransactionReceiptDB::Get();
    std::vector<std::string> references = journal.GetConsumed();
    for (const OwedProduct& product : owed) references.push_back(product.transRefNum);
    for (const std::string& reference : references) {
      if (!Purchasing::Get().HasReference(reference)) journal.Forget(reference);
    }
  });
}

std::set<std::string>& UnansweredReferences() {
  static auto& s_references = *new std::set<std::string>;
  return s_references;
}

Routine RequestWhenReloadedCR(Ref<PlayerData> a_player) {
  co_await While([&] { return !PlayerData::Current() || PlayerData::Current() == a_player.Get(); });
  const std::set<std::string> references = std::exchange(UnansweredReferences(), {});
  Products owed = TransactionReceiptDB::Get().GetOwed();
  std::erase_if(owed, [&](const OwedProduct& a_product) { return !references.contains(a_product.transRefNum); });
  co_await Through(RequestAgainCR(std::move(owed)));
}

}  // namespace

void OwedGoods::RequestWhenReloaded(const std::string& a_transRefNum, const Ref<PlayerData>& a_player) {
  const bool isFirst = UnansweredReferences().empty();
  UnansweredReferences().insert(a_transRefNum);
  if (isFirst) Runnable::Run(RequestWhenReloadedCR(a_player), "OwedGoods");
}

void OwedGoods::RequestAgain() {
  Runnable::Run(RequestAgainCR(TransactionReceiptDB::Get().GetOwed()), "OwedGoods");
}

}  // namespace qorv
