// Access to the screens and controllers of the game scene, for code that changes or opens them. Outside this scene they
// are null, and using one throws MissingObject.
//
// Each function is defined in the .cpp file of the class that owns the object, so that callers do not depend on all the
// other classes.
#pragma once

#include <functional>

#include "foundation/CheckedPointer.h"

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
  static CheckedPointer<WorldRegionTownNameHUDUI> TopBar();
  static CheckedPointer<TownHUDUI> TownHUD();
  static CheckedPointer<ResourceHUD> Bars();
  static CheckedPointer<ProgressNotificationManager> Notices();

  // The controllers of the flow, which are all base classes of QorvUICentralizer. Include only the header of the one
  // that you need.
  static CheckedPointer<QorvUICentralizer> Flow();
  static CheckedPointer<StartProgress> Startup();
  static CheckedPointer<FightScreens> Fight();
  static CheckedPointer<PowerButtons> Powers();
  static CheckedPointer<ScoutingPhase> Scouting();
  static CheckedPointer<BuildingPanels> Buildings();
  static CheckedPointer<InspectionScreens> Inspection();
  static CheckedPointer<FightSummary> Summary();
  static CheckedPointer<WonCrates> Crates();
  static CheckedPointer<GuildGifts> Gifts();
  static CheckedPointer<CommonLooks> Looks();

  static bool IsLoadingTownOrMap();
  static bool IsMapOpen();
  static bool IsAnyOpen();  // true if a screen or message box is open; the map does not count
  // True during battles, loading screens and reloads after a lost connection or a long absence, and in the town editor.
  // No other screen may open then.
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
