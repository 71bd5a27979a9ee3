// Matchmaking and fights: selecting opponents, declaring, verifying and rewarding fights, and the defence log.
#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <set>

#include "foundation/files/Cipher.h"
#include "foundation/math/FixedValue.h"
#include "foundation/text/Numbers.h"
#include "serialization/json/SerializerBridge.h"
#include "server/CloseFriends.h"
#include "server/DailyMissions.h"
#include "server/Exhaustion.h"
#include "server/FightCheck.h"
#include "server/GameServer.h"
#include "server/Guild.h"
#include "server/Loot.h"
#include "server/Neighbours.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rewards/RewardCycleManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {
namespace {

// A victory always raises the rating, even against a much weaker opponent.
int32_t RatingChange(const Player& a_own, const Player& a_other, bool a_isWon) {
  const double chance = 1 / (1 + std::pow(10.0, (a_other.Trophies() - a_own.Trophies()) / 400.0));
  const auto change = static_cast<int32_t>(std::lround(32 * (a_isWon - chance)));
  return a_isWon ? std::max(change, 1) : std::min(change, -1);
}

// Neighbours also fight each other, which is simulated by moving their rating halfway back to its initial value.
void ChangeRating(Player& a_player, int32_t a_change) {
  const int32_t rating = a_player.Rating();
  const int32_t own = Neighbours::InitialRating(a_player).value_or(rating);
  a_player.At("PvP", "Shared").Set("ELO", (rating + own) / 2 + a_change);
  a_player.isChanged = true;
}

// --- Opponents ---

// Stores the latest opponents, the newest first.
void StoreOpponent(GameServer& a_server, const Player& a_player, const Player& a_target) {
  constexpr size_t c_kept = 3;
  const Json before = a_server.LoadValue("met", a_player.handle);
  Json met = Json::Array({a_target.handle});
  for (const Json& other : before.Items() | std::views::take(c_kept - 1)) met.Add(other);
  a_server.StoreValue("met", a_player.handle, met);
}

// A fight may be reported after other opponents were chosen, for example on another device of the player, which may
// also have loaded a later state of the same town.
void StoreTown(const ServerCall& a_call, const Player& a_target, const Json& a_town) {
  constexpr int32_t c_kept = 10;
  const std::string& player = a_call.Caller().handle;
  a_call.server.StoreValue("town", player + "/" + a_target.handle + "/" + a_call.Text("ClientID"), a_town);
  a_call.server.State().Execute(
      "delete from notes where kind = 'town' and id like ?1 and rowid not in "
      "(select rowid from notes where kind = 'town' and id like ?1 order by rowid desc limit ?2)",
      player + "/%", c_kept);
}

// Returns the town as the calling client has loaded it. After a restart, the client has another id; then returns the
// state that was loaded last. Returns null if the player has not loaded the town.
Json FindTown(const ServerCall& a_call, const Player& a_target) {
  const std::string& player = a_call.Caller().handle;
  const auto towns = a_call.server.State().Query(
      "select text from notes where kind = 'town' and id like ?1 || '%' "
      "order by id = ?1 || '/' || ?2 desc, rowid desc limit 1",
      player + "/" + a_target.handle, a_call.Text("ClientID"));
  if (!towns.empty()) return Json::Parse(towns[0].Text("text"));
  const Json last = a_call.server.LoadValue("town", player);  // older versions stored only the last town
  return last["owner"].AsText() == a_target.handle ? last["town"] : Json();
}

// Returns the town and stores its current state, which is needed when the fight is reported. Visits, which have no
// "HandleID", are not stored.
Json PrepareTarget(ServerCall& a_call, const Player& a_target) {
  const Player& player = a_call.Caller();
  if (&a_target == &player) throw Refusal("DataLoadFail", "Players cannot attack their own town.");
  const Json town = a_call.server.TownOf(a_target);
  if (a_call.Has("HandleID")) {
    StoreTown(a_call, a_target, town);
    StoreOpponent(a_call.server, player, a_target);
  }
  const auto data = New<PvPTargetData>();
  data->m_pvpTown = SerializerBridge::FromJson(Json::Object({{"Obj", town}}).ToText()).template GetObject<TownData>();
  data->m_targetInfo = New<PvPTarget>(a_target.handle);
  data->m_targetInfo->m_player = a_target.IsHuman() || Neighbours::Is(a_target);
  data->m_targetInfo->m_elo = a_target.Rating();
  data->m_targetInfo->m_pvpBand = a_target.Band();
  data->m_matchData = New<MatchMakingData>();
  data->m_matchData->m_attackerELO = player.Rating();
  data->m_matchData->m_defenderELO = a_target.Rating();
  const int32_t loss = RatingChange(player, a_target, false);
  data->m_matchData->m_potentialLoss = {loss, loss};
  return SerializerBridge::ToJson(data);
}

// Returns the player's friends and guild members.
std::set<std::string> FriendsAndGuildMembersOf(GameServer& a_server, const Player& a_player) {
  std::set<std::string> known;
  for (const DatabaseRow& row :
       a_server.State().Query("select whom from relations where kind = 'friend' and who = ?", a_player.handle)) {
    known.insert(row.Text("whom"));
  }
  if (const std::optional<Guild> guild = Guild::Of(a_server, a_player.handle)) {
    for (const JsonMember& member : guild->Members().Members()) known.insert(member.name);
  }
  return known;
}

// Chooses an opponent of the same or the nearest rank with a similar number of trophies. Avoids friends, guild members
// and recent opponents if there are others. Until the player has won three duels, his opponents are neighbours, whose
// towns are as strong as their trophies suggest.
Json GetRandomPvPTarget(ServerCall& a_call) {
  constexpr size_t c_maxChoice = 6;
  constexpr int32_t c_firstDuels = 3;
  const Player& player = a_call.Caller();
  std::vector<Player*> others = a_call.server.Players();
  const bool isSeedOnly = a_call.Text("ForceSeedTown") == "True";
  std::erase_if(others,
                [&](const Player* a_other) { return a_other == &player || (isSeedOnly && a_other->IsHuman()); });
  if (others.empty()) throw Refusal("DataLoadFail", "There are no opponents.");
  std::ranges::stable_sort(others, {}, [&](const Player* a_other) { return a_other->DistanceTo(player); });
  std::erase_if(others, [rank = others.front()->Band()](const Player* a_other) { return a_other->Band() != rank; });
  const auto avoid = [&](const auto& a_isUnwanted) {
    if (!std::ranges::all_of(others, a_isUnwanted)) std::erase_if(others, a_isUnwanted);
  };
  if (player.record["PvP"]["m_totalWins"].AsInt().value_or(0) < c_firstDuels) {
    avoid([](const Player* a_other) { return !Neighbours::Is(*a_other); });
  }
  const std::set<std::string> known = FriendsAndGuildMembersOf(a_call.server, player);
  avoid([&](const Player* a_other) { return known.contains(a_other->handle); });
  others.resize(std::min(others.size(), c_maxChoice));
  const Json recent = a_call.server.LoadValue("met", player.handle);
  for (const Json& met : recent.Items()) {
    avoid([&](const Player* a_other) { return met.AsText() == a_other->handle; });
  }
  return PrepareTarget(a_call, *others[a_call.server.Random() % others.size()]);
}

// Towns of the game are given by their number, players by their handle.
Json GetSpecificPvPTarget(ServerCall& a_call) {
  const Json target = a_call.ReadJson("a_target");
  const std::string id = target["m_id"].AsText().value_or("");
  Player* player = a_call.server.FindByHandle(id);
  size_t number = 0;
  if (!target["m_player"].AsBool().value_or(true) && TryParse(id, number)) {
    std::vector<Player*> towns = a_call.server.Players();
    std::erase_if(towns, [](const Player* a_other) { return a_other->IsHuman(); });
    if (!towns.empty()) player = towns[number % towns.size()];
  }
  if (!player) throw Refusal("DataLoadFail", "Unknown player or town " + id + ".");
  return PrepareTarget(a_call, *player);
}

// --- Fights ---

// Returns the level of a unit that the town lends to the attacker; 0: it does not lend this unit.
int32_t LentLevel(const ServerCall& a_call, const std::string& a_place, int32_t a_unit) {
  const TownDefinition place = TownDefinition::Load(a_call.server.Settings().content, a_place);
  const auto& units = place.Layout().m_lockedUnits;
  const auto found = std::ranges::find(units, a_unit, [](const auto& a_lent) { return a_lent->TemplateID; });
  return found == units.end() ? 0 : (*found)->Level;
}

// The declaration does not contain the place, so this is verified with the fight.
bool IsLentAnywhere(const ServerCall& a_call, int32_t a_unit) {
  return std::ranges::any_of(TownDefinition::Names(a_call.server.Settings().content),
                             [&](const std::string& a_place) { return LentLevel(a_call, a_place, a_unit) > 0; });
}

Json Declare(ServerCall& a_call) {
  const Json message = a_call.ReadJson("a_attackMessage");
  for (const Json& unit : message["ArmyTemplateList"].Items()) {
    const int32_t id = unit.AsInt().value_or(0);
    if (!a_call.Caller().Citizen(id) && !IsLentAnywhere(a_call, id)) {
      throw Refusal("InvalidArmy", "The player has no unit " + unit.ToText() + ".");
    }
  }
  // A client that runs over midnight must not count the fight for the missions of the previous day.
  return Json::Object({{"IsValid", true}, {"MissionSyncData", DailyMissions::Renew(a_call.server, a_call.Caller())}});
}

// Returns true if the player owns the army, or the town lends it. Players' towns lend no units.
bool HasArmy(const ServerCall& a_call, const Json& a_army, const std::string& a_place) {
  const Player& player = a_call.Caller();
  std::set<int32_t> seated;
  for (const Json& unit : a_army.Items()) {
    const int32_t id = unit["TID"].AsInt().value_or(0);
    const int32_t level = unit["LVL"].AsInt().value_or(0);
    const Json* owned = player.Citizen(id);
    if (!seated.insert(id).second) return false;
    if (owned && (*owned)["LVL"].AsInt().value_or(0) >= level) continue;
    const int32_t lent = a_place.empty() ? 0 : LentLevel(a_call, a_place, id);
    if (lent == 0 || lent < level) return false;
  }
  return true;
}

// Tutorials and the console can stop the timer or strengthen units, which recordings do not contain. The client's
// result of such a fight is accepted, except for duels.
FightCheck AcceptUnverified(const Json& a_record, const Json& a_town) {
  constexpr int32_t c_maxStars = 3;
  const int32_t stars = a_record["m_starsAwarded"].AsInt().value_or(0);
  if (!a_town.IsNull())
    return {BattleRecord::VerifyResult::Fail_InternalError, "The rules of a duel were changed by the client."};
  if (stars < 0 || stars > c_maxStars)
    return {BattleRecord::VerifyResult::Fail_StarsMismatch, "Invalid number of stars: " + std::to_string(stars) + "."};
  return {BattleRecord::VerifyResult::Passed, ""};
}

// Stores a rejected fight for the developer console, which can replay it. Includes the town as it was during the fight.
void StoreRejectedFight(ServerCall& a_call, const Json& a_record, const Json& a_town, const FightCheck& a_check) {
  const Player& player = a_call.Caller();
  const Player* defender = a_call.server.FindByHandle(a_call.ReadJson("Defender")["m_id"].AsText().value_or(""));
  Json record = Json::Object({{"$type", "QorvSim.Common.BattleRecordPvP, QVClient"}});
  for (const JsonMember& member : a_record.Members()) record.Set(member.name, member.value);
  record.Set("m_attackTime", a_call.server.Milliseconds());
  record.Set("m_attackerName", player.name);
  record.Set("m_defenderName", defender ? defender->name : "");
  record.Set("m_verified", static_cast<int32_t>(a_check.result));
  if (!record["m_replayData"].IsNull()) {
    Player::Member(record, "m_replayData").Set("m_initialTownStateJSON", Json::Object({{"Obj", a_town}}).ToText());
  }
  const std::string id = a_record["m_guid"].AsText().value_or("");
  const Json object =
      Json::Object({{"contextId", GameServer::c_badReplays},
                    {"objectId", id},
                    {"version", 0},
                    {"data", Json::Object({{"Obj", record}})},
                    {"updateTime", std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()))}});
  a_call.server.State().Execute("insert or replace into objects values (?, ?, ?, ?)", player.cid,
                                GameServer::c_badReplays, id, object.ToText());
}

