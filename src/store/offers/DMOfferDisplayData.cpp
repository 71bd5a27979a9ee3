#include "store/offers/DMOfferDisplayData.h"

#include <algorithm>

#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/CrystalPackCreator.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"

namespace qorv {

using RARITY = Enums::RARITY;

DMOfferDisplayData::DMOfferDisplayData(Product a_product)
    : m_product(std::move(a_product)),
      m_displayProvider(Factory::ItemFactory().GetCreator<IItemDisplayProvider>(m_product.itemId)) {}

std::string DMOfferDisplayData::GetItemName() const {
  const std::optional<ItemDisplayData> data =
      m_displayProvider ? m_displayProvider->GetItemDisplayData() : std::nullopt;
  if (!data || data->ItemCategory == ItemDisplayData::Category::RESOURCE) return "";
  LocalizationText* rarity = GameSettings::Tokens().GetTextForRarity(DisplayRarity());
  return !data->Title.empty() || !rarity ? data->Title : rarity->Text();
}
RARITY DMOfferDisplayData::DisplayRarity() const {
  return m_displayProvider ? m_displayProvider->DisplayRarity() : RARITY::COMMON;
}
SafeTemplate* DMOfferDisplayData::GetSafe() const {
  const bool isSafe =
      m_displayProvider && m_displayProvider->ShopViewCategory() == QorvStoreItem::ShopViewCategory::Safe;
  return isSafe ? SafeManager::Find(m_displayProvider->GetItemTemplateID()) : nullptr;
}
bool DMOfferDisplayData::IsFreeItem() const {
  return m_displayProvider && m_displayProvider->FreeInDMOffers();
}

RARITY DMOfferDisplayData::GetHighestRarity() const {
  RARITY highest = DisplayRarity();
  Ref<UnitTemplate> unit;
  Ref<TowerDataTemplate> tower;
  GetUnit(unit);
  GetTower(tower);
  if (unit) highest = std::max(highest, unit->Rarity);
  if (tower) highest = std::max(highest, tower->m_rarity);
  for (const auto& [rarity, count] : GetCrystalPacks()) highest = std::max(highest, rarity);
  return highest;
}

// --- Crystals ---

const std::vector<int32_t>* DMOfferDisplayData::GetCrystalGenerators() const {
  const auto* pack = dynamic_cast<const CrystalPackCreator*>(m_displayProvider);
  return pack ? &pack->GetUniqueItemTemplateIDs() : nullptr;
}

static std::vector<const ClientGeneratorInformation*> GeneratorsOf(const DMOfferDisplayData& a_product) {
  std::vector<const ClientGeneratorInformation*> found;
  const std::vector<int32_t>* ids = a_product.GetCrystalGenerators();
  for (const int32_t id : ids ? *ids : std::vector<int32_t>()) {
    const ClientGeneratorInformation* generator = CrystalAttributeManager::Get().GetClientGenerator(id);
    if (generator && generator->LowestPossibleRarity() != RARITY::NONE) found.push_back(generator);
  }
  return found;
}

DMOfferDisplayData::Crystals DMOfferDisplayData::GetCrystalPacks() const {
  Crystals crystals;
  for (const auto* generator : GeneratorsOf(*this)) ++crystals[generator->LowestPossibleRarity()];
  return crystals;
}

void DMOfferDisplayData::CrystalDMInfo::AddCrystal(RARITY a_rarity) {
  ++m_crystals[a_rarity];
  ++m_totalCount;
}
void DMOfferDisplayData::GetCrystalPacksWithFaction(std::vector<CrystalDMInfo>& a_list) const {
  for (const auto* generator : GeneratorsOf(*this)) {
    auto faction = std::ranges::find(a_list, generator->Faction, &CrystalDMInfo::Faction);
    if (faction == a_list.end()) faction = a_list.insert(faction, CrystalDMInfo{generator->Faction, {}});
    faction->AddCrystal(generator->LowestPossibleRarity());
  }
}

// --- Tokens ---

// Returns the amount of the first entry whose loot table is accepted by a_search, or else of the last entry.
template <class Search>
static int32_t FindTokens(const SafeTemplate* a_safe, const Search& a_search) {
  int32_t amount = 0;
  for (const Ref<SafeTemplate::LootEntry>& entry :
       a_safe ? a_safe->LootTableIDs : std::vector<Ref<SafeTemplate::LootEntry>>()) {
    amount = entry->m_overrideAmount;
    const LootTableTemplate* table = LootManager::Find(entry->m_lootTableID);
    if (table && a_search(*table)) break;
  }
  return amount;
}

int32_t DMOfferDisplayData::GetUnit(Ref<UnitTemplate>& a_unit) const {
  return FindTokens(GetSafe(), [&](const LootTableTemplate& a_table) {
    a_unit = UnitManager::Get().FindUnit(a_table.GetCitizenId());
    return a_unit != nullptr;
  });
}
int32_t DMOfferDisplayData::GetTower(Ref<TowerDataTemplate>& a_tower) const {
  return FindTokens(GetSafe(), [&](const LootTableTemplate& a_table) {
    a_tower = BuildingManager::Get().FindTowerData(a_table.GetTowerId());
    return a_tower != nullptr;
  });
}
bool DMOfferDisplayData::ContainsUnitOrTower() const {
  Ref<UnitTemplate> unit;
  Ref<TowerDataTemplate> tower;
  GetTower(tower);
  if (!tower) GetUnit(unit);
  return tower || unit;
}

void DMOfferDisplayData::GetGenericUnitsAndTowers(std::vector<Ref<SafeTemplate::LootEntry>>& a_list) const {
  if (const SafeTemplate* safe = GetSafe()) {
    std::ranges::copy_if(safe->LootTableIDs, std::back_inserter(a_list),
                         [](const auto& a_entry) { return IsBlockOfTokens(*a_entry); });
  }
}

static bool IsOneOf(const SafeTemplate::LootEntry& a_entry, std::initializer_list<int32_t> a_tables) {
  return std::ranges::count(a_tables, a_entry.m_lootTableID) > 0;
}
bool DMOfferDisplayData::ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry) {
  return IsOneOf(a_entry, {11, 12, 13, 14, 21, 22, 23, 24, 50, 51, 52, 53, 8001, 8002, 8003, 8004});
}
bool DMOfferDisplayData::IsBlockOfTokens(const SafeTemplate::LootEntry& a_entry) {
  return a_entry.m_overrideAmount >= 1 && ContainsUnitsOrTowers(a_entry);
}
bool DMOfferDisplayData::ContainsEpicUnitsOrTowers(const SafeTemplate::LootEntry& a_entry) {
  return IsOneOf(a_entry, {13, 23, 52, 8002, 8004});
}
bool DMOfferDisplayData::ContainsLegendaryUnitsOrTowers(const SafeTemplate::LootEntry& a_entry) {
  return IsOneOf(a_entry, {14, 24, 53, 8001, 8003});
}

// --- Resources ---

int32_t DMOfferDisplayData::GetTotal(Enums::RTYPE a_type, bool a_free) const {
  const bool isGold = a_type == Enums::RTYPE::GOLD, isTP = a_type == Enums::RTYPE::TP;
  const char* currency = isGold ? "QV-QS-BASIC-1" : isTP ? "QV-QS-PREMIUM-1" : "QV-QS-BASIC-2";
  const int32_t table = isGold ? 1 : isTP ? 2 : 3;
  int32_t total = 0;
  if (m_product.itemId == currency) {
    const bool isCounted = a_free ? m_product.price == Decimal() : m_product.price > Decimal();
    total = isCounted ? m_product.quantity : 0;
  }
  if (const SafeTemplate* safe = GetSafe()) {
    for (const Ref<SafeTemplate::LootEntry>& entry : safe->LootTableIDs) {
      const bool isCounted = entry->m_lootTableID == table && entry->m_freeInDMOffer == a_free;
      if (isCounted) total += std::max(0, entry->m_overrideAmount);
    }
  }
  return total;
}

}  // namespace qorv
