// What the simulation needs of the client root, first of all the one game of the process.
#pragma once

#include <functional>

#include "foundation/Port.h"

namespace qorv {

class GameDataContainer;
class GameInstance;
class LocalData;
class LocSettings;
class PvPTarget;

class ClientPort : public PortOf<ClientPort> {
 public:
  virtual ~ClientPort() = default;

  virtual GameInstance* Game() const { return nullptr; }  // may be none
  virtual GameDataContainer* GameData() const { return nullptr; }
  virtual LocalData* LocalDataContainer() const { return nullptr; }  // what is kept on this device
  // From a reported disconnection until the player has been loaded again.
  virtual bool ReconnectingPlayer() const { return false; }
  virtual void SetReconnectingPlayer() {}
  virtual void ReloadPlayerData() {}  // anew, with the town, as the server has it
  // For another account: whether the player starts anew, and whether the scene changes in any case.
  virtual void ReloadPlayerData(bool /*a_forceNew*/, bool /*a_forceTransition*/) {}
  virtual void ReloadWhenIdle() {}  // the same as soon as it disturbs nobody: only the server knows what is true
  virtual bool GameInitialized() const { return false; }
  virtual void CallWhenStartupComplete(std::function<void()> /*a_callback*/) {}  // at once when it is
  virtual const LocSettings* Texts() const { return nullptr; }
  virtual bool CSREnabled() const { return false; }                    // the console of customer service
  virtual void StartPvPWithSpecificTarget(PvPTarget& /*a_target*/) {}  // through the matchmaker

  static ClientPort& None();
};

}  // namespace qorv
