// The server's calls for guilds and close friends.
#include <set>
#include <vector>

#include "foundation/files/Database.h"
#include "foundation/files/Folders.h"
#include "foundation/time/DateTime.h"
#include "simulation/guild/GuildError.h"
#include "tests/server/TestServices.h"

namespace qorv {
namespace {

struct GuildServicesTest : TestServices {
  // Signs in and raises the town to the level that guilds require.
  Account SignInAtLevel5(const char* a_device) {
    const Account player = SignIn(a_device);
    SendAction(player, Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 5}}));
    server.Give(player.handle, "GOLD", 500);
    return player;
  }
  std::string CreateGuild(const Account& a_master, int32_t a_recruiting = 0, const char* a_name = "Oaks") const {
    const Json about = Json::Object({{"Name", a_name}, {"Recruiting", a_recruiting}});
    return Game("QorvGuildAPI/CreateGuild", a_master.ByContact() + Field("a_data", about))["statusMessage"]
        .AsText()
        .value_or("");
  }
  int32_t ErrorOf(const std::string& a_call, const std::string& a_fields) const {
    return Json::Parse(Refused(a_call, a_fields))["Obj"]["ErrorCode"].AsInt().value_or(0);
  }
  Json StateOf(const Account& a_player) const {
    return Game("QorvGuildAPI/UpdatePlayerGuildState", a_player.ByContact())["Obj"];
  }
  // Starts a phase of one hour, because the schedule depends on the weekday, and wins stars for the second tier.
  void FillSafe(const Account& a_master, const std::string& a_guild) {
    SendAction(a_master, Json::Object({{"$type", "QorvSim.Common.ChangeGuildSafeToActiveAction, QVClient"},
                                       {"m_guildID", a_guild},
                                       {"m_length", 60}}));
    SendAction(a_master, Json::Object({{"$type", "QorvSim.Common.AddStarsToGuildSafe, QVClient"},
                                       {"m_guildID", a_guild},
                                       {"m_playerID", a_master.handle},
                                       {"m_starsToAdd", 70}}));
  }
};

TEST_F(GuildServicesTest, FoundsJoinsAndLeavesGuild) {
  EXPECT_EQ(ErrorOf("QorvGuildAPI/CreateGuild",
                    SignIn("small").ByContact() + Field("a_data", Json::Object({{"Name", "Oaks"}}))),
            1015);
  const Account master = SignInAtLevel5("one");
  const Account member = SignInAtLevel5("two");
  const int64_t gold = Balance(master, "GOLD");
  EXPECT_EQ(ErrorOf("QorvGuildAPI/CreateGuild",
                    master.ByContact() + Field("a_data", Json::Object({{"Name", "Oaks"}, {"Price", 400}}))),
            int32_t(GuildErrorCode::TransactionFail));  // the client displays an old price
  const std::string id = CreateGuild(master, 1);
  EXPECT_EQ(Balance(master, "GOLD"), gold - 500);
  const Json found = Game("QorvGuildAPI/SearchGuilds", member.ByContact() + "&a_namePrefix=oa");
  EXPECT_EQ(found[0]["guildId"].AsText(), id);
  EXPECT_EQ(ErrorOf("QorvGuildAPI/SearchGuilds", member.ByContact() + "&a_namePrefix=Elms"), 31);

  Game("QorvGuildAPI/RequestMembership", member.ByContact() + Field("a_data", Json::Object({{"GuildID", id}})));
  EXPECT_EQ(Game("QorvGuildAPI/GetGuildRequests", master.ByContact() + "&a_guildID=" + id)[0]["playerId"].AsText(),
            member.handle);
  const Json accept = Json::Object({{"GuildID", id}, {"PlayerID", member.handle}, {"Action", 0}});
  EXPECT_EQ(ErrorOf("QorvGuildAPI/UpdateRequest", member.ByContact() + Field("a_data", accept)), 17);
  const Json joined = Game("QorvGuildAPI/UpdateRequest", master.ByContact() + Field("a_data", accept));
  EXPECT_EQ(joined["GuildID"].AsText(), id);
  EXPECT_EQ(Count(Platform("GuildService/getMembers", member.ByCid() + "&guildId=" + id)["members"]), 2U);
  EXPECT_EQ(StateOf(member)["PlayerGuildData"]["CurrentGuildID"].AsText(), id);
  const std::string channel = "&chatChannel=Guild" + id;
  const Json chat = Platform("ChatService/getMessages", member.ByCid() + channel);
  EXPECT_EQ(chat["messages"][0]["message"].AsText(), "Player " + member.cid + " has joined the guild.");
  EXPECT_FALSE(chat["messages"][0].Find("externalMessageId"));
  const std::string stranger = SignIn("small").ByCid() + channel;
  EXPECT_EQ(Platform("ChatService/getMessages", stranger)["status"].AsInt(), 2602);
  EXPECT_EQ(Platform("ChatService/postMessage", stranger + "&messageToPost=Hello")["status"].AsInt(), 2602);

  const Json resign = Json::Object({{"GuildID", id}, {"TargetPlayerID", master.handle}, {"Role", 0}});
  EXPECT_EQ(ErrorOf("QorvGuildAPI/SetGuildMemberRole", master.ByContact() + Field("a_data", resign)), 18);
  Game("QorvGuildAPI/LeaveGuild", master.ByContact() + "&a_playerID=" + master.handle);
  const Json members = Platform("GuildService/getMembers", member.ByCid() + "&guildId=" + id)["members"];
  ASSERT_EQ(members.Items().size(), 1U);
  EXPECT_EQ(members[0]["role"].AsInt(), 2);
  const Json last = Platform("ChatService/getMessages", member.ByCid() + channel)["messages"];
  EXPECT_EQ(last.Items().back()["message"].AsText(), "Player " + member.cid + " leads the guild now.");
  EXPECT_EQ(StateOf(master)["GuildInfo"].AsText(), "");
}