FightCheck VerifyFight(ServerCall& a_call, const Json& a_record, const Json& a_town, const std::string& a_place) {
  const GameServer::Options& settings = a_call.server.Settings();
  FightCheck check{BattleRecord::VerifyResult::Fail_UnavailableUnit,
                   "The army contains units or levels that the player does not have."};
  if (a_record["m_replayData"]["m_adj"].AsBool().value_or(false)) {
    check = AcceptUnverified(a_record, a_town);
  } else if (HasArmy(a_call, a_record["m_replayData"]["m_army"], a_place)) {
    check = FightCheck::RunInChildProcess(settings.content, settings.folder, a_record, a_town);
  }
  if (check.result != BattleRecord::VerifyResult::Passed) {
    a_call.server.Log("fight rejected: " + check.reason);
    if (!a_town.IsNull()) StoreRejectedFight(a_call, a_record, a_town, check);
  }
  return check;
}

// After a lost response, the client reports the fight again with the same id.
template <Json (*Fight)(ServerCall&, const Json&)>
Json RegisterOnce(ServerCall& a_call) {
  constexpr size_t c_maxLength = 1 << 20;  // bytes; the defender's client loads all his reports every two minutes
  if (a_call.Text("BattleData").size() > c_maxLength) throw Refusal("BadParameters", "The record is too long.");
  const Json record = a_call.ReadJson("BattleData");
  return a_call.RunOnce("fight", record["m_guid"].AsText().value_or(""), [&] { return Fight(a_call, record); });
}

