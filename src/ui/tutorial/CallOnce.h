// Helpers for callbacks that wait for the end of an animation clip. The callbacks are removed before they are called,
// so that they can start the next clip and wait for it.
#pragma once

#include <functional>
#include <utility>

#include "foundation/events/Event.h"

namespace qorv {

inline void CallOnce(Event<>& a_waiting) {
  const Event<> called = std::exchange(a_waiting, {});
  called.Raise();
}
// Replaces all waiting callbacks by a_function, which may be null.
inline void SetOnly(Event<>& a_waiting, std::function<void()> a_function) {
  a_waiting.Clear();
  if (a_function) a_waiting.Add(nullptr, std::move(a_function));
}

}  // namespace qorv
