// What the simulation tells the screens that lie over town and battle. Every operation does nothing unless the screens
// give it a body.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Port.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/types/Enums.h"

namespace qorv {

class TownInstance;

class ScreensPort : public PortOf<ScreensPort> {
 public:
  virtual ~ScreensPort() = default;

  virtual void ShowTownName(const std::string& /*a_name*/) {}
  virtual void ShowUnitCount(int32_t /*a_count*/) {}  // attackers and defenders
  virtual void ShowArmyNotification() {}              // new tokens
  virtual void ShowDefenseNotification() {}           // attacks on the town
  virtual void ShowBalances() {}                      // and what the player can afford
  virtual void CancelBuildingMove() {}                // and forget what was selected
  virtual void UpdateDirectMessages() {}
  // To the player who was attacked: a message of the list, or a text.
  virtual void SendPVPMessage(int32_t /*a_messageID*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
  virtual void SendPVPMessage(const std::string& /*a_message*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
  virtual void PlayMusic(const std::string& /*a_playlist*/) {}  // of a battle
  virtual int32_t ResourceIcon(Enums::RTYPE /*a_type*/) const { return 0; }
  virtual void OpenSafePreview(int32_t /*a_prefabType*/) {}  // of SafeTemplate::PrefabType
  virtual void CloseSafeOpen() {}
  virtual std::string TimeText(TimeSpan /*a_time*/) const { return {}; }  // in the player's language
  virtual void HideTownNameForCombat() {}
  virtual void ShowLoadingScreen(bool /*a_show*/) {}
  virtual bool IsLoadingScreenShown() const { return false; }
  virtual void StartLoadTimer(const std::string& /*a_name*/) {}
  virtual void EndLoadTimer(const std::string& /*a_name*/) {}
  virtual bool HasSeenOffer(const std::string& /*a_sku*/) const { return false; }
  virtual bool IsFullScreenOpen() const { return false; }
  virtual bool FinalInitialTutorialComplete() const { return false; }

  static ScreensPort& None();
};

}  // namespace qorv
