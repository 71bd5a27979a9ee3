// The services whose clients are not built yet, asked as these will.
#include <gtest/gtest.h>

#include "server/LocalServer.h"

namespace qorv {
namespace {

class ServicesTest : public testing::Test {
 protected:
  struct Account {
    std::string cid;
    std::string handle;
  };

  Json Platform(const std::string& a_call, const std::string& a_fields) const {
    return Json::Parse(server.Ask("/mobile/rest/external/" + a_call, a_fields));
  }
  Json Game(const std::string& a_call, const std::string& a_fields) const {
    const Json reply = Json::Parse(server.Ask("/Game/" + a_call, a_fields));
    EXPECT_EQ(reply["status"].AsInt(), 0) << reply.ToText();
    const std::string result = reply["result"].AsText().value_or("");
    return result.empty() ? reply : Json::Parse(result);
  }
  Account SignIn(const std::string& a_device) const {
    const Json reply = Platform("AuthService/loginV2", "deviceId=" + a_device);
    return {reply["cid"].AsText().value_or(""), reply["playerId"].AsText().value_or("")};
  }
  static size_t Count(const Json& a_list) { return a_list.Items().size(); }
  static std::string Record(const Json& a_json) { return "&a_data=" + Listener::Encode(a_json.ToText()); }

  LocalServer server;
};

TEST_F(ServicesTest, PlayersBecomeFriends) {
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
  relations = Platform("FriendService/getRelationships", "cid=" + two.cid);
  EXPECT_EQ(relations["friends"]["qvfriends"].Items().size(), 0U);
}

TEST_F(ServicesTest, MessagesArrive) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const Json channels = Platform("ChatService/listChannels", "cid=" + one.cid);
  const std::string channel(channels["channels"][0]["channels"].Members()[0].name);
  Platform("ChatService/postMessage",
           "cid=" + one.cid + "&messageToPost=Hello&systemMessage=false&chatChannel=" + channel);
  const Json chat = Platform("ChatService/getMessages", "cid=" + two.cid + "&chatChannel=" + channel);
  EXPECT_EQ(chat["messages"][0]["message"].AsText(), "Hello");
  EXPECT_EQ(chat["messages"][0]["playerId"].AsText(), one.handle);

