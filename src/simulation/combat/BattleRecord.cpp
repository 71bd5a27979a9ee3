#include "simulation/combat/BattleRecord.h"

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/combat/BattleRecording.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BattleRecord::VerifyResult) {
  type.In<BattleRecord>();
  QORV_MEMBERS(BattleRecord::VerifyResult, Unverified, Pass_Deployment, Passed, Fail_UnavailableUnit,
               Fail_StarsMismatch, Fail_InternalError, Fail_GooAbuse, Fail_BadDeployLocation,
               Fail_BuildingDestructionOutOfSync);
}
QORV_DESCRIBE(BattleRecord) {
  type.Add("m_guid", &Self::m_guid);
  type.Add("m_id", &Self::m_id);
  type.Add("m_attackTime", &Self::m_attackTime);
  type.Add("m_attackerHandleID", &Self::m_attackerHandleID);
  type.Add("m_attackerName", &Self::m_attackerName);
  type.Add("m_attackerLevel", &Self::m_attackerLevel);
  type.Add("m_timeRemaining", &Self::m_timeRemaining);
  type.Add("m_damageDone", &Self::m_damageDone);
  type.Add("m_energyUsed", &Self::m_energyUsed);
  type.Add("m_starsAwarded", &Self::m_starsAwarded);
  type.Add("m_combatDuration", &Self::m_combatDuration);
  type.Add("m_clientVersion", &Self::m_clientVersion);
  type.Add("m_replayData", &Self::m_replayData);
  type.Add("m_verified", &Self::m_verified);
  type.Add("m_loadedFromCSR", &Self::m_loadedFromCSR);
  type.Add("m_forceResim", &Self::m_forceResim);
  type.Add("m_citizenIDs", &Self::m_citizenIDs);
  type.Add("m_towersDestroyed", &Self::m_towersDestroyed);
}

BattleRecord::BattleRecord() = default;
BattleRecord::~BattleRecord() = default;

bool BattleRecord::ReplayAvailable() const {
  return static_cast<bool>(m_replayData);
}

TimeSpan BattleRecord::GetTimeSinceAttack() const {
  return TimeUtility::Server() - m_attackTime.value_or(QorvTime()).AsDateTime();
}

}  // namespace qorv
