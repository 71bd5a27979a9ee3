// Changes of guilds by their members. Founding a guild, changing its banner and taking over its leadership have a
// price.
#include <algorithm>

#include "server/Gifts.h"
#include "server/Guild.h"
#include "server/PlayerGame.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {
namespace {

Guild OwnGuild(ServerCall& a_call, Guild::Role a_role) {
  std::optional<Guild> guild = Guild::Of(a_call.server, a_call.Caller().handle);
  if (!guild) Guild::Refuse(GuildErrorCode::CallerNotInAnyGuild, "The player has no guild.");
  const std::string named =
      a_call.Has("a_data") ? TextIn(a_call.ReadJson("a_data"), "GuildID") : a_call.Text("a_guildID");
  if (!named.empty() && named != std::to_string(guild->id)) {
    Guild::Refuse(GuildErrorCode::CallerNotInThisGuild, "The player is in another guild.");
  }
  guild->RequireRole(a_call.Caller(), a_role);
  return std::move(*guild);
}

// `a_shown` is the price that the client has displayed.
void Pay(ServerCall& a_call, Enums::RTYPE a_resource, int32_t a_amount, std::optional<int32_t> a_shown = {}) {
  if (a_amount < 1) return;
  if (a_shown.value_or(a_amount) < a_amount) {
    Guild::Refuse(GuildErrorCode::TransactionFail, "The price is " + std::to_string(a_amount) + ".",
                  Json::Object({{"reason", "NewPrice"}}));
  }
  PlayerGame game(a_call.server, a_call.Caller());
  if (game.Data().Info->GetResourceBalance(a_resource) < a_amount) {
    Guild::Refuse(GuildErrorCode::TransactionFail, "The player cannot pay " + std::to_string(a_amount) + ".",
                  Json::Object({{"reason", "InsufficentFunds"}}));
  }
  game.Pay(a_resource, a_amount);
  game.Store();
}
void Pay(ServerCall& a_call, const ResourceData& a_price, std::optional<int32_t> a_shown = {}) {
  Pay(a_call, a_price.ResourceType(), a_price.Amount(), a_shown);
}

// --- Members ---

// Called when a player has joined or founded a guild. Removes his join requests and invitations from all guilds.
void SetGuild(GameServer& a_server, Player& a_player, const Guild& a_guild) {
  for (Guild& guild : Guild::All(a_server)) {
    if (!guild.Requests().Find(a_player.handle) && !guild.Invites().Find(a_player.handle)) continue;
    guild.At("requests").Remove(a_player.handle);
    guild.At("invites").Remove(a_player.handle);
    guild.Store(a_server);
  }
  Json& own = a_player.At("m_clientGuildData");
  own.Set("CurrentGuildID", std::to_string(a_guild.id));
  own.Set("m_guildJoinTime", a_server.Milliseconds());
  a_player.isChanged = true;
}

// Returns the data of the new guild for the client.
Json Join(ServerCall& a_call, Guild& a_guild, const std::string& a_handle) {
  Player* joiner = a_call.server.FindByHandle(a_handle);
  if (!joiner) Guild::Refuse(GuildErrorCode::UnknownPlayer, "Unknown player " + a_handle + ".");
  if (Guild::Of(a_call.server, a_handle)) Guild::Refuse(GuildErrorCode::JoinerInOtherGuild, "The player has a guild.");
  if (a_guild.Members().Members().size() >= size_t{Guild::c_maxMembers}) {
    Guild::Refuse(GuildErrorCode::GuildFull, "The guild is full.");
  }
  if (joiner->Level() < Guild::Rules().JoinGuildMinPlayerLevel())
    Guild::Refuse(GuildErrorCode::QORV_PlayerFailsGlobalLevelReq, "The player's level is too low.");
  if (joiner->Level() < a_guild.record["minTownLevel"].AsInt().value_or(1)) {
    Guild::Refuse(GuildErrorCode::QORV_PlayerFailsGuildLevelReq, "The player's level is too low for this guild.");
  }
  WeeklySafe::Exclude(a_call.server, a_guild, a_handle);
  a_guild.At("members").Set(a_handle, int32_t(Guild::Member));
  a_guild.At("sentAway").Remove(a_handle);
  a_guild.Store(a_call.server);
  SetGuild(a_call.server, *joiner, a_guild);
  a_guild.PostNews(a_call.server, joiner->name + " has joined the guild.");
  return Json::Object({{"GuildID", std::to_string(a_guild.id)}, {"JoinTime", a_call.server.Milliseconds()}});
}

// Returns the member with the highest role. Among equals, real players are preferred to neighbours, then the longest
// membership decides.
std::string NextMaster(ServerCall& a_call, const Guild& a_guild) {
  const auto rank = [&](const JsonMember& a_member) {
    const Player* player = a_call.server.FindByHandle(a_member.name);
    return std::pair(a_member.value.AsInt().value_or(0), player && player->IsHuman());
  };
  return std::string(std::ranges::max_element(a_guild.Members().Members(), {}, rank)->name);
}

void AnnounceMaster(ServerCall& a_call, const Guild& a_guild, const std::string& a_handle) {
  const Player* master = a_call.server.FindByHandle(a_handle);
  if (master) a_guild.PostNews(a_call.server, master->name + " leads the guild now.");
}

// If the master leaves, the guild gets a new one.
void Leave(ServerCall& a_call, Guild& a_guild, const std::string& a_handle, const char* a_how) {
  const bool wasMaster = a_guild.RoleOf(a_handle) == Guild::Master;
  a_guild.At("members").Remove(a_handle);
  const bool hasMembers = !a_guild.Members().Members().empty();
  const std::string next = wasMaster && hasMembers ? NextMaster(a_call, a_guild) : "";
  if (!next.empty()) a_guild.At("members").Set(next, int32_t(Guild::Master));
  a_guild.Store(a_call.server);
  Player* player = a_call.server.FindByHandle(a_handle);
  if (!player) return;
  Gifts::Dismiss(a_call.server, *player);
  WeeklySafe::SendUnopened(a_call.server, *player);
  if (hasMembers) a_guild.PostNews(a_call.server, player->name + a_how);
  if (!next.empty()) AnnounceMaster(a_call, a_guild, next);
  Json& own = player->At("m_clientGuildData");
  own.Set("CurrentGuildID", "");
  own.Set("m_guildJoinTime", 0.0);
  own.Set("JoinedGuild", true);
  player->isChanged = true;
}

Json AddMember(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Guild guild = Guild::ById(a_call.server, TextIn(request, "GuildID"));
  const std::string joiner = TextIn(request, "PlayerID");
  if (joiner != a_call.Caller().handle) {
    guild.RequireRole(a_call.Caller(), Guild::Officer);
  } else if (guild.RecruitingOf(a_call.server, joiner) != Guild::Open) {
    Guild::Refuse(GuildErrorCode::NoNewMembers, "The player can only join after an invitation or a join request.");
  }
  return Join(a_call, guild, joiner);
}

Json RemoveMember(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Officer);
  const std::string other = TextIn(a_call.ReadJson("a_data"), "PlayerID");
  const std::optional<int32_t> role = guild.RoleOf(other);
  if (!role) Guild::Refuse(GuildErrorCode::TargetNotInThisGuild, "The player is not in this guild.");
  if (*role >= Guild::Officer) guild.RequireRole(a_call.Caller(), Guild::Master);
  guild.At("sentAway").Set(other, true);
  Leave(a_call, guild, other, " was removed from the guild.");
  a_call.server.Notify(other, "RemovedFromGuild", Json::Object());
  return "";
}