Json ResultOf(const Json& a_record, const FightCheck& a_check, bool a_isWon, const Ref<LootTableRewards>& a_rewards) {
  return Json::Object({{"m_rewards", PlayerGame::ToRecord(a_rewards)},
                       {"m_won", a_isWon},
                       {"m_percentDamage", a_record["m_damageDone"]},
                       {"m_energyUsed", a_record["m_energyUsed"]},
                       {"m_verificationResult", static_cast<int32_t>(a_check.result)}});
}

// Returns when the fight ended. Its result may arrive much later, but counts for the live events of that time.
DateTime EndOf(const ServerCall& a_call, const Json& a_record) {
  constexpr double c_second = 1000;
  const std::string duration = a_record["m_replayData"]["m_combatDuration"].AsText().value_or("");
  std::optional<double> end = a_record["m_attackTime"].AsNumber();
  if (end) *end += FixedValue::FromHex(duration).ToFloat() * c_second;
  return a_call.server.LimitTime(a_call.Caller(), end);
}

// --- Points of interest ---

// Returns the safes for all stars above the best earlier result. Meteor safes are opened at once. So are all others if
// the locksmith is full, because most can be won only once. The last free place is only used for safes that need time
// to unlock: the next duel would bring no safe without it.
Ref<LootTableRewards> RewardPoint(PlayerGame& a_game, const MapPOITemplate& a_point, int32_t a_before,
                                  int32_t a_stars) {
  auto rewards = New<LootTableRewards>();
  const Locksmith& locksmith = *a_game.Data().Info->Locksmith;
  int32_t room = locksmith.MaxCapacity() - locksmith.SafeCount();
  for (int32_t level = a_before + 1; level <= a_stars; ++level) {
    const MapPOITemplate::RewardIds* safes = a_point.GetLootRewardsForStarlevel(level);
    for (const int32_t id : safes ? *safes : MapPOITemplate::RewardIds()) {
      const SafeTemplate* safe = SafeManager::Find(id);
      if (!safe) continue;
      const auto stored = New<SafeData>(*safe, a_game.Data().PvP->CurrentBandID());
      const int32_t reserved = stored->AmountsTemplate()->m_unlockTime < 1 ? 1 : 0;
      if (safe->IsMeteorSafe() || room <= reserved) {
        rewards->Rewards.push_back(Loot::Open(a_game, id));
        CrateData::TellOpened(safe, MissionLootData::LootType::CRATE, CrateStorageLocation::None, ToldTo::Both);
      } else {
        rewards->Rewards.push_back(New<SafeReward>(id));
        --room;
      }
    }
  }
  return rewards;
}

