// Measures the cost of UI controls per frame.
#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layout.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenDrawing.h"
#include "engine/screen/ScrollView.h"

namespace qorv {
namespace {

// A scrolled column of rows with a picture and a label each, that is three controls per row.
struct List {
  // Builds canvas, view, content and rows from the outside in, then lays them out once, so that
  // the timed loops start from a finished layout.
  explicit List(int a_rows) {
    Display::SetSize(1920, 1080);
    canvas = SceneObject::New("Canvas")->Add<Canvas>();
    ScrollView* view = SceneObject::New("View", &canvas->Owner())->Add<ScrollView>();
    view->Place().SetSizeDelta({600, 800});
    SceneObject* content = SceneObject::New("Content", &view->Owner());
    column = content->Add<ColumnLayout>();
    column->Place().SetSizeDelta({600, 0});
    // The content starts with height 0 and takes the preferred height of its column, so it grows
    // with the rows.
    content->Add<FitToContent>()->SetHeight(Fit::Preferred);
    view->SetContent(&column->Place());
    for (int i = 0; i < a_rows; ++i) {
      SceneObject* row = SceneObject::New("Row", content);
      row->Add<RowLayout>();
      SceneObject::New("Icon", row)->Add<Picture>();
      labels.push_back(SceneObject::New("Label", row)->Add<Label>());
      labels.back()->SetText("Some words in a row");
    }
    Step();
  }
  // Everything hangs below the canvas and goes with it. The pointers in column and labels must not
  // be used afterwards.
  ~List() { DestroyNow(&canvas->Owner()); }

  static void Step() {
    Canvas::UpdateNow();
    // The second layout runs only if the scroll view reports a move, to take in what the move has
    // changed. An idle list needs one pass.
    if (ScrollView::RaiseMoved()) Canvas::UpdateNow();
  }

  Canvas* canvas;
  ColumnLayout* column;
  std::vector<Label*> labels;
};

void LayoutOf5000IdleControls(benchmark::State& a_state) {
  // 1,667 rows of three controls are 5,001 controls.
  List list(1667);
  for (auto _ : a_state) List::Step();
}
BENCHMARK(LayoutOf5000IdleControls);

void OneLabelChangesAmong1000Rows(benchmark::State& a_state) {
  List list(1000);
  int round = 0;
  for (auto _ : a_state) {
    // The text must differ from the last one in every pass, or the pass would measure the case of
    // SetEqualText. Round 1 sets "Other words" over the text from the constructor, and round 2
    // sets that text again.
    list.labels[500]->SetText(++round % 2 ? "Other words" : "Some words in a row");
    List::Step();
  }
}
BENCHMARK(OneLabelChangesAmong1000Rows);

// Moves all rows below the label by one line.
void OneLabelGrowsAmong1000Rows(benchmark::State& a_state) {
  List list(1000);
  int round = 0;
  for (auto _ : a_state) {
    list.labels[500]->SetText(++round % 2 ? "Two\nlines" : "One");
    List::Step();
  }
}
BENCHMARK(OneLabelGrowsAmong1000Rows);

// Opens a window like those of the game, with letters that have not been rendered yet.
void FirstOpeningOfAWindow(benchmark::State& a_state) {
  Content::SetFolder("content");
  List list(30);
  for (Label* label : list.labels) label->Owner().Add<Rim>();
  float size = 20;
  for (auto _ : a_state) {
    // Letters are needed in a new size for each opening: 25 in the first pass and 70 in the tenth.
    // The fixed number of iterations keeps the size from growing without limit.
    size += 5;
    for (Label* label : list.labels) label->SetSize(size);
    // Seven frames of an opening window that swells slightly past its full size and ends at
    // exactly 1.
    for (const float scale : {0.9f, 0.94f, 0.98f, 1.01f, 1.02f, 1.01f, 1.0f}) {
      FrameLoop::Step(0);
      list.column->Owner().SetLocalScale(Vector3::One * scale);
      List::Step();
      benchmark::DoNotOptimize(ScreenDrawing::All().size());
    }
  }
}
BENCHMARK(FirstOpeningOfAWindow)->Iterations(10);

void FullLayoutOf1000Controls(benchmark::State& a_state) {
  List list(333);
  int round = 0;
  for (auto _ : a_state) {
    ++round;
    // All texts change and the spacing switches between 1 and 0, so both the contents of the rows
    // and their places have to be worked out again. 333 rows make 999 controls.
    for (Label* label : list.labels) label->SetText(round % 2 ? "Other words" : "Some words in a row");
    list.column->SetSpacing(static_cast<float>(round % 2));
    List::Step();
  }
}
BENCHMARK(FullLayoutOf1000Controls);

void HitTestOver1000Controls(benchmark::State& a_state) {
  // The 1,000 controls are the picture and the label of each of 500 rows. The rows themselves are
  // not counted.
  List list(500);
  // Declared outside the loop, so that its memory can be used again by later passes.
  std::vector<Visual*> found;
  for (auto _ : a_state) {
    // The centre of the display of 1920 by 1080 that List sets.
    Pointers::HitAll({960, 540}, found);
    benchmark::DoNotOptimize(found.data());
  }
}
BENCHMARK(HitTestOver1000Controls);

void HitTestAfterAMoveOf1000Controls(benchmark::State& a_state) {
  List list(500);
  std::vector<Visual*> found;
  int round = 0;
  for (auto _ : a_state) {
    // The height runs through 1 to 6 and then 0, so it differs from the last pass each time and
    // the hit test always meets moved controls.
    list.column->Place().SetAtY(static_cast<float>(++round % 7));
    Pointers::HitAll({960, 540}, found);
  }
}
BENCHMARK(HitTestAfterAMoveOf1000Controls);

void SetEqualText(benchmark::State& a_state) {
  List list(1);
  // The constructor has already set this very text, so no pass changes anything.
  for (auto _ : a_state) list.labels[0]->SetText("Some words in a row");
}
BENCHMARK(SetEqualText);

void DrawingListOf1000Controls(benchmark::State& a_state) {
  List list(500);
  int round = 0;
  for (auto _ : a_state) {
    // The move comes before the request, so that the list is asked for after a change in every
    // pass.
    list.column->Place().SetAtY(static_cast<float>(++round % 7));
    benchmark::DoNotOptimize(ScreenDrawing::All().size());
  }
}
BENCHMARK(DrawingListOf1000Controls);

}  // namespace
}  // namespace qorv
