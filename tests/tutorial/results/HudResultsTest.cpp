// Tests results that show and hide parts of the HUDs.
#include "tutorial/results/HudResults.h"

#include "engine/content/TemplateObject.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "tests/tutorial/Authored.h"
#include "tests/ui/flow/TestFlow.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tutorial/TutorialManager.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/tutorial/TutorialMissionPanel.h"

namespace qorv {
namespace {

struct HudResultsTest : TestHomeScreen {
  const Ref<ServerShared::EventParticipant> nobody = New<ServerShared::EventParticipant>();
};

}  // namespace

TEST_F(HudResultsTest, ShowsAndHidesSingleParts) {
  bar().InitIndicators(false);
  const struct {
    Ref<ServerShared::Result> effect;
    const TestScreen& screen;
    const char* part;
    bool isShown;
  } cases[] = {
      {Authored<ShowResourceBarsResult>(R"({"m_showGoo": true})"), bars, "Gold/Lifted", true},
      {nullptr, bars, "TP/Lifted", false},
      {nullptr, bars, "Gold/Lifted/Plate/Add", false},
      {Authored<ShowResourceBarsResult>(R"({"m_showTP": true, "m_showPlusGO": true})"), bars, "TP/Lifted/Plate/Add",
       true},
      {nullptr, bars, "Gold/Lifted", false},
      {New<ShowResourceIndicatorsResult>(true), bars, "Gold/Lifted", true},
      {New<ShowResourceIndicatorsResult>(false), bars, "TP/Lifted", false},
      {Authored<SetELOPanelActiveRes>(R"({"m_active": false})"), top, "Trophies", false},
      {Authored<SetELOPanelActiveRes>(R"({"m_active": true})"), top, "Trophies", true},
      {Authored<ShowLibraryNotifRes>(R"({"m_show": true})"), town, "Arsenal/Badge", true},
      {Authored<ShowLibraryNotifRes>(R"({"m_show": false})"), town, "Arsenal/Badge", false},
      {New<ShowSlotIndicatorRes>(), town, "Side/Meteors", true},
  };
  for (const auto& step : cases) {
    const int at = static_cast<int>(&step - cases);
    EXPECT_TRUE(!step.effect || step.effect->RunResult(*nobody)) << at;
    game.Settle();
    EXPECT_EQ(step.screen.IsShown(step.part), step.isShown) << at << " " << step.part;
  }
}

TEST_F(HudResultsTest, DrawsMissionPanelBehindTopBar) {
  const Ref<SceneObject> panel = SceneObject::NewTemplate("Mission");
  panel->MakeRect();
  panel->Add<TutorialMissionPanel>();
  TestFlow::Set(*panel->Add<TemplateID>(), "m_tid", tid(77));
  AssetCacher::Get().AddToCache(panel.Get(), FlushMethod::NeverFlush);
  TutorialManager& tutorials = *TutorialManager::Instance();
  TestFlow::Set(tutorials, "m_missionPanelTID", 77);

  EXPECT_TRUE(Authored<SetTutorialMissionPanelRes>("{}")->RunResult(*nobody));
  EXPECT_FALSE(tutorials.MissionPanel) << "none to hide";
  const auto show = Authored<SetTutorialMissionPanelRes>(
      R"({"m_show": true, "m_progress": 2, "m_missionText": {"m_localizationSection": "Quest", "m_localizationKey": "00101Name"}})");
  EXPECT_TRUE(show->RunResult(*nobody));
  game.Settle();
  ASSERT_TRUE(tutorials.MissionPanel);
  EXPECT_TRUE(tutorials.MissionPanel->Owner().Shown());
  EXPECT_EQ(tutorials.MissionPanel->Owner().Order(), bar().Owner().Order() - 1);
  EXPECT_TRUE(Authored<SetTutorialMissionPanelRes>("{}")->RunResult(*nobody));
  EXPECT_FALSE(tutorials.MissionPanel->Owner().Shown());
}

}  // namespace qorv
