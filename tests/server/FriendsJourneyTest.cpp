// A player finds friends: by their names, from the list of those whom he might like, and by their profiles.
#include "client/town/TownClientManager.h"
#include "server/Journey.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/QorvUISettings.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendEntry.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

struct FriendsJourneyTest : Journey {
  static TestScreen Open() {
    TestScreen(TownHUDUI::Instance()).Press("Buttons/Friends");
    TestGameServer::Pass(4);
    return Seen<FriendsUI>();
  }
  static TestScreen Row(const std::string& a_name) {
    for (const FriendEntry* row : MainUICanvas::Instance()->Owner().GetAllInChildren<FriendEntry>()) {
      if (TestScreen(row).Text("Words/Name") == a_name) return TestScreen(row);
    }
    ADD_FAILURE() << a_name << " is not there";
    return TestScreen(static_cast<Component*>(nullptr));
  }
  static void Find(const TestScreen& a_friends, const std::string& a_name) {
    a_friends.Type("Search/Field", a_name);
    a_friends.Press("Search/Go");
    TestGameServer::Pass(3);
  }
  static void Confirm() {
    ASSERT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(2);
  }
  static int32_t FriendCount() { return QorvUserManager::LocalPlayerHandle()->CurrentFriendCount(); }
  static std::string BoxText() { return Seen<QorvPlatformMessageBox>().Text("Message"); }
};

}  // namespace

TEST_F(FriendsJourneyTest, AFriendIsFoundVisitedAndLeft) {
  TestScreen friends = Open();
  Find(friends, "Rival");
  Row("Rival").Press("Add");
  TestGameServer::Pass(3);
  Confirm();
  TestGameServer::Pass(31);  // Rival has said yes
  EXPECT_EQ(FriendCount(), 1);
  EXPECT_EQ(friends.Text("Search/Count"), "1 / 50");
  Row("Rival").Press("Visit");
  TestGameServer::Pass(2);
  Wait([] { return TownClientManager::Instance()->TownMode() != TownMode::Friend; });
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Home");
  TestGameServer::Pass(2);
  Wait([] { return TownClientManager::Instance()->TownMode() != TownMode::Home; });

  friends = Open();
  friends.Press("Search/Edit");
  TestGameServer::Pass(1);
  Row("Rival").Press("Remove");
  TestGameServer::Pass(2);
  Confirm();
  TestGameServer::Pass(31);
  EXPECT_EQ(FriendCount(), 0);
  EXPECT_TRUE(friends.IsShown("Friends/Empty"));
}

// The answer about the first one comes last.
TEST_F(FriendsJourneyTest, TheProfileShowsWhomThePlayerHasChosenLast) {
  const TestScreen friends = Open();
  for (const char* name : {"Rival", "Baron"}) {
    Find(friends, name);
    EXPECT_TRUE(Row(name).IsOpen());
  }
  Row("Baron").Press("");
  TestGameServer::Pass(3);
  const TestScreen profile = Seen<PlayerProfileDetailsUI>();
  EXPECT_EQ(profile.Text("Right/Name"), "Baron");
  EXPECT_TRUE(profile.IsShown("Foot/Add"));
  server.Disturb({.call = "inviteFriend", .what = Fault::Refuse, .code = 2400});
  profile.Press("Foot/Add");
  TestGameServer::Pass(3);
  Confirm();
  profile.Press("Foot/Block");
  TestGameServer::Pass(2);
  Confirm();
  TestGameServer::Pass(2);
  Confirm();
  EXPECT_TRUE(profile.IsShown("Foot/Unblock"));
  EXPECT_FALSE(profile.IsShown("Foot/Add"));
  EXPECT_EQ(server.Log("done FriendService/blockRelationship").size(), 1U);
}

}  // namespace qorv
