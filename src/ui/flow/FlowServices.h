// Whom the files of the coordinator ask again and again. Each may be none: the flow goes on with what is there.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class CombatManager;
class GameInstance;
class PlayerInstance;
class ProgressNotificationManager;
class QorvUICentralizer;
class QorvUISettings;
class QuestTemplate;
class ResourceHUD;
class TownHUDUI;
class TownInstance;
class WorldRegionTownNameHUDUI;

struct FlowServices {
  static GameInstance* Game();
  static PlayerInstance* Player();
  static TownInstance* Town();  // that is shown
  static TownInstance* PlayerTown();
  static CombatManager* Combat();
  static QuestTemplate* CombatQuest();
  static const QorvUISettings* Screens();
  static WorldRegionTownNameHUDUI* TopBar();
  static TownHUDUI* TownHUD();
  static ResourceHUD* Bars();
  static ProgressNotificationManager* Notices();
  static QorvUICentralizer* Flow();

  static bool IsLoadingTownOrMap();
  static bool IsMapOpen();
  static void DeselectObject();
  static void WaitForRelease();
};

}  // namespace qorv
