// Loads a player's record into the game's model, so that the server can use the same code as the client:
//
//   PlayerGame game(server, player);
//   game.Town().ModifyCitizenRewardTokens(3, 5, nullptr, false);
//   game.Store();                       // writes the changes of the model to the record
//
// Only one may exist at a time.
#pragma once

#include <optional>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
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
class QorvEventInstanceIdentifier;
class TownInstance;

class PlayerGame final : private ClientPort, private LoginPort {
 public:
  // The model's clock shows `a_time`, by default the current time.
  PlayerGame(GameServer& a_server, Player& a_player, std::optional<DateTime> a_time = std::nullopt);
  ~PlayerGame() override;

  GameInstance* Game() const override;
  PlayerData& Data() const;
  TownInstance& Town() const;
  // Returns a point of the map and adds it to the record if it is missing. Null if the player has not unlocked its
  // region.
  MapPOIData* Point(int32_t a_templateID) const;
  // Returns the player's live event that a message of the client refers to. If the schedule was changed, the client
  // sends the event's former end until its next sync.
  QorvEventInstanceIdentifier EventIn(const Json& a_message) const;
  // Throws a Refusal if the player cannot afford the price.
  void CheckBalance(Enums::RTYPE a_type, int32_t a_amount) const;
  // Also throws a Refusal if the client has displayed a lower price, because its content is older than the server's.
  void Pay(Enums::RTYPE a_type, int32_t a_amount, std::optional<int32_t> a_shownPrice = std::nullopt);
  void Store();

  // Sets the time that the model uses.
  static void SetClock(const DateTime& a_time);
  // Serializes an object in the format of the player's record.
  static Json ToRecord(const Value& a_object);

 private:
  GameDataContainer* GameData() const override;
  bool GameInitialized() const override { return true; }
  std::string HandleID() const override;

  // A separate object, so that the ports are removed even if loading the record throws.
  struct Ports {
    explicit Ports(PlayerGame& a_game) : client(a_game), login(a_game) {}
    const ClientPort::Installation client;
    const LoginPort::Installation login;
  };

  const ServerActionManager::SendingBlocker m_sendingBlocker;  // prevents the model from sending actions
  Player& m_player;
  Json m_stored;  // the model's state when it was last stored
  Ref<GameInstance> m_game;
  const Ports m_ports;
};

}  // namespace qorv
