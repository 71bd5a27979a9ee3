// The simulated players who live on the local server, as seen by a real player.
#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>

#include "foundation/files/Database.h"
#include "foundation/files/Folders.h"
#include "foundation/time/DateTime.h"
#include "tests/server/TestServices.h"

namespace qorv {
namespace {

// Plays real clients against a local server with simulated neighbours, and checks how these chat,
// fill guilds, give tokens, make friends and attack. A test signs in an account, acts through
// Game, Platform or SendAction, and moves the server's clock with Forward. It then compares the
// answers to later requests with expected values or with the server's own record. The order of
// these steps matters, because some effects appear only when the player sends a request after the
// clock has moved. TokenGiftsTest adds a model of the client's own token count, and OneSeedTest
// compares the chats of whole runs that start from an emptied server folder.
constexpr int32_t c_minute = 60, c_hour = 60 * c_minute, c_day = 24 * c_hour;

struct NeighboursTest : TestServices {
  NeighboursTest() : TestServices({.neighbours = true}) {}
  // Makes a test fail if the log reports a failure, even when its own expectations hold, so errors
  // in background events do not pass unnoticed. The base class is destroyed after this body, so
  // its services can still be used here.
  ~NeighboursTest() override { EXPECT_EQ(server.Log("failed"), std::vector<std::string>()); }

  // Raises the level by an action and adds gold directly on the server, so that tests need not
  // play up to this point. Tests that call SignIn alone keep the starting level.
  Account SignInAtLevel5(const char* a_device) {
    const Account player = SignIn(a_device);
    SendAction(player, Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 5}}));
    server.Give(player.handle, "GOLD", 500);
    return player;
  }
  // The name is encoded because guild names contain spaces, which would otherwise break the
  // parameter string.
  Json GuildNamed(const Account& a_player, const std::string& a_name) const {
    return Game("QorvGuildAPI/GetGuildByName", a_player.ByContact() + "&a_guildName=" + Listener::Encode(a_name));
  }
  // Joins the guild with this name and returns its id.
  std::string Join(const Account& a_player, const std::string& a_name = "The Late Risers") const {
    // An unknown name gives an empty id, which is then sent and returned without an error here; a
    // wrong name shows up only in the caller's later checks.
    const std::string id = GuildNamed(a_player, a_name)["guildId"].AsText().value_or("");
    // Adds the player directly, without the request and acceptance that AcceptsJoinRequest goes
    // through.
    Game("QorvGuildAPI/AddMember",
         a_player.ByContact() + Field("a_data", Json::Object({{"GuildID", id}, {"PlayerID", a_player.handle}})));
    return id;
  }
  Json Chat(const Account& a_player, const std::string& a_channel) const {
    return Platform("ChatService/getMessages", a_player.ByCid() + "&chatChannel=" + a_channel)["messages"];
  }
  // Formats spoken lines as "handle: message", in the order of the answer. A line counts only if
  // its systemMessage is the text "false", not a boolean, and it has an externalMessageId; notices
  // are left out, so tests can count what was said.
  std::vector<std::string> Said(const Account& a_player, const std::string& a_channel) const {
    std::vector<std::string> lines;
    const Json chat = Chat(a_player, a_channel);
    for (const Json& line : chat.Items()) {
      const bool isSpoken = line["systemMessage"].AsText() == "false" && line.Find("externalMessageId");
      if (isSpoken)
        lines.push_back(line["playerHandle"].AsText().value_or("") + ": " + line["message"].AsText().value_or(""));
    }
    return lines;
  }
  // More than a query: the server also delivers waiting donations during this call, as
  // KeepDonationsUntilPlayerReturns shows. GuildInfo in the result is text that must be parsed
  // again, and is empty while the player has no guild.
  Json StateOf(const Account& a_player) const {
    return Game("QorvGuildAPI/UpdatePlayerGuildState", a_player.ByContact())["Obj"];
  }
  // Reads the server's stored record instead of sending a client request, so it shows the count
  // without delivering donations. A missing value counts as 0.
  int32_t Tokens(const Account& a_player) const {
    return server.Record(a_player.handle)["Town"]["AllCitizens"][0]["TOK"].AsInt().value_or(0);
  }
  // Size in bytes, as number of pages times page size: 300 pages of 4096 bytes give 1,228,800.
  // Free pages are included, so deleting rows does not by itself lower the result.
  static int64_t SizeOfState() {
    Database state(Folders::Files() + "/server/server.db");
    const int64_t pages = state.Query("pragma page_count").at(0).Integer("page_count");
    return pages * state.Query("pragma page_size").at(0).Integer("page_size");
  }
};

