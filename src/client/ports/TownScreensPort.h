// What the world, the store and the tutorials ask of the screens of the town: of the buttons around it, and of the
// panels over its buildings.
#pragma once

#include <string>

#include "foundation/Port.h"
#include "ui/shop/ShopShelf.h"

namespace qorv {

class BuildingData;
class POINode;

class TownScreensPort : public PortOf<TownScreensPort> {
 public:
  virtual ~TownScreensPort() = default;

  // --- The buttons around the town ---
  virtual bool AreButtonsShown() const { return false; }
  virtual void ShowButtons(bool /*a_show*/) {}
  virtual void MapButtonClicked() {}
  virtual void HomeButtonClicked() {}
  virtual void ExitMapToHUD() {}                     // once the map is closed
  virtual void DisplayAchievementNotifications() {}  // in a moment
  virtual bool ReadyForEvents() const { return false; }
  virtual void EndMeteorReveal() {}
  // a_accessPoint: who opened it, for the statistics.
  virtual void OpenShop(ShopShelf /*a_startCategory*/, const std::string& /*a_accessPoint*/) {}

  // --- The panels over buildings, and the editor ---
  virtual void OpenTownEditor() {}
  virtual void HideBuildingMovePanel() {}
  virtual void RefreshMoveModeCards(BuildingData& /*a_data*/) {}
  virtual void AllowSelectedPanel() {}  // again, after a tutorial

  // --- Points of the map ---
  virtual void Scout(POINode& /*a_node*/, bool /*a_isOfEvent*/) {}
  virtual void OpenCrystalLibrary() {}

  static TownScreensPort& None();
};

}  // namespace qorv
