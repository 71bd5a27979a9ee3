// A citizen's quest with the real content: offered, won and rewarded.
#include <filesystem>

#include "client/combat/CitizenRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/screen/ScreenRect.h"
#include "engine/sound/Playlists.h"
#include "foundation/files/Files.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "tests/server/Journey.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/MissionsUI.h"
#include "ui/missions/QuestPanel.h"
#include "ui/missions/QuestPrompt.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

struct QuestJourneyTest : Journey {
  QuestJourneyTest() : Journey({.content = ContentWith({StrongArmy()})}) {}

  static QuestPrompt* Prompt() {
    for (const Ref<CitizenInstance>& citizen : Game().PlayerTown->ActiveCitizens()) {
      const auto* view = dynamic_cast<CitizenRenderBehavior*>(citizen->CitizenRenderBehavior());
      if (view && view->IsShowingQuestPrompt()) return view->QuestPrompt();
    }
    return nullptr;
  }
  // Returns a closed screen if no citizen offers a quest.
  static TestScreen OpenQuest() {
    const QuestPrompt* prompt = Prompt();
    if (!prompt) return TestScreen(static_cast<SceneObject*>(nullptr));
    TapPixel(Pixel(prompt->Owner().Position()) + Vector2(0, 20));
    TestGameServer::Pass(1);
    return TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<QuestPanel>());
  }
};

}  // namespace

TEST_F(QuestJourneyTest, DeselectsBuildingWhenQuestIsOpened) {
  constexpr int32_t c_house = 1;
  for (const Ref<BuildingInstance>& building : Game().PlayerTown->Buildings()) {
    if (building->TemplateID() != c_house || InputManager::Get().SelectedObject()) continue;
    Tap(building->Position().ToVector());
    TestGameServer::Pass(1);
  }
  ASSERT_TRUE(InputManager::Get().SelectedObject());
  ASSERT_TRUE(OpenQuest().IsOpen());
  EXPECT_FALSE(InputManager::Get().SelectedObject());
}

// The new town reuses the CitizenInstance objects for other citizens.
TEST_F(QuestJourneyTest, KeepsFighterWhenPlayerIsReloaded) {
  const TestScreen panel = OpenQuest();
  ASSERT_TRUE(panel.IsOpen());
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(3);
  panel.Press("Window/Continue");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.LastPOI(); });
  EXPECT_EQ(combat.LocationArmyList()->GetOccupant(0), combat.Quest->CitizenID);
}

TEST_F(QuestJourneyTest, HidesNameplateUntilQuestIsClosed) {
  const TestScreen panel = OpenQuest();
  ASSERT_TRUE(panel.IsOpen());
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  EXPECT_FALSE(home.IsShown("Town/Star"));
  home.Press("SpeechBubbles/Lifted/Plate/Add");  // the gold
  TestGameServer::Pass(2);
  ASSERT_TRUE(Seen<QorvShopUI>().IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  ASSERT_FALSE(Seen<QorvShopUI>().IsOpen());
  EXPECT_FALSE(home.IsShown("Town/Star"));
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(3);
  EXPECT_TRUE(panel.IsOpen());
  constexpr const char* c_parts[] = {"Town/Star", "Rating/Trophies", "Side/Options", "Menu/Shop"};
  for (const char* part : c_parts) EXPECT_FALSE(home.IsShown(part)) << part;
  panel.Press("Window/Close");
  TestGameServer::Pass(1);
  for (const char* part : c_parts) EXPECT_TRUE(home.IsShown(part)) << part;
}

TEST_F(QuestJourneyTest, CompletesQuestAndCollectsRewardsOnce) {
  const TestScreen panel = OpenQuest();
  ASSERT_TRUE(panel.IsOpen());
  panel.Press("Window/Continue");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.LastPOI(); });
  BeginFight();
  const auto isPlaying = [](const char* a_controller) {
    return PlaylistController::Find(a_controller)->GetState() == PlaylistController::State::Playing;
  };
  EXPECT_TRUE(isPlaying("PlaylistController_Combat") && isPlaying("PlaylistController_Tension"));
  EXPECT_FALSE(isPlaying("PlaylistController_Idle"));
  Fight(-14, 4);  // next to the towers
  EXPECT_GT(combat.StarsAwarded, 0);
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // outside of the summary, to close it
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().PlayerTown, Game().CurrentTown);
  EXPECT_TRUE(isPlaying("PlaylistController_Idle"));
  EXPECT_FALSE(isPlaying("PlaylistController_Combat") || isPlaying("PlaylistController_Tension"));
  EXPECT_TRUE(Game().Player->Data->Info->Locksmith->GetSafe(0));
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  const Json& done = record["Challenges"]["m_completedQuests"];
  ASSERT_EQ(done.Items().size(), 1u);
  for (const Json& citizen : record["Town"]["AllCitizens"].Items()) {
    EXPECT_NE(citizen["QST"].AsInt(), done[0].AsInt()) << "the quest would be offered again at the next start";
  }

  // The victory has also completed an achievement.
  const int32_t gold = Game().Player->GoldBalance();
  Vector2 collect;
  for (int times = 0; times < 2; ++times) {
    TestScreen(TownHUDUI::Instance()).Press("Missions");
    TestGameServer::Pass(1);
    const TestScreen missions(MainUICanvas::Instance()->Owner().GetInChildren<MissionsUI>());
    missions.Press("Tabs/Achievements/Other");
    TestGameServer::Pass(1);
    if (times == 0) {
      const auto corners = missions.Find("Right/Collect")->Rect()->Corners();
      collect = ((corners[0] + corners[2]) * 0.5f).XY();
    }
    for (int i = 0; i < 10; ++i) TapPixel(collect);
    TestGameServer::Pass(5);
    missions.Press("Window/Close");
    TestGameServer::Pass(1);
  }
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 100);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// The units that the quest lends are stronger than the player's own.
struct LendingJourneyTest : Journey {
  static constexpr const char* c_point = "HamletFair";
  LendingJourneyTest() : Journey({.content = LendingContent()}) {
    const auto* points = dynamic_cast<POIInfoListTemplate*>(GameDataContainer::Instance()->POIInfoListTemplate().Get());
    for (const int32_t unit : {1, 3}) {
      points->GetPOIInfo(c_point)->POIData()->m_lockedUnits.push_back(New<POILockedCitizenData>(unit, 8, true));
    }
  }
  // Creates the content for the server, which builds the towns from their .town files.
  static std::string LendingContent() {
    namespace fs = std::filesystem;
    const std::string folder = ContentWith({});
    fs::remove(folder + "/towns");
    fs::copy("content/towns", folder + "/towns");
    const std::string file = folder + "/towns/" + c_point + ".town";
    std::string town = Files::Read(file);
    Files::Replace(file, town.insert(town.find("\"attackers\""), R"("lent": {"units": [1, 3], "level": 8}, )"));
    return folder;
  }
};

TEST_F(LendingJourneyTest, RewardsFightWithLentUnits) {
  Game().Combat->AttackQuestPOI(QuestManager::Get().GetQuestTemplate(101), 1);
  BeginFight();
  Fight(-14, 4);
  EXPECT_GT(Game().Combat->StarsAwarded, 1);
  TestGameServer::Pass(10);
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Challenges"]["m_completedQuests"].Items().size(), 1u);
  EXPECT_EQ(server.Log("fight rejected"), std::vector<std::string>());
}

}  // namespace qorv
