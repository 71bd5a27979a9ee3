#include "simulation/combat/CombatRulesManager.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatRulesTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templateID, m_initialCombatDuration, m_minStarsForVictory, m_startingEnergy, m_energyRenewalDuration,
              m_maxEnergy, m_starBuildingTimeAdded, m_starBuildingEnergyAdded, m_starBuildingEnergyRegen);
}
QORV_DESCRIBE(CombatRulesTemplate::EnergyRegen) {
  type.In<CombatRulesTemplate>();
  QORV_FIELDS(m_multipier, m_duration);
}
QORV_DESCRIBE(CombatRulesManifestContainer) {
  QORV_FIELDS(Rules);
}
QORV_DESCRIBE(CombatRulesManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(CombatRulesManager::CombatRulesManifest) {
  type.In<CombatRulesManager>();
  QORV_FIELDS(Rules);
}

CombatRulesTemplate::EnergyRegen* CombatRulesTemplate::StarBuildingEnergyRegen() const {
  EnergyRegen* regen = m_starBuildingEnergyRegen.Get();
  return regen && regen->m_duration > FixedValue::ZERO && regen->m_multipier > FixedValue::ZERO ? regen : nullptr;
}

bool CombatRulesManager::CombatRulesManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<CombatRulesManifestContainer>(a_asset);
  if (!container) return false;
  Rules = container->Rules;
  return true;
}

CombatRulesManager::CombatRulesManager() {
  InitializeManager();
}
CombatRulesManager::~CombatRulesManager() = default;

void CombatRulesManager::InitializeManager() {
  Manifest = LoadManifestJSON<CombatRulesManifest>(COMBAT_RULES_MANIFEST_TID);
}

CombatRulesTemplate* CombatRulesManager::GetRules(int32_t a_rulesetID) const {
  if (!Manifest) return nullptr;
  const auto found =
      std::ranges::find(Manifest->Rules, a_rulesetID, [](const auto& a_rules) { return a_rules->m_templateID; });
  return found == Manifest->Rules.end() ? nullptr : found->Get();
}

}  // namespace qorv
