// The rewards of tutorials. The game server applies them, too: ResultsAction reports them to it.
#pragma once

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

class RewardPlayerWithResourceRes final : public ServerShared::Result {
  QORV_TYPE(RewardPlayerWithResourceRes, ServerShared::Result)
 public:
  RewardPlayerWithResourceRes() = default;
  RewardPlayerWithResourceRes(Enums::RTYPE a_resourceType, int32_t a_amount)
      : m_resourceType(a_resourceType), m_amount(a_amount) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_amount = 0;
};

// Adds the safe to the locksmith. It is lost if there is no free slot.
class RewardPlayerWithSafeResult final : public ServerShared::Result {
  QORV_TYPE(RewardPlayerWithSafeResult, ServerShared::Result)
 public:
  explicit RewardPlayerWithSafeResult(int32_t a_safeID = 0) : m_safeID(a_safeID) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_safeID = 0;
};

}  // namespace qorv