// Sends the same mission events as the client.
void SendFightEvents(const Json& a_record, const Ref<MissionCombatEndedData>& a_end) {
  TellMissions({a_end}, ToldTo::Both);
  const auto energy = New<MissionCombatEnergyData>();
  energy->Amount = a_record["m_energyUsed"].AsInt().value_or(0);
  if (energy->Amount > 0) TellMissions({energy, TownOfPlayer()}, ToldTo::Missions);
}

// Returns the units that were deployed.
Json DeployedUnits(const Json& a_recording) {
  std::set<int32_t> units;
  for (const Json& sent : a_recording["m_deployRecords"].Items()) {
    const int32_t seat = sent["I"].AsInt().value_or(-1);
    if (seat >= 0) units.insert(a_recording["m_army"][static_cast<size_t>(seat)]["TID"].AsInt().value_or(0));
  }
  return Json::Array({units.begin(), units.end()});
}

// The result of a meteor also counts for the points that it has covered.
void ApplyToCoveredPoints(const PlayerGame& a_game, const MapPOITemplate& a_meteor, int32_t a_stars, int32_t a_time,
                          bool a_isWon) {
  for (const auto& kind : WorldMapManager::Get().GetPOIsForNode(a_meteor.m_regionID, a_meteor.m_poiNode)) {
    MapPOIData* point = kind->IsPeriodicPOI() ? nullptr : a_game.Point(kind->m_templateID);
    if (!point || point->HighestRewardCollected() >= a_stars) continue;
    point->SetHighestRewardCollected(a_stars);
    point->UpdateBestTimeRemaining(a_time);
    TellMissions({New<MissionCombatEndedData>(a_stars, 0, Location::LOCATIONTYPE::SUPPLYRUN, kind->m_debugName,
                                              kind->m_templateID, a_isWon, kind->m_regionID)},
                 ToldTo::Both);
  }
}

// Removes a meteor that can be won only once. The client also reports the victory by an action, which has no effect
// afterwards, but may get lost. If several victories were allowed, this one would be counted twice.
void RemoveMeteor(const PlayerGame& a_game, const MapPOITemplate& a_meteor) {
  const auto* kind = WorldMapManager::Get().GetPeriodicControllerForPOI(a_meteor.m_templateID);
  if (!kind || kind->m_maxVictoryCount != 1) return;
  a_game.Data().Challenges->m_limitedTimePOIData->UpdatePeriodicPOICompletionState(*kind, a_meteor.m_templateID, true);
}

int32_t StarsToWin(const ServerCall& a_call, const std::string& a_place) {
  return TownDefinition::Load(a_call.server.Settings().content, a_place).Layout().MinStarsForVictory();
}

Json FightPoint(ServerCall& a_call, const Json& a_record) {
  Player& player = a_call.Caller();
  const MapPOITemplate* point = WorldMapManager::Get().GetPOITemplate(a_record["m_poiTemplateID"].AsInt().value_or(0));
  if (!point) throw Refusal("POILoadFail", "Unknown point of interest.");
  const FightCheck check = VerifyFight(a_call, a_record, Json(), point->m_poiLocation);
  const bool isPassed = check.result == BattleRecord::VerifyResult::Passed;
  const int32_t stars = isPassed ? a_record["m_starsAwarded"].AsInt().value_or(0) : 0;
  const bool isWon = isPassed && stars >= StarsToWin(a_call, point->m_poiLocation);
  const DateTime end = EndOf(a_call, a_record);
  Ref<LootTableRewards> rewards = New<LootTableRewards>();
  Json exhaustion;
  if (isPassed && point->m_exhaustionTemplateID > 0) {
    exhaustion = Exhaustion::Apply(a_call.server, player, point->m_exhaustionTemplateID,
                                   DeployedUnits(a_record["m_replayData"]), end);
  }
  PlayerGame game(a_call.server, player, end);
  MapPOIData* state = game.Point(point->m_templateID);
  if (!state) throw Refusal("POILoadFail", "The region of the point is locked.");
  if (isPassed) {
    const int32_t before = std::max(state->HighestRewardCollected(), 0);
    const int32_t time = std::max(a_record["m_newTimeRemaining"].AsInt().value_or(0), 0);
    state->SetIsUnlocked(true);
    state->SetHighestRewardCollected(std::max(before, stars));
    state->UpdateBestTimeRemaining(time);
    if (point->IsPeriodicPOI()) ApplyToCoveredPoints(game, *point, stars, time, isWon);
    rewards = RewardPoint(game, *point, point->m_isFarmable ? 0 : before, stars);
    Loot::Grant(game, *rewards);
    if (isWon) CloseFriends::AddVictory(a_call.server, player.handle);
    if (isWon) RemoveMeteor(game, *point);
    SendFightEvents(a_record, New<MissionCombatEndedData>(stars, stars - before, Location::LOCATIONTYPE::SUPPLYRUN, "",
                                                          point->m_templateID, isWon, point->m_regionID));
    game.Store();
    WeeklySafe::AddStars(a_call.server, player.handle, point->m_isFarmable ? stars : std::max(stars - before, 0));
  }
  Json response = ResultOf(a_record, check, isWon, rewards);
  response.Set("m_highestCollectedReward", state->HighestRewardCollected());
  response.Set("m_exhaustionData", exhaustion);
  return response;
}

