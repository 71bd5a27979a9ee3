// Counts heap allocations. A benchmark reports the difference before and after its loop as a counter.
#pragma once

#include <cstddef>

namespace qorv {

// Returns the number of calls of `new` on this thread so far.
size_t Allocations();

}  // namespace qorv
