// Loads the public data of players and caches it for ten minutes. Requests each player from the persistence service,
// then all players without valid records there from the game server, in a single request.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "net/PlayerSummaryData.h"

namespace qorv {

class PlayerSummaries {
 public:
  static constexpr int c_expiryMinutes = 10;
  using List = std::vector<Ref<PlayerSummaryData>>;  // in the requested order; null for unknown players

  void Get(const std::vector<std::string>& a_playerIDs, std::function<void(List)> a_callback);
  Ref<PlayerSummaryData> Find(const std::string& a_playerID) const;  // null if it is not cached or has expired
  void ForgetOld();

 private:
  struct Request;
  void Finish(const Ref<Request>& a_request);

  std::map<std::string, Ref<PlayerSummaryData>> m_known;
};

}  // namespace qorv
