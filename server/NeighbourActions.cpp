// The actions of simulated neighbours and their timing.
#include <algorithm>
#include <array>
#include <set>

#include "server/CloseFriends.h"
#include "server/Gifts.h"
#include "server/Guild.h"
#include "server/Neighbours.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

const Neighbours::ActionKind Neighbours::c_kinds[] = {
    {"greet", &Neighbours::GreetMember},
    {"answer", &Neighbours::AnswerChat},
    {"talk", &Neighbours::ChatInGuild},
    {"gossip", &Neighbours::ChatInPublic},
    {"ask", &Neighbours::RequestTokens},
    {"give", &Neighbours::DonateTokens},
    {"win stars", &Neighbours::WinStars},
    {"apply", &Neighbours::JoinPlayersGuild},
    {"judge", &Neighbours::AnswerJoinRequest},
    {"follow invitation", &Neighbours::AnswerInvitation},
    {"ask for friendship", &Neighbours::SendFriendRequest},
    {"accept friendship", &Neighbours::AcceptFriendRequest},
    {"send gift", &Neighbours::SendGift},
    {"move next door", &Neighbours::BecomeCloseFriend},
    {"win fight", &Neighbours::AddVictory},
    {"raid", &Neighbours::AttackTown},
};

constexpr size_t c_maxJoining = 8;  // number of neighbours who join a player's guild

static bool IsHuman(const Player* a_player) {
  return a_player && a_player->IsHuman();
}

static bool IsOpen(const GameServer& a_server, const DatabaseRow& a_row, const Json& a_request) {
  return static_cast<double>(a_row.Integer("ends")) > a_server.Milliseconds() &&
         Number(a_request, "m_amountReceived") < Number(a_request, "m_amount");
}
// Returns the neighbours with an open token request.
static std::set<std::string> FindRequesters(GameServer& a_server, int64_t a_guild) {
  std::set<std::string> requesters;
  for (const DatabaseRow& row : a_server.State().Query("select * from gifts where guild = ?", a_guild)) {
    const bool isOpen = IsOpen(a_server, row, Json::Parse(row.Text("record")));
    if (isOpen && !IsHuman(a_server.FindByHandle(row.Text("handle")))) requesters.insert(row.Text("handle"));
  }
  return requesters;
}

// --- Scheduling ---

void Neighbours::Schedule(const Action& a_action, TimeSpan a_after) {
  const double time = m_server.Milliseconds() + a_after.TotalMilliseconds();
  m_server.State().Execute("insert into deeds (name, around, about, time) values (?, ?, ?, ?)", a_action.name,
                           a_action.target, a_action.detail, static_cast<int64_t>(time));
}

bool Neighbours::IsScheduled(const char* a_name, const std::string& a_target) {
  return !m_server.State()
              .Query("select 1 as there from deeds where name = ? and around = ?", a_name, a_target)
              .empty();
}

// Runs the action with the clock set to its planned time, which may be long ago if nobody has sent a request since.
void Neighbours::RunAt(const Action& a_action, double a_time) {
  const TimeSpan back = TimeSpan::FromMilliseconds(a_time - m_server.Milliseconds());
  m_server.AdvanceClock(back);
  m_random.seed(m_server.Random());
  try {
    const auto* kind = std::ranges::find(c_kinds, a_action.name, &ActionKind::name);
    if (kind != std::end(c_kinds)) (this->*kind->run)(a_action);
  } catch (const Refusal& refusal) {
    m_server.Log("neighbour action refused, " + a_action.name + ": " + refusal.what());
  } catch (const std::exception& error) {  // a failure must not prevent the player's call
    m_server.Log("failed neighbour action, " + a_action.name + ": " + error.what());
  }
  m_server.AdvanceClock(TimeSpan() - back);
}