// --- Points of live events ---

// A fight that began in time counts until the event is removed.
Json FightEventPoint(ServerCall& a_call, const Json& a_record) {
  const MapPOITemplate* kind = WorldMapManager::Get().GetPOITemplate(a_record["m_poiTemplateID"].AsInt().value_or(0));
  if (!kind) throw Refusal("POILoadFail", "Unknown point of interest.");
  const FightCheck check = VerifyFight(a_call, a_record, Json(), kind->m_poiLocation);
  const Json& event = a_record["m_identifier"];
  const int32_t mapID = a_record["m_mapComponentID"].AsInt().value_or(0);
  PlayerGame game(a_call.server, a_call.Caller(), EndOf(a_call, a_record));
  const auto* map = game.Data().QorvEventData->m_activeMapContainer.Find(game.EventIn(event), mapID);
  MapPOIData* point = map ? map->LookupPOIByID(kind->m_templateID) : nullptr;
  const bool isOpen = point && point->MeetsUnlockRequirements();
  const bool isPassed = isOpen && check.result == BattleRecord::VerifyResult::Passed;
  const int32_t stars = isPassed ? a_record["m_starsAwarded"].AsInt().value_or(0) : 0;
  const bool isWon = isPassed && stars >= StarsToWin(a_call, kind->m_poiLocation);
  Ref<LootTableRewards> rewards = New<LootTableRewards>();
  if (isPassed) {
    const int32_t before = std::max(point->HighestRewardCollected(), 0);
    rewards = RewardPoint(game, *kind, before, stars);
    point->SetHighestRewardCollected(std::max(before, stars));
    Loot::Grant(game, *rewards);
    SendFightEvents(a_record, New<MissionCombatEndedData>(stars, stars - before, Location::LOCATIONTYPE::EVENT, "",
                                                          kind->m_templateID, isWon, kind->m_regionID));
    game.Store();
    if (isWon) CloseFriends::AddVictory(a_call.server, a_call.Caller().handle);
  }
  Json response = ResultOf(a_record, check, isWon, rewards);
  response.Set("m_highestCollectedReward", point ? point->HighestRewardCollected() : 0);
  response.Set("m_identifier", event);
  response.Set("m_mapComponentID", mapID);
  return response;
}

// --- Quests of citizens ---

// Each quest is rewarded once. The client adds all rewards except safes.
Json FightQuest(ServerCall& a_call, const Json& a_record) {
  Player& player = a_call.Caller();
  const QuestTemplate* quest = QuestManager::Get().GetQuestTemplate(a_record["m_questTemplateID"].AsInt().value_or(0));
  if (!quest) throw Refusal("POILoadFail", "Unknown quest.");
  const FightCheck check = VerifyFight(a_call, a_record, Json(), quest->POI);
  const bool isPassed = check.result == BattleRecord::VerifyResult::Passed;
  const int32_t stars = isPassed ? a_record["m_starsAwarded"].AsInt().value_or(0) : 0;
  const bool isWon = stars >= StarsToWin(a_call, quest->POI);
  const auto rewards = New<LootTableRewards>();
  if (isPassed) {
    PlayerGame game(a_call.server, player, EndOf(a_call, a_record));
    if (isWon && !game.Data().Challenges->HasCompletedQuest(quest->TemplateID)) {
      game.Game()->Player->MarkQuestComplete(*quest);
      player.At("Challenges", "m_completedQuests").Add(quest->TemplateID);
      if (quest->RewardType == QuestTemplate::QuestRewardType::SAFE) {
        rewards->Rewards.push_back(New<SafeReward>(quest->Reward));
      }
    }
    CitizenData* citizen = isWon ? game.Data().Town->GetCitizenDataByID(quest->CitizenID) : nullptr;
    if (citizen) citizen->FindNextQuest(*game.Game());
    Loot::Grant(game, *rewards);
    SendFightEvents(a_record, New<MissionCombatEndedData>(stars, -1, Location::LOCATIONTYPE::QUEST, "",
                                                          quest->TemplateID, isWon, -1));
    game.Store();
    if (isWon) CloseFriends::AddVictory(a_call.server, player.handle);
  }
  return ResultOf(a_record, check, isWon, rewards);
}

Json FightQuestOrPoint(ServerCall& a_call, const Json& a_record) {
  return a_record.Find("m_questTemplateID") ? FightQuest(a_call, a_record) : FightPoint(a_call, a_record);
}

// --- Duels ---

// With one point more than the rank band requires, the player enters the next band.
void GainPoint(PvPData& a_standing) {
  constexpr int32_t c_highestBand = 10;
  const int32_t band = a_standing.CurrentBandID();
  const PvPBandTemplate* kind = PvPRankManager::Get().GetPvPBand(band);
  const int32_t needed = kind ? kind->VictoryPointsNeeded : 0;
  if (++a_standing.VictoryPoints <= needed) return;
  if (band >= c_highestBand) {
    a_standing.VictoryPoints = needed;
    return;
  }
  a_standing.SetCurrentBandID(band + 1);
  a_standing.VictoryPoints = 1;
}
// Without points left, the player falls to the band below, which the client announces before a retreat. The first bands
// cannot be lost.
void LosePoint(PvPData& a_standing) {
  constexpr int32_t c_firstToLose = 3;
  const int32_t band = a_standing.CurrentBandID();
  const PvPBandTemplate* kind = PvPRankManager::Get().GetPvPBand(band);
  if (a_standing.VictoryPoints == 0 && band >= c_firstToLose) {
    const PvPBandTemplate* below = PvPRankManager::Get().GetPvPBand(band - 1);
    a_standing.SetCurrentBandID(band - 1);
    a_standing.VictoryPoints = below ? below->VictoryPointsNeeded : 0;
  }
  a_standing.VictoryPoints = std::max(a_standing.VictoryPoints - (kind ? kind->PipsLost : 1), 0);
}

