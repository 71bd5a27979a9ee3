// The calls of the local server, without a client.
#include <map>
#include <regex>
#include <set>

#include "driver/game/GameStart.h"
#include "foundation/files/Database.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/math/FixedValue.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/safes/CrateStorageLocation.h"
#include "tests/server/TestServices.h"

namespace qorv {
namespace {

using ServicesTest = TestServices;

TEST_F(ServicesTest, MakesFriends) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  Platform("FriendService/inviteFriend", "cid=" + one.cid + "&playerId=" + two.handle);
  Json relations = Platform("FriendService/getRelationships", "cid=" + two.cid);
  EXPECT_EQ(relations["incomingInvitations"][0]["playerId"].AsText(), one.handle);
  EXPECT_EQ(relations["friends"]["qvfriends"].Items().size(), 0U);
  Platform("FriendService/acceptInvitation", "cid=" + two.cid + "&playerId=" + one.handle);
  for (const Account& account : {one, two}) {
    relations = Platform("FriendService/getRelationships", "cid=" + account.cid);
    EXPECT_EQ(relations["friends"]["qvfriends"].Items().size(), 1U);
    EXPECT_EQ(relations["friendCount"].AsInt(), 1);
  }
  Platform("FriendService/blockRelationship", "cid=" + one.cid + "&playerId=" + two.handle);
  Platform("FriendService/inviteFriend", two.ByCid() + "&playerId=" + one.handle);
  Platform("ChatService/postMessage", two.ByCid() + "&messageToPost=Hello&playerId=" + one.handle);
  relations = Platform("FriendService/getRelationships", "cid=" + two.cid);
  EXPECT_EQ(relations["friends"]["qvfriends"].Items().size(), 0U);
  EXPECT_EQ(Count(Platform("FriendService/getRelationships", one.ByCid())["incomingInvitations"]), 0U);
  const std::string ask = "&tellLastSeenTime=0";
  EXPECT_EQ(Count(Platform("ChatService/getMessages", one.ByCid() + ask)["messages"]), 0U);
  EXPECT_EQ(Count(Platform("ChatService/getMessages", two.ByCid() + ask)["messages"]), 1U);
  EXPECT_EQ(Count(Platform("ChatService/getMessages", two.ByCid() + "&chatChannel=English-1")["messages"]), 0U);
}

// Each friend and each open request takes one of the sender's 50 places.
TEST_F(ServicesTest, LimitsNumberOfFriends) {
  constexpr int32_t c_full = 2400;
  constexpr int32_t c_places = 50;
  const Account one = SignIn("one");
  const Account first = SignIn("first");
  const Account last = SignIn("last");
  const Account late = SignIn("late");
  const auto ask = [&](const char* a_call, const Account& a_from, const Account& a_to) {
    return Platform(std::string("FriendService/") + a_call, a_from.ByCid() + "&playerId=" + a_to.handle)["status"]
        .AsInt();
  };
  EXPECT_EQ(ask("inviteFriend", late, one), 0);
  EXPECT_EQ(ask("inviteFriend", one, first), 0);
  {
    Database state(Folders::Files() + "/server/server.db");
    for (int32_t i = 0; i < c_places - 2; ++i) {
      state.Execute("insert into relations values ('friend', ?, ?)", one.handle, "friend " + std::to_string(i));
    }
  }
  EXPECT_EQ(ask("inviteFriend", one, last), 0);
  EXPECT_EQ(ask("inviteFriend", one, last), 0) << "repeated after a lost response";
  const Account another = SignIn("another");
  EXPECT_EQ(ask("inviteFriend", one, another), c_full);
  EXPECT_EQ(ask("acceptInvitation", one, late), c_full);
  EXPECT_EQ(ask("inviteFriend", one, late), c_full) << "would accept the open request";
  EXPECT_EQ(ask("acceptInvitation", first, one), 0);
  EXPECT_EQ(ask("removeRelationship", one, last), 0);
  EXPECT_EQ(ask("acceptInvitation", one, late), 0);
}

TEST_F(ServicesTest, KeepsOrderOfFriendRequests) {
  const Account asked = SignIn("asked");
  const Account first = SignIn("first");
  const Account second = SignIn("second");
  for (const Account& one : {second, first}) {
    Platform("FriendService/inviteFriend", one.ByCid() + "&playerId=" + asked.handle);
  }
  const Json relations = Platform("FriendService/getRelationships", asked.ByCid());
  ASSERT_EQ(Count(relations["incomingInvitations"]), 2U);
  EXPECT_EQ(relations["incomingInvitations"][0]["playerId"].AsText(), second.handle);
}

// Rival and Baron are simulated players, who accept at once.
TEST_F(ServicesTest, AllowsOneGiftPerFriendAndDay) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  Platform("FriendService/inviteFriend", one.ByCid() + "&playerId=" + two.handle);
  Platform("FriendService/acceptInvitation", two.ByCid() + "&playerId=" + one.handle);
  const auto friendOf = [&](const Account& a_player) {
    return Json(Platform("FriendService/getRelationships", a_player.ByCid())["friends"]["qvfriends"][0]);
  };
  const auto collected = [&] {
    return Count(Platform("FriendService/collectPendingGifts", two.ByCid() + "&playerIds=" + one.handle)["result"]);
  };
  for (int times = 0; times < 2; ++times) Platform("FriendService/sendSocialGift", one.ByCid());
  EXPECT_EQ(Count(friendOf(one)["sentSocialGifts"]), 1U);
  EXPECT_EQ(friendOf(two)["receivedSocialGifts"][0]["giftName"].AsText(), "Daily");
  EXPECT_EQ(collected(), 1U);
  EXPECT_EQ(collected(), 0U);
  server.Forward(24 * 60 * 60);
  EXPECT_EQ(Count(friendOf(one)["sentSocialGifts"]), 0U);
  Platform("FriendService/sendSocialGift", one.ByCid());
  EXPECT_EQ(collected(), 1U);
}

// Donations, and units killed by the defence while the player was away, must still be counted when he returns.
TEST_F(ServicesTest, CountsGiftsAndDefenceKillsForAchievements) {
  const Account one = SignIn("one");
  const auto progress = [&](int32_t a_group) {
    const Json record = server.Record(one.handle);
    for (const Json& group : record["Challenges"]["m_playerMissionData"]["m_missionGroups"].Items()) {
      if (group["TID"].AsInt() == a_group) return group["SUB"][2]["PRG"].AsInt().value_or(0);
    }
    return -1;
  };
  for (int i = 0; i < 2; ++i) SendAction(one, Json::Object({{"$type", "QorvSim.Common.CardDonateAction, QVClient"}}));
  EXPECT_EQ(progress(12), 2);

  server.Kill();
  {
    Database state(Folders::Files() + "/server/server.db");
    const Json report = Json::Object({{"m_citizensKilled", Json::Array({3, 0, 4})}});
    state.Execute("insert into reports (handle, record) values (?, ?)", one.handle, report.ToText());
  }
  server.Start();
  EXPECT_EQ(progress(16), 0) << "the client counts kills until the reports are viewed";
  for (int i = 0; i < 2; ++i) {
    Game("AttackLedger/MarkAllBattleRecordsViewed", one.ByContact());
    EXPECT_EQ(progress(16), 7);
  }
}

