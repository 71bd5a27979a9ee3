/*
 * Loads the crystal sets and finds the bonus tier and the display text for a number of matching
 * crystals. The manager loads the manifest in its constructor. InitFromAsset fills the list of
 * sets, and OnPostLoad then builds the map by index that Find searches. Callers get plain pointers
 * to sets that the manifest holds, and ask the set itself for its tier.
 */
#include "simulation/economy/crystals/CrystalSetManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(KEYVALUE) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(key, value);
}
QORV_DESCRIBE(CrystalSetResultData) {
  type.With(New<JsonOptIn>());
  type.Add("EffectResults", &Self::EffectResults).InJson();
  type.Add("m_internalResultEffectInfo", &Self::m_internalResultEffectInfo).InJson();
}
QORV_DESCRIBE(CrystalSetEffectData) {
  type.With(New<JsonOptIn>());
  type.Add("RequiredSetPieces", &Self::RequiredSetPieces).InJson();
  type.Add("SetResultData", &Self::SetResultData).InJson();
  type.Add("EffectChance", &Self::EffectChance).InJson();
  type.Add("m_madLibEntries", &Self::m_madLibEntries).InJson();
}
QORV_DESCRIBE(CrystalSetTemplate) {
  type.With(New<JsonOptIn>());
  type.Add("SetIndex", &Self::SetIndex).InJson();
  type.Add("DebugName", &Self::DebugName).InJson();
  type.Add("EffectCategory", &Self::EffectCategory).InJson();
  type.Add("EffectData", &Self::EffectData).InJson();
  type.Add("DisplayName", &Self::DisplayName).InJson();
  type.Add("ShortDescription", &Self::ShortDescription).InJson();
  type.Add("m_displayText", &Self::m_displayText).InJson();
  type.Add("m_combatIconTID", &Self::m_combatIconTID).InJson();
}
QORV_DESCRIBE(CrystalSetManifestContainer) {
  QORV_FIELDS(m_setData);
}
QORV_DESCRIBE(CrystalSetManager) {}
QORV_DESCRIBE(CrystalSetManager::CrystalSetManifest) {
  type.In<CrystalSetManager>();
  QORV_FIELDS(m_setData);
  // SetDataMap is not among the described fields. OnPostLoad derives it from m_setData, so it has
  // to run after that list is filled.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

// A default object gets an info object of its own, while the other constructor takes over what it
// is given, even null. ResultEffectInfo therefore checks for null.
CrystalSetResultData::CrystalSetResultData() : CrystalSetResultData(New<SerializedCombatResultEffectInfo>()) {}
CrystalSetResultData::CrystalSetResultData(Ref<SerializedCombatResultEffectInfo> a_info)
    : m_internalResultEffectInfo(std::move(a_info)) {}
CrystalSetResultData::~CrystalSetResultData() = default;

CombatResultEffectInfo* CrystalSetResultData::ResultEffectInfo() const {
  return m_internalResultEffectInfo ? m_internalResultEffectInfo->ResultEffectInfo() : nullptr;
}

void CrystalSetEffectData::InitializeMadlibEntries(const std::vector<std::string>& a_keys,
                                                   const std::vector<std::string>& a_values) {
  // Pairs keys and values by position and drops the surplus of the longer list: three keys and two
  // values give two entries. Entries are appended, so a second call adds to those of the first.
  for (size_t i = 0; i < std::min(a_keys.size(), a_values.size()); ++i) {
    m_madLibEntries.push_back(New<KEYVALUE>(a_keys[i], a_values[i]));
  }
}

CrystalSetTemplate::CrystalSetTemplate() = default;
CrystalSetTemplate::~CrystalSetTemplate() = default;

CrystalSetEffectData* CrystalSetTemplate::GetSetEffectData(int32_t a_matchingSetCount) const {
  // Searches from the highest tier down, so the first match is the best one. With tiers for 2 and
  // 4 crystals, a count of 3 gives the tier for 2, and a count of 1 gives null. This relies on the
  // ascending order of EffectData.
  for (auto tier = EffectData.rbegin(); tier != EffectData.rend(); ++tier) {
    if (*tier && (*tier)->RequiredSetPieces <= a_matchingSetCount) return tier->Get();
  }
  return nullptr;
}

std::string CrystalSetTemplate::GetDisplayText(int32_t a_matchingSetCount) const {
  if (!m_displayText) return {};
  const CrystalSetEffectData* tier = GetSetEffectData(a_matchingSetCount);
  // With too few crystals there are no arguments, so the text is returned without filling them in.
  if (!tier) return m_displayText->Text();
  MadlibBlock block;
  for (const Ref<KEYVALUE>& entry : tier->m_madLibEntries) block.AddArg(entry->key, entry->value);
  return m_displayText->GetStringWithFormat(block);
}

std::vector<int32_t> CrystalSetTemplate::GetSetPieceRequirements() const {
  std::vector<int32_t> pieces;
  for (const Ref<CrystalSetEffectData>& tier : EffectData) pieces.push_back(tier->RequiredSetPieces);
  return pieces;
}

bool CrystalSetManager::CrystalSetManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, m_setData, a_asset, &CrystalSetManifestContainer::m_setData);
}

void CrystalSetManager::CrystalSetManifest::OnPostLoad() {
  SetDataMap.clear();
  for (const Ref<CrystalSetTemplate>& set : m_setData) {
    // For a duplicate index, emplace keeps the earlier set and returns false. The lists of the
    // duplicate are not loaded either, as Find cannot return it.
    if (!SetDataMap.emplace(set->SetIndex, set).second) continue;
    for (const Ref<CrystalSetEffectData>& tier : set->EffectData) {
      if (!tier) continue;
      for (const Ref<CrystalSetResultData>& result : tier->SetResultData) {
        if (result && result->EffectResults) result->EffectResults->LoadLists();
      }
    }
  }
}

CrystalSetManager::CrystalSetManager() {
  InitializeManager();
}
CrystalSetManager::~CrystalSetManager() = default;

void CrystalSetManager::InitializeManager() {
  Manifest = LoadManifestJSON<CrystalSetManifest>(CRYSTAL_SET_MANIFEST_TID);
}

CrystalSetTemplate* CrystalSetManager::Find(int32_t a_setIndex) {
  const auto& manifest = Get().Manifest;
  // The map holds the reference, so the returned pointer does not own the set.
  return manifest ? FindIn(manifest->SetDataMap, a_setIndex) : nullptr;
}

}  // namespace qorv
