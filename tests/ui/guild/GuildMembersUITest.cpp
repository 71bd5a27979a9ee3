// Tests GuildMembersUI and GuildMemberLeaderboardView.
#include <atomic>

#include "engine/screen/text/MarkUp.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildSafe.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIManager.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/guild/GuildMemberLeaderboardView.h"
#include "ui/guild/GuildMembersUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using enum GuildMemberRole;

struct GuildMembersUITest : TestGuildScreens {
  // Opens GuildMembersUI as GuildChatView does.
  TestScreen Open() {
    const TestScreen hub = game.Open("GuildInfoView");
    const TestScreen screen = game.Open("GuildMembersUI");
    screen.Get<GuildMembersUI>()->SetGuildInfoView(hub.Get<GuildInfoView>());
    Wait([&] { return screen.IsShown("Loading"); });
    return screen;
  }
  static std::vector<std::string> Names(const TestScreen& a_screen) {
    std::vector<std::string> names;
    for (const GuildMemberEntry* row : a_screen.Top()->GetAllInChildren<GuildMemberEntry>()) {
      names.push_back(TestScreen(row).Text("Words/Name"));
    }
    return names;
  }
};

}  // namespace

TEST_F(GuildMembersUITest, SortsMembersByChosenMethod) {
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  safe->AddStars(3, "Z");
  SetGuild(Guild("Oaks", 3), {Member("X", 1, 3, 1200, 4), Member("Y", 0, 3, 1500, 9), Member("Z", 0, 3, 1200, 4)},
           safe);
  const TestScreen screen = Open();
  EXPECT_THAT(Names(screen), ElementsAre("Y", "X", "Z"));
  EXPECT_EQ(screen.Text("Window/Header"), "Oaks");
  EXPECT_FALSE(screen.IsShown("Review"));
  EXPECT_EQ(Calls("GetGuildRequests"), 0U);  // plain members cannot see the requests
  screen.Press("Sort");
  EXPECT_THAT(Names(screen), ElementsAre("Y", "X", "Z"));
  EXPECT_EQ(screen.Text("Sort"), "By gifts");
  screen.Press("Sort");
  EXPECT_THAT(Names(screen), ElementsAre("Z", "X", "Y"));
  EXPECT_EQ(TestScreen(screen.Top()->GetAllInChildren<GuildMemberEntry>()[0]).Text("Stars"), "3");
  screen.Press("Sort");
  EXPECT_EQ(screen.Text("Sort"), "By rank");
}

TEST_F(GuildMembersUITest, OfficersApproveJoinRequests) {
  constexpr const char* c_long = "<size=900>Q";
  const std::vector<Json> members = {Member("me", 1, 3, 1200), Member("Y", 0, 3, 1500)};
  SetGuild(Guild("Oaks", 2), members);
  Answer("GetGuildRequests", {Member("P", 0, 1, 900), Member(c_long, 0, 1, 900)});
  server.Reply("UpdateRequest", Reply("", 1));
  server.Reply("UpdateRequest", Reply(""));
  const TestScreen screen = Open();
  EXPECT_THAT(Names(screen), ElementsAre("P", EscapeTags(c_long), "Y", "me"));
  EXPECT_EQ(TestScreen(screen.Top()->GetAllInChildren<GuildMemberEntry>()[0]).Text("Role"), "Would like to join");
  const size_t asked = Calls("GetGuildRequests");
  screen.Press("Review/Approve");
  Wait([&] { return Calls("GetGuildRequests") == asked; });  // reloaded after a failure, too
  EXPECT_THAT(Names(screen), ElementsAre("P", EscapeTags(c_long), "Y", "me"));
  Box().Press("Go");
  game.Settle();

  Answer("GetGuildRequests", {Member("Q", 0, 1, 900)});
  Answer("getMembers",
         Json::Object({{"status", 0}, {"members", Json::Array({members[0], members[1], Member("P", 0, 1, 900)})}})
             .ToText());
  screen.Press("Review/Approve");
  Wait([&] { return Names(screen).size() < 4 || Names(screen).back() != "P"; });
  EXPECT_THAT(Names(screen), ElementsAre("Q", "Y", "me", "P"));

  Answer("GetGuildRequests", Reply("", 1));
  const size_t before = Calls("GetGuildRequests");
  screen.Get<GuildMembersUI>()->UpdateView();
  Wait([&] { return Calls("GetGuildRequests") == before; });
  EXPECT_THAT(Names(screen), ElementsAre("Q", "Y", "me", "P"));  // a failed request must not clear the list
}

