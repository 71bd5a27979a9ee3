// What the game server keeps of a battle. The client sends a record at the end of each, with its recording; the server
// runs the battle again and gives its verdict.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class BattleRecording;

class BattleRecord : public Object {
  QORV_TYPE(BattleRecord, Object)
 public:
  enum class VerifyResult : int32_t {
    Unverified = 0,
    Pass_Deployment = 1,
    Passed = 2,
    Fail_UnavailableUnit = 100,
    Fail_StarsMismatch = 101,
    Fail_InternalError = 102,
    Fail_GooAbuse = 103,
    Fail_BadDeployLocation = 104,
    Fail_BuildingDestructionOutOfSync = 105,
  };

  ~BattleRecord() override;
  bool ReplayAvailable() const;
  TimeSpan GetTimeSinceAttack() const;

  std::string m_guid;
  int32_t m_id = 0;                      // given by the server
  std::optional<QorvTime> m_attackTime;  // none: the battle was never declared
  std::string m_attackerHandleID;
  std::string m_attackerName;
  int32_t m_attackerLevel = 0;
  int32_t m_timeRemaining = 0;  // in seconds
  int32_t m_damageDone = 0;     // in percent
  int32_t m_energyUsed = 0;
  int32_t m_starsAwarded = 0;
  int32_t m_combatDuration = 0;  // in ticks
  std::string m_clientVersion;
  Ref<BattleRecording> m_replayData;  // none when the attacker left while scouting
  VerifyResult m_verified = VerifyResult::Unverified;
  bool m_loadedFromCSR = false;
  bool m_forceResim = false;
  std::vector<int32_t> m_citizenIDs;                      // by seat; 0: empty
  std::optional<std::vector<int32_t>> m_towersDestroyed;  // template ids

 protected:
  BattleRecord();
};
QORV_ENUM(BattleRecord::VerifyResult)

}  // namespace qorv