  Json mail = Platform("MailboxService/getMessagesV2", "cid=" + two.cid);
  const std::string key = mail["result"][0]["messageKey"].AsText().value_or("");
  EXPECT_EQ(mail["result"][0]["action"]["consumed"]["CloseFriendLootBenefit"].AsBool(), false);
  Platform("MailboxService/confirmAction", "cid=" + two.cid + "&confirm=CloseFriendLootBenefit&messageKey=" + key);
  mail = Platform("MailboxService/getMessage", "cid=" + two.cid + "&messageKey=" + key);
  EXPECT_EQ(mail["result"]["action"]["consumed"]["CloseFriendLootBenefit"].AsBool(), true);
  Platform("MailboxService/deleteMessage", "cid=" + two.cid + "&messageKey=" + key);
  EXPECT_EQ(Count(Platform("MailboxService/getMessagesV2", "cid=" + two.cid)["result"]), 0U);
  const std::string data = "&data=" + Listener::Encode(R"({"sender":"","subject":"Hi","body":"You"})");
  EXPECT_EQ(
      Platform("MailboxService/sendMessage", "cid=" + two.cid + "&recipientAccountIds=" + one.handle + data)["status"]
          .AsInt(),
      0);
  EXPECT_EQ(Platform("MailboxService/getMessagesV2", "cid=" + one.cid)["result"][1]["subject"].AsText(), "Hi");
  EXPECT_EQ(
      Platform("MailboxService/sendMessage", "cid=" + two.cid + "&recipientAccountIds=nobody" + data)["status"].AsInt(),
      212);
}

TEST_F(ServicesTest, AGuildIsFoundedJoinedAndLeft) {
  const Account master = SignIn("one");
  const Account member = SignIn("two");
  const std::string byMaster = "ContactID=" + master.cid;
  const std::string byMember = "ContactID=" + member.cid;
  const Json founded =
      Game("QorvGuildAPI/CreateGuild", byMaster + Record(Json::Object({{"Name", "Oaks"}, {"Recruiting", 1}})));
  const std::string id = founded["statusMessage"].AsText().value_or("");
  const Json found = Game("QorvGuildAPI/SearchGuilds", byMember + "&a_namePrefix=Oa");
  EXPECT_EQ(found[0]["guildId"].AsText(), id);

  Game("QorvGuildAPI/RequestMembership", byMember + Record(Json::Object({{"GuildID", id}})));
  EXPECT_EQ(Game("QorvGuildAPI/GetGuildRequests", byMaster + "&a_guildID=" + id)[0]["playerId"].AsText(),
            member.handle);
  const Json accept = Json::Object({{"GuildID", id}, {"PlayerID", member.handle}, {"Action", 0}});
  const Json refused = Json::Parse(server.Ask("/Game/QorvGuildAPI/UpdateRequest", byMember + Record(accept)));
  EXPECT_EQ(refused["status"].AsInt(), 1);
  EXPECT_EQ(Json::Parse(refused["result"].AsText().value_or("{}"))["Obj"]["ErrorCode"].AsInt(), 17);
  Game("QorvGuildAPI/UpdateRequest", byMaster + Record(accept));
  EXPECT_EQ(Count(Platform("GuildService/getMembers", "cid=" + member.cid + "&guildId=" + id)["members"]), 2U);

  Game("QorvGuildAPI/LeaveGuild", byMaster + "&a_playerID=" + master.handle);
  const Json members = Platform("GuildService/getMembers", "cid=" + member.cid + "&guildId=" + id)["members"];
  ASSERT_EQ(members.Items().size(), 1U);
  EXPECT_EQ(members[0]["role"].AsInt(), 2);
  const Json state = Game("QorvGuildAPI/UpdatePlayerGuildState", byMaster);
  EXPECT_EQ(state["GuildInfo"].AsText(), "");
}

TEST_F(ServicesTest, TokensAreAskedForAndGiven) {
  constexpr int32_t c_brawler = 1;
  const Account asker = SignIn("one");
  const Account donor = SignIn("two");
  const std::string byAsker = "ContactID=" + asker.cid;
  const std::string byDonor = "ContactID=" + donor.cid;
  const std::string guild =
      Game("QorvGuildAPI/CreateGuild", byAsker + Record(Json::Object({{"Name", "Oaks"}})))["statusMessage"]
          .AsText()
          .value_or("");
  Game("QorvGuildAPI/AddMember", byDonor + Record(Json::Object({{"GuildID", guild}, {"PlayerID", donor.handle}})));

  const Json data = Json::Object(
      {{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"}, {"m_templateID", c_brawler}, {"m_amount", 5}});
  const std::string request = "&a_tokenRequest=" + Listener::Encode(Json::Object({{"m_data", data}}).ToText());
  const std::string id =
      Game("QorvGuildAPI/MakeTokenRequest", byAsker + request)["statusMessage"].AsText().value_or("");
  const Json again = Json::Parse(server.Ask("/Game/QorvGuildAPI/MakeTokenRequest", byAsker + request));
  EXPECT_EQ(Json::Parse(again["result"].AsText().value_or("{}"))["Obj"]["ErrorCode"].AsInt(), 1003);

  const auto tokens = [&](const Account& a_player) {
    return server.Record(a_player.handle)["Town"]["AllCitizens"][0]["TOK"].AsInt();
  };
  const auto give = [&](int32_t a_amount) {
    const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", id}})}, {"m_amount", a_amount}});
    const Json message = Json::Object({{"DonateList", Json::Array({gift})}});
    return Game("QorvGuildAPI/UpdatePlayerGuildState", byDonor + "&a_msg=" + Listener::Encode(message.ToText()));
  };
  EXPECT_EQ(give(2)["DonationErrors"][id]["ErrorCode"].AsInt(), 1010);  // the donor has none
  const int32_t before = tokens(asker).value_or(0);
  const Json earned = Json::Object(
      {{"$type", "QorvSim.Common.CSRSyncCitizenTokensAction, QVClient"}, {"m_citizenID", c_brawler}, {"m_amount", 4}});
  const Json batch = Json::Object({{"m_batchNumber", 0}, {"m_actions", Json::Array({earned})}});
  Game("ServerActionProcess/ProcessBatch", byDonor + "&Batch=" + Listener::Encode(batch.ToText()));
  const Json state = give(3);
  EXPECT_EQ(state["CompletedDonations"][id]["m_tokensDonated"].AsInt(), 3);
  EXPECT_EQ(tokens(donor), 1);
  EXPECT_EQ(tokens(asker), before + 3);
  const Json open = Json::Parse(
      Json::Parse(state["GuildInfo"].AsText().value_or(""))["activeTokenRequests"][0].AsText().value_or("{}"))["Obj"];
  EXPECT_EQ(open["m_data"]["m_amountReceived"].AsInt(), 3);

  server.Forward(9 * 60 * 60);
  EXPECT_EQ(give(1)["DonationErrors"][id]["ErrorCode"].AsInt(), 1008);
}

// A player may ask again before he has the first answer.
TEST_F(ServicesTest, OnlyTiredUnitsCostSomethingToWakeUp) {
  const std::string by = "ContactID=" + SignIn("one").cid + "&a_message=";
  const Json one = Json::Object({{"ExhaustionID", 1}, {"InstanceID", 1}});
  const Json some = Json::Object({{"ExhaustionID", 1}, {"InstanceIDs", Json::Array({1, 3})}});
  for (const auto& [call, message] : {std::pair("ClearUnitExhaustion", one), {"ClearGroupExhaustion", some}}) {
    const Json answer = Game(std::string("PlayerDataStore/") + call, by + Listener::Encode(message.ToText()));
    EXPECT_EQ(answer["CurrencySpent"].AsInt(), 0) << answer.ToText();
  }
}

TEST_F(ServicesTest, BoardsAndObjectsAreKept) {
  const Account one = SignIn("one");
  const Json ranking = Platform("ScoringService/getRanking", "cid=" + one.cid + "&leaderboards=GlobalELO");
  EXPECT_EQ(ranking["result"]["GlobalELO"]["Eternal"].Items().size(), 3U);
  const std::string data = R"({"objects":[{"contextId":"P1-0","objectId":"a","data":{},"version":1}]})";
  Platform("PersistService/bulkSave", "cid=" + one.cid + "&data=" + Listener::Encode(data));
  const Json loaded = Platform("PersistService/load", "cid=" + one.cid + "&contextId=P1-0");
  EXPECT_EQ(loaded["result"][0]["objectId"].AsText(), "a");
}

}  // namespace
}  // namespace qorv
