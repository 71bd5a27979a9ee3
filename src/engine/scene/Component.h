// Base class of everything that gives a scene object behaviour. A component overrides the hooks that it needs, in its
// public part, and calls those of its base class where it extends them. docs/frame.md describes their order.
//
// A class may need an event with the name of a hook. An additional base class then has to override the hook:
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

  // The scene object that this component belongs to. Still accessible after the component is destroyed.
  SceneObject& Owner() const { return *m_owner; }
  const std::string& Name() const override;
  void SetName(std::string a_name) override;
  std::string ToString() const override;  // "objectName.ClassName[id]"

  // A disabled component gets no frame hooks, pointer events and ray hits. Its routines continue.
  bool Enabled() const { return m_enabled; }
  void SetEnabled(bool a_enabled);
  // True if the component is enabled and its object is shown.
  bool Running() const { return m_running; }

  // Starts the routine and runs its first step immediately. Returns an empty handle if the routine has ended in that
  // step, or was not started because the object is hidden or the program is quitting.
  RoutineHandle Start(Routine a_routine);
  void StopAll();

  // True if the component is of the class or of a class derived from it.
  bool Is(const TypeInfo& a_class) const;

  // Calls the method of that name, which may be inherited. Returns false if there is none that accepts the argument. If
  // the method returns a Routine, it is started.
  bool Call(std::string_view a_method);
  bool Call(std::string_view a_method, const Value& a_argument);

  // Same as Owner().Get<T>().
  template <class T>
  T* Get() const;

  // Components with lower values run earlier in OnFrame and OnLateFrame, and later in OnQuit. A class sets its own
  // order by redeclaring this constant.
  static constexpr int c_frameOrder = 0;

  // Called once by SceneObject::Add, before any field is filled, also on templates and copies. For engine classes only:
  // screen controls create their ScreenRect here.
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

  // The hooks that a class overrides, determined at compile time, so that the others need not be called.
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
  RoutineTask* m_routines = nullptr;  // the most recently started routine of this component
  uint32_t m_startSlot = 0;           // positions in the SceneTree's lists of components with these hooks
  uint32_t m_frameSlot = 0;
  uint32_t m_lateFrameSlot = 0;
  bool m_enabled = true;
  bool m_running = false;
  bool m_created = false;
  bool m_started = false;
  bool m_ended = false;  // OnDestroyed was called
};

struct HookFinder {
  template <class T>
  static uint32_t Find() {
    using PlainHook = void (Component::*)();
    using FlagHook = void (Component::*)(bool);
    uint32_t hooks = 0;
    if (!std::same_as<decltype(&T::OnStarted), PlainHook>) hooks |= Component::HookStarted;
    if (!std::same_as<decltype(&T::OnFrame), PlainHook>) hooks |= Component::HookFrame;
    if (!std::same_as<decltype(&T::OnLateFrame), PlainHook>) hooks |= Component::HookLateFrame;
    if (!std::same_as<decltype(&T::OnChildrenChanged), PlainHook>) hooks |= Component::HookChildrenChanged;
    if (!std::same_as<decltype(&T::OnRectChanged), PlainHook>) hooks |= Component::HookRectChanged;
    if (!std::same_as<decltype(&T::OnDebugPanel), PlainHook>) hooks |= Component::HookDebugPanel;
    if (!std::same_as<decltype(&T::OnPaused), FlagHook>) hooks |= Component::HookPaused;
    if (!std::same_as<decltype(&T::OnFocus), FlagHook>) hooks |= Component::HookFocus;
    if (!std::same_as<decltype(&T::OnQuit), PlainHook>) hooks |= Component::HookQuit;
    return hooks;
  }
};

template <class T>
ClassFacts Component::Facts() {
  return {HookFinder::Find<T>(), T::c_frameOrder};
}

}  // namespace qorv

#include "engine/scene/SceneObject.h"
