// Access to the screens and controllers that exist for the whole session, for code that changes or opens them. Every
// function that returns a pointer may return null.
//
// Each function is defined in the .cpp file of the class that owns the object, so that callers do not depend on all the
// other classes.
#pragma once

#include <functional>

namespace qorv {

class BuildingPanels;
class CommonLooks;
class FightScreens;
class FightSummary;
class GuildGifts;
class InspectionScreens;
class PowerButtons;
class ProgressNotificationManager;
class QorvUICentralizer;
class ResourceHUD;
class Routine;
class ScoutingPhase;
class StartProgress;
class TownHUDUI;
class WonCrates;
class WorldRegionTownNameHUDUI;

struct Screens {
  static WorldRegionTownNameHUDUI* TopBar();
  static TownHUDUI* TownHUD();
  static ResourceHUD* Bars();
  static ProgressNotificationManager* Notices();

  // The controllers of the flow, which are all base classes of QorvUICentralizer. Include only the header of the one
  // that you need.
  static QorvUICentralizer* Flow();
  static StartProgress* Startup();
  static FightScreens* Fight();
  static PowerButtons* Powers();
  static ScoutingPhase* Scouting();
  static BuildingPanels* Buildings();
  static InspectionScreens* Inspection();
  static FightSummary* Summary();
  static WonCrates* Crates();
  static GuildGifts* Gifts();
  static CommonLooks* Looks();

  static bool IsLoadingTownOrMap();
  static bool IsMapOpen();
  // True during battles, loading screens and reloads after a lost connection, and in the town editor. No other screen
  // may open then.
  static bool IsPlayerBusy();
  // True if the player is at home and nothing covers the town, not even a tutorial. Screens that the player has not
  // requested wait for this.
  static bool IsTownFree();
  // Calls a_show as soon as the town is free, unless another account signs in before that. For rewards that arrive
  // after their screen was closed.
  static Routine ShowWhenTownIsFreeCR(std::function<void()> a_show);
  static void DeselectObject();
  static void WaitForRelease();
};

}  // namespace qorv
