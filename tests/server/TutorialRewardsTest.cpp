// Rewards of tutorials must also be known to the server, or it would refuse the player's next purchase.
#include <gmock/gmock.h>

#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/rewards/TutorialRewardResults.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct TutorialRewardsTest : Journey {
  TutorialRewardsTest() : Journey({.players = {"Trained"}}) {}

  static PlayerInfoData& Info() { return *Game().Player->Data->Info; }
  static int32_t Gold() { return Info().GetResourceBalance(Enums::RTYPE::GOLD); }
  int32_t GoldOnServer() const {
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
    const Json& amounts = server.Record(QorvUserManager::LocalPlayerHandleID())["Info"]["ResourceAmount"];
    return static_cast<int32_t>(amounts["m_resources"]["GOLD"].AsInt().value_or(0));
  }
  // Also sends the change to the server, as the console does.
  static void GiveGems() {
    Info().Resources->Set(Enums::RTYPE::TP, 1000);
    const auto action = New<CSRSyncResourcesAction>();
    action->m_quantities = New<ResourceCollection>(*Info().Resources);
    ServerActionManager::SendAction(action);
  }
  static void RunTutorial(int32_t a_id, const std::string& a_results) {
    TutorialManager::Instance()->QueueTutorial(Authored<TutorialSequence>(R"({"m_id": )" + std::to_string(a_id) +
                                                                          R"(, "m_tutorialActions": {"m_actions": [
            {"type": "ResultsAction", "m_results": {"m_results": [)" + a_results +
                                                                          "]}}]}}"));
    TestGameServer::Pass(1);
  }
};

}  // namespace

TEST_F(TutorialRewardsTest, StoresGoldAndSafeOnServer) {
  const int32_t before = Gold();
  const size_t waiting = ServerActionManager::Get().WaitingActions().size();
  RunTutorial(40, R"({"type": "RewardPlayerWithResourceRes", "m_resourceType": "GOLD", "m_amount": 1000},
               {"type": "MarkTutorialCompleteResult", "m_tutorialID": 50},
               {"type": "RewardPlayerWithSafeResult", "m_safeID": 11})");
  EXPECT_EQ(Gold(), before + 1000);
  const auto& sent = ServerActionManager::Get().WaitingActions();
  ASSERT_GE(sent.size(), waiting + 2);
  const auto* rewards = As<SyncTutorialResults>(sent[waiting].Get());
  ASSERT_TRUE(rewards);
  EXPECT_EQ(rewards->m_tutorialID, 40);
  EXPECT_EQ(rewards->m_results->GetResultCount(), 2) << "only results that the server applies";
  EXPECT_TRUE(As<MarkTutorialCompleteAction>(sent[waiting + 1].Get()));
  EXPECT_EQ(GoldOnServer(), Gold());

  GiveGems();
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  TownHUDUI::Get().RefreshLocksmith();
  TestGameServer::Pass(1);
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Now");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(TutorialRewardsTest, AddsMissingGoldForCrystalUpgrade) {
  constexpr int32_t c_level = 4;
  const std::string help =
      R"({"type": "MakeSurePlayerHasEnoughForUpgradeRes", "m_rarity": "EPIC", "m_upgradeLevel": 4})";
  const int32_t cost = CrystalLevelDataManager::Get().GetUpgradeCost(Enums::RARITY::EPIC, c_level);
  ASSERT_GT(cost, Gold());
  for (const int32_t tutorial : {40, 41}) {
    RunTutorial(tutorial, help);
    EXPECT_EQ(Gold(), cost);
    EXPECT_EQ(GoldOnServer(), cost);
  }
  EXPECT_TRUE(server.Log("refused").empty());
}

}  // namespace qorv
