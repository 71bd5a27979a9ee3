#include "engine/scene/Scenes.h"

#include <algorithm>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Operation.h"
#include "engine/routines/Routines.h"
#include "engine/scene/NameIndex.h"
#include "engine/scene/SceneTree.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

constinit Event<const std::string&> Scenes::Loaded;

namespace {

struct Request {
  std::string name;
  Ref<Operation> operation;
};

struct Loaded {
  Scenes::Source source;
  std::string active;
  std::vector<Request> requests;
};

Loaded& TheLoaded() {
  static Loaded& state = *new Loaded;
  return state;
}

}  // namespace

void Scenes::SetSource(Source a_source) {
  TheLoaded().source = std::move(a_source);
}

Ref<Operation> Scenes::Load(std::string a_name) {
  Ref<Operation> operation = New<Operation>();
  TheLoaded().requests.push_back({std::move(a_name), operation});
  return operation;
}

// Routines that wait for one of the old scene resume after the new scene has been loaded.
static void ChangeTo(const std::string& a_name, const Scenes::Trees& a_trees) {
  const Routines::Hold hold;
  SceneTree::DestroyScene();
  TheLoaded().active = a_name;
  SceneTree::Enter(a_trees, nullptr);
  Guarded(nullptr, "Scenes::Loaded", [&] { Scenes::Loaded.Raise(a_name); });
}

void Scenes::Change() {
  for (const Request& request : std::exchange(TheLoaded().requests, {})) {
    std::optional<Trees> trees;
    if (TheLoaded().source) trees = TheLoaded().source(request.name);
    if (trees) {
      ChangeTo(request.name, *trees);
      Routines::WakeWaiting();
    } else {
      static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
      log::Final(SubSys.Error() + "There is no scene " + request.name);
      if (TheLoaded().active.empty()) FrameLoop::Quit();  // nothing would ever be shown
    }
    request.operation->Finish();
  }
}

const std::string& Scenes::ActiveName() {
  return TheLoaded().active;
}
std::vector<std::string> Scenes::LoadedNames() {
  return TheLoaded().active.empty() ? std::vector<std::string>() : std::vector{TheLoaded().active};
}

template <class Test>
static void CollectShown(const SceneTree::Trees& a_trees, std::vector<SceneObject*>& a_found, Test a_test) {
  for (const Ref<SceneObject>& tree : a_trees) {
    SceneObject* object = tree.Peek();
    if (!object->Shown()) continue;
    if (a_test(*object)) a_found.push_back(object);
    CollectShown(SceneTree::Siblings(object), a_found, a_test);
  }
}
template <class Test>
static std::vector<SceneObject*> AllShown(Test a_test) {
  std::vector<SceneObject*> found;
  CollectShown(SceneTree::Siblings(nullptr), found, a_test);
  std::ranges::sort(found, {}, &SceneObject::Id);
  return found;
}
static bool IsCalled(const SceneObject* a_object, std::string_view a_path) {
  if (!a_object) return false;
  const size_t cut = a_path.rfind('/');
  if (cut == a_path.npos) return a_object->Name() == a_path;
  return a_object->Name() == a_path.substr(cut + 1) && IsCalled(a_object->Parent(), a_path.substr(0, cut));
}

SceneObject* Scenes::Find(std::string_view a_name) {
  SceneObject* oldest = nullptr;
  SceneTree::Names().Each(a_name.substr(a_name.rfind('/') + 1), [&](SceneObject& a_object) {
    if (a_object.Shown() && (!oldest || a_object.Id() < oldest->Id()) && IsCalled(&a_object, a_name)) {
      oldest = &a_object;
    }
  });
  return oldest;
}
SceneObject* Scenes::FindTag(std::string_view a_tag) {
  const std::vector<SceneObject*> found = AllWithTag(a_tag);
  return found.empty() ? nullptr : found.front();
}
std::vector<SceneObject*> Scenes::AllWithTag(std::string_view a_tag) {
  return AllShown([&](const SceneObject& a) { return a.Tag() == a_tag; });
}

std::vector<Component*> Scenes::All(const TypeInfo& a_type) {
  std::vector<Component*> found = SceneTree::CollectAll(
      [&](const Component& a) { return a.Owner().Shown() && !a.Destroyed() && a.Type().Fits(a_type); });
  std::ranges::sort(found, {}, &Component::Id);
  return found;
}

std::vector<SceneObject*> Scenes::Roots() {
  std::vector<SceneObject*> roots;
  for (const Ref<SceneObject>& root : SceneTree::Siblings(nullptr)) roots.push_back(root.Peek());
  return roots;
}

}  // namespace qorv
