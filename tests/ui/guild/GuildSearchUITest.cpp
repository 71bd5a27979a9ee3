#include "client/start/QorvSimClient.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct GuildSearchUITest : TestGuildScreens {
  TestScreen Open() {
    const TestScreen search = game.Open("GuildSearchUI");
    Wait([&] { return !search.Get<GuildSearchUI>()->LoadingComplete(); });
    return search;
  }
  static std::vector<GuildInfoView*> Cards(const TestScreen& a_search) {
    return a_search.Top()->GetAllInChildren<GuildInfoView>();
  }
  static std::vector<std::string> Names(const TestScreen& a_search) {
    std::vector<std::string> names;
    for (const GuildInfoView* card : Cards(a_search)) names.push_back(TestScreen(card).Text("Words/Name"));
    return names;
  }
};

}  // namespace

TEST_F(GuildSearchUITest, ListsRequestedGuildsOnceAndLast) {
  Answer("BrowseGuilds", {Guild("C", 12, 1), Guild("B", 5), Guild("A", 5), Guild("R", 1, 1)});
  Answer("GetPlayerRequests", {Guild("R", 1, 1)});
  Answer("RequestMembership", Reply(""));
  const TestScreen search = Open();
  EXPECT_THAT(Names(search), ElementsAre("A", "B", "C", "R"));
  const TestScreen wanted(Cards(search).at(2));
  EXPECT_EQ(wanted.Text("Join"), "Ask");
  EXPECT_EQ(TestScreen(Cards(search).at(3)).Text("Join"), "Asked");

  wanted.Press("Join");
  EXPECT_EQ(wanted.SeenScreen::Press("Join"), "Join is disabled");
  Wait([&] { return !Box().IsOpen(); });
  EXPECT_EQ(Calls("RequestMembership"), 1U);
  EXPECT_EQ(wanted.Text("Join"), "Asked");
  Box().Press("Go");
  game.Settle();
  EXPECT_FALSE(Box().IsOpen());
  Answer("GetPlayerRequests", {Guild("C", 12, 1), Guild("R", 1, 1)});
  search.Press("Others");
  Wait([] { return false; });
  EXPECT_THAT(Names(search), ElementsAre("A", "B", "R", "C"));
}

// Guilds may answer requests while the screen is open.
TEST_F(GuildSearchUITest, UpdatesRequestedGuildsWithEachSearch) {
  Answer("BrowseGuilds", {Guild("A", 5, 1)});
  Answer("SearchGuilds", {Guild("A", 5)});
  const TestScreen search = Open();
  const auto button = [&] { return TestScreen(Cards(search).at(0)).Text("Join"); };
  Answer("GetPlayerRequests", {Guild("A", 5, 1)});
  search.Press("Others");
  TestGameServer::Pass(1);
  EXPECT_EQ(button(), "Asked");
  Answer("GetPlayerRequests", std::vector<Json>());
  search.Type("Field", "A");
  search.Press("Go");
  TestGameServer::Pass(1);
  EXPECT_EQ(button(), "Join");
}

TEST_F(GuildSearchUITest, EmptiesFieldWhenOtherGuildsAreListed) {
  Answer("BrowseGuilds", {Guild("A", 5)});
  const TestScreen search = Open();
  search.Type("Field", "Oak");
  search.Press("Others");
  EXPECT_EQ(search.Find("Field")->GetInChildren<QorvInputField>()->Text(), "");
}

TEST_F(GuildSearchUITest, ReturnsToFirstPageAfterLast) {
  server.Reply("BrowseGuilds", Reply(Json::Array({Guild("A", 5)}).ToText()));
  server.Reply("BrowseGuilds", Reply("", 1));
  server.Reply("BrowseGuilds", Reply(Json::Array({Guild("New", 1)}).ToText()));
  const TestScreen search = Open();
  search.Press("Others");
  Wait([&] { return Names(search).front() == "A"; });
  EXPECT_THAT(Names(search), ElementsAre("New"));
}

TEST_F(GuildSearchUITest, ShowsMessageIfOtherGuildsCannotBeLoaded) {
  Answer("BrowseGuilds", {Guild("A", 5)});
  const TestScreen search = Open();
  Answer("BrowseGuilds", Reply("", 1));
  search.Press("Others");
  Wait([&] { return !Box().IsOpen(); });
  EXPECT_TRUE(Box().IsOpen());
  EXPECT_THAT(Names(search), ElementsAre("A"));
}