void Neighbours::BeforeCall(const std::string& a_name, ServerCall& a_call) {
  constexpr double c_second = 1000;
  constexpr int32_t c_maxActions = 150;  // more than ScheduleRecurring leaves after a long absence
  const bool isSocial = a_name.starts_with("QorvGuildAPI/") || a_name.starts_with("ChatService/") ||
                        a_name.starts_with("FriendService/") || a_name.starts_with("CloseFriendsAPI/") ||
                        a_name == "AttackLedger/GetBattleRecords";
  if (!isSocial || !IsHuman(a_call.player)) return;
  Database& state = m_server.State();
  const std::string asked = "asked " + a_call.player->handle;
  const auto before = state.Query("select value from numbers where name = ?", asked);
  const double now = m_server.Milliseconds();
  const double answered = before.empty() ? 0 : static_cast<double>(before[0].Integer("value"));
  const double left = a_call.player->record["Info"]["m_lastAccessTime"].AsNumber().value_or(0);
  const double last = std::max(answered, std::min(left, now));
  // Clients treat a donation as known if it is older than their last response or than the end of their last visit. So
  // new actions must be at least a second later.
  if (now - last < 2 * c_second) return;
  state.Execute("insert or replace into numbers values (?, ?)", asked, static_cast<int64_t>(now));

  const std::optional<Guild> guild = Guild::Of(m_server, a_call.player->handle);
  const std::string home = guild ? guild->Channel() : "";
  const Json channels = GameServer::PublicChannels();
  const std::string channel = channels.Find(a_call.Text("chatChannel")) ? a_call.Text("chatChannel") : "";
  ScheduleRecurring(a_call, home, channel);
  ScheduleAttack(*a_call.player, last);
  for (int32_t i = 0; i < c_maxActions; ++i) {
    const auto due = state.Query(
        "select * from deeds where time <= ? and around != '' and around in (?, ?, ?) order by time, id limit 1",
        static_cast<int64_t>(now), a_call.player->handle, home, channel);
    if (due.empty()) return;
    state.Execute("delete from deeds where id = ?", due[0].Integer("id"));
    const Action action{due[0].Text("name"), due[0].Text("around"), due[0].Text("about")};
    const double first = action.target == a_call.player->handle ? last + c_second : 0;
    RunAt(action, std::clamp(static_cast<double>(due[0].Integer("time")), first, now - c_second));
  }
}

void Neighbours::ScheduleRecurring(ServerCall& a_call, const std::string& a_guild, const std::string& a_channel) {
  constexpr int32_t c_minute = 60, c_hour = 60 * c_minute;
  m_random.seed(m_server.Random());
  const auto keep = [&](const char* a_name, const std::string& a_target, TimeSpan a_after) {
    if (!a_target.empty() && !IsScheduled(a_name, a_target)) Schedule({a_name, a_target, ""}, a_after);
  };
  const std::string& self = a_call.player->handle;
  keep("ask for friendship", self, RandomDelay(5 * c_minute, 15 * c_minute));
  if (!NeighboursWithRelation(self, "friend").empty()) keep("send gift", self, RandomDelay(2 * c_minute, c_hour));
  keep("gossip", a_channel, TimeSpan::FromMinutes(-15));
  keep("talk", a_guild, RandomDelay(2 * c_minute, 6 * c_minute));
  const std::optional<Guild> guild = GuildAt(a_guild);
  if (guild && FindRequesters(m_server, guild->id).empty()) {
    m_server.State().Execute("delete from deeds where name = 'ask' and around = ?", a_guild);
  }
  keep("ask", a_guild, TimeSpan::FromSeconds(-1));
  keep("win stars", a_guild, RandomDelay(c_minute, 8 * c_hour));
  if (guild && guild->RoleOf(a_call.player->handle) == Guild::Master)
    keep("apply", a_guild, RandomDelay(c_minute, c_minute));
  // After a long absence, only the latest actions are run. The last complete week of the guild's safe may have begun 12
  // days ago.
  constexpr int32_t c_day = 24 * c_hour;
  for (const auto& [name, most] :
       {std::pair("gossip", 15 * c_minute), std::pair("talk", 15 * c_minute), std::pair("ask", 15 * c_minute),
        std::pair("win stars", 12 * c_day), std::pair("ask for friendship", 2 * c_day),
        std::pair("send gift", 2 * c_day), std::pair("win fight", 2 * c_day)}) {
    const auto first = static_cast<int64_t>(m_server.Milliseconds() - 1000.0 * most);
    m_server.State().Execute("update deeds set time = ? where name = ? and around in (?, ?, ?) and time < ?", first,
                             name, self, a_guild, a_channel, first);
  }
}