TEST_F(ServicesTest, StoresOnlyLatestAttacks) {
  const Account one = SignIn("one");
  Database state(Folders::Files() + "/server/server.db");
  for (int i = 0; i < 30; ++i) {
    state.Execute("insert into reports (handle, record) values (?, '{}')", one.handle);
  }
  server.Attack(one.handle);
  const DatabaseRow reports = state.Query("select count(*) as count, max(id) as last from reports").at(0);
  EXPECT_EQ(reports.Integer("count"), 20);
  EXPECT_EQ(reports.Integer("last"), 31);
}

TEST_F(ServicesTest, StoresAppearanceOfBuilding) {
  const Account one = SignIn("one");
  const auto building = [&] { return Json(server.Record(one.handle)["Town"]["Grid"]["BLD"][0]); };
  constexpr int32_t c_otherLook = 3;
  EXPECT_NE(building()["AID"].AsInt(), c_otherLook);
  SendAction(one, Json::Object({{"$type", "QorvSim.Common.ChangeAppearanceAction, QVClient"},
                                {"m_buildingID", building()["BID"]},
                                {"m_newAppearanceID", c_otherLook}}));
  EXPECT_EQ(building()["AID"].AsInt(), c_otherLook);
}

// Uses content whose safes contain tokens only from town level 99 on. The missions that count donations count opened
// safes instead.
struct ChangedSafesTest : TestServices {
  ChangedSafesTest() : TestServices({.players = {"Trained"}, .content = Content()}) {}

  static std::string Content() {
    const std::string folder = GameStart::ContentWith({});
    Change("Safe", R"(\{"m_lootTableID": (5\d)\})",
           R"({"m_lootTableID": $1, "m_requirements": {"m_requirements": [
               {"type": "ReqPlayerLevel", "PlayerLevel": 99}]}})");
    Change("Mission",
           R"("ResIncrementMissionProgress", "m_progress": 1,\s*"m_ResultRequirements": )"
           R"(\{"m_requirements": \[\{"type": "ReqDonatedCard"\}\]\})",
           R"("ResIncrementProgressByLootGain", "m_lootType": "SAFE")");
    return folder;
  }
  static void Change(const std::string& a_manifest, const std::string& a_from, const std::string& a_to) {
    const std::string file = "resources/Manifests/" + a_manifest + "ManifestContainer.data";
    GameStart::ReplaceContent(file, std::regex_replace(Files::Read("content/" + file), std::regex(a_from), a_to));
  }
  // Returns the contents of a new silver safe.
  std::string Open(const Account& a_player) {
    return SendAction(a_player, Json::Object({{"$type", "QorvSim.Common.SafeLootRoll, QVClient"},
                                              {"m_templateID", 12},
                                              {"m_amountsID", 112},
                                              {"m_isSafe", true},
                                              {"m_location", static_cast<int32_t>(CrateStorageLocation::None)}}))
        .ToText();
  }
};

TEST_F(ChangedSafesTest, ChecksRequirementsOfLoot) {
  const std::string contents = Open(SignIn("one"));
  EXPECT_NE(contents.find("ResourceReward"), std::string::npos) << contents;
  EXPECT_EQ(contents.find("TokenReward"), std::string::npos) << contents;
}

TEST_F(ChangedSafesTest, CountsOpenedSafesForMissions) {
  constexpr size_t c_donations = 5;
  const Account one = SignIn("one");
  Open(one);
  const Json group = server.Record(one.handle)["Challenges"]["m_playerMissionData"]["m_missionGroups"][c_donations];
  EXPECT_EQ(group["SUB"][0]["PRG"].AsInt(), 1) << group.ToText();
}

// Most members are missing in the records of simulated players.
TEST_F(ServicesTest, KeepsRecordsOfViewedPlayers) {
  const Account one = SignIn("one");
  const Json found = Platform("AuthService/getAvatarInfo", one.ByCid() + "&playerHandle=Rival");
  const std::string rival = found["result"][0]["playerId"].AsText().value_or("");
  const Json before = server.Record(rival);
  ASSERT_TRUE(before["Town"].IsObject());
  Game("PlayerSummary/GetPlayerSummaryInfo", one.ByContact() + Field("PlayerIDs", Json::Array({rival})));
  Game("PlayerDataStore/GetPlayerTownInfo", one.ByContact() + "&a_playerHandleID=" + rival);
  Game("Matchmaker/GetSpecificPvPTarget", one.ByContact() + Field("a_target", Json::Object({{"m_id", rival}})));
  Game("QorvGuildAPI/GetGuildForPlayer", one.ByContact() + "&a_playerID=" + rival);
  Game("QorvEventsAPI/SyncEventData", one.ByContact());
  Platform("ScoringService/getRanking", one.ByCid() + "&leaderboards=GlobalELO,GuildLeaderboard");
  EXPECT_EQ(server.Record(rival).ToText(), before.ToText());
}

static void CollectTypes(const Json& a_node, std::set<std::string>& a_types) {
  if (const std::optional<std::string> type = a_node["type"].AsText()) a_types.insert(*type);
  for (const Json& item : a_node.Items()) CollectTypes(item, a_types);
  for (const char* name : {"m_results", "m_ResultRequirements", "m_requirements"}) {
    if (a_node.Find(name)) CollectTypes(a_node[name], a_types);
  }
}

// The client sees more mission events than the server. A mission that counts one which the server does not see would
// lose its progress at the next load. Before using a new kind in a mission, send it to the server and add it here.
TEST(Missions, UseOnlyEventsKnownToServer) {
  const Json manifest = Json::Parse(Files::Read("content/resources/Manifests/MissionManifestContainer.data"));
  std::set<std::string> types;
  CollectTypes(manifest["MissionTemplates"], types);
  const std::set<std::string> heard = {"ReqDonatedCard",
                                       "ReqMissionCombatType",
                                       "ReqMissionCombatVictory",
                                       "ReqMissionCompletePOIInRegion",
                                       "ReqMissionMapRegionID",
                                       "ReqMissionProgressLess",
                                       "ReqPOICompleted",
                                       "ResIncrementMissionProgress",
                                       "ResIncrementProgressByDefenseFrags",
                                       "ResIncrementProgressByMeteorsCollected",
                                       "ResIncrementProgressByNewPOIStarsEarned",
                                       "ResIncrementProgressByStarsEarned",
                                       "ResMissionProgressToPlayerLevel",
                                       "ResSetMissionProgress"};
  EXPECT_FALSE(types.empty());
  for (const std::string& type : types) EXPECT_TRUE(heard.contains(type)) << type;
}

