// Loading other players by the ids of their handles.
#include <gmock/gmock.h>

#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "services/login/QorvLoginManager.h"

namespace qorv {
namespace {

struct LoadedUsersTest : testing::Test {
  LoadedUsersTest() {
    LocalPlayerHandle::RelationshipPollingPause(true);  // polling would load them as well
    Network::SetKind(NetworkKind::Local);
    Content::SetFolder("content");
    TestGameServer::Frames([] { return !QorvLoginManager::Instance()->HasReceievedLoginResponse(); });
  }
  std::string IdOf(const std::string& a_name) const {
    const std::string fields = "cid=" + LoginIDs::CID() + "&playerHandle=" + a_name;
    const std::string reply = server.SendRequest("/mobile/rest/external/AuthService/getAvatarInfo", fields);
    return Json::Parse(reply)["result"][0]["playerId"].AsText().value_or("");
  }
  void Load(const std::string& a_id) {
    QorvUserManager::Get().LoadUser(a_id, [this](IAuthUser& a_user) { told.push_back(a_user.userName()); });
  }
  size_t Asked() const { return server.Log("done AuthService/getAvatarInfo").size(); }

  LocalServer server;
  std::vector<std::string> told;
};

}  // namespace

TEST_F(LoadedUsersTest, CombinesRequestsOfOneFrame) {
  const std::string rival = IdOf("Rival");
  const std::string baron = IdOf("Baron");
  const size_t before = Asked();
  for (int round = 0; round < 2; ++round) {  // the second round uses the cache
    for (const std::string& id : {rival, baron, rival}) Load(id);
    TestGameServer::Frames([&] { return told.size() < 3; });
    EXPECT_THAT(std::exchange(told, {}), testing::UnorderedElementsAre("Rival", "Rival", "Baron"));
    TestGameServer::Pass(5);
    EXPECT_EQ(Asked(), before + 1);
  }
}

TEST_F(LoadedUsersTest, DoesNotWaitForUnknownPlayer) {
  const std::string rival = IdOf("Rival");
  const size_t before = Asked();
  server.Disturb({.call = "getAvatarInfo", .what = Fault::Delay, .seconds = 0.2});
  Load("nobody");
  Load(rival);
  TestGameServer::Frames([&] { return told.empty(); });
  EXPECT_THAT(told, testing::ElementsAre("Rival"));
  // Retries become less and less frequent.
  TestGameServer::Pass(120);
  EXPECT_LT(Asked(), before + 10);
}

}  // namespace qorv
