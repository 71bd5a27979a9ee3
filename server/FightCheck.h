// Verifies a fight by simulating it again from its recording. Runs in a child process, because recordings are untrusted
// input and could crash or block the simulation.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/json/Json.h"
#include "simulation/combat/reports/BattleRecord.h"

namespace qorv {

struct FightCheck {
  BattleRecord::VerifyResult result = BattleRecord::VerifyResult::Fail_InternalError;
  std::string reason;

  // `a_record` is the record as sent by the client; `a_town` is the record of the player's town, or null for a point of
  // interest.
  static FightCheck Run(const std::string& a_content, const Json& a_record, const Json& a_town);
  // Calls Run in a child process with a limit of ten seconds of CPU time. Keeps the last 20 fights that were rejected
  // in `rejected` below `a_folder`, for `qorv_battle --check`. Throws std::system_error if the process cannot be
  // started.
  static FightCheck RunInChildProcess(const std::string& a_content, const std::string& a_folder, const Json& a_record,
                                      const Json& a_town);
  // Simulates a scripted attack on a player's town, also in a child process. If `a_pause` is not 0, the attacker plays
  // like a newcomer with this many ticks between two units. Returns the members of the fight's record, or null if the
  // process fails. Throws std::system_error if it cannot be started.
  static Json SimulateAttack(const std::string& a_content, const std::string& a_folder, const Json& a_units,
                             const Json& a_town, int32_t a_pause, int32_t a_seed);
  // The main function of the child process: reads its task from the file and replaces it with the result.
  static int Main(const std::string& a_content, const std::string& a_file);
};

}  // namespace qorv
