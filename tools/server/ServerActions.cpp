#include "server/ServerActions.h"

#include <algorithm>
#include <map>

#include "serialization/json/SerializerBridge.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {
namespace {

struct Change {
  GameServer& server;
  Player& player;
  const Json& action;

  int32_t Whole(const char* a_field) const { return action[a_field].AsInt().value_or(0); }
  std::string Text(const char* a_field) const { return action[a_field].AsText().value_or(""); }
  DateTime Time() const { return DateTime::FromUnixMilliseconds(action["m_actionTime"].AsNumber().value_or(0)); }
};

void Check(bool a_holds, const std::string& a_reason) {
  if (!a_holds) throw Refusal("ActionBatchFail", a_reason);
}

void AddOnce(Json& a_list, int32_t a_number) {
  const auto isSame = [&](const Json& a_item) { return a_item.AsInt() == a_number; };
  if (std::ranges::none_of(a_list.Items(), isSame)) a_list.Add(a_number);
}

void SetFlag(Json* a_record, int32_t a_flag, bool a_isOn) {
  Check(a_record != nullptr, "The player has none of this kind.");
  const int32_t flags = (*a_record)["FLG"].AsInt().value_or(0);
  a_record->Set("FLG", a_isOn ? flags | a_flag : flags & ~a_flag);
}

// --- Town and army ---

Json UpdateTown(const Change& a_change) {
  Json& town = a_change.player.At("Town");
  town.Set("Grid", a_change.action["m_grid"]);
  town.Set("m_towerSlots", a_change.action["m_towerSlots"]);
  return {};
}

Json CommitTownName(const Change& a_change) {
  const std::string name = a_change.Text("m_name");
  Check(!name.empty(), "A town needs a name.");
  a_change.player.At("Town").Set("TownName", name);
  if (a_change.action["m_initialNaming"].AsBool() == false) a_change.player.At("Info").Set("HasRenamedTown", true);
  return {};
}

Json UpdatePlayerArmy(const Change& a_change) {
  for (const Json& id : a_change.action["m_occupantIDs"].Items()) {
    const int32_t unit = id.AsInt().value_or(0);
    Check(unit < 1 || a_change.player.Citizen(unit), "The player has no unit " + std::to_string(unit) + ".");
  }
  a_change.player.At("Info", "Army").Set("m_occupantIDs", a_change.action["m_occupantIDs"]);
  return {};
}

const char* NameOf(Enums::RTYPE a_type) {
  switch (a_type) {
    case Enums::RTYPE::TP:
      return "TP";
    case Enums::RTYPE::DUST:
      return "DUST";
    default:
      return "GOLD";
  }
}

// What is missing of the first resource may have been paid with TP.
void PayForLevel(const Change& a_change, int32_t a_cost) {
  const int32_t primary = a_change.Whole("m_primarySpent");
  const int32_t secondary = a_change.Whole("m_secondarySpent");
  Check(primary >= 0 && secondary >= 0 && (secondary > 0 || primary >= a_cost), "The level costs more.");
  a_change.player.Pay(NameOf(Enums::RTYPE(a_change.Whole("m_primaryType"))), primary);
  a_change.player.Pay("TP", secondary);
}

Json UpgradeCitizen(const Change& a_change) {
  const int32_t id = a_change.Whole("m_citizenTemplateID");
  Check(a_change.player.Citizen(id), "The player has no unit " + std::to_string(id) + ".");
  {
    PlayerGame game(a_change.server, a_change.player);
    PayForLevel(a_change, game.Data().Town->GetCitizenDataByID(id)->GetCurrencyCostToLevelUp());
  }
  PlayerGame game(a_change.server, a_change.player);
  CitizenData& citizen = *game.Data().Town->GetCitizenDataByID(id);
  Check(citizen.HasTokensToLevelUp(), "The unit lacks tokens.");
  const int32_t experience = citizen.GetExperienceEarnedOnLevelUp();
  citizen.ModifyTokenAmount(-citizen.GetRewardTokensToLevelUp(), nullptr, false);
  citizen.LevelUp(*game.Game());
  game.Data().Town->XP->AddTownXpPoints(experience, 0);
  game.Store();
  return {};
}

Json LevelPlayer(const Change& a_change) {
  PlayerGame game(a_change.server, a_change.player);
  Check(game.Data().Town->XP->LevelUp(), "The town lacks experience.");
  game.Store();
  return {};
}

Json SwapTowers(const Change& a_change) {
  Json& slots = a_change.player.At("Town", "m_towerSlots");
  const auto first = static_cast<size_t>(a_change.Whole("m_slot1"));
  const auto second = static_cast<size_t>(a_change.Whole("m_slot2"));
  Check(std::max(first, second) < slots.Items().size(), "The town has no such slot.");
  std::swap(Player::Item(slots, first), Player::Item(slots, second));
  return {};
}

Json SetTowerInSlot(const Change& a_change) {
  Json& slots = a_change.player.At("Town", "m_towerSlots");
  const auto slot = static_cast<size_t>(a_change.Whole("m_slotID"));
  Check(slot < slots.Items().size(), "The town has no such slot.");
  Player::Item(slots, slot) = a_change.Whole("m_templateID");
  return {};
}

Json MarkCitizenAsViewed(const Change& a_change) {
  SetFlag(a_change.player.Citizen(a_change.Whole("m_citizenTemplateID")), 1, false);
  return {};
}
Json MarkTowerAsViewed(const Change& a_change) {
  SetFlag(a_change.player.Tower(a_change.Whole("m_towerTemplateID")), 1, false);
  return {};
}

// --- Safes ---

SafeData& SafeIn(PlayerGame& a_game, int32_t a_slot) {
  SafeData* safe = a_game.Data().Info->Locksmith->GetSafe(a_slot);
  Check(safe != nullptr, "Slot " + std::to_string(a_slot) + " is empty.");
  return *safe;
}

Json BeginUnlockSafe(const Change& a_change) {
  PlayerGame game(a_change.server, a_change.player);
  SafeData& safe = SafeIn(game, a_change.Whole("m_safeSlot"));
  Check(!safe.IsUnlocking(), "The safe is being unlocked already.");
  safe.BeginUnlock(a_change.Time());
  game.Store();
  return {};
}

Json UnlockSafeEarly(const Change& a_change) {
  const int32_t paid = a_change.Whole("m_paidAmount");
  a_change.player.Pay("TP", paid);
  PlayerGame game(a_change.server, a_change.player);
  SafeData& safe = SafeIn(game, a_change.Whole("m_safeSlot"));
  Check(paid >= safe.GetRemainingCost(a_change.Time()), "To open the safe now costs more.");
  safe.ForceUnlockComplete();
  game.Store();
  return {};
}

Json RollLoot(const Change& a_change) {
  const SafeTemplate* safe = SafeManager::Find(a_change.Whole("m_templateID"));
  LootAmountsTemplate* amounts = LootManager::Instance()->GetLootAmounts(a_change.Whole("m_amountsID"));
  Check(safe && amounts, "There is no such safe.");
  PlayerGame game(a_change.server, a_change.player);
  if (CrateStorageLocation(a_change.Whole("m_location")) == CrateStorageLocation::Locksmith) {
    const int32_t slot = a_change.Whole("m_slotNum");
    SafeData& stored = SafeIn(game, slot);
    Check(stored.TemplateID == safe->TemplateID, "Another safe is in this slot.");
    // Both clocks may differ a little.
    Check(amounts->m_unlockTime < 1 || stored.IsUnlocked(a_change.Time() + TimeSpan::FromSeconds(5)),
          "The safe is still locked.");
    game.Data().Info->Locksmith->RemoveSafe(slot);
  }
  const Ref<LootTableRewards> rewards = Loot::Roll(game, *safe, *amounts);
  const Json result = Json::Parse(SerializerBridge::ToJson(rewards))["Obj"];
  Loot::Grant(game, *rewards);
  game.Store();
  return result;
}

// --- What was seen and done ---

Json MarkTutorialComplete(const Change& a_change) {
  AddOnce(a_change.player.At("Challenges", "m_completedTutorials"), a_change.Whole("m_id"));
  return {};
}

Json* PointOf(Player& a_player, int32_t a_templateID) {
  Json& regions = a_player.At("MapData", "RegionsData");
  for (size_t i = 0; i < regions.Items().size(); ++i) {
    if (Json* point = Player::Find(Player::Member(Player::Item(regions, i), "POI"), a_templateID)) return point;
  }
  return nullptr;
}

Json MarkPointInWorld(const Change& a_change) {
  SetFlag(PointOf(a_change.player, a_change.Whole("m_POIID")), 2, true);
  return {};
}
Json MarkPointInRegion(const Change& a_change) {
  SetFlag(PointOf(a_change.player, a_change.Whole("m_POIID")), 4, true);
  return {};
}
Json MarkCinematic(const Change& a_change) {
  const bool isOutro = a_change.action["m_isOutro"].AsBool().value_or(false);
  SetFlag(PointOf(a_change.player, a_change.Whole("m_POIID")), isOutro ? 16 : 8, true);
  return {};
}

// A field of the action that is a member of the record.
struct Copy {
  const char* field;
  const char* group;
  const char* member;
};

const std::map<std::string_view, Copy> c_copies = {
    {"GuildSafeAlertSeenAction", {"m_lastSeenTime", "Info", "m_guildSafeAlertLastSeenTime"}},
    {"MarkMoveModeLevelSeenAction", {"m_level", "Info", "m_lastMoveModeLevelSeen"}},
    {"MarkPNEnabledAction", {"Enabled", "Info", "m_PNEnabled"}},
    {"MarkRequestedPNAction", {"Requested", "Info", "m_requestedPN"}},
    {"NewspaperLastSeenAction", {"m_lastSeenTime", "Info", "m_newspaperLastSeenTime"}},
    {"SetActiveChatChannelAction", {"m_channelName", "Info", "ActiveChatChannel"}},
    {"SetShowUnitRecommendations", {"ShowUnitRecommendations", "Info", "m_showUnitRecommendations"}},
    {"UpdateLastAccessTime", {"m_actionTime", "Info", "m_lastAccessTime"}},
    {"UpdatePNFilters", {"PNFilters", "Info", "m_pnFilters"}},
    {"UpdatePurchasedDMOffers", {"OfferPurchaseData", "Info", "m_offerPurchaseData"}},
    {"UpdateViewedAchievements", {"ViewedAchievements", "Info", "m_viewedAchievements"}},
    {"UpdateViewedDMOffers", {"ViewedDMOffers", "Info", "m_viewedDMOffers"}},
};

const std::map<std::string_view, Json (*)(const Change&)> c_changes = {
    {"BeginUnlockSafeAction", &BeginUnlockSafe},
    {"CommitTownNameAction", &CommitTownName},
    {"LevelPlayerAction", &LevelPlayer},
    {"MarkCitizenAsViewedAction", &MarkCitizenAsViewed},
    {"MarkPeriodicPOIViewedRegionAction", &MarkPointInRegion},
    {"MarkPeriodicPOIViewedWorldAction", &MarkPointInWorld},
    {"MarkTowerAsViewedAction", &MarkTowerAsViewed},
    {"MarkTutorialCompleteAction", &MarkTutorialComplete},
    {"POICinematicViewedAction", &MarkCinematic},
    {"SafeLootRoll", &RollLoot},
    {"SetTowerInSlotAction", &SetTowerInSlot},
    {"TowerSwapAction", &SwapTowers},
    {"UnlockSafeEarlyAction", &UnlockSafeEarly},
    {"UpdatePlayerArmyAction", &UpdatePlayerArmy},
    {"UpdateTownAction", &UpdateTown},
    {"UpgradeCitizenAction", &UpgradeCitizen},
};

// "Name.Space.UpdateTownAction, Module".
std::string ClassOf(const Json& a_action) {
  const std::string type = a_action["$type"].AsText().value_or("");
  const std::string name = type.substr(0, type.find(','));
  return name.substr(name.find_last_of(".+") + 1);
}

}  // namespace

Json ServerActions::Apply(GameServer& a_server, Player& a_player, const Json& a_action) {
  const std::string name = ClassOf(a_action);
  const auto change = c_changes.find(name);
  if (change != c_changes.end()) return change->second({a_server, a_player, a_action});
  const auto copy = c_copies.find(name);
  if (copy != c_copies.end()) {
    a_player.At(copy->second.group).Set(copy->second.member, a_action[copy->second.field]);
  } else {
    a_server.Log("unchecked action " + name);
  }
  return {};
}

}  // namespace qorv
