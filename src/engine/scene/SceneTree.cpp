#include "engine/scene/SceneTree.h"

#include <algorithm>

#include "engine/frame/MainThread.h"
#include "engine/routines/Routines.h"
#include "engine/scene/HookList.h"
#include "engine/scene/NameIndex.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/ObjectFields.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

struct SceneTree::State {
  struct Later {
    double due;
    Ref<EngineObject> object;
  };

  Trees roots;
  NameIndex names;
  HookList frameHooks{&Component::m_frameSlot};
  HookList lateFrameHooks{&Component::m_lateFrameSlot};
  std::vector<Component*> debugPanels;  // usually empty
  std::vector<Component*> toStart;  // in the order of enabling; null for components that were disabled before OnStarted
  std::vector<Ref<EngineObject>> pending;
  std::vector<Later> scheduled;
  std::vector<Ref<Object>> destroyed;  // released at the end of the frame
  bool isClosed = false;
};

SceneTree::State& SceneTree::The() {
  MainThread::AssertCurrent();
  static State& state = *new State;
  return state;
}

NameIndex& SceneTree::Names() {
  return The().names;
}

static uint32_t HooksOf(const Component& a_component) {
  return a_component.Type().Facts().hooks;
}

SceneTree::Trees& SceneTree::Siblings(SceneObject* a_parent) {
  return a_parent ? a_parent->m_children : The().roots;
}

// --- Showing and hiding ---

bool SceneTree::Shows(const SceneObject& a_object) {
  return a_object.m_inScene && a_object.m_active && !a_object.m_isBeingDestroyed && !The().isClosed &&
         (!a_object.m_parent || a_object.m_parent->m_shown);
}

void SceneTree::Update(SceneObject& a_object) {
  const bool shows = Shows(a_object);
  if (shows == a_object.m_shown) return;
  if (shows) {
    SceneObject* top = &a_object;
    Show({&top, 1});
  } else {
    Hide(a_object);
  }
}

void SceneTree::MarkShown(SceneObject& a_object, std::vector<Component*>& a_components) {
  if (a_object.m_shown || !Shows(a_object)) return;
  a_object.m_shown = true;
  for (const Ref<Component>& component : a_object.m_components) a_components.push_back(component.Peek());
  for (const Ref<SceneObject>& child : a_object.m_children) MarkShown(*child.Peek(), a_components);
}

void SceneTree::Show(std::span<SceneObject* const> a_tops) {
  std::vector<Component*> components;
  for (SceneObject* top : a_tops) MarkShown(*top, components);
  for (Component* component : components) Create(*component);
  for (Component* component : components) Enable(*component);
}

void SceneTree::MarkHidden(SceneObject& a_object) {
  if (!a_object.m_shown) return;
  a_object.m_shown = false;
  ++a_object.m_hideCount;
  for (const Ref<SceneObject>& child : a_object.m_children) MarkHidden(*child.Peek());
}

void SceneTree::Hide(SceneObject& a_top) {
  MarkHidden(a_top);
  std::vector<Component*> components;
  Collect(a_top, components, [](const Component& a) { return a.m_running || a.m_routines; });
  for (Component* component : components) {
    if (!component->m_owner->m_shown) Disable(*component);
  }
  for (Component* component : components) {
    if (!component->m_owner->m_shown) Routines::EndAll(*component);
  }
  Routines::WakeWaiting();
}

void SceneTree::Create(Component& a_component) {
  if (a_component.m_created || a_component.Destroyed() || !a_component.m_owner->m_shown) return;
  a_component.m_created = true;
  Guarded(&a_component, "OnCreated", [&] { a_component.OnCreated(); });
}

