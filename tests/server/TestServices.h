// Sends calls to the local server in the same form as the client, but without one.
#pragma once

#include <gtest/gtest.h>

#include "driver/servers/LocalServer.h"

namespace qorv {

struct TestServices : testing::Test {
  struct Account {
    std::string cid;
    std::string handle;
    std::string ByContact() const { return "ContactID=" + cid; }
    std::string ByCid() const { return "cid=" + cid; }
  };

  explicit TestServices(const LocalServer::Options& a_server = {}) : server(a_server) {}
  ~TestServices() override { EXPECT_EQ(server.Log("unknown"), std::vector<std::string>()); }

  Json Platform(const std::string& a_call, const std::string& a_fields, const std::string& a_device = "") const {
    return Json::Parse(server.SendRequest("/mobile/rest/external/" + a_call, a_fields, "POST", a_device));
  }
  // Returns the whole response, which may be an error.
  Json Ask(const std::string& a_call, const std::string& a_fields) const {
    return Json::Parse(server.SendRequest("/Game/" + a_call, a_fields));
  }
  // Returns the result of a call that must succeed, or the whole response if it has no result.
  Json Game(const std::string& a_call, const std::string& a_fields) const {
    const Json reply = Ask(a_call, a_fields);
    EXPECT_EQ(reply["status"].AsInt(), 0) << a_call << reply.ToText();
    const std::string result = reply["result"].AsText().value_or("");
    return result.empty() ? reply : Json::Parse(result);
  }
  // Returns the error name of a call that must fail.
  std::string Refused(const std::string& a_call, const std::string& a_fields) const {
    const Json reply = Ask(a_call, a_fields);
    EXPECT_EQ(reply["status"].AsInt(), 1) << a_call;
    return reply["result"].AsText().value_or("");
  }
  // Sends an action of the player as the next batch, and returns its result. The server must accept it.
  Json SendAction(const Account& a_player, const Json& a_action) {
    const Json batch =
        Json::Object({{"m_batchNumber", m_batches[a_player.cid]++}, {"m_actions", Json::Array({a_action})}});
    return Game("ServerActionProcess/ProcessBatch", a_player.ByContact() + Field("Batch", batch));
  }

  Account SignIn(const std::string& a_device) const {
    const Json reply = Platform("AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=" + a_device);
    return {reply["cid"].AsText().value_or(""), reply["playerId"].AsText().value_or("")};
  }
  int64_t Balance(const Account& a_player, const char* a_resource) const {
    return server.Record(a_player.handle)["Info"]["ResourceAmount"]["m_resources"][a_resource].AsInt64().value_or(0);
  }

  static std::string Field(const char* a_name, const Json& a_json) {
    return std::string("&") + a_name + "=" + Listener::Encode(a_json.ToText());
  }
  static size_t Count(const Json& a_list) { return a_list.Items().size(); }

  LocalServer server;

 private:
  std::map<std::string, int32_t> m_batches;
};

}  // namespace qorv