Json LeaveGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Member);
  Leave(a_call, guild, a_call.Caller().handle, " has left the guild.");
  return "";
}

Json DeleteGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Master);
  const Json members = guild.Members();
  for (const JsonMember& member : members.Members()) Leave(a_call, guild, member.name, " has left the guild.");
  return "";
}

int32_t RoleIn(const Json& a_request) {
  return std::clamp<int32_t>(a_request["Role"].AsInt().value_or(0), Guild::Member, Guild::Master);
}
// When a new master is appointed, the previous one becomes an officer.
Json GiveRole(ServerCall& a_call, Guild& a_guild, const std::string& a_handle, int32_t a_role) {
  if (!a_guild.RoleOf(a_handle))
    Guild::Refuse(GuildErrorCode::TargetNotInThisGuild, "The player is not in this guild.");
  const Json members = a_guild.Members();
  for (const JsonMember& member : members.Members()) {
    const bool isReplaced = a_role == Guild::Master && member.value.AsInt() == Guild::Master;
    if (isReplaced) a_guild.At("members").Set(member.name, int32_t(Guild::Officer));
  }
  a_guild.At("members").Set(a_handle, a_role);
  a_guild.Store(a_call.server);
  if (a_role == Guild::Master) AnnounceMaster(a_call, a_guild, a_handle);
  return "";
}

