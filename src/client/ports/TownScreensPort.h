// Gives the world, the store and the tutorials access to the town's user interface: its buttons and the panels above
// buildings.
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

  // --- Buttons around the town ---
  virtual bool AreButtonsShown() const { return false; }
  virtual void ShowButtons(bool /*a_show*/) {}
  virtual void MapButtonClicked() {}
  virtual void HomeButtonClicked() {}
  virtual void ExitMapToHUD() {}                     // restores the buttons after the map was closed
  virtual void DisplayAchievementNotifications() {}  // after a short delay
  virtual bool ReadyForEvents() const { return false; }
  virtual void EndMeteorReveal() {}
  // a_accessPoint: how the shop was opened, for analytics
  virtual void OpenShop(ShopShelf /*a_startCategory*/, const std::string& /*a_accessPoint*/) {}

  // --- Building panels and the town editor ---
  virtual void OpenTownEditor() {}
  virtual void HideBuildingMovePanel() {}
  virtual void RefreshMoveModeCards(BuildingData& /*a_data*/) {}
  virtual void AllowSelectedPanel() {}  // ends the block set by a tutorial

  // --- Map ---
  virtual void Scout(POINode& /*a_node*/, bool /*a_isOfEvent*/) {}
  virtual void OpenCrystalLibrary() {}
};

}  // namespace qorv