void SceneTree::Enable(Component& a_component) {
  if (a_component.m_running || !a_component.m_created || !a_component.m_enabled || a_component.m_ended ||
      !a_component.m_owner->m_shown) {
    return;
  }
  State& state = The();
  a_component.m_running = true;
  const uint32_t hooks = HooksOf(a_component);
  if (!a_component.m_started && (hooks & Component::HookStarted)) {
    a_component.m_startSlot = static_cast<uint32_t>(state.toStart.size());
    state.toStart.push_back(&a_component);
  }
  if (hooks & Component::HookFrame) state.frameHooks.Add(a_component);
  if (hooks & Component::HookLateFrame) state.lateFrameHooks.Add(a_component);
  if (hooks & Component::HookDebugPanel) state.debugPanels.push_back(&a_component);
  Guarded(&a_component, "OnEnabled", [&] { a_component.OnEnabled(); });
}

void SceneTree::Disable(Component& a_component) {
  if (!a_component.m_running) return;
  State& state = The();
  a_component.m_running = false;
  const uint32_t hooks = HooksOf(a_component);
  if (!a_component.m_started && (hooks & Component::HookStarted)) state.toStart[a_component.m_startSlot] = nullptr;
  if (hooks & Component::HookFrame) state.frameHooks.Remove(a_component);
  if (hooks & Component::HookLateFrame) state.lateFrameHooks.Remove(a_component);
  if (hooks & Component::HookDebugPanel) std::erase(state.debugPanels, &a_component);
  Guarded(&a_component, "OnDisabled", [&] { a_component.OnDisabled(); });
}

void SceneTree::Update(Component& a_component) {
  if (!a_component.m_owner) return;
  if (a_component.m_enabled) {
    Enable(a_component);
  } else {
    Disable(a_component);
  }
}

void SceneTree::Attach(Component& a_component, SceneObject& a_owner) {
  a_component.m_owner = &a_owner;
  a_owner.m_components.push_back(&a_component);
  a_component.OnAttached();
  Create(a_component);
  Enable(a_component);
}

// --- Structure of the tree ---

void SceneTree::MarkInScene(SceneObject& a_object) {
  a_object.m_inScene = true;
  The().names.Add(a_object);
  for (const Ref<SceneObject>& child : a_object.m_children) MarkInScene(*child.Peek());
}

void SceneTree::Enter(std::span<const Ref<SceneObject>> a_trees, SceneObject* a_parent) {
  std::vector<SceneObject*> tops;
  for (const Ref<SceneObject>& tree : a_trees) {
    if (!tree || tree->m_inScene) continue;
    Put(*tree, a_parent);
    if (!a_parent) {
      The().roots.push_back(tree);
      MarkInScene(*tree);
    }
    tops.push_back(tree.Get());
  }
  Show(tops);
  NotifyChildrenChanged(a_parent);
}

Ref<SceneObject> SceneTree::TakeOut(SceneObject& a_object) {
  if (!a_object.m_parent && !a_object.m_inScene) return &a_object;  // the root of a template has no siblings
  Trees& siblings = Siblings(a_object.m_parent);
  auto place = std::ranges::find(siblings, &a_object, [](const Ref<SceneObject>& a) { return a.Peek(); });
  Ref<SceneObject> taken = std::move(*place);
  siblings.erase(place);
  return taken;
}

// Moves the object below another parent. Without a parent, it moves to the root of the scene, or becomes a separate
// template if it is part of one.
void SceneTree::Put(SceneObject& a_object, SceneObject* a_parent) {
  const Ref<SceneObject> object = TakeOut(a_object);
  a_object.m_parent = a_parent;
  a_object.Moved();
  if (a_parent || a_object.m_inScene) Siblings(a_parent).push_back(object);
  if (a_object.m_rect) a_object.m_rect->OnParentSet();
  if (a_parent && a_parent->m_inScene && !a_object.m_inScene) MarkInScene(a_object);
}