TEST_F(GuildServicesTest, AcceptsAnswersOfTwoOfficersToOneRequest) {
  constexpr int32_t c_noNewMembers = 12, c_noRequests = 34;
  const Account master = SignInAtLevel5("one");
  const Account officer = SignInAtLevel5("two");
  const Account refused = SignInAtLevel5("three");
  const Account wanted = SignInAtLevel5("four");
  const std::string id = CreateGuild(master, 0);
  const auto join = [&](const Account& a_player) {
    return a_player.ByContact() + Field("a_data", Json::Object({{"GuildID", id}, {"PlayerID", a_player.handle}}));
  };
  Game("QorvGuildAPI/AddMember", join(officer));
  Game("QorvGuildAPI/SetGuildMemberRole",
       master.ByContact() +
           Field("a_data", Json::Object({{"GuildID", id}, {"TargetPlayerID", officer.handle}, {"Role", 1}})));
  Game("QorvGuildAPI/MasterEditGuild", master.ByContact() + Field("a_data", Json::Object({{"Recruiting", 1}})));
  EXPECT_EQ(ErrorOf("QorvGuildAPI/AddMember", join(wanted)), c_noNewMembers);

  for (const Account& player : {refused, wanted}) Game("QorvGuildAPI/RequestMembership", join(player));
  const auto answer = [&](const Account& a_by, const Account& a_player, int32_t a_action) {
    const Json data = Json::Object({{"GuildID", id}, {"PlayerID", a_player.handle}, {"Action", a_action}});
    return a_by.ByContact() + Field("a_data", data);
  };
  Game("QorvGuildAPI/UpdateRequest", answer(master, refused, 2));
  EXPECT_EQ(ErrorOf("QorvGuildAPI/UpdateRequest", answer(officer, refused, 0)), c_noRequests);
  Game("QorvGuildAPI/UpdateRequest", answer(master, wanted, 0));
  Game("QorvGuildAPI/UpdateRequest", answer(officer, wanted, 0));
  EXPECT_EQ(Count(Platform("GuildService/getMembers", master.ByCid() + "&guildId=" + id)["members"]), 3U);
}