TEST_F(NeighboursTest, WelcomesPlayerInOpenGuild) {
  const Account player = SignInAtLevel5("one");
  const Json page = Game("QorvGuildAPI/BrowseGuilds",
                         player.ByContact() + Field("a_data", Json::Object({{"PlayerLevel", 5}, {"Page", 0}})));
  ASSERT_EQ(Count(page), 10U);
  // Guilds on offer must be ones that this level 5 player could enter at once: with room below 20
  // members and a minimum level of at most 5.
  for (const Json& guild : page.Items()) {
    EXPECT_NE(guild["recruiting"].AsInt(), 2) << guild.ToText();
    EXPECT_LT(guild["memberCount"].AsInt(), 20) << guild.ToText();
    EXPECT_LE(guild["minTownLevel"].AsInt(), 5) << guild.ToText();
  }
  const std::string id = Join(player);
  server.Forward(c_minute);
  const std::vector<std::string> greetings = Said(player, "Guild" + id);
  EXPECT_GE(greetings.size(), 2U);
  EXPECT_LE(greetings.size(), 3U);

  const std::string post = player.ByCid() + "&systemMessage=false&chatChannel=Guild" + id;
  // The quote, semicolon and percent sign check that player text survives both the parameter
  // encoding and the storage, and still gets an answer.
  Platform("ChatService/postMessage", post + "&messageToPost=" + Listener::Encode("Thank you! '; drop table chat; %"));
  server.Forward(c_minute);
  // The 1 allows for the player's own line. After 2 greetings, his post makes 3, so at least 4
  // lines are needed to prove that a neighbour replied.
  EXPECT_GT(Said(player, "Guild" + id).size(), greetings.size() + 1);
}

TEST_F(NeighboursTest, AcceptsJoinRequest) {
  const Account player = SignInAtLevel5("one");
  const std::string id = GuildNamed(player, "The Other Gate")["guildId"].AsText().value_or("");
  const std::string ask = player.ByContact() + Field("a_data", Json::Object({{"GuildID", id}}));
  Game("QorvGuildAPI/RequestMembership", ask);
  // Asking must not join the guild by itself. The empty GuildInfo shows that the player is still
  // outside until the neighbours have had a minute to answer.
  EXPECT_EQ(StateOf(player)["GuildInfo"].AsText(), "");
  server.Forward(c_minute);
  EXPECT_EQ(StateOf(player)["PlayerGuildData"]["CurrentGuildID"].AsText(), id);
  const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"][0];
  EXPECT_EQ(mail["action"]["GuildRequestAcceptedPN"]["GuildRequestAccptedGuildiID"].AsText(), id) << mail.ToText();
}

