#include "simulation/combat/CombatRulesManager.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatRulesTemplate) {
  type.Namespace("QorvSim.Common");
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_initialCombatDuration", &Self::m_initialCombatDuration);
  type.Add("m_minStarsForVictory", &Self::m_minStarsForVictory);
  type.Add("m_startingEnergy", &Self::m_startingEnergy);
  type.Add("m_energyRenewalDuration", &Self::m_energyRenewalDuration);
  type.Add("m_maxEnergy", &Self::m_maxEnergy);
  type.Add("m_starBuildingTimeAdded", &Self::m_starBuildingTimeAdded);
  type.Add("m_starBuildingEnergyAdded", &Self::m_starBuildingEnergyAdded);
  type.Add("m_starBuildingEnergyRegen", &Self::m_starBuildingEnergyRegen);
}
QORV_DESCRIBE(CombatRulesTemplate::EnergyRegen) {
  type.In<CombatRulesTemplate>();
  type.Add("m_multipier", &Self::m_multipier);
  type.Add("m_duration", &Self::m_duration);
}
QORV_DESCRIBE(CombatRulesManifestContainer) {
  type.Add("Rules", &Self::Rules);
}
QORV_DESCRIBE(CombatRulesManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(CombatRulesManager::CombatRulesManifest) {
  type.In<CombatRulesManager>();
  type.Add("Rules", &Self::Rules);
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

static Ref<CombatRulesManager> s_instance;

CombatRulesManager::CombatRulesManager() {
  s_instance = this;
  InitializeManager();
}
CombatRulesManager::~CombatRulesManager() = default;

CombatRulesManager* CombatRulesManager::Instance() {
  return s_instance.Get();
}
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
