// Results of the rule engine that change the combat powers of the attacking army.
#pragma once

#include "simulation/combat/powers/CombatPowerModification.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

class ActivePowerResult : public ServerShared::Result {
  QORV_TYPE(ActivePowerResult, ServerShared::Result)
 public:
  int32_t PowerTemplateID() const { return m_powerTemplateId; }

 protected:
  ActivePowerResult() = default;
  explicit ActivePowerResult(int32_t a_powerTemplateID) : m_powerTemplateId(a_powerTemplateID) {}

  int32_t m_powerTemplateId = 0;
};

class ResModifyCombatPower final : public ActivePowerResult {
  QORV_TYPE(ResModifyCombatPower, ActivePowerResult)
 public:
  ResModifyCombatPower() = default;
  ResModifyCombatPower(Ref<CombatPowerModification> a_modification, int32_t a_powerTemplateID)
      : ActivePowerResult(a_powerTemplateID), m_modification(std::move(a_modification)) {}

  // Returns true if the battle has the power. Does not test the other conditions.
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  CombatPower* FindPower(ServerShared::EventParticipant& a_participant) const;

  Ref<CombatPowerModification> m_modification;  // each run applies a copy
};

// Removes the cooldown of the power whose use raised the event.
class ResResetCombatPowerCooldown final : public ServerShared::Result {
  QORV_TYPE(ResResetCombatPowerCooldown, ServerShared::Result)
 public:
  using InternalIgnoreCooldown = qorv::InternalIgnoreCooldown;

  ResResetCombatPowerCooldown() = default;
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