TEST_F(NeighboursTest, SendJoinRequestsToSmallNewGuild) {
  const Account founder = SignInAtLevel5("one");
  const Json about = Json::Object({{"Name", "Oaks"}, {"Recruiting", 1}});
  const std::string id =
      Game("QorvGuildAPI/CreateGuild", founder.ByContact() + Field("a_data", about))["statusMessage"].AsText().value_or(
          "");
  const auto requests = [&] {
    StateOf(founder);
    return Json(Game("QorvGuildAPI/GetGuildRequests", founder.ByContact() + "&a_guildID=" + id));
  };
  server.Forward(c_hour);
  EXPECT_GE(Count(requests()), 5U);
  size_t accepted = 0;
  // The step expression moves the clock after each pass, so requests are answered at hours 1, 2, 3
  // and 4. The total of 8 shows that neighbours stop asking, and that an accepted request leaves
  // the list; one that stayed would be counted again in the next pass.
  for (int32_t hour = 0; hour < 4; ++hour, server.Forward(c_hour)) {
    const Json waiting = requests();
    for (const Json& neighbour : waiting.Items()) {
      const Json answer = Json::Object({{"GuildID", id}, {"PlayerID", neighbour["playerId"]}, {"Action", 0}});
      Game("QorvGuildAPI/UpdateRequest", founder.ByContact() + Field("a_data", answer));
      ++accepted;
    }
  }
  EXPECT_EQ(accepted, 8U);

  // If the master leaves, a real player must become the new master.
  const Account last = SignInAtLevel5("two");
  Game("QorvGuildAPI/AddMember",
       founder.ByContact() + Field("a_data", Json::Object({{"GuildID", id}, {"PlayerID", last.handle}})));
  Game("QorvGuildAPI/LeaveGuild", founder.ByContact());
  const Json members = Platform("GuildService/getMembers", last.ByCid() + "&guildId=" + id)["members"];
  for (const Json& member : members.Items()) {
    // Compares two conditions, so it fails both if the real player is not master (role 2) and if
    // some neighbour holds that role as well.
    EXPECT_EQ(member["role"].AsInt() == 2, member["playerId"].AsText() == last.handle) << member.ToText();
  }
}

