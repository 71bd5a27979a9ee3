#include "ui/base/MainUICanvas.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/content/Build.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/TurningLayout.h"
#include "engine/screen/UprightRect.h"
#include "engine/screen/UprightScale.h"
#include "engine/view/Camera.h"
#include "ui/base/layout/BackgroundExpander.h"
#include "ui/base/layout/CanvasOffset.h"
#include "ui/base/layout/LayoutEntryOrganizer.h"
#include "ui/base/layout/QorvLayoutElement.h"
#include "ui/base/layout/UIDynamicScale.h"

namespace qorv {
namespace {

struct MainUICanvasTest : testing::Test {
  void Show(int a_width, int a_height) {
    Display::SetSize(a_width, a_height);
    const Ref<SceneObject> tree =
        Build("Root")
            .With<Canvas>()
            .With<ScreenScale>({{"reference", JsonOf("[1600, 900]")}})
            .With<MainUICanvas>({{"m_contentTransform", "#Inset/ScreenRect"}, {"m_excessRatio_MaxRatio", 2.5}})
            .Child(Build("Inset")
                       .Member("rect", JsonOf(R"({"anchors": [0, 0, 1, 1], "size": [0, 0]})"))
                       .With<CanvasOffset>({{"m_isMainOffsetCanvas", true}}));
    root = SceneObject::Clone(*tree);
    canvas = root->Get<MainUICanvas>();
    TestClock::Frames(1);
  }
  static Json JsonOf(const char* a_text) { return Json::Parse(a_text); }