TEST_F(GuildServicesTest, RemovesJoinRequestsOnceApplicantHasGuild) {
  constexpr int32_t c_onInvitation = 1, c_accept = 0, c_requestorInOtherGuild = 35, c_joinerInOtherGuild = 37;
  const Account one = SignInAtLevel5("one");
  const Account two = SignInAtLevel5("two");
  const Account applicant = SignInAtLevel5("three");
  const Account founder = SignInAtLevel5("four");
  const std::string oaks = CreateGuild(one, c_onInvitation);
  const std::string elms = CreateGuild(two, c_onInvitation, "Elms");
  const auto about = [](const Account& a_by, const std::string& a_guild, const Account& a_player) {
    const Json data = Json::Object({{"GuildID", a_guild}, {"PlayerID", a_player.handle}, {"Action", c_accept}});
    return a_by.ByContact() + Field("a_data", data);
  };
  Game("QorvGuildAPI/RequestMembership", about(applicant, oaks, applicant));
  for (const Account& player : {applicant, founder}) {
    Game("QorvGuildAPI/RequestMembership", about(player, elms, player));
    Game("QorvGuildAPI/InvitePlayer", about(two, elms, player));
  }
  Game("QorvGuildAPI/UpdateRequest", about(one, oaks, applicant));
  CreateGuild(founder, c_onInvitation, "Firs");
  for (const char* list : {"QorvGuildAPI/GetGuildRequests", "QorvGuildAPI/GetGuildInvites"}) {
    EXPECT_EQ(Count(Game(list, two.ByContact() + "&a_guildID=" + elms)), 0U) << list;
  }
  EXPECT_EQ(ErrorOf("QorvGuildAPI/UpdateRequest", about(two, elms, applicant)), c_requestorInOtherGuild);
  EXPECT_EQ(ErrorOf("QorvGuildAPI/RequestMembership", about(applicant, elms, applicant)), c_joinerInOtherGuild);
}

// Clients do not let a player join a guild that he has asked already.
TEST_F(GuildServicesTest, OmitsJoinRequestOnceGuildIsOpen) {
  constexpr int32_t c_open = 0, c_onInvitation = 1;
  const Account master = SignInAtLevel5("one");
  const Account applicant = SignInAtLevel5("two");
  const std::string id = CreateGuild(master, c_onInvitation);
  Game("QorvGuildAPI/RequestMembership", applicant.ByContact() + Field("a_data", Json::Object({{"GuildID", id}})));
  EXPECT_EQ(Count(Game("QorvGuildAPI/GetPlayerRequests", applicant.ByContact())), 1U);

  const Json open = Json::Object({{"Recruiting", c_open}});
  Game("QorvGuildAPI/MasterEditGuild", master.ByContact() + Field("a_data", open));
  EXPECT_EQ(Count(Game("QorvGuildAPI/GetPlayerRequests", applicant.ByContact())), 0U);
}

TEST_F(GuildServicesTest, LetsOfficersPromotePlainMembers) {
  constexpr int32_t c_member = 0, c_officer = 1, c_master = 2, c_officerRequired = 17, c_masterRequired = 18;
  const Account master = SignInAtLevel5("one");
  const Account officer = SignInAtLevel5("two");
  const Account member = SignInAtLevel5("three");
  const std::string id = CreateGuild(master);
  for (const Account& player : {officer, member}) {
    Game("QorvGuildAPI/AddMember",
         player.ByContact() + Field("a_data", Json::Object({{"GuildID", id}, {"PlayerID", player.handle}})));
  }
  const char* call = "QorvGuildAPI/SetGuildMemberRole";
  const auto role = [&](const Account& a_by, const Account& a_player, int32_t a_role) {
    const Json data = Json::Object({{"GuildID", id}, {"TargetPlayerID", a_player.handle}, {"Role", a_role}});
    return a_by.ByContact() + Field("a_data", data);
  };
  Game(call, role(master, officer, c_officer));
  EXPECT_EQ(ErrorOf(call, role(member, member, c_officer)), c_officerRequired);
  EXPECT_EQ(ErrorOf(call, role(officer, member, c_master)), c_masterRequired);
  Game(call, role(officer, member, c_officer));
  EXPECT_EQ(ErrorOf(call, role(officer, member, c_member)), c_masterRequired);
}

