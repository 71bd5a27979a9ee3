// Base of everything that lives on a scene object. A component overrides the hooks that it needs (in its public part)
// and calls the base's itself where it extends them. Their order: docs/frame.md.
//
// A class may need an event that is called like a hook. A base of its own then takes the hook over:
//
//   struct SummaryHooks : Component {
//     void OnDestroyed() final { WhenDestroyed(); }
//     virtual void WhenDestroyed() = 0;
//   };
//   class Summary : public SummaryHooks {
//     QORV_TYPE(Summary, Component)
//    public:
//     Event<> OnDestroyed;
#pragma once

#include <concepts>
#include <string_view>

#include "engine/scene/EngineObject.h"

namespace qorv {

class Routine;
class RoutineHandle;
struct RoutineTask;
class SceneObject;
class ScreenRect;
class Value;

class Component : public EngineObject {
  QORV_TYPE(Component, EngineObject)
 public:
  Component();
  ~Component() override;

  // The scene object that it is on; stays readable after the end.
  SceneObject& Owner() const { return *m_owner; }
  const std::string& Name() const override;
  void SetName(std::string a_name) override;
  std::string ToString() const override;  // "objectName.ClassName[id]"

  // The own switch. Off: no frame hooks, pointer events and rays; routines go on.
  bool Enabled() const { return m_enabled; }
  void SetEnabled(bool a_enabled);
  // Enabled, on an object that is shown.
  bool Running() const { return m_running; }

  // Runs the first step inside the call. Empty when the routine ended there, when the object is not shown, and once
  // the program has quit.
  RoutineHandle Start(Routine a_routine);
  void StopAll();

  // Whether it is of the class or a derived one.
  bool Is(const TypeInfo& a_class) const;

  // Calls the method of that name, also an inherited one; false when there is none that takes the argument. A method
  // that gives back a Routine is started here.
  bool Call(std::string_view a_method);
  bool Call(std::string_view a_method, const Value& a_argument);

  // Short for the owner's.
  template <class T>
  T* Get() const;

  // Lower runs earlier in OnFrame and OnLateFrame, and later in OnQuit. A class sets its own by declaring it again.
  static constexpr int c_frameOrder = 0;

  // Called once inside SceneObject::Add, before any field is filled, also on templates and copies. Not for the game:
  // a screen control finds or makes its rectangle here.
  virtual void OnAttached() {}

  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  virtual void OnStarted() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*a_paused*/) {}
  virtual void OnFocus(bool /*a_focused*/) {}
  virtual void OnQuit() {}
  virtual void OnChildrenChanged() {}
  virtual void OnRectChanged() {}
  virtual void OnDebugPanel() {}

  // Which hooks a class has is read off the class itself, so that nobody is called for nothing.
  enum Hook : uint32_t {
    HookStarted = 1,
    HookFrame = 2,
    HookLateFrame = 4,
    HookChildrenChanged = 8,
    HookRectChanged = 16,
    HookDebugPanel = 32,
    HookPaused = 64,
    HookFocus = 128,
    HookQuit = 256,
  };
  template <class T>
  static ClassFacts Facts();

 private:
  friend class SceneObject;
  friend class SceneTree;  // the part of the scene code that runs the hooks
  friend class Routines;

  SceneObject* m_owner = nullptr;
  RoutineTask* m_routines = nullptr;  // the newest of those that run on it
  uint32_t m_startSlot = 0;           // its places among those that have the hooks
  uint32_t m_frameSlot = 0;
  uint32_t m_lateFrameSlot = 0;
  bool m_enabled = true;
  bool m_running = false;
  bool m_created = false;
  bool m_started = false;
  bool m_ended = false;  // OnDestroyed is running or through
};

struct HookFinder {
  template <class T>
  static uint32_t Find() {
    using Plain = void (Component::*)();
    using Told = void (Component::*)(bool);
    uint32_t hooks = 0;
    if (!std::same_as<decltype(&T::OnStarted), Plain>) hooks |= Component::HookStarted;
    if (!std::same_as<decltype(&T::OnFrame), Plain>) hooks |= Component::HookFrame;
    if (!std::same_as<decltype(&T::OnLateFrame), Plain>) hooks |= Component::HookLateFrame;
    if (!std::same_as<decltype(&T::OnChildrenChanged), Plain>) hooks |= Component::HookChildrenChanged;
    if (!std::same_as<decltype(&T::OnRectChanged), Plain>) hooks |= Component::HookRectChanged;
    if (!std::same_as<decltype(&T::OnDebugPanel), Plain>) hooks |= Component::HookDebugPanel;
    if (!std::same_as<decltype(&T::OnPaused), Told>) hooks |= Component::HookPaused;
    if (!std::same_as<decltype(&T::OnFocus), Told>) hooks |= Component::HookFocus;
    if (!std::same_as<decltype(&T::OnQuit), Plain>) hooks |= Component::HookQuit;
    return hooks;
  }
};

template <class T>
ClassFacts Component::Facts() {
  return {HookFinder::Find<T>(), T::c_frameOrder};
}

}  // namespace qorv

#include "engine/scene/SceneObject.h"
