// Remembers the components that a step has disabled, to enable them again when the step is cleaned up. Components that
// were already disabled stay disabled, and destroyed ones are ignored.
//
//   LockedControls m_buttons;
//   m_buttons.SwitchOff(button);
//   m_buttons.Restore();
#pragma once

#include <utility>
#include <vector>

#include "engine/screen/Control.h"
#include "engine/screen/Visual.h"

namespace qorv {

template <class T, bool (T::*IsOn)() const, void (T::*Set)(bool)>
class SwitchedOff {
 public:
  void SwitchOff(T* a_part) {
    if (a_part && (a_part->*IsOn)()) SwitchOffAnyway(a_part);
  }
  // Like SwitchOff, but Restore enables the component even if it was disabled before.
  void SwitchOffAnyway(T* a_part) {
    if (!a_part) return;
    (a_part->*Set)(false);
    m_parts.emplace_back(a_part);
  }
  template <class Part>
  void SwitchOff(const std::vector<Part*>& a_parts) {
    for (Part* part : a_parts) SwitchOff(part);
  }
  void Restore() {
    for (const Ref<T>& part : std::exchange(m_parts, {})) {
      if (part) (part.Get()->*Set)(true);
    }
  }

 private:
  std::vector<Ref<T>> m_parts;
};

using LockedControls = SwitchedOff<Control, &Control::Interactive, &Control::SetInteractive>;
using NonInteractiveVisuals = SwitchedOff<Visual, &Visual::TakesHits, &Visual::SetTakesHits>;
using DisabledParts = SwitchedOff<Component, &Component::Enabled, &Component::SetEnabled>;

}  // namespace qorv
