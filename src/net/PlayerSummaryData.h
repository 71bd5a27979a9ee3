// What others may see of a player. Each player keeps it as small records at the persistence service.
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
  static constexpr size_t c_minValidFields = 6;  // fewer records make no summary

  PlayerSummaryData() = default;
  // Throws for a value of another form than its record should have.
  explicit PlayerSummaryData(const std::vector<Ref<PersistObjectWrap>>& a_records);

  std::string LastVictoryAgainstName;
  int32_t LastVictoryAgainstLevel = 0;
  std::vector<int32_t> LastPvPArmy;    // unit kinds
  std::vector<int32_t> CurrentTowers;  // tower kinds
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
  DateTime LoadedTime;  // local

 private:
  void SetTokenDonations(const Value& a_value);
};

}  // namespace qorv