TEST_F(GuildServicesTest, HidesMessagesOfBlockedPlayer) {
  const Account one = SignInAtLevel5("one");
  const Account other = SignInAtLevel5("two");
  const std::string id = CreateGuild(one, 1);
  const auto count = [&](const Account& a_reader) {
    return Count(Platform("ChatService/getMessages", a_reader.ByCid() + "&chatChannel=English-3")["messages"]);
  };
  for (const Account& speaker : {one, other}) {
    Platform("ChatService/postMessage", speaker.ByCid() + "&chatChannel=English-3&messageToPost=Hello");
  }
  Game("QorvGuildAPI/RequestMembership", other.ByContact() + Field("a_data", Json::Object({{"GuildID", id}})));
  const std::string requests = one.ByContact() + "&a_guildID=" + id;
  EXPECT_EQ(count(one), 2U);
  EXPECT_EQ(Count(Game("QorvGuildAPI/GetGuildRequests", requests)), 1U);

  Platform("FriendService/blockRelationship", one.ByCid() + "&playerId=" + other.handle);
  EXPECT_EQ(count(one), 1U);
  EXPECT_EQ(count(other), 1U);
  EXPECT_EQ(Count(Game("QorvGuildAPI/GetGuildRequests", requests)), 0U);
}

// Applies to players whom an officer has removed or blocked. A join request of a blocked player is visible to the other
// officers only.
TEST_F(GuildServicesTest, RequiresRequestFromRemovedOrBlockedPlayers) {
  constexpr int32_t c_open = 0, c_asks = 1, c_noNewMembers = 12;
  const Account master = SignInAtLevel5("one");
  const Account removed = SignInAtLevel5("two");
  const Account blocked = SignInAtLevel5("three");
  const Account stranger = SignInAtLevel5("four");
  const std::string id = CreateGuild(master, c_open);
  const auto join = [&](const Account& a_by, const Account& a_player) {
    const Json data = Json::Object({{"GuildID", id}, {"PlayerID", a_player.handle}, {"Action", 0}});
    return a_by.ByContact() + Field("a_data", data);
  };
  const auto recruiting = [&](const Account& a_player) {
    return Game("QorvGuildAPI/SearchGuilds", a_player.ByContact() + "&a_namePrefix=Oaks")[0]["recruiting"].AsInt();
  };
  Game("QorvGuildAPI/AddMember", join(removed, removed));
  Game("QorvGuildAPI/RemoveMember", join(master, removed));
  Platform("FriendService/blockRelationship", master.ByCid() + "&playerId=" + blocked.handle);
  for (const Account& player : {removed, blocked}) {
    EXPECT_EQ(recruiting(player), c_asks);
    EXPECT_EQ(ErrorOf("QorvGuildAPI/AddMember", join(player, player)), c_noNewMembers);
    Game("QorvGuildAPI/RequestMembership", join(player, player));
  }
  const Json asking = Game("QorvGuildAPI/GetGuildRequests", master.ByContact() + "&a_guildID=" + id);
  ASSERT_EQ(Count(asking), 1U);
  EXPECT_EQ(asking[0]["playerId"].AsText(), removed.handle);
  EXPECT_EQ(recruiting(stranger), c_open);

  // Once he has been accepted again, he can leave and rejoin freely.
  Game("QorvGuildAPI/UpdateRequest", join(master, removed));
  Game("QorvGuildAPI/LeaveGuild", removed.ByContact() + "&a_playerID=" + removed.handle);
  EXPECT_EQ(recruiting(removed), c_open);
}

