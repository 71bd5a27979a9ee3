#include "simulation/combat/reports/BattleResultData.h"

#include <fmt/format.h>

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(BattleResultData) {
  QORV_FIELDS(m_rewards, m_won, m_percentDamage, m_energyUsed, m_verificationResult);
}
QORV_DESCRIBE(BattleResultPvP) {
  QORV_FIELDS(m_newRankData, m_bandChanged, m_newBandHigh, m_attackerVPChange, m_attackerELOChange, m_defenderELOChange,
              m_challengeMap);
}
QORV_DESCRIBE(BattleResultPvE) {
  QORV_FIELDS(m_highestCollectedReward, m_exhaustionData);
}
QORV_DESCRIBE(BattleResultEventPvE) {
  QORV_FIELDS(m_identifier, m_mapComponentID);
}

BattleResultData::BattleResultData() = default;
BattleResultData::~BattleResultData() = default;
BattleResultPvP::BattleResultPvP() = default;
BattleResultPvP::~BattleResultPvP() = default;
BattleResultPvE::BattleResultPvE() = default;
BattleResultPvE::~BattleResultPvE() = default;
BattleResultEventPvE::BattleResultEventPvE() = default;
BattleResultEventPvE::~BattleResultEventPvE() = default;

std::string BattleResultPvP::ToString() const {
  return fmt::format("Band Change : {} || VP Change : {}\nNEW RANK : {}", m_bandChanged ? "True" : "False",
                     m_attackerVPChange, m_newRankData ? m_newRankData->ToString() : "");
}

}  // namespace qorv
