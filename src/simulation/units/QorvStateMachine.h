// A small state machine. States receive the owner in each call and store nothing, so one static object per state serves
// all machines.
#pragma once

namespace qorv {

template <class T>
class QorvState {
 public:
  virtual ~QorvState() = default;
  // Returns the next state, or null to stay. If a state returns itself, it is exited and entered again.
  virtual QorvState* UpdateState(T& a_owner) = 0;
  virtual void EnterState(T& /*a_owner*/) {}
  virtual void ExitState(T& /*a_owner*/) {}
};

template <class T>
class QorvStateMachine {
 public:
  explicit QorvStateMachine(T& a_owner) : m_owner(a_owner) {}

  // Updates the current state, and changes it if requested. A new state is updated for the first time in the next tick.
  void UpdateTick() {
    QorvState<T>* const current = m_currentState;
    QorvState<T>* const next = current ? current->UpdateState(m_owner) : nullptr;
    if (!next) return;
    current->ExitState(m_owner);
    SetCurrentState(next);
  }
  // Sets the state without calling ExitState of the previous one.
  void SetCurrentState(QorvState<T>* a_state) {
    m_currentState = a_state;
    if (a_state) a_state->EnterState(m_owner);
  }

 private:
  T& m_owner;
  QorvState<T>* m_currentState = nullptr;
};

}  // namespace qorv
