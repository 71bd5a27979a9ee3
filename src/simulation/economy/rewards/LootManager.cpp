#include "simulation/economy/rewards/LootManager.h"

#include <stdexcept>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(LootManifestContainer) {
  QORV_FIELDS(LootTemplates);
}
QORV_DESCRIBE(GeneratedLootManifestContainer) {
  QORV_FIELDS(LootTemplates);
}
QORV_DESCRIBE(LootAmountsManifestContainer) {
  QORV_FIELDS(AmountTemplates);
}
QORV_DESCRIBE(LootHistoryManifestContainer) {
  QORV_FIELDS(Templates);
}
QORV_DESCRIBE(LootManager) {}
QORV_DESCRIBE(LootManager::LootManifest) {
  type.In<LootManager>();
  QORV_FIELDS(LootTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(LootManager::GeneratedLootManifest) {
  type.In<LootManager>();
  QORV_FIELDS(LootTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(LootManager::LootAmountsManifest) {
  type.In<LootManager>();
  QORV_FIELDS(AmountTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(LootManager::LootHistoryManifest) {
  type.In<LootManager>();
  QORV_FIELDS(Templates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

bool LootManager::LootManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, LootTemplates, a_asset, &LootManifestContainer::LootTemplates);
}
bool LootManager::GeneratedLootManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, LootTemplates, a_asset, &GeneratedLootManifestContainer::LootTemplates);
}
bool LootManager::LootAmountsManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, AmountTemplates, a_asset, &LootAmountsManifestContainer::AmountTemplates);
}
bool LootManager::LootHistoryManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, Templates, a_asset, &LootHistoryManifestContainer::Templates);
}

void LootManager::LootManifest::OnPostLoad() {
  LootDictionary.emplace();
  for (const auto& table : LootTemplates) LootDictionary->emplace(table->m_templateID, table);
}
void LootManager::LootAmountsManifest::OnPostLoad() {
  LootAmountsDictionary.emplace();
  for (const auto& amounts : AmountTemplates) LootAmountsDictionary->emplace(amounts->m_templateID, amounts);
}
void LootManager::GeneratedLootManifest::OnPostLoad() {
  LootDictionary.emplace();
  for (const auto& table : LootTemplates) {
    if (LootDictionary->emplace(table->m_templateID, table).second) continue;
    throw std::invalid_argument("Duplicate generated loot id " + std::to_string(table->m_templateID));
  }
}
void LootManager::LootHistoryManifest::OnPostLoad() {
  LootHistoryDictionary.emplace();
  for (const auto& history : Templates) {
    if (LootHistoryDictionary->emplace(history->Name, history).second) continue;
    throw std::invalid_argument("Duplicate loot history " + history->Name);
  }
}

LootManager::LootManager() {
  InitializeManager();
}
LootManager::~LootManager() = default;

void LootManager::InitializeManager() {
  LootTables = LoadManifestJSON<LootManifest>(LOOT_MANIFEST_TID);
  GeneratedLootTables = LoadManifestJSON<GeneratedLootManifest>(GENERATED_LOOT_MANIFEST_TID);
  AmountsManifest = LoadManifestJSON<LootAmountsManifest>(LOOT_AMOUNTS_MANIFEST_TID);
  HistoryManifest = LoadManifestJSON<LootHistoryManifest>(LOOT_HISTORY_MANIFEST_TID);
}

template <class Manifest, class Dictionary, class Key>
static auto FindInManifest(Manifest* a_manifest, std::optional<Dictionary> Manifest::* a_dictionary, const Key& a_key) {
  if (a_manifest && !(a_manifest->*a_dictionary)) a_manifest->OnPostLoad();
  return a_manifest ? FindIn(*(a_manifest->*a_dictionary), a_key) : nullptr;
}

LootTableTemplate* LootManager::FindLoot(int32_t a_nTemplateID) const {
  return FindInManifest(LootTables.Get(), &LootManifest::LootDictionary, a_nTemplateID);
}
LootAmountsTemplate* LootManager::GetLootAmounts(int32_t a_templateID) const {
  return FindInManifest(AmountsManifest.Get(), &LootAmountsManifest::LootAmountsDictionary, a_templateID);
}
GeneratedLootTableTemplate* LootManager::GetGeneratedLootTable(int32_t a_templateID) const {
  return FindInManifest(GeneratedLootTables.Get(), &GeneratedLootManifest::LootDictionary, a_templateID);
}
LootHistoryTemplate* LootManager::GetHistoryTemplate(std::string_view a_name) const {
  return FindInManifest(HistoryManifest.Get(), &LootHistoryManifest::LootHistoryDictionary, a_name);
}

LootAmountsTemplate* LootManager::GetLootAmounts(int32_t a_rank, std::string_view a_category) const {
  LootAmountsTemplate* next = nullptr;
  if (!AmountsManifest) return nullptr;
  for (const Ref<LootAmountsTemplate>& amounts : AmountsManifest->AmountTemplates) {
    if (amounts->m_lootCategory != a_category || amounts->m_level < a_rank) continue;
    if (amounts->m_level == a_rank) return amounts.Get();
    if (!next || amounts->m_level < next->m_level) next = amounts.Get();
  }
  return next;
}

}  // namespace qorv
