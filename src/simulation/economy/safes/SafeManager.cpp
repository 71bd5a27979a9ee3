/*
 * Provides the safe templates and the combat rewards per player level, both read from manifests.
 * The constructor loads the two manifests, and their OnPostLoad methods build the dictionaries
 * that the lookups use. A template answers questions about its possible contents by following its
 * loot table ids into LootManager. Lookups that find nothing return null, 0 or an empty list, so
 * callers need to handle these.
 */
#include "simulation/economy/safes/SafeManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/RewardCycleManager.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(SafePrefabType) {
  type.In<SafeTemplate>();
  // Registered as PrefabType inside SafeTemplate, although the C++ enum has another name and
  // stands outside the class.
  type.Name("PrefabType");
  QORV_MEMBERS(SafePrefabType, NONE, IRON, STEEL, GIANT, BATTLE, BATTLE_BIG, LEGENDARY, QUEST, MISSION, GUILD, WOODEN,
               WOODEN_TRAINING, BRONZE, SILVER, GOLD, DIAMOND, GOOTONIUM, METEOR_STARTER, METEOR_COMMON, METEOR_RARE,
               METEOR_EPIC, METEOR_LEGENDARY, METEOR_BIG_STARTER, METEOR_BIG_COMMON, METEOR_BIG_RARE, METEOR_BIG_EPIC,
               METEOR_BIG_LEGENDARY, METEOR_MILITARY, METEOR_ALIEN, METEOR_SCRAPPER, METEOR_TECH, METEOR_MUTANT,
               METEOR_BIG_MILITARY, METEOR_BIG_ALIEN, METEOR_BIG_SCRAPPER, METEOR_BIG_TECH, METEOR_BIG_MUTANT);
}
QORV_DESCRIBE(SafeTemplate) {
  type.With(New<ETLObjectAttribute>("safetemplate"));
  type.Add("TemplateID", &Self::TemplateID).With(New<ETLDataAttribute>());
  QORV_FIELDS(LootTableIDs, DebugName, Level);
  type.Add("Rarity", &Self::Rarity).With(New<ETLDataAttribute>());
  // A method is registered here, so this value is calculated from DisplayName and not stored.
  type.Method("DisplayNameKey", &Self::DisplayNameKey).With(New<ETLDataAttribute>());
  QORV_FIELDS(Faction, m_lootAmountPercentage, m_lootAmountID, m_lootAmountCategory, OpenSafePrefabType, DisplayName,
              Description, m_spriteTID, m_smallSpriteTID, m_prefabID);
}
QORV_DESCRIBE(SafeTemplate::LootEntry) {
  type.In<SafeTemplate>();
  QORV_FIELDS(m_lootTableID, m_requirements, m_overrideAmount, m_freeInDMOffer);
}
QORV_DESCRIBE(CombatReward) {
  type.In<SafeManager::CombatRewardsManifest>();
  QORV_FIELDS(m_Level, m_starsReward);
}
QORV_DESCRIBE(SafeManifestContainer) {
  QORV_FIELDS(m_templates);
}
QORV_DESCRIBE(CombatRewardsManifestContainer) {
  QORV_FIELDS(CombatRewards);
}
QORV_DESCRIBE(SafeManager) {
  type.Implements<IETLGenerator>();
}
QORV_DESCRIBE(SafeManager::SafeManifest) {
  type.In<SafeManager>();
  QORV_FIELDS(SafeTemplates);
  // SafeDictionary is not registered as a field, so it has to be built from the list after
  // reading.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(SafeManager::CombatRewardsManifest) {
  type.In<SafeManager>();
  QORV_FIELDS(CombatRewards);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

// --- SafeTemplate ---

SafeTemplate::SafeTemplate() = default;
SafeTemplate::~SafeTemplate() = default;
// Creates the requirements at once, so a new entry has an empty list and not a null pointer.
SafeTemplate::LootEntry::LootEntry() : m_requirements(New<ServerShared::RequirementList>()) {}
SafeTemplate::LootEntry::~LootEntry() = default;

std::string SafeTemplate::DisplayNameKey() const {
  return DisplayName ? DisplayName->SectionKey() : std::string();
}

// Returns null both for a null entry and for a table id that LootManager does not find, so the
// callers below need only one check.
static LootTableTemplate* TableOf(const Ref<SafeTemplate::LootEntry>& a_entry) {
  return a_entry ? LootManager::Find(a_entry->m_lootTableID) : nullptr;
}

bool SafeTemplate::CanContainCrystals() const {
  return std::ranges::any_of(LootTableIDs, [](const Ref<LootEntry>& a_entry) {
    const LootTableTemplate* table = TableOf(a_entry);
    return table && table->CanGiveCrystal();
  });
}

std::vector<int32_t> SafeTemplate::GetPossibleCrystalSets() const {
  std::vector<int32_t> sets;
  for (const Ref<LootEntry>& entry : LootTableIDs) {
    // One vector is passed to all tables that are found, so whether a set can appear twice depends
    // on PopulatePossibleCrystalSetIDs.
    if (const LootTableTemplate* table = TableOf(entry)) table->PopulatePossibleCrystalSetIDs(sets);
  }
  return sets;
}

bool SafeTemplate::IsPvPSafe() const {
  // Either the id or the category is enough. The ids 11 to 14 count inclusively, and the category
  // is compared by prefix and case: "PvP_1" matches, "pvp_1" does not.
  return (TemplateID >= 11 && TemplateID <= 14) || m_lootAmountCategory.starts_with("PvP") ||
         m_lootAmountCategory.starts_with("DEFENSE");
}

// --- SafeManager ---

bool SafeManager::SafeManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, SafeTemplates, a_asset, &SafeManifestContainer::m_templates);
}
void SafeManager::SafeManifest::OnPostLoad() {
  // Replaces any earlier dictionary with an empty one, so a second call leaves no old entries. It
  // also marks the dictionary as present, which GetSafeTemplate tests.
  SafeDictionary.emplace();
  // For a repeated TemplateID the first template stays.
  for (const auto& safe : SafeTemplates) SafeDictionary->emplace(safe->TemplateID, safe);
}

