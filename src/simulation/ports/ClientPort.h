// The interface of the simulation to the client, in particular to the current game.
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

  virtual GameInstance* Game() const { return nullptr; }  // may be null
  virtual GameDataContainer* GameData() const { return nullptr; }
  virtual LocalData* LocalDataContainer() const { return nullptr; }  // data stored on this device
  // True from a disconnection until the player has been loaded again.
  virtual bool ReconnectingPlayer() const { return false; }
  virtual void SetReconnectingPlayer() {}
  virtual void ReloadPlayerData() {}  // loads the player and the town from the server again
  // Used after a change of the account. a_forceNew: start with a new player; a_forceTransition: always change the
  // scene.
  virtual void ReloadPlayerData(bool /*a_forceNew*/, bool /*a_forceTransition*/) {}
  // Loads the player again as soon as it does not interrupt him. Use this if only the server knows the current state.
  virtual void ReloadWhenIdle() {}
  // True while the player looks at the content of a safe or meteor. A reload would close it.
  virtual bool IsShowingRewards() const { return false; }
  virtual bool GameInitialized() const { return false; }
  // Called immediately if the startup is complete.
  virtual void CallWhenStartupComplete(std::function<void()> /*a_callback*/) {}
  virtual const LocSettings* Texts() const { return nullptr; }
  virtual bool CSREnabled() const { return false; }                    // console for customer service
  virtual void StartPvPWithSpecificTarget(PvPTarget& /*a_target*/) {}  // uses the matchmaker
};

}  // namespace qorv
