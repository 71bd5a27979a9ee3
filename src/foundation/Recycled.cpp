#include "foundation/Recycled.h"

#include <new>
#include <utility>

namespace qorv {

namespace {

class Store {
 public:
  static constexpr size_t c_step = 32;
  static constexpr size_t c_sizes = 64;

  ~Store() {
    for (Free*& free : m_free) {
      while (free) ::operator delete(std::exchange(free, free->next));
    }
    m_closed = true;
  }
  void* Take(size_t a_size) {
    const size_t place = (a_size - 1) / c_step;
    if (place >= c_sizes) return ::operator new(a_size);
    if (!m_free[place]) return ::operator new((place + 1) * c_step);
    return std::exchange(m_free[place], m_free[place]->next);
  }
  void Release(void* a_memory, size_t a_size) {
    const size_t place = (a_size - 1) / c_step;
    if (place >= c_sizes || m_closed) return ::operator delete(a_memory);
    m_free[place] = new (a_memory) Free{m_free[place]};
  }

 private:
  struct Free {
    Free* next;
  };
  Free* m_free[c_sizes] = {};
  bool m_closed = false;
};

#ifdef __SANITIZE_ADDRESS__
constexpr bool c_recycles = false;
#else
constexpr bool c_recycles = true;
#endif

thread_local Store s_store;

}  // namespace

void* Recycled::operator new(size_t a_size) {
  return c_recycles ? s_store.Take(a_size) : ::operator new(a_size);
}
void Recycled::operator delete(void* a_memory, size_t a_size) noexcept {
  c_recycles ? s_store.Release(a_memory, a_size) : ::operator delete(a_memory);
}

}  // namespace qorv