TEST_F(ServicesTest, RecommendsStrangersUntilIgnored) {
  const Account one = SignIn("one");
  const auto recommended = [&](const char* a_limit) {
    const Json relations = Platform("FriendService/getRelationships", one.ByCid() + a_limit);
    return Json(relations["friends"]["recommendedStrangers"]);
  };
  EXPECT_EQ(Count(recommended("")), 0U);
  const Json strangers = recommended("&maxRecommendedEveryone=10");
  ASSERT_EQ(Count(strangers), 2U);
  const std::string ignored = strangers[0]["playerId"].AsText().value_or("");
  Platform("FriendService/removeRelationship", one.ByCid() + "&playerId=" + ignored);
  EXPECT_EQ(Count(recommended("&maxRecommendedEveryone=10")), 1U);
  Platform("FriendService/addRecommendedStranger", one.ByCid() + "&playerId=" + ignored);
  EXPECT_EQ(Count(recommended("&maxRecommendedEveryone=10")), 2U);

  // A score contains the rank band above the rating.
  const auto found = [&](int64_t a_least, int64_t a_most) {
    const Json criteria =
        Json::Array({Json::Object({{"minValue", std::to_string(a_least)}, {"maxValue", std::to_string(a_most)}})});
    const std::string data = Field("data", Json::Object({{"criteria", criteria}}));
    return Count(Platform(
        "FriendService/getRecommendedEveryoneV2",
        one.ByCid() + "&requiredNumberOfFriends=5&currentFriendsAcceptable=true" + data)["recommendedStrangers"]);
  };
  constexpr int64_t c_band = 1LL << 32;
  EXPECT_EQ(found(1000, 4 * c_band), 2U);
  EXPECT_EQ(found(2 * c_band, 3 * c_band - 1), 1U);
  EXPECT_EQ(found(1500, c_band - 1), 0U);
}

TEST_F(ServicesTest, RecommendsNobodyWhoHasBlockedPlayer) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const auto isRecommended = [&] {
    const Json relations = Platform("FriendService/getRelationships", one.ByCid() + "&maxRecommendedEveryone=10");
    return relations["friends"]["recommendedStrangers"].ToText().find(two.handle) != std::string::npos;
  };
  EXPECT_TRUE(isRecommended());
  Platform("FriendService/blockRelationship", two.ByCid() + "&playerId=" + one.handle);
  EXPECT_FALSE(isRecommended());
}

TEST_F(ServicesTest, DeliversMessages) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const Json channels = Platform("ChatService/listChannels", "cid=" + one.cid);
  const std::string channel(channels["channels"][0]["channels"].Members()[0].name);
  const std::string longText(1 << 20, 'f');  // must not be sent to others
  Platform("ChatService/postMessage",
           "cid=" + one.cid + "&messageToPost=Hello&systemMessage=" + longText + "&chatChannel=" + channel);
  const Json chat = Platform("ChatService/getMessages", "cid=" + two.cid + "&chatChannel=" + channel);
  EXPECT_EQ(chat["messages"][0]["message"].AsText(), "Hello");
  EXPECT_EQ(chat["messages"][0]["playerId"].AsText(), one.handle);
  EXPECT_EQ(chat["messages"][0]["systemMessage"].AsText(), "false");

  Json mail = Platform("MailboxService/getMessagesV2", "cid=" + two.cid);
  const std::string key = mail["result"][0]["messageKey"].AsText().value_or("");
  EXPECT_EQ(mail["result"][0]["action"]["consumed"]["Gift"].AsBool(), false);
  Platform("MailboxService/confirmAction", "cid=" + two.cid + "&confirm=Gift&messageKey=" + key);
  mail = Platform("MailboxService/getMessage", "cid=" + two.cid + "&messageKey=" + key);
  EXPECT_EQ(mail["result"]["action"]["consumed"]["Gift"].AsBool(), true);
  Platform("MailboxService/deleteMessage", "cid=" + two.cid + "&messageKey=" + key);
  EXPECT_EQ(Count(Platform("MailboxService/getMessagesV2", "cid=" + two.cid)["result"]), 0U);
  const std::string data = "&data=" + Listener::Encode(R"({"sender":"","subject":"Hi","body":"You"})");
  EXPECT_EQ(
      Platform("MailboxService/sendMessage", "cid=" + two.cid + "&recipientAccountIds=" + one.handle + data)["status"]
          .AsInt(),
      0);
  EXPECT_EQ(Platform("MailboxService/getMessagesV2", "cid=" + one.cid)["result"][0]["subject"].AsText(), "Hi");
  EXPECT_EQ(
      Platform("MailboxService/sendMessage", "cid=" + two.cid + "&recipientAccountIds=nobody" + data)["status"].AsInt(),
      212);
}

// Blocking the sender would delete these mails.
TEST_F(ServicesTest, SendsSystemMailFromNobodyWhoCanBeBlocked) {
  const Account player = SignIn("one");
  Game("CloseFriendsAPI/NotifyNormalFriendRequest", player.ByContact() + "&a_receiverId=" + player.handle);
  Platform("OrderService/getDailyRewards", player.ByCid() + "&mailboxDelivery=true");
  const auto expectUnblockable = [&] {
    const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"];
    EXPECT_EQ(Count(mail), 3U);  // with the first letter
    for (const Json& message : mail.Items()) {
      const std::string sender = message["sender"].AsText().value_or("");
      EXPECT_NE(sender, "");
      EXPECT_NE(Platform("FriendService/blockRelationship", player.ByCid() + "&playerId=" + sender)["status"].AsInt(),
                0)
          << message.ToText();
    }
  };
  expectUnblockable();

  // Older versions sent notifications in the name of the first player.
  server.Kill();
  {
    Database state(Folders::Files() + "/server/server.db");
    state.Execute(
        "update mail set message = json_set(message, '$.sender', (select handle from players order by id limit 1)) "
        "where json_extract(message, '$.subject') = ''");
  }
  server.Start();
  expectUnblockable();
}

TEST_F(ServicesTest, SendsDailyLetterInFirstWeek) {
  const auto mail = [&](const Account& a_player) {
    return Platform("MailboxService/getMessagesV2", a_player.ByCid())["result"];
  };
  const Account player = SignIn("one");  // stays signed in while the game is in the background
  for (size_t day = 1; day <= 9; ++day) {
    EXPECT_EQ(Count(mail(player)), std::min<size_t>(day, 7));
    EXPECT_EQ(Count(mail(player)), std::min<size_t>(day, 7));
    server.Forward(24 * 60 * 60);
  }
  const Json letter = mail(player)[1];
  EXPECT_EQ(letter["subject"].AsText(), "My visit");
  EXPECT_EQ(letter["action"]["Gift"]["QV-QS-BASIC-1"].AsInt(), 100);
  const Json writer = Platform("AuthService/getAvatarInfo",
                               player.ByCid() + "&playerId=" + letter["sender"].AsText().value_or(""))["result"];
  EXPECT_EQ(writer[0]["playerHandle"].AsText(), "Baron");
}

