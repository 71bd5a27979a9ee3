// Tests the lists of FriendsUI with a fake friend service.
#include "ui/friends/FriendsUI.h"

#include <gmock/gmock.h>

#include <future>

#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/net/Url.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/PersistManager.h"
#include "net/QVWWW.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/friends/CloseFriendSlotView.h"
#include "ui/friends/CloseFriendsUI.h"

namespace qorv {
namespace {

struct FriendsUITest : testing::Test {
  FriendsUITest() {
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
    TestGameServer::settings["ui.MessageBoxTID"] = "7009007";
    QVWWW::Instance();
    game.emplace("Trained");
    LoginIDs::Install();
    server.Reply("ping", R"({"status":0})");
    server.Reply("getAvatarImageList", R"({"status":0})");
    server.Reply("loginV2", R"({"status":0,"cid":"c1","profileId":"p1","playerId":"me","playerHandle":"Fox"})");
    server.Reply("load", "{}");
    server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":[]})");
  }
  void SignIn() {
    LoginClient& client = LoginClient::Get();
    client.Login(true, false);
    TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
    TestGameServer::Pass(2);
  }
  static std::string Records(const std::string& a_ids, const std::string& a_more = "") {
    std::string records;
    for (const char id : a_ids) {
      records += std::string(records.empty() ? "" : ",") + R"({"playerId":")" + id + R"(","playerHandle":"<b>)" + id +
                 "\"" + a_more + "}";
    }
    return "[" + records + "]";
  }
  static size_t Rows(const TestScreen& a_screen, const char* a_section) {
    return a_screen.Find(a_section)->GetAllInChildren<FriendEntry>().size();
  }

  static std::vector<FriendEntry*> Entries(const TestScreen& a_screen, const char* a_section) {
    return a_screen.Find(a_section)->GetAllInChildren<FriendEntry>();
  }

  TestGameServer server;
  std::optional<TestGame> game;
};

}  // namespace

TEST_F(FriendsUITest, ListsAllKindsOfFriendsAndRecommendsPlayers) {
  game->Player().PvP->SetCurrentBandID(3);
  server.Reply("getRelationships", R"({"status":0,"friendCount":4,"maxFriendCount":50,"outgoingInvitations":)" +
                                       Records("P") + R"(,"friends":{"qvfriends":)" + Records("ABC") +
                                       R"(,"recommendedSocialFriends":)" +
                                       Records("DE", R"(,"recommendedByAuthenticators":"4")") + "}}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  EXPECT_EQ(friends.Text("Search/Count"), "6 / 50");
  EXPECT_EQ(Rows(friends, "Content/Friends"), 5U);
  EXPECT_EQ(Rows(friends, "Content/Pending"), 1U);
  EXPECT_EQ(TestScreen(friends.Find("Content/Friends")->GetInChildren<FriendEntry>()).Text("Words/Name"),
            EscapeTags("<b>A"));

  // Loading more data about a friend must not end the edit mode.
  FriendsUI::Instance()->EditButtonToggled(true);
  FriendEntry& row = *friends.Find("Content/Friends")->GetInChildren<FriendEntry>();
  row.FriendData()->SetFriendData(New<PlayerSummaryData>());
  EXPECT_TRUE(TestScreen(&row).Find("Buttons/Remove")->Active());
  const TestScreen elsewhere(friends.Find("Content/Friends")->GetAllInChildren<FriendEntry>().back());
  EXPECT_FALSE(elsewhere.Find("Buttons/Remove")->Active());  // friends from linked accounts cannot be removed

  std::vector<std::string> asked;
  for (const Listener::Request& request : server.Asked("getRecommendedEveryoneV2")) {
    const std::string form = UnescapeUrl(request.body);
    asked.push_back(form.substr(form.find("minValue"), form.find(",\"valueType") - form.find("minValue")));
  }
  EXPECT_THAT(asked, testing::ElementsAre(R"(minValue":"12884901888","maxValue":"25769803775")",
                                          R"(minValue":"1","maxValue":"4294967295")"));
}

TEST_F(FriendsUITest, MarksRowOnlyWhileFriendIsCloseFriend) {
  std::string slots;
  server.Reply("GetCloseFriendsData", [&slots](const Listener::Request&) {
    const Json reply =
        Json::Object({{"status", 0}, {"statusMessage", ""}, {"result", R"({"m_slots":[)" + slots + "]}"}});
    return Listener::Reply{.headers = "Content-Type: application/json\r\n", .body = reply.ToText()};
  });
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{"qvfriends":)" + Records("A") + "}}");
  SignIn();
  server.Reply("getAvatarInfo", R"({"status":0,"result":)" + Records("A") + "}");
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const TestScreen row(friends.Find("Content/Friends")->GetInChildren<FriendEntry>());
  const auto border = [&row] { return row.Find("Face")->Get<Picture>()->GetColor(); };
  const Color before = border();
  const auto after = [&](const std::string& a_slots) {
    slots = a_slots;
    friends.Get<CloseFriendsUI>()->UpdateView();
    TestGameServer::Pass(3);
    return border();
  };
  EXPECT_NE(after(R"({"m_handleID":"A","m_state":2})"), before);
  EXPECT_EQ(after(""), before);  // the invitation was cancelled
}

