#include "net/PlayerSummaryData.h"

#include <stdexcept>

#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"

namespace qorv {

QORV_DESCRIBE(PlayerSummaryData) {
  QORV_FIELDS(LastVictoryAgainstName, LastVictoryAgainstLevel, LastPvPArmy, CurrentTowers, TotalWins, GuildID,
              GuildJoinTime, ELO, TokenDonations, TokenDonationsResetTime, TownLevel, PvPRank, VictoryPoints,
              RewardBand, LoadedTime);
}

static std::vector<int32_t> Numbers(const Value& a_value) {
  std::vector<int32_t> numbers;
  if (!a_value.StoreTo(TypeOf<std::vector<int32_t>>(), &numbers)) {
    throw std::invalid_argument("Not a list of numbers: " + a_value.ToText());
  }
  return numbers;
}

PlayerSummaryData::PlayerSummaryData(const std::vector<Ref<PersistObjectWrap>>& a_records) {
  for (const Ref<PersistObjectWrap>& record : a_records) {
    const std::string id = record->ObjectID.value_or("");
    const Value& value = record->WrappedObject();
    if (id == "ELO") ELO = value.To<int32_t>();
    if (id == "Guild") GuildID = String_Extension::NullIfEmpty(value.To<std::string>());
    if (id == "PvPRank") PvPRank = value.To<int32_t>();
    if (id == "TokenDonations") SetTokenDonations(value);
    if (id == "TownLevel") TownLevel = value.To<int32_t>();
    if (id == "RewardBand") RewardBand = static_cast<Enums::SURVIVALREWARDBAND>(value.To<int32_t>());
    if (id == "LastVicName") LastVictoryAgainstName = value.To<std::string>();
    if (id == "LastVicLevel") LastVictoryAgainstLevel = value.To<int32_t>();
    if (id == "LastPvPArmy") LastPvPArmy = Numbers(value);
    if (id == "Towers") CurrentTowers = Numbers(value);
    if (id == "Wins") TotalWins = value.To<int32_t>();
    if (id == "VP") VictoryPoints = value.To<int32_t>();
  }
  if (TotalWins == 0 && !LastVictoryAgainstName.empty()) TotalWins = 1;
  LoadedTime = Clock::Local();
}

// a_value is a number, or a text of the form "count|end of the period". The count is ignored if the period has ended.
void PlayerSummaryData::SetTokenDonations(const Value& a_value) {
  const std::string* text = a_value.Get<std::string>();
  if (!text) {
    TokenDonations = a_value.To<int32_t>();
    return;
  }
  const auto parts = String_Extension::Split(*text, "|", SplitOptions::DropEmpty);
  if (parts.empty()) return;
  if (!TryParse(parts[0], TokenDonations)) throw std::invalid_argument("Not a number: " + *text);
  double end = 0;
  if (TokenDonations < 1 || parts.size() < 2) return;
  if (!TryParse(parts[1], end)) throw std::invalid_argument("Not a time: " + *text);
  if (end > 0 && TimeUtility::Server() > DateTime::FromUnixMilliseconds(end)) TokenDonations = 0;
}

}  // namespace qorv
