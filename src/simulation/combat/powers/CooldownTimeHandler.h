// A cooldown that counts the ticks during which the power has a carrier.
#pragma once

#include <algorithm>

#include "simulation/combat/powers/CooldownInfo.h"

namespace qorv {

// LogicUpdate moves m_ticksPassed, and IsReady compares it with a requirement that is computed
// anew on each call, so a modifier also affects a cooldown that is already running.
class CooldownTimeHandler final : public ICooldownHandler {
  QORV_TYPE(CooldownTimeHandler, ICooldownHandler)
 public:
  using NoSourceOption = qorv::NoSourceOption;

  explicit CooldownTimeHandler(const CooldownInfo& a_info)
      : m_requiredTicks(a_info.GetRequiredTicks()), m_noSourceOption(a_info.m_noSourceOption) {}

  int32_t ComputeRequiredTicks() const;  // includes all modifiers; at least 1
  // Does not limit the result. A negative amount delays the power and can take the counter below
  // 0.
  void AccelerateTicks(int32_t a_ticks) { m_ticksPassed += a_ticks; }

  void LogicUpdate() override;
  void ClearSources(const Sources& /*a_units*/) override { m_sourceCount = 0; }
  bool IsReady() const override { return m_sourceCount != 0 && m_ticksPassed >= ComputeRequiredTicks(); }
  void ResetHandler() override { m_ticksPassed = 0; }
  // Uses the longer time so that the power stays ready if a modifier is removed: with 300 base
  // ticks shortened to 200, the counter becomes 300. A carrier is still required.
  void EndCooldown() override { m_ticksPassed = std::max(m_requiredTicks, ComputeRequiredTicks()); }
  FixedValue Progress() const override;

  void AddPercentModifier(const Modifier& a_modifier) override { m_cooldownModifier.AddScalarModifier(a_modifier); }
  void RemovePercentModifier(const Modifier& a_modifier) override {
    m_cooldownModifier.RemoveScalarModifier(a_modifier);
  }
  void AddFlatModifier(const Modifier& a_modifier) override { m_cooldownModifier.AddModifier(a_modifier); }
  void RemoveFlatModifier(const Modifier& a_modifier) override { m_cooldownModifier.RemoveModifier(a_modifier); }
  void ClearModifiers() override { m_cooldownModifier.ResetProperty(); }

 private:
  // Base time without modifiers.
  int32_t m_requiredTicks;
  int32_t m_ticksPassed = 0;
  NoSourceOption m_noSourceOption;
  ScalableFixedValuePropertyModifier m_cooldownModifier;
};

}  // namespace qorv
