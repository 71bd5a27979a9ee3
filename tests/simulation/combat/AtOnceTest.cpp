#include <gtest/gtest.h>

#include "net/QVWWW.h"
#include "simulation/combat/CombatResults.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/TestPlayer.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/world/MapPOITemplate.h"
#include "support/TestClock.h"
#include "support/TestGameServer.h"

namespace qorv {
namespace {
struct AtOnce : testing::Test {
  TestClock clock;
  TestGameServer server;
  TestPlayer fight;
  CombatManager& combat = *fight.game->Combat;
};
}  // namespace

TEST_F(AtOnce, AnEventFightEndsWithoutServers) {
  server.Reply("ResetBatchCounter", R"({"status":0,"statusMessage":""})");
  QVWWW::Instance();
  server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  fight.Load();
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  ServerActionManager::Instance()->ResetBatchCounter();
  server.Pass(5);
  server.Reply("qvncsi.txt", [](const Listener::Request&) { return Listener::Reply{.body = "gone"}; });
  bool done = false;
  Reachability::Check([&](ReachabilityStatus) { done = true; });
  server.Frames([&] { return !done; });
  ASSERT_EQ(Reachability::CurrentStatus(), ReachabilityStatus::WiFi_Limited);
  const auto record = New<BattleRecordEvent>();
  const Ref<PendingCombatResult> pending =
      New<CombatResults>(combat, FoughtBattle())->UploadEventPvEBattleResults(record);
  ASSERT_TRUE(pending);
  server.Pass(120);
  EXPECT_EQ(TestServer::Count("AttackLedger/RegisterEventPvEBattle"), 0u);
  EXPECT_FALSE(pending->Waits());
}

TEST_F(AtOnce, DailyMissionsAreAskedForAgainAfterASignInThatCameToNothing) {
  fight.Load();
  const auto missions = New<PlayerMissionData>();
  constexpr const char* c_call = "MissionsAPI/RequestSyncDailyMissionGroup";
  ServerActionManager::AuthenticationPending = true;
  missions->RequestSyncDailyMissions();
  TestClock::Frames(5);
  ServerActionManager::AuthenticationPending = false;
  missions->RequestSyncDailyMissions();
  EXPECT_EQ(TestServer::Count(c_call), 1u);
}

}  // namespace qorv
