#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layout.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/SizeHint.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Counts the calls of OnRectChanged.
class SizeListener : public Component {
  QORV_TYPE(SizeListener, Component)
 public:
  void OnRectChanged() override { ++told; }
  int told = 0;
};
QORV_DESCRIBE(SizeListener) {}

// Requires a height of 300 as soon as it is higher than that.
class LowHint : public SizeHint {
  QORV_TYPE(LowHint, SizeHint)
 public:
  RequiredSize MeasureHeight() override {
    Shrink();
    return SizeHint::MeasureHeight();
  }

 protected:
  void OnResized(bool, bool) override { Shrink(); }

 private:
  void Shrink() {
    if (PreferredHeight() < 0 && Place().Height() > 300) SetPreferredHeight(300);
  }
};
QORV_DESCRIBE(LowHint) {}

// Records the width of its rectangle in each hook, and adds a sibling at the end of the first frame.
class WidthLog : public Component {
  QORV_TYPE(WidthLog, Component)
 public:
  void OnStarted() override {
    Note();
    Start(AddSiblingCR());
  }
  void OnFrame() override { Note(); }
  void Note() { widths.push_back(Owner().Rect()->Width()); }
  Routine AddSiblingCR() {
    co_await EndOfFrame();
    Note();
    SceneObject::New("Sibling", Owner().Parent())->Add<SizeHint>()->SetPreferredWidth(30);
  }
  static inline std::vector<float> widths;
};
QORV_DESCRIBE(WidthLog) {}

