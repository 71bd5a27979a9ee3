#include "driver/game/VisibleObjects.h"

#include <fmt/format.h>

#include "engine/scene/Scenes.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

constexpr int c_depth = 3;  // levels below the canvas; its layers contain the screens

static void Count(const SceneObject& a_object, const std::string& a_above, int a_depth,
                  VisibleObjects::Counts& a_counts) {
  if (a_object.WillBeDestroyed() || !a_object.Shown()) return;
  const std::string path = a_above + a_object.Name();
  ++a_counts[path];
  if (a_depth == 0) return;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    Count(*a_object.Child(i), path + "/", a_depth - 1, a_counts);
  }
}

VisibleObjects::Counts VisibleObjects::CountAll() {
  const SceneObject* canvas = &MainUICanvas::Instance()->Owner();
  Counts counts;
  for (const SceneObject* root : Scenes::Roots()) {
    // Singletons are created on first use.
    if (root->Name().ends_with("Manager") || root->Name() == "ActionTimelineScheduler") continue;
    Count(*root, "", canvas->IsInside(root) ? c_depth : 0, counts);
  }
  return counts;
}

std::string VisibleObjects::Added(const Counts& a_before, const Counts& a_after) {
  std::string text;
  for (const auto& [path, count] : a_after) {
    const auto found = a_before.find(path);
    const int32_t before = found == a_before.end() ? 0 : found->second;
    if (count > before) text += fmt::format("{}: {} instead of {}; ", path, count, before);
  }
  return text;
}

}  // namespace qorv
