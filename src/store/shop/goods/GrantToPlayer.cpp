/*
 * Grants reward lists to the player, builds rewards for unit or tower tokens, and reports opened
 * safes to live events. Building and granting are separate: a list from CreateTokenRewards has no
 * effect until its rewards are granted.
 */
#include "store/shop/goods/GrantToPlayer.h"

#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

void GrantToPlayer::Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info) {
  // All rewards of the list share one event, so each of them is granted with the same purchase
  // data. The data must be added before the loop.
  const auto event = New<GameEventParticipant>(Current::Game());
  event->AddData(New<LootTablePurchaseData>(a_info));
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) reward->Grant(*event);
}

Ref<LootTableRewards> GrantToPlayer::CreateTokenRewards(const std::string& a_resourceID, int32_t a_amount) {
  const auto rewards = New<LootTableRewards>();
  // Towers are searched first. If a tower and a unit had the same resource id, the result would be
  // tower tokens.
  if (const auto tower = BuildingManager::Get().GetResourceTemplate(a_resourceID)) {
    rewards->Rewards.push_back(New<DefenseTowerTokenReward>(tower->TemplateID, a_amount));
  } else if (const auto unit = UnitManager::Get().GetResourceTemplate(a_resourceID)) {
    rewards->Rewards.push_back(New<CitizenTokenReward>(unit->UnitTemplateID, a_amount));
  } else {
    return nullptr;
  }
  return rewards;
}

void GrantToPlayer::TellEventsOfSafe(int32_t a_safeID) {
  const SafeTemplate* safe = SafeManager::Find(a_safeID);
  if (!safe) return;
  CrateData::TellOpened(safe, MissionLootData::LootType::SAFE, CrateStorageLocation::None, ToldTo::LiveEvents);
}

}  // namespace qorv
