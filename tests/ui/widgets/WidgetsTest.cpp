// Tests of lists, grids and counters, built from stock templates and operated by touch input.
#include <gmock/gmock.h>

#include "assets/AssetFactory.h"
#include "engine/content/Build.h"
#include "engine/content/Content.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "tests/support/TestScreens.h"
#include "ui/widgets/Counter.h"
#include "ui/widgets/RowList.h"

namespace qorv {

namespace {

using testing::ElementsAre;

struct WidgetsTest : testing::Test {
  WidgetsTest() {
    Content::SetFolder("content");
    Display::SetSize(1136, 640);
    AssetFactory::Instance();  // loads the texts
    canvas = SceneObject::New("Canvas")->Add<Canvas>();
  }

  SceneObject* Put(const char* a_tree, Vector2 a_at = {}) {
    SceneObject* made = SceneObject::Clone(*Content::Load<SceneObject>(a_tree), &canvas->Owner());
    made->Rect()->SetAt(a_at);
    TestClock::Frames(2);
    return made;
  }
  static void Finger(Vector2 a_from, Vector2 a_to, float a_rest = 0) {
    Input::FingerDown(1, a_from);
    for (float rested = -0.02f; rested < a_rest; rested += 0.02f) TestClock::Frames(1, 0.02f);
    for (int i = 1; i <= 10; ++i) {
      Input::FingerMove(1, Lerp(a_from, a_to, static_cast<float>(i) / 10));
      TestClock::Frames(1, 0.02f);
    }
  }
  static void Lift(Vector2 a_at) {
    Input::FingerUp(1, a_at);
    TestClock::Frames(2, 0.02f);
  }
  static Vector2 MiddleOf(const SceneObject& a_object) {
    const auto corners = a_object.Rect()->Corners();
    return ((corners[0] + corners[2]) * 0.5f).XY();
  }

  TestClock clock;
  Canvas* canvas;
};

// --- RowList ---

struct RowListTest : WidgetsTest {
  RowListTest() : list(Put("Stock/List")->Get<RowList>()), view(list->Get<ScrollView>()) {
    list->SetRow(Build("Row").With<Picture>().With<Button>().Child(Build("Text").With<Label>()).Make());
    list->onMade.Add(nullptr, [this](SceneObject* a_row) {
      ++made;
      a_row->Get<Button>()->onClick.Add(nullptr, [this, a_row] { pressed.push_back(list->IndexOf(*a_row)); });
    });
  }
  void Fill(size_t a_count, const std::string& a_text = "Row ") {
    list->Fill(a_count, [a_text](SceneObject& a_row, int a_index) {
      a_row.GetInChildren<Label>()->SetText(a_text + std::to_string(a_index));
    });
    TestClock::Frames(1);
  }
  std::string TextUnder(Vector2 a_at) const {
    std::vector<Visual*> hits;
    Pointers::HitAll(a_at, hits);
    for (Visual* hit : hits) {
      if (const Label* label = As<Label>(hit)) return label->Text();
    }
    return "";
  }

