// A small state machine. States get the owner with each call, so that one state object can serve many machines.
#pragma once

#include <utility>

#include "foundation/Ref.h"

namespace qorv {

template <class T>
class QorvState : public Object {
 public:
  // The next state; none to stay. A state may give itself, and is left and entered again then.
  virtual Ref<QorvState> UpdateState(T& a_owner) = 0;
  virtual void EnterState(T& /*a_owner*/) {}
  virtual void ExitState(T& /*a_owner*/) {}
};

template <class T>
class QorvStateMachine {
 public:
  explicit QorvStateMachine(T& a_owner) : m_owner(a_owner) {}

  // A state that is entered here is updated for the first time in the next tick.
  void UpdateTick() {
    if (!m_currentState) return;
    const Ref<QorvState<T>> current = m_currentState;
    Ref<QorvState<T>> next = current->UpdateState(m_owner);
    if (!next) return;
    current->ExitState(m_owner);
    SetCurrentState(std::move(next));
  }
  // Without leaving the old one properly.
  void SetCurrentState(Ref<QorvState<T>> a_state) {
    m_currentState = std::move(a_state);
    if (const Ref<QorvState<T>> entered = m_currentState) entered->EnterState(m_owner);
  }
  const Ref<QorvState<T>>& CurrentState() const { return m_currentState; }

 private:
  T& m_owner;
  Ref<QorvState<T>> m_currentState;
};

}  // namespace qorv
