// Close friends, played through the screens: from the invitation to the rewards that both players get for won fights.
#include "analytics/attribution/AttributionSdk.h"
#include "engine/animation/Animator.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "services/friends/QorvUserManager.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "tests/server/EventJourney.h"
#include "tests/support/NewProcess.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/friends/CloseFriendSlotView.h"
#include "ui/friends/CloseFriendsRewardProgressPanel.h"
#include "ui/friends/CloseFriendsUI.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

const Journey::Edit c_fromTheFirstLevel = {"Trained", "\"m_closeFriendsAvailableLvl\": 3",
                                           "\"m_closeFriendsAvailableLvl\": 1"};

struct CloseFriendsJourneyTest : EventJourney {
  CloseFriendsJourneyTest() : EventJourney({c_fromTheFirstLevel}) {}

  static TestScreen Open() {
    TestScreen(TownHUDUI::Instance()).Press("Buttons/Friends");
    WaitUntilIdle();
    return Seen<FriendsUI>();
  }
  static TestScreen Slot(size_t a_index) {
    const auto slots = MainUICanvas::Instance()->Owner().GetAllInChildren<CloseFriendSlotView>();
    return TestScreen(a_index < slots.size() ? slots[a_index] : nullptr);
  }
  static std::string Invite(size_t a_slot) {
    Slot(a_slot).Press("Free/Invite");
    TestGameServer::Pass(1);
    Seen<FriendsUI>().Press("Invite/Window/Body/Column/SMS");
    WaitUntilIdle();
    return Device::Actions().empty() ? "" : UnescapeUrl(Device::Actions().back().what);
  }
  static std::string Ask(const LocalServer& a_server, const std::string& a_call, const std::string& a_fields) {
    return Json::Parse(a_server.SendRequest("/Game/CloseFriendsAPI/" + a_call, a_fields))["result"].AsText().value_or(
        "");
  }
  std::string Ask(const std::string& a_call, const std::string& a_fields) const {
    return Ask(server, a_call, a_fields);
  }
  static void Befriend(const LocalServer& a_server, const std::string& a_cid, const std::string& a_handle) {
    const std::string by = "ContactID=" + LoginIDsPort::Get().CID();
    const Json invitation = Json::Parse(Ask(a_server, "InviteCloseFriend", by + "&a_slotIndex=0"));
    const std::string id = "&a_inviteID=" + invitation["m_ID"].AsText().value_or("");
    Ask(a_server, "AcceptCloseFriendInvite",
        "ContactID=" + a_cid + "&a_inviteSourceID=" + QorvUserManager::LocalPlayerHandleID() + id);
    Ask(a_server, "ConfirmCloseFriendInvite", by + "&a_inviteTargetID=" + a_handle + id);
  }
  // Makes the player of another device a close friend.
  void Befriend() {
    const Json other = Json::Parse(
        server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
    handle = other["playerId"].AsText().value_or("");
    Befriend(server, other["cid"].AsText().value_or(""), handle);
  }
  void Advance(int32_t a_points) const {
    Ask("AdvanceSlotProgressBar",
        "ContactID=" + LoginIDsPort::Get().CID() + "&a_slotIndex=0&a_amount=" + std::to_string(a_points));
  }
  static void TapThrough() {
    for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
      SafeOpenUI& reveal = *MainUICanvas::Instance()->Owner().GetInChildren<SafeOpenUI>();
      reveal.Get<Animator>()->State().Is("Summary") ? reveal.Animator_OnClick() : TestScreen(&reveal).Press("Shade");
      TestGameServer::Pass(1);
    }
    TestGameServer::Pass(3);
  }
  // Checks that gold and tokens are the same on the screen, in the client and on the server.
  static void ExpectSameGains(const LocalServer& a_server) {
    const Json record = a_server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(), Gold());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(), Gold());
    std::map<int32_t, int32_t> tokens, there;
    for (const auto& unit : Game().Player->Data->Town->AllCitizens) tokens[unit->TemplateID()] = unit->RewardTokens();
    for (const Json& unit : record["Town"]["AllCitizens"].Items()) {
      there[unit["TID"].AsInt().value_or(0)] = unit["TOK"].AsInt().value_or(0);
    }
    EXPECT_EQ(tokens, there);
  }

  std::string handle;  // player id of the friend
};

}  // namespace

