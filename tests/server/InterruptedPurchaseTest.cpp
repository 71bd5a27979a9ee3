// The client is killed during a purchase with real money, or after it has received a reward. After the next start, the
// player must have the goods exactly once.
#include <gtest/gtest.h>

#include <filesystem>

#include "foundation/files/Files.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "platform/device/OS.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/Purchasing.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/server/Journey.h"
#include "tests/server/Restarts.h"
#include "ui/analytics/ImprovementSurvey.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {
namespace {

struct InterruptedPurchaseTest : Restarts {
  void Play(const std::function<void()>& a_run) const {
    Restarts::Play([&] {
      Journey::Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
      a_run();
    });
  }

  static std::vector<std::string> Rows(const char* a_column) {
    TransactionReceiptDB::Instance();  // creates the tables
    Database journal(OS::GetStableFilesDirectory() + "/Transactions.db");
    std::vector<std::string> rows;
    const std::string column = a_column;
    const auto found = column == "transactionState" ? journal.Query("select transactionState from transactions")
                       : column == "itemsCreated"   ? journal.Query("select itemsCreated from creation_state")
                                                    : journal.Query("select product from owed");
    for (const DatabaseRow& row : found) rows.push_back(row.Text(a_column));
    return rows;
  }

  static void BuyUntil(const std::function<bool()>& a_isTime) {
    Purchasing::Purchase("tp_small", [](const Purchasing::Response&) {});
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    bool isTime = false;
    TestGameServer::FramesWithoutWaiting([&] { return !(isTime = a_isTime()); });
    EXPECT_TRUE(isTime);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }

  // From the next start on, this device signs in with the given account.
  void LinkDeviceTo(const std::string& a_cid) const {
    const std::string service = "/mobile/rest/external/AuthService/";
    const Json link =
        Json::Parse(server.SendRequest(service + "prepareAccountLink", "cid=" + a_cid + "&codeLength=16"));
    server.SendRequest(service + "createAccountLink",
                       "cid=" + LoginIDs::CID() + "&code=" + link["code"].AsText().value_or(""));
  }
  int32_t TPOnServer() const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    return record["Info"]["ResourceAmount"]["m_resources"]["TP"].AsInt().value_or(0);
  }

  // Checks the gems (TP) once the interrupted purchase has been resumed.
  void ExpectTP(int32_t a_amount) const {
    TestGameServer::Pass(20);
    Journey::Wait([] { return !Journey::Game().Player; });
    const PlayerData& player = *Journey::Game().Player->Data;
    EXPECT_EQ(player.Info->GetResourceBalance(Enums::RTYPE::TP), a_amount);
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["TP"].AsInt(), a_amount);
    for (const char* column : {"transactionState", "itemsCreated", "product"}) {
      EXPECT_EQ(Rows(column), std::vector<std::string>()) << column;
    }
    EXPECT_EQ(Files::Read(OS::GetStableFilesDirectory() + "/DesktopStore.json"), "[]");
  }
};

}  // namespace

TEST_F(InterruptedPurchaseTest, DeliversGoodsOnceAfterAnyInterruption) {
  int32_t tp = 20;
  const auto hasState = [](const char* a_state) {
    return [a_state] { return Rows("transactionState") == std::vector<std::string>{a_state}; };
  };
  const auto isOwed = [] { return Rows("product").size() == 1 && Rows("transactionState").empty(); };
  const auto isThere = [&] {
    return Journey::Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP) == tp + 100;
  };
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"the device has sold it", hasState("1")},
      {"the receipt is verified", hasState("2")},
      {"the device has forgotten it", hasState("3")},
      {"the goods are made, and the answer is lost", isOwed},
      {"the goods are there", isThere},
  };
  for (const auto& [moment, isTime] : moments) {
    SCOPED_TRACE(moment);
    const bool isAnswerLost = &isTime == &moments[3].second;
    Play([&, &stop = isTime] {
      if (tp > 20) ExpectTP(tp);
      if (isAnswerLost) server.Disturb({.call = "RqCRC", .what = Fault::Hold});
      BuyUntil(stop);
    });
    if (isAnswerLost) server.Release("RqCRC");  // if this request was never sent, releases the next one
    tp += 100;
  }
  Play([&] { ExpectTP(tp); });
}

