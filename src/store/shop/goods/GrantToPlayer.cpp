#include "store/shop/goods/GrantToPlayer.h"

#include "client/start/QorvSimClient.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateStorageLocation.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

static Ref<MissionTownData> TownOfPlayer() {
  const auto town = New<MissionTownData>();
  const GameInstance* game = QorvSimClient::Game();
  if (game && game->PlayerTown) town->TownData = game->PlayerTown->Data;
  return town;
}

void GrantToPlayer::Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info) {
  const auto event = New<GameEventParticipant>(QorvSimClient::Game());
  event->AddData(New<LootTablePurchaseData>(a_info));
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) reward->Grant(*event);
}

void GrantToPlayer::TellMissions() {
  const auto event = New<ServerShared::EventParticipant>();
  event->AddData(TownOfPlayer());
  if (PlayerMissionData* missions = PlayerMissionData::Current()) missions->HandleMissionEvent(*event);
}

void GrantToPlayer::TellEventsOfSafe(int32_t a_safeID) {
  const SafeTemplate* safe = SafeManager::Find(a_safeID);
  QorvSimClient* client = QorvSimClient::Instance();
  if (!safe || !client) return;
  const auto event = New<GameEventParticipant>(QorvSimClient::Game());
  event->AddData(New<MissionLootData>(MissionLootData::LootType::SAFE, 1, CrateStorageLocation::None));
  event->AddData(TownOfPlayer());
  event->AddData(New<MissionRarityData>(safe->Rarity));
  event->AddData(New<MissionSafeTypeData>(safe->OpenSafePrefabType));
  client->HandleQorvEventMissionEvent(*event);
}

}  // namespace qorv
