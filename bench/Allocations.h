// How much a piece of code allocates: report the difference before and after as a counter.
#pragma once

#include <cstddef>

namespace qorv {

// All calls of `new` on this thread so far.
size_t Allocations();

}  // namespace qorv