TEST_F(CloseFriendsJourneyTest, KeepsInvitationForAWeek) {
  PlayerData::Current()->Town->TownName = "Home [2]";
  Open();
  const std::string message = Invite(2);
  EXPECT_TRUE(message.starts_with("sms:?body=I am building a little town called Home [2].")) << message;
  EXPECT_NE(message.find("&af_sub1=" + QorvUserManager::LocalPlayerHandleID() + "&af_sub2="), std::string::npos);
  EXPECT_TRUE(Slot(2).Text("Pending/Left").starts_with("7d") || Slot(2).Text("Pending/Left").starts_with("6d"));
  for (const size_t free : {0U, 1U, 3U}) EXPECT_TRUE(Slot(free).IsShown("Free"));

  // Cancels the invitation; a second one expires while the screen is open.
  Slot(2).Press("Pending/Cancel");
  WaitUntilIdle();
  EXPECT_TRUE(Slot(2).IsShown("Free"));
  Invite(3);
  EXPECT_TRUE(Slot(3).IsShown("Pending"));
  AdvanceServer(7 * 24 * c_hour + 60);
  TestGameServer::Pass(70);
  EXPECT_TRUE(Slot(3).IsShown("Free"));
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(CloseFriendsJourneyTest, ShowsChangesAfterLostResponses) {
  Open();
  server.Disturb({.call = "InviteCloseFriend", .what = Fault::LoseResponse});
  Invite(2);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  EXPECT_TRUE(Slot(2).IsShown("Pending"));
  server.Disturb({.call = "CancelCloseFriendInvite", .what = Fault::LoseResponse});
  Slot(2).Press("Pending/Cancel");
  WaitUntilIdle();
  EXPECT_TRUE(Slot(2).IsShown("Free"));
}

TEST_F(CloseFriendsJourneyTest, GivesRewardsOnceDespiteServerFaults) {
  Befriend();
  Advance(3);
  const TestScreen friends = Open();
  EXPECT_EQ(friends.Text("All/Progress"), "1/4");

  server.Disturb({.call = "CollectReward", .what = Fault::Refuse, .code = 1, .text = "BadParameters"});
  Slot(0).Press("Collect");
  WaitUntilIdle();
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  ASSERT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  ExpectSameGains(server);

  // The response is lost. On the second request, the server returns the same rewards.
  const int32_t gold = Gold();
  server.Disturb({.call = "CollectReward", .what = Fault::LoseResponse});
  Slot(0).Press("Collect");
  WaitUntilIdle();
  TapThrough();
  EXPECT_GT(Gold(), gold);
  ExpectSameGains(server);
  EXPECT_FALSE(Slot(0).IsShown("Collect"));

  // Collects the shared reward of all friends and closes the screen before the response.
  server.Disturb({.call = "CollectReward", .what = Fault::Hold});
  TestGameServer::SetSilent("CollectReward", true);
  friends.Top()->GetInChildren<CloseFriendsRewardProgressPanel>()->CollectSafeReward();
  TestGameServer::Pass(1);
  friends.Press("Window/Close");
  TestGameServer::Pass(10);
  server.Release("CollectReward");
  TestGameServer::SetSilent("CollectReward", false);
  WaitUntilIdle();
  TapThrough();
  ExpectSameGains(server);
}

TEST_F(CloseFriendsJourneyTest, CountsVictoriesInQuestsAndOnEventMaps) {
  constexpr int32_t c_quest = 101, c_citizen = 1, c_squatters = 4, c_hamlet = 101;
  Befriend();
  const auto victories = [this] {
    const Json data = Json::Parse(Ask("GetCloseFriendsData", "ContactID=" + LoginIDsPort::Get().CID()));
    return data["m_slots"][0]["m_rewardProgressBar"]["PRG"].AsInt();
  };
  ASSERT_EQ(victories(), 0);
  Game().Combat->AttackQuestPOI(QuestManager::Get().GetQuestTemplate(c_quest), c_citizen);
  BeginFight();
  Fight(-14, 4);  // next to the towers
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // outside of the summary, to close it
  Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(victories(), 1);
  StartEvents({"Squatters"});
  const Ref map(Events().m_activeMapContainer.FindInLast(c_squatters));
  Game().Combat->AttackEventPOI(map, c_hamlet, false);
  Win();
  EXPECT_EQ(victories(), 2);
}

TEST_F(CloseFriendsJourneyTest, ShowsMessageAfterLastReward) {
  Befriend();
  Advance(1000);
  const TestScreen friends = Open();
  const std::string name = friends.Get<CloseFriendsUI>()->Data()->m_slots.at(0)->m_townName;
  for (int rewards = 1; rewards <= 5; ++rewards) {
    EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen()) << rewards;
    Slot(0).Press("Collect");
    WaitUntilIdle();
    TapThrough();
  }
  EXPECT_TRUE(Slot(0).IsShown("Free"));
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().Text("Message").starts_with(name + " and you are best friends now."));
}

