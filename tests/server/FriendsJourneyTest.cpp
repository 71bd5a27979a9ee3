// Finding friends by name, in the list of suggestions and on profiles.
#include "client/town/TownClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Input.h"
#include "engine/screen/TextInput.h"
#include "localisation/LocalizationText.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendEntry.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerAvatarSelectionView.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/friends/TownNamer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/options/OptionsView.h"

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
    ADD_FAILURE() << a_name << " is not in the list";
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
  static TestScreen OpenAccount() {
    TestScreen(TownHUDUI::Instance()).Press("Side/Options");
    TestGameServer::Pass(2);
    const TestScreen options = Seen<OptionsView>();
    options.Press("Tabs/Makers/Other");
    TestGameServer::Pass(1);
    return options;
  }
  static void Rename(const TestScreen& a_options) {
    a_options.Press("Account/Rename");
    TestGameServer::Pass(2);
    const TestScreen namer = Seen<TownNamer>();
    namer.Type("Field", "Ada");
    TestGameServer::Pass(1);
    namer.Press("Accept");
    TestGameServer::Pass(2);
  }
  // Returns the key of the chosen picture.
  static std::string ChoosePicture(const TestScreen& a_options, size_t a_index) {
    a_options.Press("Account/Face");
    TestGameServer::Pass(4);
    const TestScreen faces = Seen<PlayerAvatarSelectionView>();
    const PlayerAvatarView* face = faces.Top()->GetAllInChildren<PlayerAvatarView>().at(a_index);
    const std::string key = face->AvatarData()->Key();
    TestScreen(face).Press("");
    faces.Press("Take");
    TestGameServer::Pass(4);
    return key;
  }
  static PlatformUsers Blocked() {
    PlatformUsers blocked;
    QorvUserManager::LocalPlayerHandle()->LoadUsersByRelationship(
        LocalPlayerHandle::Relationship::BlockedUser, [&blocked](const PlatformUsers& a_users) { blocked = a_users; });
    TestGameServer::Pass(1);
    return blocked;
  }
  static int32_t FriendCount() { return QorvUserManager::LocalPlayerHandle()->CurrentFriendCount(); }
  static std::string BoxText() { return Seen<QorvPlatformMessageBox>().Text("Message"); }
};

}  // namespace

