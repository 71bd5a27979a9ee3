#include "simulation/economy/currency/Ledger.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/net/Url.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "simulation/combat/TestPlayer.h"
#include "simulation/economy/currency/LedgerRegistry.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "support/TestClock.h"
#include "support/TestGameServer.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct LedgerTest : testing::Test {
  LedgerTest() {
    server.cid = "C";
    QVWWW::Instance();
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
    Content::Add("Currencies", 0, New<TextResource>("QS\nBasic:Gold:500\nPremium:TP:20\nBasic:Dust:5\n"));
    Content::Add("ItemTypes", 0, New<TextResource>("SafeUnlock:Consumable\n"));
  }
  ~LedgerTest() override { Ledger::Stop(); }

  // The transactions of an upload.
  Json Sent(size_t a_number) {
    WebForm form;
    const std::string body = server.Asked("updateBalanceBatch").at(a_number).body;
    const size_t start = body.find("data=") + 5;
    return Json::Parse(UnescapeUrl(body.substr(start, body.find('&') - start)))["transactions"];
  }
  // While the server keeps up.
  static void Pass(float a_seconds) {
    for (float i = 0; i < a_seconds; i += 0.25f) {
      ::usleep(1000);
      FrameLoop::Step(0.25f);
    }
  }
  static std::vector<std::string> Stored() {
    std::vector<std::string> rows;
    Database database(OS::GetStableFilesDirectory() + "/Ledger.db");
    for (const DatabaseRow& row : database.Query("select * from ledger")) {
      rows.push_back(fmt::format("{} {} {} {}", row.Text("currencyType"), row.Whole("amount"), row.Whole("balance"),
                                 row.Text("reason")));
    }
    return rows;
  }

  TestClock clock;
  TestGameServer server;
};

PurchaseInfo Info(LedgerReason a_reason) {
  PurchaseInfo info(a_reason);
  info.transactionReferenceNumber = "T";
  return info;
}

}  // namespace

TEST_F(LedgerTest, ANewPlayersBalancesAreStoredAndDeliveredOnce) {
  server.Reply("updateBalanceBatch", R"({"status":0,"result":[]})");
  TestPlayer player;
  player.player->IsNew = true;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  currencies->InitializeCurrencies(*player.player);
  EXPECT_EQ(currencies->GOLD().Balance(), 500);
  server.Frames([] { return Stored().empty(); });
  EXPECT_THAT(Stored(), ElementsAre("QV-QS-BASIC-1 500 500 Default", "QV-QS-PREMIUM-1 20 20 Default",
                                    "QV-QS-BASIC-2 5 5 Default"));
  Pass(25);
  EXPECT_THAT(server.Asked("updateBalanceBatch"), IsEmpty());
  server.Frames([&] { return server.Asked("updateBalanceBatch").empty(); });
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
  const Json sent = Sent(0);
  EXPECT_EQ(sent.Items().size(), 3u);
  EXPECT_EQ(sent[0]["reset"].AsText(), "true");
  EXPECT_FALSE(sent[0].Find("itemId"));
  server.Frames([] { return !Stored().empty(); });
  Pass(60);
  EXPECT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
}

TEST_F(LedgerTest, ChangesOfOneTransactionShareARow) {
  Ledger::Start();
  Ledger::Credit("G", 10, 110, Info(LedgerReason::Reward));
  Ledger::Debit("G", 5, 105, Info(LedgerReason::Consume));
  Ledger::Credit("G", -10, 115, Info(LedgerReason::Reward));
  server.Frames([] { return Stored().empty(); });
  EXPECT_THAT(Stored(), ElementsAre("G 20 120 Reward", "G -5 105 Consume"));
  clock.SetUtc(clock.Utc() + TimeSpan::FromDays(1));
  Ledger::Credit("G", 1, 116, Info(LedgerReason::Reward));
  Ledger::Stop();  // right after it
  EXPECT_EQ(Stored().size(), 3u);
}

TEST_F(LedgerTest, ChangesAfterANewStartAreNotAddedToThoseBefore) {
  Ledger::Start();
  Ledger::Credit("G", 10, 10, Info(LedgerReason::Reward));
  for (int start = 0; start < 2; ++start) Ledger::Credit("G", 500, 500, Info(LedgerReason::Default));
  Ledger::Credit("G", 3, 503, Info(LedgerReason::Reward));
  Ledger::Stop();
  EXPECT_THAT(Stored(), ElementsAre("G 10 10 Reward", "G 500 500 Default", "G 500 500 Default", "G 3 503 Reward"));
}

TEST_F(LedgerTest, ARefusedBatchIsSentAgain) {
  {
    LedgerRegistry registry(OS::GetStableFilesDirectory() + "/Ledger.db");
    LedgerRegistry::Entries entries;
    for (int i = 0; i < 1500; ++i) {
      const auto entry = New<Ledger::Entry>("G", 1, i, Info(LedgerReason::Reward));
      entry->transRefNum = std::to_string(i);
      entries.push_back(entry);
    }
    registry.Update(entries);
  }
  server.Reply("updateBalanceBatch", R"({"status":3})");
  server.Reply("updateBalanceBatch", R"({"status":0})");
  Ledger::Start();
  Pass(2);
  Ledger::Credit("G", 1, 1501, Info(LedgerReason::Reward));
  server.Frames([&] { return server.Asked("updateBalanceBatch").size() < 3; });
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 3u);
  const Json first = Sent(0), again = Sent(1), rest = Sent(2);
  EXPECT_EQ(first.Items().size(), 1000u);
  EXPECT_EQ(first[999]["sequenceId"], again[999]["sequenceId"]);
  EXPECT_EQ(rest.Items().size(), 501u);
  server.Frames([] { return !Stored().empty(); });
  EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(LedgerTest, TheCoinServiceFollowsThePlayersBalances) {
  server.Reply("getBalances", R"({"status":0,"result":[{"currency":"QV-QS-BASIC-1","balance":1000},
                                                     {"currency":"QV-QS-PREMIUM-1","balance":7},
                                                     {"currency":"QV-QS-BASIC-2","balance":null}]})");
  TestPlayer player;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, 900);
  player.player->Info->IncrementResource(Enums::RTYPE::TP, 10);
  player.player->Info->IncrementResource(Enums::RTYPE::DUST, 5);
  // Of the time before, and not delivered yet.
  Ledger::Credit("QV-QS-PREMIUM-1", 3, 10, Info(LedgerReason::Reward));
  currencies->InitializeCurrencies(*player.player);
  server.Frames([&] { return server.Asked("getBalances").empty(); });
  Pass(5);
  EXPECT_EQ(currencies->GOLD().Balance(), 900);
  EXPECT_EQ(currencies->TP().Balance(), 10);
  EXPECT_THAT(Stored(), ElementsAre("QV-QS-PREMIUM-1 3 10 Reward", "QV-QS-BASIC-1 -100 900 Other"));
}

}  // namespace qorv
