// Base of small things that come and go many times in each frame or tick: the memory of those that are gone is kept by
// size for the next ones. With address checks on, each has memory of its own, so that a late use shows.
#pragma once

#include <cstddef>

namespace qorv {

struct Recycled {
  static void* operator new(size_t a_size);
  static void operator delete(void* a_memory, size_t a_size) noexcept;
};

}  // namespace qorv