TEST_F(CloseFriendsJourneyTest, UpdatesOpenScreenAfterChangesByOthers) {
  const auto idIn = [](const std::string& a_link) { return a_link.substr(a_link.find("&af_sub2=") + 9, 36); };
  const std::string own = "ContactID=" + LoginIDsPort::Get().CID();
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const TestScreen friends = Open();
  const std::string first = idIn(Invite(0));
  Ask("AcceptCloseFriendInvite", "ContactID=" + other["cid"].AsText().value_or("") + "&a_inviteSourceID=" +
                                     QorvUserManager::LocalPlayerHandleID() + "&a_inviteID=" + first);
  AdvanceServer(120);  // receives the message that he accepted
  WaitUntilIdle();
  EXPECT_TRUE(Slot(0).IsShown("Filled"));

  // The invitation is cancelled on another device.
  Ask("CancelCloseFriendInvite", own + "&a_inviteID=" + idIn(Invite(1)));
  EXPECT_TRUE(Slot(1).IsShown("Pending"));
  Slot(1).Press("Pending/Cancel");
  WaitUntilIdle();
  EXPECT_TRUE(Slot(1).IsShown("Free"));

  // An older response arrives after a newer one.
  server.Disturb({.call = "GetCloseFriendsData", .what = Fault::Hold});
  TestGameServer::SetSilent("GetCloseFriendsData", true);
  friends.Get<CloseFriendsUI>()->UpdateView();
  TestGameServer::Pass(1);
  Invite(1);
  server.Release("GetCloseFriendsData");
  TestGameServer::SetSilent("GetCloseFriendsData", false);
  WaitUntilIdle();
  EXPECT_TRUE(Slot(1).IsShown("Pending"));

  // The friend can also be removed from his profile.
  Slot(0).Press("Filled/Profile");
  WaitUntilIdle();
  Seen<PlayerProfileDetailsUI>().Get<PlayerProfileDetailsUI>()->OnRemoveCloseFriendClicked();
  WaitUntilIdle();
  EXPECT_TRUE(Slot(0).IsShown("Free"));
}

TEST_F(CloseFriendsJourneyTest, ConfirmsInvitationAfterReload) {
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const Json invitation =
      Json::Parse(Ask("InviteCloseFriend", "ContactID=" + LoginIDsPort::Get().CID() + "&a_slotIndex=0"));
  QorvSimClient& client = QorvSimClient::Get();
  client.ReconnectingPlayer = true;  // until the player closes the message about the lost connection
  Ask("AcceptCloseFriendInvite", "ContactID=" + other["cid"].AsText().value_or("") +
                                     "&a_inviteSourceID=" + QorvUserManager::LocalPlayerHandleID() +
                                     "&a_inviteID=" + invitation["m_ID"].AsText().value_or(""));
  TestGameServer::Pass(30);
  client.ReloadPlayerData(false, false, false);
  TestGameServer::Pass(30);
  Open();
  EXPECT_TRUE(Slot(0).IsShown("Filled"));
}

