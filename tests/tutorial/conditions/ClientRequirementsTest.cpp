// Tests requirements on the client's screens and on the town.
#include "tutorial/conditions/ClientRequirements.h"

#include "client/camera/QorvSimCamera.h"
#include "engine/screen/Button.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tests/tutorial/Authored.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/analytics/RateTheGame.h"
#include "ui/base/MainUICanvas.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/ranks/RankRewardsDetailsUI.h"

namespace qorv {
namespace {

// Evaluates a list with only this requirement.
bool Holds(const std::string& a_condition) {
  // Creates the requirement by its type name inside a list, as content does. The event is empty,
  // so the answer has to come from the state of the client.
  const auto list = Authored<ServerShared::RequirementList>(R"({"m_requirements": [)" + a_condition + "]}");
  const auto event = New<ServerShared::EventParticipant>();
  return list->TestRequirement(*event);
}
// For requirements that can be asked with the default values of their fields.
bool HoldsPlain(const std::string& a_type) {
  return Holds(R"({"type": ")" + a_type + "\"}");
}

struct ClientRequirementsTest : TestHomeScreen {
  // Creates a visible screen with a component of type Part. The component is disabled, so that it does not run.
  template <class Part>
  static SceneObject* Show(SceneObject* a_parent) {
    SceneObject* screen = SceneObject::New("Screen", a_parent);
    // The object is inactive while the part is added, because on an active one the part could
    // begin to run before SetEnabled reaches it. Activating comes last and shows the screen with
    // the part already disabled.
    screen->SetActive(false);
    screen->Add<Part>()->SetEnabled(false);
    screen->SetActive(true);
    return screen;
  }
};

}  // namespace

// A plain TEST without the fixture, so that no home screen and no game are set up. Each
// requirement has to answer false here instead of relying on a game that is not there.
TEST(ClientRequirementsAlone, ReturnFalseWithoutGame) {
  const char* plain[] = {"CameraNotZoomingReq",
                         "CanAccessQuestsReq",
                         "CanDeployTowerInSlot",
                         "CanLevelTowerReq",
                         "CloseFriendsEnabledReq",
                         "LevelUpSeqActiveReq",
                         "LevelUpSummaryOpenReq",
                         "QuestPromptActiveReq",
                         "RankInfoViewOpenReq",
                         "RateTheGameActiveReq",
                         "RegionHasAccessiblePeriodicPOIReq",
                         "SlotIndicatorActiveReq"};
  for (const char* type : plain) EXPECT_FALSE(HoldsPlain(type)) << type;
}

TEST_F(ClientRequirementsTest, ReturnTrueWhileScreenIsShown) {
  SceneObject* canvas = &game.Canvas().Owner();
  SceneObject* meteors = &buttons().MeteorButton()->Owner();
  // The panel is placed below this button, and a child of an inactive object would not count as
  // shown.
  meteors->SetActive(true);
  const std::tuple<const char*, SceneObject*> cases[] = {
      {"RankInfoViewOpenReq", Show<RankRewardsDetailsUI>(canvas)},
      {"RateTheGameActiveReq", Show<RateTheGame>(canvas)},
      {"SlotIndicatorActiveReq", Show<DailyArtifactsPanel>(meteors)},
  };
  // All three screens are visible from the start and each round hides only its own, so the change
  // from true to false must come from that screen.
  for (const auto& [type, screen] : cases) {
    EXPECT_TRUE(HoldsPlain(type)) << type;
    screen->SetActive(false);
    EXPECT_FALSE(HoldsPlain(type)) << type;
  }
}

TEST_F(ClientRequirementsTest, TowerUpgradeRequiresEnoughTokens) {
  const TownInstance& own = *game.Game().CurrentTown;
  // Stops the test here if the town has no towers, since front() needs at least one.
  ASSERT_FALSE(own.Data->AllDefenseTowers.empty());
  DefenseTowerUnitData& tower = *own.Data->AllDefenseTowers.front();
  const std::string condition =
      R"({"type": "CanLevelTowerReq", "m_towerID": )" + std::to_string(tower.TowerDataTemplateID) + "}";
  // Starts one token short, so that the increment below lands exactly on the limit: if 10 are
  // needed, 9 must fail and 10 must pass.
  tower.UpgradeTokens = tower.GetRewardTokensToLevelUp(own) - 1;
  EXPECT_FALSE(Holds(condition));
  ++tower.UpgradeTokens;
  EXPECT_TRUE(Holds(condition));
  // An id that belongs to no tower gives false, although the tower above now has enough tokens.
  EXPECT_FALSE(Holds(R"({"type": "CanLevelTowerReq", "m_towerID": -5})"));
}

TEST_F(ClientRequirementsTest, ReadServerSettingsAndTownLevel) {
  // Sets both values explicitly, so that the test does not depend on the default. Each HoldsPlain
  // builds a new list, and the requirement has to read the current setting each time.
  game.Player().SystemStatus->m_closeFriendsEnabled = false;
  EXPECT_FALSE(HoldsPlain("CloseFriendsEnabledReq"));
  game.Player().SystemStatus->m_closeFriendsEnabled = true;
  EXPECT_TRUE(HoldsPlain("CloseFriendsEnabledReq"));
  // Nothing is prepared for this one: the town of the fixture must already meet it.
  EXPECT_TRUE(HoldsPlain("CanAccessQuestsReq"));
}

}  // namespace qorv
