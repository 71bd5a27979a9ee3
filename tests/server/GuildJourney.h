// A player whose town is large enough for guilds, and other guild members. These have no client, but call the server
// directly.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "services/guild/QorvGuildManager.h"
#include "tests/server/EventJourney.h"

namespace qorv {

// The edits are handed to the base class in order: town level, gold, then the caller's own. The
// default gold of "500" replaces the text with itself, and an omitted `a_edit` is passed on as an
// empty edit.
struct GuildJourney : EventJourney {
  explicit GuildJourney(const char* a_gold = "500", const Edit& a_edit = {})
      : EventJourney({Experienced(), {"Trained", "\"GOLD\": 500", std::string("\"GOLD\": ") + a_gold}, a_edit}) {
    TestGameServer::Pass(20);  // the daily notifications appear and close
  }
  // Raises the town to the level that guilds require.
  static Edit Experienced() {
    // The replacement repeats the version entry and ends with a comma, so that the JSON stays
    // valid around the inserted `m_XP` object.
    return {"Trained", "\"Version\": 1,", "\"Version\": 1, \"m_XP\": {\"m_level\": 5, \"m_points\": 3000},"};
  }
  // Gives the player low-level units and 9 tokens for each, which he can donate.
  static Edit SmallArmy() { return {"Trained", "\"LVL\": 1, \"TOK\": 0", "\"LVL\":  1, \"TOK\": 9"}; }

  static QorvGuildManager& Guilds() { return *QorvGuildManager::Instance(); }
  // Listens before asking, so that an answer during the request itself is not missed, then runs
  // frames until it arrives. The listener must be removed before returning, because it holds a
  // reference to the local `isThere`.
  static void UpdateGuild() {
    bool isThere = false;
    const EventToken token = QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [&] { isThere = true; });
    Guilds().ForceGuildInfoUpdate();
    TestGameServer::Frames([&] { return !isThere; });
    QorvGuildManager::OnGuildInfoRetrieved.Remove(token);
  }
};

class GuildMate {
 public:
  static constexpr int32_t c_brawler = 1;

  // Joins the guild with the id `a_guild`; if it is empty, founds one named `a_name`.
  GuildMate(const LocalServer& a_server, const std::string& a_device, std::string a_guild = "",
            const std::string& a_name = "Oaks")
      : m_server(a_server), m_guild(std::move(a_guild)) {
    // The login must come first: its `cid` identifies this member in every later request.
    // `a_device` goes into the form body unencoded, so it must not contain characters such as & or
    // =.
    const Json reply = Json::Parse(a_server.SendRequest("/mobile/rest/external/AuthService/loginV2",
                                                        "authenticator=ANONYMOUS&deviceId=" + a_device));
    m_cid = reply["cid"].AsText().value_or("");
    handle = reply["playerId"].AsText().value_or("");
    SendAction({{"$type", "QorvSim.Common.CSRSetPlayerLevelAction, QVClient"}, {"m_level", 5}});
    if (m_guild.empty()) {
      // Only a founder receives gold, and before the call that creates the guild.
      a_server.Give(handle, "GOLD", 500);
      const Json about = Json::Object({{"Name", a_name}, {"Recruiting", 0}});
      // The server returns the new guild's id in `statusMessage`. Without such text the id stays
      // empty.
      m_guild = Call("QorvGuildAPI/CreateGuild", "a_data", about)["statusMessage"].AsText().value_or("");
    } else {
      Call("QorvGuildAPI/AddMember", "a_data", Json::Object({{"GuildID", m_guild}, {"PlayerID", handle}}));
    }
  }
  const std::string& Guild() const { return m_guild; }
  // Sent in this member's session but naming another player, whereas the constructor names the
  // member itself.
  void Add(const std::string& a_player) const {
    Call("QorvGuildAPI/AddMember", "a_data", Json::Object({{"GuildID", m_guild}, {"PlayerID", a_player}}));
  }
  void Remove(const std::string& a_player) const {
    Call("QorvGuildAPI/RemoveMember", "a_data", Json::Object({{"GuildID", m_guild}, {"PlayerID", a_player}}));
  }

  // The channel name is "Guild" followed by the guild id, so id 7 gives Guild7. The text is
  // encoded because an & in it would otherwise start a new form field.
  void PostMessage(const std::string& a_text) const {
    m_server.SendRequest(
        "/mobile/rest/external/ChatService/postMessage",
        "cid=" + m_cid + "&chatChannel=Guild" + m_guild + "&messageToPost=" + Listener::Encode(a_text));
  }
  void ChooseAvatar(const std::string& a_key) const {
    m_server.SendRequest("/mobile/rest/external/AuthService/setAvatarInfoV2",
                         "cid=" + m_cid + "&avatarImageKey=" + a_key);
  }
  // Requests tokens and returns the id of the request. Other members see it after PostTokenRequest.
  std::string RequestTokens(int32_t a_amount) const {
    const Json data = Json::Object({{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"},
                                    {"m_templateID", c_brawler},
                                    {"m_amount", a_amount}});
    // The returned id is what PostTokenRequest and another member's Give expect; it is empty if
    // the reply has no text.
    return Call("QorvGuildAPI/MakeTokenRequest", "a_tokenRequest", Json::Object({{"m_data", data}}))["statusMessage"]
        .AsText()
        .value_or("");
  }
  // Announces the request as a system message in the guild's channel: id 12 is posted as
  // "$TokenRequest:12".
  void PostTokenRequest(const std::string& a_id) const {
    m_server.SendRequest("/mobile/rest/external/ChatService/postMessage",
                         "cid=" + m_cid + "&chatChannel=Guild" + m_guild +
                             "&systemMessage=true&messageToPost=" + Listener::Encode("$TokenRequest:" + a_id));
  }
  // Sends the token action for the same unit and amount first, then donates that amount to the
  // request. It cannot be const, since SendAction advances the batch number.
  void Give(const std::string& a_request, int32_t a_amount) {
    SendAction({{"$type", "QorvSim.Common.CSRSyncCitizenTokensAction, QVClient"},
                {"m_citizenID", c_brawler},
                {"m_amount", a_amount}});
    const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", a_request}})}, {"m_amount", a_amount}});
    Call("QorvGuildAPI/UpdatePlayerGuildState", "a_msg", Json::Object({{"DonateList", Json::Array({gift})}}));
  }
  Json Call(const std::string& a_call, const std::string& a_field, const Json& a_record) const {
    return Json::Parse(m_server.SendRequest(
        "/Game/" + a_call, "ContactID=" + m_cid + "&" + a_field + "=" + Listener::Encode(a_record.ToText())));
  }

  std::string handle;

 private:
  // Each action travels in a batch of its own. The constructor's level action is batch 0, so the
  // first Give sends batch 1 and the next one batch 2.
  void SendAction(const std::vector<JsonMember>& a_action) {
    const Json batch =
        Json::Object({{"m_batchNumber", m_batches++}, {"m_actions", Json::Array({Json::Object(a_action)})}});
    Call("ServerActionProcess/ProcessBatch", "Batch", batch);
  }

  // Held by reference, so the server must outlive this member.
  const LocalServer& m_server;
  // Set once in the constructor; Remove does not clear it, even when given this member's own
  // handle.
  std::string m_guild;
  std::string m_cid;
  int32_t m_batches = 0;
};

}  // namespace qorv