// The client adds each donation when it first sees it, except those from before its last access time, which it expects
// to be in the loaded record.
struct TokenGiftsTest : NeighboursTest {
  // Returns the id of the new request, which another player needs in order to donate to it.
  std::string RequestTokens() {
    const Json data = Json::Object(
        {{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"}, {"m_templateID", 1}, {"m_amount", c_asked}});
    const std::string request = player.ByContact() + Field("a_tokenRequest", Json::Object({{"m_data", data}}));
    return Game("QorvGuildAPI/MakeTokenRequest", request)["statusMessage"].AsText().value_or("");
  }
  // Does what a client does at start: it drops its own count and takes both the tokens and the
  // last access time from the record. Donations up to that time must already be in the loaded
  // count, since UpdateGuild will skip them.
  void LoadPlayer() {
    const Json record = Game("PlayerDataStore/LoadPlayerData", player.ByContact())["Obj"];
    client = record["Town"]["AllCitizens"][0]["TOK"].AsInt().value_or(0);
    seen = record["Info"]["m_lastAccessTime"].AsNumber().value_or(0);
  }
  // Adds the donations that are newer than the last seen time to the client's count, as the client
  // would. The guild and each of its requests are JSON inside text, so both levels are parsed
  // separately.
  void UpdateGuild() {
    const Json guild = Json::Parse(StateOf(player)["GuildInfo"].AsText().value_or("{}"));
    // The newest time is collected here and stored only after the loops, because donations need
    // not come in order of time. With seen at 0 and gifts at 200 and 100, both are added and seen
    // becomes 200; updating seen at once would lose the second gift.
    double last = seen;
    for (const Json& text : guild["activeTokenRequests"].Items()) {
      const Json request = Json::Parse(text.AsText().value_or("{}"))["Obj"]["m_data"];
      // The list holds requests of other guild members too, and their donations must not be added
      // to this player.
      if (request["m_playerID"].AsText() != player.handle) continue;
      for (const Json& gift : request["m_donationRecord"].Items()) {
        const double time = gift["m_donationTime"].AsNumber().value_or(0);
        if (time > seen) client += gift["m_amount"].AsInt().value_or(0);
        last = std::max(last, time);
        EXPECT_NE(gift["m_playerID"].AsText().value_or(""), "");
      }
    }
    seen = last;
  }

  static constexpr int32_t c_asked = 10;
  // These members are initialised in the order of declaration: the player signs in, joins the
  // guild, and only then is his token count read. Moving a line up would use a member before it is
  // set.
  const Account player = SignInAtLevel5("one");
  const std::string guild = Join(player);
  const int32_t before = Tokens(player);
  // The count that the client would show, kept apart from the server's count so that tests can
  // compare the two.
  int32_t client = before;
  // Time in milliseconds of the last donation or access that the client knows of; 0 makes all
  // donations new.
  double seen = 0;
};

TEST_F(TokenGiftsTest, CountOnce) {
  RequestTokens();
  server.Forward(3 * c_minute);
  UpdateGuild();
  EXPECT_GT(client, before);
  // Each pass loads the player again, and every second pass also restarts the server, so a
  // donation that is saved twice or forgotten by the restart makes the two counts differ.
  for (int32_t hour = 1; hour < 8; ++hour) {
    EXPECT_EQ(client, Tokens(player));
    if (hour % 2 == 0) {
      server.Kill();
      server.Start();
      server.Forward(3 * c_minute + (hour - 1) * c_hour);  // restores the time that the restart has reset
    }
    LoadPlayer();
    server.Forward(c_hour);
    UpdateGuild();
  }
  EXPECT_EQ(client, before + c_asked);
  EXPECT_EQ(Tokens(player), before + c_asked);
}

// The neighbours' gifts are added when the player returns, with the earlier times at which they were planned.
TEST_F(TokenGiftsTest, CountOnceIfAnotherPlayerGivesAfterNeighbours) {
  const Account donor = SignInAtLevel5("two");
  Game("QorvGuildAPI/AddMember",
       donor.ByContact() + Field("a_data", Json::Object({{"GuildID", guild}, {"PlayerID", donor.handle}})));
  // Gives the donor tokens of his own, from which he can donate 2 below.
  SendAction(donor, Json::Object({{"$type", "QorvSim.Common.CSRSyncCitizenTokensAction, QVClient"},
                                  {"m_citizenID", 1},
                                  {"m_amount", 4}}));
  const std::string id = RequestTokens();
  UpdateGuild();
  server.Forward(c_hour);
  const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", id}})}, {"m_amount", 2}});
  Game("QorvGuildAPI/UpdatePlayerGuildState",
       donor.ByContact() + Field("a_msg", Json::Object({{"DonateList", Json::Array({gift})}})));
  UpdateGuild();
  // More than 2 new tokens means that the neighbours' gifts were counted along with the donor's,
  // although their times are earlier than his.
  EXPECT_GT(client, before + 2);
  LoadPlayer();
  UpdateGuild();
  EXPECT_EQ(client, Tokens(player));
}

TEST_F(TokenGiftsTest, ArriveAfterLostResponse) {
  RequestTokens();
  server.Forward(3 * c_minute);
  UpdateGuild();
  server.Forward(9 * c_hour);
  // The answer is thrown away, as if it had been lost on its way. The server may have added the
  // donations by now, but the client has not seen them, so they must still be listed after the new
  // request.
  StateOf(player);
  RequestTokens();  // the previous request has expired
  UpdateGuild();
  EXPECT_EQ(client, before + c_asked);
  EXPECT_EQ(Tokens(player), client);
}

TEST_F(TokenGiftsTest, CountIfPlayerLeavesBeforeSeeingThem) {
  RequestTokens();
  server.Forward(3 * c_minute);
  // Sets the access time to now, after the first donations were due. LoadPlayer then treats them
  // as already contained in the record, so they are lost to the client unless the server has
  // really added them.
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.UpdateLastAccessTime, QVClient"},
                                   {"m_actionTime", static_cast<double>(server.Now().ToUnixMilliseconds())}}));
  LoadPlayer();
  server.Forward(c_minute);
  UpdateGuild();
  EXPECT_GT(client, before);
  EXPECT_EQ(Tokens(player), client);
  // Donations of this hour are never fetched before the player leaves. The stored count must
  // therefore stay where the last UpdateGuild left it, and loading must keep what came earlier.
  server.Forward(c_hour);
  Game("QorvGuildAPI/LeaveGuild", player.ByContact());
  EXPECT_EQ(Tokens(player), client) << "donations are not added after leaving the guild";
  LoadPlayer();
  EXPECT_GT(client, before + 1);
}

