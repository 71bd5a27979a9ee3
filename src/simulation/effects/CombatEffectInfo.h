// The authored description of a combat effect, shared by all effects that are created from it. CombatResultEffectInfo
// describes effects that change the battle, PresentationEffectInfo those that display it.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CombatDisplayDataContainer;

class CombatEffectInfo : public Object {
  QORV_TYPE(CombatEffectInfo, Object)
 public:
  int32_t m_frameStart = 0;  // ticks between the creation and the start of the effect

  // Adds the data that screens display about the effect.
  virtual void PopulateDisplayData(CombatDisplayDataContainer& /*a_displayData*/) const {}

 protected:
  CombatEffectInfo() = default;
  explicit CombatEffectInfo(int32_t a_frameStart) : m_frameStart(a_frameStart) {}
};

}  // namespace qorv
