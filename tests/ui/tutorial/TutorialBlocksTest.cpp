// Tests that only the taught part of the home screen can be used during a tutorial step, and everything afterwards.
#include "client/input/InputManager.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/Result.h"
#include "tests/support/Authored.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tutorial/StatefulActionList.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/blocking/ScreenOverrides.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {

class CountedResult final : public ServerShared::Result {
  QORV_TYPE(CountedResult, ServerShared::Result)
 public:
  static inline int s_runs = 0;
  bool RunResult(ServerShared::EventParticipant&) override { return ++s_runs > 0; }
};
QORV_DESCRIBE(CountedResult) {}

namespace {

using TutorialBlocksTest = TestHomeScreen;

std::vector<const Button*> Usable(const SceneObject& a_screen) {
  std::vector<const Button*> buttons;
  for (const Button* button : a_screen.GetAllInChildren<Button>()) {
    if (button->Interactive()) buttons.push_back(button);
  }
  return buttons;
}

}  // namespace

TEST_F(TutorialBlocksTest, EnablesOnlyTaughtButtons) {
  SceneObject& screens = game.Canvas().Owner();
  town.Find("Menu/Arsenal")->Get<Button>()->SetInteractive(false);
  const auto before = Usable(screens);
  const auto list = Authored<StatefulActionList>(R"({"m_actions": [
      {"type": "BlockCameraDragAction"}, {"type": "ButtonInteractableAction", "m_buttonNames": ["Shop"]},
      {"type": "DialogPopupAction", "m_popupTID": 7033001, "m_waitForClose": true,
       "m_text": {"m_localizationSection": "HUD", "m_localizationKey": "Shop"},
       "m_speakerName": {"m_localizationSection": "HUD", "m_localizationKey": "Shop"}} ]})");
  for (int round = 0; round < 2; ++round) {
    ASSERT_TRUE(list->CanStart());
    list->Start();
    game.Settle();
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("HUD", "Shop"), New<LocalizationText>("HUD", "Shop"), [] {});
    game.Settle();
    const TestScreen all(&screens);
    std::set<std::string> usable;
    for (const Button* button : Usable(screens)) usable.insert(button->Name());
    EXPECT_EQ(usable, (std::set<std::string>{"Character", "MessageBoxButton_Green", "Shop", "Speech"}));
    all.Press("QorvPlatformMessageBox(Clone)/Go");
    game.Settle();
    EXPECT_FALSE(game.Input().CanDragCamera());
    EXPECT_EQ(list->CheckResult(), StatefulAction::InProgress);
    all.Press("TutorialDialogPopup(Clone)/Speech");
    EXPECT_EQ(list->CheckResult(), StatefulAction::Succeeded);
    list->CleanUp();
    game.Settle();
    EXPECT_TRUE(game.Input().CanDragCamera());
    EXPECT_EQ(Usable(screens), before);
  }
}

TEST_F(TutorialBlocksTest, OverridesButtonTemporarily) {
  const auto opened = [&] { return game.Canvas().Owner().GetInChildren<MissionsUI>() != nullptr; };
  const auto action = Authored<OverrideButtonAction>(
      R"({"m_btnName": "Missions", "m_action": {"m_results": [{"type": "CountedResult"}]}})");
  ASSERT_TRUE(action->CanStart());
  action->Start();
  town.Press("Missions");
  game.Settle();
  EXPECT_EQ(CountedResult::s_runs, 1);
  EXPECT_FALSE(opened());
  action->CleanUp();
  town.Press("Missions");
  game.Settle();
  EXPECT_EQ(CountedResult::s_runs, 1);
  EXPECT_TRUE(opened());
}

}  // namespace qorv