void ChangeStanding(PvPData& a_standing, bool a_isWon, int32_t a_stars, int32_t a_ratingChange) {
  constexpr int32_t c_maxRecords = 10, c_maxStreak = 99;
  a_standing.Shared->ELO += a_ratingChange;
  a_standing.UpdateAttackRecord(a_isWon, c_maxRecords, c_maxStreak, a_stars, a_ratingChange);
  a_isWon ? GainPoint(a_standing) : LosePoint(a_standing);
}

// The first fight is not a duel, but its point begins the player's rank, and missions count it.
void AddFirstPoint(const ActionCall& a_call, PlayerGame& a_game) {
  PvPData& standing = *a_game.Data().PvP;
  if (!a_call.Bool("m_win") || standing.CurrentBandID() != 0 || standing.VictoryPoints != 0) return;
  GainPoint(standing);
  TellMissions({New<MissionCombatEndedData>(1, -1, Location::LOCATIONTYPE::TUTORIAL, "", 0, true, -1)}, ToldTo::Both);
}

// Updates the data that other players see.
void StoreLastDuel(PvPData& a_standing, const Json& a_record, const Player* a_beaten) {
  std::vector<int32_t> army;
  for (const Json& unit : a_record["m_replayData"]["m_army"].Items()) army.push_back(unit["TID"].AsInt().value_or(0));
  if (!army.empty()) a_standing.LastPvPArmy = army;
  if (!a_beaten) return;
  a_standing.LastVictoryAgainstName = a_beaten->name;
  a_standing.LastVictoryAgainstLevel = a_beaten->Level();
}

// Used by the developer console.
Json AddVictoryPoints(ServerCall& a_call) {
  const int32_t amount = std::clamp(a_call.Int("amount"), -1000, 1000);
  PlayerGame game(a_call.server, a_call.Caller());
  for (int32_t i = 0; i < std::abs(amount); ++i) (amount > 0 ? GainPoint : LosePoint)(*game.Data().PvP);
  game.Store();
  return a_call.Caller().record["PvP"];
}

Ref<LootTableRewards> RewardVictory(ServerCall& a_call, PlayerGame& a_game, int32_t a_stars) {
  auto rewards = New<LootTableRewards>();
  const int32_t gold = SafeManager::Get().GetCombatReward(a_game.Town().TownLevel(), a_stars);
  if (gold > 0) rewards->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, gold));
  const int32_t places = RewardCycleManager::Get().GetMaxValue();
  if (places < 1) return rewards;
  const auto place = static_cast<int32_t>(a_call.server.Random() % static_cast<uint32_t>(places));
  const RewardCycleEntry* entry = RewardCycleManager::Get().GetEntry(place);
  if (entry && entry->IDType == RewardIDType::SAFE) rewards->Rewards.push_back(New<SafeReward>(entry->RewardID));
  return rewards;
}

bool IsVictory(int32_t a_stars) {
  return a_stars >= CombatRulesManager::Get().GetGenericRules()->m_minStarsForVictory;
}

constexpr int32_t c_storedReports = 20;  // per player

// Adds the attack to the defender's log. Deletes older ones, because each contains a recording and a whole town.
void AddReport(GameServer& a_server, const Player& a_attacker, Player& a_defender, const Json& a_record,
               const Json& a_town, int32_t a_ratingChange) {
  Json record = a_record;
  record.Set("m_attackTime", a_server.Milliseconds());
  record.Set("m_attackerHandleID", a_attacker.handle);
  record.Set("m_attackerName", a_attacker.name);
  record.Set("m_attackerLevel", a_attacker.Level());
  record.Set("m_attackerELO", a_attacker.Rating());
  record.Set("m_attackerBand", a_attacker.Band());
  record.Set("m_defenderELOChange", a_ratingChange);
  if (!record["m_replayData"].IsNull()) {
    Player::Member(record, "m_replayData").Set("m_initialTownStateJSON", Json::Object({{"Obj", a_town}}).ToText());
  }
  a_server.State().Execute("insert into reports (handle, record) values (?, ?)", a_defender.handle, record.ToText());
  // Reports of simulated players are only read by the developer console.
  a_server.State().Execute(
      "delete from reports where handle = ?1 and id not in "
      "(select id from reports where handle = ?1 order by id desc limit ?2)",
      a_defender.handle, a_defender.IsHuman() ? c_storedReports : 1);
  ChangeRating(a_defender, a_ratingChange);
  Json& rating = a_defender.At("PvP", "Shared");
  const int32_t stars = a_record["m_starsAwarded"].AsInt().value_or(0);
  const auto increment = [&rating](const char* a_count) {
    rating.Set(a_count, rating[a_count].AsInt().value_or(0) + 1);
  };
  increment("TotalDefensesSinceLastCrate");
  if (!IsVictory(stars)) increment("DefenseSuccessSinceLastCrate");
  constexpr size_t c_counted = 10;
  Json& kept = Player::Member(rating, "PreviousDefenses");  // the stars that the defence kept
  kept.Add(3 - stars);
  const auto all = kept.Items();
  if (all.size() > c_counted) kept = Json::Array(std::vector<Json>(all.end() - c_counted, all.end()));
  a_defender.isChanged = true;
}