TEST_F(TokenGiftsTest, EndWhenPlayerLeavesGuild) {
  RequestTokens();
  Game("QorvGuildAPI/LeaveGuild", player.ByContact());
  server.Forward(c_hour);
  StateOf(player);
  LoadPlayer();
  EXPECT_EQ(client, before);
}

TEST_F(TokenGiftsTest, AreDroppedWhenPlayerStartsNewGame) {
  RequestTokens();
  server.Forward(c_hour);
  Game("QorvGuildAPI/LeaveGuild", player.ByContact());
  Game("PlayerDataStore/LoadPlayerData", player.ByContact() + "&ForceNew=True");
  // An hour of donations was waiting when the new game began. None of them may reach the new
  // record, which has to show the same count as before the request.
  EXPECT_EQ(Tokens(player), before);
}

// A player who returns after his request has expired still receives the donations.
TEST_F(NeighboursTest, KeepDonationsUntilPlayerReturns) {
  const Account player = SignInAtLevel5("one");
  Join(player);
  const int32_t before = Tokens(player);
  const Json data = Json::Object(
      {{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"}, {"m_templateID", 1}, {"m_amount", 10}});
  Game("QorvGuildAPI/MakeTokenRequest", player.ByContact() + Field("a_tokenRequest", Json::Object({{"m_data", data}})));
  server.Forward(10 * c_hour);
  // Nothing is added while the player is away. The StateOf call below delivers the donations, and
  // its answer must still list the expired request so that the client can count them.
  EXPECT_EQ(Tokens(player), before);
  const Json guild = Json::Parse(StateOf(player)["GuildInfo"].AsText().value_or("{}"));
  EXPECT_NE(guild["activeTokenRequests"].ToText().find(player.handle), std::string::npos);
  EXPECT_EQ(Tokens(player), before + 10);
}

TEST_F(NeighboursTest, FillGuildSafeWeeklyWithLittleStorage) {
  const Account player = SignInAtLevel5("one");
  const std::string id = Join(player);
  const int64_t before = SizeOfState();
  // Activated explicitly, because the schedule depends on the weekday.
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.ChangeGuildSafeToActiveAction, QVClient"},
                                   {"m_guildID", id},
                                   {"m_length", 5 * c_day / c_minute}}));
  // Runs 121 hours, one more than the five days of the safe, so that it has ended before the
  // checks below. The expectation inside also proves that the guild is never without an open token
  // request.
  for (int32_t hour = 0; hour <= 5 * 24; ++hour) {
    server.Forward(c_hour);
    const Json open = Json::Parse(StateOf(player)["GuildInfo"].AsText().value_or("{}"))["activeTokenRequests"];
    EXPECT_GE(Count(open), 1U);
  }
  // Five days of chat, requests and donations may add less than a million bytes, so old events
  // cannot simply pile up in the database.
  EXPECT_LT(SizeOfState(), before + 1'000'000);
  const Json members = Platform("GuildService/getMembers", player.ByCid() + "&guildId=" + id)["members"];
  ASSERT_EQ(Count(members), 11U);
  for (const Json& member : members.Items()) {
    const std::string handle = member["playerId"].AsText().value_or("");
    const Json safe = server.Record(handle)["m_clientGuildData"]["GuildSafe"];
    EXPECT_GE(safe["m_tier"].AsInt(), 2) << member.ToText();
  }
  const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"];
  EXPECT_EQ(std::ranges::count_if(mail.Items(),
                                  [](const Json& a_mail) { return a_mail["action"].Find("GuildSafeAcquired"); }),
            1);
}

