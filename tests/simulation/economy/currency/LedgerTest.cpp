/*
 * Checks that balance changes survive on their way from the game to the coin service.
 * Ledger::Credit and Debit hand a change to a worker, which stores it as a row in Ledger.db; later
 * the rows go out in batches as updateBalanceBatch and are deleted once the service accepts them.
 * QorvCurrencyManager adds default balances and corrections on top. The tests script the server's
 * replies, move time and frames forward by hand and read the file through a connection of their
 * own. The last ones work on LedgerRegistry directly to check damaged files, killed processes and
 * a full disk.
 */
#include "simulation/economy/currency/Ledger.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <future>
#include <set>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/net/Url.h"
#include "foundation/files/Files.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "simulation/economy/currency/LedgerRegistry.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "tests/support/FullDisk.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct LedgerTest : testing::Test {
  LedgerTest() {
    server.cid = "C";
    QVWWW::Instance();
    // Frames keeps running as long as its condition holds, so each test starts with a full
    // connection.
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
    // Currencies are numbered within their class: Gold becomes QV-QS-BASIC-1, Dust QV-QS-BASIC-2
    // and TP QV-QS-PREMIUM-1. The last number in a line is the balance of a new player.
    Content::Add("Currencies", 0, New<TextResource>("QS\nBasic:Gold:500\nPremium:TP:20\nBasic:Dust:5\n"));
    Content::Add("ItemTypes", 0, New<TextResource>("SafeUnlock:Consumable\n"));
  }
  // This body runs before the members are destroyed, so the ledger stops while the clock and the
  // server still exist.
  ~LedgerTest() override { Ledger::Stop(); }

  // Returns the transactions of the upload with this index.
  Json Sent(size_t a_number) {
    WebForm form;
    const std::string body = server.Asked("updateBalanceBatch").at(a_number).body;
    // The value ends at the next '&'. Without one, npos - start exceeds the rest of the body and
    // substr takes everything up to the end.
    const size_t start = body.find("data=") + 5;
    return Json::Parse(UnescapeUrl(body.substr(start, body.find('&') - start)))["transactions"];
  }
  static std::vector<std::string> Stored() {
    std::vector<std::string> rows;
    // Reads the file beside a running ledger, so changes that are still in memory do not show up.
    // Tests therefore wait with Frames or call Ledger::Stop first.
    Database database(OS::GetStableFilesDirectory() + "/Ledger.db");
    for (const DatabaseRow& row : database.Query("select * from ledger")) {
      rows.push_back(fmt::format("{} {} {} {}", row.Text("currencyType"), row.Integer("amount"), row.Integer("balance"),
                                 row.Text("reason")));
    }
    return rows;
  }

  TestClock clock;
  TestGameServer server;
};

PurchaseInfo Info(LedgerReason a_reason) {
  PurchaseInfo info(a_reason);
  // Changes made with this info share one reference and count as one transaction, which the merge
  // tests rely on. Tests that need separate rows set their own reference.
  info.transactionReferenceNumber = "T";
  return info;
}

}  // namespace

TEST_F(LedgerTest, StoresAndUploadsDefaultBalancesOnce) {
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
  // The first upload is not due after 25 seconds, although the rows are already in the file.
  server.Pass(25);
  EXPECT_THAT(server.Asked("updateBalanceBatch"), IsEmpty());
  server.Frames([&] { return server.Asked("updateBalanceBatch").empty(); });
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
  const Json sent = Sent(0);
  EXPECT_EQ(sent.Items().size(), 3u);
  EXPECT_EQ(sent[0]["reset"].AsText(), "true");
  EXPECT_FALSE(sent[0].Find("itemId"));
  // The accepted rows disappear from the file, and a further minute must not send them again.
  server.Frames([] { return !Stored().empty(); });
  server.Pass(60);
  EXPECT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
}

TEST_F(LedgerTest, UploadsChangesAfterFirstUpload) {
  server.Reply("updateBalanceBatch", R"({"status":0})");
  Ledger::Start();
  // The second pass shows that the ledger goes on uploading after its first success.
  for (const size_t uploads : {1, 2}) {
    Ledger::Credit("G", 10, 10, Info(LedgerReason::Reward));
    server.Pass(40);
    EXPECT_EQ(server.Asked("updateBalanceBatch").size(), uploads);
  }
}