Json SetRole(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Member);
  const Json request = a_call.ReadJson("a_data");
  const std::string other = TextIn(request, "TargetPlayerID");
  const bool isNewOfficer = RoleIn(request) == Guild::Officer && guild.RoleOf(other) == Guild::Member;
  guild.RequireRole(a_call.Caller(), isNewOfficer ? Guild::Officer : Guild::Master);
  if (RoleIn(request) != Guild::Master && other == a_call.Caller().handle) {
    Guild::Refuse(GuildErrorCode::MasterRequired, "The guild needs a master.");
  }
  return GiveRole(a_call, guild, other, RoleIn(request));
}
// Used by the developer console; the caller need not be a member.
Json ForceRole(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Guild guild = Guild::ById(a_call.server, TextIn(request, "GuildID"));
  return GiveRole(a_call, guild, TextIn(request, "PlayerID"), RoleIn(request));
}

// If the player cannot afford the whole price, he can pay the rest with another resource.
void PayToUsurp(ServerCall& a_call, const Json& a_request) {
  const ResourceData& price = Guild::Rules().UsurpGuildMasterResourceCost();
  const bool isSplit = a_request["SecondaryCost"].AsInt().value_or(0) > 0;
  const PayThroughTemplate* split = isSplit ? PayThroughManager::Find(price.ResourceType()) : nullptr;
  if (!split) return Pay(a_call, price, a_request["PrimaryCost"].AsInt());
  const int32_t first = std::clamp(a_request["PrimaryCost"].AsInt().value_or(0), 0, price.Amount());
  Pay(a_call, split->m_primaryResourceType, first);
  Pay(a_call, split->m_secondaryResourceType, split->GetResourceCost(price.Amount() - first, true),
      a_request["SecondaryCost"].AsInt());
}

// Only possible if the master has stopped playing.
Json Usurp(ServerCall& a_call) {
  const double since = a_call.server.Milliseconds() - Guild::Rules().GuildMasterUsurpTimeInMillis();
  Guild guild = OwnGuild(a_call, Guild::Member);
  const Json members = guild.Members();
  for (const JsonMember& member : members.Members()) {
    if (member.value.AsInt() != Guild::Master) continue;
    const Player* master = a_call.server.FindByHandle(member.name);
    if (master && a_call.server.LastSeen(*master) > since) {
      Guild::Refuse(GuildErrorCode::CantUsurpGuildMaster, "The master was online recently.");
    }
    guild.At("members").Set(member.name, int32_t(Guild::Member));
  }
  PayToUsurp(a_call, a_call.Has("a_data") ? a_call.ReadJson("a_data") : Json());
  guild.At("members").Set(a_call.Caller().handle, int32_t(Guild::Master));
  guild.Store(a_call.server);
  AnnounceMaster(a_call, guild, a_call.Caller().handle);
  return "";
}

// Used by the developer console: leaves the guild without a master, so that a member can take over.
Json RemoveMaster(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Member);
  const Json members = guild.Members();
  for (const JsonMember& member : members.Members()) {
    if (member.value.AsInt() == Guild::Master) guild.At("members").Set(member.name, int32_t(Guild::Member));
  }
  guild.Store(a_call.server);
  return "";
}

// --- Invitations and join requests ---

