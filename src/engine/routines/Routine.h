// Work that is spread over frames. A function that returns Routine runs step by step; what it awaits says when it
// goes on:
//
//   Routine View::CloseCR(float a_delay) {   // parameters by value: they outlive the call
//     co_await Seconds(a_delay);
//     co_await While([this] { return m_fading; });
//     co_await Run(m_list->EmptyCR());
//     Destroy(&Owner());
//   }
//   m_closing = Start(CloseCR(0.5f));        // on a component; the first step runs inside the call
//
// A routine ends with its component and when the component's object is no longer shown; its locals are destroyed.
// Several that are due in the same step of a frame go on in the order in which they were started. Main thread only.
//
// Inside an awaited statement a lambda captures by reference or `this` only, and no record is put together from
// objects: GCC 12 would destroy the copies twice. Name it in a statement of its own first (AwaitedStatementsTest looks
// for it).
#pragma once

#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <functional>
#include <utility>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Component;
class Operation;
class Value;
struct RoutineTask;

// A routine that was not started yet. Whoever holds it may start it once; dropping it destroys it.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  Routine() noexcept = default;
  explicit Routine(Frame a_frame) noexcept : m_frame(a_frame) {}
  Routine(Routine&& a_other) noexcept : m_frame(std::exchange(a_other.m_frame, nullptr)) {}
  Routine& operator=(Routine&& a_other) noexcept {
    std::swap(m_frame, a_other.m_frame);
    return *this;
  }
  ~Routine() {
    if (m_frame) m_frame.destroy();
  }
  explicit operator bool() const noexcept { return static_cast<bool>(m_frame); }

 private:
  friend class Stepper;
  friend struct ThroughWait;
  Frame m_frame;
};

// Names a started routine; empty for one that ended in its first step. Stays valid, and equal to its copies, for ever.
class RoutineHandle {
 public:
  RoutineHandle() noexcept = default;
  explicit operator bool() const noexcept { return m_number != 0; }
  bool Running() const noexcept;
  // It never goes on and its locals are destroyed now. A routine that stops itself runs on to its next wait.
  void Stop();
  bool operator==(const RoutineHandle&) const = default;

 private:
  friend class Routines;
  RoutineHandle(RoutineTask* a_task, uint64_t a_number) : m_task(a_task), m_number(a_number) {}

  RoutineTask* m_task = nullptr;
  uint64_t m_number = 0;
};

// A condition of one's own to wait for: asked at once, then once a frame, until it no longer waits.
class WaitObject : public Object {
 public:
  virtual bool Waits() = 0;
};

// Waits while the test is true. The test may have effects.
class While : public WaitObject {
 public:
  using Test = std::function<bool()>;
  explicit While(Test a_test) : TestCondition(std::move(a_test)) {}
  static Ref<WaitObject> True(Test a_test) { return New<While>(std::move(a_test)); }
  bool Waits() override { return TestCondition(); }

  Test TestCondition;
};

// What a routine waits for. Can be awaited in turn, as code that steps a routine by hand does (see Stepper).
class Wait {
 public:
  enum class Kind : uint8_t { NextFrame, EndOfFrame, Seconds, RealSeconds, Condition, Routine };

  Wait() = default;
  explicit Wait(Kind a_kind, double a_seconds = 0) : m_kind(a_kind), m_seconds(a_seconds) {}
  explicit Wait(Ref<WaitObject> a_condition) : m_kind(Kind::Condition), m_condition(std::move(a_condition)) {}
  explicit Wait(RoutineHandle a_routine) : m_kind(Kind::Routine), m_routine(a_routine) {}

  Kind What() const { return m_kind; }
  double Duration() const { return m_seconds; }
  const Ref<WaitObject>& Condition() const { return m_condition; }
  RoutineHandle Awaited() const { return m_routine; }

  // Whether there is nothing to wait for. Conditions are asked here.
  bool IsOver() const;

 private:
  Kind m_kind = Kind::NextFrame;
  double m_seconds = 0;
  Ref<WaitObject> m_condition;
  RoutineHandle m_routine;
};

// The step of routines in the next frame; never in this one.
inline Wait NextFrame() {
  return Wait();
}
// After everything else in this frame, before it is drawn; asked for there, at the next frame's end.
inline Wait EndOfFrame() {
  return Wait(Wait::Kind::EndOfFrame);
}
// By the game's clock, and by real time. 0 or less: the next frame.
inline Wait Seconds(float a_seconds) {
  return Wait(Wait::Kind::Seconds, a_seconds);
}
inline Wait RealSeconds(float a_seconds) {
  return Wait(Wait::Kind::RealSeconds, a_seconds);
}
// Until the engine's operation is done; none costs one frame.
Wait Done(const Ref<Operation>& a_operation);
// Until that routine ended or was stopped; then on at once. An empty handle costs one frame.
Wait Done(RoutineHandle a_routine);