TEST_F(GuildMembersUITest, ListsMembersEvenIfJoinRequestsFailToLoad) {
  SetGuild(Guild("Oaks", 1), {Member("me", 2, 3, 1200)});
  Answer("GetGuildRequests", Reply("", 1));
  Answer("GetGuildInvites", "broken");
  const TestScreen screen = Open();
  EXPECT_THAT(Names(screen), ElementsAre("me"));
  SetGuild(Guild("", 0), {});
  EXPECT_FALSE(screen.IsOpen());
}

TEST_F(GuildMembersUITest, IgnoresLateResponseOfPreviousGuild) {
  const TestScreen search = game.Open("GuildSearchUI");
  auto& view = *search.Get<GuildMemberLeaderboardView>();
  const auto open = [&](const std::string& a_guild) {
    const auto guild = New<QorvGuildInfo>();
    guild->GuildID = guild->Name = a_guild;
    view.UpdateView(guild);
  };
  const auto members = [](const std::string& a_name, int32_t a_given) {
    return Json::Object({{"status", 0},
                         {"members", Json::Array({Member("low", 2, 3, 900, a_given), Member(a_name, 0, 2, 950)})}})
        .ToText();
  };
  server.Reply("getMembers", members("first", 0), TestGameServer::c_late);
  server.Reply("getMembers", members("second", 0));
  open("First");
  TestGameServer::Pass(1);
  open("Second");
  const TestScreen list(&view);
  EXPECT_EQ(list.Text("Header"), "Second");
  Wait([&] { return list.IsShown("Loading"); });
  EXPECT_THAT(Names(list), ElementsAre("low", "second"));
  EXPECT_EQ(TestScreen(list.Top()->GetAllInChildren<GuildMemberEntry>()[0]).Text("Score"), "3,900");

  // After a failure, the list keeps loading and repeats the request.
  std::atomic<int> asked = 0;
  server.Reply("getMembers", [&](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                           .body = ++asked == 1 ? "broken" : members("third", 0)};
  });
  open("Third");
  Wait([&] { return asked == 0; });
  TestGameServer::Pass(1);
  EXPECT_TRUE(list.IsShown("Loading"));
  Wait([&] { return list.IsShown("Loading"); });
  EXPECT_THAT(Names(list), ElementsAre("low", "third"));
  list.Press("Close");
  EXPECT_FALSE(list.IsOpen());
  EXPECT_TRUE(search.IsOpen());
}

TEST_F(GuildMembersUITest, ShowsNewMasterAfterPassingOnLeadership) {
  UIManager::Get();
  const auto members = [](int32_t a_role, int32_t a_other) {
    return std::vector<Json>{Member("me", a_role, 3, 1200), Member("Y", a_other, 3, 1500)};
  };
  SetGuild(Guild("Oaks", 2), members(2, 1));
  const TestScreen list = game.Open("GuildMemberLeaderboardView");
  list.Get<GuildMemberLeaderboardView>()->UpdateView(Ref<GuildInfo>(Guilds().LocalGuildInfo()));
  Wait([&] { return list.IsShown("Loading"); });
  const auto roles = [&] {
    std::vector<std::string> texts;
    for (const GuildMemberEntry* row : list.Top()->GetAllInChildren<GuildMemberEntry>()) {
      texts.push_back(TestScreen(row).Text("Role"));
    }
    return texts;
  };
  EXPECT_THAT(roles(), ElementsAre("Officer", "Master"));

  list.Press("GuildMemberRow(Clone)");
  game.Settle();
  auto* profile = UIManager::Get().GetUI<PlayerProfileDetailsUI>();
  ASSERT_TRUE(profile);
  Answer("SetGuildMemberRole", Reply(""));
  profile->OnPromoteGuildRoleButtonClicked();
  game.Settle();
  Answer("getMembers", Json::Object({{"status", 0}, {"members", Json::Array(members(1, 2))}}).ToText());
  Box().Press("Buttons/Go");
  TestGameServer::Pass(5);
  EXPECT_THAT(roles(), ElementsAre("Master", "Officer"));
  EXPECT_FALSE(UIManager::Get().GetUI<PlayerProfileDetailsUI>());
}

