// What one thread sets and others wait for. An automatic signal lets one wait through and is clear again; a manual
// one stays set until it is cleared. For a worker that sleeps until there is work or an end to it.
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
  bool Wait(TimeSpan a_longest);  // false when the time was up
  bool Test();                    // without waiting; clears an automatic signal

  // Waits for any of them and gives the index of the one that let it through, the lowest when several are set. Only
  // that one is cleared. Nothing when the time was up.
  static size_t WaitAny(std::initializer_list<Signal*> a_signals);
  static std::optional<size_t> WaitAny(std::initializer_list<Signal*> a_signals, TimeSpan a_longest);

 private:
  bool Take();
  static std::optional<size_t> TakeAny(std::initializer_list<Signal*> a_signals);

  const Reset m_reset;
  bool m_isSet = false;
};

}  // namespace qorv
