// Guilds as other players see them, and the guild search.
#include "server/Guild.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "foundation/text/Letters.h"
#include "server/Gifts.h"
#include "server/PlayerGame.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"

namespace qorv {

// Reads and parses all guilds anew. The results are copies, so a change is lost unless Store is
// called. The order by id keeps pages and first matches stable between calls.
std::vector<Guild> Guild::All(GameServer& a_server) {
  std::vector<Guild> guilds;
  for (const DatabaseRow& row : a_server.State().Query("select * from guilds order by id")) {
    guilds.push_back({row.Integer("id"), Json::Parse(row.Text("record"))});
  }
  return guilds;
}

// Searches the member lists of all guilds, since this lookup uses the guild records and not the
// player's own data. If several matched, the lowest id would win.
std::optional<Guild> Guild::Of(GameServer& a_server, const std::string& a_member) {
  for (Guild& guild : All(a_server)) {
    // The loop variable is a reference, so without the move the whole record would be copied.
    if (guild.RoleOf(a_member)) return std::move(guild);
  }
  return {};
}

// Compares the ids as text, so that a malformed id such as "7x" simply matches no guild and needs
// no parsing. Refuse throws, which is why no value is returned at the end.
Guild Guild::ById(GameServer& a_server, const std::string& a_id) {
  for (Guild& guild : All(a_server)) {
    if (std::to_string(guild.id) == a_id) return std::move(guild);
  }
  Refuse(GuildErrorCode::UnknownGuild, "There is no such guild.");
}

// Saving a guild without members deletes it, with its gifts and both of its chat channels. For
// guild 7 these are "Guild7" and "Officers7", the same names that Describe sends to clients, so
// the two places must agree.
void Guild::Store(GameServer& a_server) {
  if (Members().Members().empty()) {
    const std::string number = std::to_string(id);
    a_server.State().Execute("delete from guilds where id = ?", id);
    a_server.State().Execute("delete from gifts where guild = ?", id);
    a_server.State().Execute("delete from chat where channel in (?, ?)", "Guild" + number, "Officers" + number);
  } else {
    a_server.State().Execute("update guilds set record = ? where id = ?", record.ToText(), id);
  }
}

// The message carries no author, unlike the greeting in SeedGuild.
void Guild::PostNews(GameServer& a_server, const std::string& a_line) const {
  a_server.AddChatMessage({.channel = Channel(), .text = a_line});
}

// Ends the call by throwing. The client gets the error as "Obj", with the details as its
// "m_params"; the reason is passed along separately.
void Guild::Refuse(GuildErrorCode a_error, const std::string& a_reason, const Json& a_details) {
  Json error = Gifts::Error(a_error);
  error.Set("m_params", a_details);
  throw Refusal(Json::Object({{"Obj", error}}).ToText(), a_reason);
}

// The settings are loaded on the first call and then shared for as long as the process runs, so
// later changes to the content are not seen.
const GuildConfig& Guild::Rules() {
  static const auto rules = New<GuildConfig>(Content::Load<GuildSettings>("Settings/Guilds"));
  return *rules;
}

// Returns 0 for a player without a guild.
int64_t GameServer::GuildOf(const Player& a_player) {
  const std::optional<Guild> guild = Guild::Of(*this, a_player.handle);
  return guild ? guild->id : 0;
}

// Creates a guild of the simulated players.
void GameServer::SeedGuild() {
  const Json about = Json::Object({{"description", "We keep the old roads open."},
                                   {"message", "Bring your own hammer."},
                                   {"banner", Guild::c_defaultBanner},
                                   {"recruiting", int32_t(Guild::Open)},
                                   {"minTownLevel", 1}});
  // The first player is passed to Create, so there must be at least one.
  Guild guild = Guild::Create(*this, "Road Wardens", *m_players.front(), about);
  for (const std::unique_ptr<Player>& player : m_players) {
    // Whoever already has a role after Create keeps it; without this check the loop would turn
    // that player into a plain member.
    if (!guild.RoleOf(player->handle)) guild.At("members").Set(player->handle, int32_t(Guild::Member));
    player->At("m_clientGuildData").Set("CurrentGuildID", std::to_string(guild.id));
  }
  guild.Store(*this);
  AddChatMessage(
      {.channel = guild.Channel(), .author = m_players.front()->handle, .text = "Who watches the north gate tonight?"});
}

// Tells how the guild recruits from the view of one player. The stored setting is only ever
// narrowed: an open guild appears as one that needs an invitation if it has removed the player or
// if one of its officers has blocked him. Members and guilds that are not open get the stored
// value.
int32_t Guild::RecruitingOf(GameServer& a_server, const std::string& a_joiner) const {
  const int32_t recruiting = record["recruiting"].AsInt().value_or(Open);
  if (recruiting != Open || RoleOf(a_joiner)) return recruiting;
  if (RemovedMembers().Find(a_joiner)) return OnInvitation;
  for (const DatabaseRow& row :
       a_server.State().Query("select who from relations where kind = 'blocked' and whom = ?", a_joiner)) {
    // People outside the guild count as plain members here, so neither their blocks nor those of
    // ordinary members matter. The comparison relies on the roles being numbered in ascending
    // order.
    if (RoleOf(row.Text("who")).value_or(Member) >= Officer) return OnInvitation;
  }
  return Open;
}

// The sum of the members' trophies, calculated at each call. Members whose player is not found add
// nothing.
int32_t Guild::Score(GameServer& a_server) const {
  int32_t score = 0;
  for (const JsonMember& member : Members().Members()) {
    const Player* player = a_server.FindByHandle(member.name);
    if (player) score += player->Trophies();
  }
  return score;
}

namespace {

// The result depends on the caller, so it cannot be shared between players: the token requests and
// the recruiting value are determined for him.
Json Describe(ServerCall& a_call, const Guild& a_guild) {
  const std::string id = std::to_string(a_guild.id);
  int32_t donations = 0;
  for (const JsonMember& member : a_guild.Members().Members()) {
    const Player* player = a_call.server.FindByHandle(member.name);
    donations += player ? Gifts::CountDonated(*player) : 0;
  }
  // The last activity is the time of this call and not a stored value.
  Json guild = Json::Object({{"guildId", id},
                             {"memberChatChannel", "Guild" + id},
                             {"officerChatChannel", "Officers" + id},
                             {"memberCount", static_cast<int32_t>(a_guild.Members().Members().size())},
                             {"score", a_guild.Score(a_call.server)},
                             {"totalTokenDonationCount", donations},
                             {"lastActivityTime", static_cast<int64_t>(a_call.server.Milliseconds())},
                             {"locale", "en"},
                             {"bannerImageUrl", a_call.server.Banner(a_guild.record["banner"].AsText().value_or(""))},
                             {"activeTokenRequests", Gifts::Requests(a_call.server, a_guild.id, a_call.Caller())}});
  for (const char* name : {"name", "description", "message", "minTownLevel"}) guild.Set(name, a_guild.record[name]);
  // Overrides the stored setting with the caller's own view, so that a removed or blocked player
  // does not see the guild as open.
  guild.Set("recruiting", a_guild.RecruitingOf(a_call.server, a_call.Caller().handle));
  // Describing a guild has a side effect for its members, so the number and order of these calls
  // matter.
  if (a_guild.RoleOf(a_call.Caller().handle)) Gifts::Credit(a_call.server, a_call.Caller());
  return guild;
}

Json DescribePlayer(ServerCall& a_call, const std::string& a_handle) {
  const Player& player = a_call.server.RequirePlayer(a_handle);
  Json record = a_call.server.Identity(player);
  record.Set("townLevel", player.Level());
  record.Set("pvpRank", player.Band());
  record.Set("pvpELO", player.Rating());
  record.Set("tokenDonationCount", Gifts::CountDonated(player));
  return record;
}

// Takes an object whose keys are handles and drops its values. Handles without a player are
// skipped here, before DescribePlayer requires one.
Json ListOf(ServerCall& a_call, const Json& a_handles) {
  Json list = Json::Array();
  for (const JsonMember& member : a_handles.Members()) {
    if (a_call.server.FindByHandle(member.name)) list.Add(DescribePlayer(a_call, member.name));
  }
  return list;
}

// The test runs on the bare record first, so that only matching guilds go through Describe with
// its work for each member.
template <class Test>
Json GuildsWhere(ServerCall& a_call, Test a_test) {
  Json list = Json::Array();
  for (const Guild& guild : Guild::All(a_call.server)) {
    if (a_test(guild)) list.Add(Describe(a_call, guild));
  }
  return list;
}

// Returns a page of guilds that a player of this level can join or apply to.
Json BrowseGuilds(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  // A request without a level passes the minimum of any guild.
  const int32_t level = request["PlayerLevel"].AsInt().value_or(INT32_MAX);
  // The limit is exclusive: 10 finds guilds of up to 9 members. The default thus leaves out full
  // guilds, and a negative number becomes 0 and finds none.
  const size_t most = static_cast<size_t>(std::max(request["MaxMembership"].AsInt().value_or(Guild::c_maxMembers), 0));
  // All matches are described before the page is cut out, so the cost grows with the number of
  // guilds and not with the page size.
  const Json all = GuildsWhere(a_call, [&](const Guild& a_guild) {
    return a_guild.record["recruiting"].AsInt() != Guild::Closed && a_guild.Members().Members().size() < most &&
           a_guild.record["minTownLevel"].AsInt().value_or(1) <= level;
  });
  const size_t size = static_cast<size_t>(std::clamp(request["PageSize"].AsInt().value_or(10), 1, 100));
  // Pages count from 0. With a size of 10, page 2 starts at entry 20.
  const size_t first = static_cast<size_t>(std::max(request["Page"].AsInt().value_or(0), 0)) * size;
  // An empty result is refused too, even for page 0, since 0 <= 0. With exactly 20 guilds and a
  // size of 10, page 2 is refused as well.
  if (all.Items().size() <= first) Guild::Refuse(GuildErrorCode::EmptyGuildList, "There is no such guild.");
  Json page = Json::Array();
  for (size_t i = first; i < std::min(first + size, all.Items().size()); ++i) page.Add(all[i]);
  return page;
}
// Matches the beginning of the name without regard to case. An empty prefix matches all guilds.
// The prefix is converted once, when the test is created, and the refusal returns it as the client
// wrote it.
Json SearchGuilds(ServerCall& a_call) {
  const std::string prefix = a_call.Text("a_namePrefix");
  Json found = GuildsWhere(a_call, [start = ToLower(prefix)](const Guild& a_guild) {
    return ToLower(a_guild.record["name"].AsText().value_or("")).starts_with(start);
  });
  if (found.Items().empty()) {
    Guild::Refuse(GuildErrorCode::SearchFail, "There is no such guild.", Json::Object({{"namePrefix", prefix}}));
  }
  return found;
}
Json GetGuildByName(ServerCall& a_call) {
  // Unlike the search, this needs the exact name, including its case. No match gives an empty text
  // and not a refusal.
  const Json found = GuildsWhere(
      a_call, [&](const Guild& a_guild) { return a_guild.record["name"].AsText() == a_call.Text("a_guildName"); });
  return found.Items().empty() ? Json("") : found[0];
}
// An unknown id is refused by ById, whereas the lookups by name and by player answer with an empty
// text.
Json GetGuildByID(ServerCall& a_call) {
  return Describe(a_call, Guild::ById(a_call.server, a_call.Text("a_guildID")));
}
Json GetGuildOfPlayer(ServerCall& a_call) {
  const std::optional<Guild> guild = Guild::Of(a_call.server, a_call.Text("a_playerID"));
  return guild ? Describe(a_call, *guild) : Json("");
}
Json GetGuildInvites(ServerCall& a_call) {
  return ListOf(a_call, Guild::ById(a_call.server, a_call.Text("a_guildID")).Invites());
}
// Join requests of players whom the caller has blocked are visible only to the other officers.
Json GetGuildRequests(ServerCall& a_call) {
  // This is a copy, so removing entries changes only the answer and not the stored requests.
  Json asking = Guild::ById(a_call.server, a_call.Text("a_guildID")).Requests();
  for (const DatabaseRow& row : a_call.server.State().Query(
           "select whom from relations where kind = 'blocked' and who = ?", a_call.Caller().handle)) {
    asking.Remove(row.Text("whom"));
  }
  return ListOf(a_call, asking);
}
Json GetPlayerInvites(ServerCall& a_call) {
  return GuildsWhere(a_call, [&](const Guild& a_guild) { return a_guild.Invites().Find(a_call.Caller().handle); });
}
// Leaves out guilds that the player can join without an answer, because they have been opened to all meanwhile.
Json GetPlayerRequests(ServerCall& a_call) {
  const std::string& player = a_call.Caller().handle;
  return GuildsWhere(a_call, [&](const Guild& a_guild) {
    // RecruitingOf is asked instead of the record, so a request to an open guild stays visible if
    // the guild has removed the player or an officer has blocked him, because he still needs an
    // answer there.
    return a_guild.Requests().Find(player) && a_guild.RecruitingOf(a_call.server, player) != Guild::Open;
  });
}

Json GetMembers(ServerCall& a_call) {
  const Guild guild = Guild::ById(a_call.server, a_call.Text("guildId"));
  Json members = ListOf(a_call, guild.Members());
  // ListOf has dropped the roles, so they are looked up again by handle.
  for (Json& member : Player::Items(members)) member.Set("role", guild.Members()[TextIn(member, "playerId")]);
  return Json::Object({{"members", members}});
}

// Clients call this every minute, and when the player donates tokens.
Json UpdateState(ServerCall& a_call) {
  std::optional<Guild> guild = Guild::Of(a_call.server, a_call.Caller().handle);
  Gifts::Outcome gifts;
  // Donations come first, so that the description below already reflects them.
  if (guild && a_call.Has("a_msg")) gifts = Gifts::Donate(a_call, guild->id, a_call.ReadJson("a_msg")["DonateList"]);
  // This may hand a new safe to the caller and sets the clock, so it must come before the check
  // for expired safes and before the player's data is put into the response.
  const Json safe = guild ? PlayerGame::ToRecord(WeeklySafe::Of(a_call.server, *guild)) : Json();
  if (guild) WeeklySafe::SendExpired(a_call.server, a_call.Caller());
  // The guild travels as JSON text inside the response, and as an empty text if there is none.
  const std::string info = guild ? Describe(a_call, *guild).ToText() : "";
  Json& own = a_call.Caller().At("m_clientGuildData");
  own.Set("CurrentGuildID", guild ? std::to_string(guild->id) : "");  // missing after the player has started a new game
  own.Set("CurrentGuildValidated", guild.has_value());
  // "PlayerSafe" is read last, after the steps above may have replaced or cleared it.
  return Json::Object(
      {{"Obj", Json::Object({{"$type", "QorvSim.Common.UpdatePlayerGuidStateResponse, QVClient"},
                             {"GuildInfo", info},
                             {"GuildSafe", Json::Object({{"GuildSafe", safe}, {"PlayerSafe", own["GuildSafe"]}})},
                             {"CompletedDonations", gifts.done},
                             {"DonationErrors", gifts.refused},
                             {"PlayerGuildData", own}})}});
}

}  // namespace

void AddGuildCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"BrowseGuilds", &BrowseGuilds},           {"GetGuildByID", &GetGuildByID},
      {"GetGuildByName", &GetGuildByName},       {"GetGuildForPlayer", &GetGuildOfPlayer},
      {"GetGuildInvites", &GetGuildInvites},     {"GetGuildRequests", &GetGuildRequests},
      {"GetPlayerGuild", &GetGuildOfPlayer},     {"GetPlayerInvites", &GetPlayerInvites},
      {"GetPlayerRequests", &GetPlayerRequests}, {"SearchGuilds", &SearchGuilds},
      {"UpdatePlayerGuildState", &UpdateState},
  };
  // The keys become, for example, "QorvGuildAPI/SearchGuilds". Two of the names lead to the same
  // function.
  for (const auto& [name, call] : calls) a_game["QorvGuildAPI/" + std::string(name)] = call;
  a_platform["GuildService/getMembers"] = &GetMembers;
}

}  // namespace qorv