TEST_F(InterruptedPurchaseTest, DeliversGoodsOnlyToPayingAccount) {
  const std::string device = "/mobile/rest/external/AuthService/loginV2";
  const Json other = Json::Parse(server.SendRequest(device, "authenticator=ANONYMOUS&deviceId=other"));
  const std::string otherCid = other["cid"].AsText().value_or("");
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  server.Disturb({.call = "RqCRC", .what = Fault::Code});  // the server does not process the call
  Play([&] {
    Files::Replace(OS::GetStableFilesDirectory() + "/payer", LoginIDs::CID());
    LinkDeviceTo(otherCid);
    BuyUntil([] { return Rows("product").size() == 1 && Rows("transactionState").empty(); });
  });
  Play([&] {
    EXPECT_EQ(LoginIDs::CID(), otherCid);
    TestGameServer::Pass(20);
    EXPECT_EQ(TPOnServer(), 20);
    LinkDeviceTo(Files::Read(OS::GetStableFilesDirectory() + "/payer"));
  });
  Play([&] { ExpectTP(120); });
}

TEST_F(InterruptedPurchaseTest, StartsWithDamagedJournal) {
  Play([&] {
    const std::string journal = OS::GetStableFilesDirectory() + "/Transactions.db";
    for (const char* part : {"-wal", "-shm"}) std::filesystem::remove(journal + part);
    Files::Replace(journal, std::string(8192, 'x'));
    _exit(0);
  });
  Play([&] {
    BuyUntil([] {
      return Journey::Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP) == 120 && Rows("product").empty();
    });
  });
  Play([&] { ExpectTP(120); });
}

// The player is reloaded with the goods before the client receives the response.
TEST_F(InterruptedPurchaseTest, AddsReloadedGoodsOnlyOnce) {
  Play([&] {
    const auto pass = [](const std::function<bool()>& a_waits) {
      TestGameServer::Frames(a_waits);
      EXPECT_FALSE(a_waits());
    };
    server.Disturb({.call = "RqCRC", .what = Fault::Hold});
    TestGameServer::SetSilent("RqCRC", true);
    Purchasing::Purchase("tp_small", [](const Purchasing::Response&) {});
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    pass([&] { return TPOnServer() != 120; });
    const Ref<PlayerData> before(Journey::Game().Player->Data);
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
    pass([&] { return !Journey::Game().Player || Journey::Game().Player->Data == before; });
    server.Release("RqCRC");
    TestGameServer::SetSilent("RqCRC", false);
    pass([] { return !Rows("product").empty(); });
    ExpectTP(120);
  });
}

// Neither the device's store nor the order service knows that the purchase is complete, so it resumes from its receipt.
TEST_F(InterruptedPurchaseTest, RequestsGoodsOnceForRepeatedReceipt) {
  const auto store = [] { return OS::GetStableFilesDirectory() + "/DesktopStore.json"; };
  server.Disturb({.call = "fulfillOrderV2", .what = Fault::Code});
  Play([&] {
    std::string listed;
    bool isLeft = false;
    BuyUntil([&] {
      if (isLeft) return true;
      const std::string now = Files::Exists(store()) ? Files::Read(store()) : "";
      if (now.size() > 2) listed = now;
      if (listed.empty() || Rows("transactionState") != std::vector<std::string>{"2"}) return false;
      ::usleep(100000);  // the device's store removes the purchase meanwhile
      Files::Replace(store(), listed);
      Database(OS::GetStableFilesDirectory() + "/Transactions.db").Execute("delete from transactions");
      return isLeft = true;
    });
  });
  server.Disturb({.call = "verifyPurchase2", .what = Fault::Delay, .seconds = 2});
  Play([&] { ExpectTP(120); });
}

