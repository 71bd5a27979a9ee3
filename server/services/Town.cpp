// The town, the army, and the levels of town, units and towers.
#include <algorithm>
#include <set>

#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {
namespace {

// Returns the number of buildings that give stars to attackers.
int64_t CountStarBuildings(const ActionCall& a_call) {
  const PlayerGame game(a_call.server, a_call.player);
  return std::ranges::count_if(game.Data().Town->Grid->AllBuildings(),
                               [](const Ref<BuildingData>& a_building) { return a_building->StarBuilding(); });
}

Json UpdateTown(const ActionCall& a_call) {
  const Json& towers = a_call.action["m_towerSlots"];
  ActionCall::Check(a_call.action["m_grid"].IsObject() && towers.IsArray(), "The layout is missing.");
  for (const Json& tower : towers.Items()) {
    const int32_t id = tower.AsInt().value_or(0);
    ActionCall::Check(id < 1 || a_call.player.Tower(id), "The player has no tower " + std::to_string(id) + ".");
  }
  const int64_t stars = CountStarBuildings(a_call);
  Json& town = a_call.player.At("Town");
  town.Set("Grid", a_call.action["m_grid"]);
  town.Set("m_towerSlots", towers);
  town.Set("Version", TownDataManager::Get().CurrentTownVersion());
  // Without these buildings, nobody could win against the town. The client's editor does not remove them.
  ActionCall::Check(CountStarBuildings(a_call) >= stars, "A building that gives stars is missing.");
  return {};
}

// Changes the appearance outside of the editor. A new building that the server does not know yet is sent with the
// layout.
Json ChangeAppearance(const ActionCall& a_call) {
  const int32_t appearance = a_call.Int("m_newAppearanceID");
  ActionCall::Check(BuildingManager::Get().GetAppearanceTemplate(appearance) != nullptr,
                    "Unknown appearance " + std::to_string(appearance) + ".");
  for (const char* list : {"BLD", "DEF"}) {
    for (Json& building : Player::Items(a_call.player.At("Town", "Grid", list))) {
      if (building["BID"].AsInt() == a_call.Int("m_buildingID")) building.Set("AID", appearance);
    }
  }
  return {};
}

// Does nothing: the client sends the whole layout when the player leaves the editor.
Json DoNothing(const ActionCall&) {
  return {};
}

Json CommitTownName(const ActionCall& a_call) {
  a_call.server.Rename(a_call.player, a_call.Text("m_name"));
  a_call.player.At("Town").Set("TownName", a_call.player.name);
  if (!a_call.Bool("m_initialNaming")) a_call.player.At("Info").Set("HasRenamedTown", true);
  return {};
}

Json UpdatePlayerArmy(const ActionCall& a_call) {
  ActionCall::Check(a_call.action["m_occupantIDs"].IsArray(), "The list of units is missing.");
  std::set<int32_t> seated;
  for (const Json& id : a_call.action["m_occupantIDs"].Items()) {
    const int32_t unit = id.AsInt().value_or(0);
    if (unit < 1) continue;  // an empty slot
    ActionCall::Check(a_call.player.Citizen(unit), "The player has no unit " + std::to_string(unit) + ".");
    ActionCall::Check(seated.insert(unit).second, "Unit " + std::to_string(unit) + " is in the army twice.");
  }
  a_call.player.At("Info", "Army").Set("m_occupantIDs", a_call.action["m_occupantIDs"]);
  return {};
}

// Checks a payment of which the missing part may have been paid with another resource.
LevelPayment PaymentOf(const ActionCall& a_call, const PlayerGame& a_game, int32_t a_cost) {
  LevelPayment payment{Enums::RTYPE(a_call.Int("m_primaryType")), a_call.Int("m_primarySpent"),
                       a_call.Int("m_secondarySpent")};
  payment.rule = payment.secondary > 0 ? PayThroughManager::Find(payment.type) : nullptr;
  ActionCall::Check(payment.secondary >= 0, "The payment is negative.");
  if (!payment.rule && payment.primary < a_cost) throw NewPrice(a_cost);
  a_game.CheckBalance(payment.type, payment.primary);
  if (payment.rule) a_game.CheckBalance(payment.rule->m_secondaryResourceType, payment.secondary);
  return payment;
}

void UpgradeCitizen(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t id = a_call.Int("m_citizenTemplateID");
  const CitizenData* citizen = a_game.Data().Town->GetCitizenDataByID(id);
  ActionCall::Check(citizen && citizen->Template(), "The player has no unit " + std::to_string(id) + ".");
  const LevelPayment payment = PaymentOf(a_call, a_game, citizen->GetCurrencyCostToLevelUp());
  ActionCall::Check(a_game.Town().LevelUpCitizen(id, payment), "The unit has too few tokens, or no next level.");
}

void UpgradeTower(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t id = a_call.Int("m_towerTemplateID");
  const LevelPayment payment = PaymentOf(a_call, a_game, a_game.Town().GetTowerUpgradeCurrencyCost(id));
  ActionCall::Check(a_game.Town().LevelUpTower(id, payment),
                    "The tower does not exist, or has too few tokens or no next level.");
}

// The result contains a safe, which is opened at once.
Json LevelPlayer(const ActionCall& a_call) {
  PlayerGame game(a_call.server, a_call.player);
  Experience& experience = *game.Data().Town->XP;
  const int32_t before = experience.Level();
  ActionCall::Check(experience.LevelUp(), "The town has too little experience.");
  game.Game()->Player->UpdatePlayerDataForLevels(before, experience.Level());
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(experience.Level());
  const Ref<CrateReward> reward = Loot::Open(game, level ? level->m_awardedSafeID : 0);
  game.Store();
  return reward ? PlayerGame::ToRecord(reward) : Json();
}

void SetFlag(Json* a_record, int32_t a_flag, bool a_isOn) {
  ActionCall::Check(a_record != nullptr, "The player has none of this kind.");
  const int32_t flags = (*a_record)["FLG"].AsInt().value_or(0);
  a_record->Set("FLG", a_isOn ? flags | a_flag : flags & ~a_flag);
}

Json MarkCitizenAsViewed(const ActionCall& a_call) {
  SetFlag(Player::Find(a_call.player.At("Town", "AllCitizens"), a_call.Int("m_citizenTemplateID")), 1, false);
  return {};
}
Json MarkTowerAsViewed(const ActionCall& a_call) {
  SetFlag(Player::Find(a_call.player.At("Town", "AllDefenseTowers"), a_call.Int("m_towerTemplateID")), 1, false);
  return {};
}

}  // namespace

void AddTownChanges(ServerActions::Changes& a_changes) {
  a_changes["CommitTownNameAction"] = &CommitTownName;
  for (const char* name :
       {"CSRSwapBuildingAction", "DemolishBuildingAction", "DeployMultiTowerAction", "DeployTargetTowerAction",
        "DeployTowerAction", "DeployTowerSupportAction", "SetTowerInSlotAction", "TowerSwapAction"}) {
    a_changes[name] = &DoNothing;
  }
  a_changes["ChangeAppearanceAction"] = &ChangeAppearance;
  a_changes["LevelPlayerAction"] = &LevelPlayer;
  a_changes["MarkCitizenAsViewedAction"] = &MarkCitizenAsViewed;
  a_changes["MarkTowerAsViewedAction"] = &MarkTowerAsViewed;
  a_changes["UpdatePlayerArmyAction"] = &UpdatePlayerArmy;
  a_changes["UpdateTownAction"] = &UpdateTown;
  a_changes["UpgradeCitizenAction"] = &ServerActions::InGame<&UpgradeCitizen>;
  a_changes["UpgradeTowerAction"] = &ServerActions::InGame<&UpgradeTower>;
}

}  // namespace qorv