// Plans at most one attack per absence of six hours or more, and none before the player has seen the report of the
// previous one and has finished the introduction.
void Neighbours::ScheduleAttack(const Player& a_player, double a_lastSeen) {
  const double away = m_server.Milliseconds() - a_lastSeen;
  if (a_lastSeen <= 0 || away < TimeSpan::FromHours(6).TotalMilliseconds() || IsScheduled("raid", a_player.handle))
    return;
  if (!a_player.HasFinishedIntroduction()) return;
  const Json reports = m_server.ReportsOf(a_player);
  const auto isNew = [](const Json& a_report) { return !a_report["m_hasBeenViewed"].AsBool().value_or(false); };
  if (std::ranges::any_of(reports.Items(), isNew)) return;
  Schedule({"raid", a_player.handle, ""}, TimeSpan::FromMilliseconds(-away / 2));
}

// --- Reactions to players ---

// Returns the kind of answer for a chat line, by its keywords.
static const char* KindOf(const std::string& a_line) {
  std::string line = " " + a_line + " ";
  for (char& sign : line) {
    if (sign >= 'A' && sign <= 'Z') sign = static_cast<char>(sign - 'A' + 'a');
  }
  const auto has = [&](std::initializer_list<std::string_view> a_words) {
    return std::ranges::any_of(a_words,
                               [&](std::string_view a_word) { return line.find(a_word) != std::string::npos; });
  };
  if (has({"thank", "thx", " ty "})) return "thanks";
  if (has({"?"})) return "question";
  if (has({"attack", "fight", "fought", " star", "defen", "raid", "battle", " won ", " lost ", " win "}))
    return "fight";
  if (has({"hello", " hi ", " hi,", " hi!", " hey", "morning", "evening"})) return "greeting";
  return "other";
}

void Neighbours::AfterCall(const std::string& a_name, ServerCall& a_call) {
  constexpr std::string_view c_guilds = "QorvGuildAPI/";
  if (!IsHuman(a_call.player)) return;
  const std::string& self = a_call.player->handle;
  const bool isOfGuilds = a_name.starts_with(c_guilds);
  const std::string name = isOfGuilds ? a_name.substr(c_guilds.size()) : a_name;
  const auto about = [&] { return a_call.ReadJson("a_data"); };
  if (name == "ChatService/postMessage") {
    const std::string channel = a_call.Text("chatChannel");
    if (channel.empty() || a_call.Text("systemMessage") == "true" || IsScheduled("answer", channel)) return;
    m_random.seed(m_server.Random());
    const Action answer{"answer", channel, KindOf(a_call.Text("messageToPost")) + (" " + self)};
    Schedule(answer, RandomDelay(10, 35));
    if (RandomIndex(3) == 0) Schedule(answer, RandomDelay(20, 40));
  } else if (name == "MakeTokenRequest") {
    m_random.seed(m_server.Random());
    Schedule({"give", self, a_call.statusMessage}, RandomDelay(30, 110));
  } else if (name == "RequestMembership") {
    m_random.seed(m_server.Random());
    Schedule({"judge", self, TextIn(about(), "GuildID")}, RandomDelay(20, 55));
  } else if (name == "InvitePlayer") {
    m_random.seed(m_server.Random());
    Schedule({"follow invitation", self, TextIn(about(), "PlayerID")}, RandomDelay(20, 55));
  } else if (name == "FriendService/inviteFriend") {
    m_random.seed(m_server.Random());
    Schedule({"accept friendship", self, a_call.Text("playerId")}, RandomDelay(10, 40));
  } else if (name == "CloseFriendsAPI/InviteCloseFriend" && a_call.Text("a_inviteTargetID").empty()) {
    Schedule({"move next door", self, a_call.statusMessage}, TimeSpan::FromMinutes(2));
  } else if (name == "CreateGuild") {
    Schedule({"apply", "Guild" + a_call.statusMessage, ""}, TimeSpan::FromMinutes(1));
  } else if (name == "AddMember" || name == "UpdateInvite" || name == "UpdateRequest") {
    m_random.seed(m_server.Random());
    ScheduleGreetings(TextIn(about(), "PlayerID"));
  }
}

