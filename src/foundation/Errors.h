// Exceptions for mistakes in the program itself. They end the hook, routine or command that threw them. Failures from
// outside (files, responses, content) are reported by return values instead.
#pragma once

#include <stdexcept>

namespace qorv {

// Thrown when a null reference, or a reference to a destroyed object, is used.
struct MissingObject : std::logic_error {
  using std::logic_error::logic_error;
};

// An object or value is not of the requested type.
struct WrongType : std::logic_error {
  using std::logic_error::logic_error;
};

// The object never supports this operation.
struct NotSupported : std::logic_error {
  using std::logic_error::logic_error;
};

struct IndexOutOfRange : std::out_of_range {
  using std::out_of_range::out_of_range;
};

}  // namespace qorv
