// Tests the position of tutorial popups, their reaction to input, and that they are removed afterwards.
#include <gtest/gtest.h>

#include "client/input/InputManager.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/Authored.h"
#include "tests/support/TestScreens.h"
#include "tutorial/popups/DialogPopupAction.h"
#include "tutorial/popups/MovingPopupTargetAction.h"
#include "ui/base/MainUICanvas.h"
#include "ui/missions/QuestPanel.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {
namespace {

constexpr const char* c_hand = "7033002";
constexpr const char* c_frame = "7033003";

struct TutorialPopupsTest : testing::Test {
  TestGame game;

  SceneObject& Content() const { return game.Canvas().OffsetTransform()->Owner(); }
  // Returns the newest popup with this name; null if there is none.
  SceneObject* Popup(const char* a_name) const {
    SceneObject* found = nullptr;
    for (int i = 0; i < Content().ChildCount(); ++i) {
      SceneObject* child = Content().Child(i);
      if (child->Name() == std::string(a_name) + "(Clone)" && !child->WillBeDestroyed()) found = child;
    }
    return found;
  }
  // a_at: relative to the centre of the screen
  ScreenRect& Target(const char* a_name, Vector2 a_at, Vector2 a_size) const {
    ScreenRect& rect = SceneObject::New(a_name, &Content())->MakeRect();
    rect.SetSizeDelta(a_size);
    rect.SetAt(a_at);
    return rect;
  }
  template <class Action>
  static Ref<Action> Start(const std::string& a_json) {
    const Ref<Action> action = Authored<Action>("{" + a_json + "}");
    EXPECT_TRUE(action->CanStart());
    action->Start();
    return action;
  }
  static std::string Of(const char* a_tid) { return std::string(R"("m_popupTID": )") + a_tid; }
};

}  // namespace

TEST_F(TutorialPopupsTest, AlignsToDisplayEdges) {
  Display::SetSize(1800, 640);  // half of this width corresponds to 900 canvas units
  TestClock::Frames(1);
  game.Canvas().OffsetTransform()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  game.Canvas().OffsetTransform()->SetSizeDelta({2000, 1000});
  const struct {
    const char* mode;
    const char* offset;
    Vector2 at;
  } c_cases[] = {
      {"ALIGN_TOPLEFT", "[0, 0]", {-800, 300}},
      {"ALIGN_TOPLEFT", "[10, -20]", {-790, 280}},
      {"ALIGN_BOTTOMRIGHT", "[0, 0]", {800, -275}},
      {"ALIGN_TOP", "[-100, 5]", {-200, 505}},
      {"ALIGN_TOP", "[0, 5]", {0, 505}},
      {"ALIGN_LEFT", "[30, 0]", {-970, 0}},
      {"POSITION", "[7, 8]", {7, 8}},
  };
  for (const auto& [mode, offset, at] : c_cases) {
    SCOPED_TRACE(std::string(mode) + offset);
    const auto action =
        Start<PopupAction>(Of(c_hand) + R"(, "m_attachMode": ")" + mode + R"(", "m_positionOffset": )" + offset);
    ASSERT_TRUE(Popup("TutorialHand"));
    EXPECT_EQ(Popup("TutorialHand")->LocalPosition().XY(), at);
    EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::Succeeded);
    action->CleanUp();
    EXPECT_FALSE(Popup("TutorialHand"));
  }
}

