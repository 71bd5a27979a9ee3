// The locksmith's safes, and crates. Their loot is rolled on the server.
#include "serialization/json/QSJsonReader.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"

namespace qorv {
namespace {

SafeData& SafeIn(PlayerGame& a_game, int32_t a_slot) {
  SafeData* safe = a_game.Data().Info->Locksmith->GetSafe(a_slot);
  ActionCall::Check(safe != nullptr, "Slot " + std::to_string(a_slot) + " is empty.");
  return *safe;
}

void BeginUnlockSafe(const ActionCall& a_call, PlayerGame& a_game) {
  SafeData& safe = SafeIn(a_game, a_call.Int("m_safeSlot"));
  ActionCall::Check(!safe.IsUnlocking(), "The safe is already being unlocked.");
  safe.BeginUnlock(a_call.Time());
}

void UnlockSafeEarly(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t paid = a_call.Int("m_paidAmount");
  SafeData& safe = SafeIn(a_game, a_call.Int("m_safeSlot"));
  const int32_t price = safe.GetRemainingCost(a_call.Time());
  if (paid < price) throw NewPrice(price);
  a_game.Pay(Enums::RTYPE::TP, paid);
  safe.ForceUnlockComplete();
}

// Sends the same events as the client.
void SendMissionEvents(const SafeTemplate& a_safe, const ActionCall& a_call) {
  const bool isSafe = a_call.Bool("m_isSafe");
  if (isSafe && !a_safe.IsPvPSafe()) return;
  CrateData::TellOpened(&a_safe, isSafe ? MissionLootData::LootType::SAFE : MissionLootData::LootType::CRATE,
                        CrateStorageLocation(a_call.Int("m_location")), ToldTo::Both);
}

Json RollLoot(const ActionCall& a_call) {
  const SafeTemplate* safe = SafeManager::Find(a_call.Int("m_templateID"));
  Ref<LootAmountsTemplate> amounts = LootManager::Get().GetLootAmounts(a_call.Int("m_amountsID"));
  PlayerGame game(a_call.server, a_call.player);
  if (CrateStorageLocation(a_call.Int("m_location")) == CrateStorageLocation::Locksmith) {
    const int32_t slot = a_call.Int("m_slotNum");
    SafeData& stored = SafeIn(game, slot);
    ActionCall::Check(stored.TemplateID == a_call.Int("m_templateID") && stored.AmountID == a_call.Int("m_amountsID"),
                      "The slot contains another safe.");
    // Default templates replace those that an update has removed since the client has loaded the player.
    safe = stored.Template.Get();
    amounts = stored.AmountsTemplate();
    // Allows a small difference between the clocks.
    ActionCall::Check(amounts->m_unlockTime < 1 || stored.IsUnlocked(a_call.Time() + TimeSpan::FromSeconds(5)),
                      "The safe is still locked.");
    game.Data().Info->Locksmith->RemoveSafe(slot);
  }
  ActionCall::Check(safe && amounts, "Unknown safe or loot amounts.");
  if (CrateStorageLocation(a_call.Int("m_location")) == CrateStorageLocation::Survival) {
    const SurvivalRewardData* reward = game.Data().PvP->GetCrateByID(a_call.Int("m_slotNum"));
    ActionCall::Check(reward && reward->m_crateData->TemplateID == safe->TemplateID,
                      "The player does not have this crate.");
    game.Data().PvP->RemoveReward(reward->m_id);
  }
  if (CrateStorageLocation(a_call.Int("m_location")) == CrateStorageLocation::Guild) {
    const Json& own = a_call.player.GuildData()["GuildSafe"];
    ActionCall::Check(own["m_guildSafe"]["TemplateID"].AsInt() == safe->TemplateID,
                      "The player does not have this guild safe.");
    QSJsonReader timer(own["m_expirationTimer"].ToText());
    ActionCall::Check(SyncedTimer(timer).GetRemainingTime(a_call.Time()) > TimeSpan(), "The guild safe has expired.");
    a_call.player.At("m_clientGuildData").Set("GuildSafe", Json());
  }
  if (CrateStorageLocation(a_call.Int("m_location")) == CrateStorageLocation::PurchaseStorage) {
    const Json stored = a_call.player.TakeStoredItem(a_call.Int("m_slotNum"));
    ActionCall::Check(stored["m_safeID"].AsInt() == safe->TemplateID, "The mailbox does not contain this safe.");
  }
  const Ref<LootTableRewards> rewards = Loot::Roll(game, *safe, *amounts);
  const Json result = PlayerGame::ToRecord(rewards);
  Loot::Grant(game, *rewards);
  SendMissionEvents(*safe, a_call);
  game.Store();
  return result;
}

Json MarkStorageItemsViewed(const ActionCall& a_call) {
  Json& stored = a_call.player.At("Info", "m_purchaseStorage", "m_storedItems");
  for (Json& item : Player::Items(stored)) item.Set("m_isNew", false);
  return {};
}

}  // namespace

void AddSafeChanges(ServerActions::Changes& a_changes) {
  a_changes["BeginUnlockSafeAction"] = &ServerActions::InGame<&BeginUnlockSafe>;
  a_changes["MarkStorageItemsViewedAction"] = &MarkStorageItemsViewed;
  a_changes["SafeLootRoll"] = &RollLoot;
  a_changes["UnlockSafeEarlyAction"] = &ServerActions::InGame<&UnlockSafeEarly>;
}

}  // namespace qorv
