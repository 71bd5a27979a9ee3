// Cooldown handlers that wait until enough units are alive that were spawned during the battle. Using the power does
// not consume the units.
#pragma once

#include "simulation/combat/powers/CooldownInfo.h"

namespace qorv {

class CombatEffectParticipant;

class CooldownCountHandler : public ICooldownHandler {
  QORV_TYPE(CooldownCountHandler, ICooldownHandler)
 public:
  int32_t ComputeRequiredUnits() const { return std::max(1, m_baseRequiredSpawns); }
  bool IsReady() const override { return m_sourceCount != 0 && Count() >= ComputeRequiredUnits(); }
  FixedValue Progress() const override { return ProgressFraction(Count(), ComputeRequiredUnits()); }

 protected:
  explicit CooldownCountHandler(const CooldownInfo& a_info);
  int32_t Count() const { return static_cast<int32_t>(m_spawnedUnits.size()); }
  bool RemoveSpawnedUnit(const TargetableInstance* a_unit);  // returns true if the unit was counted

  Sources m_spawnedUnits;

 private:
  int32_t m_baseRequiredSpawns;
};

// Counts the units that the carriers of the power have spawned.
class CooldownSpawnCountHandler final : public CooldownCountHandler {
  QORV_TYPE(CooldownSpawnCountHandler, CooldownCountHandler)
 public:
  explicit CooldownSpawnCountHandler(const CooldownInfo& a_info) : CooldownCountHandler(a_info) {}

  void AddSource(TargetableInstance& a_unit) override;
  void RemoveSource(TargetableInstance& a_unit) override;
  void ClearSources(const Sources& a_units) override;

 private:
  void OnChildSpawned(TargetableInstance* a_child);
  void OnChildDied(TargetableInstance* a_child);
};

// Counts units with the template ids in CooldownInfo::m_intList, independently of what spawned them.
class CooldownInstanceCountHandler final : public CooldownCountHandler {
  QORV_TYPE(CooldownInstanceCountHandler, CooldownCountHandler)
 public:
  explicit CooldownInstanceCountHandler(Ref<CooldownInfo> a_info)
      : CooldownCountHandler(*a_info), m_info(std::move(a_info)) {}

  void OnCombatStart(CombatManager& a_combat) override;
  void OnCombatEnd(CombatManager& a_combat) override;
  void ClearSources(const Sources& a_units) override;

 private:
  void OnSpawned(CombatEffectParticipant& a_participant);
  void OnDied(CombatEffectParticipant& a_participant);

  Ref<CooldownInfo> m_info;
};

}  // namespace qorv
