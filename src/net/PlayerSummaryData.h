// The public data of a player. The persistence service stores each value as a separate record.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Enums.h"
#include "storage/PersistObjectWrap.h"

namespace qorv {

class PlayerSummaryData : public Object {
  QORV_TYPE(PlayerSummaryData, Object)
 public:
  static constexpr size_t c_minValidFields = 6;  // summaries with fewer records are incomplete

  PlayerSummaryData() = default;
  // Throws if a record contains a value of the wrong type.
  explicit PlayerSummaryData(const std::vector<Ref<PersistObjectWrap>>& a_records);

  std::string LastVictoryAgainstName;
  int32_t LastVictoryAgainstLevel = 0;
  std::vector<int32_t> LastPvPArmy;    // unit template ids
  std::vector<int32_t> CurrentTowers;  // tower template ids
  int32_t TotalWins = 0;
  std::optional<std::string> GuildID;
  std::optional<QorvTime> GuildJoinTime;
  int32_t ELO = 0;
  int32_t TokenDonations = 0;  // in the current period
  double TokenDonationsResetTime = 0;
  int32_t TownLevel = 0;
  int32_t PvPRank = 0;
  int32_t VictoryPoints = 0;
  Enums::SURVIVALREWARDBAND RewardBand = Enums::SURVIVALREWARDBAND::BRONZE;
  DateTime LoadedTime;  // local time

 private:
  void SetTokenDonations(const Value& a_value);
};

}  // namespace qorv