TEST_F(FriendsJourneyTest, FindsVisitsAndRemovesFriend) {
  TestScreen friends = Open();
  EXPECT_TRUE(Row("Rival").IsShown("Numbers/Score"));
  EXPECT_EQ(Row("Rival").Text("Numbers/Score"), "1,000");
  Find(friends, "Rival");
  Row("Rival").Press("Add");
  TestGameServer::Pass(3);
  Confirm();
  TestGameServer::Pass(31);  // Rival accepts the request
  EXPECT_EQ(FriendCount(), 1);
  EXPECT_EQ(friends.Text("Search/Count"), "1 / 50");
  friends.Press("Search/Count");
  TestGameServer::Pass(1);
  friends.Press("Body/About");  // shows the explanation
  TestGameServer::Pass(1);
  Row("Rival").Press("Visit");
  TestGameServer::Pass(2);
  Wait([] { return TownClientManager::Get().TownMode() != TownMode::Friend; });
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Home");
  TestGameServer::Pass(2);
  Wait([] { return TownClientManager::Get().TownMode() != TownMode::Home; });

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

TEST_F(FriendsJourneyTest, SendsOneGiftPerFriendAndDay) {
  const TestScreen friends = Open();
  EXPECT_FALSE(friends.IsShown("Friends/Gifts"));
  Find(friends, "Rival");
  Row("Rival").Press("Add");
  TestGameServer::Pass(3);
  Confirm();
  TestGameServer::Pass(31);
  friends.Press("Gifts/Send");
  TestGameServer::Pass(3);
  EXPECT_EQ(BoxText(), LocalizationText("Friends", "GiftsSent").Text());
  Confirm();
  EXPECT_FALSE(friends.IsShown("Friends/Gifts"));
  server.Forward(24 * 60 * 60);
  TestGameServer::Pass(31);
  EXPECT_TRUE(friends.IsShown("Friends/Gifts"));
}

// The response for the first player arrives last.
TEST_F(FriendsJourneyTest, ShowsProfileOfLastSelection) {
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

TEST_F(FriendsJourneyTest, AllowsOneRenameAndManyPictures) {
  const TestScreen options = OpenAccount();
  Rename(options);
  EXPECT_EQ(options.Text("Account/Words/Name"), "Ada");
  EXPECT_EQ(QorvUserManager::LocalPlayerHandle()->userName(), "Ada");
  EXPECT_EQ(options.SeenScreen::Press("Account/Rename"), "Account/Rename is disabled");
  EXPECT_EQ(TestScreen(WorldRegionTownNameHUDUI::Instance()).Text("Town/Name"), "Ada");

  const std::string key = ChoosePicture(options, 2);
  EXPECT_FALSE(Seen<PlayerAvatarSelectionView>().IsOpen());
  EXPECT_EQ(QorvUserManager::LocalPlayerHandle()->FindAvatarKey(), key);
}

TEST_F(FriendsJourneyTest, RenameStartsWithCurrentName) {
  Game().PlayerTown->Data->TownName = "Oakhamm";
  OpenAccount().Press("Account/Rename");
  TestGameServer::Pass(2);
  const TestScreen namer = Seen<TownNamer>();
  EXPECT_EQ(namer.Find("Field")->Get<TextInput>()->Text(), "Oakhamm");
  const Button& accept = *namer.Find("Accept")->Get<Button>();
  EXPECT_FALSE(accept.Interactive()) << "it would use up the only change";
  Input::KeyDown(KeyCode::Backspace);
  TestGameServer::Pass(0.1f);
  EXPECT_EQ(namer.Find("Field")->Get<TextInput>()->Text(), "Oakham");
  EXPECT_TRUE(accept.Interactive());
}

TEST_F(FriendsJourneyTest, StopsWaitingForPictureThatCannotBeLoaded) {
  const TestScreen options = OpenAccount();
  server.Disturb({.call = "Qorv_Portrait_03", .what = Fault::Code, .times = 100, .code = 404});
  ASSERT_EQ(ChoosePicture(options, 2), "Qorv_Portrait_03");
  EXPECT_TRUE(options.IsShown("Account/Face/Loading"));
  TestGameServer::Pass(70);
  EXPECT_FALSE(options.IsShown("Account/Face/Loading"));
}

TEST_F(FriendsJourneyTest, RenamesTownAfterLostResponse) {
  const TestScreen options = OpenAccount();
  server.Disturb({.call = "setAvatarInfoV2", .what = Fault::LoseResponse});
  Rename(options);
  EXPECT_EQ(options.Text("Account/Words/Name"), "Ada");
  EXPECT_EQ(TestScreen(WorldRegionTownNameHUDUI::Instance()).Text("Town/Name"), "Ada");
}

// Otherwise the service would have the new name, but the town the old one.
TEST_F(FriendsJourneyTest, KeepsNamePromptUntilResponse) {
  const TestScreen options = OpenAccount();
  server.Disturb({.call = "setAvatarInfoV2", .what = Fault::Hold});
  TestGameServer::SetSilent("setAvatarInfoV2", true);
  Rename(options);
  EXPECT_NE(Seen<TownNamer>().SeenScreen::Press("Close"), "");
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<TownNamer>().IsOpen());
  EXPECT_TRUE(LoadingPopupUI::Instance());
  server.Release("setAvatarInfoV2");
  TestGameServer::SetSilent("setAvatarInfoV2", false);
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<TownNamer>().IsOpen());
  EXPECT_FALSE(LoadingPopupUI::Instance());
  EXPECT_EQ(QorvUserManager::LocalPlayerHandle()->userName(), "Ada");
  EXPECT_EQ(Game().PlayerTown->DisplayName(), "Ada");
}

TEST_F(FriendsJourneyTest, RestoresPictureBeforeResponseToNewOne) {
  const TestScreen options = OpenAccount();
  const std::string former = ChoosePicture(options, 2);
  server.Disturb({.call = "setAvatarInfoV2", .what = Fault::Hold});
  TestGameServer::SetSilent("setAvatarInfoV2", true);
  ChoosePicture(options, 3);
  ChoosePicture(options, 2);
  server.Release("setAvatarInfoV2");
  TestGameServer::SetSilent("setAvatarInfoV2", false);
  TestGameServer::Pass(4);
  EXPECT_EQ(QorvUserManager::LocalPlayerHandle()->FindAvatarKey(), former);
}