struct PastDay {
  const char* crate;                     // state of the group's crate
  const char* region;                    // state of the region's mission
  const char* index;                     // the second mission of the day: 1: the region, 2: the meteors
  std::pair<int32_t, int32_t> progress;  // of the duels and the region on the next day
};
struct DailyMissionsTest : TestServices, testing::WithParamInterface<PastDay> {
  static std::string Content() {
    const std::string crate = R"("TID": 1, "FLG": )", region = R"("TID": 1008, )",
                      index = R"("m_currentDailyRegionIndex": )";
    return GameStart::ContentWith({{"Trained", crate + "0", crate + GetParam().crate},
                                   {"Trained", region + R"("FLG": 0, "PRG": 0)", region + GetParam().region},
                                   {"Trained", index + "1", index + GetParam().index}});
  }
  DailyMissionsTest() : TestServices({.content = Content()}) {}
};

// The region can take several days.
TEST_P(DailyMissionsTest, RenewDuelsUnlessCrateIsWaiting) {
  constexpr int32_t c_duels = 1007;
  const Account player = SignIn("one");
  const auto progress = [&] {
    const Json record = Game("PlayerDataStore/LoadPlayerData", player.ByContact() + "&ForceNew=False")["Obj"];
    const Json missions = record["Challenges"]["m_playerMissionData"]["m_dailyMissionGroups"][0]["SUB"];
    return std::pair(missions[0]["PRG"].AsInt().value_or(-1), missions[1]["PRG"].AsInt().value_or(-1));
  };
  const int32_t region = GetParam().progress.second;
  EXPECT_EQ(progress(), std::pair(0, region));
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.CollectSubMissionAction, QVClient"},
                                   {"m_missionTemplateID", c_duels}}));
  EXPECT_EQ(progress(), std::pair(3, region));
  server.Forward(24 * 60 * 60);
  EXPECT_EQ(progress(), GetParam().progress);
}
INSTANTIATE_TEST_SUITE_P(States, DailyMissionsTest,
                         testing::Values(PastDay{"0", R"("FLG": 0, "PRG": 3)", "1", {0, 3}},
                                         PastDay{"0", R"("FLG": 1, "PRG": 6)", "1", {3, 6}},
                                         PastDay{"0", R"("FLG": 3, "PRG": 6)", "2", {0, 6}},
                                         PastDay{"3", R"("FLG": 3, "PRG": 6)", "2", {0, 6}}));

struct BeginnerServicesTest : TestServices {
  BeginnerServicesTest() : TestServices({.players = {"New", "Rival", "Baron"}, .neighbours = true}) {}
};

// The player must be away for six hours.
TEST_F(BeginnerServicesTest, SendsSecondLetterAfterFirstAttack) {
  const Account player = SignIn("one");
  const auto hasLetterAfter = [&](int32_t a_hours) {
    server.Forward(a_hours * 60 * 60);
    Game("AttackLedger/GetBattleRecords", player.ByContact());
    const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"];
    return std::ranges::count(mail.Items(), Json("My visit"), [](const Json& a_mail) { return a_mail["subject"]; }) > 0;
  };
  EXPECT_FALSE(hasLetterAfter(1));
  EXPECT_FALSE(hasLetterAfter(24));
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.MarkTutorialCompleteAction, QVClient"}, {"m_id", 1000}}));
  for (int32_t hours = 0; hours < 24; hours += 5) EXPECT_FALSE(hasLetterAfter(5));
  EXPECT_TRUE(hasLetterAfter(8));
}

