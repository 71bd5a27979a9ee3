// Which offers are made to a player. content/server/Offers.json says what has to happen for one, and what it holds; it
// runs for some hours then, and never a second time, but for one that fills the gap between others. All of it stands in
// the catalog of that player alone, with the same end as long as it runs: with another end it would be another offer.
#pragma once

#include <string>
#include <vector>

#include "server/GameServer.h"

namespace qorv {

class Offers {
 public:
  Offers(GameServer& a_server, const Player& a_player);

  // Starts what the event brings, and what fills a gap. Gives the relation ids of the groups that are new.
  std::vector<std::string> Trigger(const std::string& a_event);
  bool Start(const std::string& a_group, double a_hours);  // whatever has happened. False for an unknown one
  void AddTo(Json& a_catalog);                             // those that run
  Json Find(const std::string& a_sku) const;               // also of one that is over; null for an unknown one

 private:
  Json Article(const Json& a_group, const Json& a_item) const;
  int64_t EndOf(const std::string& a_group) const;  // 0: it was never made

  GameServer& m_server;
  const Player& m_player;
  const std::string m_state;  // under which the ends are kept
  const Json m_content;
};

}  // namespace qorv
