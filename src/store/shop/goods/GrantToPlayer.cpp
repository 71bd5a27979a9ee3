#include "store/shop/goods/GrantToPlayer.h"

#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateStorageLocation.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"

namespace qorv {

void GrantToPlayer::Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info) {
  const auto event = New<GameEventParticipant>(Current::Game());
  event->AddData(New<LootTablePurchaseData>(a_info));
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) reward->Grant(*event);
}

void GrantToPlayer::TellEventsOfSafe(int32_t a_safeID) {
  const SafeTemplate* safe = SafeManager::Find(a_safeID);
  if (!safe) return;
  TellMissions({New<MissionLootData>(MissionLootData::LootType::SAFE, 1, CrateStorageLocation::None), TownOfPlayer(),
                New<MissionRarityData>(safe->Rarity), New<MissionSafeTypeData>(safe->OpenSafePrefabType)},
               ToldTo::LiveEvents);
}

}  // namespace qorv
