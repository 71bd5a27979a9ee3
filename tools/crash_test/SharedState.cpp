#include "tools/crash_test/SharedState.h"

#include <sys/mman.h>

#include <cstring>
#include <new>

namespace qorv {

static void* Memory() {
  static void* s_memory =
      ::mmap(nullptr, sizeof(SharedState), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (s_memory == MAP_FAILED) throw std::bad_alloc();
  return s_memory;
}

SharedState& SharedState::Shared() {
  static SharedState* s_board = new (Memory()) SharedState;
  return *s_board;
}

void SharedState::Clear() {
  new (&Shared()) SharedState;
}

void SharedState::AddFault(const std::string& a_text) {
  std::strncat(faults, (a_text + "; ").c_str(), sizeof faults - std::strlen(faults) - 1);
}

}  // namespace qorv
