// Guilds: who belongs to them, who asks to, and what they say of themselves. There are no weekly safes yet.
#include <algorithm>
#include <optional>

#include "server/Gifts.h"
#include "simulation/world/PvPData.h"

namespace qorv {
namespace {

enum Role { Member, Officer, Master };
enum Recruiting { Open, OnInvitation, Closed };
constexpr size_t c_mostMembers = 20;

// The numbers of `GuildErrorCode`.
enum Error {
  NameTooLong = 2,
  InvalidGuildName = 5,
  CreateAlreadyInGuild = 9,
  NameTaken = 10,
  UnknownGuild = 11,
  NoNewMembers = 12,
  UnknownPlayer = 14,
  GuildFull = 16,
  OfficerRequired = 17,
  MasterRequired = 18,
  CallerNotInAnyGuild = 23,
  TargetNotInThisGuild = 25,
  CantUsurpGuildMaster = 27,
  JoinerInOtherGuild = 37,
};

[[noreturn]] void Refuse(Error a_error, const std::string& a_reason) {
  throw Refusal(Json::Object({{"Obj", Gifts::Error(a_error)}}).ToText(), a_reason);
}

struct Guild {
  int64_t id = 0;
  Json record;

  Json& Members() { return Player::Member(record, "members"); }    // role by handle
  Json& Requests() { return Player::Member(record, "requests"); }  // who asked to join
  Json& Invites() { return Player::Member(record, "invites"); }
  std::optional<int32_t> RoleOf(const std::string& a_handle) { return Members()[a_handle].AsInt(); }
};

Json Without(const Json& a_object, const std::string& a_name) {
  Json rest = Json::Object();
  for (const JsonMember& member : a_object.Members()) {
    if (member.name != a_name) rest.Set(member.name, member.value);
  }
  return rest;
}

std::vector<Guild> AllGuilds(GameServer& a_server) {
  std::vector<Guild> guilds;
  for (const DatabaseRow& row : a_server.State().Query("select * from guilds order by id")) {
    guilds.push_back({row.Whole("id"), Json::Parse(row.Text("record"))});
  }
  return guilds;
}

std::optional<Guild> FindGuild(GameServer& a_server, const std::string& a_member) {
  for (Guild& guild : AllGuilds(a_server)) {
    if (guild.RoleOf(a_member)) return std::move(guild);
  }
  return {};
}
Guild OwnGuild(ServerCall& a_call) {
  std::optional<Guild> guild = FindGuild(a_call.server, a_call.Caller().handle);
  if (!guild) Refuse(CallerNotInAnyGuild, "The player has no guild.");
  return std::move(*guild);
}
Guild GuildById(ServerCall& a_call, const std::string& a_id) {
  for (Guild& guild : AllGuilds(a_call.server)) {
    if (std::to_string(guild.id) == a_id) return std::move(guild);
  }
  Refuse(UnknownGuild, "There is no such guild.");
}

void Store(ServerCall& a_call, Guild& a_guild) {
  if (a_guild.Members().Members().empty()) {
    a_call.server.State().Execute("delete from guilds where id = ?", a_guild.id);
  } else {
    a_call.server.State().Execute("update guilds set record = ? where id = ?", a_guild.record.ToText(), a_guild.id);
  }
}

void RequireRole(ServerCall& a_call, Guild& a_guild, Role a_role) {
  if (a_guild.RoleOf(a_call.Caller().handle).value_or(-1) >= a_role) return;
  Refuse(a_role == Master ? MasterRequired : OfficerRequired, "The player may not do this.");
}

void Join(ServerCall& a_call, Guild& a_guild, const std::string& a_handle, Role a_role) {
  if (!a_call.server.FindByHandle(a_handle)) Refuse(UnknownPlayer, "There is no such player.");
  if (FindGuild(a_call.server, a_handle)) Refuse(JoinerInOtherGuild, "The player has a guild.");
  if (a_guild.Members().Members().size() >= c_mostMembers) Refuse(GuildFull, "The guild is full.");
  a_guild.Members().Set(a_handle, int32_t(a_role));
  a_guild.Requests() = Without(a_guild.Requests(), a_handle);
  a_guild.Invites() = Without(a_guild.Invites(), a_handle);
}

// A guild whose master leaves gets the next one.
void Remove(Guild& a_guild, const std::string& a_handle) {
  const bool wasMaster = a_guild.RoleOf(a_handle) == Master;
  a_guild.Members() = Without(a_guild.Members(), a_handle);
  if (!wasMaster || a_guild.Members().Members().empty()) return;
  const std::span<const JsonMember> members = a_guild.Members().Members();
  const auto next = std::ranges::max_element(
      members, {}, [](const JsonMember& a_member) { return a_member.value.AsInt().value_or(0); });
  a_guild.Members().Set(std::string(next->name), int32_t(Master));
}

// --- What others see ---

int32_t RatingOf(Player& a_player) {
  return a_player.At("PvP", "Shared")["ELO"].AsInt().value_or(PvPData_Shared::c_startingELO);
}

Json Describe(ServerCall& a_call, Guild& a_guild) {
  const std::string id = std::to_string(a_guild.id);
  int32_t score = 0;
  for (const JsonMember& member : a_guild.Members().Members()) {
    if (Player* player = a_call.server.FindByHandle(member.name)) score += RatingOf(*player);
  }
  Json guild = Json::Object({{"guildId", id},
                             {"memberChatChannel", "Guild" + id},
                             {"officerChatChannel", "Officers" + id},
                             {"memberCount", static_cast<int32_t>(a_guild.Members().Members().size())},
                             {"score", score},
                             {"lastActivityTime", static_cast<int64_t>(a_call.server.Milliseconds())},
                             {"locale", "en"},
                             {"activeTokenRequests", Gifts::Requests(a_call.server, a_guild.id)}});
  for (const char* name : {"name", "description", "message", "bannerImageUrl", "recruiting", "minTownLevel"}) {
    guild.Set(name, a_guild.record[name]);
  }
  return guild;
}

Json DescribePlayer(ServerCall& a_call, const std::string& a_handle) {
  Player& player = a_call.server.Other(a_handle);
  Json record = a_call.server.Identity(player);
  record.Set("lastActivityTime", static_cast<int64_t>(a_call.server.Milliseconds()));
  record.Set("townLevel", player.At("Town", "m_XP")["m_level"].AsInt().value_or(1));
  record.Set("pvpRank", player.At("PvP")["m_currentBandID"].AsInt().value_or(0));
  record.Set("pvpELO", RatingOf(player));
  return record;
}

Json ListOf(ServerCall& a_call, const Json& a_handles) {
  Json list = Json::Array();
  for (const JsonMember& member : a_handles.Members()) list.Add(DescribePlayer(a_call, std::string(member.name)));
  return list;
}

template <class Test>
Json GuildsWhere(ServerCall& a_call, Test a_test) {
  Json list = Json::Array();
  for (Guild& guild : AllGuilds(a_call.server)) {
    if (a_test(guild)) list.Add(Describe(a_call, guild));
  }
  return list;
}

Json BrowseGuilds(ServerCall& a_call) {
  return GuildsWhere(a_call, [](Guild& a_guild) { return a_guild.record["recruiting"].AsInt() != Closed; });
}
Json SearchGuilds(ServerCall& a_call) {
  return GuildsWhere(a_call, [&](Guild& a_guild) {
    return a_guild.record["name"].AsText().value_or("").starts_with(a_call.Text("a_namePrefix"));
  });
}
Json GetGuildByName(ServerCall& a_call) {
  const Json found = GuildsWhere(
      a_call, [&](Guild& a_guild) { return a_guild.record["name"].AsText() == a_call.Text("a_guildName"); });
  return found.Items().empty() ? Json("") : found[0];
}
Json GetGuildByID(ServerCall& a_call) {
  Guild guild = GuildById(a_call, a_call.Text("a_guildID"));
  return Describe(a_call, guild);
}
Json GetGuildOfPlayer(ServerCall& a_call) {
  std::optional<Guild> guild = FindGuild(a_call.server, a_call.Text("a_playerID"));
  return guild ? Describe(a_call, *guild) : Json("");
}
Json GetGuildInvites(ServerCall& a_call) {
  return ListOf(a_call, GuildById(a_call, a_call.Text("a_guildID")).Invites());
}
Json GetGuildRequests(ServerCall& a_call) {
  return ListOf(a_call, GuildById(a_call, a_call.Text("a_guildID")).Requests());
}
Json GetPlayerInvites(ServerCall& a_call) {
  return GuildsWhere(a_call, [&](Guild& a_guild) { return a_guild.Invites().Find(a_call.Caller().handle); });
}
Json GetPlayerRequests(ServerCall& a_call) {
  return GuildsWhere(a_call, [&](Guild& a_guild) { return a_guild.Requests().Find(a_call.Caller().handle); });
}
Json NoItems(ServerCall&) {
  return Json::Array();
}

Json GetMembers(ServerCall& a_call) {
  Guild guild = GuildById(a_call, a_call.Text("guildId"));
  Json members = ListOf(a_call, guild.Members());
  for (size_t i = 0; i < members.Items().size(); ++i) {
    Player::Item(members, i).Set("role", guild.Members()[members[i]["playerId"].AsText().value_or("")]);
  }
  return Json::Object({{"members", members}});
}

// Every minute, and when the player gives tokens.
Json UpdateState(ServerCall& a_call) {
  std::optional<Guild> guild = FindGuild(a_call.server, a_call.Caller().handle);
  const std::string id = guild ? std::to_string(guild->id) : "";
  Gifts::Outcome gifts;
  if (guild && a_call.Has("a_msg")) gifts = Gifts::Give(a_call, guild->id, a_call.Record("a_msg")["DonateList"]);
  return Json::Object(
      {{"GuildInfo", guild ? Describe(a_call, *guild).ToText() : ""},
       {"GuildSafe", nullptr},
       {"CompletedDonations", gifts.done},
       {"DonationErrors", gifts.refused},
       {"PlayerGuildData", Json::Object({{"CurrentGuildID", id}, {"CurrentGuildValidated", guild.has_value()}})}});
}

// --- What members do ---

std::string TextIn(const Json& a_record, const char* a_name) {
  return a_record[a_name].AsText().value_or("");
}

Json CreateGuild(ServerCall& a_call) {
  const Json asked = a_call.Record("a_data");
  const std::string name = TextIn(asked, "Name");
  if (name.empty()) Refuse(InvalidGuildName, "A guild needs a name.");
  for (const Guild& guild : AllGuilds(a_call.server)) {
    if (guild.record["name"].AsText() == name) Refuse(NameTaken, "The name is taken.");
  }
  if (FindGuild(a_call.server, a_call.Caller().handle)) Refuse(CreateAlreadyInGuild, "The player has a guild.");
  const Json record = Json::Object({{"name", name},
                                    {"description", asked["Description"]},
                                    {"message", asked["MotD"]},
                                    {"bannerImageUrl", ""},
                                    {"recruiting", asked["Recruiting"].AsInt().value_or(Open)},
                                    {"minTownLevel", asked["MinLevel"].AsInt().value_or(1)},
                                    {"members", Json::Object({{a_call.Caller().handle, int32_t(Master)}})}});
  Database& state = a_call.server.State();
  state.Execute("insert into guilds (record) values (?)", record.ToText());
  a_call.statusMessage = std::to_string(state.Query("select max(id) as id from guilds")[0].Whole("id"));
  return "";
}

// Whatever is told of it.
Json EditGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  RequireRole(a_call, guild, Officer);
  const Json asked = a_call.Record("a_data");
  for (const auto& [from, to] :
       {std::pair("Description", "description"), std::pair("MotD", "message"), std::pair("Recruiting", "recruiting"),
        std::pair("Status", "recruiting"), std::pair("MinLevel", "minTownLevel")}) {
    if (!asked[from].IsNull()) guild.record.Set(to, asked[from]);
  }
  Store(a_call, guild);
  return "";
}

Json AddMember(ServerCall& a_call) {
  const Json asked = a_call.Record("a_data");
  Guild guild = GuildById(a_call, TextIn(asked, "GuildID"));
  const std::string joiner = TextIn(asked, "PlayerID");
  if (guild.record["recruiting"].AsInt() != Open) RequireRole(a_call, guild, Officer);
  Join(a_call, guild, joiner, Member);
  Store(a_call, guild);
  return "";
}

Json RemoveMember(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  RequireRole(a_call, guild, Officer);
  const std::string other = TextIn(a_call.Record("a_data"), "PlayerID");
  if (!guild.RoleOf(other)) Refuse(TargetNotInThisGuild, "The player is not in this guild.");
  Remove(guild, other);
  Store(a_call, guild);
  return "";
}

Json SetRole(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  RequireRole(a_call, guild, Master);
  const Json asked = a_call.Record("a_data");
  const std::string other = TextIn(asked, asked.Find("TargetPlayerID") ? "TargetPlayerID" : "PlayerID");
  if (!guild.RoleOf(other)) Refuse(TargetNotInThisGuild, "The player is not in this guild.");
  const int32_t role = asked["Role"].AsInt().value_or(Member);
  if (role == Master) guild.Members().Set(a_call.Caller().handle, int32_t(Officer));
  guild.Members().Set(other, role);
  Store(a_call, guild);
  return "";
}

Json InvitePlayer(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  RequireRole(a_call, guild, Officer);
  const std::string other = TextIn(a_call.Record("a_data"), "PlayerID");
  if (!a_call.server.FindByHandle(other)) Refuse(UnknownPlayer, "There is no such player.");
  guild.Invites().Set(other, true);
  Store(a_call, guild);
  return "";
}

Json RequestMembership(ServerCall& a_call) {
  Guild guild = GuildById(a_call, TextIn(a_call.Record("a_data"), "GuildID"));
  if (guild.record["recruiting"].AsInt() == Closed) Refuse(NoNewMembers, "The guild is closed.");
  guild.Requests().Set(a_call.Caller().handle, true);
  Store(a_call, guild);
  return "";
}

// The invited player answers an invitation, an officer a request.
template <bool IsInvite>
Json Answer(ServerCall& a_call) {
  constexpr int32_t c_accept = 0;
  const Json asked = a_call.Record("a_data");
  Guild guild = GuildById(a_call, TextIn(asked, "GuildID"));
  const std::string other = TextIn(asked, "PlayerID");
  Json& list = IsInvite ? guild.Invites() : guild.Requests();
  if (!list.Find(other)) Refuse(UnknownPlayer, "Nobody asked for this.");
  if (other != a_call.Caller().handle) RequireRole(a_call, guild, Officer);
  if (asked["Action"].AsInt() == c_accept) {
    if (!IsInvite) RequireRole(a_call, guild, Officer);
    Join(a_call, guild, other, Member);
  } else {
    list = Without(list, other);
  }
  Store(a_call, guild);
  return "";
}

Json LeaveGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  Remove(guild, a_call.Caller().handle);
  Store(a_call, guild);
  return "";
}