TEST_F(LedgerTest, MergesChangesOfOneTransaction) {
  Ledger::Start();
  Ledger::Credit("G", 10, 110, Info(LedgerReason::Reward));
  Ledger::Debit("G", 5, 105, Info(LedgerReason::Consume));
  // Credit ignores the sign, so -10 counts as 10.
  Ledger::Credit("G", -10, 115, Info(LedgerReason::Reward));
  server.Frames([] { return Stored().empty(); });
  // Both credits agree in currency, reason and reference and become one row of 10 + 10 = 20. Its
  // balance continues from the first credit, 110 + 10 = 120, and not from the 115 passed in. The
  // debit has another reason and keeps its own row.
  EXPECT_THAT(Stored(), ElementsAre("G 20 120 Reward", "G -5 105 Consume"));
  // A day later the same reference no longer leads to a merge, so a third row appears.
  clock.SetUtc(clock.Utc() + TimeSpan::FromDays(1));
  Ledger::Credit("G", 1, 116, Info(LedgerReason::Reward));
  Ledger::Stop();  // without waiting for the worker
  EXPECT_EQ(Stored().size(), 3u);
}

TEST_F(LedgerTest, DoesNotMergeChangesAcrossReset) {
  Ledger::Start();
  Ledger::Credit("G", 10, 10, Info(LedgerReason::Reward));
  // A default balance replaces the earlier one. Merging the rewards of 10 and 3 across it would
  // move the 3 before the reset and end at 500 instead of 503; merging the two defaults would book
  // 1000.
  for (int start = 0; start < 2; ++start) Ledger::Credit("G", 500, 500, Info(LedgerReason::Default));
  Ledger::Credit("G", 3, 503, Info(LedgerReason::Reward));
  Ledger::Stop();
  EXPECT_THAT(Stored(), ElementsAre("G 10 10 Reward", "G 500 500 Default", "G 500 500 Default", "G 3 503 Reward"));
}

TEST_F(LedgerTest, SendsRejectedBatchAgain) {
  {
    // The block closes the registry before the ledger opens the same file.
    LedgerRegistry registry(OS::GetStableFilesDirectory() + "/Ledger.db");
    LedgerRegistry::Entries entries;
    for (int i = 0; i < 1500; ++i) {
      const auto entry = New<Ledger::Entry>("G", 1, i, Info(LedgerReason::Reward));
      // Distinct references keep the 1500 entries from being merged.
      entry->transRefNum = std::to_string(i);
      entries.push_back(entry);
    }
    registry.Update(entries);
  }
  server.Reply("updateBalanceBatch", R"({"status":3})");
  server.Reply("updateBalanceBatch", R"({"status":0})");
  Ledger::Start();
  server.Pass(2);
  Ledger::Credit("G", 1, 1501, Info(LedgerReason::Reward));
  server.Frames([&] { return server.Asked("updateBalanceBatch").size() < 3; });
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 3u);
  const Json first = Sent(0), again = Sent(1), rest = Sent(2);
  // A batch holds at most 1000 entries. The rejected one is repeated with the same sequence ids,
  // and the remaining 500 follow together with the new change.
  EXPECT_EQ(first.Items().size(), 1000u);
  EXPECT_EQ(first[999]["sequenceId"], again[999]["sequenceId"]);
  EXPECT_EQ(rest.Items().size(), 501u);
  server.Frames([] { return !Stored().empty(); });
  EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(LedgerTest, UploadsEachAccountSeparately) {
  server.Reply("updateBalanceBatch", R"({"status":0})");
  Ledger::Start();
  for (const char* account : {"C", "D"}) {
    // The account is recorded when the change is made, not when it is uploaded.
    server.cid = account;
    Ledger::Credit("G", 1, 1, Info(LedgerReason::Reward));
  }
  // D is active first and its upload must leave out C's row, which waits until C is active again.
  for (const char* account : {"D", "C"}) {
    server.cid = account;
    server.Pass(35);
  }
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 2U);
  for (const size_t upload : {0, 1}) {
    const Json sent = Sent(upload);
    ASSERT_EQ(sent.Items().size(), 1U);
    EXPECT_EQ(sent[0]["cid"].AsText(), upload == 0 ? "D" : "C");
  }
}

