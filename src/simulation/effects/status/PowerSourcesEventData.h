// The number of sources of the power that caused an effect. Results can grow with it.
#pragma once

#include "simulation/effects/CombatEffectData.h"

namespace qorv {

class PowerSourcesEventData : public CombatEffectData {
  QORV_TYPE(PowerSourcesEventData, CombatEffectData)
 public:
  explicit PowerSourcesEventData(int32_t a_numSources) : m_numSources(a_numSources) {}
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override { return New<PowerSourcesEventData>(m_numSources); }
  int32_t NumSources() const { return m_numSources; }

 private:
  int32_t m_numSources;
};

}  // namespace qorv