Json DeleteGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  RequireRole(a_call, guild, Master);
  guild.Members() = Json::Object();
  Store(a_call, guild);
  return "";
}

// Only of a master whom nobody plays.
Json Usurp(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call);
  const Json members = guild.Members();
  for (const JsonMember& member : members.Members()) {
    if (member.value.AsInt() != Master) continue;
    const Player* master = a_call.server.FindByHandle(member.name);
    if (master && !master->device.empty()) Refuse(CantUsurpGuildMaster, "The master still plays.");
    guild.Members().Set(std::string(member.name), int32_t(Member));
  }
  guild.Members().Set(a_call.Caller().handle, int32_t(Master));
  Store(a_call, guild);
  return "";
}

}  // namespace

int64_t GameServer::GuildOf(const Player& a_player) {
  const std::optional<Guild> guild = FindGuild(*this, a_player.handle);
  return guild ? guild->id : 0;
}

void AddGuildCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"AddMember", &AddMember},
      {"BrowseGuilds", &BrowseGuilds},
      {"CreateGuild", &CreateGuild},
      {"DeleteGuild", &DeleteGuild},
      {"EditMember", &SetRole},
      {"GetAvailableBannerImages", &NoItems},
      {"GetGuildByID", &GetGuildByID},
      {"GetGuildByName", &GetGuildByName},
      {"GetGuildForPlayer", &GetGuildOfPlayer},
      {"GetGuildInvites", &GetGuildInvites},
      {"GetGuildRequests", &GetGuildRequests},
      {"GetPlayerGuild", &GetGuildOfPlayer},
      {"GetPlayerInvites", &GetPlayerInvites},
      {"GetPlayerRequests", &GetPlayerRequests},
      {"InvitePlayer", &InvitePlayer},
      {"LeaveGuild", &LeaveGuild},
      {"MasterEditGuild", &EditGuild},
      {"OfficerEditGuild", &EditGuild},
      {"RemoveMember", &RemoveMember},
      {"RequestMembership", &RequestMembership},
      {"SearchGuilds", &SearchGuilds},
      {"SetGuildMemberRole", &SetRole},
      {"SetGuildRecruitmentStatus", &EditGuild},
      {"UpdateInvite", &Answer<true>},
      {"UpdatePlayerGuildState", &UpdateState},
      {"UpdateRequest", &Answer<false>},
      {"UsurpGuildMaster", &Usurp},
  };
  for (const auto& [name, call] : calls) a_game["QorvGuildAPI/" + std::string(name)] = call;
  a_platform["GuildService/getMembers"] = &GetMembers;
}

}  // namespace qorv