TEST_F(GuildServicesTest, LimitsLengthOfGuildTexts) {
  const Account master = SignInAtLevel5("one");
  const std::string id = CreateGuild(master, 77);
  const std::string byId = master.ByContact() + "&a_guildID=" + id;
  EXPECT_EQ(Game("QorvGuildAPI/GetGuildByID", byId)["recruiting"].AsInt(), 2);
  for (const auto& [field, error] : {std::pair("Description", 4), std::pair("MotD", 7)}) {
    const Json words = Json::Object({{field, std::string(5000, 'W')}});
    EXPECT_EQ(ErrorOf("QorvGuildAPI/MasterEditGuild", master.ByContact() + Field("a_data", words)), error);
  }
}

TEST_F(GuildServicesTest, GivesEachGuildItsOwnIdAndChat) {
  const Account one = SignInAtLevel5("one");
  const Account two = SignInAtLevel5("two");
  const std::string id = CreateGuild(one);
  const std::string channel = "&chatChannel=Guild" + id;
  Platform("ChatService/postMessage", one.ByCid() + channel + "&messageToPost=Secret");
  Game("PlayerDataStore/LoadPlayerData", one.ByContact() + "&ForceNew=True");
  EXPECT_EQ(StateOf(one)["PlayerGuildData"]["CurrentGuildID"].AsText(), id);
  Game("QorvGuildAPI/LeaveGuild", one.ByContact());
  EXPECT_NE(CreateGuild(two), id);  // clients still have the chat of the deleted guild under its id
  EXPECT_EQ(Platform("ChatService/getMessages", two.ByCid() + channel)["status"].AsInt(), 2602);
  Database state(Folders::Files() + "/server/server.db");
  EXPECT_TRUE(state.Query("select * from chat where channel = ?", "Guild" + id).empty());
}

