// Loading the player's record, the server's time, and the batches of actions.
#include <algorithm>
#include <utility>

#include "foundation/files/Files.h"
#include "platform/timers/TimedCounter.h"
#include "serialization/json/QSJsonReader.h"
#include "server/DailyMissions.h"
#include "server/EventCalendar.h"
#include "server/GameServer.h"
#include "server/Gifts.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

// --- Content updates ---

// Replaces removed safes and loot amounts by the default ones, wherever they are in the record.
static void ReplaceRemovedSafes(Json& a_record) {
  for (Json& item : Player::Items(a_record)) ReplaceRemovedSafes(item);
  for (const JsonMember& member : a_record.Members()) ReplaceRemovedSafes(*a_record.Find(member.name));
  const bool isBought = a_record.Find("m_safeID");  // a bought safe in the mailbox, which has no loot amounts yet
  if (!isBought && !a_record.Find("AmountID")) return;
  const char* id = isBought ? "m_safeID" : "TemplateID";
  const CrateData safe(a_record[id].AsInt().value_or(0), a_record["AmountID"].AsInt().value_or(0));
  a_record.Set(id, safe.Template->TemplateID);
  if (!isBought) a_record.Set("AmountID", safe.AmountsTemplate()->m_templateID);
}

// Returns the crystals of removed units to the inventory, even if it is full.
static void ReturnCrystalsOfRemovedUnits(Player& a_player) {
  for (Json& unit : Player::Items(a_player.At("Town", "AllCitizens"))) {
    const Json worn = unit["CSD"]["CRY"];
    if (worn.IsNull() || UnitManager::Get().FindUnit(unit["TID"].AsInt().value_or(0))) continue;
    unit.Find("CSD")->Set("CRY", Json::Array());
    for (const Json& crystal : worn.Items()) {
      if (!crystal.IsNull()) a_player.At("Info", "CrystalInventory", "m_crystals").Add(crystal);
    }
  }
}

// The client adds new points to existing regions.
static void AddNewRegions(Player& a_player, const Json& a_newPlayer) {
  Json& regions = a_player.At("MapData", "RegionsData");
  for (const Json& region : a_newPlayer["MapData"]["RegionsData"].Items()) {
    if (!Player::Find(regions, region["TID"].AsInt().value_or(0))) regions.Add(region);
  }
}

// Returns the state of a mission in the player's groups, or `a_new` if it is in none of them. If it is in two groups,
// as in records of older versions, the one with more progress counts.
static Json StateOf(const Json& a_new, const Json& a_groups) {
  const auto progress = [](const Json& a_mission) {
    return std::pair(a_mission["FLG"].AsInt(), a_mission["PRG"].AsInt());
  };
  Json state = a_new;
  for (const JsonMember& list : a_groups.Members()) {
    for (const Json& group : list.value.Items()) {
      for (const Json& mission : group["SUB"].Items()) {
        if (mission["TID"] == a_new["TID"] && progress(mission) >= progress(state)) state = mission;
      }
    }
  }
  const MissionTemplate* kind = MissionManager::Get().GetMissionTemplate(a_new["TID"].AsInt().value_or(0));
  if (kind && state["PRG"].AsInt() > kind->Goal()) state.Set("PRG", kind->Goal());
  return state;
}

// Gives players of older versions the missions of a new player. They keep their progress, also of missions that are in
// another group now.
static void UpdateMissions(GameServer& a_server, Player& a_player, const Json& a_newPlayer) {
  Json updated = a_newPlayer["Challenges"]["m_playerMissionData"];
  const Json& missions = a_player.record["Challenges"]["m_playerMissionData"];
  for (const char* list : {"m_missionGroups", "m_dailyMissionGroups"}) {
    for (Json& group : Player::Items(Player::Member(updated, list))) {
      Json states = Json::Array();
      for (const Json& mission : group["SUB"].Items()) states.Add(StateOf(mission, missions));
      const Json* existing = Player::Find(missions[list], group["TID"].AsInt().value_or(0));
      if (existing) group = *existing;
      group.Set("SUB", std::move(states));
    }
  }
  if (updated == missions) return;
  a_player.At("Challenges", "m_playerMissionData") = std::move(updated);

  PlayerGame game(a_server, a_player);
  ChallengeData& challenges = *game.Data().Challenges;
  const auto& daily = challenges.m_playerMissionData->GetDailyMissionGroups();
  MissionInstance* region = daily.empty() ? nullptr : daily.front()->GetSubMission(1);
  if (!region) return;
  // Winning the region's last place completes its mission. It may have been won while the mission was missing.
  constexpr int32_t c_meadows = 1;
  const MapPOITemplate* last = WorldMapManager::Get().GetLastMainlinePOI(c_meadows);
  const MapPOIData* place = last ? game.Data().MapData->LookupPOIByID(last->m_templateID) : nullptr;
  if (place && place->IsCompleted()) region->SetProgress(region->Goal());
  // The daily missions lead through the regions before the meteors, which only count after the last region.
  if (!region->CollectedReward()) challenges.m_currentDailyRegionIndex = 1;
  game.Store();
}

