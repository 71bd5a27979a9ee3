// Actions of the developer console that change the player. The client has already changed its copy in the same way.
#include <algorithm>
#include <functional>
#include <span>

#include "net/server_actions/CSRActions.h"
#include "serialization/json/SerializerBridge.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {
namespace {

// --- Town, units and towers ---

void AddCitizenTokens(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Town().ModifyCitizenRewardTokens(a_call.Int("m_citizenID"), a_call.Int("m_amount"), nullptr, false);
}
void AddTowerTokens(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Town().ModifyDefenseTowerRewardTokens(a_call.Int("m_towerID"), a_call.Int("m_amount"), nullptr);
}
void AddExperience(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Data().Town->XP->AddTownXpPoints(a_call.Int("m_amount"), 0);
}

void SetPlayerLevel(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t before = a_game.Town().TownLevel();
  const int32_t level = std::clamp(a_call.Int("m_level"), 1, Experience::MaxLevel());
  a_game.Data().Town->XP = New<Experience>(level);
  if (level > before) a_game.Game()->Player->UpdatePlayerDataForLevels(before, level);
}

void SetUnitLevel(const ActionCall& a_call, PlayerGame& a_game) {
  TownData& town = *a_game.Data().Town;
  const int32_t id = a_call.Int("m_templateID");
  const int32_t level = a_call.Int("m_level");
  if (CitizenData* citizen = town.GetCitizenDataByID(id)) citizen->SetLevel(level, *a_game.Game());
  if (DefenseTowerUnitData* tower = town.GetTowerDataByID(id)) tower->Level = level;
}
void ResetCitizens(const ActionCall&, PlayerGame& a_game) {
  CSRResetCitizensAction::Execute(a_game.Data());
}
void RemoveCitizen(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Town().CSR_RemoveCitizen(a_call.Int("m_citizenID"));
}
void RemoveTower(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Town().CSR_RemoveDefense(a_call.Int("m_towerID"));
}

// These two also add a token, which unlocks the unit or tower if the player did not have it.
void LevelCitizenToMax(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t id = a_call.Int("m_citizenTemplateID");
  a_game.Town().ModifyCitizenRewardTokens(id, 1, nullptr, false);
  CitizenData* citizen = a_game.Data().Town->GetCitizenDataByID(id);
  ActionCall::Check(citizen != nullptr, "The player has no unit " + std::to_string(id) + ".");
  const Ref<UnitTemplate> kind = UnitManager::Get().FindUnit(id);
  citizen->SetLevel(kind ? static_cast<int32_t>(kind->LevelData.size()) : 1, *a_game.Game());
}
void LevelTowerToMax(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t id = a_call.Int("m_towerTemplateID");
  a_game.Town().ModifyDefenseTowerRewardTokens(id, 1, nullptr);
  DefenseTowerUnitData* tower = a_game.Data().Town->GetTowerDataByID(id);
  ActionCall::Check(tower != nullptr, "The player has no tower " + std::to_string(id) + ".");
  const Ref<TowerDataTemplate> kind = BuildingManager::Get().FindTowerData(tower->TowerDataTemplateID);
  tower->Level = std::max(kind ? kind->GetMaxLevel() : 1, 1);
}

// The slots are defined by the town's layout, which the editor sends.
Json SetTowerSlot(const ActionCall& a_call) {
  const std::span<Json> slots = Player::Items(a_call.player.At("Town", "m_towerSlots"));
  const auto slot = static_cast<size_t>(a_call.Int("m_slot"));
  ActionCall::Check(slot < slots.size(), "Unknown tower slot " + std::to_string(slot) + ".");
  slots[slot] = a_call.Int("m_towerID");
  return {};
}

// --- The map ---

using Controller = PeriodicPOIControllerTemplate;

// The record lacks points that the player has not visited yet. Adds them, as the client's map does.
PlayerData& WithAllPoints(PlayerGame& a_game) {
  const WorldMapInstance all(a_game.Data().MapData->RegionsData);
  return a_game.Data();
}

void UnlockPoints(const ActionCall&, PlayerGame& a_game) {
  for (const Ref<RegionData>& region : WithAllPoints(a_game).MapData->RegionsData) {
    region->SetIsUnlocked(true);
    for (const Ref<MapPOIData>& point : region->m_pois) point->SetIsUnlocked(true);
  }
}

void CompleteAllPoints(const ActionCall&, PlayerGame& a_game) {
  CSRCompleteAllPOIsAction::Execute(WithAllPoints(a_game));
}
void CompleteRegion(const ActionCall& a_call, PlayerGame& a_game) {
  CSRCompleteAllPOIsInRegionAction::Execute(a_call.Int("m_regionID"), a_call.Bool("m_mainlineOnly"),
                                            WithAllPoints(a_game));
}
void CompletePoint(const ActionCall& a_call, PlayerGame& a_game) {
  MapPOIData* point = WithAllPoints(a_game).MapData->LookupPOIByID(a_call.Int("m_poiID"));
  ActionCall::Check(point != nullptr, "Unknown point of interest.");
  point->SetIsUnlocked(true);
  point->SetHighestRewardCollected(3);
}

// Ends the points of one controller, or of all if `a_controllerID` is 0. The next request creates new ones.
void ResetControllers(PlayerGame& a_game, int32_t a_controllerID) {
  for (const auto& [id, state] : a_game.Data().Challenges->m_limitedTimePOIData->PeriodicControllerState()) {
    const Controller* kind = WorldMapManager::Get().GetPeriodicPOIController(id);
    if (!kind || (a_controllerID > 0 && id != a_controllerID)) continue;
    for (const int32_t group : kind->m_poiGroups) state->SetPOIsInactiveByGroupID(group, *kind);
    state->ResetReplenishTimer();
  }
}
void ResetAllControllers(const ActionCall&, PlayerGame& a_game) {
  ResetControllers(a_game, 0);
}
void ResetRefreshTimer(const ActionCall& a_call, PlayerGame& a_game) {
  ResetControllers(a_game, a_call.Int("m_periodicPOIControllerID"));
}
void ExpireReplenishTimer(const ActionCall& a_call, PlayerGame& a_game) {
  const auto& states = a_game.Data().Challenges->m_limitedTimePOIData->PeriodicControllerState();
  const auto found = states.find(a_call.Int("m_periodicPOIControllerID"));
  if (found != states.end()) found->second->ResetReplenishTimer();
}

template <class Action, class Change>
Json ChangeTimes(const ActionCall& a_call, Change a_change) {
  const auto action =
      SerializerBridge::FromJson(Json::Object({{"Obj", a_call.action}}).ToText()).template GetObject<Action>();
  ActionCall::Check(action != nullptr, "The action is malformed.");
  PlayerGame game(a_call.server, a_call.player);
  LimitedTimePOIData& points = *game.Data().Challenges->m_limitedTimePOIData;
  for (const auto& [id, state] : points.PeriodicControllerState()) a_change(*action, id, *state);
  game.Store();
  return PlayerGame::ToRecord(Ref(&points));
}
Json SetReplenishTime(const ActionCall& a_call) {
  using Action = CSRSetPeriodicPOIControllerReplenishTimeRemaining;
  return ChangeTimes<Action>(a_call, [&](const Action& a_action, int32_t a_id, PeriodicPOIControllerData& a_state) {
    if (a_id == a_action.m_controllerID)
      a_state.m_replenishTime = QorvTime(a_call.server.Now() + a_action.m_timeRemaining);
  });
}
Json SetRefreshTime(const ActionCall& a_call) {
  using Action = CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining;
  return ChangeTimes<Action>(a_call, [&](const Action& a_action, int32_t, PeriodicPOIControllerData& a_state) {
    for (const auto& [id, group] : a_state.m_groupData) {
      if (id == a_action.m_groupID) group->SetRefreshTime(a_call.server.Now() + a_action.m_timeRemaining);
    }
  });
}

// --- Safes and crates ---

void AddSafe(const ActionCall& a_call, PlayerGame& a_game) {
  const SafeTemplate* safe = SafeManager::Find(a_call.Int("m_safeID"));
  ActionCall::Check(safe != nullptr, "Unknown safe.");
  a_game.Data().Info->Locksmith->AddSafe(New<SafeData>(*safe, a_game.Data().PvP->CurrentBandID()));
}
void UnlockSafes(const ActionCall&, PlayerGame& a_game) {
  const Locksmith& locksmith = *a_game.Data().Info->Locksmith;
  for (int32_t slot = 0; slot < locksmith.MaxCapacity(); ++slot) {
    SafeData* safe = locksmith.GetSafe(slot);
    if (safe && safe->IsUnlocking()) safe->ForceUnlockComplete();
  }
}
void ClearSafeSlot(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Data().Info->Locksmith->RemoveSafe(a_call.Int("m_slotIndex"));
}

void AddDefenseCrate(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t rank = a_game.Data().PvP->CurrentBandID();
  Loot::AddDefenseCrate(a_game, Enums::SURVIVALREWARDBAND(a_call.Int("RewardBand")), rank);
}
void AddSurvivalSafe(const ActionCall&, PlayerGame& a_game) {
  const PvPData& standing = *a_game.Data().PvP;
  const auto band = SurvivalRewardManager::Get().GetSurvivalRewardBand(standing.TotalStarAvg());
  Loot::AddDefenseCrate(a_game, band, standing.CurrentBandID());
}
// Normally, results in the content send this action (StartPlayerDefenseRewardResult).
void StartDefenseRewards(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t rank = a_call.Int("m_rank");
  Loot::AddDefenseCrate(a_game, Enums::SURVIVALREWARDBAND(a_call.Int("m_rewardBand")),
                        rank < 0 ? a_game.Data().PvP->CurrentBandID() : rank);
}

Json SetDefenseTimer(const ActionCall& a_call) {
  PlayerGame game(a_call.server, a_call.player);
  game.Data().PvP->CSR_SetDefenseRewardTimer(a_call.Int("m_minutes"));
  game.Store();
  return PlayerGame::ToRecord(Ref(game.Data().PvP->NextReportTimer()));
}

// --- Quests, missions and tutorials ---

void RemoveIf(Json& a_list, const std::function<bool(int32_t)>& a_isRemoved) {
  Json rest = Json::Array();
  for (const Json& id : a_list.Items()) {
    if (!a_isRemoved(id.AsInt().value_or(0))) rest.Add(id);
  }
  a_list = std::move(rest);
}

// Completes the unit's current quest, as after a won fight.
Json CompleteQuest(const ActionCall& a_call) {
  const PlayerGame game(a_call.server, a_call.player);
  CitizenData* citizen = game.Data().Town->GetCitizenDataByID(a_call.Int("m_citizenID"));
  if (!citizen) return {};
  citizen->FindNextQuest(*game.Game());
  if (citizen->CurrentQuestID > 0) a_call.player.At("Challenges", "m_completedQuests").Add(citizen->CurrentQuestID);
  return {};
}
Json ResetQuests(const ActionCall& a_call) {
  for (const Ref<QuestTemplate>& quest : QuestManager::QuestsOf(a_call.Int("m_citizenID"))) {
    RemoveIf(a_call.player.At("Challenges", "m_completedQuests"),
             [&](int32_t a_id) { return a_id == quest->TemplateID; });
  }
  return {};
}
Json MarkQuest(const ActionCall& a_call) {
  Json& done = a_call.player.At("Challenges", "m_completedQuests");
  RemoveIf(done, [&](int32_t a_id) { return a_id == a_call.Int("m_questID"); });
  done.Add(a_call.Int("m_questID"));
  return {};
}
Json ResetTutorial(const ActionCall& a_call) {
  RemoveIf(a_call.player.At("Challenges", "m_completedTutorials"),
           [&](int32_t a_id) { return a_id == a_call.Int("m_id"); });
  return {};
}

PlayerMissionData& MissionsOf(PlayerGame& a_game) {
  return *a_game.Data().Challenges->m_playerMissionData;
}
void ResetMissions(const ActionCall&, PlayerGame& a_game) {
  MissionsOf(a_game).CSR_ResetDailyMissions();
}
void CompleteMissions(const ActionCall&, PlayerGame& a_game) {
  MissionsOf(a_game).CSR_ForceCompleteDailySubMissions(a_game.Data().Challenges->GetValidDailyRegionIndex());
}
void SetMissionsTimer(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t minutes = a_call.Int("m_minutes");
  if (minutes <= 0) return ResetMissions(a_call, a_game);
  const DateTime end = a_call.server.Now() + TimeSpan::FromMinutes(minutes);
  for (const Ref<MissionGroupInstance>& group : MissionsOf(a_game).GetDailyMissionGroups()) {
    group->ResetTimer(New<SyncedExpirationDate>(end));
  }
}

// --- Rank, guild and others ---

Json ResetExhaustion(const ActionCall& a_call) {
  a_call.player.At("PlayerExhaustionData").Set("m_exhaustionDataMap", Json::Object());
  return {};
}
void SetBand(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Data().PvP->SetCurrentBandID(std::clamp(a_call.Int("m_bandID"), 0, 10));
}
Json SetRating(const ActionCall& a_call) {
  a_call.player.At("PvP", "Shared").Set("ELO", a_call.Int("m_elo"));
  return {};
}
Json ResetTokenRequest(const ActionCall& a_call) {
  a_call.server.State().Execute("delete from gifts where handle = ?", a_call.player.handle);
  return {};
}
Json CompleteTokenDelay(const ActionCall& a_call) {
  constexpr double c_delay = 3 * 60 * 60 * 1000;
  a_call.player.At("m_clientGuildData").Set("m_guildJoinTime", a_call.server.Milliseconds() - c_delay);
  return {};
}

Json Fail(const ActionCall&) {
  ActionCall::Check(false, "This action always fails.");
  return {};
}

}  // namespace

