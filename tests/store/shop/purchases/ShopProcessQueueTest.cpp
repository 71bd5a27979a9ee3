#include <gmock/gmock.h>

#include <stdexcept>

#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/goods/StoreMessages.h"
#include "store/shop/purchases/DailyPurchaseProcess.h"
#include "store/shop/purchases/QorvShopProcess.h"
#include "store/shop/purchases/QorvShopProcessQueue.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Can be combined with processes of the same letter. Finishes when the test calls finish.
class Letter final : public QorvShopProcess {
 public:
  explicit Letter(char a_letter) : m_text(1, a_letter) {}
  bool CombineWith(QorvShopProcess& a_next) override {
    const auto* next = dynamic_cast<Letter*>(&a_next);
    if (!next || next->m_text[0] != m_text[0]) return false;
    m_text += next->m_text;
    return true;
  }
  void StartProcess(QorvShopProcessQueue& /*a_queue*/, std::function<void()> a_displayFinished) override {
    started.push_back(m_text);
    finish = std::move(a_displayFinished);
  }
  bool TryCancel() override { return m_text[0] != 'L'; }
  using QorvShopProcess::GetErrorMessage;

  static inline std::vector<std::string> started;
  static inline std::function<void()> finish;  // callback of the running process

 private:
  std::string m_text;
};

// Buys something that cannot be shown.
class HiddenPurchase final : public DailyPurchaseProcess {
 public:
  using DailyPurchaseProcess::DailyPurchaseProcess;

 protected:
  struct Goods final : DailyStoreItem {
    std::string Title() const override { return "Goods"; }
  };
  DailyStoreItem& Item() const override { return *m_item; }
  bool Buy(DailyStoreItem::Callback a_callback) override {
    const DailyStoreItem::Reply sold(0, std::nullopt);
    a_callback(&sold);
    return true;
  }
  Ref<QorvShopProcess> MakeDisplay(LootBundle& /*a_bundle*/) override { throw std::runtime_error("It fails."); }

 private:
  const Ref<Goods> m_item = New<Goods>();
};

void Enqueue(QorvShopProcessQueue& a_queue, const std::string& a_letters) {
  for (const char letter : a_letters) a_queue.EnqueueProcess(New<Letter>(letter));
}

}  // namespace

TEST(ShopProcessQueue, RunsProcessesInOrderAndCombinesSimilarOnes) {
  const auto queue = New<QorvShopProcessQueue>(1);
  int32_t finished = 0;
  queue->SetQueueFinishedCallback([&] { ++finished; });
  Enqueue(*queue, "XAABA");
  for (int i = 0; i < 4; ++i) {
    EXPECT_EQ(finished, 0);
    const auto finish = Letter::finish;
    finish();
    finish();  // the second call is ignored
  }
  EXPECT_THAT(Letter::started, ElementsAre("X", "AA", "B", "A"));
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(queue->IsQueueActive());
}

TEST(ShopProcessQueue, KeepsProcessesThatCannotBeCanceled) {
  const auto queue = New<QorvShopProcessQueue>(1);
  Enqueue(*queue, "XALBL");
  queue->TryCancelPendingProcesses();
  const auto late = Letter::finish;
  late();
  EXPECT_THAT(Letter::started, ElementsAre("X", "LL"));
  Enqueue(*queue, "A");
  const auto tooLate = Letter::finish;
  queue->ForceClearAllProcesses();
  EXPECT_FALSE(queue->IsQueueActive());
  Enqueue(*queue, "BC");
  tooLate();
  EXPECT_THAT(Letter::started, ElementsAre("X", "LL", "B"));
}

TEST(DailyPurchaseProcess, CallsCallbackIfGoodsCannotBeShown) {
  const auto queue = New<QorvShopProcessQueue>(1);
  int32_t calls = 0;
  queue->EnqueueProcess(New<HiddenPurchase>([&] { ++calls; }));
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(queue->IsQueueActive());
}

// If the player has paid, the goods arrive later.
TEST(QorvShopProcess, DoesNotDenyPurchaseIfStoreDoesNotRespond) {
  const Purchasing::Response late(nullptr, Purchasing::State::Store, Purchasing::RESPONSE_CODE_TIMEOUT, "Timeout");
  const Ref<LocalizationText> text = New<Letter>('A')->GetErrorMessage(late, {}, false).text;
  EXPECT_EQ(text, LocSettings::Current().PurchaseTokenError());
  EXPECT_NE(text, LocSettings::Current().PurchaseGenericResult());
}

TEST(LootBundle, IsCompleteAfterLastResponse) {
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 3;
  int32_t complete = 0;
  bundle->DelayedLootRewardsHandler = [&](LootBundle&) { ++complete; };
  bundle->ReportLootError();
  EXPECT_FALSE(bundle->HasGoods());
  const auto rewards = New<LootTableRewards>();
  bundle->ReportLootRewards(rewards, 11);
  EXPECT_EQ(complete, 0);
  bundle->ReportLootPlacedInStorage();
  EXPECT_EQ(complete, 1);
  EXPECT_TRUE(bundle->HasGoods());
  EXPECT_EQ(bundle->PurchasedCrateID, 11);
}

TEST(LootBundle, CallsHandlerIfListenerFails) {
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 1;
  bool isShown = false;
  bundle->CallWhenFinished([] { throw std::runtime_error("It fails."); });
  bundle->DelayedLootRewardsHandler = [&](LootBundle&) { isShown = true; };
  bundle->ReportLootError();
  EXPECT_TRUE(isShown);
}

TEST(StoreMessages, PurchaseReportContainsPrice) {
  const auto message = New<PurchaseCostMessage>();
  message->CurrencyType = Enums::RTYPE::TP;
  message->Amount = 250;
  message->SKU = "pack1";
  EXPECT_THAT(
      SerializerBridge::ToJson(message),
      testing::HasSubstr(R"("CurrencyType":2,"Amount":250,"SKU":"pack1","IsOffer":false,"RelID":"","ExpireTime":"")"));
}

}  // namespace qorv
