// What a battle shows on the combat HUD beside what the HUD reads for itself. Nothing in the simulation depends on it.
#pragma once

#include <cstdint>

#include "foundation/math/FixedVectors.h"

namespace qorv {

class BuildingInstance;

class CombatHudPort {
 public:
  virtual ~CombatHudPort() = default;

  // A floating number where energy was won.
  virtual void EmitEnergyGain(int32_t /*a_gain*/, const FixedVector3& /*a_position*/) {}
  virtual void UpdateEnergyDeployment(FixedValue /*a_amount*/, bool /*a_changed*/, BuildingInstance* /*a_source*/) {}

  static CombatHudPort* Installed();  // may be none
  static void Install(CombatHudPort* a_port);
};

}  // namespace qorv
