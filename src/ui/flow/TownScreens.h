// What others ask of the screens of the town, handed on to whom it concerns. Who is not there is passed over.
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