TEST_F(CloseFriendsJourneyTest, KeepsMedalsWhenFriendIsRemoved) {
  Befriend();
  Advance(15);
  const TestScreen friends = Open();
  friends.Press("Search/Edit");
  TestGameServer::Pass(1);
  Slot(0).Press("Remove");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  EXPECT_TRUE(Slot(0).IsShown("Free"));
  const auto record = [this](const std::string& a_player) {
    return Json::Parse(
        Ask("GetCloseFriendsDataForPlayer", "ContactID=" + LoginIDsPort::Get().CID() + "&a_playerID=" + a_player));
  };
  const Json theirs = record(handle);
  EXPECT_EQ(theirs["m_emptySlotIndices"].Items().size(), 4U);
  EXPECT_EQ(record(QorvUserManager::LocalPlayerHandleID())["m_suspendedCloseFriends"][0]["m_medalCount"].AsInt(), 2);
  const std::string mail =
      server.SendRequest("/mobile/rest/external/MailboxService/getMessagesV2", "cid=" + LoginIDsPort::Get().CID());
  for (const char* safe : {"\"LootBenefits\":11", "\"LootBenefits\":12"}) EXPECT_NE(mail.find(safe), mail.npos);
}

// The uncollected reward of a former close friend arrives by mail.
TEST_F(CloseFriendsJourneyTest, KeepsCrateWhenAnotherPlayerIsBlocked) {
  Befriend();
  Advance(3);
  Ask("RemoveCloseFriend", "ContactID=" + LoginIDsPort::Get().CID() + "&a_friendID=" + handle);
  TestGameServer::Pass(12);
  const auto mails = [] { return MailboxManager::Get().Mail().size(); };
  ASSERT_EQ(mails(), 2U);  // with the first letter
  QorvUserManager::Get().FindUserByName("Rival", [](const PlatformUsers& a_users) {
    QorvUserManager::LocalPlayerHandle()->BlockUser(As<IAuthUser>(a_users.at(0).Holder()), nullptr);
  });
  WaitUntilIdle();
  EXPECT_EQ(mails(), 2U);
}

TEST_F(CloseFriendsJourneyTest, RemovesBlockedFriend) {
  Befriend();
  const std::string self = LoginIDsPort::Get().CID();
  server.SendRequest("/mobile/rest/external/FriendService/blockRelationship", "cid=" + self + "&playerId=" + handle);
  const Json slots = Json::Parse(Ask("GetCloseFriendsData", "ContactID=" + self));
  EXPECT_EQ(slots["m_emptySlotIndices"].Items().size(), 4U);
}

// After the last reward, the player has no slot for the friend any more, but the friend still has one for the player.
TEST_F(CloseFriendsJourneyTest, RemovesBlockedFriendAfterLastRewardForBoth) {
  Befriend();
  Advance(1000000);
  const std::string by = "ContactID=" + LoginIDsPort::Get().CID();
  const auto freePlaces = [&](const std::string& a_player) {
    const Json slots = Json::Parse(Ask("GetCloseFriendsDataForPlayer", by + "&a_playerID=" + a_player));
    return slots["m_emptySlotIndices"].Items().size();
  };
  for (int i = 0; i < 20 && freePlaces(QorvUserManager::LocalPlayerHandleID()) < 4; ++i) {
    Ask("CollectReward", by + "&a_slotIndex=0&a_breakpointIndex=" + std::to_string(i));
  }
  ASSERT_EQ(freePlaces(QorvUserManager::LocalPlayerHandleID()), 4U);
  ASSERT_EQ(freePlaces(handle), 3U);
  server.SendRequest("/mobile/rest/external/FriendService/blockRelationship",
                     "cid=" + LoginIDsPort::Get().CID() + "&playerId=" + handle);
  EXPECT_EQ(freePlaces(handle), 4U);
}

// Two devices: the second player installs the game through the link of the first. A victory of one fills the bars of
// both.
struct CloseFriendsLinkTest : testing::Test {
  using Test = CloseFriendsJourneyTest;

  void Play(const char* a_device, const std::function<void()>& a_run) {
    constexpr int32_t c_pause = 600;
    InNewProcess([&] {
      FolderPaths paths{Folders::Files() + a_device, Folders::Cache() + a_device, Folders::Data(), "",
                        Folders::Application()};
      Folders::Set(paths);
      Device::Facts().deviceId = a_device;
      TestClock clock;
      clock.SetUtc(now);
      a_run();
    });
    server.Forward(c_pause);  // the server's clock must advance like the game's
    now += TimeSpan::FromSeconds(c_pause);
  }
  DateTime now = Clock::Utc();
  const LocalServer server{{.content = Journey::ContentWith({c_fromTheFirstLevel, Journey::StrongArmy()})}};
  const std::string file = Folders::Cache() + "/invitation";
};