void Neighbours::ScheduleGreetings(const std::string& a_handle) {
  const Player* newcomer = m_server.FindByHandle(a_handle);
  const std::optional<Guild> guild = newcomer ? Guild::Of(m_server, a_handle) : std::nullopt;
  const double joined = newcomer ? newcomer->GuildData()["m_guildJoinTime"].AsNumber().value_or(0) : 0;
  if (!guild || joined < m_server.Milliseconds() - 1000) return;  // the player was refused
  const Action greeting{"greet", guild->Channel(), a_handle};
  Schedule(greeting, RandomDelay(8, 25));
  if (!IsHuman(newcomer)) return;
  Schedule(greeting, RandomDelay(20, 40));
  if (RandomIndex(2) == 0) Schedule(greeting, RandomDelay(35, 55));
}

// --- Chat ---

// Greets a new guild member. If he is a neighbour himself, he greets the others. Nobody greets twice.
void Neighbours::GreetMember(const Action& a_action) {
  const Player* newcomer = m_server.FindByHandle(a_action.detail);
  const std::optional<Guild> guild = GuildAt(a_action.target);
  if (!newcomer || !guild || !guild->RoleOf(newcomer->handle)) return;
  if (!IsHuman(newcomer)) return PostLine(*newcomer, "joined", a_action.target);
  const double joined = newcomer->GuildData()["m_guildJoinTime"].AsNumber().value_or(0);
  const auto hasSpoken = [&](const Player& a_speaker) {
    return !m_server.State()
                .Query("select 1 as there from chat where channel = ? and author = ? and time > ?", a_action.target,
                       a_speaker.handle, static_cast<int64_t>(joined))
                .empty();
  };
  for (int tries = 0; tries < 10; ++tries) {
    const Player* speaker = ChooseSpeaker(a_action.target);
    if (speaker && !hasSpoken(*speaker)) return PostLine(*speaker, "welcome", a_action.target, newcomer->name);
  }
}

void Neighbours::AnswerChat(const Action& a_action) {
  const size_t space = a_action.detail.find(' ');
  const Player* player = m_server.FindByHandle(a_action.detail.substr(space + 1));
  const Player* speaker = ChooseSpeaker(a_action.target);
  if (player && speaker) PostLine(*speaker, a_action.detail.substr(0, space).c_str(), a_action.target, player->name);
}

void Neighbours::ChatInGuild(const Action& a_action) {
  if (const Player* speaker = ChooseSpeaker(a_action.target)) PostLine(*speaker, "guild", a_action.target);
  Schedule(a_action, RandomDelay(120, 360));
}