void SceneTree::Move(SceneObject& a_object, SceneObject* a_parent, Keep a_keep) {
  const Vector3 position = a_keep == Keep::World ? a_object.Position() : Vector3();
  const Quaternion rotation = a_keep == Keep::World ? a_object.Rotation() : Quaternion();
  const Vector3 scale = a_keep == Keep::World ? a_object.WorldScale() : Vector3();
  SceneObject* before = a_object.m_parent;

  const Ref<SceneObject> object = &a_object;
  if (a_keep == Keep::World && a_object.m_rect && a_parent != before) a_object.m_rect->DetachFromEdges();
  Put(a_object, a_parent);
  a_object.m_isKept &= !a_parent;  // only a root object has this mark
  if (a_keep == Keep::World) {
    a_object.SetPosition(position);
    a_object.SetRotation(rotation);
    a_object.SetWorldScale(scale);
  }
  Update(a_object);
  NotifyChildrenChanged(before);
  NotifyChildrenChanged(a_parent);
}

// Calls the hook on all components of the object, including disabled ones.
template <class Call>
void SceneTree::CallHook(SceneObject& a_object, Component::Hook a_hook, const char* a_name, Call a_call) {
  if (!a_object.m_shown) return;
  std::vector<Component*> components;
  for (const Ref<Component>& component : a_object.m_components) {
    if (HooksOf(*component.Peek()) & a_hook) components.push_back(component.Peek());
  }
  for (Component* component : components) {
    if (component->m_created && !component->m_ended) Guarded(component, a_name, [&] { a_call(*component); });
  }
}
void SceneTree::NotifyChildrenChanged(SceneObject* a_parent) {
  if (!a_parent) return;
  a_parent->m_rect ? a_parent->m_rect->OnChildrenSet() : Canvas::LooksChanged(*a_parent);
  CallHook(*a_parent, Component::HookChildrenChanged, "OnChildrenChanged", [](Component& a) { a.OnChildrenChanged(); });
}
void SceneTree::NotifyRectChanged(SceneObject& a_object) {
  CallHook(a_object, Component::HookRectChanged, "OnRectChanged", [](Component& a) { a.OnRectChanged(); });
}

// --- Destruction ---

void SceneTree::DestroyLater(EngineObject& a_object) {
  if (a_object.m_willBeDestroyed || a_object.Destroyed()) return;
  a_object.m_willBeDestroyed = true;
  The().pending.push_back(&a_object);
}

void SceneTree::DestroyAfter(EngineObject& a_object, float a_seconds) {
  if (!(a_seconds > 0)) return DestroyLater(a_object);  // NaN counts as 0
  std::vector<State::Later>& later = The().scheduled;
  const double due = Clock::Game() + a_seconds;
  auto place = std::ranges::upper_bound(later, due, {}, &State::Later::due);
  later.insert(place, {due, &a_object});
}

void SceneTree::DestroyNow(EngineObject& a_object) {
  if (a_object.Destroyed()) return;
  if (auto* object = dynamic_cast<SceneObject*>(&a_object)) {
    DestroyTree(*object);
  } else if (auto* component = dynamic_cast<Component*>(&a_object)) {
    DestroyComponent(*component);
  } else {
    a_object.MarkDestroyed();
    The().destroyed.push_back(&a_object);
  }
}

void SceneTree::DestroyTree(SceneObject& a_top) {
  if (a_top.m_isBeingDestroyed) return;
  a_top.m_isBeingDestroyed = true;
  Hide(a_top);  // needed even if a parent is just being hidden, because that may not have reached this tree yet

  auto isDue = [](const Component& a_component) { return a_component.m_created && !a_component.m_ended; };
  std::vector<Component*> notified;
  // Repeated, since the hooks may add further components to the tree.
  for (std::vector<Component*> due; due.clear(), Collect(a_top, due, isDue), !due.empty();) {
    for (Component* component : due) {
      if (component->m_ended || !component->m_owner->IsInside(&a_top)) continue;
      component->m_ended = true;
      Disable(*component);  // the component may have been added while the tree was being hidden
      notified.push_back(component);
      Guarded(component, "OnDestroyed", [&] { component->OnDestroyed(); });
    }
  }
  // If a hook has moved an object out of the tree, the object survives, but not its components whose OnDestroyed was
  // called.
  for (Component* component : notified) {
    if (!component->Destroyed() && !component->m_owner->IsInside(&a_top)) DestroyComponent(*component);
  }
  if (a_top.Destroyed()) return;  // a hook has destroyed a tree that contains this one

  SceneObject* parent = a_top.m_parent;
  The().destroyed.push_back(TakeOut(a_top));
  Release(a_top);
  NotifyChildrenChanged(parent);
}

