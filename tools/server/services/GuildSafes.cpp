#include <algorithm>

#include "foundation/files/Files.h"
#include "server/Guild.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"

namespace qorv {
namespace {

enum State { Active, Resting };
constexpr int32_t c_week = 7;

Json Rules(const GameServer& a_server) {
  return Json::Parse(Files::Read(a_server.Settings().content + "/server/GuildSafe.json"));
}

int32_t Number(const Json& a_record, const char* a_name) {
  return a_record[a_name].AsInt().value_or(0);
}

void SetTimer(Json& a_safe, const DateTime& a_start, TimeSpan a_length) {
  a_safe.Set("m_timer", PlayerGame::ToRecord(New<SyncedTimer>(a_start, a_length)));
  a_safe.Set("ends", (a_start + a_length).ToUnixMilliseconds());  // not for the client
}

void Begin(Json& a_safe, State a_state, const DateTime& a_start, TimeSpan a_length) {
  SetTimer(a_safe, a_start, a_length);
  a_safe.Set("m_timerState", int32_t(a_state));
  if (a_state == Resting) return;
  a_safe.Set("m_starsEarned", 0);
  a_safe.Set("m_participants", Json::Object());
  a_safe.Set("m_exclusions", Json::Array());
}

int32_t DaysUntil(int32_t a_from, int32_t a_to) {
  return (a_to - a_from + c_week) % c_week;
}

// The phase that this day belongs to.
void BeginWeek(const GameServer& a_server, Json& a_safe, const Json& a_rules) {
  const int32_t active = Number(a_rules, "activeDay");
  const int32_t rest = Number(a_rules, "restDay");
  const DateTime today = a_server.Now().Date();
  const auto day = static_cast<int32_t>((a_server.Today() + 4) % c_week);  // 1970 began on a Thursday
  const bool isActive = DaysUntil(active, day) < DaysUntil(active, rest);
  const int32_t start = isActive ? active : rest;
  Begin(a_safe, Active, today, TimeSpan());  // as new
  Begin(a_safe, isActive ? Active : Resting, today - TimeSpan::FromDays(DaysUntil(start, day)),
        TimeSpan::FromDays(DaysUntil(start, isActive ? rest : active)));
}

bool IsExcluded(const Json& a_safe, const std::string& a_player) {
  return std::ranges::any_of(a_safe["m_exclusions"].Items(),
                             [&](const Json& a_excluded) { return a_excluded.AsText() == a_player; });
}

// A safe of the tier that the stars have reached, for every member.
void HandOut(GameServer& a_server, Guild& a_guild, const Json& a_safe, const Json& a_rules, const DateTime& a_end) {
  const Json* tier = nullptr;
  for (const Json& candidate : a_rules["tiers"].Items()) {
    if (Number(a_safe, "m_starsEarned") >= Number(candidate, "m_breakpoint")) tier = &candidate;
  }
  const SafeTemplate* safe = tier ? SafeManager::Find(Number(*tier, "m_safeID")) : nullptr;
  if (!safe) return;
  const TimeSpan length = TimeSpan::FromHours(Number(a_rules, "crateHours"));
  for (const JsonMember& member : a_guild.Members().Members()) {
    Player* player = a_server.FindByHandle(member.name);
    if (!player || IsExcluded(a_safe, member.name)) continue;
    const auto crate = New<CrateData>(*safe, Number(player->At("PvP"), "m_currentBandID"));
    player->At("m_clientGuildData")
        .Set("GuildSafe", Json::Object({{"m_guildSafe", PlayerGame::ToRecord(crate)},
                                        {"m_tier", Number(*tier, "m_tier")},
                                        {"m_expirationTimer", PlayerGame::ToRecord(New<SyncedTimer>(a_end, length))}}));
    player->isChanged = true;
    a_server.Notify(player->handle, "GuildSafeAcquired",
                    Json::Object({{"Tier", Number(*tier, "m_tier")},
                                  {"Rank", Number(player->At("PvP"), "m_currentBandID")},
                                  {"TemplateID", safe->TemplateID}}));
  }
}

// --- For customer service ---

template <State To>
Json ChangeState(const ActionCall& a_call) {
  Guild guild = Guild::ById(a_call.server, a_call.Text("m_guildID"));
  Json& safe = GuildSafe::Of(a_call.server, guild);
  const DateTime now = a_call.server.Now();
  if (To == Resting && Number(safe, "m_timerState") == Active) {
    HandOut(a_call.server, guild, safe, Rules(a_call.server), now);
  }
  Begin(safe, To, now, TimeSpan::FromMinutes(a_call.Whole("m_length")));
  guild.Store(a_call.server);
  return {};
}

Json SetTimeRemaining(const ActionCall& a_call) {
  Guild guild = Guild::ById(a_call.server, a_call.Text("m_guildID"));
  SetTimer(GuildSafe::Of(a_call.server, guild), a_call.server.Now(), TimeSpan::FromMinutes(a_call.Whole("m_length")));
  guild.Store(a_call.server);
  return {};
}

Json AddStars(const ActionCall& a_call) {
  GuildSafe::AddStars(a_call.server, a_call.Text("m_playerID"), a_call.Whole("m_starsToAdd"));
  return {};
}

}  // namespace

Json& GuildSafe::Of(GameServer& a_server, Guild& a_guild) {
  const Json rules = Rules(a_server);
  Json& safe = Player::Member(a_guild.record, "safe");
  const auto ends = safe["ends"].AsWhole();
  if (ends && static_cast<double>(*ends) > a_server.Milliseconds()) return safe;
  if (ends && Number(safe, "m_timerState") == Active) {
    HandOut(a_server, a_guild, safe, rules, DateTime::FromUnixMilliseconds(static_cast<double>(*ends)));
  }
  BeginWeek(a_server, safe, rules);
  a_guild.Store(a_server);
  return safe;
}

void GuildSafe::AddStars(GameServer& a_server, const std::string& a_player, int32_t a_stars) {
  std::optional<Guild> guild = a_stars > 0 ? Guild::Of(a_server, a_player) : std::nullopt;
  if (!guild) return;
  Json& safe = Of(a_server, *guild);
  const Json rules = Rules(a_server);
  const Json& tiers = rules["tiers"];
  const bool isFull = Number(safe, "m_starsEarned") >= Number(tiers[tiers.Items().size() - 1], "m_breakpoint");
  if (Number(safe, "m_timerState") != Active || isFull || IsExcluded(safe, a_player)) return;
  safe.Set("m_starsEarned", Number(safe, "m_starsEarned") + a_stars);
  Json& shares = Player::Member(safe, "m_participants");
  shares.Set(a_player, shares[a_player].AsInt().value_or(0) + a_stars);
  guild->Store(a_server);
}

void GuildSafe::Exclude(GameServer& a_server, Guild& a_guild, const std::string& a_joiner) {
  Json& safe = Of(a_server, a_guild);
  for (Guild& other : Guild::All(a_server)) {
    const Json& old = Player::Member(other.record, "safe");
    const bool hasFilled =
        other.id != a_guild.id && old["ends"] == safe["ends"] && old["m_participants"].Find(a_joiner);
    if (hasFilled && !IsExcluded(safe, a_joiner)) Player::Member(safe, "m_exclusions").Add(a_joiner);
  }
}

void AddGuildSafeChanges(ServerActions::Changes& a_changes) {
  a_changes["AddStarsToGuildSafe"] = &AddStars;
  a_changes["ChangeGuildSafeToActiveAction"] = &ChangeState<Active>;
  a_changes["ChangeGuildSafeToInactiveAction"] = &ChangeState<Resting>;
  a_changes["SetTimeRemainingGuildSafeAction"] = &SetTimeRemaining;
}

}  // namespace qorv