TEST_F(GuildServicesTest, RequestsAndDonatesTokens) {
  constexpr int32_t c_brawler = 1;
  const Account asker = SignInAtLevel5("one");
  const Account donor = SignInAtLevel5("two");
  const std::string guild = CreateGuild(asker);
  Game("QorvGuildAPI/AddMember",
       donor.ByContact() + Field("a_data", Json::Object({{"GuildID", guild}, {"PlayerID", donor.handle}})));

  const Json data = Json::Object({{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"},
                                  {"m_templateID", c_brawler},
                                  {"m_amount", 5},
                                  {"credited", -1000}});  // a manipulated value that the server must ignore
  const std::string request = asker.ByContact() + Field("a_tokenRequest", Json::Object({{"m_data", data}}));
  const std::string id = Game("QorvGuildAPI/MakeTokenRequest", request)["statusMessage"].AsText().value_or("");
  EXPECT_EQ(ErrorOf("QorvGuildAPI/MakeTokenRequest", request), 1003);

  const auto tokens = [&](const Account& a_player) {
    return server.Record(a_player.handle)["Town"]["AllCitizens"][0]["TOK"].AsInt();
  };
  const auto give = [&](int32_t a_amount) {
    const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", id}})}, {"m_amount", a_amount}});
    const Json message = Json::Object({{"DonateList", Json::Array({gift, gift})}});  // the duplicate must not count
    return Json(Game("QorvGuildAPI/UpdatePlayerGuildState", donor.ByContact() + Field("a_msg", message))["Obj"]);
  };
  EXPECT_EQ(give(2)["DonationErrors"][id]["ErrorCode"].AsInt(), 1010);  // the donor has no tokens
  const int32_t before = tokens(asker).value_or(0);
  SendAction(donor, Json::Object({{"$type", "QorvSim.Common.CSRSyncCitizenTokensAction, QVClient"},
                                  {"m_citizenID", c_brawler},
                                  {"m_amount", 4}}));
  const auto experience = [&] { return server.Record(donor.handle)["Town"]["m_XP"]["m_points"].AsInt().value_or(0); };
  const int32_t learnt = experience();
  const int64_t gold = Balance(donor, "GOLD");
  const Json state = give(3);
  EXPECT_EQ(state["CompletedDonations"][id]["m_tokensDonated"].AsInt(), 3);
  EXPECT_EQ(tokens(donor), 1);
  EXPECT_EQ(tokens(asker), before);  // added with the asker's next update
  StateOf(asker);
  EXPECT_EQ(tokens(asker), before + 3);
  const Json open = Json::Parse(
      Json::Parse(state["GuildInfo"].AsText().value_or(""))["activeTokenRequests"][0].AsText().value_or("{}"))["Obj"];
  EXPECT_EQ(open["m_data"]["m_amountReceived"].AsInt(), 3);

  server.Kill();
  server.Start();
  EXPECT_EQ(tokens(donor), 1);
  const Json given = server.Record(donor.handle)["Info"]["TokenGiftingData"];
  EXPECT_EQ(given["m_totalTokensGifted"].AsInt(), 3);
  EXPECT_EQ(given["m_totalTokensGiftedToday"].AsInt(),
            0);  // like the client, the server does not count the donations that begin a new day
  EXPECT_EQ(experience(), learnt + 6);
  EXPECT_EQ(Balance(donor, "GOLD"), gold + 15);

  server.Forward(9 * 60 * 60);
  EXPECT_EQ(give(1)["DonationErrors"][id]["ErrorCode"].AsInt(), 1008);
}

TEST_F(GuildServicesTest, GivesEachMemberASafeForWeeklyStars) {
  const Account master = SignInAtLevel5("one");
  const std::string guild = CreateGuild(master);
  const Account late = SignInAtLevel5("two");
  const Account tooLate = SignInAtLevel5("three");
  for (const Account& member : {late, tooLate}) {
    Game("QorvGuildAPI/AddMember",
         member.ByContact() + Field("a_data", Json::Object({{"GuildID", guild}, {"PlayerID", member.handle}})));
  }
  FillSafe(master, guild);
  Json state = StateOf(master);
  EXPECT_EQ(state["GuildSafe"]["GuildSafe"]["m_starsEarned"].AsInt(), 70);
  EXPECT_TRUE(state["GuildSafe"]["PlayerSafe"].IsNull());

  server.Forward(61 * 60);
  const auto begin = static_cast<double>(server.Now().ToUnixMilliseconds());
  state = StateOf(master);
  const Json& crate = state["GuildSafe"]["PlayerSafe"];
  EXPECT_EQ(crate["m_tier"].AsInt(), 2);
  const Json open = Json::Object({{"$type", "QorvSim.Common.SafeLootRoll, QVClient"},
                                  {"m_templateID", crate["m_guildSafe"]["TemplateID"]},
                                  {"m_amountsID", crate["m_guildSafe"]["AmountID"]},
                                  {"m_location", 2},
                                  {"m_slotNum", -1}});
  SendAction(master, open);
  EXPECT_TRUE(StateOf(master)["GuildSafe"]["PlayerSafe"].IsNull());
  server.Forward(6 * 24 * 60 * 60);
  SendAction(late, open);
  EXPECT_TRUE(StateOf(late)["GuildSafe"]["PlayerSafe"].IsNull());
  server.Forward(24 * 60 * 60);
  const Json batch = Json::Object({{"m_batchNumber", 1}, {"m_actions", Json::Array({open})}});
  EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", tooLate.ByContact() + Field("Batch", batch)),
            "ActionBatchFail");
  Json inTime = open;
  inTime.Set("m_actionTime", begin);
  SendAction(tooLate, inTime);
}

