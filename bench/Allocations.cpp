#include "bench/Allocations.h"

#include <cstdlib>
#include <new>

static thread_local size_t s_allocations = 0;

size_t qorv::Allocations() {
  return s_allocations;
}

void* operator new(size_t a_size) {
  ++s_allocations;
  if (void* memory = std::malloc(a_size ? a_size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* a_memory) noexcept {
  std::free(a_memory);
}
void operator delete(void* a_memory, size_t) noexcept {
  std::free(a_memory);
}