Json FightPlayer(ServerCall& a_call, const Json& a_record) {
  Player& player = a_call.Caller();
  Player* defender = a_call.server.FindByHandle(a_call.ReadJson("Defender")["m_id"].AsText().value_or(""));
  const Json attacked = defender ? FindTown(a_call, *defender) : Json();
  if (attacked.IsNull()) throw Refusal("BattleUpdateFail", "The player has not loaded the town of this defender.");
  const int32_t stars = a_record["m_starsAwarded"].AsInt().value_or(0);
  // An interrupted fight has no recording and counts as lost.
  const bool isInterrupted = a_record["m_replayData"].IsNull() && stars == 0;
  const FightCheck check =
      isInterrupted ? FightCheck{BattleRecord::VerifyResult::Passed, ""} : VerifyFight(a_call, a_record, attacked, "");
  const bool isPassed = check.result == BattleRecord::VerifyResult::Passed;
  const bool isWon = isPassed && IsVictory(stars);
  auto rewards = New<LootTableRewards>();
  Json response;
  int32_t change = 0;
  if (isPassed) {
    change = RatingChange(player, *defender, isWon);
    PlayerGame game(a_call.server, player, EndOf(a_call, a_record));
    PvPData& standing = *game.Data().PvP;
    const int32_t band = standing.CurrentBandID();
    const int32_t points = standing.VictoryPoints;
    if (isWon) rewards = RewardVictory(a_call, game, stars);
    response = ResultOf(a_record, check, isWon, rewards);
    Loot::Grant(game, *rewards);
    ChangeStanding(standing, isWon, stars, change);
    StoreLastDuel(standing, a_record, isWon ? defender : nullptr);
    if (isWon) CloseFriends::AddVictory(a_call.server, player.handle);
    SendFightEvents(a_record,
                    New<MissionCombatEndedData>(stars, -1, Location::LOCATIONTYPE::PVPTOWNS, "", 0, isWon, -1));
    game.Store();
    WeeklySafe::AddStars(a_call.server, player.handle, stars);
    const bool isOtherBand = standing.CurrentBandID() != band;
    response.Set("m_bandChanged", isOtherBand);
    // The points restart in another band, so only the direction is reported.
    response.Set("m_attackerVPChange", isOtherBand ? (isWon ? 1 : -1) : standing.VictoryPoints - points);
    AddReport(a_call.server, player, *defender, a_record, attacked, -change);
  } else {
    response = ResultOf(a_record, check, false, rewards);
  }
  response.Set("m_newRankData", player.record["PvP"]);
  response.Set("m_attackerELOChange", change);
  response.Set("m_defenderELOChange", -change);
  return response;
}

// --- Defence log ---

Json GetBattleRecords(ServerCall& a_call) {
  return Json::Object({{"m_latestScore", a_call.Caller().record["PvP"]},
                       {"m_battleRecords", a_call.server.ReportsOf(a_call.Caller())}});
}

Json DismissBattleRecord(ServerCall& a_call) {
  a_call.server.State().Execute("delete from reports where handle = ? and id = ?", a_call.Caller().handle,
                                a_call.Int("ReportID"));
  return "";
}

template <const char* Mark>
Json MarkReports(ServerCall& a_call) {
  Database& state = a_call.server.State();
  for (const DatabaseRow& row :
       state.Query("select id, record from reports where handle = ?", a_call.Caller().handle)) {
    if (a_call.Has("ReportID") && row.Integer("id") != a_call.Int("ReportID")) continue;
    Json record = Json::Parse(row.Text("record"));
    if (record[Mark].AsBool().value_or(false)) continue;
    record.Set(Mark, true);
    state.Execute("update reports set record = ? where id = ?", record.ToText(), row.Integer("id"));
  }
  return "";
}
constexpr char c_watched[] = "m_hasBeenWatched";
constexpr char c_viewed[] = "m_hasBeenViewed";
constexpr char c_revenged[] = "m_revengeTaken";

// Counts the units killed by the defence. Until the player has seen the reports, his client counts them at each start.
Json MarkReportsViewed(ServerCall& a_call) {
  const auto kills = New<MissionDefenseFragData>();
  for (const DatabaseRow& row :
       a_call.server.State().Query("select record from reports where handle = ?", a_call.Caller().handle)) {
    const Json record = Json::Parse(row.Text("record"));
    if (record[c_viewed].AsBool().value_or(false)) continue;
    for (const Json& killed : record["m_citizensKilled"].Items()) kills->Amount += killed.AsInt().value_or(0);
  }
  if (kills->Amount > 0) {
    PlayerGame game(a_call.server, a_call.Caller());
    TellMissions({kills}, ToldTo::Missions);
    game.Store();
  }
  return MarkReports<c_viewed>(a_call);
}

}  // namespace

Json GameServer::ReportsOf(const Player& a_player) {
  Json records = Json::Array();
  for (const DatabaseRow& row :
       m_state.Query("select id, record from reports where handle = ? order by id desc limit ?", a_player.handle,
                     c_storedReports)) {
    Json record = Json::Parse(row.Text("record"));
    record.Set("m_id", row.Integer("id"));
    records.Add(std::move(record));
  }
  return records;
}

