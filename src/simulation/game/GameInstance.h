// The root of the running game, through which all of the simulation finds the rest: the player, the towns, the clock,
// the combat, chance, and recorded inputs. The client makes one and fills it.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class CombatManager;
class GameLogicProcessManager;
class InputRecorder;
class PlayerInstance;
class RandomManager;
class TownInstance;
class UnitGridTracker;
class WorkSpaceData;

class GameInstance : public Object {
  QORV_TYPE(GameInstance, Object)
 public:
  GameInstance();  // with a unit grid and a work space
  ~GameInstance() override;

  Ref<PlayerInstance> Player;
  Ref<TownInstance> PlayerTown;
  Ref<TownInstance> CurrentTown;  // shown, visited or attacked; none while a town is exchanged
  Ref<GameLogicProcessManager> Logic;
  Ref<CombatManager> Combat;
  Ref<RandomManager> Random;
  Ref<InputRecorder> Input;
  Ref<UnitGridTracker> UnitGrid;
  Ref<WorkSpaceData> WorkSpace;
};

}  // namespace qorv