TEST_F(LedgerTest, AdjustsCoinServiceToPlayersBalances) {
  server.Reply("getBalances", R"({"status":0,"result":[{"currency":"QV-QS-BASIC-1","balance":1000},
                                                     {"currency":"QV-QS-PREMIUM-1","balance":7},
                                                     {"currency":"QV-QS-BASIC-2","balance":null}]})");
  TestPlayer player;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, 900);
  player.player->Info->IncrementResource(Enums::RTYPE::TP, 10);
  player.player->Info->IncrementResource(Enums::RTYPE::DUST, 5);
  // This change has not been uploaded yet.
  Ledger::Credit("QV-QS-PREMIUM-1", 3, 10, Info(LedgerReason::Reward));
  currencies->InitializeCurrencies(*player.player);
  // Gold is 900 for the player and 1000 at the service, so -100 is booked. For TP the service's 7
  // and the pending 3 already make 10. Dust has no balance in the reply and is left alone.
  server.Frames([&] { return Stored().size() < 2; });
  EXPECT_EQ(currencies->GOLD().Balance(), 900);
  EXPECT_EQ(currencies->TP().Balance(), 10);
  EXPECT_THAT(Stored(), ElementsAre("QV-QS-PREMIUM-1 3 10 Reward", "QV-QS-BASIC-1 -100 900 Other"));
}

TEST_F(LedgerTest, ConcurrentReconciliationsBookNothingTwice) {
  server.Reply("getBalances", R"({"status":0,"result":[{"currency":"QV-QS-BASIC-1","balance":900}]})");
  server.Reply("updateBalanceBatch", R"({"status":0})");
  TestPlayer player;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, 910);
  Ledger::Credit("QV-QS-BASIC-1", 10, 910, Info(LedgerReason::Reward));
  currencies->InitializeCurrencies(*player.player);
  currencies->InitializeCurrencies(*player.player);  // as after a reload of the player
  // The service reports 900 and 10 are pending, which matches the player's 910. The upload runs
  // while both comparisons are under way; one that missed the 10 would book them again. The single
  // transaction is the reward itself.
  Ledger::UploadLedger();
  server.Pass(60);
  EXPECT_EQ(currencies->GOLD().Balance(), 910);
  ASSERT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
  const Json sent = Sent(0);
  EXPECT_EQ(sent.Items().size(), 1u);
}

TEST_F(LedgerTest, IgnoresBalancesOfPreviousAccount) {
  std::promise<void> changed;
  server.Reply("getBalances", [&](const auto&) -> Listener::Reply {
    // Holds the reply back until the account has changed. The future can be fetched just once, so
    // this handler serves a single request.
    changed.get_future().wait();
    return {.headers = "Content-Type: application/json\r\n",
            .body = R"({"status":0,"result":[{"currency":"QV-QS-BASIC-1","balance":1000}]})"};
  });
  TestPlayer player;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, 50);
  currencies->InitializeCurrencies(*player.player);
  while (server.Asked("getBalances").empty()) FrameLoop::Step(0);
  // The request was made for C and its reply arrives under D. Using it would book 50 - 1000 = -950
  // on the wrong account.
  server.cid = "D";
  changed.set_value();
  server.Pass(5);
  EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(LedgerTest, ClampsBalanceToInt32) {
  server.Reply("getBalances", "{}");
  TestPlayer player;
  const auto currencies = New<QorvCurrencyManager>();
  currencies->StartExchange();
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, INT32_MAX);
  currencies->InitializeCurrencies(*player.player);
  auto reward = Info(LedgerReason::Reward);
  // Adding 100 to the largest int32_t must stay at the limit instead of wrapping to a negative
  // balance.
  player.player->Info->IncrementResource(Enums::RTYPE::GOLD, 100, &reward);
  EXPECT_EQ(currencies->GOLD().Balance(), INT32_MAX);
}

