// Manages the lifecycle of everything in the scene: which hooks are called, in which order, and how objects are
// destroyed. Used only within the engine.
//
// Hooks may change anything, including the object that they are called on. Therefore, each traversal first collects the
// components, then checks each one again before its hook is called. Destroyed objects stay in memory until the end of
// the frame (FreeDestroyed).
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class NameIndex;

class SceneTree {
 public:
  using Trees = std::vector<Ref<SceneObject>>;

  static NameIndex& Names();
  // The children of the parent, or the root objects if it is null.
  static Trees& Siblings(SceneObject* a_parent);
  static void Enter(std::span<const Ref<SceneObject>> a_trees, SceneObject* a_parent);
  static void Move(SceneObject& a_object, SceneObject* a_parent, Keep a_keep);
  // Applies a change of `active` or `enabled`: shows or hides the tree, or enables or disables the component.
  static void Update(SceneObject& a_object);
  static void Update(Component& a_component);
  static void Attach(Component& a_component, SceneObject& a_owner);
  static void NotifyChildrenChanged(SceneObject* a_parent);
  static void NotifyRectChanged(SceneObject& a_object);  // called by ScreenRect

  static void DestroyLater(EngineObject& a_object);
  static void DestroyAfter(EngineObject& a_object, float a_seconds);
  static void DestroyNow(EngineObject& a_object);

  // The steps of a frame.
  static void RunStarted();
  static void MarkDueForFrame();  // components that are added later are not called by RunFrame
  static void RunFrame();
  static void RunLateFrame();
  static void DestroyPending();
  static void FreeDestroyed();

  static void NotifyPaused(bool a_paused);
  static void NotifyFocus(bool a_focused);
  static void RunDebugPanels();
  static void NotifyQuit();
  static void DestroyScene();       // destroys all trees except those with KeepAcrossScenes
  static void DestroyEverything();  // destroys the newest trees first; nothing can be shown afterwards

  // Collects the components of the tree that pass the test, parents first.
  template <class Test>
  static void Collect(const SceneObject& a_top, std::vector<Component*>& a_found, Test a_test) {
    for (const Ref<Component>& component : a_top.m_components) {
      if (a_test(*component.Peek())) a_found.push_back(component.Peek());
    }
    for (const Ref<SceneObject>& child : a_top.m_children) Collect(*child.Peek(), a_found, a_test);
  }
  template <class Test>
  static std::vector<Component*> CollectAll(Test a_test) {
    std::vector<Component*> found;
    for (const Ref<SceneObject>& root : Siblings(nullptr)) Collect(*root.Peek(), found, a_test);
    return found;
  }

 private:
  template <class Call>
  static void CallHook(SceneObject& a_object, Component::Hook a_hook, const char* a_name, Call a_call);
  static void MarkInScene(SceneObject& a_object);
  struct State;
  static State& The();

  static bool Shows(const SceneObject& a_object);
  static void Show(std::span<SceneObject* const> a_tops);
  static void Hide(SceneObject& a_top);
  static void MarkShown(SceneObject& a_object, std::vector<Component*>& a_components);
  static void MarkHidden(SceneObject& a_object);
  static void Create(Component& a_component);
  static void Enable(Component& a_component);
  static void Disable(Component& a_component);
  static void DestroyTree(SceneObject& a_top);
  static void DestroyComponent(Component& a_component);
  static void Put(SceneObject& a_object, SceneObject* a_parent);
  static Ref<SceneObject> TakeOut(SceneObject& a_object);
  static void Release(SceneObject& a_object);
  static void Release(Ref<Component> a_component);
};

}  // namespace qorv
