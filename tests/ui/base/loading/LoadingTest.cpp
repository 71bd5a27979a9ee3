#include <gmock/gmock.h>

#include "engine/screen/ScreenRect.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIManager.h"
#include "ui/base/loading/LoadingOverlay.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {
namespace {

struct LoadingTest : testing::Test {
  TestGame game;
  UIManager& manager = UIManager::Get();
};

Routine Wait(bool& a_isOver) {
  a_isOver = false;
  co_await Run(LoadingScreen::WaitUntilShownCR());
  a_isOver = true;
}

TEST_F(LoadingTest, ShowsOneLoadingScreenAtATime) {
  LoadingScreen::Add(5, 7009008);
  int first = 0, second = 0, finished = 0;
  LoadingScreen::DelayWhileLoading([&] { ++finished; });
  EXPECT_EQ(finished, 1);
  LoadingScreen::Show([&] {
    ++first;
    EXPECT_TRUE(LoadingScreen::IsShown());
  });
  LoadingScreen::Show([&] { ++second; });
  EXPECT_FALSE(LoadingScreen::IsShown() || LoadingScreen::IsHidden());
  TestClock::Frames(4);
  EXPECT_TRUE(LoadingScreen::IsShown());
  LoadingScreen::DelayWhileLoading([&] { ++finished; });
  LoadingScreen::Hide();
  EXPECT_FALSE(LoadingScreen::IsShown() || LoadingScreen::IsHidden());
  TestClock::Frames(4);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(first, 1);
  EXPECT_EQ(second, 0);
  EXPECT_EQ(finished, 2);
}

TEST_F(LoadingTest, StopsWaitingWithoutLoadingScreen) {
  bool isOver = false;
  game.Canvas().Start(Wait(isOver));
  LoadingScreen::Add(1, 7009008);
  LoadingScreen::Show();  // called directly after WaitUntilShownCR
  TestClock::Frames(1);
  EXPECT_FALSE(isOver);
  TestClock::Frames(4);
  EXPECT_TRUE(isOver);
  LoadingScreen::Hide();
  game.Canvas().Start(Wait(isOver));
  LoadingScreen::Show();  // has no effect while the old one is closing
  TestClock::Frames(5);
  EXPECT_TRUE(isOver);
  EXPECT_TRUE(LoadingScreen::IsHidden());
}

TEST_F(LoadingTest, OverlayStaysUntilLastRequestIsPopped) {
  SceneObject* panel = SceneObject::New("Panel", &game.Canvas().OffsetTransform()->Owner());
  panel->MakeRect();
  for (SceneObject* parent : {static_cast<SceneObject*>(nullptr), panel, static_cast<SceneObject*>(nullptr)}) {
    LoadingOverlay::Push(true, parent, "login");
    LoadingOverlay::Push(true, parent, "login");
    LoadingOverlay::Push(true, parent, "ping");
    const Ref<UIPrefab> overlay = manager.GetUI(LoadingOverlay::ModalTID());
    ASSERT_TRUE(overlay);
    EXPECT_EQ(overlay->Owner().Parent() == panel, parent == panel);
    LoadingOverlay::Pop(parent, "login");
    EXPECT_TRUE(manager.IsOpen(LoadingOverlay::ModalTID()));
    LoadingOverlay::Pop(parent, "ping");
    EXPECT_FALSE(manager.IsOpen(LoadingOverlay::ModalTID()));
    LoadingOverlay::Pop(parent, "ping");
  }
}

TEST_F(LoadingTest, ShowsOnlyOneSpinner) {
  LoadingPopupUI::ShowLoadingPopup();
  const Ref<LoadingPopupUI> spinner = LoadingPopupUI::Instance();
  ASSERT_TRUE(spinner);
  LoadingPopupUI::ShowLoadingPopup();
  EXPECT_EQ(LoadingPopupUI::Instance(), spinner);
  LoadingPopupUI::HideLoadingPopup();
  EXPECT_FALSE(LoadingPopupUI::Instance());
  TestClock::Frames(1);
  EXPECT_FALSE(spinner);
}

}  // namespace
}  // namespace qorv