void AddCustomerServiceChanges(ServerActions::Changes& a_changes) {
  const std::pair<const char*, ServerActions::Change> changes[] = {
      {"CSRAddDefenseCrateAction", &ServerActions::InGame<&AddDefenseCrate>},
      {"CSRAddSafeAction", &ServerActions::InGame<&AddSafe>},
      {"CSRClearSafeSlotAction", &ServerActions::InGame<&ClearSafeSlot>},
      {"CSRCompleteAllPOIsAction", &ServerActions::InGame<&CompleteAllPoints>},
      {"CSRCompleteAllPOIsInRegionAction", &ServerActions::InGame<&CompleteRegion>},
      {"CSRCompleteDailyMissionsAction", &ServerActions::InGame<&CompleteMissions>},
      {"CSRCompletePOIAction", &ServerActions::InGame<&CompletePoint>},
      {"CSRCompleteQuestAction", &CompleteQuest},
      {"CSRCompleteTokenActionDelayAction", &CompleteTokenDelay},
      {"CSRExpirePeriodicPOIReplenishTimerAction", &ServerActions::InGame<&ExpireReplenishTimer>},
      {"CSRForceResetAllPeriodicPOIControllersAction", &ServerActions::InGame<&ResetAllControllers>},
      {"CSRGetSurvivalDataSafeAction", &ServerActions::InGame<&AddSurvivalSafe>},
      {"CSRLevelCitizenMaxAction", &ServerActions::InGame<&LevelCitizenToMax>},
      {"CSRLevelTowerMaxAction", &ServerActions::InGame<&LevelTowerToMax>},
      {"CSRMarkQuestComplete", &MarkQuest},
      {"CSRRemoveCitizenAction", &ServerActions::InGame<&RemoveCitizen>},
      {"CSRRemoveTowerAction", &ServerActions::InGame<&RemoveTower>},
      {"CSRResetCitizensAction", &ServerActions::InGame<&ResetCitizens>},
      {"CSRResetDailyMissionsAction", &ServerActions::InGame<&ResetMissions>},
      {"CSRResetDailyMissionsTimerAction", &ServerActions::InGame<&SetMissionsTimer>},
      {"CSRResetExhaustionDataAction", &ResetExhaustion},
      {"CSRResetPeriodicPOIRefreshTimerAction", &ServerActions::InGame<&ResetRefreshTimer>},
      {"CSRResetQuestAction", &ResetQuests},
      {"CSRResetTokenRequestTime", &ResetTokenRequest},
      {"CSRResetTutorialAction", &ResetTutorial},
      {"CSRSetDefenseRewardTimerAction", &SetDefenseTimer},
      {"CSRSetDefenseSlotAction", &SetTowerSlot},
      {"CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining", &SetRefreshTime},
      {"CSRSetPeriodicPOIControllerReplenishTimeRemaining", &SetReplenishTime},
      {"CSRSetPlayerELOAction", &SetRating},
      {"CSRSetPlayerLevelAction", &ServerActions::InGame<&SetPlayerLevel>},
      {"CSRSetPlayerPvPBandAction", &ServerActions::InGame<&SetBand>},
      {"CSRSetUnitLevelAction", &ServerActions::InGame<&SetUnitLevel>},
      {"CSRSyncCitizenTokensAction", &ServerActions::InGame<&AddCitizenTokens>},
      {"CSRSyncDefenseTokensAction", &ServerActions::InGame<&AddTowerTokens>},
      {"CSRSyncXPAction", &ServerActions::InGame<&AddExperience>},
      {"CSRUnlockPOIsAction", &ServerActions::InGame<&UnlockPoints>},
      {"CSRUnlockSafesAction", &ServerActions::InGame<&UnlockSafes>},
      {"StartPlayerDefenseRewardsAction", &ServerActions::InGame<&StartDefenseRewards>},
      {"TestFailAction", &Fail},
  };
  for (const auto& [name, change] : changes) a_changes[name] = change;
}

}  // namespace qorv
