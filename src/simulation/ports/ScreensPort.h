// The interface between the simulation and the screens of town and battle. The default implementations do nothing.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Port.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ScreensPort : public PortOf<ScreensPort> {
 public:
  virtual ~ScreensPort() = default;

  virtual void ShowTownName(const std::string& /*a_name*/) {}
  virtual void ShowUnitCount(int32_t /*a_count*/) {}  // number of attackers and defenders
  virtual void ShowArmyNotification() {}              // for new tokens
  virtual void ShowDefenseNotification() {}           // for attacks on the town
  virtual void ShowBalances() {}                      // also updates what the player can afford
  virtual void CancelBuildingMove() {}                // also clears the selection
  virtual void UpdateDirectMessages() {}
  // Sends a message to the defender: a predefined one or a text.
  virtual void SendPVPMessage(int32_t /*a_messageID*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
  virtual void SendPVPMessage(const std::string& /*a_message*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
  virtual void PlayMusic(const std::string& /*a_playlist*/) {}  // the playlist of a battle
  virtual int32_t ResourceIcon(Enums::RTYPE /*a_type*/) const { return 0; }
  virtual void OpenSafePreview(int32_t /*a_prefabType*/) {}  // a_prefabType: SafeTemplate::PrefabType
  virtual void CloseSafeOpen() {}
  virtual std::string TimeText(TimeSpan /*a_time*/) const { return {}; }  // formatted in the player's language
  virtual void HideTownNameForCombat() {}
  virtual void ShowLoadingScreen(bool /*a_show*/) {}
  virtual bool IsLoadingScreenShown() const { return false; }
  virtual void StartLoadTimer(const std::string& /*a_name*/) {}
  virtual void EndLoadTimer(const std::string& /*a_name*/) {}
  virtual bool HasSeenOffer(const std::string& /*a_sku*/) const { return false; }
  virtual bool IsFullScreenOpen() const { return false; }
  virtual bool FinalInitialTutorialComplete() const { return false; }
};

}  // namespace qorv
