// The rules of battles: duration, energy, and the rewards for destroyed star buildings. All battles use the generic
// rule set. The rule set of a point of interest only defines its starting energy and the stars needed for victory.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CombatRulesTemplate : public Object {
  QORV_TYPE(CombatRulesTemplate, Object)
 public:
  // A temporary change of the energy recharge rate.
  class EnergyRegen : public Object {
    QORV_TYPE(EnergyRegen, Object)
   public:
    EnergyRegen() = default;
    EnergyRegen(FixedValue a_multiplier, FixedValue a_duration) : m_multipier(a_multiplier), m_duration(a_duration) {}
    FixedValue m_multipier;
    FixedValue m_duration;  // seconds
  };

  int32_t StarDestroyTimeRewardTicks() const { return m_starBuildingTimeAdded * 30; }
  int32_t TotalCombatTime() const { return m_initialCombatDuration + 2 * m_starBuildingTimeAdded; }  // seconds
  EnergyRegen* StarBuildingEnergyRegen() const;  // null if it has no effect

  int32_t m_templateID = 0;
  int32_t m_initialCombatDuration = 0;  // seconds
  int32_t m_minStarsForVictory = 0;
  int32_t m_startingEnergy = 0;
  FixedValue m_energyRenewalDuration;  // seconds per unit of energy
  int32_t m_maxEnergy = 0;             // not used; see TownDataManager::MAX_GOO
  // Rewards for each destroyed star building except the last one.
  int32_t m_starBuildingTimeAdded = 0;  // seconds
  int32_t m_starBuildingEnergyAdded = 0;
  Ref<EnergyRegen> m_starBuildingEnergyRegen;
};

// The authored asset that contains all rule sets.
class CombatRulesManifestContainer : public TemplateObject {
  QORV_TYPE(CombatRulesManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CombatRulesTemplate>> Rules;
};

class CombatRulesManager : public ManagerOf<CombatRulesManager> {
  QORV_TYPE(CombatRulesManager, CoreManager)
 public:
  static constexpr int32_t COMBAT_RULES_MANIFEST_TID = 1934280373;
  static constexpr int32_t GENERIC_RULESET_ID = 1;

  class CombatRulesManifest : public CoreManifest {
    QORV_TYPE(CombatRulesManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<CombatRulesTemplate>> Rules;
  };

  CombatRulesManager();
  ~CombatRulesManager() override;
  void InitializeManager() override;

  // Returns the first rule set with that id, or null.
  CombatRulesTemplate* GetRules(int32_t a_rulesetID) const;
  CombatRulesTemplate* GetGenericRules() const { return GetRules(GENERIC_RULESET_ID); }

  Ref<CombatRulesManifest> Manifest;
};

}  // namespace qorv
