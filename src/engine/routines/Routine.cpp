#include "engine/routines/Routine.h"

#include "engine/routines/Operation.h"
#include "engine/routines/Routines.h"
#include "engine/scene/Component.h"
#include "foundation/Recycled.h"
#include "foundation/types/Value.h"

namespace qorv {

void* Routine::promise_type::operator new(size_t a_size) {
  return Recycled::operator new(a_size);
}
void Routine::promise_type::operator delete(void* a_memory, size_t a_size) noexcept {
  Recycled::operator delete(a_memory, a_size);
}

void Routine::promise_type::Suspend(Wait a_wait) {
  Stepper::s_running->m_wait = std::move(a_wait);
  Stepper::s_running->m_waits = true;
}

void Routine::promise_type::End::await_suspend(Frame a_frame) noexcept {
  Stepper::s_running->m_inner = a_frame.promise().outer;
}

bool Wait::IsOver() const {
  switch (m_kind) {
    case Kind::Condition:
      return !m_condition->Waits();
    case Kind::Routine:
      return !m_routine.Running();
    default:
      return false;
  }
}

Wait Done(const Ref<Operation>& a_operation) {
  if (!a_operation) return NextFrame();
  return Wait(While::True([operation = a_operation] { return !operation->Done(); }));
}

Wait Done(RoutineHandle a_routine) {
  return a_routine ? Wait(a_routine) : NextFrame();
}

Stepper* Stepper::s_running = nullptr;

Stepper::Stepper(Routine a_routine) : m_outer(std::move(a_routine)), m_inner(m_outer.m_frame) {}
Stepper::Stepper(Stepper&& a_other) noexcept {
  *this = std::move(a_other);
}
Stepper& Stepper::operator=(Stepper&& a_other) noexcept {
  std::swap(m_outer, a_other.m_outer);
  std::swap(m_inner, a_other.m_inner);
  std::swap(m_wait, a_other.m_wait);
  std::swap(m_component, a_other.m_component);
  std::swap(m_detached, a_other.m_detached);
  return *this;
}
void Stepper::Begin(Routine a_routine, Component& a_component) {
  m_outer = std::move(a_routine);
  m_inner = m_outer.m_frame;
  m_wait = {};
  m_component = &a_component;
}
Stepper::~Stepper() {
  m_outer = Routine();
  for (RoutineHandle routine : m_detached) routine.Stop();
}

bool Stepper::Step() {
  if (!m_outer) return false;
  struct Running {
    explicit Running(Stepper* a_stepper) : before(std::exchange(s_running, a_stepper)) {}
    ~Running() { s_running = before; }
    Stepper* before;
  };
  std::exception_ptr error;
  {
    Running running(this);
    if (running.before && !m_component) m_component = running.before->m_component;
    m_waits = false;
    // If a routine ends, or continues with another one through ThroughWait, the next routine resumes in the same step.
    while (!m_waits && m_inner) m_inner.resume();
    if (m_waits) return true;
    error = m_outer.m_frame.promise().error;
  }
  m_outer = Routine();
  if (error) std::rethrow_exception(error);
  return false;
}

void ThroughWait::await_suspend(Routine::Frame a_frame) {
  inner.m_frame.promise().outer = a_frame;
  Stepper::s_running->m_inner = inner.m_frame;
}

void ThroughWait::await_resume() {
  if (inner && inner.m_frame.promise().error) std::rethrow_exception(inner.m_frame.promise().error);
}

bool RunWait::await_ready() {
  Component* component = Stepper::s_running->m_component;
  if (!component) throw MissingObject("Run requires a component, but this routine is run by a Stepper without one.");
  if (!Routines::CanStart(*component)) return false;
  started = component->Start(std::move(routine));
  return !started;
}

// If the routine could not be started, waits for one frame. A routine that has hidden its own object ends during that
// frame.
void RunWait::await_suspend(Routine::Frame a_frame) {
  a_frame.promise().Suspend(Done(started));
}

void RunWait::await_resume() {
  // If this routine is resumed by a Stepper before the started one has ended, the started one continues on its own.
  if (started.Running()) Stepper::s_running->m_detached.push_back(std::exchange(started, {}));
}

namespace {

struct RoutineResult : Object {
  explicit RoutineResult(Routine&& a_routine) : routine(std::move(a_routine)) {}
  Routine routine;
};

}  // namespace

Value ResultValue(Routine&& a_routine) {
  return Value(static_cast<Object*>(New<RoutineResult>(std::move(a_routine)).Get()));
}

Routine TakeRoutine(const Value& a_result) {
  auto* result = dynamic_cast<RoutineResult*>(a_result.GetObject());
  return result ? std::move(result->routine) : Routine();
}

}  // namespace qorv
