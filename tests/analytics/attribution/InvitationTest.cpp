#include <gtest/gtest.h>

#include "analytics/attribution/AppsFlyerData.h"
#include "client/start/QorvSimClient.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "simulation/player/PlayerData.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"

namespace qorv {
namespace {

TEST(Invitation, BringsOnePlayerHoweverManyGamesHeBegins) {
  TestGameServer server;
  server.Reply("NotifyGameDownload", R"({"status":0,"statusMessage":"","result":""})");
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  TestGame game("Trained");
  ClientConfig::Instance();
  TestGameServer::Frames([] { return !ClientConfig::Instance()->IsInitialized(); });
  const AppsFlyerInstallData invited = AppsFlyerInstallData::Parse(R"({"af_sub1":"baron","af_sub2":"7"})");
  const auto told = [&](bool a_isNew) {
    game.Player().IsNew = a_isNew;
    game.Client().ProcessConversionData(invited);
    TestGameServer::Pass(5);
    return server.Asked("NotifyGameDownload").size();
  };
  EXPECT_EQ(told(false), 0U);
  EXPECT_EQ(told(true), 1U);
  EXPECT_EQ(told(true), 1U);
  // Nobody has answered yet: a later start asks again.
  const size_t asked = server.Asked("AcceptCloseFriendInvite").size();
  server.Reply("AcceptCloseFriendInvite", R"({"status":1,"statusMessage":"","result":"InvalidCFInvite"})");
  told(false);
  told(false);
  EXPECT_EQ(server.Asked("AcceptCloseFriendInvite").size(), asked + 1);
  game.Client().OnConversionDataReceived("damaged");
}

TEST(Invitation, AtOnceTheInviterIsToldOfOnceSomebodyHears) {
  TestGameServer server;
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  TestGame game("Trained");
  ClientConfig::Instance();
  TestGameServer::Frames([] { return !ClientConfig::Instance()->IsInitialized(); });
  const AppsFlyerInstallData invited = AppsFlyerInstallData::Parse(R"({"af_sub1":"baron","af_sub2":"7"})");
  game.Player().IsNew = true;
  game.Client().ProcessConversionData(invited);  // nobody answers
  TestGameServer::Pass(60);
  const size_t before = server.Asked("NotifyGameDownload").size();
  server.Reply("NotifyGameDownload", R"({"status":0,"statusMessage":"","result":""})");
  game.Player().IsNew = false;
  game.Client().ProcessConversionData(invited);  // the next start
  TestGameServer::Pass(5);
  EXPECT_EQ(server.Asked("NotifyGameDownload").size(), before + 1);
}

}  // namespace
}  // namespace qorv
