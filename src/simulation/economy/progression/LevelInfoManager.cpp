/*
 * Finds the costs and rewards of levels by rarity and works out how many tokens a unit or tower
 * still needs. The manager loads separate manifests for citizens, towers and rarities in its
 * constructor. A lookup passes from the manager to a manifest and its index by rarity, which is
 * built at that point if it doesn't exist yet. A missing manifest yields null, which the cost
 * methods turn into -1, whereas a duplicate rarity throws while the index is built.
 */
#include "simulation/economy/progression/LevelInfoManager.h"

#include <numeric>
#include <stdexcept>

#include "foundation/collections/FindIn.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(LevelInfoTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_rarity, m_rewardTokensToLevel, m_currencyCostToLevel, m_townExperienceReward);
}
QORV_DESCRIBE(LevelInfoInstance) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(RarityInfoTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_rarity, m_overflowAmount, m_tokenGoldValue);
}
QORV_DESCRIBE(LevelInfoManifestContainer) {
  QORV_FIELDS(LevelInfoTemplates);
}
QORV_DESCRIBE(RarityInfoManifestContainer) {
  QORV_FIELDS(RarityInfoTemplates);
}
QORV_DESCRIBE(LevelInfoManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(LevelInfoManager::LevelInfoManifest) {
  type.In<LevelInfoManager>();
  QORV_FIELDS(LevelInfoTemplates);
}
QORV_DESCRIBE(LevelInfoManager::TowerLevelInfoManifest) {
  type.In<LevelInfoManager>();
}
QORV_DESCRIBE(LevelInfoManager::RarityInfoManifest) {
  type.In<LevelInfoManager>();
  QORV_FIELDS(RarityInfoTemplates);
}

static int32_t AtLevel(const std::vector<int32_t>& a_list, int32_t a_level) {
  // The check for a_level >= 1 comes before the cast, because a negative level would turn into a
  // huge unsigned number. With a list of 3 entries, level 3 reads index 2, and levels 0 and 4 give
  // -1.
  return a_level >= 1 && static_cast<size_t>(a_level) <= a_list.size() ? a_list[static_cast<size_t>(a_level - 1)] : -1;
}

int32_t LevelInfoTemplate::RewardTokenCountForLevel(int32_t a_level) const {
  return AtLevel(m_rewardTokensToLevel, a_level);
}
int32_t LevelInfoTemplate::CurrencyCostForLevel(int32_t a_level) const {
  return AtLevel(m_currencyCostToLevel, a_level);
}
int32_t LevelInfoTemplate::TownExperienceForLevel(int32_t a_level) const {
  return AtLevel(m_townExperienceReward, a_level);
}

static int32_t TokensAbove(const LevelInfoTemplate& a_levels, int32_t a_level) {
  const std::vector<int32_t>& tokens = a_levels.m_rewardTokensToLevel;
  // Index a_level is the entry of the next level, so the sum leaves out what the current level has
  // already cost. With {0, 10, 20, 40}, level 2 gives 20 + 40 = 60 and level 4 gives 0. The clamp
  // keeps the start within the list for levels outside it.
  const auto first = static_cast<ptrdiff_t>(std::clamp<int32_t>(a_level, 0, a_levels.GetMaxLevel()));
  return std::accumulate(tokens.begin() + first, tokens.end(), 0);
}

int32_t LevelInfoTemplate::GetTokensToMax(int32_t a_currentLevel) const {
  const int32_t sum = TokensAbove(*this, a_currentLevel);
  // Here -1 means that nothing is left to pay, whereas the manager's two cost methods return 0 for
  // that and use -1 for a rarity without levels.
  return sum < 1 ? -1 : sum;
}

Ref<LevelInfoInstance> LevelInfoTemplate::CreateInstance() const {
  return New<LevelInfoInstance>(LevelInfoInstance::LevelInfoData{m_rarity});
}

// The template is looked up again by rarity in the citizens' table, so m_template is null if that
// table isn't loaded or the rarity is NONE.
LevelInfoInstance::LevelInfoInstance(LevelInfoData a_data)
    : m_template(LevelInfoManager::Get().FindCitizenLevelInfo(a_data.Rarity)), Data(a_data) {}

// --- Loading ---

template <class T>
static void Index(const std::vector<Ref<T>>& a_list, std::map<Enums::RARITY, Ref<T>>& a_index) {
  // Clearing first lets a list be indexed again without its own entries counting as duplicates.
  a_index.clear();
  for (const Ref<T>& entry : a_list) {
    // emplace reports in second whether the rarity was new. Silently keeping one of two entries
    // would make costs depend on their order in the list.
    if (!a_index.emplace(entry->m_rarity, entry).second) throw std::invalid_argument("Duplicate rarity.");
  }
}

bool LevelInfoManager::LevelInfoManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, LevelInfoTemplates, a_asset, &LevelInfoManifestContainer::LevelInfoTemplates);
}

