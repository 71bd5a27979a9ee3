/*
 * Creates the two helpers that each game needs from the beginning and leaves the current town when
 * the game ends.
 */
#include "simulation/game/GameInstance.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/WorkSpaceData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitGridTracker.h"

namespace qorv {

QORV_DESCRIBE(GameInstance) {
  type.Namespace("QorvSim.Common");
}

GameInstance::GameInstance() : UnitGrid(New<UnitGridTracker>()), WorkSpace(New<WorkSpaceData>()) {}
GameInstance::~GameInstance() {
  // The fields are still alive in the destructor's body, so the town can leave before any of them
  // is released.
  if (CurrentTown && Logic) CurrentTown->Leave();
}

}  // namespace qorv
