// Errors that stand for mistakes of the program itself. They end the hook, routine or command that made them;
// what comes from outside (files, replies, content) is reported by return values instead.
#pragma once

#include <stdexcept>

namespace qorv {

// A reference to nothing, or to something that was destroyed, was used.
struct MissingObject : std::logic_error {
  using std::logic_error::logic_error;
};

// An object or value is not of the type that was asked for.
struct WrongType : std::logic_error {
  using std::logic_error::logic_error;
};

// The object refuses this operation at all times.
struct NotSupported : std::logic_error {
  using std::logic_error::logic_error;
};

struct IndexOutOfRange : std::out_of_range {
  using std::out_of_range::out_of_range;
};

}  // namespace qorv
