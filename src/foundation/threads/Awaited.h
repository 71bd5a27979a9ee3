// A value that takes long to compute, such as the pixels of a picture or the samples of a sound. It is computed once:
// by the first Get(), or earlier on a Worker passed to MakeBy. Get() blocks while another thread computes the value. If
// all copies of the Awaited are destroyed before the Worker starts, the value is not computed.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>

#include "foundation/threads/Worker.h"

namespace qorv {

template <class T>
class Awaited {
 public:
  explicit Awaited(std::function<T()> a_make) : m_shared(std::make_shared<Shared>()) {
    m_shared->make = std::move(a_make);
  }

  T& Get() const { return m_shared->Get(); }
  bool IsMade() const { return m_shared->isMade; }
  void MakeBy(Worker& a_worker) const {
    a_worker.Add([shared = std::weak_ptr<Shared>(m_shared)] {
      if (const std::shared_ptr<Shared> held = shared.lock()) held->Get();
    });
  }

 private:
  struct Shared {
    std::once_flag once;
    std::function<T()> make;
    T value{};
    std::atomic<bool> isMade = false;

    T& Get() {
      std::call_once(once, [this] {
        value = std::exchange(make, nullptr)();
        isMade = true;
      });
      return value;
    }
  };
  std::shared_ptr<Shared> m_shared;
};

}  // namespace qorv
