// Commands that list the players on the server and replay their battles.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class PlayerCommands final : public Object {
  QORV_TYPE(PlayerCommands, Object)
 public:
  static void SeedMatchmaking();
  static void FetchPlayerList(int32_t a_maxPerBand);
  static void FetchBattleRecordsByName(const std::string& a_name);
  static void FetchPlayerBattleRecords(int32_t a_playerIndex);
  static void ListLoadedRecords();
  static void ReplayRecord(int32_t a_index);
};

}  // namespace qorv
