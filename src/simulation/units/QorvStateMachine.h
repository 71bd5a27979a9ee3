// A small state machine. States get the owner with each call and keep nothing themselves, so that one state object,
// which lives for ever, serves all machines.
#pragma once

namespace qorv {

template <class T>
class QorvState {
 public:
  virtual ~QorvState() = default;
  // The next state; none to stay. A state may give itself, and is left and entered again then.
  virtual QorvState* UpdateState(T& a_owner) = 0;
  virtual void EnterState(T& /*a_owner*/) {}
  virtual void ExitState(T& /*a_owner*/) {}
};

template <class T>
class QorvStateMachine {
 public:
  explicit QorvStateMachine(T& a_owner) : m_owner(a_owner) {}

  // A state that is entered here is updated for the first time in the next tick.
  void UpdateTick() {
    QorvState<T>* const current = m_currentState;
    QorvState<T>* const next = current ? current->UpdateState(m_owner) : nullptr;
    if (!next) return;
    current->ExitState(m_owner);
    SetCurrentState(next);
  }
  // Without leaving the old one properly.
  void SetCurrentState(QorvState<T>* a_state) {
    m_currentState = a_state;
    if (a_state) a_state->EnterState(m_owner);
  }

 private:
  T& m_owner;
  QorvState<T>* m_currentState = nullptr;
};

}  // namespace qorv