  RowList* list;
  ScrollView* view;
  int made = 0;
  std::vector<int> pressed;
};

TEST_F(RowListTest, CreatesOnlyVisibleRows) {
  view->Content()->Owner().Get<ColumnLayout>()->SetSpacing(0);
  Fill(1000);
  const int atFirst = made;
  EXPECT_LE(atFirst, 5);
  const Vector2 middle = MiddleOf(list->Owner());
  Finger(middle, middle + Vector2(0, 140));
  Lift(middle + Vector2(0, 140));
  for (int i = 0; i < 200 && view->Velocity() != Vector2(); ++i) {
    TestClock::Frames(1, 0.02f);
    for (const float up : {-130.0f, 0.0f, 130.0f}) ASSERT_NE(TextUnder(middle + Vector2(30, up)), "") << i;
  }
  view->SetPositionY(0);
  TestClock::Frames(2);
  EXPECT_TRUE(list->Row(999));
  EXPECT_FALSE(list->Row(0));
  EXPECT_LE(made, atFirst + 2);
  Finger(middle, middle);
  Lift(middle);
  ASSERT_EQ(pressed.size(), 1u);
  EXPECT_EQ("Row " + std::to_string(pressed[0]), TextUnder(middle));
}

TEST_F(RowListTest, FillKeepsScrollPosition) {
  Fill(100);
  list->ScrollTo(60);
  TestClock::Frames(1);
  const float at = view->Content()->At().y;
  EXPECT_GT(at, 1000);
  Fill(90, "New ");
  EXPECT_EQ(view->Content()->At().y, at);
  EXPECT_EQ(list->Row(60)->GetInChildren<Label>()->Text(), "New 60");
  // If the list became shorter, its end is visible immediately.
  Fill(20);
  EXPECT_TRUE(list->Row(19));
  EXPECT_EQ(view->Position().y, 0);
  Fill(2);
  EXPECT_TRUE(list->Row(0));
  EXPECT_TRUE(list->Row(1));
}

TEST_F(RowListTest, ShowsPlaceholderWithoutRecords) {
  Fill(0);
  EXPECT_EQ(TestScreen(list).Text("Nothing"), "There is nothing here yet.");
  Fill(3);
  EXPECT_FALSE(TestScreen(list).IsShown("Nothing"));
}

TEST_F(RowListTest, IgnoresTapThatBeganBeforeFill) {
  Fill(3);
  const Vector2 at = MiddleOf(*list->Row(0));
  Input::FingerDown(1, at);
  TestClock::Frames(1);
  Fill(3);  // replaces the records
  Lift(at);
  EXPECT_THAT(pressed, ElementsAre());
  TestClock::Frames(1, 0.5f);  // taps on newly shown rows are ignored for a moment
  Input::FingerDown(1, at);
  TestClock::Frames(1);
  list->Refresh();  // keeps the records
  Lift(at);
  EXPECT_THAT(pressed, ElementsAre(0));
}

TEST_F(RowListTest, GridFitsColumnsToWidth) {
  SceneObject* object = Put("Stock/Grid");
  RowList* grid = object->Get<RowList>();
  grid->SetRow(Content::Load<SceneObject>("Stock/Card"));
  grid->Fill(30, [](SceneObject&, int) {});
  TestClock::Frames(1);
  const auto columns = [&] {
    int count = 1;
    while (grid->Row(count) && MiddleOf(*grid->Row(count)).y == MiddleOf(*grid->Row(0)).y) ++count;
    return count;
  };
  EXPECT_EQ(columns(), 3);
  EXPECT_NEAR(MiddleOf(*grid->Row(1)).x, MiddleOf(*object).x, 10) << "in the middle, beside the bar";
  object->Rect()->SetSize(Axis::Horizontal, 800);
  TestClock::Frames(1);
  EXPECT_EQ(columns(), 5);
}

TEST_F(RowListTest, GridKeepsPlaceWhenDisplayRotates) {
  SceneObject* object = Put("Stock/Grid");
  object->Rect()->SetAnchors({0, 0}, {1, 1});
  object->Rect()->SetSizeDelta({-100, -100});
  RowList* grid = object->Get<RowList>();
  grid->SetRow(Content::Load<SceneObject>("Stock/Card"));
  grid->Fill(100, [](SceneObject&, int) {});
  for (const int seen : {50, 99}) {
    grid->CenterOn(seen);
    for (const int width : {640, 1136, 640, 1136}) {  // 4 and 7 columns
      Display::SetSize(width, 1776 - width);
      TestClock::Frames(5);
      EXPECT_TRUE(grid->Row(seen)) << seen << " at " << width;
    }
  }
}

// --- Counter ---

TEST_F(WidgetsTest, CounterRunsToItsValue) {
  SceneObject* object = SceneObject::New("Gold", &canvas->Owner());
  Label* label = object->Add<Label>();
  auto* counter = object->Add<Counter>();
  int ends = 0;
  counter->onEnd.Add(nullptr, [&] { ++ends; });
  counter->Run(0, 1250000);
  TestClock::Frames(2);
  EXPECT_NE(label->Text(), "0");
  EXPECT_NE(label->Text(), "1,250,000");
  TestClock::Frames(10);
  EXPECT_EQ(label->Text(), "1,250,000");
  EXPECT_EQ(ends, 1);
  // A tap or hiding the object ends the run.
  counter->RunTo(7);
  Finger({568, 320}, {568, 320});
  Lift({568, 320});
  EXPECT_EQ(label->Text(), "7");
  counter->RunTo(100);
  object->SetActive(false);
  EXPECT_EQ(label->Text(), "100");
  counter->RunTo(5);
  EXPECT_EQ(label->Text(), "5");
  EXPECT_EQ(ends, 4);
}

}  // namespace
}  // namespace qorv
