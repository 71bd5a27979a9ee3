// Rewards of tutorials must also be known to the server, or it would refuse the player's next purchase.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "driver/game/TutorialPlayer.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/rewards/TutorialRewardResults.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/safes/CrateData.h"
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
    TutorialManager& tutorials = *TutorialManager::Instance();
    tutorials.QueueTutorial(Authored<TutorialSequence>(R"({"m_id": )" + std::to_string(a_id) +
                                                       R"(, "m_tutorialActions": {"m_actions": [
            {"type": "ResultsAction", "m_results": {"m_results": [)" +
                                                       a_results + "]}}]}}"));
    TestGameServer::Frames([&] { return !tutorials.IsTutorialActive(a_id); });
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
  const std::string help =
      R"({"type": "MakeSurePlayerHasEnoughForUpgradeRes", "m_rarity": "EPIC", "m_upgradeLevel": 1})";
  const int32_t cost = Gold() + 100;
  CrystalLevelDataManager::Get().Manifest->LevelDatas[Enums::RARITY::EPIC]->m_upgradeCost = {cost};
  for (const int32_t tutorial : {40, 41}) {
    RunTutorial(tutorial, help);
    EXPECT_EQ(Gold(), cost);
    EXPECT_EQ(GoldOnServer(), cost);
  }
  EXPECT_TRUE(server.Log("refused").empty());
}

// --- The safe at the end of the first session ---

namespace {

constexpr int32_t c_safe = 65;
constexpr const char* c_crate = R"({"TemplateID": 46, "AmountID": 46, "Level": 1})";

// A player who has completed these tutorials. The locksmith has a crate in each of his slots, or none.
std::string ContentAfter(const std::string& a_tutorials, bool a_isFull) {
  const std::string slot = a_isFull ? c_crate : "null";
  return Journey::ContentWith(
      {{"New", R"("m_completedTutorials": [])", R"("m_completedTutorials": [)" + a_tutorials + "]"},
       {"New", R"("TownName": "")", R"("TownName": "Oakham", "m_XP": {"m_points": 37, "m_level": 2})"},
       {"New", "[null, null, null, null]", fmt::format("[{0}, {0}, {0}, {0}]", slot)}});
}
int Safes() {
  const Locksmith& locksmith = *PlayerData::Current()->Info->Locksmith;
  int count = 0;
  for (int32_t slot = 0; slot < locksmith.MaxCapacity(); ++slot) {
    const SafeData* safe = locksmith.GetSafe(slot);
    count += safe && safe->TemplateID == c_safe ? 1 : 0;
  }
  return count;
}

struct SafeCase {
  const char* name;
  const char* tutorials;
  bool isFull;
  int safes;
};
void PrintTo(const SafeCase& a_case, std::ostream* a_out) {
  *a_out << a_case.name;
}
const SafeCase c_safeCases[] = {{"NotGivenYet", "1046, 1000", false, 1},
                                {"NoFreeSlot", "1046, 1000", true, 0},
                                {"AlreadyGiven", "1046, 1000, 1047", false, 0},
                                {"GivenByOlderVersion", "1000", false, 0}};

struct SafeAtStartTest : testing::TestWithParam<SafeCase> {};

}  // namespace

TEST_P(SafeAtStartTest, IsGivenOnce) {
  const LocalServer server({.players = {"New"}, .content = ContentAfter(GetParam().tutorials, GetParam().isFull)});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  TestGameServer::Pass(5);
  EXPECT_EQ(Safes(), GetParam().safes);
}
INSTANTIATE_TEST_SUITE_P(Each, SafeAtStartTest, testing::ValuesIn(c_safeCases),
                         [](const auto& a_case) { return a_case.param.name; });

TEST(LateSafeTest, ArrivesWhenSlotIsFree) {
  const LocalServer server(
      {.players = {"New"}, .content = ContentAfter("1040, 1041, 1042, 1048, 1043, 1044, 1045", true)});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  TutorialPlayer player;
  const TutorialManager& tutorials = *TutorialManager::Instance();
  for (int taps = 0; taps < 20 && !tutorials.HasCompletedFinalInitialTutorial(); ++taps) player.Act();
  ASSERT_TRUE(tutorials.HasCompletedFinalInitialTutorial());
  TestGameServer::Pass(5);
  EXPECT_EQ(Safes(), 0);

  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  for (int taps = 0; taps < 20 && SafeOpenUI::IsOpen(); ++taps) player.Act();
  TestGameServer::Pass(5);
  EXPECT_EQ(Safes(), 1);
  Journey::ExpectSameOn(server);
}

}  // namespace qorv