  TestClock clock;
  SceneObject* root = nullptr;
  MainUICanvas* canvas = nullptr;
};

TEST_F(MainUICanvasTest, MatchesHeightOnWideDisplays) {
  Show(2436, 1125);
  EXPECT_EQ(MainUICanvas::Instance(), canvas);
  EXPECT_FALSE(canvas->MatchingWidth());
  EXPECT_FLOAT_EQ(canvas->ScalingFactor, 0.8f);
  EXPECT_NEAR(canvas->ScreenSize().x, 1948.8f, 0.01f);
  EXPECT_FLOAT_EQ(canvas->ScreenSize().y, 900);
  EXPECT_NEAR(canvas->DynmaicScaleRange, 0.4708f, 0.0001f);
  SceneObject* widget = SceneObject::New("Widget", root);
  widget->Add<UIDynamicScale>();
  TestClock::Frames(1);
  EXPECT_NEAR(widget->LocalScale().x, 0.947f, 0.0005f);
}

TEST_F(MainUICanvasTest, MatchesWidthOnNarrowDisplays) {
  Show(1600, 1200);
  EXPECT_TRUE(canvas->MatchingWidth());
  EXPECT_FLOAT_EQ(canvas->DynmaicScaleRange, 1);
  EXPECT_FLOAT_EQ(canvas->HalfScreenSize().y, 450);  // half of the reference height
  Display::SetSize(1600, 900);                       // the reference size
  EXPECT_TRUE(canvas->MatchingWidth());
  Display::SetSize(4000, 1000);
  EXPECT_FLOAT_EQ(canvas->DynmaicScaleRange, 0);
}

TEST_F(MainUICanvasTest, UprightScaleEnlargesNarrowScreensInPortrait) {
  Show(800, 1200);
  const Ref<SceneObject> tree = Build("Screen")
                                    .Member("rect", JsonOf(R"({"anchors": [0, 0, 1, 1], "size": [0, 0]})"))
                                    .With<UprightScale>({{"width", 1000}});
  SceneObject* screen = SceneObject::Clone(*tree, root);
  const Ref<SceneObject> buttons =
      Build("Buttons").Member("rect", JsonOf(R"({"size": [300, 60]})")).With<UprightScale>({{"width", 1000}});
  const SceneObject* small = SceneObject::Clone(*buttons, root);
  TestClock::Frames(1);
  EXPECT_FLOAT_EQ(small->LocalScale().x, 1.6f);
  EXPECT_EQ(small->Rect()->Size(), Vector2(300, 60));
  EXPECT_FLOAT_EQ(screen->LocalScale().x, 1.6f);
  EXPECT_NEAR(screen->Rect()->Width(), 1000, 0.01f);
  EXPECT_NEAR(screen->Rect()->Height(), 1500, 0.01f);
  const Ref<SceneObject> wide =
      Build("Popup").Member("rect", JsonOf(R"({"size": [1200, 60]})")).With<UprightScale>({{"width", 1250}});
  const SceneObject* popup = SceneObject::Clone(*wide, screen);
  TestClock::Frames(1);
  EXPECT_FLOAT_EQ(popup->LocalScale().x, 0.8f) << "it fits into the other";
  for (const Vector3 scale : {Vector3::Zero, Vector3::One}) {  // hidden and shown again
    screen->SetLocalScale(scale);
    TestClock::Frames(1);
    EXPECT_FLOAT_EQ(screen->LocalScale().x, 1.6f * scale.x);
  }
  Display::SetSize(1600, 900);
  TestClock::Frames(1);
  EXPECT_FLOAT_EQ(screen->LocalScale().x, 1);
  EXPECT_FLOAT_EQ(screen->Rect()->Width(), 1600);
}

TEST_F(MainUICanvasTest, UprightScaleKeepsHeightOnNearlySquareDisplays) {
  Show(1000, 1100);
  const Ref<SceneObject> tree = Build("Screen")
                                    .Member("rect", JsonOf(R"({"anchors": [0, 0, 1, 1], "size": [0, 0]})"))
                                    .With<UprightScale>({{"width", 900}});
  const SceneObject* screen = SceneObject::Clone(*tree, root);
  TestClock::Frames(1);
  EXPECT_GT(screen->LocalScale().x, 1);
  EXPECT_NEAR(screen->Rect()->Height(), 1200, 0.01f);
  EXPECT_GT(screen->Rect()->Width(), 900);
}

TEST_F(MainUICanvasTest, UprightRectFollowsLayoutGroup) {
  Show(1600, 900);
  SceneObject* row = SceneObject::New("Row", root);
  row->MakeRect().SetSizeDelta({300, 60});
  row->Add<RowLayout>()->SetAlignment(Align::MiddleCenter);
  SceneObject* button = SceneObject::New("Button", row);
  button->Add<SizeHint>()->SetPreferredWidth(100);
  button->Add<UprightRect>();
  TestClock::Frames(1);
  Display::SetSize(800, 1200);
  row->Rect()->SetSizeDelta({700, 60});
  TestClock::Frames(2);
  Display::SetSize(1600, 900);
  TestClock::Frames(2);
  EXPECT_EQ(button->LocalPosition().x, 0);
}

TEST_F(MainUICanvasTest, TurningLayoutStacksChildrenInPortrait) {
  Show(1600, 900);
  const Ref<SceneObject> tree = Build("Row")
                                    .Member("rect", JsonOf(R"({"size": [410, 610]})"))
                                    .With<UprightRect>({{"at", JsonOf("[30, 0]")}, {"size", JsonOf("[0, -200]")}})
                                    .With<TurningLayout>({{"spacing", 10}});
  SceneObject* row = SceneObject::Clone(*tree, root);
  for (const char* name : {"First", "Second"}) SceneObject::New(name, row)->MakeRect();
  TestClock::Frames(1);
  const ScreenRect& second = *row->Child(1)->Rect();
  EXPECT_EQ(second.Size(), Vector2(200, 610));
  Display::SetSize(800, 1200);
  TestClock::Frames(2);
  EXPECT_EQ(row->Rect()->Size(), Vector2(1600, 2200));
  EXPECT_EQ(row->Rect()->At(), Vector2(30, 0));
  EXPECT_EQ(second.Size(), Vector2(1600, 1095));
  Display::SetSize(1600, 900);
  TestClock::Frames(2);
  EXPECT_EQ(row->Rect()->Size(), Vector2(410, 610));
  EXPECT_EQ(second.Size(), Vector2(200, 610));
}

TEST_F(MainUICanvasTest, TurningLayoutKeepsRoomForMissingChildren) {
  Show(1600, 900);
  const Ref<SceneObject> tree = Build("Row")
                                    .Member("rect", JsonOf(R"({"size": [410, 610]})"))
                                    .With<TurningLayout>({{"spacing", 10}, {"columns", 2}});
  SceneObject* row = SceneObject::Clone(*tree, root);
  const ScreenRect& only = SceneObject::New("Only", row)->MakeRect();
  TestClock::Frames(1);
  EXPECT_EQ(only.Size(), Vector2(200, 610));
  Display::SetSize(800, 1200);
  row->Rect()->SetSizeDelta({410, 810});  // the screen's own layout does this, too
  TestClock::Frames(2);
  EXPECT_EQ(only.Size(), Vector2(410, 400));
}

TEST_F(MainUICanvasTest, TurningRowLayoutBecomesColumnInPortrait) {
  Show(1600, 900);
  const Ref<SceneObject> tree =
      Build("Row").Member("rect", JsonOf(R"({"size": [600, 600]})")).With<RowLayout>({{"turns", true}});
  SceneObject* row = SceneObject::Clone(*tree, root);
  for (const char* name : {"First", "Second"}) {
    SceneObject* cell = SceneObject::New(name, row);
    cell->MakeRect();
    auto* hint = cell->Add<SizeHint>();
    hint->SetPreferredWidth(100);
    hint->SetPreferredHeight(50);
  }
  TestClock::Frames(1);
  const ScreenRect& second = *row->Child(1)->Rect();
  EXPECT_EQ(second.Lower(), Vector2(100, -50));
  Display::SetSize(800, 1200);
  row->Rect()->SetSizeDelta({500, 700});  // the screen's own layout does this, too
  TestClock::Frames(2);
  EXPECT_EQ(second.Lower(), Vector2(0, -100));
}

TEST_F(MainUICanvasTest, ConvertsWorldPositionsToCanvas) {
  Show(1600, 900);
  SceneObject* eye = SceneObject::New("Eye");
  eye->Add<Camera>()->main = true;
  TestClock::Frames(1);
  const Vector3 middle = canvas->WorldToCanvas({0, 0, 10});
  EXPECT_NEAR(middle.x, 0, 0.01f);
  EXPECT_NEAR(middle.y, 0, 0.01f);
  EXPECT_GT(canvas->WorldPointsToScreenDelta({0, 0, 10}, {1, 0, 10}).x, 10);
  EXPECT_EQ(canvas->CorrectedScreen2DPoint({100, 50}, true), Vector2(100, 50));
}

TEST_F(MainUICanvasTest, MovesPartsOfScaledScreensWithFinger) {
  Show(640, 1136);
  SceneObject* screen = SceneObject::New("Screen", root);
  screen->SetLocalScale({1.3f, 1.3f, 1});
  ScreenRect& card = SceneObject::New("Card", screen)->MakeRect();
  TestClock::Frames(1);
  const Vector3 before = card.Owner().Position();
  canvas->MoveByPixels(card, {100, 50});
  EXPECT_LT(Distance(card.Owner().Position(), before + Vector3(100, 50, 0)), 0.01f);
}

TEST_F(MainUICanvasTest, BackgroundExpanderReachesDisplayEdges) {
  Show(1600, 900);
  canvas->GetCanvasOffset()->SetPadding({44, 20, 0, 10});
  SceneObject* back = SceneObject::New("Back", &canvas->OffsetTransform()->Owner());
  back->MakeRect().SetAnchors({}, Vector2::One);
  BackgroundExpander* expander = back->Add<BackgroundExpander>();
  TestClock::Frames(1);
  EXPECT_EQ(expander->Place().Lower(), Vector2(-46, -12));
  EXPECT_EQ(expander->Place().Upper(), Vector2(22, 2));
}

TEST_F(MainUICanvasTest, LimitsLayoutElementToMaximumSize) {
  SceneObject* object = SceneObject::New("Element");
  object->MakeRect().SetSizeDelta({100, 400});
  auto* element = object->Add<QorvLayoutElement>();
  element->maxHeight = 300;
  element->UpdateMaxSizes();
  EXPECT_FLOAT_EQ(element->PreferredHeight(), 300);
  EXPECT_FLOAT_EQ(element->PreferredWidth(), -1);
  SceneObject::New("Child", object)->MakeRect().SetSizeDelta({50, 200});
  element->UpdateMaxSizes();
  EXPECT_FLOAT_EQ(element->PreferredHeight(), -1);
}

TEST_F(MainUICanvasTest, DistributesEntriesOverRows) {
  const Ref<SceneObject> row = Build("Row").Id(77).Register();
  struct Case {
    int perRow, threshold;
    std::vector<int> rows;
  };
  for (const Case& wanted : {Case{3, 0, {3, 3, 1}}, Case{3, 8, {2, 2, 2, 1}}, Case{1, 8, {1, 1, 1, 1, 1, 1, 1}}}) {
    const Ref<SceneObject> tree = Build("Organizer")
                                      .With<LayoutEntryOrganizer>({{"m_layoutUITID", 77},
                                                                   {"m_constraintCount", wanted.perRow},
                                                                   {"m_constraintThreshold", wanted.threshold}});
    SceneObject* object = SceneObject::Clone(*tree);
    std::vector<Component*> entries;
    for (int i = 0; i < 7; ++i) entries.push_back(SceneObject::New("Entry")->Add<UIDynamicScale>());
    object->Get<LayoutEntryOrganizer>()->Init(entries);
    std::vector<int> rows;
    for (int i = 0; i < object->ChildCount(); ++i) rows.push_back(object->Child(i)->ChildCount());
    EXPECT_EQ(rows, wanted.rows);
  }
}

}  // namespace
}  // namespace qorv
