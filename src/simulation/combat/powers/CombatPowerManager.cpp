/*
 * Describes the power templates and their manifest to the type system, and loads and searches the
 * manifest. The manager loads the manifest in its constructor and passes searches on to it. The
 * manifest keeps the templates in a list and builds a dictionary by id from it, either in
 * OnPostLoad() or at the first search. Whoever changes the list afterwards must call OnPostLoad()
 * again, or Find() keeps returning the old entries.
 */
#include "simulation/combat/powers/CombatPowerManager.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatPowerTemplate::CombatPowerTargetType) {
  type.In<CombatPowerTemplate>();
  QORV_MEMBERS(CombatPowerTemplate::CombatPowerTargetType, Instant, Targeted, Attatched);
}
QORV_DESCRIBE(CombatPowerTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_templateID", &Self::m_templateID).InJson();
  type.Add("m_debugName", &Self::m_debugName).InJson();
  type.Add("TintCurveName", &Self::TintCurveName).InJson();
  type.Add("TintCurveDuration", &Self::TintCurveDuration).InJson();
  type.Add("RadiusText", &Self::RadiusText).InJson();
  QORV_FIELDS(ScaleVFX);
  type.Add("m_powerCooldownInfo", &Self::m_powerCooldownInfo).InJson();
  type.Add("m_powerType", &Self::m_powerType).InJson();
  type.Add("m_targetCap", &Self::m_targetCap).InJson();
  type.Add("m_playMobPowerAnimation", &Self::m_playMobPowerAnimation).InJson();
  type.Add("m_effectLevelData", &Self::m_effectLevelData).InJson();
  type.Add("m_dependentPowers", &Self::m_dependentPowers).InJson();
}
QORV_DESCRIBE(CombatPowerManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CombatPowerTemplates);
}
QORV_DESCRIBE(CombatPowerManifest) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("CombatPowerTemplates", &Self::CombatPowerTemplates).InJson();
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(CombatPowerManager) {
  type.Namespace("QorvSim.Common");
}

// CooldownInfo and CombatEffectLevelData are complete types here.
CombatPowerTemplate::CombatPowerTemplate() = default;
CombatPowerTemplate::~CombatPowerTemplate() = default;
CombatPowerManifestContainer::CombatPowerManifestContainer() = default;
CombatPowerManifestContainer::~CombatPowerManifestContainer() = default;
CombatPowerManifest::CombatPowerManifest() = default;
CombatPowerManifest::~CombatPowerManifest() = default;

CombatPowerManager::CombatPowerManager() {
  // A virtual call in a constructor does not reach overrides in derived classes, so this runs the
  // version below.
  InitializeManager();
}
CombatPowerManager::~CombatPowerManager() = default;
void CombatPowerManager::InitializeManager() {
  Manifest = LoadManifestJSON<CombatPowerManifest>(COMBAT_POWER_MANIFEST_TID);
}
Ref<CombatPowerTemplate> CombatPowerManager::FindActivePower(int32_t a_templateID) const {
  // Returns null both for an unknown id and if there is no manifest.
  return Manifest ? Manifest->Find(a_templateID) : nullptr;
}

// Deals only with the list. The dictionary is left to OnPostLoad() or Find().
bool CombatPowerManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, CombatPowerTemplates, a_asset, &CombatPowerManifestContainer::CombatPowerTemplates);
}

void CombatPowerManifest::OnPostLoad() {
  // Starting from an empty dictionary lets a repeated call drop templates that are no longer in
  // the list.
  CombatPowerDictionary.clear();
  for (const Ref<CombatPowerTemplate>& power : CombatPowerTemplates) {
    if (!power) continue;
    // The lists of the effects are loaded before the power is entered and can be found.
    for (const Ref<CombatEffectLevelData>& effect : power->m_effectLevelData) effect->LoadLists();
    CombatPowerDictionary[power->m_templateID] = power;
  }
}

Ref<CombatPowerTemplate> CombatPowerManifest::Find(int32_t a_templateID) {
  // Covers a manifest whose list was filled without a call of OnPostLoad().
  if (CombatPowerDictionary.empty()) OnPostLoad();
  const auto found = CombatPowerDictionary.find(a_templateID);
  return found == CombatPowerDictionary.end() ? nullptr : found->second;
}

}  // namespace qorv
