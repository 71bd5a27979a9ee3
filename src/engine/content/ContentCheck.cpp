/*
 * Finds mistakes in content that loading alone does not show. CheckTree walks a tree and compares
 * the clips of each object with its components and fields: the methods that clips call, the paths
 * that they animate, and the marked methods that some clip has to call. CheckNames works on the
 * text of a file instead, to find repeated member names. Both return their faults as texts, and an
 * empty list means that none were found.
 */
#include "engine/content/ContentCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/ClipPose.h"
#include "engine/content/TreePath.h"
#include "foundation/json/JsonTokens.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AwaitedCall) {
  type.Namespace("Engine");
}

namespace {

class Checker {
 public:
  void Check(const SceneObject& a_object) {
    std::vector<Ref<Clip>> clips;
    const Animator* animator = a_object.Get<Animator>();
    if (animator && animator->Graph()) {
      for (const AnimatorGraph::Node& node : animator->Graph()->Nodes()) clips.push_back(node.clip);
    }
    if (const ClipPlayer* player = a_object.Get<ClipPlayer>()) {
      clips.insert(clips.end(), player->clips.begin(), player->clips.end());
    }
    // Filled by CheckCalls over all clips of this object before CheckAwaited reads it. Each child
    // starts with its own set, so calls do not count across objects.
    std::set<std::string> called;
    for (const Ref<Clip>& clip : clips) {
      // A node or a player may have an empty place for a clip.
      if (!clip) continue;
      CheckCalls(a_object, *clip, called);
      CheckPaths(a_object, *clip);
    }
    if (animator) CheckAwaited(a_object, called);
    for (int i = 0; i < a_object.ChildCount(); ++i) Check(*a_object.Child(i));
  }

  std::vector<std::string> faults;

 private:
  void CheckCalls(const SceneObject& a_object, const Clip& a_clip, std::set<std::string>& a_called) {
    // An object with engine components only belongs to a reusable tree. The trees that use it add the component with
    // the methods.
    const bool isLook = std::ranges::all_of(a_object.Components(), [](const Ref<Component>& a_component) {
      return a_component->Type().Namespace() == "Engine";
    });
    for (const ClipEvent& event : a_clip.events) {
      // Entered even if no component takes the call, so CheckAwaited does not report the same name
      // again.
      a_called.insert(event.call);
      // An event without a value is matched as a call without arguments, any other as a call with
      // exactly one.
      const std::span<const Value> arguments(&event.with, event.with.IsNone() ? 0 : 1);
      const bool isTaken = std::ranges::any_of(a_object.Components(), [&](const Ref<Component>& a_component) {
        return a_component->Type().FindMethod(event.call, arguments) != nullptr;
      });
      if (isTaken || isLook) continue;
      faults.push_back(fmt::format("{}: clip {} calls {}, which no component of this object has",
                                   TreePath::Of(a_object), a_clip.Name(), event.call));
    }
  }

  void CheckPaths(const SceneObject& a_object, const Clip& a_clip) {
    // The lookups take a mutable object, but only whether they find something matters here.
    auto& root = const_cast<SceneObject&>(a_object);
    const auto check = [&](const std::string& a_path, bool a_isFound) {
      if (a_isFound) return;
      faults.push_back(
          fmt::format("{}: clip {} has nothing to animate at {}", TreePath::Of(a_object), a_clip.Name(), a_path));
    };
    for (const auto& [path, curve] : a_clip.curves) check(path, AnimatedNumber(root, path).Found());
    // A path that leads nowhere is recognized by its empty list of steps.
    for (const auto& [path, list] : a_clip.swaps) check(path, !TreePath::FindField(root, path).steps.empty());
  }

  void CheckAwaited(const SceneObject& a_object, const std::set<std::string>& a_called) {
    for (const Ref<Component>& component : a_object.Components()) {
      // Goes through the base classes too, so a mark on an inherited method counts. The fault
      // names the class of the component, not the base.
      for (const TypeInfo* type = &component->Type(); type; type = type->Base()) {
        for (const MethodInfo& method : type->Methods()) {
          if (!method.FindMark<AwaitedCall>() || a_called.contains(method.Name())) continue;
          faults.push_back(fmt::format("{}: no clip of the animator calls {}.{}", TreePath::Of(a_object),
                                       component->Type().Name(), method.Name()));
        }
      }
    }
  }
};

}  // namespace

std::vector<std::string> CheckTree(const SceneObject& a_tree) {
  Checker checker;
  checker.Check(a_tree);
  return std::move(checker.faults);
}

std::vector<std::string> CheckNames(std::string a_text) {
  std::vector<std::string> faults;
  try {
    JsonTokens tokens(std::move(a_text));
    std::vector<std::set<std::string>> open;  // the member names of each enclosing object
    while (tokens.Next()) {
      if (tokens.Kind() == JsonToken::StartObject) open.emplace_back();
      if (tokens.Kind() == JsonToken::EndObject) open.pop_back();
      // insert runs only for names and fails if the innermost object already has the name. {"a":
      // 1, "a": 2} is a fault, but {"a": {"b": 1}, "b": 2} is not, since each object has its own
      // set.
      if (tokens.Kind() != JsonToken::Name || open.back().insert(tokens.Name()).second) continue;
      // The error is made only for its text and not thrown, so the scan goes on and finds further
      // repetitions.
      faults.emplace_back(tokens.Fault("\"" + tokens.Name() + "\" occurs twice").what());
    }
  } catch (const JsonError&) {
    // Ignored here: loading the file reports the same error.
  }
  // Still contains the repetitions that were found before a JsonError ended the scan.
  return faults;
}

}  // namespace qorv
