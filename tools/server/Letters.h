// The letters of the first week, defined in Letters.json. Each day on which the player signs in brings the next one
// with attached goods.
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
  std::vector<Player> Writers() const;

 private:
  GameServer& m_server;
  Json m_letters;
};

}  // namespace qorv
