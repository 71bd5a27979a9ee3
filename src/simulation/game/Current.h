// The game that is played here, and whom and what it is about. All of them may be none: before the start, while the
// player is loaded, and in programs that have no player.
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
  static PlayerInfoData* Info();  // of the player: his money and what else he holds
  static TownInstance* Town();    // that is shown
  static GridData* Grid();        // its ground
  static TownInstance* PlayerTown();
  static CombatManager* Combat();
  static QuestTemplate* CombatQuest();
};

}  // namespace qorv
