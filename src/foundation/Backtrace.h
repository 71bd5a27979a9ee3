// Records which functions are running, innermost first. The text "qorv 0x5f3a10 0x21c4e8 libc.so.6 0x27249" contains
// two addresses in the program and one in a library. `addr2line -Cfipe qorv 0x5f3a10` prints the function and its line.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

namespace qorv {

class Backtrace {
 public:
  // Omits the outermost functions if there are more than a_most. Safe in signal handlers.
  explicit Backtrace(size_t a_most) noexcept;

  // Returns the length of the text, which is cut off if it is too long. Safe in signal handlers.
  size_t Write(std::span<char> a_text) const noexcept;
  std::string ToText() const;

 private:
  std::array<uintptr_t, 40> m_calls;  // not initialized beyond m_count
  size_t m_count = 0;
};

}  // namespace qorv
