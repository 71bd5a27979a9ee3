// The ledger of attacks: fights are declared, come back with their recording, are fought again, and paid.
#include "battle/PlayerRecord.h"
#include "serialization/json/SerializerBridge.h"
#include "server/FightCheck.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

static Json Declare(ServerCall& a_call) {
  const Json message = a_call.Record("a_attackMessage");
  for (const Json& unit : message["ArmyTemplateList"].Items()) {
    if (!a_call.Caller().Citizen(unit.AsInt().value_or(0))) {
      throw Refusal("InvalidArmy", "The player has no unit " + unit.ToText() + ".");
    }
  }
  return Json::Object({{"IsValid", true}, {"MissionSyncData", nullptr}});
}

// With no more than the player owns.
static bool OwnsArmy(Player& a_player, const Json& a_army) {
  for (const Json& unit : a_army.Items()) {
    const Json* owned = a_player.Citizen(unit["TID"].AsInt().value_or(0));
    if (!owned || (*owned)["LVL"].AsInt() < unit["LVL"].AsInt()) return false;
  }
  return true;
}

static Json& PointOf(Player& a_player, const MapPOITemplate& a_point) {
  Json& regions = a_player.At("MapData", "RegionsData");
  Json* region = Player::Find(regions, a_point.m_regionID);
  if (!region) throw Refusal("POILoadFail", "The region is closed.");
  Json& points = Player::Member(*region, "POI");
  if (Json* point = Player::Find(points, a_point.m_templateID)) return *point;
  points.Add(Json::Object({{"TID", a_point.m_templateID}, {"FLG", 1}, {"RWD", 0}, {"TIM", 0}}));
  return *Player::Find(points, a_point.m_templateID);
}

// The safes of all star levels that are reached for the first time.
static Ref<LootTableRewards> PayForPoint(ServerCall& a_call, const Json& a_record) {
  auto rewards = New<LootTableRewards>();
  const MapPOITemplate* point =
      WorldMapManager::Instance()->GetPOITemplate(a_record["m_poiTemplateID"].AsInt().value_or(0));
  if (!point) return rewards;
  const int32_t stars = a_record["m_starsAwarded"].AsInt().value_or(0);
  Json& state = PointOf(a_call.Caller(), *point);
  const int32_t before = state["RWD"].AsInt().value_or(0);
  for (int32_t level = before + 1; level <= stars; ++level) {
    const MapPOITemplate::RewardIds* safes = point->GetLootRewardsForStarlevel(level);
    for (const int32_t safe : safes ? *safes : MapPOITemplate::RewardIds()) {
      if (safe > 0) rewards->Rewards.push_back(New<SafeReward>(safe));
    }
  }
  state.Set("RWD", std::max(before, stars));
  state.Set("TIM", std::max(state["TIM"].AsInt().value_or(0), a_record["m_newTimeRemaining"].AsInt().value_or(0)));
  PlayerGame game(a_call.server, a_call.Caller());
  Loot::Grant(game, *rewards);
  game.Store();
  return rewards;
}

static Json ToJson(const Ref<LootTableRewards>& a_rewards) {
  return Json::Parse(SerializerBridge::ToJson(a_rewards))["Obj"];
}

static Json RegisterPvE(ServerCall& a_call) {
  Player& player = a_call.Caller();
  const Json data = a_call.Record("BattleData");
  const Json& record = data["Obj"];
  const std::string guid = record["m_guid"].AsText().value_or("");
  Database& state = a_call.server.State();
  const auto known = state.Query("select answer from answers where call = 'fight' and id = ?", guid);
  if (!known.empty()) return Json::Parse(known[0].Text("answer"));

  const GameServer::Options& settings = a_call.server.Settings();
  FightCheck check{BattleRecord::VerifyResult::Fail_UnavailableUnit, "The player has no such army."};
  if (OwnsArmy(player, record["m_replayData"]["m_army"])) {
    check = FightCheck::RunApart(settings.content, settings.folder, data, Json());
  }
  const bool isPassed = check.verdict == BattleRecord::VerifyResult::Passed;
  if (!isPassed) a_call.server.Log("fight not paid: " + check.reason);
  const int32_t stars = record["m_starsAwarded"].AsInt().value_or(0);
  const Ref<LootTableRewards> rewards = isPassed ? PayForPoint(a_call, record) : New<LootTableRewards>();
  const Json answer = Json::Object({{"m_rewards", ToJson(rewards)},
                                    {"m_won", isPassed && stars > 0},
                                    {"m_percentDamage", record["m_damageDone"]},
                                    {"m_energyUsed", record["m_energyUsed"]},
                                    {"m_verificationResult", static_cast<int32_t>(check.verdict)},
                                    {"m_highestCollectedReward", isPassed ? stars : 0},
                                    {"m_exhaustionData", nullptr}});
  state.Execute("insert into answers values ('fight', ?, ?)", guid, answer.ToText());
  return answer;
}

static Json GetBattleRecords(ServerCall&) {
  return Json::Object({{"m_latestScore", nullptr}, {"m_battleRecords", Json::Array()}});
}

void AddFightCalls(GameServer::Calls& a_game) {
  a_game["AttackLedger/DeclarePvEAttack"] = &Declare;
  a_game["AttackLedger/DeclarePvPAttack"] = &Declare;
  a_game["AttackLedger/RegisterPvEBattle"] = &RegisterPvE;
  a_game["AttackLedger/GetBattleRecords"] = &GetBattleRecords;
}

}  // namespace qorv
