// Tests sending events to the offer service, and the offers in its responses.
#include "analytics/marketing/QSMarketingManager.h"

#include "client/town/TownClientManager.h"
#include "engine/scene/Scenes.h"
#include "store/offers/EventCounts.h"
#include "tests/store/offers/TestOffers.h"
#include "tutorial/TutorialManager.h"
#include "ui/analytics/RateTheGame.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct QSMarketingManagerTest : TestOffers {
  QSMarketingManager& manager = *QSMarketingManager::Instance();

  QSMarketingManagerTest() { manager.Init(); }
  std::vector<std::string> Posted() {
    std::vector<std::string> posted;
    for (const Listener::Request& request : server.Asked("getInterstitialOfferV2")) {
      posted.push_back(request.Fields()["event"] + " " + request.Fields()["eventCount"]);
    }
    return posted;
  }
  void Answer(const std::string& a_reply) { server.Reply("getInterstitialOfferV2", a_reply); }
};

constexpr const char* c_noOffer = R"({"status": 1112})";
constexpr const char* c_offer = R"({"status": 0, "publicRelIds": ["abc", "def"]})";

TEST_F(QSMarketingManagerTest, PostsTriggersWithTheirNumber) {
  Answer(c_noOffer);
  manager.CheckForDMOffers();
  EXPECT_TRUE(manager.PostEvent("TownLevel", {7}));
  EXPECT_TRUE(manager.PostEvent("TokenUpgrade", {5, 12}));
  TestGameServer::Pass(1);
  EXPECT_TRUE(Posted().empty());
  manager.CheckForDMOffers();
  TestGameServer::Pass(1);
  EXPECT_THAT(Posted(), ElementsAre("TownLevel_7 1", "TokenUpgrade_5_12 1"));
  EXPECT_FALSE(manager.AnyOffersAvailable());

  // A failed request still increases the number.
  server.Reply("getInterstitialOfferV2", "", "500 Oh");
  Answer(c_offer);
  for (int i = 0; i < 3; ++i) {
    manager.PostEvent("TownLevel", {7});
    manager.CheckForDMOffers();
    TestGameServer::Pass(20);
  }
  EXPECT_EQ(Posted().back(), "TownLevel_7 4");
  EXPECT_TRUE(manager.AnyOffersAvailable());
  EXPECT_EQ(EventCounts::GetCount("C1", "TownLevel_7"), 5);
  EXPECT_EQ(EventCounts::GetCount("C1", "other"), EventCounts::FIRST_VALUE);
  EXPECT_EQ(EventCounts::GetCount("C2", "other"), EventCounts::NOT_PRESENT);
}

TEST_F(QSMarketingManagerTest, DiscardsTriggersOfPreviousPlayer) {
  Answer(c_noOffer);
  manager.PostEvent("TownLevel", {7});
  manager.Init();
  manager.PostLoginEvent();
  manager.CheckForDMOffers();
  TestGameServer::Pass(1);
  EXPECT_THAT(Posted(), ElementsAre("Login 1"));
}

TEST_F(QSMarketingManagerTest, OpensOnlyOneRatingScreen) {
  TestGameServer::settings["proj.PackageName"] = "game";
  const auto screens = [] { return Scenes::All<RateTheGame>().size(); };
  for (int i = 0; i < 2; ++i) {
    manager.PromptToRateTheApp(true);
    manager.PromptToRateTheApp(true);
    TestGameServer::Pass(2);
    EXPECT_EQ(screens(), 1U);
  }
}

TEST_F(QSMarketingManagerTest, AcceptsResponseAfterTimeout) {
  Answer(c_offer);
  server.Reply("getInterstitialOfferV2", [first = true](const Listener::Request&) mutable {
    const bool isLate = std::exchange(first, false);
    return Listener::Reply{.status = isLate ? TestGameServer::c_late : "200 OK",
                           .headers = "Content-Type: application/json\r\n",
                           .body = isLate ? c_offer : c_noOffer};
  });
  manager.PostEvent("One");
  manager.CheckForDMOffers();
  manager.PostEvent("Two");
  manager.CheckForDMOffers();
  TestGameServer::Pass(14);
  EXPECT_THAT(Posted(), ElementsAre("One 1"));
  manager.CheckForDMOffers();
  TestGameServer::Pass(2);
  manager.CheckForDMOffers();
  TestGameServer::Frames([&] { return Posted().size() < 2; });
  TestGameServer::Frames([&] { return !manager.AnyOffersAvailable(); });
  EXPECT_THAT(Posted(), ElementsAre("One 1", "Two 1"));
}

TEST_F(QSMarketingManagerTest, UpdatesCatalogEveryTwoMinutes) {
  Open(Offer("a", "", In(5)));
  const size_t before = server.Asked("getCatalog").size();
  std::vector<bool> answers;
  const auto ask = [&](bool a_forced) {
    const size_t known = answers.size();
    manager.CatalogUpdate(a_forced, [&](bool a_isFine) { answers.push_back(a_isFine); });
    server.Frames([&] { return answers.size() == known; });
    return server.Asked("getCatalog").size() - before;
  };
  EXPECT_EQ(ask(false), 1U);
  TestGameServer::Pass(119);
  EXPECT_EQ(ask(false), 1U);
  EXPECT_EQ(ask(true), 2U);
  TestGameServer::Pass(122);
  server.Reply("getCatalog", [](const Listener::Request&) { return Listener::Reply{.status = "500 Error"}; });
  EXPECT_EQ(ask(false), 3U);
  EXPECT_EQ(ask(false), 4U) << "a failed update must be repeated";

  EXPECT_EQ(QSMarketingManager::GetDMEventName("a{0}b", {7}), "a7b");
  EXPECT_EQ(QSMarketingManager::GetDMEventName("a", {7}), "a");
  EXPECT_FALSE(QSMarketingManager::GetDMEventName("a{0}", {7, 8}));
}

}  // namespace
}  // namespace qorv
