// A coroutine for unit behaviour that takes many ticks, such as moving to a target, attacking or wandering. The caller
// advances it once per logic tick and reads a result each time:
//
//   BehaviourNode UnitInstance::RunCinematic() {
//     while (m_cinematicMode) co_yield NodeResult::Continue;
//     co_yield NodeResult::Success;
//   }
//
// A node that runs another node passes on its results, and stops at the first result other than Continue:
//
//   BehaviourNode wander = Wander();
//   while (wander.Advance() && wander.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
//
// Parameters must be passed by value. A node cannot be restarted; create a new one instead.
#pragma once

#include <coroutine>
#include <cstdint>
#include <utility>

#include "foundation/Recycled.h"

namespace qorv {

enum class NodeResult : int32_t { Continue, Failure, Success };

class [[nodiscard]] BehaviourNode {
 public:
  struct promise_type : Recycled {
    NodeResult result = NodeResult::Continue;

    BehaviourNode get_return_object() { return BehaviourNode(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always yield_value(NodeResult a_result) noexcept {
      result = a_result;
      return {};
    }
    void return_void() noexcept {}
    void unhandled_exception() { throw; }  // rethrows to the caller of Advance
  };
  using Frame = std::coroutine_handle<promise_type>;

  BehaviourNode() noexcept = default;
  explicit BehaviourNode(Frame a_frame) noexcept : m_frame(a_frame) {}
  BehaviourNode(BehaviourNode&& a_other) noexcept : m_frame(std::exchange(a_other.m_frame, nullptr)) {}
  BehaviourNode& operator=(BehaviourNode&& a_other) noexcept {
    std::swap(m_frame, a_other.m_frame);
    return *this;
  }
  ~BehaviourNode() { Dispose(); }

  explicit operator bool() const noexcept { return static_cast<bool>(m_frame); }

  // Runs to the next result. Returns false if the node has ended instead. Result() then still returns the last result.
  bool Advance();
  NodeResult Result() const { return m_frame ? m_frame.promise().result : NodeResult::Continue; }
  void Dispose() {
    if (m_frame) std::exchange(m_frame, nullptr).destroy();
  }

 private:
  Frame m_frame;
};

}  // namespace qorv
