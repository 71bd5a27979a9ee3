#include "server/Exhaustion.h"

#include "server/PlayerGame.h"
#include "simulation/player/ExhaustionTemplateManager.h"

namespace qorv {

static const ExhaustionTemplate& KindOf(int32_t a_id) {
  const ExhaustionTemplate* kind = ExhaustionTemplateManager::Find(a_id);
  if (!kind) throw Refusal("ExhaustUnknownID", "Unknown exhaustion template " + std::to_string(a_id) + ".");
  return *kind;
}

static Json& RecordOf(Player& a_player, int32_t a_kind) {
  return Player::Member(a_player.At("PlayerExhaustionData", "m_exhaustionDataMap"), std::to_string(a_kind));
}

// Only for kinds with an automatic reset.
static bool HasEnded(const GameServer& a_server, const Json& a_record) {
  return a_record["m_autoResetHandler"]["m_resetTime"].AsNumber().value_or(0) <= a_server.Milliseconds();
}

Json Exhaustion::Apply(GameServer& a_server, Player& a_player, int32_t a_kind, const Json& a_citizens,
                       const DateTime& a_end) {
  const Ref<ExhaustionAutoResetInfo>& rule = KindOf(a_kind).m_autoResetInfo;
  Json& record = RecordOf(a_player, a_kind);
  if (rule ? HasEnded(a_server, record) : record.IsNull()) {
    record = Json::Object({{"ExhaustionTemplateID", a_kind}, {"m_exhaustionMap", Json::Object()}});
  }
  bool hasRecovered = false;  // true if the result arrives so late that the units have rested since the fight
  if (!rule) {
    record.Remove("m_autoResetHandler");  // lasts until the player pays
  } else {
    // Counted from the start of the day, so that players who return a little earlier on the next day find rested units.
    const DateTime next = rule->CreateResetHandler(a_end.Date())->GetUTCAutoResetTime();
    hasRecovered = next <= a_server.Now();
    if (!record.Find("m_autoResetHandler")) {
      const auto time = static_cast<double>(next.ToUnixMilliseconds());
      record.Set("m_autoResetHandler", Json::Object({{"m_resetTime", time}}));
    }
  }
  Json& exhausted = Player::Member(record, "m_exhaustionMap");
  for (const Json& citizen : a_citizens.Items()) {
    const std::string id = citizen.ToText();
    if (!hasRecovered && citizen.AsInt().value_or(0) > 0) exhausted.Set(id, exhausted[id].AsInt().value_or(0) + 1);
  }
  return Json::Object({{"ExhaustionIndex", a_kind},
                       {"m_exhaustionMap", exhausted},
                       {"ResetTime", record["m_autoResetHandler"]["m_resetTime"]}});
}

// --- Paid recovery ---

static void Pay(ServerCall& a_call, int32_t a_cost) {
  PlayerGame game(a_call.server, a_call.Caller());
  game.Pay(Enums::RTYPE::TP, a_cost, a_call.ReadJson("a_message")["CurrencySpent"].AsInt());
  game.Store();
}

// Only exhausted units cost something, because the player may repeat the request before the first response.
static Json Clear(ServerCall& a_call, const Json& a_units, bool a_isAll) {
  const int32_t kind = a_call.ReadJson("a_message")["ExhaustionID"].AsInt().value_or(0);
  Player& player = a_call.Caller();
  const Json& record = player.record["PlayerExhaustionData"]["m_exhaustionDataMap"][std::to_string(kind)];
  // If there was no connection, the request may arrive late.
  const bool hasEnded = KindOf(kind).m_autoResetInfo && HasEnded(a_call.server, record);
  const Json exhausted = hasEnded ? Json::Object() : record["m_exhaustionMap"];
  Json left = Json::Object();
  for (const JsonMember& unit : exhausted.Members()) {
    bool isCleared = a_isAll;
    for (const Json& id : a_units.Items()) isCleared = isCleared || id.ToText() == unit.name;
    if (!isCleared) left.Set(unit.name, unit.value);
  }
  const auto count = static_cast<int32_t>(exhausted.Members().size() - left.Members().size());
  const int32_t cost = a_isAll ? KindOf(kind).GetLibraryResetCost(count) : KindOf(kind).m_unitResetCost * count;
  if (!record["m_exhaustionMap"].Members().empty()) RecordOf(player, kind).Set("m_exhaustionMap", std::move(left));
  Pay(a_call, cost);
  return Json::Object({{"CurrencySpent", cost}, {"ExhaustionID", kind}});
}

static Json ClearUnit(ServerCall& a_call) {
  const Json unit = a_call.ReadJson("a_message")["InstanceID"];
  Json response = Clear(a_call, Json::Array({unit}), false);
  response.Set("InstanceID", unit);
  return response;
}
static Json ClearGroup(ServerCall& a_call) {
  return Clear(a_call, a_call.ReadJson("a_message")["InstanceIDs"], false);
}
static Json ClearAll(ServerCall& a_call) {
  return Clear(a_call, Json::Array(), true);
}

void AddExhaustionCalls(GameServer::Calls& a_game) {
  a_game["PlayerDataStore/ClearAllExhaustion"] = &ClearAll;
  a_game["PlayerDataStore/ClearGroupExhaustion"] = &ClearGroup;
  a_game["PlayerDataStore/ClearUnitExhaustion"] = &ClearUnit;
}

}  // namespace qorv
