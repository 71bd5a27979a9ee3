// Implements TownScreensPort: forwards calls of the lower layers to the screens of the town. Calls to screens that do
// not exist are ignored.
#pragma once

#include "client/ports/TownScreensPort.h"

namespace qorv {

class TownScreens final : public TownScreensPort {
 public:
  static TownScreens& Instance();

  bool AreButtonsShown() const override;
  void ShowButtons(bool a_show) override;
  void MapButtonClicked() override;
  void HomeButtonClicked() override;
  void ExitMapToHUD() override;
  void DisplayAchievementNotifications() override;
  bool ReadyForEvents() const override;
  void EndMeteorReveal() override;
  void OpenShop(ShopShelf a_startCategory, const std::string& a_accessPoint) override;
  void OpenTownEditor() override;
  void HideBuildingMovePanel() override;
  void RefreshMoveModeCards(BuildingData& a_data) override;
  void AllowSelectedPanel() override;
  void Scout(POINode& a_node, bool a_isOfEvent) override;
  void OpenCrystalLibrary() override;
};

}  // namespace qorv
