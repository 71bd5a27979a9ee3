// A fixture for logins to a simulated account service.
#pragma once

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "foundation/text/String_Extension.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {

// The constructor body runs after clock, server and told exist, so replies can be registered
// there. Ping and the avatar list get a plain success, which leaves the tests to script loginV2.
struct SignInTest : testing::Test {
  SignInTest() {
    LoginIDs::Install();
    Device::Facts().platform = DevicePlatform::WindowsPlayer;
    server.Reply("ping", R"({"status":0})");
    server.Reply("getAvatarImageList", R"({"status":0})");
    // The handler captures the fixture, so no login may be reported after the fixture is gone.
    LoginClient::Get().OnLogin().Add(nullptr,
                                     [this](const LoginDetails& a_details) { told.push_back(a_details.Result); });
  }

  // Waits until no login is running. Returns the results that OnLogin has reported.
  std::vector<LoginResult> Login(const LoginClient::Providers& a_providers = {}) {
    told.clear();
    LoginClient& client = LoginClient::Get();
    // An empty list stands for the stored providers, so a test cannot use it to log in with no
    // provider at all.
    client.Login(true, false, a_providers.empty() ? client.PreviousAuthenProviders() : a_providers);
    TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
    return told;
  }
  // Returns the forms of all requests with that name, without the token.
  std::vector<std::string> Asked(const std::string& a_call = "loginV2") {
    std::vector<std::string> calls;
    for (const Listener::Request& request : server.Asked(a_call)) {
      std::string fields;
      // The form is split before the fields are unescaped. An escaped & inside a value therefore
      // doesn't break the field in two.
      for (const std::string_view field : String_Extension::Split(std::string_view(request.body), "&")) {
        if (!field.starts_with("token=")) fields += (fields.empty() ? "" : "&") + UnescapeUrl(std::string(field));
      }
      calls.push_back(fields);
    }
    return calls;
  }
  // The argument is placed in the array as it is. Several entries have to be joined with commas by
  // the caller, and no argument gives an empty array.
  static std::string Account(const std::string& a_linked = "") {
    return R"({"status":0,"result":"active","cid":"c1","profileId":"p1","supportId":"s1","firstLogin":"true",)"
           R"("playerId":"h1","playerHandle":"Fox","unreadMail":3,"authenticators":[)" +
           a_linked + "]}";
  }
  static std::string Linked(const std::string& a_provider, const std::string& a_id) {
    return R"({"authenticator":")" + a_provider + R"(","accountId":")" + a_id + "\"}";
  }

  // Declared first, so the clock is in place before the server is created and is destroyed after
  // it.
  TestClock clock;
  TestGameServer server;
  std::vector<LoginResult> told;
};

}  // namespace qorv
