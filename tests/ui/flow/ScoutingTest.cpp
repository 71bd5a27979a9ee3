/*
 * Checks how a tap on a map point leads to scouting, and how the flow keeps and resets its combat
 * location. The fixture registers a layout in the game data; the tap test then sets up a node for
 * it, taps, and completes the loading screen by hand. Only after that may the CombatManager know
 * the point and its location. The remaining tests cover a node that was never set up, the mapping
 * to combat modes, and leaving the scouting phase.
 */
#include "client/world/POINode.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorGraph.h"
#include "engine/content/Content.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {
namespace {

struct ScoutingTest : testing::Test {
  TestFlow test;
  Ref<POITemplate> layout = New<POITemplate>();
  Ref<POIData> poi = New<POIData>();
  Ref<MapPOITemplate> kind = New<MapPOITemplate>();
  Ref<MapPOIData> point = New<MapPOIData>(*kind, std::nullopt);
  POINode* node = SceneObject::New("Point")->Add<POINode>();

  ScoutingTest() {
    // The tap test passes the same key to node->Initialize, which ties its node to this layout.
    layout->POIInfo()->m_keyName = "Fort";
    layout->POIInfo()->m_poiData = poi;
    poi->LayoutData->PreSave();
    poi->LayoutData->PostLoad();
    poi->Level = 4;
    const auto list = New<POIInfoListTemplate>();
    TestFlow::Set(*list, "m_poiTemplates", std::vector{layout});
    // The assignment inside the call stores the id in the game data and registers the list under
    // it, so the two cannot differ.
    Content::Add("Points", test.fight.gameData->m_poiInfoListTemplateTID = 44, list);
  }
};

}  // namespace

TEST_F(ScoutingTest, IgnoresSecondTapWhileLoading) {
  kind->m_isFarmable = true;
  // With both cinematics viewed, the location is expected to have CinematicsEnabled off.
  point->SetStartCinematicViewed(true);
  point->SetEndCinematicViewed(true);
  test.fight.game->Player->Map = New<WorldMapInstance>(test.fight.player->MapData->RegionsData);
  node->SetupNode(point);
  node->Initialize(0, true, "Fort", kind.Get());
  UIPrefab* loadingScreen = nullptr;
  UIManager::OnInstantiateUIPrefab = [&](int32_t) {
    // The pointer is still null at the first request. If the second tap opened another loading
    // screen, this check would fail.
    EXPECT_FALSE(loadingScreen);
    SceneObject* object = SceneObject::New("LoadingScreen");
    // The object is inactive while its components are added, so the screen is not active before
    // m_animator is set.
    object->SetActive(false);
    loadingScreen = object->Add<UIPrefab>();
    auto* animator = object->Add<Animator>();
    animator->SetGraph(Content::Load<AnimatorGraph>("Stock/Screen"));
    TestFlow::Set(*loadingScreen, "m_animator", Ref(animator));
    return loadingScreen;
  };
  test.flow->ScoutButtonClickedPVE(node);
  test.flow->ScoutButtonClickedPVE(node);
  TestClock::Frames(2);
  // The screen has been requested but is not fully open, so scouting must not have started.
  // OnOpenComplete below stands for the end of the opening animation.
  EXPECT_EQ(test.Combat().LastPOI(), nullptr);
  loadingScreen->OnOpenComplete();
  TestClock::Frames(1);
  EXPECT_EQ(test.Combat().LastPOI(), layout.Get());
  const Location& location = test.Combat().LastCombatLocation();
  EXPECT_EQ(location.Type, Location::LOCATIONTYPE::SUPPLYRUN);
  EXPECT_FALSE(location.CinematicsEnabled);
  EXPECT_EQ(location.Tier, 4);
  EXPECT_EQ(location.PlayerBestTime, INT64_MAX);  // no region is open
  EXPECT_EQ(location.PlayerHighScore, 0);
}

TEST_F(ScoutingTest, IgnoresPointWithoutLayout) {
  // The node comes straight from the fixture, without SetupNode or Initialize, so the tap has no
  // layout to load and must not leave a loading screen behind.
  test.flow->ScoutButtonClickedPVE(node);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(test.Combat().LastPOI(), nullptr);
}

TEST_F(ScoutingTest, MapsLocationTypesToCombatModes) {
  using enum Location::LOCATIONTYPE;
  // Several types share a mode, and NONE falls back to REPLAY.
  const std::pair<Location::LOCATIONTYPE, CombatMode> modes[] = {
      {SUPPLYRUN, CombatMode::SUPPLYRUN}, {QUEST, CombatMode::SUPPLYRUN},       {TUTORIAL, CombatMode::SUPPLYRUN},
      {EVENT, CombatMode::SUPPLYRUN},     {PVPTOWNS, CombatMode::PVP_ATTACKER}, {OWNTOWN, CombatMode::OWN_TOWN},
      {NONE, CombatMode::REPLAY},         {REPLAY, CombatMode::REPLAY}};
  for (const auto& [type, mode] : modes) {
    Location location;
    location.Type = type;
    EXPECT_EQ(QorvUICentralizer::GetCombatModeForLocation(location), mode);
  }
}

TEST_F(ScoutingTest, LeavingResetsOnlyOwnLocation) {
  Location place;
  place.Type = Location::LOCATIONTYPE::PVPTOWNS;
  test.flow->SetupScoutingPhase(place);
  EXPECT_EQ(test.flow->CombatLocation().Type, place.Type);
  test.flow->ExitWhileInScouting();
  EXPECT_EQ(test.flow->CombatLocation().Type, Location::LOCATIONTYPE::NONE);
  // The reset must not reach the caller's object; if the flow wrote through to it, this would be
  // NONE as well.
  EXPECT_EQ(place.Type, Location::LOCATIONTYPE::PVPTOWNS);
}

}  // namespace qorv
