// Equipping, upgrading and selling crystals.
#include "server/GameServer.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"

namespace qorv {
namespace {

// Returns a reference into the loaded game. Changes to it last only if the game is stored
// afterwards.
CrystalInventory& InventoryOf(PlayerGame& a_game) {
  return *a_game.Data().Info->CrystalInventory;
}

// `a_owner` is the resource id of the citizen's tokens.
CrystalSlotData& SlotsOf(PlayerGame& a_game, const Json& a_owner) {
  for (const Ref<CitizenData>& citizen : a_game.Data().Town->AllCitizens) {
    // Citizens without crystal slots are passed over; the pointer must be tested before the id is
    // read.
    if (citizen->CrystalSlotData && citizen->CrystalSlotData->GetOwnerResourceID() == a_owner.AsText()) {
      return *citizen->CrystalSlotData;
    }
  }
  throw Refusal("CrystalFail", "The player has no unit " + a_owner.ToText() + ".");
}

bool Succeeds(GameServer& a_server, const CrystalInstance& a_crystal) {
  constexpr uint32_t c_whole = 1000;
  const float chance =
      CrystalLevelDataManager::Get().GetUpgradeChance(a_crystal.AttributeData->Rarity, a_crystal.Level);
  // The remainder lies between 0 and 999. A chance of 0.25 accepts the values below 250, which are
  // 250 of 1000; a chance of 1 accepts every value and 0 none.
  return static_cast<float>(a_server.Random() % c_whole) < chance * c_whole;
}

// Upgrades cost dust, part of which can be paid with gems (TP). A failed upgrade costs the same.
Json Upgrade(GameServer& a_server, PlayerGame& a_game, CrystalInstance* a_crystal, const Json& a_message) {
  // Callers pass on the result of their lookup unchecked, so a null pointer is refused here for
  // the inventory and the slots alike.
  if (!a_crystal || !a_crystal->GetCanUpgrade())
    throw Refusal("CrystalFail", "The crystal does not exist or cannot be upgraded.");
  const auto response = New<CrystalUpgradeResponse>();
  // The chance and the cost depend on the current level, so both are determined before LevelUp.
  response->Success = Succeeds(a_server, *a_crystal);
  response->DustRequired = a_crystal->GetCurrencyCostToLevelUp();
  const int32_t extra = a_message["SecondaryCost"].AsInt().value_or(0);
  const std::optional<int32_t> dust = a_message["PrimaryCost"].AsInt();
  if (extra > 0) {
    a_game.Pay(Enums::RTYPE::DUST, dust.value_or(0));
    a_game.Pay(Enums::RTYPE::TP, extra);
  } else {
    a_game.Pay(Enums::RTYPE::DUST, response->DustRequired, dust);
  }
  if (response->Success) a_crystal->LevelUp();
  // Stores after a failed attempt too, or its cost would be lost with the loaded game. A Refusal
  // before this line leaves the stored game unchanged.
  a_game.Store();
  return PlayerGame::ToRecord(response);
}

// Crystals are identified by their position, which another device may have changed.
template <Json (*Change)(ServerCall&)>
Json InCurrentList(ServerCall& a_call) {
  // Comes before the handler loads or changes anything. As a template over the handler, this
  // function has the plain signature that the table of calls needs.
  a_call.RequireCurrentClient();
  return Change(a_call);
}

Json UpgradeInventoryCrystal(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const Json message = a_call.ReadJson("a_upgradeMessage");
  // A message without an index asks for position -1. A default of 0 would mean the first crystal.
  return Upgrade(a_call.server, game, InventoryOf(game).GetCrystalAtIndex(message["Index"].AsInt().value_or(-1)),
                 message);
}
Json UpgradeSlotCrystal(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const Json message = a_call.ReadJson("a_upgradeMessage");
  // The owner is named by "ResourceID" here, but by "OwnerResourceID" in the messages for
  // equipping and removing.
  const CrystalSlotData& slots = SlotsOf(game, message["ResourceID"]);
  return Upgrade(a_call.server, game, slots.GetCrystalInSlot(message["Index"].AsInt().value_or(-1)), message);
}

// Only removing a crystal from its slot has a price. Part of it can be paid with gems (TP).
void CheckPrice(PlayerGame& a_game, const CrystalInstance* a_leaving, const CrystalEquipActionResponse& a_paid) {
  if (!a_leaving || a_paid.SecondaryAmount > 0) return;
  const CostTableAddress& usual = a_leaving->GetRemoveCostTableAddress();
  const Ref<CostTableData>& changed = a_game.Data().CostTableData;
  // The player's own table, if there is one, can replace the usual address of the price with
  // another.
  const CostTableAddress price = changed ? changed->GetCostTableAddress(usual) : usual;
  // Both the currency and the amount must fit. For a price of 50, a payment of 50 or 60 passes and
  // 49 is refused. A price of 0 needs no payment.
  if (price.Cost() > 0 && (a_paid.PrimaryType != price.CostType() || a_paid.PrimaryAmount < price.Cost())) {
    throw Refusal("CostMessageError", "Removing the crystal costs " + std::to_string(price.Cost()) + ".");
  }
}

// Charges the amounts that the client has sent. The response repeats them.
Ref<CrystalEquipActionResponse> TakePayment(PlayerGame& a_game, const Json& a_message) {
  auto response = New<CrystalEquipActionResponse>();
  response->PrimaryType = Enums::RTYPE(a_message["PrimaryType"].AsInt().value_or(0));
  response->PrimaryAmount = a_message["PrimaryAmount"].AsInt().value_or(0);
  response->SecondaryAmount = a_message["SecondaryAmount"].AsInt().value_or(0);
  // Charges the loaded game before the caller has checked the crystal or the price. This works
  // because the callers store only at the end: if a later check throws, the charge is dropped with
  // the game.
  a_game.Pay(response->PrimaryType, response->PrimaryAmount);
  a_game.Pay(Enums::RTYPE::TP, response->SecondaryAmount);
  return response;
}

Json EquipCrystal(ServerCall& a_call) {
  const Json message = a_call.ReadJson("a_equipMessage");
  PlayerGame game(a_call.server, a_call.Caller());
  const Ref<CrystalEquipActionResponse> response = TakePayment(game, message);
  CrystalSlotData& slots = SlotsOf(game, message["OwnerResourceID"]);
  // This index is a position in the inventory. In UnEquipCrystal, the same member is the number of
  // a slot.
  const int32_t index = message["Index"].AsInt().value_or(-1);
  CrystalInstance* crystal = InventoryOf(game).GetCrystalAtIndex(index);
  // The crystal itself determines its slot. If another one is there, equipping removes it, and its
  // price is due. The check must run before EquipCrystal, while the old crystal can still be found
  // in the slot.
  if (crystal) CheckPrice(game, slots.GetCrystalInSlot(crystal->AttributeData->SlotIndex()), *response);
  if (!slots.EquipCrystal(index, InventoryOf(game))) {
    throw Refusal("CrystalFail", "The crystal does not exist or does not fit into the slot.");
  }
  // Uses the pointer taken before, because the position in the inventory may belong to another
  // crystal after equipping.
  if (crystal) crystal->SetIsNew(false);
  game.Store();
  return PlayerGame::ToRecord(response);
}

Json UnEquipCrystal(ServerCall& a_call) {
  const Json message = a_call.ReadJson("a_unEquipMessage");
  PlayerGame game(a_call.server, a_call.Caller());
  const Ref<CrystalEquipActionResponse> response = TakePayment(game, message);
  CrystalSlotData& slots = SlotsOf(game, message["OwnerResourceID"]);
  const int32_t slot = message["Index"].AsInt().value_or(-1);
  // Must come before RemoveCrystal, since the price is read from the crystal that is still in the
  // slot. An empty slot has no price and is refused by the removal itself.
  CheckPrice(game, slots.GetCrystalInSlot(slot), *response);
  if (!slots.RemoveCrystal(slot, InventoryOf(game))) {
    throw Refusal("CrystalFail", "The slot is empty, or the inventory is full.");
  }
  game.Store();
  return PlayerGame::ToRecord(response);
}

void SellCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  const CrystalInstance* crystal = InventoryOf(a_game).GetCrystalAtIndex(a_call.Int("m_crystalInventoryIndex"));
  // The level serves as a second check on the position: if the list has shifted and a crystal of
  // another level is there, it is not sold by mistake.
  ActionCall::Check(crystal && crystal->Level == a_call.Int("m_crystalInstanceLevel"), "There is no such crystal.");
  // The value is read before the removal, after which the pointer must not be used.
  const int32_t dust = crystal->GetCurrencySellValue();
  InventoryOf(a_game).RemoveCrystalAtIndex(a_call.Int("m_crystalInventoryIndex"));
  a_game.Data().Info->IncrementResource(Enums::RTYPE::DUST, dust);
}

void UpgradeInventory(const ActionCall&, PlayerGame& a_game) {
  // Read before the capacity grows, because afterwards the inventory would give the cost of the
  // next step.
  const int32_t cost = InventoryOf(a_game).GetCostToUpgrade();
  ActionCall::Check(InventoryOf(a_game).UpgradeInventoryCapacity(), "The inventory has reached its maximum size.");
  a_game.Pay(Enums::RTYPE::TP, cost);
}

void MarkInventoryCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  CrystalInstance* crystal = InventoryOf(a_game).GetCrystalAtIndex(a_call.Int("m_crystalInventoryIndex"));
  // A missing crystal is ignored instead of refused: only the mark for new crystals is at stake.
  if (crystal) crystal->SetIsNew(false);
}
void MarkSlotCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  // Finds the owner by template id, unlike SlotsOf, which compares resource ids. An unknown owner
  // and an empty slot both end without a change.
  const CitizenData* owner = a_game.Data().Town->GetCitizenDataByID(a_call.Int("m_slotOwnerTemplateID"));
  CrystalInstance* crystal = owner ? owner->GetCrystalInSlot(a_call.Int("m_slotIndex")) : nullptr;
  if (crystal) crystal->SetIsNew(false);
}
void MarkAllCrystals(const ActionCall&, PlayerGame& a_game) {
  // Covers the inventory only; crystals in slots keep their mark until MarkSlotCrystal clears it.
  for (const Ref<CrystalInstance>& crystal : InventoryOf(a_game).AllCrystals()) crystal->SetIsNew(false);
}

}  // namespace

