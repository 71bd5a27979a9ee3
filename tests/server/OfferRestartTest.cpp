// Offers open by themselves once the player is idle in his town, and only once, however often the game is restarted.
#include <gmock/gmock.h>

#include "analytics/marketing/QSMarketingManager.h"
#include "foundation/files/Files.h"
#include "platform/device/OS.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/Purchasing.h"
#include "tests/server/Journey.h"
#include "tests/server/Restarts.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/offers/DMOfferUIMulti.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct OfferRestartTest : Restarts {
  explicit OfferRestartTest(const LocalServer::Options& a_server = {.offers = true}) : Restarts(a_server) {}

  void Play(const std::function<void()>& a_run) const {
    Restarts::Play([&] {
      Journey::Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
      a_run();
    });
  }
  void Offer(std::initializer_list<const char*> a_groups) const {
    for (const char* group : a_groups) server.StartOffer(QorvUserManager::LocalPlayerHandleID(), group, 3600);
    QSMarketingManager::Instance()->UpdateCatalog();
    Journey::Wait([] { return !DMOfferUI::InstanceOpen(); });
  }
  static void ExpectNoOffer() {
    TestGameServer::Pass(20);
    EXPECT_FALSE(DMOfferUI::InstanceOpen());
  }
};

struct LevelOfferTest : OfferRestartTest {
  static Journey::Edit Experienced() {
    return {"Trained", "\"MaxActiveCitizens\": 4",
            "\"MaxActiveCitizens\": 4, \"m_XP\": {\"m_points\": 400, \"m_level\": 2}"};
  }
  LevelOfferTest()
      : OfferRestartTest({.players = {"Trained"}, .content = Journey::ContentWith({Experienced()}), .offers = true}) {}
};

}  // namespace

TEST_F(OfferRestartTest, ShowsTwoOffersInSequenceOnlyOnce) {
  Play([&] {
    Offer({"Kite", "Three"});
    EXPECT_EQ(DMOfferUI::NumInstancesOpen(), 1);
    const auto closeOne = [] {
      const TestScreen one = Journey::Seen<DMOfferUISingle>();
      one.IsOpen() ? one.Press("Offer/Close") : Journey::Seen<DMOfferUIMulti>().Press("Panel/Close");
      TestGameServer::Pass(5);
    };
    closeOne();
    EXPECT_EQ(DMOfferUI::NumInstancesOpen(), 1);
    closeOne();
    ExpectNoOffer();
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["m_viewedDMOffers"].Items().size(), 4U);
  });
  Play([] { ExpectNoOffer(); });
}

TEST_F(OfferRestartTest, DeliversPaidOfferDespiteDamagedFile) {
  const std::string sold = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  Play([&] {
    Offer({"Founder"});
    Journey::Seen<DMOfferUISingle>().Press("Buy");
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::FramesWithoutWaiting([&] { return !Files::Exists(sold) || Files::Read(sold).size() < 10; });
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Files::Replace(sold, Files::Read(sold).substr(0, 10));
  const auto expectGoods = [&] {
    ExpectNoOffer();
    const PlayerInfoData& info = *Journey::Game().Player->Data->Info;
    EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 20 + 250);
    EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::GOLD), 500 + 2500);
    EXPECT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Shop/Offer")) << "a bought offer must not be shown";
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["TP"].AsInt(), 270);
  };
  Play(expectGoods);
  Play(expectGoods);
}

// The device's store has removed the purchase, but the game server has not created the goods yet.
TEST_F(OfferRestartTest, RemovesOfferAfterLateDelivery) {
  const std::string sold = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  server.Disturb({.call = "RqCRC", .what = Fault::Code});
  Play([&] {
    Offer({"Founder"});
    Journey::Seen<DMOfferUISingle>().Press("Buy");
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::FramesWithoutWaiting([&] { return !Files::Exists(sold) || Files::Read(sold) != "[]"; });
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    ExpectNoOffer();
    EXPECT_EQ(Journey::Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP), 20 + 250);
    EXPECT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Shop/Offer"));
  });
}

// The device's store reports the payment after the next start, when the offer is no longer in the catalog.
TEST_F(OfferRestartTest, DeliversOfferPaidAfterItsEnd) {
  Play([&] {
    Offer({"Founder"});
    Journey::Seen<DMOfferUISingle>().Press("Buy");
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Other");
    TestGameServer::Pass(5);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  server.Forward(2 * 3600);
  const auto loads = [&] { return server.Log("done PlayerDataStore/LoadPlayerData").size(); };
  const size_t before = loads();
  Play([&] {
    ExpectNoOffer();
    const PlayerInfoData& info = *Journey::Game().Player->Data->Info;
    EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 20 + 250);
    EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::GOLD), 500 + 2500);
    EXPECT_EQ(loads(), before + 2) << "once at the start, and once after the delivery";
  });
}

// The program ends before the response for the first part of the offer.
TEST_F(OfferRestartTest, ReportsRestOfOfferForGemsAfterItsEnd) {
  Play([&] { server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 100); });
  server.Disturb({.call = "RqCRC", .what = Fault::Hold});
  Play([&] {
    Offer({"Crystals"});
    Purchasing::Purchase("offer_crystals", [](const Purchasing::Response&) {});
    TestGameServer::FramesWithoutWaiting([&] { return server.Log("done QorvStoreAPI/RqCRC").empty(); });
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  server.Release("RqCRC");
  server.Forward(2 * 3600);
  Play([&] {
    TestGameServer::Pass(20);
    const std::string mail =
        server.SendRequest("/mobile/rest/external/MailboxService/getMessagesV2", "cid=" + LoginIDs::CID());
    EXPECT_NE(mail.find("QorvPendingPurchase"), std::string::npos) << mail;
  });
}

TEST_F(LevelOfferTest, ShowsFoundersOfferAtThirdLevel) {
  Play([] {
    const TestScreen home(&MainUICanvas::Instance()->Owner());
    home.Press("Town/LevelUp");
    TestGameServer::Pass(10);
    EXPECT_FALSE(DMOfferUI::InstanceOpen());
    home.Press("TownLevelUpDetailsUI(Clone)/Continue");
    TestGameServer::Pass(5);
    for (int taps = 0; SafeOpenUI::IsOpen() && taps < 40; ++taps) {
      TestFingers::TapPixel({568, 130});
      TestGameServer::Pass(1.5F);
    }
    TestGameServer::Pass(20);
    const TestScreen offer = Journey::Seen<DMOfferUISingle>();
    EXPECT_EQ(offer.Text("Ribbon"), "Founder's crate");
    offer.Press("Offer/Close");
    TestGameServer::Pass(3);
  });
  Play([] { ExpectNoOffer(); });
}

}  // namespace qorv