namespace {

using testing::ElementsAre;
using testing::FloatNear;

constexpr float c_near = 0.001f;

ScreenRect& NewRect(const char* a_name, SceneObject* a_parent = nullptr) {
  return SceneObject::New(a_name, a_parent)->MakeRect();
}

// Adds a child with the given required width.
ScreenRect& Wanting(SceneObject& a_parent, float a_minimum, float a_preferred, float a_flexible = -1) {
  ScreenRect& rect = NewRect("Child", &a_parent);
  SizeHint* hint = rect.Owner().Add<SizeHint>();
  hint->SetMinimumWidth(a_minimum);
  hint->SetPreferredWidth(a_preferred);
  hint->SetFlexibleWidth(a_flexible);
  return rect;
}

std::vector<float> Widths(const SceneObject& a_parent) {
  std::vector<float> widths;
  for (int i = 0; i < a_parent.ChildCount(); ++i) widths.push_back(a_parent.Child(i)->Rect()->Width());
  return widths;
}

// Returns the distances of each child from the left and the upper edge of the parent.
std::vector<std::pair<float, float>> Places(const SceneObject& a_parent) {
  std::vector<std::pair<float, float>> places;
  const Rect parent = a_parent.Rect()->Area();
  for (int i = 0; i < a_parent.ChildCount(); ++i) {
    const ScreenRect& child = *a_parent.Child(i)->Rect();
    const Vector2 at = child.Owner().LocalPosition().XY();
    places.emplace_back(at.x + child.Area().x - parent.x, parent.Max().y - at.y - child.Area().Max().y);
  }
  return places;
}

Canvas& NewCanvas(float a_match = 0) {
  SceneObject* object = SceneObject::New("Canvas");
  ScreenScale* scale = object->Add<ScreenScale>();
  scale->SetReference({1136, 640});
  scale->SetMatch(a_match);
  return *object->Add<Canvas>();
}

TEST(ScreenRectTest, CalculatesSizeFromAnchors) {
  ScreenRect& parent = NewRect("Parent");
  parent.SetSizeDelta({200, 100});
  ScreenRect& child = NewRect("Child", &parent.Owner());
  child.SetAnchors({0, 0}, {1, 0.5f});
  child.SetOffsets({10, 20}, {-30, 5});
  EXPECT_EQ(child.Size(), Vector2(160, 35));
  EXPECT_EQ(child.SizeDelta(), Vector2(-40, -15));
  EXPECT_EQ(child.At(), Vector2(-10, 12.5f));  // lower + sizeDelta * pivot

  child.SetPivot({0, 1});
  EXPECT_EQ(child.At(), Vector2(-10, 12.5f));
  EXPECT_EQ(child.SizeDelta(), Vector2(-40, -15));
  child.SetAnchors({0, 0}, {0, 0});
  EXPECT_EQ(child.Size(), Vector2(-40, -15));

  child.SetAnchors({0.5f, 0.5f}, {1, 1});
  child.SetSize(Axis::Horizontal, 70);
  EXPECT_EQ(child.Width(), 70);
  EXPECT_EQ(child.SizeDelta().x, -30);
  EXPECT_EQ(child.AnchorMax(), Vector2(1, 1));

  child.SetAtX(733.5001f);
  EXPECT_EQ(child.At(), Vector2(733.5001f, 12.5f));

  child.SetAnchors({0.25f, 0.25f}, {0.25f, 0.25f});
  child.Owner().SetLocalPosition({7, 8, 9});
  EXPECT_EQ(child.At(), Vector2(57, 33));  // the anchor is at (-50, -25) from the parent's pivot
  parent.SetSizeDelta({400, 100});
  EXPECT_EQ(child.Owner().LocalPosition(), Vector3(-43, 8, 9));
}

TEST(ScreenRectTest, KeepsLocalOrWorldPlacementForNewParent) {
  ScreenRect& one = NewRect("One");
  one.SetSizeDelta({200, 200});
  ScreenRect& other = NewRect("Other");
  other.SetSizeDelta({100, 100});
  other.SetAt({1000, 0});
  ScreenRect& child = NewRect("Child", &one.Owner());
  child.SetAnchors({0, 0}, {1, 1});
  child.SetSizeDelta({-20, -20});
  child.SetAt({5, 0});
  child.Owner().SetParent(&other.Owner(), Keep::Local);
  EXPECT_EQ(child.Size(), Vector2(80, 80));
  EXPECT_EQ(child.Owner().Position(), Vector3(1005, 0, 0));
  child.Owner().SetParent(&one.Owner(), Keep::World);
  EXPECT_EQ(child.Owner().Position(), Vector3(1005, 0, 0));
  EXPECT_EQ(child.At(), Vector2(1005, 0));
  // The size is the same after changing the parent back.
  EXPECT_EQ(child.Size(), Vector2(80, 80));
  child.Owner().SetParent(&other.Owner(), Keep::Local);
  child.SetAt({0, 0});
  EXPECT_EQ(child.Size(), Vector2(80, 80));
  EXPECT_EQ(child.Owner().Position(), Vector3(1000, 0, 0));
}

TEST(ScreenRectTest, StartsAtItsAnchors) {
  ScreenRect& panel = NewRect("Panel");
  panel.SetPivot({1, 0.5f});
  ScreenRect& child = NewRect("Child", &panel.Owner());
  EXPECT_EQ(child.At(), Vector2(0, 0));
  EXPECT_EQ(child.Owner().LocalPosition(), Vector3(-50, 0, 0));
}

TEST(CanvasTest, ReturnsCornersInDisplayPixels) {
  Display::SetSize(1920, 1080);
  Canvas& canvas = NewCanvas();
  EXPECT_EQ(canvas.Place().Width(), 1136);
  EXPECT_FLOAT_EQ(canvas.Place().Height(), 639);

  ScreenRect& rect = NewRect("Panel", &canvas.Owner());
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetOffsets({10, 20}, {-10, -20});
  EXPECT_FLOAT_EQ(rect.Width(), 1116);
  EXPECT_FLOAT_EQ(rect.Height(), 599);
  const auto corners = rect.Corners();
  EXPECT_NEAR(corners[0].x, 16.9f, 0.05f);
  EXPECT_NEAR(corners[0].y, 33.8f, 0.05f);
  EXPECT_NEAR(corners[2].x, 1903.1f, 0.05f);
  EXPECT_NEAR(corners[2].y, 1046.2f, 0.05f);
  EXPECT_EQ(corners[1].x, corners[0].x);
  EXPECT_EQ(corners[1].y, corners[2].y);

  Vector2 local;
  EXPECT_TRUE(Canvas::ScreenToLocal(rect, {960, 540}, nullptr, local));
  EXPECT_NEAR(local.Magnitude(), 0, c_near);
  rect.Owner().SetLocalScale({2, 2, 0});  // lists are scaled like this, without depth
  EXPECT_TRUE(Canvas::ScreenToLocal(rect, {1130, 540}, nullptr, local));
  EXPECT_NEAR(local.x, 170 / 1.690141f / 2, 0.01f);
  rect.Owner().SetLocalScale(Vector3::One);

  Display::SetSize(1080, 1920);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(Display::Facts().orientation, Orientation::Portrait);
  EXPECT_FLOAT_EQ(rect.Width(), 1116);
  EXPECT_NEAR(rect.Height(), 1920 * 1136 / 1080.0f - 40, c_near);
}

TEST(CanvasTest, KeepsReferenceHeight) {
  Display::SetSize(2000, 1000);
  Canvas& canvas = NewCanvas();
  canvas.Get<ScreenScale>()->SetMatch(1);
  EXPECT_EQ(canvas.Place().Size(), Vector2(1280, 640));
}

TEST(CanvasTest, ScalesDownToSmallestSize) {
  Canvas& canvas = NewCanvas(0.5f);
  canvas.Get<ScreenScale>()->SetSmallest({900, 500});
  Display::SetSize(1136, 640);
  EXPECT_EQ(canvas.Place().Size(), Vector2(1136, 640));
  Display::SetSize(640, 1136);
  EXPECT_NEAR(canvas.Place().Width(), 900, 1e-3f);
  EXPECT_NEAR(canvas.Place().Height(), 900 * 1136 / 640.0f, 1e-3f);
  EXPECT_NEAR(canvas.Density(), 640 / 900.0f, 1e-5f);
  Display::SetSize(3000, 600);
  EXPECT_NEAR(canvas.Place().Height(), 500, 1e-3f);
}

TEST(CanvasTest, FollowsItsCamera) {
  Display::SetSize(1920, 1080);
  Camera* camera = SceneObject::New("Eye")->Add<Camera>();
  Canvas& canvas = NewCanvas();
  canvas.SetCamera(camera);
  canvas.SetDistance(5);
  camera->Owner().SetPosition({10, 2, -3});
  camera->Owner().SetAngles({20, 70, 0});
  FrameLoop::Step(0.1f);
  EXPECT_EQ(canvas.Place().Width(), 1136);
  const auto corners = canvas.Place().Corners();
  const Vector3 low = camera->WorldToPixel(corners[0]);
  const Vector3 high = camera->WorldToPixel(corners[2]);
  EXPECT_NEAR(low.x, 0, 0.1f);
  EXPECT_NEAR(low.y, 0, 0.1f);
  EXPECT_NEAR(high.x, 1920, 0.1f);
  EXPECT_NEAR(high.y, 1080, 0.1f);

  ScreenRect& panel = NewRect("Panel", &canvas.Owner());
  panel.SetAt({100, 50});
  Vector2 local;
  EXPECT_TRUE(Canvas::WorldToLocal(panel, panel.Owner().PointToWorld({7, 8, 0}), camera, camera, local));
  EXPECT_NEAR(local.x, 7, 0.01f);
  EXPECT_NEAR(local.y, 8, 0.01f);
  camera->Owner().SetAngles({20, 250, 0});
  EXPECT_FALSE(Canvas::ScreenToLocal(panel, {960, 540}, camera, local));
  EXPECT_EQ(local, Vector2());
}

TEST(LineLayoutTest, GrowsChildrenEvenlyFromMinimumToPreferred) {
  ScreenRect& row = NewRect("Row");
  row.SetSizeDelta({300, 100});
  RowLayout* layout = row.Owner().Add<RowLayout>();
  layout->SetPadding({.left = 10, .right = 10, .top = 10, .bottom = 10});
  layout->SetSpacing(5);
  Wanting(row.Owner(), 50, 100);
  ScreenRect& second = Wanting(row.Owner(), 50, 100);
  Wanting(row.Owner(), 50, 200);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(Widths(row.Owner()), ElementsAre(FloatNear(74, c_near), FloatNear(74, c_near), FloatNear(122, c_near)));

  second.Owner().SetActive(false);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(Widths(row.Owner()), ElementsAre(FloatNear(93.75f, c_near), testing::_, FloatNear(181.25f, c_near)));

  second.Owner().SetActive(true);
  second.Owner().Get<SizeHint>()->SetIgnoresLayout(true);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(Widths(row.Owner()), ElementsAre(FloatNear(93.75f, c_near), testing::_, FloatNear(181.25f, c_near)));
}

TEST(LineLayoutTest, DistributesRemainingSpace) {
  ScreenRect& row = NewRect("Row");
  row.SetSizeDelta({400, 100});
  RowLayout* layout = row.Owner().Add<RowLayout>();
  ScreenRect& first = Wanting(row.Owner(), 0, 100, 1);
  ScreenRect& second = Wanting(row.Owner(), 0, 100, 3);
  Layout::RebuildNow(row);
  EXPECT_THAT(Widths(row.Owner()), ElementsAre(150, 250));

  first.Owner().Get<SizeHint>()->SetFlexibleWidth(-1);
  second.Owner().Get<SizeHint>()->SetFlexibleWidth(-1);
  first.Owner().Get<SizeHint>()->SetPreferredHeight(40);
  layout->SetAlignment(Align::LowerRight);
  Layout::RebuildNow(row);
  EXPECT_THAT(Places(row.Owner()), ElementsAre(testing::Pair(200, 60), testing::Pair(300, 100)));

  layout->SetDrivesWidth(false);
  layout->SetAlignment(Align::MiddleCenter);
  second.SetSize(Axis::Horizontal, 60);
  Layout::RebuildNow(row);
  EXPECT_THAT(Widths(row.Owner()), ElementsAre(100, 60));
  EXPECT_THAT(Places(row.Owner()), ElementsAre(testing::Pair(120, 30), testing::Pair(220, 50)));
}

TEST(CellLayoutTest, ArrangesCellsWithFixedOrFreeCount) {
  const struct {
    CellCount fixed;
    int count;
    bool columnsFirst;
    std::pair<float, float> last;  // position of the last of seven cells
  } cases[] = {
      {CellCount::Columns, 3, false, {0, 120}}, {CellCount::Columns, 6, false, {0, 60}},
      {CellCount::Rows, 2, true, {180, 0}},     {CellCount::Free, 0, false, {120, 60}},  // four fit into the width
      {CellCount::Free, 0, true, {120, 0}},                                              // three fit into the height
  };
  ScreenRect& grid = NewRect("Grid");
  grid.SetSizeDelta({240, 190});
  CellLayout* layout = grid.Owner().Add<CellLayout>();
  layout->SetCellSize({50, 50});
  layout->SetSpacing({10, 10});
  for (int i = 0; i < 7; ++i) NewRect("Cell", &grid.Owner());
  for (const auto& [fixed, count, columnsFirst, last] : cases) {
    layout->SetFixed(fixed, count);
    layout->SetColumnsFirst(columnsFirst);
    FrameLoop::Step(0.1f);
    EXPECT_EQ(Places(grid.Owner()).back(), last);
    EXPECT_EQ(grid.Owner().Child(6)->Rect()->Size(), Vector2(50, 50));
  }
}

TEST(FitToContentTest, UsesHeightOfLabelLines) {
  ScreenRect& column = NewRect("Column");
  column.SetSizeDelta({200, 10});
  column.Owner().Add<ColumnLayout>();
  FitToContent* fitter = column.Owner().Add<FitToContent>();
  fitter->SetHeight(Fit::Preferred);
  Label* label = SceneObject::New("Label", &column.Owner())->Add<Label>();
  label->SetText("Forty letters, and a <color= that is open");
  FrameLoop::Step(0.1f);

  ASSERT_GT(label->Lines().size(), 1u);
  EXPECT_EQ(column.Height(), label->Height());
  EXPECT_EQ(column.Width(), 200);
  EXPECT_EQ(label->VertexCount(), 4 * 41);
  const Rect area = label->Place().Area();
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(area.Contains(label->Vertices()[static_cast<size_t>(4 * 12 + i)].at.XY()));
  }
  const auto& open = label->Vertices();  // the "<" is drawn as text
  EXPECT_GT(open[4 * 21 + 2].at.x, open[4 * 21].at.x);