// Brings the player's record up to date with the content, which an update may have changed since it was last loaded.
static void UpdateToContent(GameServer& a_server, Player& a_player) {
  const GameServer::Options& settings = a_server.Settings();
  const std::string file = settings.content + "/players/" + settings.players.at(0) + ".json";
  const Json newPlayer = Json::Parse(Files::Read(file))["Obj"];
  ReplaceRemovedSafes(a_player.record);
  ReturnCrystalsOfRemovedUnits(a_player);
  AddNewRegions(a_player, newPlayer);
  UpdateMissions(a_server, a_player, newPlayer);
}

// --- Loading the player ---

// A new record contains daily missions whose end does not fit the current day.
static void LimitMissionsToToday(const DateTime& a_now, Player& a_player) {
  const double end = static_cast<double>((a_now.Date() + TimeSpan::FromDays(1)).ToUnixMilliseconds());
  for (Json& group : Player::Items(a_player.At("Challenges", "m_playerMissionData", "m_dailyMissionGroups"))) {
    if (group["EXP"].AsNumber().value_or(0) > end) group.Set("EXP", end);
  }
}

// The crate is better the more stars the player wins in attacks and defences.
static void AddDefenseCrate(PlayerGame& a_game) {
  const PvPData& standing = *a_game.Data().PvP;
  const auto band = SurvivalRewardManager::Get().GetSurvivalRewardBand(standing.TotalStarAvg());
  SurvivalRewardData* reward = Loot::AddDefenseCrate(a_game, band, standing.CurrentBandID());
  reward->m_id = static_cast<int32_t>(reward->m_timeAwarded.AsEpochTime() / 1000);  // a unique id
  standing.Shared->TotalDefensesSinceLastCrate = standing.Shared->DefenseSuccessSinceLastCrate = 0;
}

static Json GetStanding(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  PvPData& standing = *game.Data().PvP;
  if (!standing.NextReportTimer()) standing.ResetTimer();
  while (standing.NextReportTimer() && !standing.HasMaxNumCrates() &&
         standing.NextReportTimer()->EndTime() <= a_call.server.Now()) {
    AddDefenseCrate(game);
  }
  game.Store();
  return a_call.Caller().record["PvP"];
}

constexpr const char* c_client = "client";  // kind of values: the client that was the last to load the player
constexpr int32_t c_anyNumber = -1;         // Player::nextBatch after another client has loaded the player

// From now on, only this client may change the player. Other devices must load the player again. The response tells a
// client that it had been replaced, until it sends its first batch. Older versions send no id. They count as one
// client, and are told apart only by the numbers of their batches.
static void ReplaceClient(ServerCall& a_call) {
  const std::string client = a_call.Text("ClientID");
  Player& player = a_call.Caller();
  const Json last = a_call.server.LoadValue(c_client, player.cid);
  if (last.AsText() != client) {
    a_call.server.StoreValue(c_client, player.cid, client);
    player.nextBatch = c_anyNumber;
  }
  if (player.nextBatch == c_anyNumber) a_call.statusMessage = "Replaced";
}

bool ServerCall::IsFromReplacedClient() const {
  const Json current = server.LoadValue(c_client, Caller().cid);
  return !current.IsNull() && current.AsText() != Text("ClientID");
}
void ServerCall::RequireCurrentClient() const {
  if (IsFromReplacedClient()) throw Refusal("ActionBatchFail", "Another device has loaded the player.");
}
void ServerCall::ReplaceAllClients() const {
  server.StoreValue(c_client, Caller().cid, false);  // differs from the id of every client
}