// Some lines are system messages in the client's format: "[TownLevelUp|HANDLE|TOWNNAME,The Mill|LEVEL,11]".
void Neighbours::ChatInPublic(const Action& a_action) {
  Schedule(a_action, RandomDelay(150, 210));
  const Player* speaker = ChooseSpeaker(a_action.target);
  if (!speaker) return;
  const uint32_t lot = RandomIndex(10);
  if (lot > 1) return PostLine(*speaker, "public", a_action.target);
  std::string event = "|" + speaker->handle + "|TOWNNAME," + TextIn(speaker->record["Town"], "TownName");
  const auto& units = UnitManager::Get().Manifest->UnitTemplates;
  const UnitTemplate& found = *units[RandomIndex(units.size())];
  if (lot == 1 && found.IsCitizen && found.Rarity >= Enums::RARITY::EPIC) {
    const char* rarity = found.Rarity == Enums::RARITY::EPIC ? "EPIC" : "LEGENDARY";
    event = "[GainedToken" + event + "|TOKENNAME," + found.DebugName + "|TOKENRARITY," + rarity + "]";
  } else {
    event = "[TownLevelUp" + event + "|LEVEL," + std::to_string(speaker->Level()) + "]";
  }
  const bool isOld = !m_server.State()
                          .Query("select 1 as there from chat where channel = ? and text = ?", a_action.target, event)
                          .empty();
  if (isOld) return PostLine(*speaker, "public", a_action.target);
  m_server.AddChatMessage({.channel = a_action.target, .author = speaker->handle, .text = event, .isSystem = "true"});
}

// --- Tokens ---

namespace {

struct TokenKind {
  bool isTower;
  int32_t kind;
  Enums::RARITY rarity;
};

Enums::RARITY RarityOf(bool a_isTower, int32_t a_kind) {
  if (a_isTower) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_kind);
    return tower ? tower->m_rarity : Enums::RARITY::NONE;
  }
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_kind);
  return unit ? unit->Rarity : Enums::RARITY::NONE;
}

// Returns those units and towers of the player that guild members request tokens for.
std::vector<TokenKind> TokensToRequest(const Player& a_player) {
  std::vector<TokenKind> choices;
  for (const bool isTower : {false, true}) {
    for (const Json& owned : a_player.record["Town"][isTower ? "AllDefenseTowers" : "AllCitizens"].Items()) {
      const int32_t kind = Number(owned, "TID");
      const Enums::RARITY rarity = RarityOf(isTower, kind);
      if (rarity >= Enums::RARITY::STARTER && rarity <= Enums::RARITY::RARE) choices.push_back({isTower, kind, rarity});
    }
  }
  return choices;
}

// Gives the neighbour the required tokens, as if he had found them in safes.
void EnsureTokens(Player& a_neighbour, bool a_isTower, int32_t a_kind, int32_t a_tokens) {
  Json& list = a_neighbour.At("Town", a_isTower ? "AllDefenseTowers" : "AllCitizens");
  Json* owned = Player::Find(list, a_kind);
  if (!owned) owned = &list.Add(Json::Object({{"TID", a_kind}, {"LVL", 1}, {"TOK", 0}, {"FLG", 1}}));
  owned->Set("TOK", std::max(Number(*owned, "TOK"), a_tokens));
  a_neighbour.isChanged = true;
}

}  // namespace

// Keeps one to three requests open.
void Neighbours::RequestTokens(const Action& a_action) {
  constexpr size_t c_mostOpen = 3;
  constexpr std::array c_amounts = {20, 10, 4};  // by rarity; used if the content defines no limits
  const std::optional<Guild> guild = GuildAt(a_action.target);
  if (!guild) return;
  const std::set<std::string> requesters = FindRequesters(m_server, guild->id);
  std::vector<Player*> askers = NeighboursIn(a_action.target);
  std::erase_if(askers, [&](const Player* a_player) { return requesters.contains(a_player->handle); });
  std::vector<TokenKind> choices;
  for (const JsonMember& member : guild->Members().Members()) {
    const Player* player = m_server.FindByHandle(member.name);
    if (IsHuman(player)) std::ranges::copy(TokensToRequest(*player), std::back_inserter(choices));
  }
  Schedule(a_action, RandomDelay(3600, 9000));
  if (requesters.size() >= c_mostOpen || askers.empty() || choices.empty()) return;

  const TokenKind& choice = choices[RandomIndex(choices.size())];
  Player& asker = *askers[RandomIndex(askers.size())];
  EnsureTokens(asker, choice.isTower, choice.kind, 0);
  Gifts::Dismiss(m_server, asker);  // ends his previous requests
  const int32_t limit = TokenGiftingManager::Get().GetRequestLimit(asker.Band(), choice.rarity);
  const Json request = Json::Object({{"$type", choice.isTower ? "QorvSim.Common.TowerTokenRequestData, QVClient"
                                                              : "QorvSim.Common.CitizenTokenRequestData, QVClient"},
                                     {"m_templateID", choice.kind},
                                     {"m_amount", limit > 0 ? limit : c_amounts[static_cast<size_t>(choice.rarity)]}});
  const GameServer::Outcome made = m_server.CallAs(asker, "QorvGuildAPI/MakeTokenRequest",
                                                   {{"a_tokenRequest", Json::Object({{"m_data", request}}).ToText()}});
  m_server.AddChatMessage({.channel = a_action.target,
                           .author = asker.handle,
                           .text = "$TokenRequest:" + made.statusMessage + "$",
                           .isSystem = "true"});
}

