/*
 * Measures the basic parts of the UI without starting a ScreenGame: opening and closing screens,
 * setting objects active, culling a long list, filling a page of tips and running tweens. The
 * benchmarks build their small object trees in code, with Build and rectangles given as JSON, so
 * the results do not depend on the layout of real screens. Trees meant as templates are cloned,
 * and the clone is what gets measured and destroyed. Where frames matter, each iteration runs one
 * frame of c_frame seconds.
 */
#include <benchmark/benchmark.h>

#include "engine/content/Build.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/options/TipsUI.h"
#include "ui/widgets/CullToRect.h"
#include "ui/widgets/UITween.h"

namespace qorv {

// Adds nothing to its base class but a type of its own. The inherited constructors let
// ScrollListOf5000Rows pass the pool when it creates a row.
class BenchRow final : public PoolCullNodeData {
  QORV_TYPE(BenchRow, PoolCullNodeData)
 public:
  using PoolCullNodeData::PoolCullNodeData;
};
QORV_DESCRIBE(BenchRow) {}

namespace {

constexpr float c_frame = 1 / 60.0f;

// Screens that were open before are neither loaded nor created again.
void OpenAndClose50Screens(benchmark::State& a_state) {
  SceneObject* root = SceneObject::New("Root");
  root->MakeRect();
  // The screens registered below name this tag as their parent, so they end up under root, where
  // ChildCount can count them.
  root->SetTag("Screens");
  const auto name = [](int a_tid) { return "Bench" + std::to_string(a_tid); };
  for (int tid = 1; tid <= 50; ++tid) {
    // The number given as Id is the one that OpenUI and CloseUI look up later, so both loops must
    // use the same range, 1 to 50.
    Build(name(tid))
        .Id(tid)
        .With<ScreenRect>()
        .With<UIPrefab>({{"m_parentTag", "Screens"}, {"m_priority", tid % 5}})
        .Register();
  }
  UIManager& manager = UIManager::Get();
  const auto openAndClose = [&] {
    for (int tid = 1; tid <= 50; ++tid) manager.OpenUI(tid);
    for (int tid = 1; tid <= 50; ++tid) manager.CloseUI(tid);
  };
  // The first pass creates the screens. Everything measured afterwards should only reuse them.
  openAndClose();
  const int children = root->ChildCount();
  for (auto _ : a_state) openAndClose();
  // Closed screens are expected to stay children of root: 50 after the first pass and still 50 at
  // the end. A higher number would mean that opening created a screen again.
  if (children != 50 || root->ChildCount() != children) a_state.SkipWithError("Screens were created again.");
  DestroyNow(root);
}
BENCHMARK(OpenAndClose50Screens)->Unit(benchmark::kMicrosecond);

void SetActive10000TimesWithoutChange(benchmark::State& a_state) {
  const Ref<SceneObject> object = SceneObject::New("Object");
  for (auto _ : a_state) {
    // The reported time covers all 10,000 calls, so divide it by 10,000 for a single one.
    for (int i = 0; i < 10'000; ++i) UIUtils::SetActive(object, true);
  }
  DestroyNow(object);
}
BENCHMARK(SetActive10000TimesWithoutChange)->Unit(benchmark::kMicrosecond);

void ScrollListOf5000Rows(benchmark::State& a_state) {
  const Ref<SceneObject> tree =
      Build("List")
          .Member("rect", Json::Parse(R"({"size": [400, 400]})"))
          .With<ScrollView>({{"content", "#Content/ScreenRect"}})
          .Child(
              Build("Content")
                  .Member("rect", Json::Parse(R"({"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 250000]})"))
                  .With<CullToRect>({{"m_cullRect", "#"}}));
  SceneObject* list = SceneObject::Clone(*tree);
  CullToRect& rows = *list->GetInChildren<CullToRect>();
  const Ref<SceneObject> entry = SceneObject::NewTemplate("Entry");
  entry->MakeRect().SetSizeDelta({400, 50});
  const Ref<CullGameObjectPool> pool = New<CullGameObjectPool>(entry, list);
  for (int i = 0; i < 5000; ++i) {
    const Ref<BenchRow> row = New<BenchRow>(pool);
    rows.AddCullNode(row);
    ScreenRect& place = *row->CullNode()->Rect();
    place.SetAnchors({0.5f, 1}, {0.5f, 1});
    place.SetSizeDelta({400, 50});
    // Places the rows below each other from the top edge: row 0 at -25, row 1 at -75, row 4999 at
    // -249975. Together they fill the content height of 250000, which is 5000 times 50, so a
    // change of the row count or height must also change that size.
    place.SetAt({0, -25 - 50.0f * static_cast<float>(i)});
  }
  float at = 0;
  for (auto _ : a_state) {
    // Moves on by 30 per frame, so three rows of height 50 pass every five frames. After 200010 it
    // jumps back to 0, well before the end of the content, so the visible area is always filled
    // with rows.
    list->Get<ScrollView>()->Content()->SetAtY(at = at > 200'000 ? 0 : at + 30);
    FrameLoop::Step(c_frame);
  }
  a_state.counters["entries"] = pool->CountAll();
  DestroyNow(list);
}
BENCHMARK(ScrollListOf5000Rows)->Unit(benchmark::kMicrosecond);

void OpenPageWith500Tips(benchmark::State& a_state) {
  const Ref<TipData> tips = New<TipData>();
  std::vector<Ref<TipData::TipInfo>> infos(500);
  for (Ref<TipData::TipInfo>& info : infos) info = New<TipData::TipInfo>();
  // Sets the field by its name at run time. If the field is renamed, this string has to follow,
  // because the compiler cannot notice the difference.
  TipData::StaticType().FindField("m_tipInfos")->Set(tips.Get(), Value(infos));
  const Ref<SceneObject> entry = Build("Tip").With<ScreenRect>().With<TipEntry>();
  const Ref<SceneObject> page = Build("Tips")
                                    .Member("rect", Json::Parse(R"({"size": [400, 400]})"))
                                    .With<CullToRect>({{"m_cullRect", "#"}})
                                    .With<TipsUI>({{"m_entryList", "#/CullToRect"}});
  // Set on the template before the loop, so that each clone made from it already knows its entry
  // prefab.
  TipsUI::StaticType().FindField("m_tipEntryPrefab")->Set(page->Get<TipsUI>(), Value(Ref(entry->Get<TipEntry>())));
  for (auto _ : a_state) {
    SceneObject* shown = SceneObject::Clone(*page);
    shown->Get<TipsUI>()->Init(tips);
    // Overwritten in each iteration, so the counter shows the number of entries in the last page.
    a_state.counters["entries"] = static_cast<double>(shown->GetAllInChildren<TipEntry>().size());
    DestroyNow(shown);
  }
}
BENCHMARK(OpenPageWith500Tips)->Unit(benchmark::kMicrosecond);

void Run500Tweens(benchmark::State& a_state) {
  std::vector<Ref<SceneObject>> objects;
  for (int i = 0; i < 500; ++i) {
    objects.push_back(SceneObject::New("Object"));
    objects.back()->MakeRect();
    // A duration of 1e9 seconds is more than 30 years, so no tween finishes and all 500 are still
    // running in every measured frame.
    UITween::On(objects.back().Get())
        .MoveToLocalPosition({100, 0, 0}, 1e9f, Easing::GetEase(Easing::EasingFunc::QuadEaseOut));
  }
  for (auto _ : a_state) FrameLoop::Step(c_frame);
  for (const Ref<SceneObject>& object : objects) DestroyNow(object);
}
BENCHMARK(Run500Tweens)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
