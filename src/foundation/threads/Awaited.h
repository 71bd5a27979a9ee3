// A value that takes a while to make: the pixels of a picture, the samples of a sound. It is made when it is first
// asked for, or before that by a worker; whoever asks meanwhile waits for it. What nobody holds any more is not made.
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