Json InvitePlayer(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Officer);
  const std::string other = TextIn(a_call.ReadJson("a_data"), "PlayerID");
  if (!a_call.server.FindByHandle(other)) Guild::Refuse(GuildErrorCode::UnknownPlayer, "Unknown player " + other + ".");
  guild.At("invites").Set(other, true);
  guild.Store(a_call.server);
  return "";
}

Json RequestMembership(ServerCall& a_call) {
  Guild guild = Guild::ById(a_call.server, TextIn(a_call.ReadJson("a_data"), "GuildID"));
  if (guild.record["recruiting"].AsInt() == Guild::Closed) {
    Guild::Refuse(GuildErrorCode::NoNewMembers, "The guild is closed.");
  }
  if (Guild::Of(a_call.server, a_call.Caller().handle)) {
    Guild::Refuse(GuildErrorCode::JoinerInOtherGuild, "The player has a guild.");
  }
  guild.At("requests").Set(a_call.Caller().handle, true);
  guild.Store(a_call.server);
  return "";
}

// For an answer to a join request that does not exist any more. Accepting it is an error, unless another officer has
// accepted it already.
void CheckAnswered(ServerCall& a_call, const Guild& a_guild, const std::string& a_applicant, bool a_isAccepted) {
  a_guild.RequireRole(a_call.Caller(), Guild::Officer);
  if (!a_isAccepted || a_guild.RoleOf(a_applicant)) return;
  const bool hasOther = Guild::Of(a_call.server, a_applicant).has_value();
  Guild::Refuse(hasOther ? GuildErrorCode::RequestorInOtherGuild : GuildErrorCode::NoRequests,
                "The join request does not exist any more.", Json::Object({{"guild", std::to_string(a_guild.id)}}));
}

// Only neighbours send a letter, so that no player appears as the author of a text that he has not written.
void SendAnswer(ServerCall& a_call, const Guild& a_guild, const std::string& a_applicant, const char* a_text) {
  const Player* player = a_call.server.FindByHandle(a_applicant);
  if (!player || !player->IsHuman() || a_call.Caller().IsHuman()) return;
  a_call.server.SendMail(
      Json::Object({{"sender", a_call.Caller().handle}, {"subject", a_guild.record["name"]}, {"body", a_text}}),
      a_applicant);
}

constexpr int32_t c_accept = 0;  // value of "Action"; all others decline or cancel

// Invited players accept or decline their invitation. Officers can cancel it.
Json UpdateInvite(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Guild guild = Guild::ById(a_call.server, TextIn(request, "GuildID"));
  const std::string invited = TextIn(request, "PlayerID");
  const bool isOwn = invited == a_call.Caller().handle;
  if (!guild.Invites().Find(invited)) Guild::Refuse(GuildErrorCode::UnknownPlayer, "The invitation does not exist.");
  if (request["Action"].AsInt() == c_accept) {
    if (!isOwn) Guild::Refuse(GuildErrorCode::UnknownPlayer, "Only the invited player can accept the invitation.");
    return Join(a_call, guild, invited);
  }
  if (!isOwn) guild.RequireRole(a_call.Caller(), Guild::Officer);
  guild.At("invites").Remove(invited);
  guild.Store(a_call.server);
  return "";
}

// Officers accept or decline a join request. The player who has sent it can cancel it.
Json UpdateRequest(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Guild guild = Guild::ById(a_call.server, TextIn(request, "GuildID"));
  const std::string applicant = TextIn(request, "PlayerID");
  const bool isAccepted = request["Action"].AsInt() == c_accept;
  const bool isOwn = applicant == a_call.Caller().handle;
  if (!guild.Requests().Find(applicant)) {
    if (isOwn) Guild::Refuse(GuildErrorCode::UnknownPlayer, "The join request does not exist.");
    CheckAnswered(a_call, guild, applicant, isAccepted);
    return "";
  }
  if (isAccepted || !isOwn) guild.RequireRole(a_call.Caller(), Guild::Officer);
  if (isAccepted) {
    const Json joined = Join(a_call, guild, applicant);
    if (!isOwn) {
      a_call.server.Notify(applicant, "GuildRequestAcceptedPN",
                           Json::Object({{"GuildRequestAccptedGuildiID", joined["GuildID"]}}));
      SendAnswer(a_call, guild, applicant, "Welcome! You are one of us now. There is always a chair for you.");
    }
    return joined;
  }
  guild.At("requests").Remove(applicant);
  guild.Store(a_call.server);
  if (!isOwn) {
    SendAnswer(a_call, guild, applicant,
               "Our guild can't take you in right now. Other guilds may have a chair for you.");
  }
  return "";
}