bool SafeManager::CombatRewardsManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, CombatRewards, a_asset, &CombatRewardsManifestContainer::CombatRewards);
}
void SafeManager::CombatRewardsManifest::OnPostLoad() {
  // Cleared first because emplace does not overwrite: without this, a second call would keep old
  // rewards for known levels.
  CombatRewardDictionary.clear();
  for (const auto& reward : CombatRewards) CombatRewardDictionary.emplace(reward->m_Level, reward);
}

SafeManager::SafeManager() {
  InitializeManager();
}
SafeManager::~SafeManager() = default;

void SafeManager::InitializeManager() {
  // The two manifests are independent. Each can be null on its own, so the lookups check the one
  // that they use.
  Manifest = LoadManifestJSON<SafeManifest>(SAFE_MANIFEST_TID);
  CombatRewardManifest = LoadManifestJSON<CombatRewardsManifest>(COMBAT_REWARDS_MANIFEST_TID);
}

SafeTemplate* SafeManager::GetSafeTemplate(int32_t a_safeID) const {
  if (!Manifest) return nullptr;
  // Builds the index on first use if OnPostLoad has not run yet; the dereference below requires
  // it.
  if (!Manifest->SafeDictionary) Manifest->OnPostLoad();
  return FindIn(*Manifest->SafeDictionary, a_safeID);
}

SafeTemplate* SafeManager::GetSafeByName(std::string_view a_name) const {
  if (!Manifest) return nullptr;
  // There is no index by name, so this scans the whole list. The name must match DebugName
  // exactly, and the first match wins.
  for (const auto& safe : Manifest->SafeTemplates) {
    if (safe->DebugName == a_name) return safe.Get();
  }
  return nullptr;
}

std::vector<Ref<SafeData>> SafeManager::GetSafesAtBand(int32_t a_bandID) const {
  std::vector<Ref<SafeData>> safes;
  // The ids come from RewardCycleManager, and a_bandID is only handed on to the new SafeData. Ids
  // without a template are skipped, so the result can be shorter than the list of ids.
  for (const int32_t id : RewardCycleManager::Get().GetBandAvailableSafes()) {
    if (const SafeTemplate* safe = GetSafeTemplate(id)) safes.push_back(New<SafeData>(*safe, a_bandID));
  }
  return safes;
}

int32_t SafeManager::GetCombatReward(int32_t a_playerLevel, int32_t a_stars) const {
  // Rejects negative stars before the cast to size_t below.
  if (a_stars < 0 || a_stars > 3 || !CombatRewardManifest) return 0;
  const auto found = CombatRewardManifest->CombatRewardDictionary.find(a_playerLevel);
  // The level must match exactly; there is no fallback to a neighbouring level.
  if (found == CombatRewardManifest->CombatRewardDictionary.end()) return 0;
  const std::vector<int32_t>& rewards = found->second->m_starsReward;
  // Stars are a direct index, not a sum: with rewards of 5, 10 and 20, two stars give 20, and
  // three stars give 0 because the list is too short.
  return static_cast<size_t>(a_stars) < rewards.size() ? rewards[static_cast<size_t>(a_stars)] : 0;
}

std::vector<Ref<Object>> SafeManager::GetETLObjects() {
  if (!Manifest) return {};
  // Builds a new list of Refs to the same templates, converted to the base type.
  return {Manifest->SafeTemplates.begin(), Manifest->SafeTemplates.end()};
}

}  // namespace qorv