TEST_F(NeighboursTest, AppearInAllListsAndCanBeAttacked) {
  const Account player = SignInAtLevel5("one");
  const Json board = Platform("ScoringService/getRanking",
                              player.ByCid() + "&leaderboards=GlobalELO")["result"]["GlobalELO"]["Eternal"];
  ASSERT_EQ(Count(board), 135U);
  const Json guild = GuildNamed(player, "Cloud Counters");
  const Json members = Platform("GuildService/getMembers",
                                player.ByCid() + "&guildId=" + guild["guildId"].AsText().value_or(""))["members"];
  const std::string master = members[0]["playerId"].AsText().value_or("");
  const Json summary =
      Game("PlayerSummary/GetPlayerSummaryInfo", player.ByContact() + Field("PlayerIDs", Json::Array({master})))[0];
  EXPECT_EQ(summary["GuildID"].AsText(), guild["guildId"].AsText());
  EXPECT_EQ(summary["TownLevel"].AsInt(), members[0]["townLevel"].AsInt());
  EXPECT_GE(summary["TotalWins"].AsInt(), 20);
  EXPECT_NE(summary["LastVictoryAgainstName"].AsText(), "");
  // The master has been away for 40 days, so that a member can take his place.
  const Json seen = Platform("AuthService/getAvatarInfo", player.ByCid() + "&playerId=" + master)["result"][0];
  EXPECT_EQ(seen["playerHandle"].AsText(), "Anton the Late");
  const double now = Platform("AuthService/getTime", player.ByCid())["result"].AsNumber().value_or(0);
  // Two different services report this time and must agree. The factor 40.0 keeps the product in
  // floating point; 40 days are 3,456,000,000 ms, too many for int32_t. The tolerance is one
  // minute.
  for (const Json* time : {&members[0]["lastActivityTime"], &seen["lastActivityTime"]}) {
    EXPECT_NEAR(time->AsNumber().value_or(0), now - 40.0 * c_day * 1000, 60'000);
  }
  server.Give(player.handle, "TP", 10);
  Join(player, "Cloud Counters");
  Game("QorvGuildAPI/UsurpGuildMaster", player.ByContact());

  const Json target =
      Game("Matchmaker/GetSpecificPvPTarget", player.ByContact() + Field("a_target", Json::Object({{"m_id", master}})));
  EXPECT_GT(Count(target["Obj"]["m_pvpTown"]["Grid"]["BLD"]), 10U);
  for (int32_t i = 0; i < 5; ++i) {
    const Json random = Game("Matchmaker/GetRandomPvPTarget", player.ByContact());
    EXPECT_LE(random["Obj"]["m_targetInfo"]["m_pvpBand"].AsInt(), 1);
  }
}

TEST_F(NeighboursTest, AcceptFriendRequestsWithoutLimit) {
  const Account player = SignIn("one");
  const auto friends = [&] {
    return Json(Platform("FriendService/getRelationships", player.ByCid() + "&maxRecommendedEveryone=1")["friends"]);
  };
  const std::string neighbour = friends()["recommendedStrangers"][0]["playerId"].AsText().value_or("");
  {
    // Writes 50 friends straight into the server's database, since no request creates so many at
    // once. The insert names no columns, so it must match the table's column order. The block
    // closes this connection before the next request is sent.
    Database state(Folders::Files() + "/server/server.db");
    for (int32_t i = 0; i < 50; ++i) {
      state.Execute("insert into relations values ('friend', ?, ?)", neighbour, "friend " + std::to_string(i));
    }
  }
  Platform("FriendService/inviteFriend", player.ByCid() + "&playerId=" + neighbour);
  server.Forward(c_minute);
  EXPECT_EQ(friends()["qvfriends"][0]["playerId"].AsText(), neighbour);
}

// Also if the player has friends among them. Each opponent has his own town.
TEST_F(NeighboursTest, AreOpponentsWithSimilarTrophiesExceptFriends) {
  const Account player = SignIn("one");
  const std::string fighter = player.ByContact() + Field("HandleID", player.handle);
  const auto find = [&] { return Json(Game("Matchmaker/GetRandomPvPTarget", fighter)["Obj"]); };
  const std::string known = find()["m_targetInfo"]["m_id"].AsText().value_or("");
  Platform("FriendService/inviteFriend", player.ByCid() + "&playerId=" + known);
  server.Forward(c_minute);
  Platform("FriendService/getRelationships", player.ByCid());
  constexpr size_t c_lately = 3;  // an opponent is not repeated within this many searches
  std::vector<std::string> met;
  std::map<std::string, std::string> towns;
  for (int32_t i = 0; i < 30; ++i) {
    const Json target = find();
    const Json& who = target["m_targetInfo"];
    // Keeps the last three opponents for the check. At the fifth search the list holds four, the
    // oldest is removed, and the new one is compared with the other three.
    if (met.size() > c_lately) met.erase(met.begin());
    EXPECT_THAT(met, testing::Not(testing::Contains(who["m_id"].AsText())));
    met.push_back(who["m_id"].AsText().value_or(""));
    EXPECT_EQ(who["m_pvpBand"].AsInt(), 0);
    EXPECT_NEAR(who["m_elo"].AsInt().value_or(0), 1000, 200);
    // Keyed by the town, so an opponent who showed two different towns would give two entries but
    // only one person, and the sizes compared below would differ.
    towns[target["m_pvpTown"]["Grid"]["BLD"].ToText()] = who["m_id"].AsText().value_or("");
  }
  std::set<std::string> people;
  for (const auto& [town, owner] : towns) people.insert(owner);
  // If no opponent returns within three searches, at least 3 + 1 = 4 of them must exist.
  EXPECT_GE(people.size(), 4U);
  EXPECT_EQ(people.size(), towns.size());
  EXPECT_FALSE(people.contains(known));
}

// Derives from testing::Test directly, so the fixture starts no services of its own beside those
// of each Course.
struct OneSeedTest : testing::Test {
  // A complete fixture used as a plain object. TestBody is pure virtual in the base and needs an
  // empty body before a Course can be created by hand.
  struct Course : NeighboursTest {
    void TestBody() override {}
    // Polls the chat every hour but returns only the last reading, after five hours. The calls are
    // the same in each run, so differences come from the events and their timing.
    std::vector<std::string> Lines() {
      const Account player = SignInAtLevel5("one");
      const std::string channel = "Guild" + Join(player);
      std::vector<std::string> lines;
      for (int32_t step = 0; step < 5; ++step) {
        server.Forward(c_hour);
        lines = Said(player, channel);
      }
      return lines;
    }
  };
};

TEST_F(NeighboursTest, AttackOncePerAbsence) {
  const Account player = SignInAtLevel5("one");
  const auto visits = [&] { return Game("AttackLedger/GetBattleRecords", player.ByContact())["m_battleRecords"]; };
  // The comma operator moves the clock first and then returns the new list of attacks.
  const auto nextDay = [&] { return server.Forward(20 * c_hour), visits(); };
  EXPECT_EQ(Count(visits()), 0U);
  const Json first = nextDay();
  ASSERT_EQ(Count(first), 1U);
  EXPECT_EQ(first[0]["m_attackerName"].AsText(), "Baron");
  EXPECT_EQ(Count(nextDay()), 1U) << "no attack before the report was viewed";
  Game("AttackLedger/MarkAllBattleRecordsViewed", player.ByContact());
  EXPECT_EQ(Count(visits()), 1U) << "no attack while the player is online";
  const Json second = nextDay();
  ASSERT_EQ(Count(second), 2U);
  for (const Json& visit : second.Items()) {  // trophies that one player wins are lost by the other
    const Json standing = server.Record(visit["m_attackerHandleID"].AsText().value_or(""))["PvP"]["Shared"];
    const int32_t change = visit["m_defenderELOChange"].AsInt().value_or(0);
    EXPECT_NE(change, 0);
    // If the defender's change is -12 and the attacker had 1000, his record must now show 1012.
    // Two attacks by one neighbour would fail this, as his record would have moved on after the
    // first.
    EXPECT_EQ(standing["ELO"].AsInt(), visit["m_attackerELO"].AsInt().value_or(0) - change);
  }
  for (const Json& visit : second.Items()) {
    Game("AttackLedger/DismissBattleRecord",
         player.ByContact() + "&ReportID=" + std::to_string(visit["m_id"].AsInt().value_or(0)));
  }
  const Json third = nextDay();
  ASSERT_EQ(Count(third), 1U);
  EXPECT_NE(third[0]["m_attackerName"].AsText(), "Baron") << "attacks again after his report was deleted";
}

// After an update, a request without a version may be the first one that reaches the server.
TEST_F(NeighboursTest, RecordAttacksForCurrentVersion) {
  const Account player = SignInAtLevel5("one");
  Game("AttackLedger/GetBattleRecords", player.ByContact() + "&AppVersion=0.9");
  server.Forward(20 * c_hour);
  Platform("FriendService/getRelationships", player.ByCid());
  const Json visits = Game("AttackLedger/GetBattleRecords", player.ByContact())["m_battleRecords"];
  ASSERT_EQ(Count(visits), 1U);
  // The text file holds the version followed by " r0" and a line break. The attack must carry this
  // current version and not the 0.9 of the earlier request.
  EXPECT_EQ(visits[0]["m_clientVersion"].AsText().value_or("") + " r0\n", server.SendRequest("/versions.txt", ""));
}

// On each weekday, because the guild's safe depends on it.
TEST_F(NeighboursTest, CatchUpAfterTwoWeeks) {
  const Account player = SignInAtLevel5("one");
  Join(player);
  Game("CloseFriendsAPI/InviteCloseFriend", player.ByContact() + "&a_inviteTargetID=&a_slotIndex=0&a_isNewUser=True");
  server.Forward(c_hour);
  StateOf(player);
  for (int32_t weekday = 0; weekday < 7; ++weekday) {
    // 15 days are two weeks and one day, so the seven passes end on seven different weekdays.
    server.Forward(15 * c_day);
    const Json visits = Game("AttackLedger/GetBattleRecords", player.ByContact())["m_battleRecords"];
    double latest = 0;
    for (const Json& visit : visits.Items()) latest = std::max(latest, visit["m_attackTime"].AsNumber().value_or(0));
    const double age = static_cast<double>(server.Now().ToUnixMilliseconds()) - latest;
    // The attack must be dated to the middle of the absence, 15 / 2 = 7.5 days ago, and not to the
    // moment of return. The tolerance of 0.1 day is 2.4 hours.
    EXPECT_NEAR(age / 1000 / c_day, 7.5, 0.1) << visits.ToText().substr(0, 500);
    EXPECT_FALSE(StateOf(player)["GuildSafe"]["PlayerSafe"].IsNull()) << server.Now().ToText("ddd");
    // Without this, the unviewed report would hold back the attack that the next pass expects.
    Game("AttackLedger/MarkAllBattleRecordsViewed", player.ByContact());
  }
}

// Several attempts: on a busy machine, an event may fall just before a call in one run and just after it in another.
// Without a fixed seed, no run would ever repeat.
TEST_F(OneSeedTest, ReproducesSameEvents) {
  std::vector<std::vector<std::string>> courses;
  // Compares the newest course with each earlier one, and excludes itself by address, so a single
  // course never counts as repeated.
  const auto isRepeated = [&] {
    return std::ranges::any_of(courses, [&](const std::vector<std::string>& a_course) {
      const std::vector<std::string>& last = courses.back();
      // Leaves out the last line of the shorter course, which may differ by an event at the very
      // end: 12 and 13 lines are compared over 11. The subtraction needs courses that are not
      // empty, which the size check in the loop ensures.
      const size_t common = std::min(a_course.size(), last.size()) - 1;
      return &a_course != &last &&
             std::equal(last.begin(), last.begin() + static_cast<ptrdiff_t>(common), a_course.begin());
    });
  };
  do {
    std::filesystem::remove_all(Folders::Files() + "/server");
    // The temporary Course is destroyed at the end of this statement, before the next pass deletes
    // the server folder.
    courses.push_back(Course().Lines());
    ASSERT_GT(courses.back().size(), 5U);
  } while (!isRepeated() && courses.size() < 6);
  EXPECT_TRUE(isRepeated());
}

}  // namespace
}  // namespace qorv