  // A size that is set by code remains until the fitter is enabled again.
  fitter->SetEnabled(false);
  column.SetSize(Axis::Vertical, 500);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), 500);
  fitter->SetEnabled(true);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), label->Height());
}

TEST(FitToContentTest, RespectsLargestSize) {
  ScreenRect& window = NewRect("Window");
  window.SetSizeDelta({200, 10});
  window.Owner().Add<ColumnLayout>();
  FitToContent* fitter = window.Owner().Add<FitToContent>();
  fitter->SetHeight(Fit::Preferred);
  fitter->SetLargest(Axis::Vertical, 300);
  Label* label = SceneObject::New("Label", &window.Owner())->Add<Label>();
  SizeHint* button = SceneObject::New("Button", &window.Owner())->Add<SizeHint>();
  button->SetMinimumHeight(50);
  label->SetText("Short");
  FrameLoop::Step(0.1f);
  EXPECT_EQ(window.Height(), label->Height() + 50);
  for (int i = 0; i < 8; ++i) label->SetText(label->Text() + label->Text());
  FrameLoop::Step(0.1f);
  EXPECT_EQ(window.Height(), 300);
  EXPECT_EQ(label->Place().Height(), 250);
  EXPECT_EQ(button->Place().Height(), 50);
}

TEST(LayoutTest, ArrangesNestedGroupsInOneStep) {
  ScreenRect& column = NewRect("Column");
  column.SetSizeDelta({200, 10});
  column.Owner().Add<ColumnLayout>();
  column.Owner().Add<FitToContent>()->SetHeight(Fit::Preferred);
  std::vector<Label*> labels;
  std::vector<SizeListener*> listeners;
  for (int i = 0; i < 3; ++i) {
    ScreenRect& row = NewRect("Row", &column.Owner());
    row.Owner().Add<RowLayout>();
    listeners.push_back(row.Owner().Add<SizeListener>());
    labels.push_back(SceneObject::New("Label", &row.Owner())->Add<Label>());
    labels.back()->SetText("x");
  }
  FrameLoop::Step(0.1f);
  const float line = labels[0]->Height();
  EXPECT_EQ(column.Height(), 3 * line);
  for (SizeListener* listener : listeners) listener->told = 0;

  labels[1]->SetText("several words that need more than one line");
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), 2 * line + labels[1]->Height());
  EXPECT_EQ(Places(column.Owner())[2].second, line + labels[1]->Height());
  EXPECT_EQ(listeners[0]->told, 0);
  EXPECT_EQ(listeners[1]->told, 1);
  EXPECT_EQ(listeners[2]->told, 0);

  labels[1]->SetText("several words that need more than one line");
  FrameLoop::Step(0.1f);
  EXPECT_EQ(listeners[1]->told, 1);
}

