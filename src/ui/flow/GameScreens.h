// Implements ScreensPort: forwards calls of the simulation to the screens of town and battle, such as the top bar, the
// town HUD, safes, chat, music and the loading screen. Calls to screens that do not exist are ignored.
#pragma once

#include "simulation/ports/ScreensPort.h"

namespace qorv {

class GameScreens final : public ScreensPort {
 public:
  static GameScreens& Instance();

  void ShowTownName(const std::string& a_name) override;
  void ShowUnitCount(int32_t a_count) override;
  void ShowArmyNotification() override;
  void ShowDefenseNotification() override;
  void ShowBalances() override;
  void CancelBuildingMove() override;
  void UpdateDirectMessages() override;
  void SendPVPMessage(int32_t a_messageID, const std::string& a_playerID, const std::string& a_battleID) override;
  void SendPVPMessage(const std::string& a_message, const std::string& a_playerID,
                      const std::string& a_battleID) override;
  void PlayMusic(const std::string& a_playlist) override;
  int32_t ResourceIcon(Enums::RTYPE a_type) const override;
  void OpenSafePreview(int32_t a_prefabType) override;
  void CloseSafeOpen() override;
  std::string TimeText(TimeSpan a_time) const override;
  void HideTownNameForCombat() override;
  void ShowLoadingScreen(bool a_show) override;
  bool IsLoadingScreenShown() const override;
  void StartLoadTimer(const std::string& a_name) override;
  void EndLoadTimer(const std::string& a_name) override;
  bool IsFullScreenOpen() const override;
  bool FinalInitialTutorialComplete() const override;
  bool HasSeenOffer(const std::string& a_sku) const override;
};

}  // namespace qorv
