// Global access to the running game, its player, towns and combat. All functions may return null: before the start,
// while the player is loaded, and in programs without a player.
#pragma once

namespace qorv {

class CombatManager;
class GameInstance;
class GridData;
class PlayerInfoData;
class PlayerInstance;
class QuestTemplate;
class TownInstance;

struct Current {
  static GameInstance* Game();
  static PlayerInstance* Player();
  static PlayerInfoData* Info();  // the player's resources and other possessions
  static TownInstance* Town();    // the town that is shown
  static GridData* Grid();        // the grid of that town
  static TownInstance* PlayerTown();
  static CombatManager* Combat();
  static QuestTemplate* CombatQuest();
};

}  // namespace qorv