TEST(LayoutTest, ArrangesNewScreensBeforeDrawing) {
  ScreenRect* child = nullptr;
  float drawn = 0;
  FrameLoop::Register(FrameLoop::Phase::Animators, [&] {
    if (child) return;
    ScreenRect& row = NewRect("Row");
    row.SetSizeDelta({130, 10});
    row.Owner().Add<RowLayout>();
    child = &Wanting(row.Owner(), 0, 200);
    child->Owner().Add<WidthLog>();
  });
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] { drawn = child->Width(); });
  FrameLoop::Step(0.1f);
  EXPECT_FLOAT_EQ(drawn, 200 * 130 / 230.0f);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(WidthLog::widths, ElementsAre(100, 130, drawn));
}

TEST(LayoutTest, AllowsHintChangesDuringLayout) {
  ScreenRect& column = NewRect("Column");
  column.SetSizeDelta({100, 1000});
  column.Owner().Add<ColumnLayout>();
  ScreenRect& high = NewRect("High", &column.Owner());
  high.SetSizeDelta({100, 400});
  high.Owner().Add<LowHint>();
  ScreenRect& filled = NewRect("Filled", &column.Owner());
  filled.Owner().Add<LowHint>();
  filled.Owner().Add<ColumnLayout>();
  NewRect("Content", &filled.Owner()).Owner().Add<SizeHint>()->SetPreferredHeight(400);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(high.Height(), 300);
  EXPECT_EQ(filled.Height(), 300);
}

