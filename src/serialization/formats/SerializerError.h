// Thrown if data in one of the list formats cannot be read or written.
#pragma once

#include <stdexcept>

namespace qorv {

struct SerializerError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace qorv