TEST_F(GuildServicesTest, SendsUnopenedShareByLetter) {
  const Account master = SignInAtLevel5("one");
  const std::string guild = CreateGuild(master);
  const Account leaver = SignInAtLevel5("two");
  Game("QorvGuildAPI/AddMember",
       leaver.ByContact() + Field("a_data", Json::Object({{"GuildID", guild}, {"PlayerID", leaver.handle}})));
  const auto lettersOf = [&](const Account& a_player) {
    const Json mails = Platform("MailboxService/getMessagesV2", a_player.ByCid())["result"];
    std::vector<Json> keys;
    for (const Json& mail : mails.Items()) {
      if (mail["action"]["Gift"]["Safe52"].AsInt() == 1) keys.push_back(mail["messageKey"]);
    }
    return keys;
  };
  const auto hasShare = [&] { return !StateOf(master)["GuildSafe"]["PlayerSafe"].IsNull(); };
  constexpr int32_t c_hour = 60 * 60, c_day = 24 * c_hour;

  FillSafe(master, guild);
  server.Forward(2 * c_hour);
  EXPECT_TRUE(hasShare());
  Game("QorvGuildAPI/LeaveGuild", leaver.ByContact() + "&a_playerID=" + leaver.handle);
  ASSERT_EQ(lettersOf(leaver).size(), 1U);
  EXPECT_EQ(lettersOf(master).size(), 0U);
  const Json order =
      Json::Object({{"ItemID", "Safe52"}, {"CrateID", 52}, {"Quantity", 1}, {"MailKey", lettersOf(leaver)[0]}});
  EXPECT_TRUE(Game("QorvStoreAPI/RqCrCrG", leaver.ByContact() + Field("a_msg", order))["LootRewards"].IsObject());

  FillSafe(master, guild);
  server.Forward(2 * c_hour);
  EXPECT_TRUE(hasShare());
  EXPECT_EQ(lettersOf(master).size(), 1U) << "replaced by the next share";
  server.Forward(8 * c_day);
  EXPECT_FALSE(hasShare());
  EXPECT_EQ(lettersOf(master).size(), 2U) << "expired";

  FillSafe(master, guild);
  server.Forward(15 * c_day);
  for (int times = 0; times < 2; ++times) {
    EXPECT_FALSE(hasShare());
    EXPECT_EQ(lettersOf(master).size(), 3U) << "expired before the player returned";
  }
}

// --- Close friends ---

TEST_F(GuildServicesTest, ConfirmsInvitationAndCountsProgress) {
  const Account inviter = SignIn("one");
  const Account friendly = SignIn("two");
  const std::string by = inviter.ByContact();
  const std::string id =
      Game("CloseFriendsAPI/InviteCloseFriend", by + "&a_inviteTargetID=&a_slotIndex=0&a_isNewUser=True")["m_ID"]
          .AsText()
          .value_or("");
  const std::string advance = by + "&a_slotIndex=0&a_amount=7";
  EXPECT_EQ(Refused("CloseFriendsAPI/AdvanceSlotProgressBar", advance), "BadParameters");
  const std::string confirm = by + "&a_inviteTargetID=" + friendly.handle + "&a_inviteID=" + id;
  EXPECT_EQ(Refused("CloseFriendsAPI/ConfirmCloseFriendInvite", confirm), "InvalidCFInvite");
  const std::string accept =
      friendly.ByContact() + "&a_handleID=" + friendly.handle + "&a_inviteSourceID=" + inviter.handle;
  EXPECT_EQ(Refused("CloseFriendsAPI/AcceptCloseFriendInvite", accept + "&a_inviteID=other"), "InvalidCFInvite");
  Game("CloseFriendsAPI/AcceptCloseFriendInvite", accept + "&a_inviteID=" + id);
  const Json mail = Platform("MailboxService/getMessagesV2", inviter.ByCid())["result"][0];
  EXPECT_EQ(mail["action"]["CloseFriendInviteConfirmation"]["CloseFriendInviteID"].AsText(), id);
  Game("CloseFriendsAPI/ConfirmCloseFriendInvite", confirm);

  const auto slot = [&](const Account& a_player) {
    return Json(Game("CloseFriendsAPI/GetCloseFriendsData", a_player.ByContact())["m_slots"][0]);
  };
  EXPECT_EQ(slot(inviter)["m_handleID"].AsText(), friendly.handle);
  EXPECT_EQ(slot(friendly)["m_handleID"].AsText(), inviter.handle);

  const std::string collect = by + "&a_slotIndex=0&a_breakpointIndex=0&a_handleID=" + inviter.handle;
  EXPECT_EQ(Refused("CloseFriendsAPI/CollectReward", collect), "BadParameters");
  Game("CloseFriendsAPI/AdvanceSlotProgressBar", advance);
  const Json collected = Game("CloseFriendsAPI/CollectReward", collect);
  EXPECT_EQ(collected["m_rewardIDs"][0].AsInt(), 11);
  EXPECT_GT(Count(collected["m_rewards"][0]["Rewards"]), 0U);
  EXPECT_EQ(Refused("CloseFriendsAPI/CollectReward", collect), "BadParameters");

  Game("CloseFriendsAPI/AdvanceSlotProgressBar", by + "&a_slotIndex=0&a_amount=2147483647");
  Game("CloseFriendsAPI/RemoveCloseFriend", by + "&a_handleID=" + inviter.handle + "&a_friendID=" + friendly.handle);
  const Json after = Game("CloseFriendsAPI/GetCloseFriendsData", by);
  EXPECT_EQ(Count(after["m_emptySlotIndices"]), 4U);
  EXPECT_EQ(after["m_suspendedCloseFriends"][0]["m_medalCount"].AsInt(), 5);
}