void SceneTree::DestroyComponent(Component& a_component) {
  a_component.m_enabled = false;
  if (a_component.m_owner) {
    const bool wasNotified = std::exchange(a_component.m_ended, true) || !a_component.m_created;
    Disable(a_component);
    Routines::StopAll(a_component);
    if (!wasNotified) Guarded(&a_component, "OnDestroyed", [&] { a_component.OnDestroyed(); });
  }
  if (a_component.Destroyed()) return;
  if (!a_component.m_owner) return a_component.MarkDestroyed();
  auto& components = a_component.m_owner->m_components;
  auto place = std::ranges::find(components, &a_component, [](const Ref<Component>& a) { return a.Peek(); });
  Ref<Component> reference = std::move(*place);
  components.erase(place);
  Release(std::move(reference));
}

// Destroyed components keep their object in memory, and objects keep their parent, so that these remain accessible.
void SceneTree::Release(Ref<Component> a_reference) {
  a_reference->m_owner->AddReference();
  a_reference->MarkDestroyed();
  The().destroyed.push_back(std::move(a_reference));
}

void SceneTree::Release(SceneObject& a_object) {
  for (Ref<Component>& component : a_object.m_components) Release(std::move(component));
  a_object.m_components.clear();
  for (Ref<SceneObject>& child : a_object.m_children) {
    Release(*child.Peek());
    The().destroyed.push_back(std::move(child));
  }
  a_object.m_children.clear();
  if (a_object.m_parent) a_object.m_parent->AddReference();
  if (a_object.m_inScene) The().names.Remove(a_object);
  a_object.m_shown = a_object.m_inScene = false;
  a_object.MarkDestroyed();
}

void SceneTree::DestroyPending() {
  State& state = The();
  const double now = Clock::Game();
  auto notDue = std::ranges::find_if(state.scheduled, [&](const State::Later& a) { return a.due > now; });
  for (auto later = state.scheduled.begin(); later != notDue; ++later) {
    if (later->object) DestroyLater(*later->object);
  }
  state.scheduled.erase(state.scheduled.begin(), notDue);
  // Objects that are destroyed by the hooks are included.
  for (size_t i = 0; i < state.pending.size(); ++i) {
    const Ref<EngineObject> object = state.pending[i];
    if (object) DestroyNow(*object);
  }
  state.pending.clear();
}

// Clears the references of an object to destroyed objects, including those in records that only this object references.
// Such references already read as null. Clearing them frees objects that refer to each other.
static void ClearDestroyedReferences(Object& a_object) {
  struct ReferenceClearer final : ObjectFields::Follower {
    Object* Follow(Object* a_referred) override {
      if (a_referred->Destroyed()) return nullptr;
      if (!a_referred->Type().Is(EngineObject::StaticType()) && a_referred->RefCount() == 1)
        ClearDestroyedReferences(*a_referred);
      return a_referred;
    }
  } clearer;
  ObjectFields::Of(a_object).FollowAll(a_object, clearer);
}

void SceneTree::FreeDestroyed() {
  while (!The().destroyed.empty()) {
    const std::vector<Ref<Object>> ended = std::exchange(The().destroyed, {});
    for (const Ref<Object>& object : ended) ClearDestroyedReferences(*object.Peek());
  }
}

// --- Steps of a frame ---