// Every second attack has a note: either one of the game's messages, by its number, or a free text.
static std::string ChatNote(const Json& a_record, int32_t a_count, bool a_isWon) {
  if (a_count % 2 == 0) return "";
  const std::string head = "$LogID=" + a_record["m_guid"].AsText().value_or("") + "$$";
  if (a_count % 4 == 1) return head + "MessageID=" + (a_isWon ? "2" : "6") + "$p";
  return head + "unfiltered=" + (a_isWon ? "I only came for the soup." : "Your gate has bitten me.") + "$p";
}

// Adjusts the attacker to the defender so that about half of the attacks succeed: the more the town was defeated, the
// longer the pause between two units. After many successful defences, the attacker plans his attack.
static int32_t AttackerPause(const Player& a_defender) {
  constexpr int32_t c_first = 500, c_step = 100, c_longest = 1500;  // ticks
  int32_t pause = c_first;
  for (const Json& kept : a_defender.record["PvP"]["Shared"]["PreviousDefenses"].Items()) {
    pause -= c_step * (2 * kept.AsInt().value_or(0) - 3);  // of three stars
  }
  return std::clamp(pause, 0, c_longest);
}

// Updates the data that other players see.
static void StoreLastVictory(Player& a_winner, const Player& a_beaten) {
  Json& standing = a_winner.At("PvP");
  standing.Set("m_totalWins", standing["m_totalWins"].AsInt().value_or(0) + 1);
  standing.Set("LastVictoryAgainstName", a_beaten.name);
  standing.Set("LastVictoryAgainstLevel", a_beaten.Level());
  a_winner.isChanged = true;
}

void GameServer::SimulateAttack(Player& a_attacker, Player& a_defender) {
  const Json town = TownOf(a_defender);
  const auto exists = [](const Json& a_unit) {  // false if an update has removed the unit
    return UnitManager::Get().FindUnit(a_unit["TID"].AsInt().value_or(0)) != nullptr;
  };
  Json units = Json::Array();
  const Json& army = a_attacker.record["Info"]["Army"]["m_occupantIDs"];
  for (const Json& unit : army.Items()) {
    const Json* citizen = a_attacker.Citizen(unit.AsInt().value_or(0));
    if (citizen && exists(*citizen)) units.Add(*citizen);
  }
  if (units.Items().empty()) {  // without an army, the player's first units attack
    const Json& citizens = a_attacker.record["Town"]["AllCitizens"];
    const size_t count = std::max<size_t>(army.Items().size(), 1);
    for (const Json& citizen : citizens.Items() | std::views::filter(exists) | std::views::take(count)) {
      units.Add(citizen);
    }
  }
  Json record = FightCheck::SimulateAttack(m_options.content, m_options.folder, units, town, AttackerPause(a_defender),
                                           static_cast<int32_t>(Random() >> 1));
  if (record.IsNull()) throw Refusal("BattleUpdateFail", "The simulated attack has failed.");
  record.Set("m_guid", Cipher::NewGuid());
  record.Set("m_clientVersion", ClientVersion());  // other clients would calculate a different fight
  const bool isWon = IsVictory(record["m_starsAwarded"].AsInt().value_or(0));
  const int32_t change = RatingChange(a_defender, a_attacker, !isWon);
  AddReport(*this, a_attacker, a_defender, record, town, change);
  ChangeRating(a_attacker, -change);
  if (isWon) StoreLastVictory(a_attacker, a_defender);
  const int32_t count = LoadValue("attacks", a_defender.handle).AsInt().value_or(0) + 1;
  StoreValue("attacks", a_defender.handle, count);
  const std::string note = ChatNote(record, count, isWon);
  if (!note.empty())
    AddChatMessage({.channel = "", .receiver = a_defender.handle, .author = a_attacker.handle, .text = note});
}

void AddFightChanges(ServerActions::Changes& a_changes) {
  a_changes["UpdatePlayerPvPRecordAction"] = &ServerActions::InGame<&AddFirstPoint>;
}

void AddFightCalls(GameServer::Calls& a_game) {
  a_game["Matchmaker/GetRandomPvPTarget"] = &GetRandomPvPTarget;
  a_game["Matchmaker/GetSpecificPvPTarget"] = &GetSpecificPvPTarget;
  a_game["AttackLedger/CSRAddVP"] = &AddVictoryPoints;
  a_game["AttackLedger/DeclarePvEAttack"] = &Declare;
  a_game["AttackLedger/DeclarePvPAttack"] = &Declare;
  a_game["AttackLedger/RegisterEventPvEBattle"] = &RegisterOnce<&FightEventPoint>;
  a_game["AttackLedger/RegisterPvEBattle"] = &RegisterOnce<&FightQuestOrPoint>;
  a_game["AttackLedger/RegisterPvPBattle"] = &RegisterOnce<&FightPlayer>;
  a_game["AttackLedger/GetBattleRecords"] = &GetBattleRecords;
  a_game["AttackLedger/DismissBattleRecord"] = &DismissBattleRecord;
  a_game["AttackLedger/MarkBattleRecordWatched"] = &MarkReports<c_watched>;
  a_game["AttackLedger/MarkAllBattleRecordsViewed"] = &MarkReportsViewed;
  a_game["AttackLedger/LogRevengeTaken"] = &MarkReports<c_revenged>;
}

}  // namespace qorv
