// Something the engine does over several frames: loading, downloading, playing a sound to its end.
// Wait for it with `co_await Done(operation)`.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Operation : public Object {
  QORV_TYPE(Operation, Object)
 public:
  Operation() = default;
  bool Done() const { return m_done; }
  float Progress() const { return m_done ? 1.0f : m_progress; }
  // The result, for operations that produce an object; null otherwise.
  const Ref<Object>& Result() const { return m_result; }
  template <class T>
  Ref<T> ResultAs() const {
    return As<T>(m_result);
  }

  // Called on the main thread by the code that performs the operation.
  void SetProgress(float a_share) { m_progress = a_share; }
  void Finish(Ref<Object> a_result = nullptr) {
    m_result = std::move(a_result);
    m_done = true;
  }

 private:
  bool m_done = false;
  float m_progress = 0;
  Ref<Object> m_result;
};

}  // namespace qorv
