/*
 * Keeps one shared safe per guild, which alternates between an active and an inactive phase, and
 * gives the members their own safes when an active phase ends. The phase advances inside
 * WeeklySafe::Of, at the moment somebody asks for the safe. The other operations therefore get the
 * safe from there, change it and write it back into the guild's record. A member's own safe lies
 * in the player's guild data until a new one replaces it or it expires, and unopened ones then
 * leave as a gift by letter.
 */
#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "server/Guild.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"

namespace qorv {
namespace {

// Returns the weekdays on which the safe becomes active and inactive, and how long the members can open their safes.
Json LoadCalendar(const GameServer& a_server) {
  return Json::Parse(Files::Read(a_server.Settings().content + "/server/GuildSafe.json"));
}
DayOfWeek Day(const Json& a_calendar, const char* a_name) {
  // A day that is missing in the calendar counts as number 0.
  return static_cast<DayOfWeek>(a_calendar[a_name].AsInt().value_or(0));
}

// A guild without a stored safe gets a new one, which exists only in memory until Store is called.
Ref<GuildSafe> Read(const Guild& a_guild) {
  const Json& record = a_guild.record["safe"];
  return record.IsObject() ? FromJson<Ref<GuildSafe>>(record) : New<GuildSafe>();
}
// Writes the whole guild record, so other changes that the caller has made to it are saved as
// well.
void Store(GameServer& a_server, Guild& a_guild, const Ref<GuildSafe>& a_safe) {
  a_guild.record.Set("safe", PlayerGame::ToRecord(a_safe));
  a_guild.Store(a_server);
}

// Gives every member a safe of the tier that the stars have reached. Unopened safes of earlier weeks are sent by
// letter.
void DistributeSafes(GameServer& a_server, Guild& a_guild, const GuildSafe& a_safe, const DateTime& a_end) {
  const auto hours = static_cast<float>(LoadCalendar(a_server)["crateHours"].AsInt().value_or(0));
  for (const JsonMember& member : a_guild.Members().Members()) {
    Player* player = a_server.FindByHandle(member.name);
    if (!player || a_safe.PlayerIsExcluded(member.name)) continue;
    const int32_t band = player->Band();
    const Ref<PlayerGuildSafe> own = PlayerGuildSafe::GetPlayerGuildSafe(a_safe.StarsEarned(), band, a_end, hours);
    if (!own) return;
    // This must come before the new safe is set, because it reads the old one from the same field
    // and then clears it.
    WeeklySafe::SendUnopened(a_server, *player);
    player->At("m_clientGuildData").Set("GuildSafe", PlayerGame::ToRecord(own));
    player->isChanged = true;
    a_server.Notify(
        player->handle, "GuildSafeAcquired",
        Json::Object(
            {{"GuildSafeTier", own->Tier()}, {"GuildSafeRank", band}, {"GuildSafeTemplateID", own->SafeID()}}));
  }
}

// --- Developer console ---

template <GuildSafe::TimerState To>
Json ChangeState(const ActionCall& a_call) {
  using enum GuildSafe::TimerState;
  Guild guild = Guild::ById(a_call.server, a_call.Text("m_guildID"));
  const Ref<GuildSafe> safe = WeeklySafe::Of(a_call.server, guild);
  const DateTime now = a_call.server.Now();
  // Stars of a running phase are paid out before the state changes, even if the new state is
  // active again. The end is the present time, since the phase is cut short.
  if (safe->State() == ACTIVE) DistributeSafes(a_call.server, guild, *safe, now);
  To == ACTIVE ? safe->ChangeToActive(0, now.DayOfWeek()) : safe->ChangeToInActive(0, now.DayOfWeek());
  // Set after the change of state, so that the requested length is the one that is stored.
  safe->SetTimer(TimeSpan::FromMinutes(a_call.Int("m_length")));
  Store(a_call.server, guild, safe);
  return {};
}

Json SetTimeRemaining(const ActionCall& a_call) {
  Guild guild = Guild::ById(a_call.server, a_call.Text("m_guildID"));
  const Ref<GuildSafe> safe = WeeklySafe::Of(a_call.server, guild);
  safe->SetTimer(TimeSpan::FromMinutes(a_call.Int("m_length")));
  Store(a_call.server, guild, safe);
  return {};
}

Json AddStars(const ActionCall& a_call) {
  WeeklySafe::AddStars(a_call.server, a_call.Text("m_playerID"), a_call.Int("m_starsToAdd"));
  return {};
}

}  // namespace

Ref<GuildSafe> WeeklySafe::Of(GameServer& a_server, Guild& a_guild) {
  // Neither IsComplete nor ChangeState is given a time, so the clock is set before the safe is
  // used.
  PlayerGame::SetClock(a_server.Now());
  Ref<GuildSafe> safe = Read(a_guild);
  if (!safe->IsComplete()) return safe;
  const bool isNew = !a_guild.record["safe"].IsObject();
  // A safe that was never stored has nothing to hand out. The end time must be read before the
  // loop below moves the safe to its next phase.
  if (!isNew && safe->State() == GuildSafe::TimerState::ACTIVE)
    DistributeSafes(a_server, a_guild, *safe, safe->EndTime());
  const Json calendar = LoadCalendar(a_server);
  // After a long absence, the next phase may have ended as well.
  for (int i = 0; i < 3 && safe->IsComplete(); ++i) {
    safe->ChangeState(Day(calendar, "activeDay"), Day(calendar, "restDay"));
  }
  Store(a_server, a_guild, safe);
  return safe;
}

void WeeklySafe::AddStars(GameServer& a_server, const std::string& a_player, int32_t a_stars) {
  // Zero and negative amounts are dropped before the guilds are searched.
  std::optional<Guild> guild = a_stars > 0 ? Guild::Of(a_server, a_player) : std::nullopt;
  if (!guild) return;
  const Ref<GuildSafe> safe = Of(a_server, *guild);
  if (safe->GetTier() == safe->GetMaxTier()) return;
  safe->AddStars(a_stars, a_player);
  Store(a_server, *guild, safe);
}

// Keeps a player who changes guilds from earning two safes in one period. Equal end times mean the
// same period. The result is only set in a_guild.record, so the caller has to store the guild.
void WeeklySafe::Exclude(GameServer& a_server, Guild& a_guild, const std::string& a_joiner) {
  const Ref<GuildSafe> safe = Of(a_server, a_guild);
  for (const Guild& other : Guild::All(a_server)) {
    const Ref<GuildSafe> old = Read(other);
    const bool hasFilled =
        other.id != a_guild.id && old->EndTime() == safe->EndTime() && old->HasParticipated(a_joiner);
    if (!hasFilled || safe->PlayerIsExcluded(a_joiner)) continue;
    safe->ExcludePlayer(a_joiner);
    a_guild.record.Set("safe", PlayerGame::ToRecord(safe));
  }
}

// Clears the field as it sends the letter, so a second call finds no template and sends nothing.
// Template 12, for example, becomes the gift "Safe12".
void WeeklySafe::SendUnopened(GameServer& a_server, Player& a_player) {
  const std::optional<int32_t> safe = a_player.GuildData()["GuildSafe"]["m_guildSafe"]["TemplateID"].AsInt();
  if (!safe) return;
  a_player.At("m_clientGuildData").Set("GuildSafe", Json());
  a_player.isChanged = true;
  const Json gift = Json::Object({{"Safe" + std::to_string(*safe), 1}});
  a_server.SendMail(
      Json::Object({{"subject", "Your share of the guild safe"},
                    {"body", "It stood in the hall, and nobody came for it. I have carried it home for you."},
                    {"action", Json::Object({{"consumed", Json::Object({{"Gift", false}})}, {"Gift", gift}})}}),
      a_player.handle);
}

void WeeklySafe::SendExpired(GameServer& a_server, Player& a_player) {
  const Json& own = a_player.GuildData()["GuildSafe"];
  // The field is null once the safe has been sent, hence the check for an object. UpdateState
  // calls this after Of, which has set the clock.
  if (own.IsObject() && FromJson<Ref<PlayerGuildSafe>>(own)->HasExpired()) SendUnopened(a_server, a_player);
}

void AddGuildSafeChanges(ServerActions::Changes& a_changes) {
  a_changes["AddStarsToGuildSafe"] = &AddStars;
  a_changes["ChangeGuildSafeToActiveAction"] = &ChangeState<GuildSafe::TimerState::ACTIVE>;
  a_changes["ChangeGuildSafeToInactiveAction"] = &ChangeState<GuildSafe::TimerState::INACTIVE>;
  a_changes["SetTimeRemainingGuildSafeAction"] = &SetTimeRemaining;
}

}  // namespace qorv