// --- Name, texts and banner ---

void CheckBanner(ServerCall& a_call, const std::string& a_key) {
  if (a_call.server.Banner(a_key).empty())
    Guild::Refuse(GuildErrorCode::UnknownBannerImage, "Unknown banner " + a_key + ".");
}

// Limits the size in bytes to what clients allow. All members load these texts every minute.
void CheckTexts(const Json& a_request) {
  if (TextIn(a_request, "Description").size() > 4 * 120) {
    Guild::Refuse(GuildErrorCode::DescriptionTooLong, "The description is too long.");
  }
  if (TextIn(a_request, "MotD").size() > 4 * 200) {
    Guild::Refuse(GuildErrorCode::InvalidGuildMotD, "The message is too long.");
  }
}
int32_t Recruiting(const Json& a_number) {
  return std::clamp<int32_t>(a_number.AsInt().value_or(Guild::Open), Guild::Open, Guild::Closed);
}

void CheckName(ServerCall& a_call, const std::string& a_name) {
  constexpr size_t c_maxLength = 4 * 30;
  if (a_name.empty()) Guild::Refuse(GuildErrorCode::InvalidGuildName, "The name is empty.");
  if (a_name.size() > c_maxLength) Guild::Refuse(GuildErrorCode::NameTooLong, "The name is too long.");
  for (const Guild& guild : Guild::All(a_call.server)) {
    if (guild.record["name"].AsText() == a_name) Guild::Refuse(GuildErrorCode::NameTaken, "The name is taken.");
  }
}

Json CreateGuild(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Player& founder = a_call.Caller();
  CheckName(a_call, TextIn(request, "Name"));
  CheckTexts(request);
  if (Guild::Of(a_call.server, founder.handle)) {
    Guild::Refuse(GuildErrorCode::CreateAlreadyInGuild, "The player has a guild.");
  }
  if (founder.Level() < Guild::Rules().CreateGuildMinPlayerLevel()) {
    Guild::Refuse(GuildErrorCode::QORV_PlayerFailsGlobalLevelReq, "The player's level is too low.");
  }
  const std::string banner = request["BannerImage"].AsText().value_or(Guild::c_defaultBanner);
  CheckBanner(a_call, banner);
  Pay(a_call, Guild::Rules().CreateGuildResourceCost(), request["Price"].AsInt());
  const Guild guild = Guild::Create(a_call.server, TextIn(request, "Name"), founder,
                                    Json::Object({{"description", TextIn(request, "Description")},
                                                  {"message", TextIn(request, "MotD")},
                                                  {"banner", banner},
                                                  {"recruiting", Recruiting(request["Recruiting"])},
                                                  {"minTownLevel", request["MinLevel"].AsInt().value_or(1)}}));
  SetGuild(a_call.server, founder, guild);
  a_call.statusMessage = std::to_string(guild.id);
  return "";
}

// Updates only the properties that are given.
Json EditGuild(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Officer);
  const Json request = a_call.ReadJson("a_data");
  CheckTexts(request);
  const std::string banner = TextIn(request, "Banner");
  if (!banner.empty()) {
    guild.RequireRole(a_call.Caller(), Guild::Master);
    CheckBanner(a_call, banner);
    Pay(a_call, Guild::Rules().ChangeGuildBannerResourceCost(), request["Price"].AsInt());
    guild.record.Set("banner", banner);
  }
  for (const auto& [from, to] : {std::pair("Description", "description"), std::pair("MotD", "message")}) {
    if (const auto text = request[from].AsText()) guild.record.Set(to, *text);
  }
  for (const char* name : {"Recruiting", "Status"}) {
    if (request[name].AsInt()) guild.record.Set("recruiting", Recruiting(request[name]));
  }
  if (const auto level = request["MinLevel"].AsInt()) guild.record.Set("minTownLevel", *level);
  guild.Store(a_call.server);
  return "";
}