// Donates to the player's request until it is complete or he leaves the guild.
void Neighbours::DonateTokens(const Action& a_action) {
  constexpr int32_t c_gifts = 10;
  const auto rows = m_server.State().Query("select * from gifts where id = ?", a_action.detail);
  const Json request = rows.empty() ? Json() : Json::Parse(rows[0].Text("record"));
  const Player* asker = m_server.FindByHandle(a_action.target);
  if (rows.empty() || !asker || !IsOpen(m_server, rows[0], request)) return;
  const int64_t guild = rows[0].Integer("guild");
  const std::string channel = "Guild" + std::to_string(guild);
  if (!GuildAt(channel)) return;
  Schedule(a_action, RandomDelay(20 * 60, 45 * 60));
  const bool isTower = TextIn(request, "$type").find("Tower") != std::string::npos;
  const int32_t missing = Number(request, "m_amount") - Number(request, "m_amountReceived");
  const int32_t amount = std::clamp(Number(request, "m_amount") / c_gifts, 1, missing);
  const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", a_action.detail}})}, {"m_amount", amount}});
  std::vector<Player*> donors = NeighboursIn(channel);
  for (size_t i = donors.size(); i > 1; --i) std::swap(donors[i - 1], donors[RandomIndex(i)]);
  for (Player* donor : donors) {
    EnsureTokens(*donor, isTower, Number(request, "m_templateID"), amount);
    ServerCall call{m_server, {}, donor, ""};
    const Gifts::Outcome outcome = Gifts::Donate(call, guild, Json::Array({gift}));
    if (outcome.done.Members().empty()) continue;  // he has reached his daily limit
    if (RandomIndex(4) == 0) PostLine(*donor, "gave", channel, asker->name);
    return;
  }
}

// --- Stars ---

// Runs three times a day, so that each member wins one to three stars per day.
void Neighbours::WinStars(const Action& a_action) {
  constexpr int64_t c_turn = 8 * 60 * 60 * 1000;
  constexpr size_t c_turns = 3;
  Schedule(a_action, TimeSpan::FromMilliseconds(c_turn));
  const auto turn = static_cast<size_t>(static_cast<int64_t>(m_server.Milliseconds()) / c_turn);
  const std::vector<Player*> people = NeighboursIn(a_action.target);
  for (size_t i = 0; i < people.size(); ++i) {
    const int32_t stars = (turn + i) % c_turns == 0 ? 1 : static_cast<int32_t>(RandomIndex(2));
    if (stars > 0) WeeklySafe::AddStars(m_server, people[i]->handle, stars);
  }
}

// --- Membership ---

static Json Membership(int64_t a_guild, const std::string& a_player, int32_t a_decision) {
  return Json::Object({{"GuildID", std::to_string(a_guild)}, {"PlayerID", a_player}, {"Action", a_decision}});
}

