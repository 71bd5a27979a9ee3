// A base for small objects that are created and destroyed many times per frame or tick. Freed memory is kept per thread
// and size, and reused. With AddressSanitizer each object has memory of its own, so that a use after free is detected.
#pragma once

#include <cstddef>

namespace qorv {

struct Recycled {
  static void* operator new(size_t a_size);
  static void operator delete(void* a_memory, size_t a_size) noexcept;
};

}  // namespace qorv