TEST_F(TutorialPopupsTest, AlignsToTarget) {
  ScreenRect& target = Target("Door(Clone)", {100, -50}, {80, 40});
  target.SetPivot({0.375f, 0.5f});  // extends 30 units to the left and 50 to the right
  target.SetAt({100, -50});
  const struct {
    const char* tid;
    const char* mode;
    Vector2 at;
    Vector2 size;
  } c_cases[] = {
      {c_hand, "POSITION", {100, -50}, {0, 0}},        {c_hand, "BOUNDS_CENTER", {110, -50}, {0, 0}},
      {c_frame, "BOUNDS_FILL", {110, -50}, {100, 60}},  // the frame is 20 units larger than its target
      {c_frame, "ALIGN_TOP", {110, -50}, {100, 60}},   {c_frame, "BOUNDS_SYMMETRIC", {100, -50}, {120, 60}},
  };
  for (const auto& [tid, mode, at, size] : c_cases) {
    SCOPED_TRACE(mode);
    const char* name = tid == c_hand ? "TutorialHand" : "TutorialFrame";
    const auto action =
        Start<PopupAction>(Of(tid) + R"(, "m_objectToAttachTo": "Door", "m_attachMode": ")" + mode + "\"");
    ASSERT_TRUE(Popup(name));
    EXPECT_EQ(Popup(name)->LocalPosition().XY(), at);
    EXPECT_EQ(Popup(name)->Rect()->Size(), size);
    action->CleanUp();
  }
  const auto child = Start<PopupAction>(Of(c_hand) + R"(, "m_objectToAttachTo": "Door", "m_attachMode": "AS_CHILD")");
  EXPECT_TRUE(target.Owner().FindChild("TutorialHand(Clone)"));
  EXPECT_FALSE(Authored<PopupAction>(R"({"m_objectToAttachTo": "Window"})")->CanStart());
}

TEST_F(TutorialPopupsTest, FollowsTargetWhenDisplayIsResized) {
  Display::SetSize(1136, 640);
  TestClock::Frames(1);
  ScreenRect& target = Target("Door", {}, {80, 40});
  target.SetAnchors({1, 0}, {1, 0});
  target.SetAt({-100, 50});
  const auto action =
      Start<PopupAction>(Of(c_frame) + R"(, "m_objectToAttachTo": "Door", "m_attachMode": "BOUNDS_FILL")");
  EXPECT_EQ(Popup("TutorialFrame")->LocalPosition().XY(), Vector2(468, -270));
  const Ref<SceneObject> frame = Popup("TutorialFrame");
  const auto resize = [&action](int a_width) {
    Display::SetSize(a_width, 640);
    for (int i = 0; i < 3; ++i) {
      TestClock::Frames(1);
      EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::Succeeded);
    }
  };
  target.Owner().SetActive(false);
  resize(1200);
  EXPECT_EQ(Popup("TutorialFrame"), frame.Get());  // the popup remains although its target is hidden
  target.Owner().SetActive(true);
  resize(1280);
  ASSERT_EQ(Popup("TutorialFrame"), frame.Get());  // must be the same object, because others may listen to its buttons
  EXPECT_EQ(Popup("TutorialFrame")->LocalPosition().XY(), Vector2(540, -270));
  EXPECT_EQ(Popup("TutorialFrame")->Rect()->Size(), Vector2(100, 60));
  action->CleanUp();
  EXPECT_FALSE(Popup("TutorialFrame"));
}

// A screen is laid out in the frame in which it is shown. A popup that is placed before the layout would point to the
// wrong position.
TEST_F(TutorialPopupsTest, FollowsTargetDuringOpeningAnimation) {
  ScreenRect& target = Target("Door", {40, 50}, {80, 40});
  SceneObject& screen = *SceneObject::New("Screen", &Content());
  screen.MakeRect();
  target.Owner().SetParent(&screen, Keep::Local);
  for (const float first : {0.0f, 1.0f}) {
    target.SetAt({40, 50});
    screen.SetLocalScale({first, first, 1});
    const auto action =
        Start<PopupAction>(Of(c_frame) + R"(, "m_objectToAttachTo": "Door", "m_attachMode": "BOUNDS_CENTER")");
    for (const float scale : {first, 0.5f, 1.0f, 1.0f}) {
      screen.SetLocalScale({scale, scale, 1});
      EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::Succeeded);
      target.SetAt({100, 50});
      TestClock::Frames(1);
    }
    EXPECT_EQ(Popup("TutorialFrame")->LocalPosition().XY(), Vector2(100, 50));
    action->CleanUp();
  }
}