TEST_F(CloseFriendsLinkTest, MakesInvitedPlayerACloseFriend) {
  Play("/one", [&] {
    Journey::StartClient();
    Test::Open();
    const std::string link = Test::Invite(0);
    const auto value = [&link](const std::string& a_name) {
      const size_t begin = link.find(a_name + "=") + a_name.size() + 1;
      return link.substr(begin, link.find('&', begin) - begin);
    };
    Files::Replace(file, Json::Object({{"af_sub1", value("af_sub1")}, {"af_sub2", value("af_sub2")}}).ToText());
  });
  for (const char* call : {"AcceptCloseFriendInvite", "ConfirmCloseFriendInvite"}) {
    server.Disturb({.call = call, .what = Fault::Code});  // the first attempt gets no response
  }
  Play("/two", [&] {
    AttributionStandIn service;
    service.conversionData = Files::Read(file);
    Journey::StartClient();
    TestGameServer::Pass(10);
  });
  EXPECT_EQ(server.Log("done CloseFriendsAPI/AcceptCloseFriendInvite").size(), 1U);
  Play("/one", [&] {
    Journey::StartClient();
    Test::Open().Press("Tabs/Mail");
    Test::WaitUntilIdle();
    Journey::Seen<MailboxPanel>().Press("Window/Close");
    TestGameServer::Pass(1);
    Test::Open();
    EXPECT_TRUE(Test::Slot(0).IsShown("Filled"));
    TestGameServer::Pass(30);
  });
  EXPECT_EQ(server.Log("done CloseFriendsAPI/ConfirmCloseFriendInvite").size(), 1U);
  Play("/two", [&] {
    Journey::StartClient();
    TestGameServer::Pass(30);
    const TestScreen friends = Test::Open();
    EXPECT_TRUE(Test::Slot(0).IsShown("Filled"));
    EXPECT_EQ(friends.Text("Search/Count"), "1 / 50");
  });
}

TEST_F(CloseFriendsLinkTest, RewardsBothFriendsOnceForOneVictory) {
  Play("/two", [&] {
    Journey::StartClient();
    Files::Replace(
        file, Json::Object({{"cid", LoginIDsPort::Get().CID()}, {"handle", QorvUserManager::LocalPlayerHandleID()}})
                  .ToText());
  });
  // The program ends before the first reward is answered.
  Play("/one", [&] {
    Journey::StartClient();
    const Json friendly = Json::Parse(Files::Read(file));
    Test::Befriend(server, friendly["cid"].AsText().value_or(""), friendly["handle"].AsText().value_or(""));
    for (const std::string& player : {LoginIDsPort::Get().CID(), friendly["cid"].AsText().value_or("")}) {
      Test::Ask(server, "AdvanceSlotProgressBar", "ContactID=" + player + "&a_slotIndex=0&a_amount=2");  // of three
    }
    Journey::WinFirstFight();
    Test::Open();
    server.Disturb({.call = "CollectReward", .what = Fault::Hold});
    TestGameServer::SetSilent("CollectReward", true);
    Test::Slot(0).Press("Collect");
    TestGameServer::Frames([&] { return server.Log("done CloseFriendsAPI/CollectReward").empty(); });
  });
  Play("/one", [&] {
    Journey::StartClient();
    Test::Open();
    EXPECT_TRUE(Test::Slot(0).IsShown("Filled"));
    EXPECT_FALSE(Test::Slot(0).IsShown("Collect"));
    Test::ExpectSameGains(server);
  });
  Play("/two", [&] {
    Journey::StartClient();
    Test::Open();
    const int32_t gold = Test::Gold();
    Test::Slot(0).Press("Collect");
    Test::WaitUntilIdle();
    Test::TapThrough();
    EXPECT_GT(Test::Gold(), gold);
    EXPECT_FALSE(Test::Slot(0).IsShown("Collect"));
    Test::ExpectSameGains(server);
  });
  EXPECT_EQ(server.Log("done CloseFriendsAPI/CollectReward").size(), 2U);
}

}  // namespace qorv
