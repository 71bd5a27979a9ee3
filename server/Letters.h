// The letters of the first week, defined in Letters.json. On each day on which the client loads the mailbox, the next
// one arrives with attached goods. The second one is not sent before the first attack on the player's town.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "server/Player.h"

namespace qorv {

class GameServer;

class Letters {
 public:
  explicit Letters(GameServer& a_server);

  void SendNext(const Player& a_player);
  Json Message(size_t a_index) const;
  std::vector<Player> Senders() const;

 private:
  GameServer& m_server;
  Json m_letters;
};

}  // namespace qorv
