// Whether a fight went as its record says: it is fought once more from the recording. This happens in a process of its
// own, since a recording comes from outside and may bring the simulation to its knees.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/json/Json.h"
#include "simulation/combat/reports/BattleRecord.h"

namespace qorv {

struct FightCheck {
  BattleRecord::VerifyResult verdict = BattleRecord::VerifyResult::Fail_InternalError;
  std::string reason;

  // a_record: as the client sends it. a_town: the record of a player's town; none for a point of interest.
  static FightCheck Run(const std::string& a_content, const Json& a_record, const Json& a_town);
  // The same in a process of this program, which gets ten seconds of computing.
  static FightCheck RunApart(const std::string& a_content, const std::string& a_folder, const Json& a_record,
                             const Json& a_town);
  // A scripted attack on a player's town, in such a process too. With a pause, in ticks, its attacker plays as
  // newcomers do. Gives what a record tells of a fight; none when it fails.
  static Json Attack(const std::string& a_content, const std::string& a_folder, const Json& a_units, const Json& a_town,
                     int32_t a_pause, int32_t a_seed);
  // What that process does: the task is read from the file, and the answer written over it.
  static int Main(const std::string& a_content, const std::string& a_file);
};

}  // namespace qorv
