#include "ui/safes/RewardToken.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferDisplayData.h"
#include "ui/army/RarityViews.h"
#include "ui/offers/DMDisplayEntry.h"

namespace qorv {

RewardToken::RewardToken(const SafeTemplate& a_safe, const SafeTemplate::LootEntry& a_entry) {
  const LootTableTemplate* table = LootManager::Find(a_entry.m_lootTableID);
  if (!table) return;
  const LootAmountsTemplate* amounts = LootManager::Get().GetLootAmounts(a_safe.m_lootAmountID);
  const int32_t all = amounts ? amounts->m_totalTokens : 0;
  quantity = a_entry.m_overrideAmount >= 1 ? a_entry.m_overrideAmount : all;
  unit = UnitManager::Get().FindUnit(table->GetCitizenId());
  if (!unit) tower = BuildingManager::Get().FindTowerData(table->GetTowerId());
}
RewardToken::~RewardToken() = default;

TokenRewardEntry* RewardToken::AddRow(int32_t a_rowTID, SceneObject* a_parent, LocalizationText* a_name) const {
  auto* row = a_rowTID != 0 ? AssetCacher::Get().InstantiateComponent<TokenRewardEntry>(a_rowTID, a_parent) : nullptr;
  if (!row) return nullptr;
  unit ? row->InitUnit(unit.Get(), a_name, quantity) : row->InitTower(tower.Get(), a_name, quantity);
  return row;
}

bool RewardToken::IsBlock(const SafeTemplate::LootEntry& a_entry) {
  return DMOfferDisplayData::IsBlockOfTokens(a_entry);
}
DMDisplayEntry* RewardToken::AddBlock(const SafeTemplate::LootEntry& a_entry, int32_t a_rowTID, SceneObject* a_parent,
                                      TokenSize a_size) {
  auto* row = a_rowTID != 0 ? AssetCacher::Get().InstantiateComponent<DMDisplayEntry>(a_rowTID, a_parent) : nullptr;
  if (row) row->Init(a_entry, a_size, false, true);
  return row;
}

bool RewardToken::AddFirst(const SafeTemplate& a_safe, const Views& a_views) {
  for (const Ref<SafeTemplate::LootEntry>& entry : a_safe.LootTableIDs) {
    const RewardToken token(a_safe, *entry);
    if (!token && !IsBlock(*entry)) continue;
    Component* view = nullptr;
    if (token) {
      view = token.AddRow(a_views.rowTID, a_views.parent);
    } else if (DMDisplayEntry* block = AddBlock(*entry, a_views.blockTID, a_views.parent, a_views.size)) {
      block->SetItemNameActive(false);
      view = block;
    }
    if (view) view->Owner().SetLocalScale({a_views.scale, a_views.scale, 1});
    return true;
  }
  return false;
}

}  // namespace qorv