void LevelInfoManager::LevelInfoManifest::OnPostLoad() {
  Index(LevelInfoTemplates, LevelInfoDictionary.emplace());
}

LevelInfoTemplate* LevelInfoManager::LevelInfoManifest::Find(Enums::RARITY a_rarity) {
  // An optional without a value means not indexed yet, so an empty list is indexed just once.
  if (!LevelInfoDictionary) OnPostLoad();
  return FindIn(*LevelInfoDictionary, a_rarity);
}

bool LevelInfoManager::RarityInfoManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, RarityInfoTemplates, a_asset, &RarityInfoManifestContainer::RarityInfoTemplates);
}

void LevelInfoManager::RarityInfoManifest::OnPostLoad() {
  Index(RarityInfoTemplates, RarityInfoDictionary);
}

LevelInfoManager::LevelInfoManager() {
  InitializeManager();
}
LevelInfoManager::~LevelInfoManager() = default;

void LevelInfoManager::InitializeManager() {
  CitizenLevels = LoadManifestJSON<LevelInfoManifest>(LEVEL_INFO_MANIFEST_TID);
  TowerLevels = LoadManifestJSON<TowerLevelInfoManifest>(TOWER_LEVEL_INFO_MANIFEST_TID);
  RarityInfo = LoadManifestJSON<RarityInfoManifest>(RARITY_INFO_MANIFEST_TID);
}

// --- Lookups ---

LevelInfoTemplate* LevelInfoManager::FindCitizenLevelInfo(Enums::RARITY a_rarity) const {
  // NONE is answered before the manifest is asked, so it doesn't trigger indexing. The tower
  // lookup below has no such case.
  return a_rarity == Enums::RARITY::NONE || !CitizenLevels ? nullptr : CitizenLevels->Find(a_rarity);
}

LevelInfoTemplate* LevelInfoManager::FindTowerLevelInfo(Enums::RARITY a_rarity) const {
  return TowerLevels ? TowerLevels->Find(a_rarity) : nullptr;
}

int32_t LevelInfoManager::GetCitizenTokenCostToMax(Enums::RARITY a_rarity, int32_t a_level) const {
  const LevelInfoTemplate* levels = FindCitizenLevelInfo(a_rarity);
  return levels ? TokensAbove(*levels, a_level) : -1;
}

int32_t LevelInfoManager::GetTowerTokenCostToMax(Enums::RARITY a_rarity, int32_t a_level) const {
  const LevelInfoTemplate* levels = FindTowerLevelInfo(a_rarity);
  return levels ? TokensAbove(*levels, a_level) : -1;
}

bool LevelInfoManager::NeedsTokens(const TownData& a_town, const ITokenResourceObject& a_kind,
                                   int32_t a_ordered) const {
  // The pointer cast gives null for anything that isn't a tower, which then has to be a unit.
  if (const auto* tower = dynamic_cast<const TowerDataTemplate*>(&a_kind)) {
    const DefenseTowerUnitData* owned = a_town.GetTowerDataByID(tower->TemplateID);
    // Tokens on their way count as owned. If 60 are needed, 40 owned and 20 ordered give 60 < 60,
    // so no more are needed. A cost of -1 for a rarity without levels also gives false for token
    // counts of 0 or more.
    return !owned || owned->UpgradeTokens + a_ordered < GetTowerTokenCostToMax(tower->m_rarity, owned->Level);
  }
  // The reference cast throws std::bad_cast if the object is neither a tower nor a unit.
  const auto& unit = dynamic_cast<const UnitTemplate&>(a_kind);
  const CitizenData* owned = a_town.GetCitizenDataByID(unit.UnitTemplateID);
  return !owned || owned->RewardTokens() + a_ordered < GetCitizenTokenCostToMax(unit.Rarity, owned->Level());
}

RarityInfoTemplate* LevelInfoManager::GetInfoForRarity(Enums::RARITY a_rarity) const {
  if (a_rarity == Enums::RARITY::NONE || !RarityInfo) return nullptr;
  // This index is a plain map, so empty stands for not built; an empty list is simply indexed
  // again at each lookup.
  if (RarityInfo->RarityInfoDictionary.empty()) RarityInfo->OnPostLoad();
  return FindIn(RarityInfo->RarityInfoDictionary, a_rarity);
}

}  // namespace qorv