// The player has an uncollected reward of an event that was removed from the content.
struct RemovedEventTest : TestServices {
  RemovedEventTest()
      : TestServices({.content = GameStart::ContentWith({{"Trained", R"("m_hasAccess": false)", R"("m_hasAccess": true,
          "m_events": [{"m_templateId": 999, "GMTActiveStartTime": 1000.0, "GMTActiveEndTime": 2000.0,
                        "GMTGracePeriodEndTime": 3000.0, "m_sourceWorldEvent": "Gone"}],
          "m_activeThermometerContainer": {"m_componentInstances": [
            {"m_instanceIdentifier": {"TemplateId": 999, "GMTActiveEndTime": 2000.0}, "m_componentId": 402,
             "m_progressBarInstance": {"TID": 402, "PRG": 1, "BRK": [1, 0, 0, 0], "VER": 1}}]})"}})}) {}
};

TEST_F(RemovedEventTest, MailsRewards) {
  const Account player = SignIn("one");
  Game("QorvEventsAPI/SyncEventData", player.ByContact());
  const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"];
  ASSERT_EQ(Count(mail), 2U);  // with the first letter
  EXPECT_EQ(mail[0]["subject"].AsText(), "You forgot something");
}

// Clients process most system mails without asking, so players must not be able to send them.
TEST_F(ServicesTest, SendsPlayerMailInOwnNameOnly) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const auto send = [&](const Account& a_to, const char* a_action, const std::string& a_text = "") {
    Json mail = Json::Object({{"sender", ""}, {"subject", "Hi"}, {"body", a_text}});
    if (*a_action) {
      const Json payload = Json::Object({{"TokenResourceID", "QV-QS-RESOURCE-1"}, {"Amount", -1000}});
      mail.Set("action", Json::Object({{"consumed", Json::Object({{a_action, false}})}, {a_action, payload}}));
    }
    const std::string fields = one.ByCid() + "&recipientAccountIds=" + a_to.handle + Field("data", mail);
    return Platform("MailboxService/sendMessage", fields)["status"].AsInt() == 0;
  };
  EXPECT_TRUE(send(two, ""));
  EXPECT_EQ(Platform("MailboxService/getMessagesV2", two.ByCid())["result"][0]["sender"].AsText(), one.handle);
  EXPECT_TRUE(send(two, "PNContent"));
  EXPECT_TRUE(send(one, "QorvPendingPurchase"));
  for (const char* action : {"TokenDonation", "RemovedFromGuild", "CloseFriendLootBenefit", "QorvPendingPurchase"}) {
    EXPECT_FALSE(send(two, action)) << action;
  }
  EXPECT_FALSE(send(two, "", std::string(1 << 20, 'a'))) << "too long";
}

// Clients cannot continue without a response to these requests.
TEST_F(ServicesTest, AnswersReceiverOfDeeplyNestedData) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  Json deep = Json::Object();
  for (int i = 1; i < 255; ++i) deep = Json::Object({{"m", std::move(deep)}});  // one level less than JSON allows
  Platform("MailboxService/sendMessage", one.ByCid() + "&recipientAccountIds=" + two.handle + Field("data", deep));
  EXPECT_EQ(Platform("MailboxService/getMessagesV2", two.ByCid())["status"].AsInt(), 0);

  const std::string target = Field("a_target", Json::Object({{"m_id", two.handle}}));
  Game("Matchmaker/GetSpecificPvPTarget", one.ByContact() + "&HandleID=1" + target);
  const std::string defender = Field("Defender", Json::Object({{"m_id", two.handle}}));
  Ask("AttackLedger/RegisterPvPBattle", one.ByContact() + defender + Field("BattleData", deep));
  Game("AttackLedger/GetBattleRecords", two.ByContact());
}

TEST_F(ServicesTest, LimitsSizeOfDataForOtherPlayers) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const std::string text(2 << 20, 'a');
  Platform("AuthService/addAuthenticator", one.ByCid() + "&authenticator=GOOGLE" +
                                               Field("authenticatorCredentials", Json::Object({{"accountId", text}})));
  const Json player = Platform("AuthService/getAvatarInfo", two.ByCid() + "&playerId=" + one.handle);
  EXPECT_LT(player.ToText().size(), 1000U);

  const Json target = Json::Object({{"m_id", two.handle}});
  Game("Matchmaker/GetSpecificPvPTarget", one.ByContact() + "&HandleID=1" + Field("a_target", target));
  const Json fight = Json::Object({{"m_guid", "1"}, {"m_clientVersion", text}});
  Ask("AttackLedger/RegisterPvPBattle", one.ByContact() + Field("Defender", target) + Field("BattleData", fight));
  EXPECT_EQ(Count(Game("AttackLedger/GetBattleRecords", two.ByContact())["m_battleRecords"]), 0U);
}

// A client may repeat the request before it receives the first response.
TEST_F(ServicesTest, ChargesOnlyForExhaustedUnits) {
  const std::string by = "ContactID=" + SignIn("one").cid + "&a_message=";
  const Json one = Json::Object({{"ExhaustionID", 1}, {"InstanceID", 1}});
  const Json some = Json::Object({{"ExhaustionID", 1}, {"InstanceIDs", Json::Array({1, 3})}});
  for (const auto& [call, message] : {std::pair("ClearUnitExhaustion", one), {"ClearGroupExhaustion", some}}) {
    const Json answer = Game(std::string("PlayerDataStore/") + call, by + Listener::Encode(message.ToText()));
    EXPECT_EQ(answer["CurrencySpent"].AsInt(), 0) << answer.ToText();
  }
}

struct ExhaustedUnitsTest : TestServices {
  // a_end: when the units recover, in milliseconds since 1970
  explicit ExhaustedUnitsTest(const std::string& a_end = "4000000000000.0")
      : TestServices({.content = GameStart::ContentWith(
                          {{"Trained", R"("PlayerExhaustionData": {})",
                            R"("PlayerExhaustionData": {"m_exhaustionDataMap": {"1": {"ExhaustionTemplateID": 1,
                               "m_exhaustionMap": {"1": 1, "3": 1}, "m_autoResetHandler": {"m_resetTime": )" +
                                a_end + "}}}}"}})}) {}
  std::optional<int32_t> Wake() {
    const std::string message = Json::Object({{"ExhaustionID", 1}}).ToText();
    const std::string by = "ContactID=" + SignIn("one").cid + "&a_message=" + Listener::Encode(message);
    return Game("PlayerDataStore/ClearAllExhaustion", by)["CurrencySpent"].AsInt();
  }
};
struct RecoveredUnitsTest : ExhaustedUnitsTest {
  RecoveredUnitsTest() : ExhaustedUnitsTest("1000.0") {}
};

TEST_F(ExhaustedUnitsTest, CostGems) {
  EXPECT_EQ(Wake(), 4);
}
TEST_F(ExhaustedUnitsTest, CostNoMoreThanDisplayed) {
  const Account player = SignIn("one");
  const Json message = Json::Object({{"ExhaustionID", 1}, {"CurrencySpent", 2}});
  EXPECT_EQ(Refused("PlayerDataStore/ClearAllExhaustion", player.ByContact() + Field("a_message", message)),
            "CostMessageError");
  EXPECT_EQ(Wake(), 4);
}
TEST_F(RecoveredUnitsTest, CostNothing) {
  EXPECT_EQ(Wake(), 0);
  const Json exhaustion = server.Record(SignIn("one").handle)["PlayerExhaustionData"];
  EXPECT_EQ(exhaustion["m_exhaustionDataMap"]["1"]["m_exhaustionMap"].ToText(), "{}");
}

TEST_F(ServicesTest, RefusesSameUnitTwice) {
  const Account one = SignIn("one");
  const auto army = [](Json a_units) {
    return Json::Object(
        {{"$type", "QorvSim.Common.UpdatePlayerArmyAction, QVClient"}, {"m_occupantIDs", std::move(a_units)}});
  };
  SendAction(one, army(Json::Array({3, 0, 1})));
  const Json batch = Json::Object({{"m_batchNumber", 1}, {"m_actions", Json::Array({army(Json::Array({1, 0, 1}))})}});
  EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", one.ByContact() + Field("Batch", batch)), "ActionBatchFail");
}

// Regression test: such batches made the account unusable or crashed the server.
TEST_F(ServicesTest, DistinguishesOtherDevicesBatchFromRepetition) {
  const Account player = SignIn("one");
  const auto batch = [](int32_t a_level) {
    const Json grow =
        Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", a_level}});
    return Field("Batch", Json::Object({{"m_batchNumber", 0}, {"m_actions", Json::Array({grow})}}));
  };
  const std::string call = "ServerActionProcess/ProcessBatch";
  Game(call, player.ByContact() + "&RequestID=a" + batch(3));
  Game(call, player.ByContact() + "&RequestID=a" + batch(3));
  EXPECT_EQ(Refused(call, player.ByContact() + "&RequestID=b" + batch(2)), "ActionBatchFail");
}

TEST_F(ServicesTest, IgnoresRequestThatClientHasCancelled) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const auto grow = [&](const Account& a_player, const char* a_fields) {
    const Json action = Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 3}});
    const Json batch = Json::Object({{"m_batchNumber", 0}, {"m_actions", Json::Array({action})}});
    return a_player.ByContact() + a_fields + Field("Batch", batch);
  };
  const std::string call = "ServerActionProcess/ProcessBatch";
  Game("PlayerDataStore/LoadPlayerData", one.ByContact() + "&GivenUp=a,b");
  const Json before = server.Record(one.handle);
  EXPECT_EQ(Refused(call, grow(one, "&RequestID=b")), "");
  EXPECT_EQ(server.Record(one.handle).ToText(), before.ToText());
  Game(call, grow(two, "&RequestID=b"));  // other players cannot cancel it
  Game(call, grow(one, "&RequestID=c"));
}

