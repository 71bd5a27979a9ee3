/*
 * Answers what a crystal of a given rarity and level costs, refunds and unlocks. The manifest is
 * loaded as a list, and OnPostLoad indexes it by rarity in LevelDatas, which the manager's lookups
 * read. Price and upgrade queries go through DataOf, which throws for an unknown rarity, while
 * secondary modifier queries go through Find and treat it as having none. CrystalLevelData then
 * turns the level, which starts at 1, into a list position.
 */
#include "simulation/economy/crystals/CrystalLevelDataManager.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(CrystalLevelData) {
  QORV_FIELDS(m_rarity, m_upgradeChance, m_upgradeCost, m_refundAmount, RemoveCost, m_secondaryActivationLevels);
}
QORV_DESCRIBE(CrystalLevelDataManifestContainer) {
  QORV_FIELDS(m_levelData);
}
QORV_DESCRIBE(CrystalLevelDataManager) {}
QORV_DESCRIBE(CrystalLevelDataManager::CrystalLevelDataManifest) {
  type.In<CrystalLevelDataManager>();
  QORV_FIELDS(m_levelData);
  // LevelDatas is not among the described fields, so it has to be rebuilt from m_levelData after
  // reading.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

template <class Amount>
static Amount AtLevel(const std::vector<Amount>& a_list, int32_t a_level) {
  // Must come first: for an empty list the index below would be 0 - 1, which wraps around.
  if (a_list.empty()) throw std::logic_error("A crystal level has no amounts");
  // Level 1 is the first entry. For {100, 200, 300}, level 2 gives index 1 and 200, level 9 is
  // limited to 300, and level 0 is raised to 1 and gives 100.
  return a_list[std::min(static_cast<size_t>(std::max(a_level, 1)), a_list.size()) - 1];
}

// Each cost pays for one step, so the maximum level is one more than the number of costs. With
// four costs, level 4 passes because 3 < 4, and level 5 does not.
bool CrystalLevelData::CanLevel(int32_t a_currentLevel) const {
  return a_currentLevel - 1 < static_cast<int32_t>(m_upgradeCost.size());
}
// Still returns the last cost at the maximum level. Use CanLevel to learn whether an upgrade
// exists.
int32_t CrystalLevelData::GetUpgradeCost(int32_t a_currentLevel) const {
  return AtLevel(m_upgradeCost, a_currentLevel);
}
int32_t CrystalLevelData::GetRefundAmount(int32_t a_currentLevel) const {
  return AtLevel(m_refundAmount, a_currentLevel);
}
float CrystalLevelData::GetUpgradeChance(int32_t a_currentLevel) const {
  return m_upgradeChance.empty() ? 1 : AtLevel(m_upgradeChance, a_currentLevel);
}
// With activation levels {5, 10}, level 7 gives 1 and level 10 gives 2. Callers take the count as
// the first indices, so the list must be in ascending order.
int32_t CrystalLevelData::GetActiveSecondaryModifierCount(int32_t a_currentLevel) const {
  return static_cast<int32_t>(
      std::ranges::count_if(m_secondaryActivationLevels, [&](int32_t a_level) { return a_level <= a_currentLevel; }));
}
int32_t CrystalLevelData::GetSecondaryModifierUnlockLevel(int32_t a_index) const {
  return a_index >= 0 && a_index < GetSecondaryModifierCount()
             ? m_secondaryActivationLevels[static_cast<size_t>(a_index)]
             : 0;
}

bool CrystalLevelDataManager::CrystalLevelDataManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, m_levelData, a_asset, &CrystalLevelDataManifestContainer::m_levelData);
}

void CrystalLevelDataManager::CrystalLevelDataManifest::OnPostLoad() {
  // Lets the method run again without taking its own earlier entries for duplicates.
  LevelDatas.clear();
  for (const Ref<CrystalLevelData>& data : m_levelData) {
    // emplace keeps the existing entry and reports false, so without this test a second set of
    // prices would be dropped silently.
    if (!LevelDatas.emplace(data->m_rarity, data).second) {
      throw std::invalid_argument("Duplicate levels of " + Value(data->m_rarity).ToText() + " crystals");
    }
  }
}

CrystalLevelDataManager::CrystalLevelDataManager() {
  InitializeManager();
}
CrystalLevelDataManager::~CrystalLevelDataManager() = default;

void CrystalLevelDataManager::InitializeManager() {
  Manifest = LoadManifestJSON<CrystalLevelDataManifest>(CRYSTAL_LEVEL_DATA_MANIFEST_TID);
  // With an empty manifest the price queries throw and the secondary modifier queries return 0.
  if (!Manifest) Manifest = New<CrystalLevelDataManifest>();
}

const CrystalLevelData* CrystalLevelDataManager::Find(Enums::RARITY a_rarity) const {
  return FindIn(Manifest->LevelDatas, a_rarity);
}

const CrystalLevelData& CrystalLevelDataManager::DataOf(Enums::RARITY a_rarity) const {
  const CrystalLevelData* data = Find(a_rarity);
  if (!data) throw std::out_of_range("No levels of " + Value(a_rarity).ToText() + " crystals");
  return *data;
}

int32_t CrystalLevelDataManager::GetRefundAmount(Enums::RARITY a_rarity, int32_t a_level) const {
  return DataOf(a_rarity).GetRefundAmount(a_level);
}
int32_t CrystalLevelDataManager::GetMaxSecondaryModifierCount(Enums::RARITY a_rarity) const {
  const CrystalLevelData* data = Find(a_rarity);
  return data ? data->GetSecondaryModifierCount() : 0;
}
int32_t CrystalLevelDataManager::GetActiveSecondaryModifierCount(Enums::RARITY a_rarity, int32_t a_level) const {
  const CrystalLevelData* data = Find(a_rarity);
  return data ? data->GetActiveSecondaryModifierCount(a_level) : 0;
}
int32_t CrystalLevelDataManager::GetSecondaryModifierUnlockLevel(Enums::RARITY a_rarity, int32_t a_index) const {
  const CrystalLevelData* data = Find(a_rarity);
  return data ? data->GetSecondaryModifierUnlockLevel(a_index) : 0;
}

}  // namespace qorv
