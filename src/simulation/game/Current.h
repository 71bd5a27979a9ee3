// Global access to the running game, its player, towns and combat. All of them may be null: before the start, while the
// player is loaded, and in programs without a player. Using a null one throws MissingObject, so only code that also
// runs at these times has to test for null.
#pragma once

#include "foundation/CheckedPointer.h"

namespace qorv {

class CombatManager;
class GameInstance;
class GridData;
class PlayerInfoData;
class PlayerInstance;
class QuestTemplate;
class TownInstance;

struct Current {
  static CheckedPointer<GameInstance> Game();
  static CheckedPointer<PlayerInstance> Player();
  static CheckedPointer<PlayerInfoData> Info();  // the player's resources and other possessions
  static CheckedPointer<TownInstance> Town();    // the town that is shown
  static CheckedPointer<GridData> Grid();        // the grid of that town
  static CheckedPointer<TownInstance> PlayerTown();
  static CheckedPointer<CombatManager> Combat();
  static CheckedPointer<QuestTemplate> CombatQuest();
};

}  // namespace qorv
