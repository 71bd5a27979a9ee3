#include "simulation/units/UnitManager.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectLevelData.h"

namespace qorv {

QORV_DESCRIBE(UnitManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templates);
}
QORV_DESCRIBE(UnitManager) {
  type.Namespace("QorvSim.Common");
  type.Implements<IETLGenerator>();
}
QORV_DESCRIBE(UnitManager::UnitManifest) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(UnitTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

UnitManager::UnitManager() {
  InitializeManager();
}
UnitManager::~UnitManager() = default;
void UnitManager::InitializeManager() {
  Manifest = LoadManifestJSON<UnitManifest>(UNIT_MANIFEST_TID);
}

bool UnitManager::UnitManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<UnitManifestContainer>(a_asset);
  if (!container) return false;
  UnitTemplates = container->m_templates;
  OnPostLoad();
  return true;
}

void UnitManager::UnitManifest::OnPostLoad() {
  UnitDictionary.clear();
  BandRewardDictionary.clear();
  ResourceIDMap.clear();
  CitizenCount = 0;
  for (const Ref<UnitTemplate>& unit : UnitTemplates) {
    for (const auto* effects : {&unit->AttackEffectData, &unit->ActivateEffectData, &unit->DeathEffectData}) {
      for (const Ref<CombatEffectLevelData>& effect : *effects) effect->LoadLists();
    }
    UnitDictionary[unit->UnitTemplateID] = unit;
    if (unit->IsCitizen) {
      ++CitizenCount;
      ResourceIDMap[unit->TokenResourceID()] = unit;
    }
    if (unit->LootLevel > 0) BandRewardDictionary[unit->LootLevel].push_back(unit);
  }
}

Ref<UnitTemplate> UnitManager::FindUnit(int32_t a_templateID) const {
  if (!Manifest) return nullptr;
  const auto found = Manifest->UnitDictionary.find(a_templateID);
  return found == Manifest->UnitDictionary.end() ? nullptr : found->second;
}
Ref<UnitTemplate> UnitManager::FindUnit(const std::string& a_debugName) const {
  if (!Manifest) return nullptr;
  for (const Ref<UnitTemplate>& unit : Manifest->UnitTemplates) {
    if (unit->DebugName == a_debugName) return unit;
  }
  return nullptr;
}
const std::vector<Ref<UnitTemplate>>* UnitManager::GetNewUnitsAtPvPBand(int32_t a_band) const {
  if (!Manifest) return nullptr;
  const auto found = Manifest->BandRewardDictionary.find(a_band);
  return found == Manifest->BandRewardDictionary.end() ? nullptr : &found->second;
}
bool UnitManager::IsUnitResource(const std::string& a_tokenResourceID) const {
  return static_cast<bool>(GetResourceTemplate(a_tokenResourceID));
}
Ref<UnitTemplate> UnitManager::GetResourceTemplate(const std::string& a_tokenResourceID) const {
  if (!Manifest) return nullptr;
  const auto found = Manifest->ResourceIDMap.find(a_tokenResourceID);
  return found == Manifest->ResourceIDMap.end() ? nullptr : found->second;
}

std::vector<Ref<Object>> UnitManager::GetETLObjects() {
  if (!Manifest) return {};
  return {Manifest->UnitTemplates.begin(), Manifest->UnitTemplates.end()};
}

int32_t UnitManager::GetNumberUnitFactions(const std::vector<int32_t>& a_units, Enums::FACTION a_faction) {
  const UnitManager* manager = Instance();
  if (!manager) return 0;
  return static_cast<int32_t>(std::count_if(a_units.begin(), a_units.end(), [&](int32_t a_id) {
    const Ref<UnitTemplate> unit = manager->FindUnit(a_id);
    return unit && unit->Faction == a_faction;
  }));
}

}  // namespace qorv