TEST_F(LedgerTest, JsonCannotCreateSecondManager) {
  const auto currencies = New<QorvCurrencyManager>();
  // The reply names the manager's class as the type to create. Reading it must not replace the
  // existing instance.
  QVServiceClient::ServiceResponse(0, R"([{"$type":"QorvCurrencyManager, S"}])").GetEach();
  EXPECT_EQ(QorvCurrencyManager::Instance(), currencies);
}

TEST_F(LedgerTest, KeepsBatchUntilItIsAccepted) {
  // The first three replies count as rejections: a text, a number too large for int32_t and an
  // array without a status. A null status is accepted, so the fourth upload is the last one and
  // the row is gone.
  for (const char* reply : {R"({"status":"ERROR"})", R"({"status":99999999999})", R"([])", R"({"status":null})"}) {
    server.Reply("updateBalanceBatch", reply);
  }
  Ledger::Start();
  Ledger::Credit("G", 10, 10, Info(LedgerReason::Reward));
  server.Pass(200);
  EXPECT_EQ(server.Asked("updateBalanceBatch").size(), 4u);
  EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(LedgerTest, UploadsEntriesOfEarlierRunsOnRequest) {
  server.Reply("updateBalanceBatch", R"({"status":0})");
  Ledger::Start();
  Ledger::Credit("G", 10, 10, Info(LedgerReason::Reward));
  Ledger::Stop();
  Ledger::Start();
  // The request makes the stored row go out within a second instead of waiting for the regular
  // upload.
  Ledger::UploadLedger();
  server.Pass(1);
  EXPECT_EQ(server.Asked("updateBalanceBatch").size(), 1u);
}

// A way to damage the file, and how many of its 200 rows must be recovered at least.
struct Damage {
  const char* name;
  std::function<void(const std::string& a_path)> make;
  // A lower bound, because the number of readable rows depends on where the damage hits the file.
  size_t saved;
};
struct DamagedLedgerTest : LedgerTest, testing::WithParamInterface<Damage> {};

TEST_P(DamagedLedgerTest, ReplacesDamagedFile) {
  const std::string path = OS::GetStableFilesDirectory() + "/Ledger.db";
  {
    LedgerRegistry registry(path);
    LedgerRegistry::Entries entries;
    for (int i = 0; i < 200; ++i) {
      PurchaseInfo info = Info(LedgerReason::Reward);
      info.transactionReferenceNumber = std::to_string(i);
      entries.push_back(New<Ledger::Entry>("G", 1, i, info));
    }
    registry.Update(entries);
  }
  // The registry is closed at this point, so the damage hits a complete file that nobody has open.
  GetParam().make(path);
  Ledger::Start();
  Ledger::Credit("new", 5, 5, Info(LedgerReason::Reward));
  Ledger::Stop();
  const size_t rows = Stored().size();
  // The new change comes on top of the recovered rows and has to be the last one.
  EXPECT_GE(rows, GetParam().saved + 1);
  EXPECT_EQ(Stored().back(), "new 5 5 Reward");
  Ledger::Start();  // the new file is intact
  Ledger::Stop();
  EXPECT_EQ(Stored().size(), rows);
}
INSTANTIATE_TEST_SUITE_P(
    , DamagedLedgerTest,
    testing::Values(
        Damage{"NoDatabase", [](const std::string& a_path) { Files::Replace(a_path, std::string(5000, 'x')); }, 0},
        Damage{"HalfAFile",
               [](const std::string& a_path) {
                 const std::string bytes = Files::Read(a_path);
                 Files::Replace(a_path, bytes.substr(0, bytes.size() / 2));
               },
               20},
        Damage{"ABrokenPage",
               [](const std::string& a_path) {
                 std::string bytes = Files::Read(a_path);
                 // Integer division finds the start of a page near the middle: 40960 bytes are 10
                 // pages, so page 5 at offset 20480 is overwritten.
                 bytes.replace(bytes.size() / 4096 / 2 * 4096, 4096, 4096, '\xAA');
                 Files::Replace(a_path, bytes);
               },
               100},
        Damage{"OtherColumns",
               [](const std::string& a_path) { Database(a_path).Execute("alter table ledger drop column amount"); }, 0},
        Damage{"AnUnknownReason",
               [](const std::string& a_path) {
                 // One row becomes unreadable, which must not cost the other 199.
                 Database(a_path).Execute("update ledger set reason = 'Newer', endTime = 'x' where entryId = 7");
               },
               199}),
    [](const auto& a_case) { return a_case.param.name; });

// A child process stores one change after another until it is killed. The next one loads all changes in the file. On a
// busy machine these are many, so every 20 processes use a new file.
TEST_F(LedgerTest, LosesAndDuplicatesNothingWhenKilled) {
  const auto path = [](int a_run) { return fmt::format("{}/{}.db", OS::GetStableFilesDirectory(), a_run / 20); };
  int reported = 0;
  for (int run = 0; run < 200; ++run) {
    int channel[2];
    ASSERT_EQ(::pipe(channel), 0);
    const pid_t child = ::fork();
    if (child == 0) {
      LedgerRegistry registry(path(run));
      // Loads what the killed predecessor left behind. If such rows were stored again, their
      // references would appear twice.
      registry.LoadLocal();
      for (int i = 0;; ++i) {
        PurchaseInfo info = Info(LedgerReason::Reward);
        info.transactionReferenceNumber = std::to_string(run) + "/" + std::to_string(i);
        registry.Update({New<Ledger::Entry>("G", 1, i, info)});
        // One byte is sent after Update has returned, so each byte stands for a change that must
        // be in the file. _exit ends the child without running the parent's cleanup code.
        if (::write(channel[1], "1", 1) != 1) ::_exit(1);
      }
    }
    ::close(channel[1]);
    char one;
    // Waiting for 1 to 5 reports varies the moment of the kill. Bytes still in the pipe are
    // counted afterwards; that loop ends because the parent has closed its own write end.
    for (int i = 0; i <= run % 5; ++i) reported += ::read(channel[0], &one, 1) == 1;
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    while (::read(channel[0], &one, 1) == 1) ++reported;
    ::close(channel[0]);
  }
  std::set<std::string> changes;
  int stored = 0;
  for (int run = 0; run < 200; run += 20) {
    Database database(path(run));
    for (const DatabaseRow& row : database.Query("select * from ledger")) {
      changes.insert(row.Text("transRefNum"));
      ++stored;
    }
  }
  // References are unique per run and change, so a smaller set would mean duplicated rows.
  EXPECT_EQ(static_cast<int>(changes.size()), stored);
  // The last change may have been stored without being reported.
  EXPECT_GE(stored, reported);
  // Each of the 200 processes can be killed between storing a change and reporting it, which
  // allows one extra row per process.
  EXPECT_LE(stored, reported + 200);
}

TEST_F(LedgerTest, LosesNothingOnFullDisk) {
  const std::string path = OS::GetStableFilesDirectory() + "/Ledger.db";
  const auto entry = [](int a_number) {
    PurchaseInfo info = Info(LedgerReason::Reward);
    info.transactionReferenceNumber = std::to_string(a_number);
    return New<Ledger::Entry>("G", 1, a_number, info);
  };
  LedgerRegistry registry(path);
  registry.Update({entry(1), entry(2)});
  // Marked rows stay in the file until a later write deletes them.
  EXPECT_EQ(registry.MarkSent("C").size(), 2u);
  {
    const FullDisk disk;
    registry.Flush();  // the upload was accepted, but the rows cannot be deleted
    registry.Update({entry(3)});
  }
  // Both writes failed, so the file still holds rows 1 and 2. The registry keeps the deletion and
  // the third entry in memory, and the next Update catches up on both.
  EXPECT_EQ(Stored().size(), 2u);
  registry.Update({});  // like Ledger::Stop
  EXPECT_THAT(Stored(), ElementsAre("G 1 3 Reward"));
}

}  // namespace qorv
