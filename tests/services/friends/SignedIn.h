// A fixture with a simulated server. SignIn logs in the player with the id "me"; nothing is polled before that.
#pragma once

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {

struct SignedIn : testing::Test {
  SignedIn() {
    LoginIDs::Install();
    server.Reply("ping", R"({"status":0})");
    server.Reply("getAvatarImageList", R"({"status":0})");
    server.Reply("loginV2", R"({"status":0,"cid":"c1","profileId":"p1","playerId":"me","playerHandle":"Fox"})");
  }
  static void SignIn() {
    LoginClient& client = LoginClient::Get();
    client.Login(true, false);
    TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
    TestGameServer::Pass(2);
  }

  static LocalPlayerHandle& Player() { return *LoginClient::Get().LocalUser().playerHandle(); }
  static ClientUser* User(const std::string& a_id) { return ClientSocial::Active()->TryGetUser(a_id); }
  static std::string Record(const std::string& a_id, const std::string& a_more = "") {
    return R"({"playerId":")" + a_id + R"(","playerHandle":"Name of )" + a_id + "\"" + a_more + "}";
  }
  static std::string Ids(const PlatformUsers& a_users) {
    std::string ids;
    for (const InterfaceRef<IPlatformUserProfile>& user : a_users) ids += user->id();
    return ids;
  }
  // Returns the forms of all requests with that name, without the token.
  std::vector<std::string> Forms(const std::string& a_call) {
    std::vector<std::string> forms;
    for (const Listener::Request& request : server.Asked(a_call)) {
      std::string form = UnescapeUrl(request.body);
      const size_t token = form.find("&token=");
      if (token != std::string::npos) form.erase(token, form.find('&', token + 1) - token);
      if (form.starts_with("token=")) form.erase(0, form.find('&') + 1);
      forms.push_back(form);
    }
    return forms;
  }

  TestClock clock;
  TestGameServer server;
};

}  // namespace qorv