// Returns the positions and sizes of the object and everything below it.
std::vector<Rect> AllPlaces(const SceneObject& a_object) {
  std::vector<Rect> places{
      {a_object.LocalPosition().x, a_object.LocalPosition().y, a_object.Rect()->Width(), a_object.Rect()->Height()}};
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    const std::vector<Rect> below = AllPlaces(*a_object.Child(i));
    places.insert(places.end(), below.begin(), below.end());
  }
  return places;
}

// With random trees and changes, updating only what has changed must give the same result as a complete layout.
TEST(LayoutTest, PartialLayoutEqualsFullLayout) {
  std::mt19937 chance(1);
  auto below = [&](int a_end) { return static_cast<int>(chance() % static_cast<unsigned>(a_end)); };
  auto size = [&] { return static_cast<float>(below(200)); };
  const std::string words = "one sentence of several words for the labels";
  std::function<void(SceneObject&, int)> fill = [&](SceneObject& a_parent, int a_depth) {
    SceneObject& object = NewRect("Object", &a_parent).Owner();
    object.Rect()->SetSizeDelta({size(), size()});
    const int kind = below(a_depth > 0 ? 5 : 2);
    if (kind == 0) object.Add<Label>()->SetText(words.substr(0, static_cast<size_t>(below(40))));
    if (below(3) == 0) object.Add<SizeHint>()->SetPreferredWidth(size());
    if (kind < 2) return;
    if (kind == 4) {
      object.Add<CellLayout>()->SetCellSize({size() + 20, 30});
    } else {
      LineLayout* line = kind == 2 ? static_cast<LineLayout*>(object.Add<RowLayout>()) : object.Add<ColumnLayout>();
      line->SetDrivesWidth(below(4) != 0);
      line->SetDrivesHeight(below(4) != 0);
    }
    if (below(2)) object.Add<FitToContent>()->SetHeight(Fit::Preferred);
    for (int i = below(4); i >= 0; --i) fill(object, a_depth - 1);
  };

  for (int round = 0; round < 300; ++round) {
    SceneObject& top = NewRect("Top").Owner();
    for (int i = 0; i < 3; ++i) fill(top, 3);
    FrameLoop::Step(0.1f);
    for (int change = 0; change < 6; ++change) {
      std::vector<SceneObject*> all;
      for (ScreenRect* rect : top.GetAllInChildren<ScreenRect>(true)) all.push_back(&rect->Owner());
      SceneObject& object = *all[static_cast<size_t>(below(static_cast<int>(all.size())))];
      SceneObject& other = *all[static_cast<size_t>(below(static_cast<int>(all.size())))];
      const int kind = &object == &top ? 0 : below(8);
      if (kind == 0) object.Rect()->SetSize(Axis::Horizontal, size());
      if (kind == 1) object.Rect()->SetSize(Axis::Vertical, size());
      if (kind == 2) object.SetActive(!object.Active());
      if (kind == 3) object.MoveFirst();
      if (kind == 4 && !other.IsInside(&object)) object.SetParent(&other, Keep::Local);
      if (kind == 5 && object.Get<LayoutGroup>()) object.Get<LayoutGroup>()->SetEnabled(below(2));
      if (kind == 6 && object.Get<Label>())
        object.Get<Label>()->SetText(words.substr(0, static_cast<size_t>(below(40))));
      if (kind == 7) fill(object, 1);
      if (below(2)) continue;  // combines several changes in one frame
      FrameLoop::Step(0.1f);
      const std::vector<Rect> changed = AllPlaces(top);
      top.SetActive(false);
      top.SetActive(true);
      FrameLoop::Step(0.1f);
      ASSERT_EQ(changed, AllPlaces(top)) << "round " << round << ", change " << change;
    }
    DestroyNow(&top);
  }
}

TEST(LayoutTest, HandlesAddedAndRemovedRows) {
  ScreenRect& column = NewRect("Column");
  column.Owner().Add<ColumnLayout>()->SetDrivesHeight(false);
  column.Owner().Add<FitToContent>()->SetHeight(Fit::Preferred);
  std::vector<SceneObject*> rows;
  for (int i = 0; i < 5; ++i) rows.push_back(&NewRect("Row", &column.Owner()).Owner());
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), 500);
  rows[4]->Rect()->SetSize(Axis::Vertical, 50);
  Destroy(rows[4]);
  Destroy(rows[0]);
  rows[1]->SetParent(nullptr, Keep::World);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), 200);
  rows[1]->SetParent(&column.Owner(), Keep::Local);
  rows[1]->Rect()->SetSize(Axis::Vertical, 30);
  rows[1]->MoveFirst();
  FrameLoop::Step(0.1f);
  EXPECT_EQ(column.Height(), 230);
  EXPECT_EQ(Places(column.Owner())[1].second, 30);
}

}  // namespace
}  // namespace qorv
