// What the player wears, upgrades and sells of his crystals.
#include "server/GameServer.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"

namespace qorv {
namespace {

CrystalInventory& InventoryOf(PlayerGame& a_game) {
  return *a_game.Data().Info->CrystalInventory;
}

// The citizen is named by its tokens.
CrystalSlotData& SlotsOf(PlayerGame& a_game, const Json& a_owner) {
  for (const Ref<CitizenData>& citizen : a_game.Data().Town->AllCitizens) {
    if (citizen->CrystalSlotData && citizen->CrystalSlotData->GetOwnerResourceID() == a_owner.AsText()) {
      return *citizen->CrystalSlotData;
    }
  }
  throw Refusal("CrystalFail", "The player has no such unit.");
}

// Dust, of which TP may have covered a part. Every upgrade succeeds here.
Json Upgrade(PlayerGame& a_game, CrystalInstance* a_crystal, const Json& a_message) {
  if (!a_crystal || !a_crystal->GetCanUpgrade()) throw Refusal("CrystalFail", "There is no crystal to upgrade.");
  const auto answer = New<CrystalUpgradeResponse>();
  answer->Success = true;
  answer->DustRequired = a_crystal->GetCurrencyCostToLevelUp();
  const int32_t extra = a_message["SecondaryCost"].AsInt().value_or(0);
  a_game.Pay(Enums::RTYPE::DUST, extra > 0 ? a_message["PrimaryCost"].AsInt().value_or(0) : answer->DustRequired);
  a_game.Pay(Enums::RTYPE::TP, extra);
  a_crystal->LevelUp();
  a_game.Store();
  return PlayerGame::ToRecord(answer);
}

Json UpgradeInventoryCrystal(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const Json message = a_call.Record("a_upgradeMessage");
  return Upgrade(game, InventoryOf(game).GetCrystalAtIndex(message["Index"].AsInt().value_or(-1)), message);
}
Json UpgradeSlotCrystal(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const Json message = a_call.Record("a_upgradeMessage");
  const CrystalSlotData& slots = SlotsOf(game, message["ResourceID"]);
  return Upgrade(game, slots.GetCrystalInSlot(message["Index"].AsInt().value_or(-1)), message);
}

// The answer repeats how the price was split.
Json Wear(ServerCall& a_call, const Json& a_message, bool (CrystalSlotData::*a_change)(int32_t, CrystalInventory&)) {
  PlayerGame game(a_call.server, a_call.Caller());
  const auto answer = New<CrystalEquipActionResponse>();
  answer->PrimaryType = Enums::RTYPE(a_message["PrimaryType"].AsInt().value_or(0));
  answer->PrimaryAmount = a_message["PrimaryAmount"].AsInt().value_or(0);
  answer->SecondaryAmount = a_message["SecondaryAmount"].AsInt().value_or(0);
  game.Pay(answer->PrimaryType, answer->PrimaryAmount);
  game.Pay(Enums::RTYPE::TP, answer->SecondaryAmount);
  CrystalSlotData& slots = SlotsOf(game, a_message["OwnerResourceID"]);
  if (!(slots.*a_change)(a_message["Index"].AsInt().value_or(-1), InventoryOf(game))) {
    throw Refusal("CrystalFail", "The crystal does not fit.");
  }
  game.Store();
  return PlayerGame::ToRecord(answer);
}
Json EquipCrystal(ServerCall& a_call) {
  return Wear(a_call, a_call.Record("a_equipMessage"), &CrystalSlotData::EquipCrystal);
}
Json UnEquipCrystal(ServerCall& a_call) {
  return Wear(a_call, a_call.Record("a_unEquipMessage"), &CrystalSlotData::RemoveCrystal);
}

void SellCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  const CrystalInstance* crystal = InventoryOf(a_game).GetCrystalAtIndex(a_call.Whole("m_crystalInventoryIndex"));
  ActionCall::Check(crystal && crystal->Level == a_call.Whole("m_crystalInstanceLevel"), "There is no such crystal.");
  const int32_t dust = crystal->GetCurrencySellValue();
  InventoryOf(a_game).RemoveCrystalAtIndex(a_call.Whole("m_crystalInventoryIndex"));
  a_game.Data().Info->IncrementResource(Enums::RTYPE::DUST, dust);
}

void UpgradeInventory(const ActionCall&, PlayerGame& a_game) {
  const int32_t cost = InventoryOf(a_game).GetCostToUpgrade();
  ActionCall::Check(InventoryOf(a_game).UpgradeInventoryCapacity(), "There is no more room to buy.");
  a_game.Pay(Enums::RTYPE::TP, cost);
}

void MarkInventoryCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  CrystalInstance* crystal = InventoryOf(a_game).GetCrystalAtIndex(a_call.Whole("m_crystalInventoryIndex"));
  if (crystal) crystal->SetIsNew(false);
}
void MarkSlotCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  const CitizenData* owner = a_game.Data().Town->GetCitizenDataByID(a_call.Whole("m_slotOwnerTemplateID"));
  CrystalInstance* crystal = owner ? owner->GetCrystalInSlot(a_call.Whole("m_slotIndex")) : nullptr;
  if (crystal) crystal->SetIsNew(false);
}
void MarkAllCrystals(const ActionCall&, PlayerGame& a_game) {
  for (const Ref<CrystalInstance>& crystal : InventoryOf(a_game).AllCrystals()) crystal->SetIsNew(false);
}

}  // namespace

void AddCrystalCalls(GameServer::Calls& a_game) {
  a_game["CrystalAPI/EquipCrystal"] = &EquipCrystal;
  a_game["CrystalAPI/UnEquipCrystal"] = &UnEquipCrystal;
  a_game["CrystalAPI/UpgradeInventoryCrystal"] = &UpgradeInventoryCrystal;
  a_game["CrystalAPI/UpgradeSlotCrystal"] = &UpgradeSlotCrystal;
}

void AddCrystalChanges(ServerActions::Changes& a_changes) {
  a_changes["LevelCrystalInventory"] = &ServerActions::InGame<&UpgradeInventory>;
  a_changes["MarkAllPlayerCrystalsViewedAction"] = &ServerActions::InGame<&MarkAllCrystals>;
  a_changes["MarkInventoryCrystalAsViewedAction"] = &ServerActions::InGame<&MarkInventoryCrystal>;
  a_changes["MarkSlotCrystalAsViewedAction"] = &ServerActions::InGame<&MarkSlotCrystal>;
  a_changes["SellCrystalInInventoryAction"] = &ServerActions::InGame<&SellCrystal>;
}

}  // namespace qorv
