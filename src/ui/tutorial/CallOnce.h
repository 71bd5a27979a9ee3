// Functions that wait for the end of a clip: called once, then forgotten. They may ask for the next clip at once.
#pragma once

#include <functional>
#include <utility>

#include "foundation/events/Event.h"

namespace qorv {

inline void CallOnce(Event<>& a_waiting) {
  const Event<> called = std::exchange(a_waiting, {});
  called.Raise();
}
// In place of those that wait.
inline void SetOnly(Event<>& a_waiting, std::function<void()> a_function) {
  a_waiting.Clear();
  if (a_function) a_waiting.Add(nullptr, std::move(a_function));
}

}  // namespace qorv