TEST_F(ServicesTest, ChangesNothingForInvalidActions) {
  const Account one = SignIn("one");
  const Json before = server.Record(one.handle);
  const auto refused = [&](Json a_action, const char* a_class) {
    a_action.Set("$type", std::string("QorvSim.Common.") + a_class + ", QVClient");
    const Json batch = Json::Object({{"m_batchNumber", 0}, {"m_actions", Json::Array({a_action})}});
    EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", one.ByContact() + Field("Batch", batch)), "ActionBatchFail");
  };
  refused(Json::Object(), "MarkPNEnabledAction");
  refused(Json::Object({{"m_grid", 7}}), "UpdateTownAction");
  refused(Json::Object({{"m_grid", Json::Object()}, {"m_towerSlots", Json::Array()}}), "UpdateTownAction");
  refused(Json::Object({{"m_quantities", "all"}}), "CSRSyncResourcesAction");
  EXPECT_EQ(server.Record(one.handle).ToText(), before.ToText());
  EXPECT_NE(SignIn("two").handle, "");
}

// A browser sends such a request for an <img> tag of any web page, without an Origin header.
TEST_F(ServicesTest, RefusesGetRequestsThatChangeAccounts) {
  const Account one = SignIn("one");
  SendAction(one, Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 3}}));
  const Json before = server.Record(one.handle);
  const std::string newGame = one.ByContact() + "&ForceNew=True";
  EXPECT_EQ(server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", newGame, "GET"), "");
  EXPECT_EQ(server.Record(one.handle).ToText(), before.ToText());
}

TEST_F(ServicesTest, RefusesAccessToOtherPlayersData) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const auto book = [&](const Account& a_caller) {
    const Json entry =
        Json::Object({{"cid", two.cid}, {"currencyType", "TP"}, {"amount", 5}, {"sequenceId", 1}, {"startTime", 1}});
    const Json data = Json::Object({{"transactions", Json::Array({entry})}});
    return Platform("CoinService/updateBalanceBatch", a_caller.ByCid() + Field("data", data))["status"].AsInt();
  };
  EXPECT_NE(book(one), 0);
  EXPECT_EQ(book(two), 0);
  EXPECT_EQ(Platform("CoinService/getBalances", two.ByCid())["result"][0]["balance"].AsInt(), 5);

  const Json message = Json::Object({{"sender", two.handle}, {"subject", "Hi"}, {"body", "You"}});
  Platform("MailboxService/sendMessage", one.ByCid() + "&recipientAccountIds=" + two.handle + Field("data", message));
  EXPECT_EQ(Platform("MailboxService/getMessagesV2", two.ByCid())["result"][0]["sender"].AsText(), one.handle);

  const Json self = Json::Object({{"m_id", one.handle}});
  EXPECT_EQ(Refused("Matchmaker/GetSpecificPvPTarget", one.ByContact() + Field("a_target", self)), "DataLoadFail");
  const Json other = Json::Object({{"m_id", two.handle}});
  const auto see = [&](const std::string& a_more, const Json& a_whom) {
    Game("Matchmaker/GetSpecificPvPTarget", one.ByContact() + Field("a_target", a_whom) + a_more);
  };
  const Json rival = Json::Object(
      {{"m_id", Platform("AuthService/getAvatarInfo", one.ByCid() + "&playerHandle=Rival")["result"][0]["playerId"]}});
  const std::string fight = one.ByContact() + Field("BattleData", Json::Object({{"m_guid", "a"}}));
  see("", other);  // views the town without attacking it
  EXPECT_EQ(Refused("AttackLedger/RegisterPvPBattle", fight + Field("Defender", other)), "BattleUpdateFail");
  see("&HandleID=" + one.handle, other);
  see("", rival);
  EXPECT_EQ(Refused("AttackLedger/RegisterPvPBattle", fight + Field("Defender", self)), "BattleUpdateFail");
  // Reports a fight from before the client was killed.
  const Json result = Game("AttackLedger/RegisterPvPBattle", fight + Field("Defender", other));
  EXPECT_LT(result["m_attackerELOChange"].AsInt(), 0);
}

static Json Action(const char* a_class, Json a_fields) {
  a_fields.Set("$type", std::string("QorvSim.Common.") + a_class + ", QVClient");
  return a_fields;
}

TEST_F(ServicesTest, KeepsTimeOfActionThatArrivesLate) {
  const Account one = SignIn("one");
  SendAction(one, Action("CSRAddSafeAction", Json::Object({{"m_safeID", 14}})));
  const auto start = static_cast<double>(server.Now().ToUnixMilliseconds());
  server.Forward(24 * 60 * 60);
  SendAction(one, Action("BeginUnlockSafeAction", Json::Object({{"m_safeSlot", 0}, {"m_actionTime", start}})));
  const Json safe = server.Record(one.handle)["Info"]["m_locksmith"]["m_safeSlots"][0];
  EXPECT_EQ(safe["UnlockTimer"]["m_startTime"].AsNumber(), start);
}

