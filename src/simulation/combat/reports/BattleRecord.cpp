#include "simulation/combat/reports/BattleRecord.h"

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/combat/recording/BattleRecording.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BattleRecord::VerifyResult) {
  type.In<BattleRecord>();
  QORV_MEMBERS(BattleRecord::VerifyResult, Unverified, Pass_Deployment, Passed, Fail_UnavailableUnit,
               Fail_StarsMismatch, Fail_InternalError, Fail_GooAbuse, Fail_BadDeployLocation,
               Fail_BuildingDestructionOutOfSync);
}
QORV_DESCRIBE(BattleRecord) {
  QORV_FIELDS(m_guid, m_id, m_attackTime, m_attackerHandleID, m_attackerName, m_attackerLevel, m_timeRemaining,
              m_damageDone, m_energyUsed, m_starsAwarded, m_combatDuration, m_clientVersion, m_replayData, m_verified,
              m_loadedFromCSR, m_forceResim, m_citizenIDs, m_towersDestroyed);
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
