// A value that takes long to compute, such as the pixels of a picture or the samples of a sound. It is computed once:
// by the first Get(), or earlier on a Worker passed to ComputeOn. Get() blocks while another thread computes the value.
// If all copies of the LazyValue are destroyed before the Worker starts, the value is not computed.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>

#include "foundation/threads/Worker.h"

namespace qorv {

template <class T>
class LazyValue {
 public:
  explicit LazyValue(std::function<T()> a_compute) : m_shared(std::make_shared<Shared>()) {
    m_shared->compute = std::move(a_compute);
  }

  T& Get() const { return m_shared->Get(); }
  bool IsComputed() const { return m_shared->isComputed; }
  void ComputeOn(Worker& a_worker) const {
    a_worker.Add([shared = std::weak_ptr<Shared>(m_shared)] {
      if (const std::shared_ptr<Shared> held = shared.lock()) held->Get();
    });
  }

 private:
  struct Shared {
    std::once_flag once;
    std::function<T()> compute;
    T value{};
    std::atomic<bool> isComputed = false;

    T& Get() {
      std::call_once(once, [this] {
        value = std::exchange(compute, nullptr)();
        isComputed = true;
      });
      return value;
    }
  };
  std::shared_ptr<Shared> m_shared;
};

}  // namespace qorv