static Json LoadPlayerData(ServerCall& a_call) {
  Player& player = a_call.Caller();
  ReplaceClient(a_call);
  const GameServer::Options& settings = a_call.server.Settings();
  Gifts::CreditDismissed(a_call.server, player);  // must come before a new game, which does not get these donations
  if (a_call.Text("ForceNew") == "True") {
    a_call.server.ResetRecord(player, ReadPlayerRecord(settings.content, settings.players.at(0)));
    player.isNew = true;
  }
  UpdateToContent(a_call.server, player);
  LimitMissionsToToday(a_call.server.Now(), player);
  DailyMissions::Renew(a_call.server, player);
  GetStanding(a_call);  // starts the timer of the first defence crate
  Json record = Json::Object({{"$type", "QorvSim.Common.PlayerData, QVClient"}});
  for (const JsonMember& member : player.record.Members()) record.Set(member.name, member.value);
  record.Set("IsNew",
             player.isNew && player.record["IsNew"].AsBool().value_or(true));  // content may mark a record as not new
  Gifts::MarkIncluded(a_call.server, player, Player::Member(record, "Info"));
  player.isNew = false;
  player.record.Set("IsNew", false);
  return Json::Object({{"Obj", record}});
}

static Json GetServerTime(ServerCall& a_call) {
  return Json::Object({{"UTCNow", a_call.server.Now().ToText(DateTime::c_iso8601)}, {"ResetTimeHourOffset", 0}});
}

// A device that was replaced calls this before it loads the player again. The other one may still be sending batches.
static Json ResetBatchCounter(ServerCall& a_call) {
  if (!a_call.IsFromReplacedClient()) a_call.Caller().nextBatch = 0;
  return "";
}

// If another device has loaded the player since, this client's copy may be outdated, and it must reload the player.
static Json ProcessBatch(ServerCall& a_call) {
  Player& player = a_call.Caller();
  a_call.RequireCurrentClient();
  const Json batch = a_call.ReadJson("Batch");
  const int32_t number = batch["m_batchNumber"].AsInt().value_or(-1);
  if (player.nextBatch != c_anyNumber && number != player.nextBatch) {
    throw Refusal("ActionBatchFail", "Unexpected batch " + std::to_string(number) + ": " +
                                         std::to_string(player.nextBatch) + " is the next.");
  }
  Json results = Json::Array();
  std::optional<NewPrice> newPrice;
  try {
    try {
      for (const Json& action : batch["m_actions"].Items()) {
        results.Add(ServerActions::Apply({a_call.server, player, action}));
      }
    } catch (const NewPrice& refusal) {
      newPrice = refusal;
    }
    const PlayerGame readable(a_call.server, player);  // fails if the record has become unreadable
  } catch (const DatabaseError&) {
    throw;  // the client repeats the batch
  } catch (const std::exception& error) {
    throw Refusal("ActionBatchFail", error.what());
  }
  if (newPrice) throw *newPrice;
  player.nextBatch = number + 1;
  a_call.server.StoreValue(GameServer::c_lastBatch, player.cid, a_call.server.Milliseconds());
  return results;
}

// --- Public data ---

static Json GetTown(ServerCall& a_call) {
  return a_call.server.TownOf(a_call.server.RequirePlayer(a_call.Text("a_playerHandleID")));
}

// Returns the band of the defence rewards.
static int32_t RewardBandOf(const Player& a_player) {
  QSJsonReader reader(a_player.record["PvP"].ToText());
  return int32_t(SurvivalRewardManager::Get().GetSurvivalRewardBand(New<PvPData>(reader)->TotalStarAvg()));
}

static Json Summarize(const Player& a_player) {
  const Json& standing = a_player.record["PvP"];
  Json towers = Json::Array();
  for (const Json& tower : a_player.record["Town"]["m_towerSlots"].Items()) {
    if (tower.AsInt().value_or(0) > 0) towers.Add(tower);
  }
  const Json& army = standing["LastPvPArmy"];  // null before the first duel
  return Json::Object({{"LastVictoryAgainstName", standing["LastVictoryAgainstName"].AsText().value_or("")},
                       {"LastVictoryAgainstLevel", standing["LastVictoryAgainstLevel"].AsInt().value_or(0)},
                       {"LastPvPArmy", army.IsNull() ? a_player.record["Info"]["Army"]["m_occupantIDs"] : army},
                       {"CurrentTowers", towers},
                       {"TotalWins", standing["m_totalWins"].AsInt().value_or(0)},
                       {"ELO", standing["Shared"]["ELO"]},
                       {"TownLevel", a_player.Level()},
                       {"PvPRank", a_player.Band()},
                       {"VictoryPoints", standing["VictoryPoints"].AsInt().value_or(0)},
                       {"GuildID", a_player.GuildData()["CurrentGuildID"]},
                       {"TokenDonations", Gifts::CountDonated(a_player)},
                       {"RewardBand", RewardBandOf(a_player)}});
}