TEST_F(ServicesTest, CountsLateFightForEventInWhichItEnded) {
  constexpr int32_t c_hour = 60 * 60;
  const Account one = SignIn("one");
  SendAction(one, Action("CSRSetPlayerLevelAction", Json::Object({{"m_level", 5}})));
  server.Give(one.handle, "GOLD", 500);
  Game("QorvGuildAPI/CreateGuild", one.ByContact() + Field("a_data", Json::Object({{"Name", "Oaks"}})));
  server.StartEvent("Harvest", c_hour, 24 * c_hour);
  Game("QorvEventsAPI/SyncEventData", one.ByContact());
  const auto begin = static_cast<double>(server.Now().ToUnixMilliseconds());
  server.Forward(3 * c_hour);
  // Returns the progress after a victory with one star, in a fight that began at this minute of the event.
  const auto progressAfterFight = [&](int32_t a_minute) {
    const Json recording = Json::Object({{"m_adj", true}, {"m_combatDuration", FixedValue(180).ToHex()}});
    const Json fight = Json::Object({{"m_poiTemplateID", 1},
                                     {"m_starsAwarded", 1},
                                     {"m_attackTime", begin + a_minute * 60'000.0},
                                     {"m_replayData", recording}});
    Game("AttackLedger/RegisterPvEBattle", one.ByContact() + Field("BattleData", fight));
    const Json events = server.Record(one.handle)["QorvEventData"];
    return events["m_activeThermometerContainer"]["m_componentInstances"][0]["m_progressBarInstance"]["PRG"].AsInt();
  };
  EXPECT_EQ(progressAfterFight(56), 25);
  EXPECT_EQ(progressAfterFight(58), 25);
  SendAction(one, Action("TestAction", Json::Object()));
  EXPECT_EQ(progressAfterFight(56), 25);  // the client would have reported this fight before its latest action
}

TEST_F(ServicesTest, UsesServerClockForSafes) {
  const Account one = SignIn("one");
  SendAction(one, Action("CSRAddSafeAction", Json::Object({{"m_safeID", 14}})));
  SendAction(one, Action("BeginUnlockSafeAction", Json::Object({{"m_safeSlot", 0}, {"m_actionTime", 1.0}})));
  const Json safe = server.Record(one.handle)["Info"]["m_locksmith"]["m_safeSlots"][0];
  const Json open = Action("SafeLootRoll", Json::Object({{"m_templateID", 14},
                                                         {"m_amountsID", safe["AmountID"]},
                                                         {"m_location", 0},
                                                         {"m_slotNum", 0},
                                                         {"m_actionTime", 4e12}}));
  const auto early = [&](const Json& a_action) {
    const Json batch = Json::Object({{"m_batchNumber", 2}, {"m_actions", Json::Array({a_action})}});
    return Refused("ServerActionProcess/ProcessBatch", one.ByContact() + Field("Batch", batch));
  };
  EXPECT_EQ(early(open), "ActionBatchFail");
  Json other = open;
  other.Set("m_amountsID", 21);  // uses the contents of a crate that needs no time
  EXPECT_EQ(early(other), "ActionBatchFail");
  server.Forward(24 * 60 * 60);
  SendAction(one, open);
}

TEST_F(ServicesTest, RefusesActionsThatAreNotPaidFor) {
  constexpr int32_t c_brawler = 1, c_safe = 11;
  const Account one = SignIn("one");
  SendAction(one, Action("CSRSyncCitizenTokensAction", Json::Object({{"m_citizenID", c_brawler}, {"m_amount", 500}})));
  SendAction(one, Action("CSRAddSafeAction", Json::Object({{"m_safeID", c_safe}})));
  SendAction(one, Action("BeginUnlockSafeAction", Json::Object({{"m_safeSlot", 0}})));
  const auto level = [&](int64_t a_paid) {
    return Action("UpgradeCitizenAction", Json::Object({{"m_citizenTemplateID", c_brawler},
                                                        {"m_primaryType", int32_t(Enums::RTYPE::GOLD)},
                                                        {"m_primarySpent", a_paid}}));
  };
  const auto unlock = [](int64_t a_paid) {
    return Action("UnlockSafeEarlyAction", Json::Object({{"m_safeSlot", 0}, {"m_paidAmount", a_paid}}));
  };
  const int64_t gold = Balance(one, "GOLD"), gems = Balance(one, "TP");
  for (const Json& unpaid : {level(0), level(gold + 1), unlock(0), unlock(gems + 1)}) {
    const Json batch = Json::Object({{"m_batchNumber", 3}, {"m_actions", Json::Array({unpaid})}});
    EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", one.ByContact() + Field("Batch", batch)), "ActionBatchFail")
        << unpaid.ToText();
  }
  // The operator may have raised the price. The player keeps what he did before.
  const Json other = Action("UpdateSurveyMapCount", Json::Object());
  const auto count = [&] { return server.Record(one.handle)["Info"]["m_surveyMapsCompleted"].AsInt().value_or(0); };
  const int32_t before = count();
  const Json batch = Json::Object({{"m_batchNumber", 3}, {"m_actions", Json::Array({other, level(0), other})}});
  EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", one.ByContact() + Field("Batch", batch)), "ActionBatchFail");
  EXPECT_EQ(count(), before + 1);
  SendAction(one, level(gold));
  SendAction(one, unlock(gems));
  EXPECT_LT(Balance(one, "GOLD"), gold);
  EXPECT_LT(Balance(one, "TP"), gems);
}

TEST_F(ServicesTest, ConvertsSurplusTokensToGold) {
  const Account one = SignIn("one");
  const auto act = [&](const char* a_class, Json a_fields) {
    a_fields.Set("$type", std::string("QorvSim.Common.") + a_class + ", QVClient");
    SendAction(one, a_fields);
  };
  constexpr int32_t c_brawler = 1, c_tenBrawlers = 45;
  const auto held = [&] { return server.Record(one.handle)["Town"]["AllCitizens"][0]["TOK"].AsInt(); };
  act("CSRSyncCitizenTokensAction", Json::Object({{"m_citizenID", c_brawler}, {"m_amount", 500}}));
  ASSERT_EQ(held(), 500);
  // The unit needs 485 tokens for all levels, and can hold 20 more.
  for (const int32_t surplus : {5, 10}) {
    const int64_t gold = Balance(one, "GOLD");
    act("CSRAddSafeAction", Json::Object({{"m_safeID", c_tenBrawlers}}));
    act("BeginUnlockSafeAction", Json::Object({{"m_safeSlot", 0}}));
    server.Forward(24 * 60 * 60);
    act("SafeLootRoll", Json::Object({{"m_templateID", c_tenBrawlers}, {"m_amountsID", 45}, {"m_slotNum", 0}}));
    EXPECT_EQ(held(), 505);
    EXPECT_EQ(Balance(one, "GOLD"), gold + 2 * surplus);
  }
}

TEST_F(ServicesTest, UpdatesFeatureSwitchesOfExistingPlayers) {
  const Account one = SignIn("one");
  server.Kill();
  {
    Database state(Folders::Files() + "/server/server.db");
    Json record = Json::Parse(state.Query("select record from players where cid = ?", one.cid)[0].Text("record"));
    record.Set("SystemStatus", Json::Object({{"m_eventsEnabled", false}}));
    state.Execute("update players set record = ? where cid = ?", record.ToText(), one.cid);
  }
  server.Start();
  const Json record = server.Record(one.handle);
  const Json fresh = Json::Parse(Files::Read("content/players/Trained.json"));
  EXPECT_EQ(record["SystemStatus"].ToText(), fresh["Obj"]["SystemStatus"].ToText());
}

// In older versions, the first region was an achievement (1008), the last level of the town (174) was missing, and
// other missions had higher goals.
TEST_F(ServicesTest, UpdatesMissionsAndRegionsOfExistingPlayers) {
  const char* missions = R"({
      "m_missionGroups": [
        {"TID": 14, "PRG": 2, "FLG": 0, "EXP": 0.0, "SUB": [
          {"TID": 141, "PRG": 3, "FLG": 3}, {"TID": 142, "PRG": 10, "FLG": 3},
          {"TID": 1008, "PRG": 4, "FLG": 0}, {"TID": 143, "PRG": 15, "FLG": 0}]},
        {"TID": 15, "PRG": 0, "FLG": 0, "EXP": 0.0, "SUB": [
          {"TID": 151, "PRG": 24, "FLG": 0}, {"TID": 152, "PRG": 24, "FLG": 0}, {"TID": 153, "PRG": 24, "FLG": 0}]},
        {"TID": 17, "PRG": 2, "FLG": 0, "EXP": 0.0, "SUB": [
          {"TID": 171, "PRG": 2, "FLG": 3}, {"TID": 172, "PRG": 4, "FLG": 3}, {"TID": 173, "PRG": 5, "FLG": 0}]}],
      "m_dailyMissionGroups": [
        {"TID": 1, "PRG": 1, "FLG": 0, "EXP": 4102444800000.0, "SUB": [
          {"TID": 1007, "PRG": 3, "FLG": 3}, {"TID": 1008, "PRG": 0, "FLG": 0}, {"TID": 1013, "PRG": 0, "FLG": 0}]}]})";
  const Account one = SignIn("one");
  const auto restartWith = [&](const char* a_missions, const char* a_places) {
    server.Kill();
    {
      Database state(Folders::Files() + "/server/server.db");
      Json record = Json::Parse(state.Query("select record from players where cid = ?", one.cid)[0].Text("record"));
      record.Find("Challenges")->Set("m_playerMissionData", Json::Parse(a_missions));
      record.Find("Challenges")->Set("m_currentDailyRegionIndex", 2);
      record.Find("MapData")->Set("RegionsData", Json::Parse(a_places));
      state.Execute("update players set record = ? where cid = ?", record.ToText(), one.cid);
    }
    server.Start();
  };
  const auto load = [&] { return Game("PlayerDataStore/LoadPlayerData", one.ByContact())["Obj"]["Challenges"]; };
  restartWith(missions, R"([{"TID": 1, "FLG": 3, "POI": []}])");
  const Json challenges = load();
  std::map<std::string, std::string> progress;
  for (const JsonMember& list : challenges["m_playerMissionData"].Members()) {
    for (const Json& group : list.value.Items()) {
      for (const Json& mission : group["SUB"].Items()) {
        progress[group["TID"].ToText()] += mission["TID"].ToText() + ":" + mission["PRG"].AsText().value_or("0") + " ";
      }
    }
  }
  EXPECT_EQ(progress["1"], "1007:3 1008:4 1013:0 ");
  EXPECT_EQ(progress["14"], "141:3 142:10 143:15 ");
  EXPECT_EQ(progress["15"], "151:10 152:24 153:24 ");
  EXPECT_EQ(progress["17"], "171:2 172:4 173:5 174:0 ");
  EXPECT_EQ(challenges["m_currentDailyRegionIndex"].AsInt(), 1);
  EXPECT_EQ(load().ToText(), challenges.ToText());
  EXPECT_EQ(Count(server.Record(one.handle)["MapData"]["RegionsData"]), 5U);

  // The region's last place (84) was won while its mission was missing.
  restartWith(R"({"m_missionGroups": [], "m_dailyMissionGroups": [
                  {"TID": 1, "PRG": 0, "FLG": 0, "EXP": 0.0, "SUB": [{"TID": 1007}, {"TID": 1013}]}]})",
              R"([{"TID": 1, "FLG": 3, "POI": [{"TID": 84, "FLG": 5, "RWD": 3, "TIM": 1, "UT": null}]}])");
  const Json region = load()["m_playerMissionData"]["m_dailyMissionGroups"][0]["SUB"][1];
  EXPECT_EQ(region["TID"].AsInt(), 1008);
  EXPECT_EQ(region["PRG"].AsInt(), 6);
}