// The guild is updated regularly.
TEST_F(GuildMembersUITest, AcceptsConfirmationAfterListWasUpdated) {
  UIManager::Get();
  SetGuild(Guild("Oaks", 2), {Member("me", 2, 3, 1200), Member("Y", 1, 3, 1500)});
  Answer("GetGuildRequests", std::vector<Json>());
  Answer("GetGuildInvites", std::vector<Json>());
  Answer("SetGuildMemberRole", Reply(""));
  const TestScreen screen = Open();
  screen.Press("GuildMemberRow(Clone)");
  game.Settle();
  auto* profile = UIManager::Get().GetUI<PlayerProfileDetailsUI>();
  ASSERT_TRUE(profile);
  profile->OnPromoteGuildRoleButtonClicked();
  game.Settle();
  screen.Get<GuildMembersUI>()->UpdateView();
  TestGameServer::Pass(2);
  Box().Press("Buttons/Go");
  TestGameServer::Pass(2);
  EXPECT_EQ(Calls("SetGuildMemberRole"), 1U);
}

// A refused change means that another member has changed the guild.
TEST_F(GuildMembersUITest, UpdatesMembersAfterRefusedChange) {
  UIManager::Get();
  const Json me = Member("me", 2, 3, 900);
  const Json other = Member("Z", 0, 3, 1200);
  SetGuild(Guild("Oaks", 3), {Member("Y", 0, 3, 1500), other, me});
  Answer("SetGuildMemberRole", Reply("", 1));
  Answer("RemoveMember", Reply("", 1));
  const TestScreen screen = Open();
  const auto change = [&](const char* a_button, const std::vector<Json>& a_left) {
    screen.Press("GuildMemberRow(Clone)");
    game.Settle();
    Answer("getMembers", Json::Object({{"status", 0}, {"members", Json::Array(a_left)}}).ToText());
    TestScreen(UIManager::Get().GetUI<PlayerProfileDetailsUI>()).Press(a_button);
    Wait([&] { return !Box().IsOpen(); });
    Box().Press("Buttons/Go");
    TestGameServer::Pass(2);
    EXPECT_FALSE(UIManager::Get().GetUI<PlayerProfileDetailsUI>());
  };
  change("Foot/Promote", {other, me});
  EXPECT_THAT(Names(screen), ElementsAre("Z", "me"));
  change("Foot/Revoke", {me});
  EXPECT_THAT(Names(screen), ElementsAre("me"));

  Answer("UsurpGuildMaster", Reply("", 1));
  const Json member = Member("me", 0, 3, 900);
  SetGuild(Guild("Oaks", 2), {Member("Y", 2, 3, 1500), member});  // last activity of the master: 1970
  change("Foot/Replace", {member});
}

TEST_F(GuildMembersUITest, HidesInvitationsAfterLosingMasterRole) {
  const TestScreen list = game.Open("GuildMemberLeaderboardView");
  auto& view = *list.Get<GuildMemberLeaderboardView>();
  Answer("GetGuildRequests", std::vector<Json>());
  Answer("GetGuildInvites", {Member("I", 0, 1, 900)});
  const auto names = [&](int32_t a_role) {
    SetGuild(Guild("Oaks", 1), {Member("me", a_role, 3, 1200)});
    view.UpdateView(Ref<GuildInfo>(Guilds().LocalGuildInfo()));
    TestGameServer::Pass(3);
    return Names(list);
  };
  EXPECT_THAT(names(2), ElementsAre("I", "me"));
  EXPECT_THAT(names(1), ElementsAre("me"));
}

TEST_F(GuildMembersUITest, NumbersOnlyMembers) {
  const TestScreen list = game.Open("GuildMemberLeaderboardView");
  const auto isFirstNumbered = [&] {
    list.Get<GuildMemberLeaderboardView>()->UpdateView(Ref<GuildInfo>(Guilds().LocalGuildInfo()));
    TestGameServer::Pass(3);
    return TestScreen(list.Top()->GetAllInChildren<GuildMemberEntry>()[0]).IsShown("Place");
  };
  SetGuild(Guild("Oaks", 1), {Member("me", 2, 3, 1200)});
  Answer("GetGuildRequests", {Member("P", 0, 1, 900)});
  EXPECT_FALSE(isFirstNumbered());
  Answer("GetGuildRequests", std::vector<Json>());
  EXPECT_TRUE(isFirstNumbered());  // reuses the row
}

}  // namespace qorv
