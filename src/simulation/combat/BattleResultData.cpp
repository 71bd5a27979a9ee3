#include "simulation/combat/BattleResultData.h"

#include <fmt/format.h>

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(BattleResultData) {
  type.Add("m_rewards", &Self::m_rewards);
  type.Add("m_won", &Self::m_won);
  type.Add("m_percentDamage", &Self::m_percentDamage);
  type.Add("m_energyUsed", &Self::m_energyUsed);
  type.Add("m_verificationResult", &Self::m_verificationResult);
}
QORV_DESCRIBE(BattleResultPvP) {
  type.Add("m_newRankData", &Self::m_newRankData);
  type.Add("m_bandChanged", &Self::m_bandChanged);
  type.Add("m_newBandHigh", &Self::m_newBandHigh);
  type.Add("m_attackerVPChange", &Self::m_attackerVPChange);
  type.Add("m_attackerELOChange", &Self::m_attackerELOChange);
  type.Add("m_defenderELOChange", &Self::m_defenderELOChange);
  type.Add("m_challengeMap", &Self::m_challengeMap);
}
QORV_DESCRIBE(BattleResultPvE) {
  type.Add("m_highestCollectedReward", &Self::m_highestCollectedReward);
  type.Add("m_exhaustionData", &Self::m_exhaustionData);
}
QORV_DESCRIBE(BattleResultEventPvE) {
  type.Add("m_identifier", &Self::m_identifier);
  type.Add("m_mapComponentID", &Self::m_mapComponentID);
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