TEST_F(FriendsUITest, LimitsMedalsOfCloseFriend) {
  const TestScreen row = game->Open("FriendEntry");
  const auto medals = [&row] { return row.Find("Medals")->GetAllInChildren<Picture>(false).size(); };
  row.Get<FriendEntry>()->SetAsCloseFriend(3);
  EXPECT_EQ(medals(), 3U);
  row.Get<FriendEntry>()->SetAsCloseFriend(100'000'000);
  EXPECT_EQ(medals(), 50U);
}

TEST_F(FriendsUITest, BlockedPlayersDoNotCountAsFriends) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":2,"blocked":)" + Records("BCD") +
                                       R"(,"friends":{"qvfriends":)" + Records("A") + "}}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  auto* section = friends.Get<CloseFriendsUI>();
  section->ContentGO()->SetActive(true);
  const auto record = New<CloseFriendsDisplayData>();
  record->m_emptySlotIndices = {0};
  section->Init(record, true);
  TestGameServer::Pass(1);
  TestScreen(friends.Top()->GetInChildren<CloseFriendSlotView>()).Press("Free/Invite");
  EXPECT_TRUE(friends.IsShown("Invite/Window"));
}

// The rows are created over several frames.
TEST_F(FriendsUITest, EditModeWorksWithOnlyPendingRequests) {
  server.Reply("getRelationships",
               R"({"status":0,"friendCount":1,"maxFriendCount":50,"outgoingInvitations":)" + Records("P") + "}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  friends.Press("Search/Edit");
  const TestScreen asked(friends.Find("Content/Pending")->GetInChildren<FriendEntry>());
  EXPECT_TRUE(asked.Find("Buttons/Remove")->Active());
}

TEST_F(FriendsUITest, LoadsSummariesOfManyFriends) {
  const std::string ids = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcd";
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{"qvfriends":)" + Records(ids) + "}}");
  std::string records;
  for (const char* field : {"ELO", "PvPRank", "TownLevel", "Wins", "VP", "RewardBand"}) {
    records += std::string(records.empty() ? "" : ",") + R"({"contextId":"SERVER-s-VTS","objectId":")" + field +
               R"(","data":{"Obj":3}})";
  }
  server.Reply("load", [records](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: application/json\r\n", .body = R"({"result":[)" + records + "]}"};
  });
  SignIn();
  PersistManager::Get().StartPersistence(false, nullptr);
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(20);
  EXPECT_EQ(Rows(friends, "Content/Friends"), ids.size());
  std::string missing;
  for (const FriendEntry* row : friends.Find("Content/Friends")->GetAllInChildren<FriendEntry>()) {
    if (!row->FriendData()->HasFriendData()) missing += row->FriendData()->HandleID();
  }
  EXPECT_EQ(missing, "");
}

TEST_F(FriendsUITest, KeepsScrollPositionWhenListIsUpdated) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{"qvfriends":)" +
                                       Records("ABCDEFGHIJKLMNOPQRSTUVWXYZabcd") + "}}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(20);
  auto* list = friends.Find("Content/Friends")->GetInParents<ScrollView>();
  list->SetPositionY(0);
  TestGameServer::Pass(1);
  const auto place = [list] { return list->Content()->Owner().LocalPosition().y; };
  const float before = place();
  LocalPlayerHandle::OnFriendListUpdated.Raise();
  for (int i = 0; i < 30; ++i) {
    TestClock::Frames(1, 0.02f);
    ASSERT_NEAR(place(), before, 0.1f) << "after " << i << " frames";
  }
}

