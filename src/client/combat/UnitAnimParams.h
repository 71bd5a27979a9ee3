// Names of the parameters and states in the animators of units.
#pragma once

#include "engine/animation/NameHash.h"

namespace qorv {

struct UnitAnimParams {
  // Parameters.
  static inline const NameHash SELECTOR{"Selector"};  // type of attack; 0: normal attack, 1: power
  static inline const NameHash ATTACK{"Attack"};
  static inline const NameHash DEAD{"Dead"};
  static inline const NameHash RESPAWN{"Respawn"};
  static inline const NameHash COMBAT_MODE{"CombatMode"};
  static inline const NameHash MOVING{"Moving"};
  static inline const NameHash JUMP_START{"Jump_Start"};
  static inline const NameHash JUMP_END{"Jump_End"};
  static inline const NameHash ACTIVE{"Active"};
  static inline const NameHash SPAWNED{"Spawned"};
  static inline const NameHash CELEBRATE{"Celebrate"};
  static inline const NameHash INSPECTION{"Inspection"};
  static inline const NameHash STORE{"Store"};
  static inline const NameHash SPAWN{"Spawn"};
  static inline const NameHash TOWER_DEATH{"TowerDeath"};

  // States.
  static inline const NameHash STOREIDLEANIM{"Store_Idle"};
  static inline const NameHash INSPECTIDLEANIM{"InspectIdle"};
  static inline const NameHash INSPECTTOWERIDLEANIM{"InspectionIdle"};
  static inline const NameHash DEATHANIM{"Death"};
  static inline const NameHash COMBATIDLEANIM{"CombatIdle"};
  static inline const NameHash DEFAULTANIM{"Default"};
};

}  // namespace qorv
