// A flag that one thread sets and other threads wait for. An automatic signal releases one waiting thread and is then
// cleared; a manual one stays set until Clear().
#pragma once

#include <initializer_list>
#include <optional>

#include "foundation/time/TimeSpan.h"

namespace qorv {

class Signal {
 public:
  enum Reset { Automatic, Manual };

  explicit Signal(Reset a_reset = Automatic) : m_reset(a_reset) {}
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;

  void Set();
  void Clear();
  void Wait();
  bool Wait(TimeSpan a_longest);  // returns false after the timeout
  bool Test();                    // returns at once; clears an automatic signal

  // Waits for any of the signals and returns the index of the one that was set, the lowest if there are several. Clears
  // only that signal, if it is automatic. Returns nullopt after the timeout.
  static size_t WaitAny(std::initializer_list<Signal*> a_signals);
  static std::optional<size_t> WaitAny(std::initializer_list<Signal*> a_signals, TimeSpan a_longest);

 private:
  bool Take();
  static std::optional<size_t> TakeAny(std::initializer_list<Signal*> a_signals);

  const Reset m_reset;
  bool m_isSet = false;
};

}  // namespace qorv
