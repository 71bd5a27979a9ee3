// Data of the rating service: all rated players, the rating of one player, and who is online.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class ELOData : public Object {
  QORV_TYPE(ELOData, Object)
 public:
  int32_t m_totalPlayers = 0;
  std::map<std::string, std::vector<int32_t>> m_entries;  // by account id
};

class ELORecord : public Object {
  QORV_TYPE(ELORecord, Object)
 public:
  std::string m_playerAccountID;
  int32_t m_eloRating = 0;
};

class PlayerStatusRecord : public Object {
  QORV_TYPE(PlayerStatusRecord, Object)
 public:
  std::string m_profileID;
  bool m_isOnline = false;
};

}  // namespace qorv