// The same after the goods were created: the reloaded player has them, and the server repeats its response.
TEST_F(InterruptedPurchaseTest, AddsNothingForDeliveredReceipt) {
  const auto store = [] { return OS::GetStableFilesDirectory() + "/DesktopStore.json"; };
  server.Disturb({.call = "fulfillOrderV2", .what = Fault::Code});
  Play([&] {
    std::string listed;
    bool isLeft = false;
    BuyUntil([&] {
      if (isLeft) return true;
      const std::string now = Files::Exists(store()) ? Files::Read(store()) : "";
      if (now.size() > 2) listed = now;
      const bool isThere = Journey::Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP) == 120;
      if (!isThere || now.size() > 2 || !Rows("transactionState").empty() || !Rows("product").empty()) return false;
      Files::Replace(store(), listed);
      return isLeft = true;
    });
  });
  Play([&] { ExpectTP(120); });
}

// Goods that were never delivered must not be deducted.
TEST_F(InterruptedPurchaseTest, DeductsNothingForUndeliveredRefund) {
  server.Disturb({.call = "RqCRC", .what = Fault::Code});  // the server does not process the call
  Play([&] {
    bool isRefunded = false;
    BuyUntil([&] {
      if (isRefunded || Rows("product").size() != 1 || !Rows("transactionState").empty()) return isRefunded;
      server.Refund(QorvUserManager::LocalPlayerHandleID(), "tp_small");
      return isRefunded = true;
    });
  });
  Play([&] { ExpectTP(20); });
}

// The price is charged with the first part.
TEST_F(InterruptedPurchaseTest, DeliversAllPartsOfPackForGems) {
  Play([&] {
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 100);
    _exit(0);
  });
  server.Disturb({.call = "RqCRC", .what = Fault::Code});  // the server does not process the call
  Play([&] {
    Purchasing::Purchase("bundle_starter", [](const Purchasing::Response&) {});
    TestGameServer::FramesWithoutWaiting([&] { return server.Log("done QorvStoreAPI/RqCrStCr").empty(); });
    EXPECT_EQ(TPOnServer(), 50);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(20);
    Journey::Wait([] { return !Journey::Game().Player; });
    const PlayerInfoData& player = *Journey::Game().Player->Data->Info;
    EXPECT_EQ(player.GetResourceBalance(Enums::RTYPE::GOLD), 500 + 1000);
    EXPECT_EQ(player.PurchaseStorage->m_storedItems.size(), 2U);
    EXPECT_EQ(player.GetResourceBalance(Enums::RTYPE::TP), 50);
    EXPECT_EQ(TPOnServer(), 50);
    EXPECT_EQ(Rows("product"), std::vector<std::string>());
  });
}