TEST_F(FriendsUITest, KeepsRowsOfRemainingFriends) {
  const auto answer = [this](const char* a_ids) {
    server.Reply("getRelationships",
                 R"({"status":0,"maxFriendCount":50,"friends":{"qvfriends":)" + Records(a_ids) + "}}");
  };
  const auto ids = [](const std::vector<FriendEntry*>& a_rows) {
    std::string ids;
    for (const FriendEntry* row : a_rows) ids += row->FriendData()->HandleID();
    return ids;
  };
  answer("ABCD");
  answer("EDAFC");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const std::vector<FriendEntry*> before = Entries(friends, "Content/Friends");
  ASSERT_EQ(ids(before), "ABCD");
  TestGameServer::Pass(30);
  const std::vector<FriendEntry*> after = Entries(friends, "Content/Friends");
  ASSERT_EQ(ids(after), "EDAFC");
  EXPECT_EQ(after[1], before[3]);
  EXPECT_EQ(after[2], before[0]);
  EXPECT_EQ(after[4], before[2]);
}

TEST_F(FriendsUITest, UpdatesNamesInRemainingRows) {
  for (const char* list : {R"([{"playerId":"A","playerHandle":"Ann"}])",
                           R"([{"playerId":"A","playerHandle":"Ava"},{"playerId":"B","playerHandle":"Bo"}])"}) {
    server.Reply("getRelationships",
                 std::string(R"({"status":0,"maxFriendCount":50,"friends":{"qvfriends":)") + list + "}}");
  }
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const TestScreen row(Entries(friends, "Content/Friends").at(0));
  EXPECT_EQ(row.Text("Words/Name"), "Ann");
  TestGameServer::Pass(30);
  EXPECT_EQ(Entries(friends, "Content/Friends").size(), 2U);
  EXPECT_EQ(row.Text("Words/Name"), "Ava");
}

TEST_F(FriendsUITest, ReportsFailedChangesAfterScreenHasClosed) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"blocked":)" + Records("B") +
                                       R"(,"friends":{"qvfriends":)" + Records("A") + "}}");
  server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":)" + Records("S") + "}");
  std::promise<void> closing;
  const std::shared_future<void> isClosed = closing.get_future().share();
  for (const char* call : {"removeRelationship", "inviteFriend"}) {
    server.Reply(call, [call, isClosed](const Listener::Request&) {
      TestGameServer::SetSilent(call, true);
      isClosed.wait();
      return Listener::Reply{.headers = "Content-Type: application/json\r\n", .body = R"({"status":7})"};
    });
  }
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const auto press = [&](const char* a_section, const char* a_button) {
    TestScreen(Entries(friends, a_section).at(0)).Press(a_button);
    TestGameServer::Pass(1);
  };
  const auto boxes = [&] { return game->Canvas().Owner().GetAllInChildren<QorvPlatformMessageBox>(); };
  const auto confirm = [&] {
    TestScreen(boxes().at(0)).Press("Buttons/Go");
    TestGameServer::Pass(1);
  };
  press("Content/Blocked", "Unblock");
  confirm();
  friends.Press("Search/Edit");
  press("Content/Friends", "Remove");
  confirm();
  friends.Press("Search/Done");
  press("Content/Recommended", "Add");
  FriendsUI::Instance()->CloseButtonClicked(false);
  TestGameServer::Pass(1);
  ASSERT_FALSE(FriendsUI::Instance());
  ASSERT_EQ(boxes().size(), 0U);

  for (const char* call : {"removeRelationship", "inviteFriend"}) TestGameServer::SetSilent(call, false);
  closing.set_value();
  TestGameServer::FramesWithoutWaiting([&] { return boxes().size() < 3; });
  TestGameServer::Pass(1);
  std::string texts;
  for (const QorvPlatformMessageBox* box : boxes()) texts += TestScreen(box).Text("Message") + "\n";
  EXPECT_THAT(texts, testing::HasSubstr("This may not have worked."));
  EXPECT_THAT(texts, testing::HasSubstr("A may still be your friend"));
  EXPECT_THAT(texts, testing::HasSubstr("may not have got your request"));
}