// A neighbour joins a player's guild, or requests it if the guild is not open. Repeated until enough have done so.
void Neighbours::JoinPlayersGuild(const Action& a_action) {
  const std::optional<Guild> guild = GuildAt(a_action.target);
  if (!guild || Number(guild->record, "recruiting") == Guild::Closed) return;
  std::set<std::string> taken;
  for (const Guild& other : Guild::All(m_server)) {
    for (const JsonMember& member : other.Members().Members()) taken.insert(member.name);
    for (const JsonMember& member : other.Requests().Members()) taken.insert(member.name);
  }
  const auto isNeighbour = [&](const JsonMember& a_member) { return !IsHuman(m_server.FindByHandle(a_member.name)); };
  const auto count = std::ranges::count_if(guild->Members().Members(), isNeighbour) +
                     std::ranges::count_if(guild->Requests().Members(), isNeighbour);
  std::vector<Player*> people = NeighboursIn("");
  std::erase_if(people, [&](const Player* a_player) {
    return taken.contains(a_player->handle) || a_player->Level() < std::max(3, Number(guild->record, "minTownLevel"));
  });
  if (static_cast<size_t>(count) >= c_maxJoining || people.empty()) return;
  Player& neighbour = *people[RandomIndex(people.size())];
  const bool isOpen = guild->RecruitingOf(m_server, neighbour.handle) == Guild::Open;
  m_server.CallAs(neighbour, isOpen ? "QorvGuildAPI/AddMember" : "QorvGuildAPI/RequestMembership",
                  {{"a_data", Membership(guild->id, neighbour.handle, 0).ToText()}});
  if (isOpen) ScheduleGreetings(neighbour.handle);
  Schedule(a_action, TimeSpan::FromMinutes(10));
}

// A neighbour who is an officer answers the player's join request. Officers who are real players decide themselves.
void Neighbours::AnswerJoinRequest(const Action& a_action) {
  constexpr int32_t c_accept = 0, c_decline = 1;
  const std::optional<Guild> guild = GuildAt("Guild" + a_action.detail);
  if (!guild || !guild->Requests().Find(a_action.target)) return;
  for (const JsonMember& member : guild->Members().Members()) {
    Player* officer = m_server.FindByHandle(member.name);
    if (!officer || IsHuman(officer) || member.value.AsInt() < Guild::Officer) continue;
    const auto answer = [&](int32_t a_decision) {
      m_server.CallAs(*officer, "QorvGuildAPI/UpdateRequest",
                      {{"a_data", Membership(guild->id, a_action.target, a_decision).ToText()}});
    };
    try {
      answer(c_accept);
      ScheduleGreetings(a_action.target);
    } catch (const Refusal&) {  // he has joined another guild, or his level is too low
      answer(c_decline);
    }
    return;
  }
}

void Neighbours::AnswerInvitation(const Action& a_action) {
  constexpr int32_t c_accept = 0, c_decline = 1;
  Player* invited = m_server.FindByHandle(a_action.detail);
  const std::optional<Guild> guild = Guild::Of(m_server, a_action.target);
  if (!invited || IsHuman(invited) || !guild || !guild->Invites().Find(invited->handle)) return;
  const bool isFree = m_server.GuildOf(*invited) == 0;
  m_server.CallAs(*invited, "QorvGuildAPI/UpdateInvite",
                  {{"a_data", Membership(guild->id, invited->handle, isFree ? c_accept : c_decline).ToText()}});
  if (isFree) ScheduleGreetings(invited->handle);
}

// --- Friends ---

std::vector<Player*> Neighbours::NeighboursWithRelation(const std::string& a_player, const char* a_kind) {
  std::vector<Player*> found;
  for (const DatabaseRow& row :
       m_server.State().Query("select who from relations where kind = ? and whom = ?", a_kind, a_player)) {
    Player* neighbour = m_server.FindByHandle(row.Text("who"));
    if (neighbour && Is(*neighbour)) found.push_back(neighbour);
  }
  return found;
}

