// The program ends before the server knows of a won fight, either because there is no connection, or while the result
// is still shown.
#include <gmock/gmock.h>

#include "client/start/QorvMatchmaker.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "storage/LocalData.h"
#include "tests/server/Restarts.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/ConfirmPvPBrochureUI.h"
#include "ui/ranks/PVPMessageUI.h"

namespace qorv {
namespace {

struct LateFightTest : Restarts {
  LateFightTest()
      : Restarts({.players = {"Trained", "Rival"}, .content = Journey::ContentWith({Journey::StrongArmy()})}) {}

  static int32_t StarsAtFirstPoint() {
    constexpr int32_t c_hamlet = 1;
    const MapPOIData* point = Current::Player()->Map->GetRegion(1)->LookupPOIByID(c_hamlet);
    return point ? point->HighestRewardCollected() : -1;
  }
  void WinWithoutConnection() const {
    Play([] {
      Journey::OpenFirstPoint();
      Journey::BeginFight();
      Network::SetKind(NetworkKind::None);
      Journey::Fight();
      TestGameServer::Pass(5);
      _exit(testing::Test::HasFailure() ? 1 : 0);
    });
  }
};

TEST_F(LateFightTest, CountsVictoryOnceAtNextStart) {
  WinWithoutConnection();
  Play([this] {
    Journey::Wait([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    const TestScreen box = Journey::Seen<QorvPlatformMessageBox>();
    ASSERT_TRUE(box.IsOpen());
    EXPECT_THAT(box.Text("Message"), testing::HasSubstr("victory"));
    EXPECT_GT(StarsAtFirstPoint(), 0);
    box.Press("Buttons/Go");
    Journey::ExpectSameOn(server);
  });
  Play([] {
    TestGameServer::Pass(5);
    EXPECT_FALSE(Journey::Seen<QorvPlatformMessageBox>().IsOpen());
    EXPECT_GT(StarsAtFirstPoint(), 0);
  });
}

TEST_F(LateFightTest, CountsVictoryIfProgramEndsDuringResult) {
  Play([] {
    Journey::OpenFirstPoint();
    Journey::BeginFight();
    Journey::Fight();
    TestGameServer::Pass(0.5f);
    FrameLoop::SetPaused(true);
    _exit(testing::Test::HasFailure() ? 1 : 0);  // the system kills the program in the background
  });
  Play([this] {
    EXPECT_GT(StarsAtFirstPoint(), 0);
    TestGameServer::Pass(5);
    Journey::ExpectSameOn(server);
  });
}

TEST_F(LateFightTest, CountsDuelForMissions) {
  Play([] {
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    Journey::Seen<ConfirmPvPBrochureUI>().Press("Window/Go");
    Journey::BeginFight();
    Network::SetKind(NetworkKind::None);
    Journey::Fight();
    TestGameServer::Pass(5);
    EXPECT_TRUE(Journey::Seen<QorvPlatformMessageBox>().IsOpen());  // reports the lost connection
    EXPECT_FALSE(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->Owner().Shown());
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([this] {
    const LocalData& local = *QorvSimClient::Get().LocalDataContainer;
    Journey::Wait([&] { return static_cast<bool>(local.LastActivePvPBattle()); });
    TestGameServer::Pass(5);
    EXPECT_THAT(Journey::Seen<QorvPlatformMessageBox>().Text("Message"), testing::HasSubstr("Your last"));
    Journey::ExpectSameOn(server);
  });
}

TEST_F(LateFightTest, CountsFightsThatServerCouldNotProcess) {
  constexpr int c_unloaded = QVServiceClient::SERVICE_UNLOADED;
  Play([this] {
    server.Disturb({.call = "RegisterPvEBattle", .what = Fault::Refuse, .code = c_unloaded});
    Journey::WinFirstFight();
    TestGameServer::Pass(10);
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");  // the victory counts after all
    EXPECT_GT(StarsAtFirstPoint(), 0);
    server.Disturb({.call = "RegisterPvPBattle", .what = Fault::Refuse, .code = c_unloaded});
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    Journey::Seen<ConfirmPvPBrochureUI>().Press("Window/Go");
    Journey::BeginFight();
    Journey::Fight();
    TestGameServer::Pass(10);
    EXPECT_TRUE(QorvSimClient::Get().LocalDataContainer->LastActivePvPBattle());
  });
  Play([this] {
    TestGameServer::Pass(10);
    EXPECT_EQ(server.Log("done AttackLedger/RegisterPvPBattle").size(), 1U);
    Journey::ExpectSameOn(server);
  });
}

TEST_F(LateFightTest, UploadsStoredDuelBeforeAttackOnChosenPlayer) {
  Play([this] {
    server.Disturb({.call = "RegisterPvPBattle", .what = Fault::Refuse, .code = QVServiceClient::SERVICE_UNLOADED});
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    Journey::Seen<ConfirmPvPBrochureUI>().Press("Window/Go");
    Journey::BeginFight();
    Journey::Fight();
    TestGameServer::Pass(10);
    const LocalData& local = *QorvSimClient::Get().LocalDataContainer;
    ASSERT_TRUE(local.LastActivePvPBattle());
    QorvMatchmaker::StartPvPWithSpecificTarget(Current::Combat()->DefendingPlayer);
    TestGameServer::Pass(5);
    EXPECT_EQ(server.Log("done AttackLedger/RegisterPvPBattle").size(), 1U);
    EXPECT_EQ(server.Log("done Matchmaker/GetSpecificPvPTarget").size(), 1U);
  });
}

TEST_F(LateFightTest, ShowsSpinnerAfterMessageToOpponent) {
  Play([this] {
    constexpr const char* c_call = "RegisterPvPBattle";
    server.Disturb({.call = c_call, .what = Fault::Hold});
    TestGameServer::SetSilent(c_call, true);
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    Journey::Seen<ConfirmPvPBrochureUI>().Press("Window/Go");
    Journey::BeginFight();
    Journey::Fight();
    TestGameServer::Pass(10);
    EXPECT_FALSE(LoadingPopupUI::Instance());
    Journey::Seen<PVPMessageUI>().Press("Window/Foot/Send");
    TestGameServer::Pass(1);
    EXPECT_TRUE(LoadingPopupUI::Instance());
    EXPECT_FALSE(Journey::Seen<CombatSummaryUI>().IsOpen());
    server.Release(c_call);
    TestGameServer::SetSilent(c_call, false);
    TestGameServer::Pass(2);
    EXPECT_FALSE(LoadingPopupUI::Instance());
    EXPECT_TRUE(Journey::Seen<CombatSummaryUI>().IsOpen());
  });
}

// The reload cancels the request that reports the duel.
TEST_F(LateFightTest, CountsDuelIfPlayerIsReloadedAtItsEnd) {
  Play([this] {
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    Journey::Seen<ConfirmPvPBrochureUI>().Press("Window/Go");
    Journey::BeginFight();
    Journey::Fight();
    ASSERT_EQ(Current::Combat()->CurrentStage, CombatManager::Stage::PostCombat);
    QorvSimClient& client = QorvSimClient::Get();
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, true, true);
    Journey::Wait([&] { return client.ReconnectingPlayer; });
    TestGameServer::Pass(10);
    EXPECT_EQ(server.Log("done AttackLedger/RegisterPvPBattle").size(), 1U);
    EXPECT_FALSE(client.LocalDataContainer->LastActivePvPBattle());
    Journey::ExpectSameOn(server);
  });
}

// The client reports separately that the meteor is gone. This report gets lost.
TEST_F(LateFightTest, RemovesMeteorAfterLateVictory) {
  const auto isThere = [] {
    constexpr int32_t c_crater = 4;
    return Current::Player()->IsActivePeriodicPOI(*WorldMapManager::Get().GetPOITemplate(c_crater));
  };
  Play([&] {
    Journey::WinFirstFight();
    ASSERT_TRUE(isThere());
    const POINode& node = *WorldMapClientManager::Instance()->CurrentRegion()->RegionMap()->GetPOINode(4);
    TestFingers::Tap(node.Owner().FindChild("Touch")->Position());
    Journey::BeginFight();
    Network::SetKind(NetworkKind::None);
    Journey::Fight();
    EXPECT_GT(Current::Combat()->StarsAwarded, 1);
    TestGameServer::Pass(5);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    EXPECT_FALSE(isThere());
    Journey::ExpectSameOn(server);
  });
}

}  // namespace
}  // namespace qorv
