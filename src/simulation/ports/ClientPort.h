// What the simulation needs of the client root, first of all the one game of the process.
#pragma once

#include "foundation/Port.h"

namespace qorv {

class GameDataContainer;
class GameInstance;
class LocalData;
class LocalizationText;
class PvPTarget;

class ClientPort : public PortOf<ClientPort> {
 public:
  virtual ~ClientPort() = default;

  virtual GameInstance* Game() const { return nullptr; }  // may be none
  virtual GameDataContainer* GameData() const { return nullptr; }
  virtual LocalData* LocalDataContainer() const { return nullptr; }  // what is kept on this device
  // The shared text that stands for nothing.
  virtual LocalizationText* NothingText() const { return nullptr; }
  // From a reported disconnection until the player has been loaded again.
  virtual bool ReconnectingPlayer() const { return false; }
  virtual void SetReconnectingPlayer() {}
  virtual void ReloadPlayerData() {}  // anew, with the town, as the server has it
  // For another account: whether the player starts anew, and whether the scene changes in any case.
  virtual void ReloadPlayerData(bool /*a_forceNew*/, bool /*a_forceTransition*/) {}
  virtual bool GameInitialized() const { return false; }
  virtual bool CSREnabled() const { return false; }                    // the console of customer service
  virtual void StartPvPWithSpecificTarget(PvPTarget& /*a_target*/) {}  // through the matchmaker

  static ClientPort& None();
};

}  // namespace qorv