// The response for the first player arrives after the profile of the second one was opened.
TEST_F(FriendsJourneyTest, IgnoresLateResponseForPreviousProfile) {
  Open();
  TestGameServer::Pass(301);  // cached player data expires
  server.Disturb({.call = "GetPlayerSummaryInfo", .what = Fault::Hold});
  TestGameServer::SetSilent("GetPlayerSummaryInfo", true);
  const auto profile = [] { return Seen<PlayerProfileDetailsUI>(); };
  Row("Rival").Press("");
  TestGameServer::Pass(3);
  EXPECT_EQ(profile().Text("Right/Name"), "Rival");
  profile().Press("Window/Close");
  TestGameServer::Pass(3);
  Row("Baron").Press("");
  TestGameServer::Pass(3);
  server.Release("GetPlayerSummaryInfo");
  TestGameServer::SetSilent("GetPlayerSummaryInfo", false);
  TestGameServer::Pass(3);
  EXPECT_EQ(profile().Text("Right/Name"), "Baron");
  EXPECT_EQ(profile().Text("Standing/Score"), "3,400");
  profile().Press("Foot/Block");
  TestGameServer::Pass(2);
  Confirm();
  TestGameServer::Pass(2);
  const PlatformUsers blocked = Blocked();
  ASSERT_EQ(blocked.size(), 1U);
  EXPECT_EQ(blocked[0]->userName(), "Baron");
}

TEST_F(FriendsJourneyTest, ReportsFailedFriendRequest) {
  const TestScreen friends = Open();
  server.Disturb({.call = "inviteFriend", .what = Fault::Refuse, .code = 2400});
  Row("Rival").Press("Add");
  TestGameServer::Pass(3);
  EXPECT_EQ(BoxText(), "You have as many friends as there is room for.");
  Confirm();
  server.Disturb({.call = "inviteFriend", .what = Fault::Ignore});
  TestGameServer::SetSilent("inviteFriend", true);
  Row("Rival").Press("Add");
  TestGameServer::Pass(93);
  EXPECT_NE(BoxText(), "");
  Confirm();
  TestGameServer::SetSilent("inviteFriend", false);
  EXPECT_EQ(friends.Text("Search/Count"), "0 / 50");
  Row("Rival").Press("Add");
  TestGameServer::Pass(33);
  Confirm();
  EXPECT_EQ(FriendCount(), 1);
}

TEST(FriendsRestartTest, KeepsFriendAndNameAfterRestart) {
  const DateTime now = Clock::Utc();
  const LocalServer server;
  const auto play = [&](const std::function<void()>& a_run) {
    InNewProcess([&] {
      TestClock clock;
      clock.SetUtc(now);
      Journey::StartClient();
      a_run();
    });
  };
  play([] {
    const TestScreen friends = FriendsJourneyTest::Open();
    FriendsJourneyTest::Find(friends, "Rival");
    FriendsJourneyTest::Row("Rival").Press("Add");
    TestGameServer::Pass(33);
    FriendsJourneyTest::Confirm();
    EXPECT_EQ(FriendsJourneyTest::FriendCount(), 1);
    friends.Press("Window/Close");
    TestGameServer::Pass(1);
    FriendsJourneyTest::Rename(FriendsJourneyTest::OpenAccount());
    TestGameServer::Pass(60);  // all actions are sent to the server
  });
  play([] {
    EXPECT_EQ(TestScreen(WorldRegionTownNameHUDUI::Instance()).Text("Town/Name"), "Ada");
    EXPECT_NE(QorvUserManager::LocalPlayerAvatarSprite(), nullptr);
    const TestScreen options = FriendsJourneyTest::OpenAccount();
    EXPECT_EQ(options.SeenScreen::Press("Account/Rename"), "Account/Rename is disabled");
    options.Press("Window/Close");
    TestGameServer::Pass(1);
    EXPECT_EQ(FriendsJourneyTest::Open().Text("Search/Count"), "1 / 50");
    EXPECT_TRUE(FriendsJourneyTest::Row("Rival").IsShown("Visit"));
  });
}

}  // namespace qorv
