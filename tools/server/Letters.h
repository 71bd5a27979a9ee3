// The letters of the first week, from Letters.json: each day on which the player comes brings the next one, with
// something enclosed.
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
