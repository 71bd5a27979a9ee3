// A player's record as a game of the model, so that the server makes a change with the same code as the client:
//
//   PlayerGame game(server, player);
//   game.Town().ModifyCitizenRewardTokens(3, 5, nullptr, false);
//   game.Store();                       // what the model has changed goes back into the record
//
// One at a time.
#pragma once

#include "foundation/Ref.h"
#include "foundation/json/Json.h"
#include "foundation/types/Enums.h"
#include "foundation/types/Value.h"
#include "net/ServerActionManager.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

class GameDataContainer;
class GameServer;
class MapPOIData;
class Player;
class PlayerData;
class TownInstance;

class PlayerGame final : private ClientPort, private LoginPort {
 public:
  PlayerGame(GameServer& a_server, Player& a_player);
  ~PlayerGame() override;

  GameInstance* Game() const override;
  PlayerData& Data() const;
  TownInstance& Town() const;
  // Of the map; his record lists it from then on. None in a region that he does not have.
  MapPOIData* Point(int32_t a_templateID) const;
  // Refuses what the player cannot pay.
  void CheckBalance(Enums::RTYPE a_type, int32_t a_amount) const;
  void Pay(Enums::RTYPE a_type, int32_t a_amount);
  void Store();

  // Lets the model tell the time of the server.
  static void SetClock(const GameServer& a_server);
  // As the game reads it.
  static Json ToRecord(const Value& a_object);

 private:
  GameDataContainer* GameData() const override;
  bool GameInitialized() const override { return true; }
  std::string HandleID() const override;

  // Goes also when the record cannot be read.
  struct Ports {
    explicit Ports(PlayerGame& a_game) : client(a_game), login(a_game) {}
    const ClientPort::Installation client;
    const LoginPort::Installation login;
  };

  const ServerActionManager::Silence m_silence;  // the model would send each change on
  Player& m_player;
  Json m_stored;  // what the game knows to be in the record
  Ref<GameInstance> m_game;
  const Ports m_ports;
};

}  // namespace qorv