TEST_F(InterruptedPurchaseTest, ReportsSafeForGemsByMail) {
  Play([&] {
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 100);
    _exit(0);
  });
  server.Disturb({.call = "RqCrCr", .what = Fault::LoseResponse});
  Play([&] {
    Purchasing::Purchase("safe_wooden", [](const Purchasing::Response&) {});
    TestGameServer::FramesWithoutWaiting([&] { return server.Log("done QorvStoreAPI/RqCrCr").empty(); });
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  for (const int start : {1, 2}) {
    SCOPED_TRACE(start);
    Play([&] {
      const int32_t before = TPOnServer();
      TestGameServer::Pass(20);
      Journey::Wait([] { return !Journey::Game().Player; });
      EXPECT_EQ(TPOnServer(), before) << "the price was charged with the first request";
      const auto& mail = QorvMailboxManager::InstanceAsQorvMailboxManager()->Mail();
      EXPECT_EQ(std::ranges::count_if(mail,
                                      [](const Ref<MailFactory::MessageData>& a_mail) {
                                        return As<QorvMailFactory::PendingPurchaseMessage>(a_mail) != nullptr;
                                      }),
                1);
      EXPECT_EQ(Rows("product"), std::vector<std::string>());
    });
  }
}

// The question about the other account appears only in the shop, or if the player waits for the purchase.
TEST_F(InterruptedPurchaseTest, ShowsOffersDespitePurchaseOfOtherAccount) {
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string otherCid = other["cid"].AsText().value_or("");
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  Play([&] {
    LinkDeviceTo(otherCid);
    BuyUntil([] { return Rows("transactionState") == std::vector<std::string>{"1"}; });
  });
  Play([&] {
    TestGameServer::Pass(20);
    EXPECT_FALSE(Journey::Seen<QorvPlatformMessageBox>().IsOpen());
    const Ref<Item> gold(Catalog::Get().GetItem("gold_small"));
    QorvShopProcessQueue& queue = QorvStoreManager::Get().ProcessQueue();
    queue.EnqueueProcess(
        New<QorvCatalogPurchaseProcess>(New<QorvCatalogStoreItem>(gold, false), nullptr, nullptr, nullptr, nullptr));
    TestGameServer::Pass(5);
    ASSERT_TRUE(Journey::Seen<QorvPlatformMessageBox>().IsOpen());
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Other");
    Journey::Wait([&] { return queue.IsQueueActive(); });
    EXPECT_EQ(TPOnServer(), 0);
  });
}

// --- Rewards ---

namespace {

struct InterruptedRewardTest : Restarts {
  InterruptedRewardTest()
      : Restarts({.players = {"Trained"},
                  .content = Journey::ContentWith(
                      {{"Trained", R"("m_surveyMapsCompleted": 7)", R"("m_surveyMapsCompleted": 0)"}})}) {}

  // The next regular batch is then sent in 30 seconds.
  static void SendActions() {
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
  }
  static void End() {
    TestGameServer::Pass(3);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }
};

}  // namespace

TEST_F(InterruptedRewardTest, KeepsGemsOfSurvey) {
  const auto gems = [] { return PlayerData::Current()->Info->GetResourceBalance(Enums::RTYPE::TP); };
  Play([&] {
    EXPECT_EQ(gems(), 20);
    constexpr int32_t c_mill = 5;
    PlayerData::Current()->MapData->LookupPOIByID(c_mill)->SetHighestRewardCollected(3);
    ImprovementSurvey::CheckDisplaySurvey();
    SendActions();
    TestScreen survey = Journey::Seen<ImprovementSurvey>();
    survey.Type("Field", "More hedgehogs");
    TestGameServer::Pass(1);
    survey.Press("Send");
    End();
  });
  Play([&] { EXPECT_EQ(gems(), 40); });
}

TEST_F(InterruptedRewardTest, AdvancesRegionAfterDailyCrate) {
  const auto region = [] { return PlayerData::Current()->Challenges->m_currentDailyRegionIndex; };
  Play([&] {
    EXPECT_EQ(region(), 1);
    PlayerMissionData::Current()->CSR_ForceCompleteDailySubMissions(region());
    ServerActionManager::SendAction(New<CSRCompleteDailyMissionsAction>());
    for (const int32_t mission : {0, region()}) {
      PlayerMissionData::Current()->GetDailyMissionGroups().front()->GetSubMission(mission)->RequestCollectReward(
          nullptr);
    }
    SendActions();
    // Otherwise the region's mission would count its points of interest.
    PlayerData::Current()->MapData->RegionsData.clear();
    TestScreen(TownHUDUI::Instance()).Press("Missions");
    TestGameServer::Pass(2);
    Journey::Seen<MissionsUI>().Press("Crate/Collect");
    End();
  });
  Play([&] { EXPECT_EQ(region(), 2); });
}

}  // namespace qorv