TEST_F(TutorialPopupsTest, PointsAtRowOfScrolledList) {
  ScreenRect& view = Target("List", {}, {100, 200});
  view.Owner().Add<ViewMask>();
  auto* list = view.Owner().Add<ScrollView>();
  ScreenRect& rows = Target("Rows", {}, {100, 1000});
  rows.Owner().SetParent(&view.Owner(), Keep::Local);
  list->SetContent(&rows);
  list->SetPosition({0, 1});
  for (const float at : {-400.0f, 0.0f}) Target("Row", {0, at}, {80, 40}).Owner().SetParent(&rows.Owner(), Keep::Local);

  const auto action =
      Start<PopupAction>(Of(c_hand) + R"(, "m_objectToAttachTo": "Row", "m_attachMode": "BOUNDS_CENTER")");
  const auto hand = [&] {
    for (int i = 0; i < 8; ++i) {
      TestClock::Frames(1);
      action->CheckResult(nullptr);
    }
    TestClock::Frames(1);
    return TestScreen(Popup("TutorialHand")).IsShown("Picture") ? Popup("TutorialHand")->LocalPosition().y : -1000;
  };
  EXPECT_EQ(hand(), 0);  // has scrolled to the row
  EXPECT_EQ(list->Position().y, 0);
  list->SetPosition({0, 0.05f});
  EXPECT_EQ(hand(), -40);
  list->SetPosition({0, 1});
  EXPECT_EQ(hand(), -1000);
  list->SetPosition({0, 0});
  EXPECT_EQ(hand(), 0);
  Destroy(rows.Owner().Child(0));
  list->SetPosition({0, 0.5f});
  EXPECT_EQ(hand(), 0);  // points at the next row of that name
  action->CleanUp();
}

TEST_F(TutorialPopupsTest, DialogWaitsForTap) {
  const char* c_bubble =
      R"("m_popupTID": 7033001, "m_text": {"m_localizationSection": "Screens", "m_localizationKey": "WaitingForInternet"},
      "m_speakerName": {"m_localizationSection": "HUD", "m_localizationKey": "Shop"}, "m_fadeTrigger": "tFade")";
  for (const char* way : {"", R"(, "m_flip": true, "m_attachMode": "ALIGN_BOTTOMRIGHT")", R"(, "m_aboveUnit": true)"}) {
    SCOPED_TRACE(way);
    const bool isAbove = std::string(way).find("above") != std::string::npos;
    const auto action = Start<DialogPopupAction>(std::string(c_bubble) + way + R"(, "m_waitForClose": true)");
    ASSERT_TRUE(Popup("TutorialDialogPopup"));
    const TestScreen bubble(Popup("TutorialDialogPopup"));
    TestClock::Frames(10, 0.1f);
    const std::string panel = isAbove ? "SpeechAbove" : "Speech";
    EXPECT_NE(bubble.Text(panel + "/Text"), "");
    EXPECT_EQ(bubble.IsShown("NextLeft"), !isAbove && std::string(way) != "");
    EXPECT_EQ(bubble.IsShown("NextRight"), std::string(way) == "");
    EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::InProgress);
    bubble.Press(panel);
    EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::Succeeded);
    EXPECT_TRUE(bubble.IsOpen());  // until the action is cleaned up
    action->CleanUp();
    TestClock::Frames(10, 0.1f);
    EXPECT_FALSE(bubble.IsOpen());
  }
  EXPECT_EQ(Start<DialogPopupAction>(c_bubble)->CheckResult(nullptr), StatefulAction::Succeeded);
}

TEST_F(TutorialPopupsTest, DialogCanBeClosedAfterReactivation) {
  const TestScreen bubble = game.Open("TutorialDialogPopup");
  const auto text = New<LocalizationText>("Screens", "WaitingForInternet");
  bubble.Get<TutorialDialogPopup>()->InitDialog(text, nullptr, 0, true, nullptr, 3);
  TestClock::Frames(10, 0.1f);
  bubble.Top()->SetActive(false);
  TestClock::Frames(40, 0.1f);
  bubble.Top()->SetActive(true);
  TestClock::Frames(40, 0.1f);
  InputManager::OnInputEvent.Raise(InputType::TouchUp);
  TestClock::Frames(2);
  EXPECT_FALSE(bubble.IsOpen());
}

