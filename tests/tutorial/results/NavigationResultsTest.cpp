// Tests results that load towns and fights made for tutorials.
#include "tutorial/results/NavigationResults.h"

#include "engine/content/Content.h"
#include "foundation/types/TypeInfo.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/client/town/TestTownScene.h"
#include "tests/tutorial/Authored.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {
namespace {

struct NavigationResultsTest : testing::Test {
  TestTownScene scene;
  Ref<GameEventParticipant> event;

  NavigationResultsTest() {
    scene.Load();
    const auto settings = Content::Load<GameDataContainer>("Settings/GameData");
    scene.client->Type().FindField("m_gameDataContainer")->Set(scene.client, Value(settings));
    event = New<GameEventParticipant>(&scene.Game());
  }
  // Creates a loading screen that covers the game immediately.
  static UIPrefab* OpenPlainScreen(int32_t) { return SceneObject::New("LoadingScreen")->Add<UIPrefab>(); }
};

}  // namespace

TEST_F(NavigationResultsTest, StartsFightOnceLoadingScreenIsShown) {
  const CombatManager& combat = *scene.Game().Combat;
  const auto result = Authored<LoadPvPTownResult>(R"({"m_POIName": "Hamlet", "m_forceReturnToTown": true})");
  EXPECT_TRUE(result->RunResult(*event));
  scene.Frames(100);
  EXPECT_FALSE(combat.LastPOI());

  UIManager::OnInstantiateUIPrefab = &OpenPlainScreen;
  LoadingScreen::Add(0, 1);
  LoadingScreen::Show();
  scene.Frames(2);
  ASSERT_TRUE(combat.LastPOI());
  EXPECT_TRUE(combat.ForceReturnToTown);
  EXPECT_EQ(combat.LastCombatLocation().Type, Location::LOCATIONTYPE::TUTORIAL);
  EXPECT_TRUE(combat.LastCombatLocation().CinematicsEnabled);
}

TEST_F(NavigationResultsTest, ShowsAlternateTownWithGivenUnits) {
  const TownInstance& own = *scene.Game().PlayerTown;
  const auto result =
      Authored<LoadAlternateTownResult>(R"({"m_townLocation": "Hamlet", "m_unitIDs": [1, 3], "m_noTownName": true})");
  EXPECT_TRUE(result->RunResult(*event));
  scene.Load();
  const TownInstance& shown = *scene.Game().CurrentTown;
  EXPECT_NE(&shown, &own);
  EXPECT_EQ(shown.DisplayName(), "");
  EXPECT_EQ(shown.Data->AllCitizens.size(), 2u);
  EXPECT_EQ(scene.manager->TownMode(), TownMode::Home);

  EXPECT_TRUE(Authored<LoadAlternateTownResult>(R"({"m_townLocation": "Nowhere"})")->RunResult(*event));
  EXPECT_EQ(scene.Game().CurrentTown, &shown);
}

}  // namespace qorv
