// Coroutines that are spread over several frames. A function that returns Routine runs until it awaits something, and
// resumes when that is over:
//
//   Routine View::CloseCR(float a_delay) {   // parameters by value: they outlive the call
//     co_await Seconds(a_delay);
//     co_await While([this] { return m_fading; });
//     co_await Run(m_list->EmptyCR());
//     Destroy(&Owner());
//   }
//   m_closing = Start(CloseCR(0.5f));        // on a component; the first step runs inside the call
//
// A routine ends with its component, or when the component's object is hidden. Its local variables are destroyed then.
// Routines that are due in the same step of a frame resume in the order in which they were started. Main thread only.
//
// GCC 12 destroys temporaries in a co_await expression twice. Therefore, lambdas in such an expression may only capture
// by reference or `this`, and structures that contain objects must be created in a separate statement before it.
// AwaitedStatementsTest enforces this.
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

// A routine that was not started yet. It can be started once. Destroying it destroys its parameters.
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

// Refers to a started routine. Empty if the routine ended in its first step. Remains valid after the routine has ended.
class RoutineHandle {
 public:
  RoutineHandle() noexcept = default;
  explicit operator bool() const noexcept { return m_number != 0; }
  bool Running() const noexcept;
  // Destroys the routine and its local variables immediately. A routine that stops itself continues until its next
  // co_await.
  void Stop();
  bool operator==(const RoutineHandle&) const = default;

 private:
  friend class Routines;
  RoutineHandle(RoutineTask* a_task, uint64_t a_number) : m_task(a_task), m_number(a_number) {}

  RoutineTask* m_task = nullptr;
  uint64_t m_number = 0;
};

// Base class of custom conditions. Waits is called immediately, then once per frame until it returns false.
class WaitObject : public Object {
 public:
  virtual bool Waits() = 0;
};

// Waits while the function returns true. The function may have side effects.
class While : public WaitObject {
 public:
  using Test = std::function<bool()>;
  explicit While(Test a_test) : TestCondition(std::move(a_test)) {}
  static Ref<WaitObject> True(Test a_test) { return New<While>(std::move(a_test)); }
  bool Waits() override { return TestCondition(); }

  Test TestCondition;
};

// What a routine waits for. Returned by the functions below, and by Stepper::Wait.
class Wait {
 public:
  enum class Kind : uint8_t { NextFrame, EndOfFrame, Seconds, RealSeconds, Condition, Routine };

  Wait() = default;
  explicit Wait(Kind a_kind, double a_seconds = 0) : m_kind(a_kind), m_seconds(a_seconds) {}
  explicit Wait(Ref<WaitObject> a_condition) : m_kind(Kind::Condition), m_condition(std::move(a_condition)) {}
  explicit Wait(RoutineHandle a_routine) : m_kind(Kind::Routine), m_routine(a_routine) {}

  Kind GetKind() const { return m_kind; }
  double Duration() const { return m_seconds; }
  const Ref<WaitObject>& Condition() const { return m_condition; }
  RoutineHandle Awaited() const { return m_routine; }

  // True if there is no need to wait. Evaluates the condition, if there is one.
  bool IsOver() const;

 private:
  Kind m_kind = Kind::NextFrame;
  double m_seconds = 0;
  Ref<WaitObject> m_condition;
  RoutineHandle m_routine;
};

// Resumes in the next frame, together with the other routines.
inline Wait NextFrame() {
  return Wait();
}
// Resumes at the end of this frame, just before drawing. If called at the end of a frame, resumes at the end of the
// next one.
inline Wait EndOfFrame() {
  return Wait(Wait::Kind::EndOfFrame);
}
// Seconds of game time and of real time. 0 or less waits for the next frame.
inline Wait Seconds(float a_seconds) {
  return Wait(Wait::Kind::Seconds, a_seconds);
}
inline Wait RealSeconds(float a_seconds) {
  return Wait(Wait::Kind::RealSeconds, a_seconds);
}
// Waits for the operation to finish. Null waits for one frame.
Wait Done(const Ref<Operation>& a_operation);
// Waits for the routine to end or to be stopped, and resumes in the same frame. An empty handle waits for one frame.
Wait Done(RoutineHandle a_routine);

// Runs a routine step by step. Exceptions are passed on to the caller.
//
//   while (stepper.Step()) co_await stepper.Wait();   // equivalent to awaiting the routine itself
class Stepper {
 public:
  Stepper() noexcept = default;
  explicit Stepper(Routine a_routine);
  Stepper(Stepper&& a_other) noexcept;
  Stepper& operator=(Stepper&& a_other) noexcept;
  ~Stepper();

  // Resumes the routine until its next co_await. Returns false if it has ended.
  bool Step();
  bool Ended() const { return !m_outer; }
  // What the routine is waiting for, as an awaitable. Its condition is not evaluated again in this frame.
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

  static Stepper* s_running;  // the stepper of the innermost routine on the call stack

  // Used by Routines, which reuses steppers.
  void Begin(Routine a_routine, Component& a_component);
  bool IsEmpty() const { return !m_outer && m_detached.empty(); }

  Routine m_outer;
  Routine::Frame m_inner;  // the innermost coroutine in a chain of ThroughWait
  qorv::Wait m_wait;
  bool m_waits = false;
  Component* m_component = nullptr;       // component for routines that this one starts with Run
  std::vector<RoutineHandle> m_detached;  // routines that were started with Run, but were left before they ended
};

// Starts another routine on the same component and waits until it ends. Its first step runs immediately, and the frame
// loop resumes it afterwards. If the waiting routine is stopped, so is the other one.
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

// Runs another routine as a part of this one. Unlike with Run, a Stepper of this routine also steps through the other
// one, and its exceptions are thrown here.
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
    bool isEvaluated = false;
    bool await_ready() const { return !isEvaluated && wait.IsOver(); }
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

  Frame outer;  // the coroutine that awaits this one through ThroughWait
  std::exception_ptr error;
};

// For described methods that return a Routine. Callers that call them by name get the routine with TakeRoutine and
// start it.
Value ResultValue(Routine&& a_routine);
Routine TakeRoutine(const Value& a_result);

}  // namespace qorv