// Returns the summaries in the order of the ids; null for unknown players.
static Json GetSummaries(ServerCall& a_call) {
  Json summaries = Json::Array();
  const Json ids = a_call.ReadJson("PlayerIDs");
  const std::vector<Player> participants = EventCalendar(a_call.server).SimulatedParticipants();
  for (const Json& id : ids.Items()) {
    const auto participant = std::ranges::find(participants, id.AsText().value_or(""), &Player::handle);
    const Player* player =
        participant == participants.end() ? a_call.server.FindByHandle(id.AsText().value_or("")) : &*participant;
    summaries.Add(player ? Summarize(*player) : Json());
  }
  return summaries;
}

// Counts the weeks, one for each faction.
static Json GetWeeklyCounter(ServerCall&) {
  constexpr int32_t c_factions = 5;
  const auto counter = New<TimedCounter>(0, 7, c_factions);
  counter->CounterValue();  // updates the counter
  return PlayerGame::ToRecord(counter);
}

void AddPlayerCalls(GameServer::Calls& a_game) {
  a_game["PlayerDataStore/LoadPlayerData"] = &LoadPlayerData;
  a_game["PlayerDataStore/GetPlayerTownInfo"] = &GetTown;
  a_game["PlayerDataStore/GetPvPData"] = &GetStanding;
  a_game["PlayerSummary/GetPlayerSummaryInfo"] = &GetSummaries;
  a_game["WeeklyCounterLog/GetWeeklyCounter"] = &GetWeeklyCounter;
  a_game["DefaultAPI/GetServerTime"] = &GetServerTime;
  a_game["ServerActionProcess/ResetBatchCounter"] = &ResetBatchCounter;
  a_game["ServerActionProcess/ProcessBatch"] = &ProcessBatch;
}

// --- Actions ---

static Json StoreAnalytics(const ActionCall& a_call) {
  a_call.player.record.Set("Analytics", a_call.action["m_data"]);
  return {};
}
static Json MarkStoreAsViewed(const ActionCall& a_call) {
  a_call.player.At("PvP").Set("ViewedStoreSinceReset", true);
  return {};
}
static Json MarkCanRequestNotifications(const ActionCall& a_call) {
  a_call.player.At("Info").Set("m_canRequestPN", true);
  return {};
}

static void MarkNewspaperAsSeen(const ActionCall& a_call, PlayerGame& a_game) {
  const QorvTime seen(a_call.action["m_lastSeenTime"].AsNumber().value_or(0));
  a_game.Data().Info->SetNewspaperLastSeen(seen.AsDateTime());
}

static Json CountSurveyMap(const ActionCall& a_call) {
  Json& info = a_call.player.At("Info");
  info.Set("m_surveyMapsCompleted", info["m_surveyMapsCompleted"].AsInt().value_or(0) + 1);
  return {};
}
// The amount is defined in the client's settings.
static Json RewardSurvey(const ActionCall& a_call) {
  constexpr int32_t c_max = 1000;
  const Json& reward = a_call.action["ResourceData"];
  const int32_t amount = reward["m_amount"].AsInt().value_or(0);
  ActionCall::Check(amount >= 0 && amount <= c_max,
                    "The survey reward must be between 0 and " + std::to_string(c_max) + ".");
  PlayerGame game(a_call.server, a_call.player);
  game.Data().Info->IncrementResource(Enums::RTYPE(reward["m_type"].AsInt().value_or(0)), amount);
  game.Store();
  return {};
}

void AddPlayerChanges(ServerActions::Changes& a_changes) {
  a_changes["GrantSurveyReward"] = &RewardSurvey;
  a_changes["MarkCanRequestPNAction"] = &MarkCanRequestNotifications;
  a_changes["MarkStoreAsViewedAction"] = &MarkStoreAsViewed;
  a_changes["NewspaperLastSeenAction"] = &ServerActions::InGame<&MarkNewspaperAsSeen>;
  a_changes["StoreAnalyticsAction"] = &StoreAnalytics;
  a_changes["UpdateSurveyMapCount"] = &CountSurveyMap;
}

}  // namespace qorv
