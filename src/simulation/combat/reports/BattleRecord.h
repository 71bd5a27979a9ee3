// The record of a battle on the game server. The client sends it with the recording at the end of a battle. The
// server simulates the battle again and responds with the result of this verification.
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
  int32_t m_id = 0;                      // assigned by the server
  std::optional<QorvTime> m_attackTime;  // empty if the attack was never declared
  std::string m_attackerHandleID;
  std::string m_attackerName;
  int32_t m_attackerLevel = 0;
  int32_t m_timeRemaining = 0;  // seconds
  int32_t m_damageDone = 0;     // percent
  int32_t m_energyUsed = 0;
  int32_t m_starsAwarded = 0;
  int32_t m_combatDuration = 0;  // ticks
  std::string m_clientVersion;
  Ref<BattleRecording> m_replayData;  // null if the attacker left while scouting
  VerifyResult m_verified = VerifyResult::Unverified;
  bool m_loadedFromCSR = false;
  bool m_forceResim = false;
  std::vector<int32_t> m_citizenIDs;                      // template ids by army seat; 0: empty
  std::optional<std::vector<int32_t>> m_towersDestroyed;  // template ids

 protected:
  BattleRecord();
};
QORV_ENUM(BattleRecord::VerifyResult)

}  // namespace qorv
