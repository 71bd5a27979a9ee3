/*
 * Resolves the global objects step by step from the GameInstance that the ClientPort supplies.
 * Nothing is cached here: each call walks the chain again, so a change of town or combat shows at
 * the next call. The accessors below Game test each link and pass a null on instead of using it.
 */
#include "simulation/game/Current.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

CheckedPointer<GameInstance> Current::Game() {
  return ClientPort::Get().Game();
}
CheckedPointer<PlayerInstance> Current::Player() {
  const GameInstance* game = Game();
  return game ? game->Player.Get() : nullptr;
}
CheckedPointer<PlayerInfoData> Current::Info() {
  const PlayerInstance* player = Player();
  // The player can exist before its Data does, so both are tested.
  return player && player->Data ? player->Data->Info.Get() : nullptr;
}
CheckedPointer<TownInstance> Current::Town() {
  const GameInstance* game = Game();
  return game ? game->CurrentTown.Get() : nullptr;
}
CheckedPointer<GridData> Current::Grid() {
  const TownInstance* town = Town();
  // Follows the shown town, so the grid changes with CurrentTown and is not tied to the player's
  // own town.
  return town && town->Data ? town->Data->Grid.Get() : nullptr;
}
CheckedPointer<TownInstance> Current::PlayerTown() {
  const GameInstance* game = Game();
  return game ? game->PlayerTown.Get() : nullptr;
}
CheckedPointer<CombatManager> Current::Combat() {
  const GameInstance* game = Game();
  return game ? game->Combat.Get() : nullptr;
}
CheckedPointer<QuestTemplate> Current::CombatQuest() {
  const CombatManager* combat = Combat();
  return combat ? combat->Quest.Get() : nullptr;
}

}  // namespace qorv