void AddCrystalCalls(GameServer::Calls& a_game) {
  // All four calls address crystals by position and therefore go through InCurrentList. A new call
  // that does the same needs it too.
  a_game["CrystalAPI/EquipCrystal"] = &InCurrentList<&EquipCrystal>;
  a_game["CrystalAPI/UnEquipCrystal"] = &InCurrentList<&UnEquipCrystal>;
  a_game["CrystalAPI/UpgradeInventoryCrystal"] = &InCurrentList<&UpgradeInventoryCrystal>;
  a_game["CrystalAPI/UpgradeSlotCrystal"] = &InCurrentList<&UpgradeSlotCrystal>;
}

void AddCrystalChanges(ServerActions::Changes& a_changes) {
  // These handlers get the loaded game from ServerActions::InGame and do not store it themselves,
  // unlike the calls above.
  a_changes["LevelCrystalInventory"] = &ServerActions::InGame<&UpgradeInventory>;
  a_changes["MarkAllPlayerCrystalsViewedAction"] = &ServerActions::InGame<&MarkAllCrystals>;
  a_changes["MarkInventoryCrystalAsViewedAction"] = &ServerActions::InGame<&MarkInventoryCrystal>;
  a_changes["MarkSlotCrystalAsViewedAction"] = &ServerActions::InGame<&MarkSlotCrystal>;
  a_changes["SellCrystalInInventoryAction"] = &ServerActions::InGame<&SellCrystal>;
}

}  // namespace qorv
