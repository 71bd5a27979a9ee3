// A stored form cannot be read or written. The lists, objects and files that hold one decide what that means.
#pragma once

#include <stdexcept>

namespace qorv {

struct SerializerError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace qorv