// Sends friend requests one after another until the player has some friends.
void Neighbours::SendFriendRequest(const Action& a_action) {
  constexpr size_t c_enough = 4;
  Schedule(a_action, RandomDelay(3 * 3600, 12 * 3600));
  if (NeighboursWithRelation(a_action.target, "friend").size() +
          NeighboursWithRelation(a_action.target, "invited").size() >=
      c_enough)
    return;
  std::vector<Player*> people = NeighboursIn("");
  std::erase_if(people, [&](const Player* a_player) {
    return !m_server.State()
                .Query("select 1 as there from relations where (who = ? and whom = ?) or (who = ? and whom = ?)",
                       a_player->handle, a_action.target, a_action.target, a_player->handle)
                .empty();
  });
  if (people.empty()) return;
  m_server.CallAs(*people[RandomIndex(people.size())], "FriendService/inviteFriend", {{"playerId", a_action.target}});
}

void Neighbours::AcceptFriendRequest(const Action& a_action) {
  Player* asked = m_server.FindByHandle(a_action.detail);
  if (asked && Is(*asked)) m_server.CallAs(*asked, "FriendService/acceptInvitation", {{"playerId", a_action.target}});
}

void Neighbours::SendGift(const Action& a_action) {
  Schedule(a_action, RandomDelay(6 * 3600, 14 * 3600));
  const std::vector<Player*> friends = NeighboursWithRelation(a_action.target, "friend");
  if (!friends.empty()) m_server.CallAs(*friends[RandomIndex(friends.size())], "FriendService/sendSocialGift", {});
}

// A neighbour accepts the player's invitation link and becomes a close friend.
void Neighbours::BecomeCloseFriend(const Action& a_action) {
  std::vector<Player*> people = NeighboursIn("");
  std::set<std::string> related;  // players with any relation to the target
  for (const DatabaseRow& row : m_server.State().Query("select whom from relations where who = ?", a_action.target)) {
    related.insert(row.Text("whom"));
  }
  std::erase_if(people, [&](const Player* a_player) {
    return related.contains(a_player->handle) || CloseFriends::IsInSlotOf(m_server, a_player->handle, a_action.target);
  });
  if (people.empty()) return;
  Player& friendly = *people[RandomIndex(people.size())];
  m_server.CallAs(
      friendly, "CloseFriendsAPI/AcceptCloseFriendInvite",
      {{"a_handleID", friendly.handle}, {"a_inviteSourceID", a_action.target}, {"a_inviteID", a_action.detail}});
  Schedule({"win fight", a_action.target, friendly.handle}, RandomDelay(5 * 60, 20 * 60));
}
void Neighbours::AddVictory(const Action& a_action) {
  if (!CloseFriends::IsInSlotOf(m_server, a_action.detail, a_action.target)) return;
  CloseFriends::AddVictory(m_server, a_action.detail);
  Schedule(a_action, RandomDelay(3600, 6 * 3600));
}

// --- Attacks ---

// The Baron attacks first, as his letter announces; later neighbours with a similar number of trophies.
void Neighbours::AttackTown(const Action& a_action) {
  Player* player = m_server.FindByHandle(a_action.target);
  if (!player) return;
  std::vector<Player*> raiders = m_server.Players();
  // The player can delete the reports, but not the number of attacks.
  if (m_server.LoadValue("attacks", player->handle).IsNull()) {
    std::erase_if(raiders, [](const Player* a_other) { return IsHuman(a_other) || a_other->name != "Baron"; });
  } else {
    raiders.clear();
  }
  if (raiders.empty()) {
    raiders = NeighboursIn("");
    std::ranges::stable_sort(raiders, {}, [&](const Player* a_other) { return a_other->DistanceTo(*player); });
    constexpr size_t c_choice = 5;
    raiders.resize(std::min(raiders.size(), c_choice));
  }
  if (!raiders.empty()) m_server.SimulateAttack(*raiders[RandomIndex(raiders.size())], *player);
}

}  // namespace qorv
