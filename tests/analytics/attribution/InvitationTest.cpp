#include <gtest/gtest.h>

#include <optional>

#include "analytics/attribution/AppsFlyerData.h"
#include "client/start/QorvSimClient.h"
#include "driver/servers/TestGameServer.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "simulation/player/PlayerData.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

constexpr const char* c_download = "NotifyGameDownload";

struct Invitation : testing::Test {
  TestGameServer server;
  std::optional<TestGame> game;

  Invitation() {
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    game.emplace("Trained");
    ClientConfig::Instance();
    TestGameServer::Frames([] { return !ClientConfig::Instance()->IsInitialized(); });
  }
  // Starts the game again. Returns how many downloads were reported to the server so far.
  size_t Start(bool a_isNew) {
    game->Player().IsNew = a_isNew;
    game->Client().ProcessConversionData(AppsFlyerInstallData::Parse(R"({"af_sub1":"baron","af_sub2":"7"})"));
    TestGameServer::Pass(5);
    return server.Asked(c_download).size();
  }
};

TEST_F(Invitation, ReportsDownloadOnlyOnce) {
  server.Reply("AcceptCloseFriendInvite", R"({"status":0,"statusMessage":"","result":""})");
  EXPECT_EQ(Start(false), 0U);
  EXPECT_EQ(Start(true), 1U);
  EXPECT_EQ(server.Asked("AcceptCloseFriendInvite").size(), 1U);
  EXPECT_EQ(Start(true), 1U);
  game->Client().OnConversionDataReceived("damaged");
}

}  // namespace
}  // namespace qorv
