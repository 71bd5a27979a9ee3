// Exceptions for mistakes in the program itself. They end the hook, routine or command that threw them. Failures from
// outside (files, responses, content) are reported by return values instead.
#pragma once

#include <stdexcept>

#include "foundation/Backtrace.h"

namespace qorv {

// The base of all exceptions below. LogText adds the calls that led to the exception to its message.
struct Traced {
  virtual ~Traced() = default;
  const Backtrace calls{12};
};

// Thrown when a null reference, or a reference to a destroyed object, is used.
struct MissingObject : std::logic_error, Traced {
  using std::logic_error::logic_error;
};

// An object or value is not of the requested type.
struct WrongType : std::logic_error, Traced {
  using std::logic_error::logic_error;
};

// The object never supports this operation.
struct NotSupported : std::logic_error, Traced {
  using std::logic_error::logic_error;
};

struct IndexOutOfRange : std::out_of_range, Traced {
  using std::out_of_range::out_of_range;
};

}  // namespace qorv
