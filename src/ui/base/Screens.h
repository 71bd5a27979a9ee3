// The screens that are always there, for those who change something on them or open others; their settings, and what
// lies below a finger. All of them may be none: whoever asks goes on with what is there.
//
// Each function stands in the .cpp of what it finds: who asks for one screen does not need all the others.
#pragma once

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
class QorvUISettings;
class ResourceHUD;
class ScoutingPhase;
class StartProgress;
class TownHUDUI;
class WonCrates;
class WorldRegionTownNameHUDUI;

struct Screens {
  static const QorvUISettings* Settings();
  static WorldRegionTownNameHUDUI* TopBar();
  static TownHUDUI* TownHUD();
  static ResourceHUD* Bars();
  static ProgressNotificationManager* Notices();

  // The parts of the flow; they come and go together. Who needs one includes that one alone.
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
  static void DeselectObject();
  static void WaitForRelease();
};

}  // namespace qorv
