// The offers for a player. content/server/Offers.json defines their triggers and contents. An offer lasts some hours
// and is never repeated, except for those that fill gaps. Each player has his own offers in his catalog. Their end must
// not change while they run, because clients treat another end as another offer.
#pragma once

#include <string>
#include <vector>

#include "server/GameServer.h"

namespace qorv {

class Offers {
 public:
  Offers(GameServer& a_server, const Player& a_player);

  // Starts the offers for the event, and one that fills a gap. Returns the relation ids of the new groups.
  std::vector<std::string> Trigger(const std::string& a_event);
  bool Start(const std::string& a_group, double a_hours);  // ignores the conditions; returns false for an unknown group
  void AddTo(Json& a_catalog);                             // adds the running offers
  Json Find(const std::string& a_sku) const;               // includes expired offers; null for an unknown one

 private:
  Json MakeCatalogItem(const Json& a_group, const Json& a_item) const;
  int64_t EndOf(const std::string& a_group) const;  // 0: never started

  GameServer& m_server;
  const Player& m_player;
  const std::string m_state;  // kind of the stored end times
  const Json m_content;
};

}  // namespace qorv
