/*
 * Plays a second player by sending requests to the server and, for gifts, by writing to its
 * database. The constructor logs him in, raises his level, gives him gold, founds a guild and
 * connects him with the player as member and friend. Afterwards, Prepare sets up one action at a
 * time, and Donate answers a token request that the player has made. The server is held by
 * reference and must outlive this object.
 */
#include "tools/crash_test/FriendAccount.h"

#include <stdexcept>

#include "server/Listener.h"

namespace qorv {

Json FriendAccount::Platform(const std::string& a_call, const std::string& a_fields) const {
  const std::string reply = m_server.SendRequest("/mobile/rest/external/" + a_call, a_fields);
  return reply.empty() ? Json() : Json::Parse(reply);
}

Json FriendAccount::Game(const std::string& a_call, const std::string& a_cid, const std::string& a_name,
                         const Json& a_record) const {
  std::string fields = "ContactID=" + a_cid;
  // The record is encoded because its text may contain characters that separate fields.
  if (!a_name.empty()) fields += "&" + a_name + "=" + Listener::Encode(a_record.ToText());
  const std::string reply = m_server.SendRequest("/Game/" + a_call, fields);
  return reply.empty() ? Json() : Json::Parse(reply);
}

FriendAccount::FriendAccount(const LocalServer& a_server, const Balances& a_player)
    : m_server(a_server), m_playerCid(a_player.cid), m_player(a_player.handle) {
  const Json account =
      Platform("AuthService/loginV2", std::string("authenticator=ANONYMOUS&deviceId=") + Balances::c_friend);
  m_cid = account["cid"].AsText().value_or("");
  m_handle = account["playerId"].AsText().value_or("");
  const Json grow = Json::Object({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 5}});
  Game("ServerActionProcess/ProcessBatch", m_cid, "Batch",
       Json::Object({{"m_batchNumber", 0}, {"m_actions", Json::Array({grow})}}));
  m_server.Give(m_handle, "GOLD", 500);
  const Json made =
      Game("QorvGuildAPI/CreateGuild", m_cid, "a_data", Json::Object({{"Name", "Oaks"}, {"Recruiting", 0}}));
  const std::string guild = made["statusMessage"].AsText().value_or("");
  // Sent with the player's cid, so the player joins in his own name. The id of the guild comes
  // from the status message of the previous reply.
  const Json joined =
      Game("QorvGuildAPI/AddMember", m_playerCid, "a_data", Json::Object({{"GuildID", guild}, {"PlayerID", m_player}}));
  if (joined["status"].AsInt() != 0) throw std::runtime_error("cannot add the player to the guild: " + joined.ToText());
  Platform("FriendService/inviteFriend", "cid=" + m_cid + "&playerId=" + m_player);
  Platform("FriendService/inviteFriend", "cid=" + m_playerCid + "&playerId=" + m_handle);
}

void FriendAccount::Prepare(PlayerAction a_action, int a_number) {
  if (a_action == PlayerAction::Mail) {
    // The amount must match PaymentCheck, which expects 50 gold for each mail that disappears.
    const Json money = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 50}})");
    m_server.Mail(
        m_player,
        Json::Object({{"sender", "writer-2"}, {"subject", Balances::c_mail}, {"body", "Change."}, {"action", money}}));
  }
  if (a_action == PlayerAction::Gift) {
    constexpr int c_firstDay = 100000;
    // The number becomes part of the day, so 7 gives day 100007. A new number for each attempt
    // keeps its gift apart from earlier ones, which the statement might otherwise replace.
    Balances::Open().Execute("insert or replace into social_gifts values (?, ?, ?, 0)", m_handle, m_player,
                             c_firstDay + a_number);
  }
  if (a_action == PlayerAction::Request) {
    Game("QorvGuildAPI/DismissTokenRequest", m_playerCid);
    // Loads the player with the received tokens. Sends the id of the running client, because the server would refuse
    // the client's next actions if another one had loaded the player.
    const auto client = Balances::Open().Query("select text from notes where kind = 'client' and id = ?", m_playerCid);
    m_server.SendRequest(
        "/Game/PlayerDataStore/LoadPlayerData",
        "ContactID=" + m_playerCid + "&ClientID=" + Json::Parse(client.at(0).Text("text")).AsText().value_or(""));
  }
  if (a_action == PlayerAction::Donate) {
    // Here the roles are swapped: the friend drops his old request and asks for 10 tokens, which
    // the player can then donate.
    Game("QorvGuildAPI/DismissTokenRequest", m_cid);
    const Json request = Json::Object(
        {{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"}, {"m_templateID", 1}, {"m_amount", 10}});
    Game("QorvGuildAPI/MakeTokenRequest", m_cid, "a_tokenRequest", Json::Object({{"m_data", request}}));
  }
}

// The id of the request is looked up in the database by the player's handle, and the first row is
// taken. The reply of the server is not evaluated, so true means that the donation was sent.
bool FriendAccount::Donate(int a_amount) const {
  const auto requests = Balances::Open().Query("select id from gifts where handle = ?", m_player);
  if (requests.empty()) return false;
  const Json gift =
      Json::Object({{"m_requestID", Json::Object({{"m_ID", requests[0].Text("id")}})}, {"m_amount", a_amount}});
  Game("QorvGuildAPI/UpdatePlayerGuildState", m_cid, "a_msg", Json::Object({{"DonateList", Json::Array({gift})}}));
  return true;
}

}  // namespace qorv