// The inviter's client confirms the friendship when he plays again.
TEST_F(GuildServicesTest, KeepsAcceptedInvitationUntilInviterReturns) {
  const Account inviter = SignIn("one");
  const Account friendly = SignIn("two");
  const auto invite = [&](const Account& a_player, int32_t a_slot) {
    const std::string slot = "&a_slotIndex=" + std::to_string(a_slot);
    return Game("CloseFriendsAPI/InviteCloseFriend", a_player.ByContact() + slot)["m_ID"].AsText().value_or("");
  };
  const auto accept = [&](const std::string& a_id) {
    Game("CloseFriendsAPI/AcceptCloseFriendInvite",
         friendly.ByContact() + "&a_inviteSourceID=" + inviter.handle + "&a_inviteID=" + a_id);
  };
  const auto confirm = [&](const std::string& a_id) {
    Game("CloseFriendsAPI/ConfirmCloseFriendInvite",
         inviter.ByContact() + "&a_inviteTargetID=" + friendly.handle + "&a_inviteID=" + a_id);
  };
  const auto friendIn = [&](const Account& a_player, size_t a_slot) {
    const Json record = Game("CloseFriendsAPI/GetCloseFriendsData", a_player.ByContact());
    return record["m_slots"][a_slot]["m_handleID"].AsText().value_or("");
  };
  const std::string first = invite(inviter, 0);
  accept(first);
  for (int32_t slot = 0; slot < 4; ++slot) invite(friendly, slot);  // these expire
  server.Forward(8 * 24 * 60 * 60);
  confirm(first);
  EXPECT_EQ(friendIn(inviter, 0), friendly.handle);
  EXPECT_EQ(friendIn(friendly, 0), inviter.handle);

  // If the friend has no empty slot any more, the inviter's slot becomes free.
  Game("CloseFriendsAPI/RemoveCloseFriend", inviter.ByContact() + "&a_friendID=" + friendly.handle);
  const std::string second = invite(inviter, 0);
  accept(second);
  for (int32_t slot = 0; slot < 4; ++slot) invite(friendly, slot);
  confirm(second);
  const Json record = Game("CloseFriendsAPI/GetCloseFriendsData", inviter.ByContact());
  EXPECT_EQ(Count(record["m_emptySlotIndices"]), 4U);
}

TEST_F(GuildServicesTest, ServesDifferentPictureForEachBanner) {
  const Json banners = Game("QorvGuildAPI/GetAvailableBannerImages", SignIn("one").ByContact());
  std::set<std::string> pictures;
  for (const Json& banner : banners.Items()) {
    const std::string address = banner["bannerImageUrl"].AsText().value_or("");
    ASSERT_TRUE(address.starts_with(server.Address())) << banner.ToText();
    const std::string picture = server.SendRequest(address.substr(server.Address().size()), "");
    EXPECT_EQ(picture.substr(1, 3), "PNG") << address;
    pictures.insert(picture);
  }
  EXPECT_GT(pictures.size(), 1U);
  EXPECT_EQ(pictures.size() + 1, Count(banners));  // the default banner is listed twice
}

}  // namespace
}  // namespace qorv
