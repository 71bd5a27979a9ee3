/*
 * Measures copying a tree of objects, loading tree files and searching for assets that are no
 * longer used. The first two keep their cleanup out of the measured time by pausing the timer,
 * whereas in the third the cleanup itself is measured. Row supplies a component with fields of
 * several types, and both the copied tree and the written files use it.
 */
#include <benchmark/benchmark.h>

#include "engine/content/Clone.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

class Row final : public Component {
  QORV_TYPE(Row, Component)
 public:
  std::string text = "Upgrade";
  Vector3 offset;
  int count = 3;
  bool isBold = false;
  float size = 24;
  Color color;
  Ref<Component> other;
};
// LoadFiles writes text, offset, count and other by name into its files, so a field renamed here
// must be renamed there too.
QORV_DESCRIBE(Row) {
  QORV_FIELDS(text, offset, count, isBold, size, color, other);
}

// 100 objects with 200 components and 50 references among them.
void CloneTree(benchmark::State& a_state) {
  const Ref<SceneObject> root = SceneObject::NewTemplate("Screen");
  SceneObject* parent = root.Get();
  for (int i = 0; i < 100; ++i) {
    SceneObject* object = i == 0 ? parent : SceneObject::New("Row", parent);
    Row* row = object->Add<Row>();
    Row* second = object->Add<Row>();
    // The reference points to a component inside the tree that is copied, here on the same object.
    // Every second object has one, which makes 50.
    if (i % 2 == 0) second->other = row;
    // Every tenth object becomes the parent of those after it. Objects 1 to 10 hang below the
    // root, 11 to 20 below object 10, and so on, so the tree is both wide and deep.
    if (i % 10 == 0) parent = object;
  }
  for (auto _ : a_state) {
    SceneObject* copy = SceneObject::Clone(*root);
    a_state.PauseTiming();
    DestroyNow(copy);
    FrameLoop::Step(0);
    a_state.ResumeTiming();
  }
}
BENCHMARK(CloneTree)->Unit(benchmark::kMicrosecond);

// Checks and loads 1,000 files of 2 KB each.
void LoadFiles(benchmark::State& a_state) {
  const std::string folder = Folders::Files() + "/content";
  Files::MakeFolders(folder + "/resources");
  std::string text = R"({"name": "Screen", "children": [)";
  while (text.size() < 1900) {
    text += R"({"name": "Row", "parts": [{"type": "Row", "text": "Hello", "offset": [1, 2, 3], "count": 4,)"
            R"( "other": "#/Row"}]},)";
  }
  // Each row above ends with a comma, which JSON does not allow before the closing bracket. The
  // empty child takes the place after the last comma.
  text += R"({}], "parts": [{"type": "Row"}]})";
  for (int i = 0; i < 1000; ++i) Files::Replace(folder + "/resources/" + std::to_string(i) + ".tree", text);
  for (auto _ : a_state) {
    Content::SetFolder(folder);
    for (int i = 0; i < 1000; ++i) {
      if (!Content::Load<SceneObject>(std::to_string(i))) a_state.SkipWithError("A file cannot be loaded.");
    }
    a_state.PauseTiming();
    // No reference to the loaded objects is kept, so they can be unloaded here and the next pass
    // has to load them again.
    Content::UnloadUnused();
    FrameLoop::Step(0);
    a_state.ResumeTiming();
  }
}
BENCHMARK(LoadFiles)->Unit(benchmark::kMillisecond);

// A frame that searches for unused assets while all screens are in use.
void LookForUnusedAssets(benchmark::State& a_state) {
  Content::SetFolder("content");
  // Holds the screens for the whole measurement, so that the search finds them in use.
  std::vector<Ref<SceneObject>> screens;
  for (const auto& [id, path] : Content::Ids()) {
    if (!path.starts_with("UI/") || !path.ends_with(".tree")) continue;
    // Content is loaded by its path without the ending: "UI/Shop.tree" becomes "UI/Shop".
    screens.push_back(Content::Load<SceneObject>(path.substr(0, path.rfind('.'))));
  }
  for (auto _ : a_state) {
    Content::UnloadUnused();
    FrameLoop::Step(0);
  }
  a_state.counters["screens"] = static_cast<double>(screens.size());
}
BENCHMARK(LookForUnusedAssets)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