TEST_F(FriendsUITest, KeepsRowAfterRefusedFriendRequest) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{}})");
  server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":)" + Records("S") + "}");
  server.Reply("getAvatarInfo", R"({"status":0,"result":)" + Records("S") + "}");
  server.Reply("inviteFriend", R"({"status":2400})");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  friends.Type("Search/Field", "fox ");
  friends.Press("Search/Go");
  TestGameServer::Pass(2);
  const TestScreen own(friends.Find("Content/Found")->GetInChildren<FriendEntry>());
  EXPECT_FALSE(own.IsShown("Visit") || own.IsShown("Add"));

  friends.Type("Search/Field", "<b>S");
  friends.Press("Search/Go");
  TestGameServer::Pass(2);
  const auto row = [&] { return TestScreen(friends.Find("Content/Found")->GetInChildren<FriendEntry>()); };
  row().Press("Add");
  TestGameServer::Pass(2);
  const TestScreen box(game->Canvas().Owner().GetInChildren<MessageBox>());
  EXPECT_EQ(box.Text("Message"), "You have as many friends as there is room for.");
}

TEST_F(FriendsUITest, DoesNotCallListFullBeforeItIsLoaded) {
  server.Reply("getRelationships", R"({"status":1})");
  server.Reply("getAvatarInfo", R"({"status":0,"result":)" + Records("S") + "}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  EXPECT_EQ(friends.Text("Friends/Empty/Text"), "Your friends are not loaded yet. Try again in a while.");
  friends.Type("Search/Field", "<b>S");
  friends.Press("Search/Go");
  TestGameServer::Pass(2);
  TestScreen(friends.Find("Content/Found")->GetInChildren<FriendEntry>()).Press("Add");
  TestGameServer::Pass(2);
  const TestScreen box(game->Canvas().Owner().GetInChildren<MessageBox>());
  EXPECT_EQ(box.Text("Message"), "Your friends are not loaded yet. Try again in a while.");
}

TEST_F(FriendsUITest, OffersNoSecondRequestToFoundPlayer) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{}})");
  server.Reply("getAvatarInfo", R"({"status":0,"result":)" + Records("S") + "}");
  server.Reply("inviteFriend", R"({"status":0})");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const auto search = [&] {
    friends.Type("Search/Field", "<b>S");
    friends.Press("Search/Go");
    TestGameServer::Pass(2);
    return TestScreen(friends.Find("Content/Found")->GetInChildren<FriendEntry>());
  };
  search().Press("Add");
  TestGameServer::Pass(2);
  TestScreen(game->Canvas().Owner().GetInChildren<MessageBox>()).Press("Go");
  TestGameServer::Pass(2);
  EXPECT_FALSE(search().IsShown("Add"));
}

TEST_F(FriendsUITest, KeepsFoundPlayerWhenRecommendationsChange) {
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":50,"friends":{}})");
  server.Reply("getAvatarInfo", R"({"status":0,"result":)" + Records("S") + "}");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  friends.Type("Search/Field", "<b>S");
  friends.Press("Search/Go");
  TestGameServer::Pass(2);
  LocalPlayerHandle::OnRecommendedFriendsUpdated.Raise();
  TestGameServer::Pass(2);
  EXPECT_EQ(Rows(friends, "Content/Found"), 1U);
  LocalPlayerHandle::OnFriendListUpdated.Raise();
  TestGameServer::Pass(2);
  EXPECT_EQ(Rows(friends, "Content/Found"), 0U);
}

TEST_F(FriendsUITest, AcceptedPlayerIsNoLongerRecommended) {
  server.Reply("getRelationships",
               R"({"status":0,"maxFriendCount":50,"friends":{},"incomingInvitations":)" + Records("S") + "}");
  server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":)" + Records("S") + "}");
  server.Reply("acceptInvitation", R"({"status":0})");
  SignIn();
  const TestScreen friends = game->Open("FriendsUI");
  TestGameServer::Pass(3);
  const TestScreen row(friends.Find("Content/Recommended")->GetInChildren<FriendEntry>());
  row.Press("Add");
  TestGameServer::Pass(2);
  EXPECT_EQ(Rows(friends, "Content/Recommended"), 0U);
  EXPECT_FALSE(friends.IsShown("Content/Recommended"));
}

}  // namespace qorv
