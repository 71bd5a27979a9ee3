// The screens that are always there, for those who change something on them or open others; their settings, and what
// lies below a finger. All of them may be none: whoever asks goes on with what is there.
//
// Each function stands in the .cpp of what it finds: who asks for one screen does not need all the others.
#pragma once

namespace qorv {

class ProgressNotificationManager;
class QorvUICentralizer;
class QorvUISettings;
class ResourceHUD;
class TownHUDUI;
class WorldRegionTownNameHUDUI;

struct Screens {
  static const QorvUISettings* Settings();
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
