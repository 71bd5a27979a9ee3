// The root object of the running game. It gives the simulation access to the player, the towns, the game logic, the
// combat, the random numbers and the recorded inputs. The program that runs the simulation, such as the client or the
// server, creates it and sets its fields.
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
  GameInstance();  // creates UnitGrid and WorkSpace; the other fields are null
  ~GameInstance() override;

  Ref<PlayerInstance> Player;
  Ref<TownInstance> PlayerTown;
  Ref<TownInstance> CurrentTown;  // the town that is shown, visited or attacked; null while another town is loaded
  Ref<GameLogicProcessManager> Logic;
  Ref<CombatManager> Combat;
  Ref<RandomManager> Random;
  Ref<InputRecorder> Input;
  Ref<UnitGridTracker> UnitGrid;
  Ref<WorkSpaceData> WorkSpace;
};

}  // namespace qorv