// Runs a routine step by step, whatever it waits for. Errors reach the caller.
//
//   while (stepper.Step()) co_await stepper.Wait();   // the same as awaiting the routine itself
class Stepper {
 public:
  Stepper() noexcept = default;
  explicit Stepper(Routine a_routine);
  Stepper(Stepper&& a_other) noexcept;
  Stepper& operator=(Stepper&& a_other) noexcept;
  ~Stepper();

  // Runs up to the next wait; false when the routine ended.
  bool Step();
  bool Ended() const { return !m_outer; }
  // What it waits for now, to be awaited as it is: a condition was already asked for this frame.
  struct Waiting {
    qorv::Wait wait;
  };
  Waiting Wait() const { return {m_wait}; }
  const qorv::Wait& WaitsFor() const { return m_wait; }

 private:
  friend struct Routine::promise_type;
  friend struct ThroughWait;
  friend struct RunWait;
  friend class Routines;

  static Stepper* s_running;  // the innermost one whose routine is on the call stack

  // For the scheduler, which uses one again and again.
  void Begin(Routine a_routine, Component& a_component);
  bool IsEmpty() const { return !m_outer && m_letGo.empty(); }

  Routine m_outer;
  Routine::Frame m_inner;  // of the routines that wait through each other the last
  qorv::Wait m_wait;
  bool m_waits = false;
  Component* m_component = nullptr;    // what routines that it runs are started on
  std::vector<RoutineHandle> m_letGo;  // routines that it ran and did not wait for to their end
};

// Starts the routine on the component that this one runs on, and waits for its end. The first step runs inside this
// one's, the others are driven by the frame. It ends with this one.
struct [[nodiscard]] RunWait {
  explicit RunWait(Routine a_routine) : routine(std::move(a_routine)) {}
  RunWait(RunWait&&) = default;
  ~RunWait() { started.Stop(); }
  bool await_ready();
  void await_suspend(Routine::Frame a_frame);
  void await_resume();

  Routine routine;
  RoutineHandle started;
};
inline RunWait Run(Routine a_routine) {
  return RunWait(std::move(a_routine));
}

// Runs the routine as a part of this one: its waits are this one's own, so that stepping by hand reaches them, and its
// errors arrive here.
struct [[nodiscard]] ThroughWait {
  bool await_ready() const noexcept { return !inner; }
  void await_suspend(Routine::Frame a_frame);
  void await_resume();

  Routine inner;
};
inline ThroughWait Through(Routine a_routine) {
  return {std::move(a_routine)};
}

struct Routine::promise_type {
  struct PlainWait {
    Wait wait;
    bool isAsked = false;
    bool await_ready() const { return !isAsked && wait.IsOver(); }
    void await_suspend(Frame a_frame) { a_frame.promise().Suspend(std::move(wait)); }
    void await_resume() const noexcept {}
  };
  struct End {
    bool await_ready() const noexcept { return false; }
    void await_suspend(Frame a_frame) noexcept;
    void await_resume() const noexcept {}
  };

  static void* operator new(size_t a_size);
  static void operator delete(void* a_memory, size_t a_size) noexcept;

  Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() const noexcept { return {}; }
  End final_suspend() const noexcept { return {}; }
  void return_void() const noexcept {}
  void unhandled_exception() noexcept { error = std::current_exception(); }

  PlainWait await_transform(Wait a_wait) { return {std::move(a_wait)}; }
  PlainWait await_transform(Stepper::Waiting a_waiting) { return {std::move(a_waiting.wait), true}; }
  PlainWait await_transform(While a_condition) { return {Wait(While::True(std::move(a_condition.TestCondition)))}; }
  template <std::derived_from<WaitObject> T>
  PlainWait await_transform(const Ref<T>& a_condition) {
    return {a_condition ? Wait(Ref<WaitObject>(a_condition)) : Wait()};
  }
  RunWait&& await_transform(RunWait&& a_wait) { return std::move(a_wait); }
  ThroughWait&& await_transform(ThroughWait&& a_wait) { return std::move(a_wait); }

  void Suspend(Wait a_wait);

  Frame outer;  // waits through this one
  std::exception_ptr error;
};

// A described method may give back a Routine; whoever calls it by name takes it out with TakeRoutine and starts it.
Value ResultValue(Routine&& a_routine);
Routine TakeRoutine(const Value& a_result);

}  // namespace qorv
