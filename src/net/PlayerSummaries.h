// What others may see of a player, remembered for ten minutes. The persistence service is asked for each player, the
// game server once for all that it does not know.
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
  using List = std::vector<Ref<PlayerSummaryData>>;  // in the order asked for, none for an unknown player

  void Get(const std::vector<std::string>& a_playerIDs, std::function<void(List)> a_callback);
  Ref<PlayerSummaryData> Find(const std::string& a_playerID) const;  // what is remembered; may be none
  void ForgetOld();

 private:
  struct Request;
  void Finish(const Ref<Request>& a_request);

  std::map<std::string, Ref<PlayerSummaryData>> m_known;
};

}  // namespace qorv