void SceneTree::RunStarted() {
  std::vector<Component*>& toStart = The().toStart;
  for (size_t i = 0; i < toStart.size(); ++i) {
    Component* component = toStart[i];
    if (!component) continue;
    component->m_started = true;
    Guarded(component, "OnStarted", [&] { component->OnStarted(); });
  }
  toStart.clear();
}

void SceneTree::MarkDueForFrame() {
  The().frameHooks.MarkDue();
}
void SceneTree::RunFrame() {
  The().frameHooks.Run("OnFrame", [](Component& a_component) { a_component.OnFrame(); });
}
void SceneTree::RunLateFrame() {
  The().lateFrameHooks.MarkDue();
  The().lateFrameHooks.Run("OnLateFrame", [](Component& a_component) { a_component.OnLateFrame(); });
}

// --- Hooks that concern all components ---

template <class Call>
static void CallEach(std::vector<Component*> a_components, const char* a_name, Call a_call) {
  for (Component* component : a_components) {
    if (!component->Destroyed()) Guarded(component, a_name, [&] { a_call(*component); });
  }
}

static std::vector<Component*> ShownWith(Component::Hook a_hook) {
  auto found = SceneTree::CollectAll(
      [&](const Component& a_component) { return a_component.Owner().Shown() && (HooksOf(a_component) & a_hook); });
  std::ranges::sort(found, {}, &Component::Id);
  return found;
}

void SceneTree::NotifyPaused(bool a_paused) {
  CallEach(ShownWith(Component::HookPaused), "OnPaused", [&](Component& a) {
    if (a.Owner().Shown()) a.OnPaused(a_paused);
  });
}
void SceneTree::NotifyFocus(bool a_focused) {
  CallEach(ShownWith(Component::HookFocus), "OnFocus", [&](Component& a) {
    if (a.Owner().Shown()) a.OnFocus(a_focused);
  });
}
void SceneTree::RunDebugPanels() {
  std::vector<Component*> panels = The().debugPanels;
  std::ranges::sort(panels, {}, &Component::Id);
  CallEach(std::move(panels), "OnDebugPanel", [](Component& a) {
    if (a.Running()) a.OnDebugPanel();
  });
}

void SceneTree::NotifyQuit() {
  auto found = CollectAll([](const Component& a) { return a.m_created && (HooksOf(a) & Component::HookQuit); });
  std::ranges::sort(found, [](const Component* a, const Component* b) {
    const int first = a->Type().Facts().frameOrder;
    const int second = b->Type().Facts().frameOrder;
    return first != second ? first > second : a->Id() > b->Id();
  });
  CallEach(std::move(found), "OnQuit", [](Component& a) {
    MainThread::RunPosted();  // passes on the results of worker threads that the previous hook has waited for
    if (!a.Destroyed()) a.OnQuit();
  });
}

// Also destroys objects that the hooks add to the root meanwhile.
void SceneTree::DestroyScene() {
  constexpr int c_mostRounds = 100;  // limits objects that create new ones whenever they are destroyed
  for (int round = 0; round < c_mostRounds; ++round) {
    Trees roots;
    for (const Ref<SceneObject>& root : The().roots) {
      if (!root.Peek()->m_isKept) roots.push_back(root);
    }
    if (roots.empty()) return;
    for (const Ref<SceneObject>& root : roots) {
      if (root && !root->m_parent && !root->m_isKept) DestroyTree(*root);
    }
  }
}

void SceneTree::DestroyEverything() {
  State& state = The();
  state.isClosed = true;
  while (!state.roots.empty()) {
    Trees roots = state.roots;
    std::ranges::sort(roots, std::greater<>(), [](const Ref<SceneObject>& a) { return a.Peek()->Id(); });
    for (const Ref<SceneObject>& root : roots) {
      if (root && !root->m_parent) DestroyTree(*root);
    }
  }
}

}  // namespace qorv
