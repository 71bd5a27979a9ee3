// Test fixture for guild screens with a fake server. The local player's id is "me".
//
//   Answer("BrowseGuilds", {Guild("Oaks", 5)});
//   const TestScreen search = game.Open("GuildSearchUI");
//   Wait([&] { return ...; });
//
// SetGuild makes the player a member of a guild.
#pragma once

#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <vector>

#include "driver/servers/TestGameServer.h"
#include "foundation/json/Json.h"
#include "simulation/ports/LoginPort.h"
#include "tests/support/TestScreens.h"

namespace qorv {

class GuildSafe;
class QorvGuildManager;

class TestGuildScreens : public testing::Test, LoginPort {
 protected:
  TestGuildScreens();
  ~TestGuildScreens() override;
  std::string HandleID() const override { return "me"; }

  static Json Guild(const std::string& a_name, int32_t a_members, int32_t a_recruiting = 0);
  // a_rank and a_rating are those of PvP battles.
  static Json Member(const std::string& a_name, int32_t a_role, int32_t a_rank, int32_t a_rating, int32_t a_given = 0);
  static std::string Reply(const std::string& a_result, int32_t a_status = 0);
  // Sets the response to all further requests of this kind.
  void Answer(const std::string& a_call, const std::string& a_body);
  void Answer(const std::string& a_call, const std::vector<Json>& a_list) {
    Answer(a_call, Reply(Json::Array(a_list).ToText()));
  }
  void SetGuild(const Json& a_guild, const std::vector<Json>& a_members, const Ref<GuildSafe>& a_safe = nullptr);

  static QorvGuildManager& Guilds();
  TestScreen Box() const;  // the open message box
  size_t Calls(const std::string& a_call) { return server.Asked(a_call).size(); }
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Pass(1);
  }

  TestGameServer server;
  std::optional<TestGame> made;
  TestGame& game;

 private:
  TestGame& Start();
  const LoginPort::Installation loginPort{*this};
};

}  // namespace qorv
