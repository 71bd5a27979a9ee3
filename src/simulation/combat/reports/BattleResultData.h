// The server's response to a battle record: rewards, ratings, exhaustion and the result of the verification.
#pragma once

#include <cstdint>
#include <string>

#include "simulation/combat/reports/BattleRecord.h"

namespace qorv {

class ExhaustionResultData;
class LootTableRewards;
class PvPData;
class QorvEventInstanceIdentifier;

class BattleResultData : public Object {
  QORV_TYPE(BattleResultData, Object)
 public:
  ~BattleResultData() override;

  Ref<LootTableRewards> m_rewards;
  bool m_won = false;
  int32_t m_percentDamage = 0;
  int32_t m_energyUsed = 0;
  BattleRecord::VerifyResult m_verificationResult = BattleRecord::VerifyResult::Unverified;

 protected:
  BattleResultData();
};

class BattleResultPvP final : public BattleResultData {
  QORV_TYPE(BattleResultPvP, BattleResultData)
 public:
  BattleResultPvP();
  ~BattleResultPvP() override;
  std::string ToString() const override;

  Ref<PvPData> m_newRankData;
  bool m_bandChanged = false;
  bool m_newBandHigh = false;
  int32_t m_attackerVPChange = 0;
  int32_t m_attackerELOChange = 0;
  int32_t m_defenderELOChange = 0;
  bool m_challengeMap = false;
};

class BattleResultPvE : public BattleResultData {
  QORV_TYPE(BattleResultPvE, BattleResultData)
 public:
  BattleResultPvE();
  ~BattleResultPvE() override;

  int32_t m_highestCollectedReward = 0;  // at this point of interest
  Ref<ExhaustionResultData> m_exhaustionData;
};

class BattleResultEventPvE final : public BattleResultPvE {
  QORV_TYPE(BattleResultEventPvE, BattleResultPvE)
 public:
  BattleResultEventPvE();
  ~BattleResultEventPvE() override;

  Ref<QorvEventInstanceIdentifier> m_identifier;
  int32_t m_mapComponentID = 0;
};

}  // namespace qorv