TEST_F(GuildSearchUITest, ReloadsGuildAfterRefusedJoin) {
  Answer("BrowseGuilds", {Guild("A", 5)});
  Answer("AddMember", Reply("", 1));
  Answer("GetGuildByID", Reply(Guild("A", 6, 1).ToText()));
  const TestScreen search = Open();
  const TestScreen card(Cards(search).at(0));
  EXPECT_EQ(card.Text("Join"), "Join");
  card.Press("Join");
  Wait([&] { return !Box().IsOpen() || card.Text("Join") == "Join"; });
  EXPECT_EQ(card.Text("Join"), "Ask");
}

TEST_F(GuildSearchUITest, IgnoresLateSearchResults) {
  Answer("BrowseGuilds", {Guild("A", 5)});
  const TestScreen search = Open();
  server.Reply("SearchGuilds", Reply(Json::Array({Guild("Late", 1)}).ToText()), TestGameServer::c_late);
  server.Reply("SearchGuilds", Reply(Json::Array({Guild("Oak", 1)}).ToText()));
  search.Type("Field", "Late");
  search.Press("Go");
  TestGameServer::Pass(10);
  EXPECT_THAT(Names(search), ElementsAre("A"));
  search.Type("Field", "Oak");
  search.Press("Go");
  Wait([&] { return Names(search).front() == "A"; });
  TestGameServer::Pass(20);
  EXPECT_THAT(Names(search), ElementsAre("Oak"));

  server.Reply("SearchGuilds", "broken", TestGameServer::c_late);
  search.Press("Go");
  search.Press("Go");
  search.Press("Window/Close");
  game.Settle();
  EXPECT_FALSE(search.IsOpen());
  Guilds().SearchGuilds("Oak", nullptr, nullptr);
  TestGameServer::Pass(20);
  EXPECT_FALSE(Box().IsOpen());
}

TEST_F(GuildSearchUITest, ShowsWaitingSignUntilResponse) {
  server.Reply("BrowseGuilds", Reply(Json::Array({Guild("A", 5)}).ToText()), TestGameServer::c_late);
  server.Reply("SearchGuilds", Reply("", 1), TestGameServer::c_late);
  const TestScreen search = game.Open("GuildSearchUI");
  EXPECT_TRUE(search.IsShown("Body/Waiting"));
  Wait([&] { return !search.Get<GuildSearchUI>()->LoadingComplete(); });
  EXPECT_FALSE(search.IsShown("Body/Waiting"));
  search.Type("Field", "Oak");
  search.Press("Go");
  EXPECT_TRUE(search.IsShown("Body/Waiting"));
  Wait([&] { return !Box().IsOpen(); });
  EXPECT_FALSE(search.IsShown("Body/Waiting"));
}

TEST_F(GuildSearchUITest, ShowsMessageForEmptyResultAndSearchesAgain) {
  Answer("BrowseGuilds", Reply("", 1));
  const TestScreen search = Open();
  EXPECT_TRUE(search.IsShown("Nobody"));
  const std::string failed = search.Text("Nobody/Text");
  Answer("BrowseGuilds", std::vector<Json>());
  search.Press("Nobody/Fill");
  Wait([&] { return search.Text("Nobody/Text") == failed; });  // an empty result has a different text than a failure
  Answer("BrowseGuilds", {Guild("A", 19), Guild("Full", 20), Guild("Closed", 3, 2)});
  search.Press("Nobody/Fill");
  Wait([&] { return search.IsShown("Nobody"); });
  EXPECT_THAT(Names(search), ElementsAre("Closed", "A", "Full"));
  for (GuildInfoView* card : Cards(search)) card->OnJoinButtonClicked();
  Wait([] { return false; });
  EXPECT_EQ(Calls("AddMember"), 1U);
  EXPECT_EQ(Calls("RequestMembership"), 0U);
}

TEST_F(GuildSearchUITest, OpensForRemovedMemberAfterRewards) {
  const auto settings = New<GuildSettings>();
  settings->m_joinGuildMinPlayerLevel = 1;
  game.Client().GuildConfig = New<GuildConfig>(settings);
  SetGuild(Guild("Oaks", 1), {Member("me", 2, 3, 1200)});
  game.Open("TownHUDUI");
  game.Open("GuildChatView");
  SafeOpenUI::OpenSafePreview(SafePrefabType::IRON);
  SetGuild(Guild("", 0), {});
  const auto isOpen = [&] { return game.Canvas().Owner().GetInChildren<GuildSearchUI>() != nullptr; };
  EXPECT_TRUE(Box().IsOpen());
  EXPECT_FALSE(isOpen());
  SafeOpenUI::CloseSafeOpen();
  game.Settle();
  EXPECT_TRUE(isOpen());
}

}  // namespace qorv
