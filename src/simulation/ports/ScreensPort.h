// What the simulation tells the screens that lie over town and battle. Every operation does nothing unless the screens
// give it a body.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class TownInstance;

class ScreensPort {
 public:
  virtual ~ScreensPort() = default;

  virtual void ShowTownName(const std::string& /*a_name*/) {}
  virtual void ShowUnitCount(int32_t /*a_count*/) {}  // attackers and defenders
  virtual void ShowArmyNotification() {}              // new tokens
  virtual void RefreshSafeIndicators() {}
  virtual void CancelBuildingMove() {}  // and forget what was selected
  virtual void UpdateDirectMessages() {}
  virtual void PlayMusic(const std::string& /*a_playlist*/) {}  // of a battle
  virtual bool FinalInitialTutorialComplete() const { return false; }

  static ScreensPort& Installed();  // never none
  static void Install(ScreensPort* a_port);
};

}  // namespace qorv