TEST_F(TutorialPopupsTest, HidesBelowLaterWindow) {
  const auto remark =
      Start<PopupAction>(R"("m_popupTID": 7033009, "m_attachMode": "ALIGN_TOP", "m_positionOffset": [0, -56])");
  const auto letter = Start<PopupAction>(R"("m_popupTID": 7033001, "m_attachMode": "ALIGN_BOTTOMLEFT")");
  const auto hand = Start<PopupAction>(
      Of(c_hand) + R"(, "m_attachMode": "ALIGN_BOTTOM", "m_positionOffset": [0, 90], "m_rotation": 160)");
  const auto shown = [this] {
    return std::vector{TestScreen(Popup("Aside")).IsShown("Bubble"),
                       TestScreen(Popup("TutorialDialogPopup")).IsShown("Speech"),
                       TestScreen(Popup("TutorialHand")).IsShown("Picture")};
  };
  TestClock::Frames(2);
  EXPECT_EQ(shown(), std::vector(3, true));
  const TestScreen window = game.Open("QuestPanel");
  game.Input().GiveFocus(window.Get<QuestPanel>());
  TestClock::Frames(2);
  EXPECT_EQ(shown(), std::vector(3, false));
  window.Top()->SetActive(false);
  TestClock::Frames(2);
  EXPECT_EQ(shown(), std::vector(3, true));
}

TEST_F(TutorialPopupsTest, HidesBelowWindowOpenedInSameFrame) {
  const auto remark =
      Start<PopupAction>(R"("m_popupTID": 7033009, "m_attachMode": "ALIGN_TOP", "m_positionOffset": [0, -56])");
  const TestScreen window = game.Open("QuestPanel");
  game.Input().GiveFocus(window.Get<QuestPanel>());
  TestClock::Frames(2);
  EXPECT_FALSE(TestScreen(Popup("Aside")).IsShown("Bubble"));
}

TEST_F(TutorialPopupsTest, HandMovesBetweenTwoTargets) {
  ScreenRect& from = Target("From", {-100, 0}, {10, 10});
  ScreenRect& to = Target("To", {100, 50}, {10, 10});
  const std::string way = Of(c_hand) + R"(, "m_objectToAttachTo": "From", "m_endTargetName": "To")";
  const auto action = Start<MovingPopupTargetAction>(way + R"(, "m_moveTime": 1, "m_loopType": "REVERSE")");
  const Ref<SceneObject> hand = Popup("TutorialHand");
  ASSERT_TRUE(hand);
  float least = 0;
  float most = 0;
  for (int i = 0; i < 24; ++i) {
    TestClock::Frames(1);
    least = std::min(least, hand->LocalPosition().x);
    most = std::max(most, hand->LocalPosition().x);
  }
  EXPECT_EQ(least, -100);
  EXPECT_EQ(most, 100);
  EXPECT_LT(hand->LocalPosition().x, 0);  // on the way back
  from.SetAt({-100, 300});
  to.SetAt({100, 350});
  EXPECT_EQ(action->CheckResult(nullptr), StatefulAction::Succeeded);
  TestClock::Frames(1);
  EXPECT_GE(hand->LocalPosition().y, 300);
  EXPECT_EQ(Popup("TutorialHand"), hand.Get());
  action->CleanUp();

  // Without a move time the hand stays at its start, and the animation ends when the popup is removed.
  const auto still = Start<MovingPopupTargetAction>(way);
  TestClock::Frames(4);
  EXPECT_EQ(Popup("TutorialHand")->LocalPosition().x, -100);
  still->CleanUp();
  TestClock::Frames(2);
  EXPECT_EQ(Runnable::TrackedCount("MovingPopupAction.MovePopup"), 0);
}

}  // namespace qorv