Json ChangeBanner(ServerCall& a_call) {
  Guild guild = OwnGuild(a_call, Guild::Master);
  CheckBanner(a_call, a_call.Text("a_bannerImageKey"));
  const auto shown = a_call.Has("a_price") ? std::optional(a_call.Int("a_price")) : std::nullopt;
  Pay(a_call, Guild::Rules().ChangeGuildBannerResourceCost(), shown);
  guild.record.Set("banner", a_call.Text("a_bannerImageKey"));
  guild.Store(a_call.server);
  return "";
}

// Used by the developer console. The score cannot be changed, because it is calculated from the members.
Json EditAnyGuild(ServerCall& a_call) {
  const Json request = a_call.ReadJson("a_data");
  Guild guild = Guild::ById(a_call.server, TextIn(request, "GuildID"));
  const Json& changes = request["UpdatedProperties"];
  for (const JsonMember& change : changes.Members()) {
    if (change.name == "name") CheckName(a_call, change.value.AsText().value_or(""));
    if (change.name == "bannerImageKey") CheckBanner(a_call, change.value.AsText().value_or(""));
    if (change.name == "minLevel") {
      guild.record.Set("minTownLevel", change.value.AsInt().value_or(1));
    } else {
      guild.record.Set(change.name == "bannerImageKey" ? "banner" : change.name, change.value);
    }
  }
  guild.Store(a_call.server);
  return "";
}

// Does nothing: the score is always calculated from the members.
Json ReconcileScore(ServerCall&) {
  return "";
}

Json GetBanners(ServerCall& a_call) {
  return a_call.server.Banners();
}

}  // namespace

void Guild::RequireRole(const Player& a_player, Role a_role) const {
  if (RoleOf(a_player.handle).value_or(-1) >= a_role) return;
  Refuse(a_role == Master ? GuildErrorCode::MasterRequired : GuildErrorCode::OfficerRequired,
         "The player's role does not allow this.");
}

Guild Guild::Create(GameServer& a_server, const std::string& a_name, const Player& a_master, const Json& a_about) {
  Guild guild{0, a_about};
  guild.record.Set("name", a_name);
  guild.At("members").Set(a_master.handle, int32_t(Master));
  // Clients keep the chat and the data of a guild by its id, so the ids of deleted guilds are not reused.
  Database& state = a_server.State();
  state.Execute(
      "insert into numbers select 'guild', ifnull(max(id), 0) + 1 from guilds where true "
      "on conflict (name) do update set value = max(value + 1, excluded.value)");
  guild.id = state.Query("select value from numbers where name = 'guild'")[0].Integer("value");
  state.Execute("insert into guilds values (?, ?)", guild.id, guild.record.ToText());
  return guild;
}

void AddGuildChangeCalls(GameServer::Calls& a_game) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"AddMember", &AddMember},
      {"CSREditGuild", &EditAnyGuild},
      {"CSRRemoveGuildMaster", &RemoveMaster},
      {"ChangeGuildBanner", &ChangeBanner},
      {"CreateGuild", &CreateGuild},
      {"DeleteGuild", &DeleteGuild},
      {"EditMember", &ForceRole},
      {"GetAvailableBannerImages", &GetBanners},
      {"InvitePlayer", &InvitePlayer},
      {"LeaveGuild", &LeaveGuild},
      {"MasterEditGuild", &EditGuild},
      {"OfficerEditGuild", &EditGuild},
      {"ReconcileGuildScore", &ReconcileScore},
      {"RemoveMember", &RemoveMember},
      {"RequestMembership", &RequestMembership},
      {"SetGuildMemberRole", &SetRole},
      {"SetGuildRecruitmentStatus", &EditGuild},
      {"UpdateInvite", &UpdateInvite},
      {"UpdateRequest", &UpdateRequest},
      {"UsurpGuildMaster", &Usurp},
  };
  for (const auto& [name, call] : calls) a_game["QorvGuildAPI/" + std::string(name)] = call;
}

}  // namespace qorv