TEST_F(ServicesTest, ContinuesAfterDatabaseFailure) {
  const Account one = SignIn("one");
  const Json before = server.Record(one.handle);
  Database state(Folders::Files() + "/server/server.db");
  state.Execute("alter table players rename to hidden");
  EXPECT_EQ(server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", one.ByContact() + "&ForceNew=True"), "");
  state.Execute("alter table hidden rename to players");
  EXPECT_EQ(server.Record(one.handle).ToText(), before.ToText());
}

// The client shows both before the server knows of them: the star after the first fight, and the new points of the map.
TEST_F(ServicesTest, StoresFirstRankStarAndViewedPoints) {
  const Account player = SignIn("one");
  for (int times = 0; times < 2; ++times) {  // the fight is repeated if the player quits before the lesson ends
    SendAction(player,
               Json::Object({{"$type", "QorvSim.Common.UpdatePlayerPvPRecordAction, QVClient"}, {"m_win", true}}));
  }
  EXPECT_EQ(server.Record(player.handle)["PvP"]["VictoryPoints"].AsInt(), 1);
  constexpr int32_t c_crater = 4, c_seen = 4;
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.MarkPeriodicPOIViewedRegionAction, QVClient"},
                                   {"m_POIID", c_crater}}));
  const Json points = server.Record(player.handle)["MapData"]["RegionsData"][0]["POI"];
  ASSERT_EQ(Count(points), 1U);
  EXPECT_EQ(points[0]["TID"].AsInt(), c_crater);
  EXPECT_EQ(points[0]["FLG"].AsInt(), c_seen);
}

TEST_F(ServicesTest, StoresLeaderboardsAndObjects) {
  const Account one = SignIn("one");
  const Json ranking = Platform("ScoringService/getRanking", "cid=" + one.cid + "&leaderboards=GlobalELO");
  EXPECT_EQ(ranking["result"]["GlobalELO"]["Eternal"].Items().size(), 3U);
  const int64_t best = (int64_t{2} << 32) + 1400;  // the rank band is in the upper bits
  EXPECT_EQ(ranking["result"]["GlobalELO"]["Eternal"][0]["score"].AsInt64(), best);
  const Json page = Platform("ScoringService/getLeaderboardList",
                             one.ByCid() + "&leaderboards=GlobalELO&pageSize=1&page=2&contextPadding=0");
  EXPECT_EQ(Count(page["result"]["GlobalELO"]["Eternal"]["1"]), 2U);  // the second place and the player's own
  Platform("FriendService/inviteFriend",
           one.ByCid() + "&playerId=" + ranking["result"]["GlobalELO"]["Eternal"][0]["playerId"].AsText().value_or(""));
  const Json friends =
      Platform("ScoringService/getRanking", one.ByCid() + "&leaderboards=GlobalELO&includeQVFriends=true");
  EXPECT_EQ(Count(friends["result"]["GlobalELO"]["Eternal"]), 2U);  // the friend and the player
  for (const char* score : {"7", "9", "8"}) {
    Platform("ScoringService/submitScore", one.ByCid() + "&leaderboard=Runs&timestamp=0&score=" + score);
  }
  EXPECT_EQ(Platform("ScoringService/getHighestScores", one.ByCid() + "&leaderboard=Runs")["ranks"][0]["score"].AsInt(),
            9);
  const Json guilds = Platform("ScoringService/getRanking", one.ByCid() + "&leaderboards=GuildLeaderboard");
  EXPECT_EQ(guilds["result"]["GuildLeaderboard"]["Eternal"][0]["guildName"].AsText(), "Road Wardens");

  const std::string data = R"({"objects":[{"contextId":"P1-0","objectId":"a","data":{},"version":1}]})";
  Platform("PersistService/bulkSave", "cid=" + one.cid + "&data=" + Listener::Encode(data));
  const Json loaded = Platform("PersistService/load", "cid=" + one.cid + "&contextId=P1-0");
  EXPECT_EQ(loaded["result"][0]["objectId"].AsText(), "a");
}

}  // namespace
}  // namespace qorv
