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

// Schedules and carries out what simulated neighbours do around real players. Deeds wait as
// database rows with a name, a player or channel they are around, a subject and a time. Notice
// adds reactions to a player's call; CatchUp tops up the recurring deeds through KeepUp and
// PlanRaid, then runs those that are due. DoAt finds the method for a name in this table and calls
// it with the clock moved to the planned time, so follow-up delays count from there. Recurring
// deeds plan their own successor, and a chain ends when its method returns without doing so.
const Neighbours::Kind Neighbours::c_kinds[] = {
    {"greet", &Neighbours::Greet},
    {"answer", &Neighbours::Answer},
    {"talk", &Neighbours::Talk},
    {"gossip", &Neighbours::Gossip},
    {"ask", &Neighbours::Ask},
    {"give", &Neighbours::Give},
    {"win stars", &Neighbours::WinStars},
    {"apply", &Neighbours::Apply},
    {"judge", &Neighbours::Judge},
    {"follow invitation", &Neighbours::FollowInvitation},
    {"ask for friendship", &Neighbours::AskForFriendship},
    {"accept friendship", &Neighbours::AcceptFriendship},
    {"send gift", &Neighbours::SendGift},
    {"move next door", &Neighbours::MoveNextDoor},
    {"win fight", &Neighbours::WinFight},
    {"raid", &Neighbours::Raid},
};

constexpr size_t c_foundersFriends = 8;  // number of neighbours who join a player's guild

// A missing or non-numeric field counts as 0, so callers can't tell it from a real zero.
static int32_t Number(const Json& a_record, const char* a_name) {
  return a_record[a_name].AsInt().value_or(0);
}
static std::string TextIn(const Json& a_record, const char* a_name) {
  return a_record[a_name].AsText().value_or("");
}
// An unknown player (null) also yields false. Where a neighbour is meant, callers must therefore
// test for null separately.
static bool IsPlayed(const Player* a_player) {
  return a_player && a_player->IsPlayed();
}

// A request is open while its end lies ahead and tokens are still missing: 18 of 20 received is
// open, 20 of 20 is not. A record without amounts reads as 0 of 0 and counts as closed. Inside a
// deed, "now" is the planned time of that deed.
static bool IsOpen(const GameServer& a_server, const DatabaseRow& a_row, const Json& a_request) {
  return static_cast<double>(a_row.Whole("ends")) > a_server.Milliseconds() &&
         Number(a_request, "m_amountReceived") < Number(a_request, "m_amount");
}
// Returns the neighbours with an open token request.
static std::set<std::string> Asking(GameServer& a_server, int64_t a_guild) {
  std::set<std::string> asking;
  for (const DatabaseRow& row : a_server.State().Query("select * from gifts where guild = ?", a_guild)) {
    const bool isOpen = IsOpen(a_server, row, Json::Parse(row.Text("record")));
    if (isOpen && !IsPlayed(a_server.FindByHandle(row.Text("handle")))) asking.insert(row.Text("handle"));
  }
  return asking;
}

// --- Planning ---

void Neighbours::Plan(const Deed& a_deed, TimeSpan a_after) {
  const double time = m_server.Milliseconds() + a_after.TotalMilliseconds();
  m_server.State().Execute("insert into deeds (name, around, about, time) values (?, ?, ?, ?)", a_deed.name,
                           a_deed.around, a_deed.about, static_cast<int64_t>(time));
}

// CatchUp deletes a row before running it, so a running deed doesn't find itself here.
bool Neighbours::IsPlanned(const char* a_name, const std::string& a_around) {
  return !m_server.State()
              .Query("select 1 as there from deeds where name = ? and around = ?", a_name, a_around)
              .empty();
}

// Runs the action with the clock set to its planned time, which may be long ago if nobody has sent a request since.
void Neighbours::DoAt(const Deed& a_deed, double a_time) {
  const TimeSpan back = TimeSpan::FromMilliseconds(a_time - m_server.Milliseconds());
  // The shift is relative: a deed planned for ten minutes ago moves the clock by minus ten
  // minutes, and the last line of the method moves it forward by the same amount. Both catch
  // blocks fall through to that line, so a failed deed doesn't leave the clock in the past.
  m_server.SetForward(back);
  m_lot.seed(m_server.Random());
  try {
    // Stored deeds refer to their method by name. A row whose name is not in the table is dropped
    // without a message, so renaming a kind loses the deeds already planned under the old name.
    const auto* kind = std::ranges::find(c_kinds, a_deed.name, &Kind::name);
    if (kind != std::end(c_kinds)) (this->*kind->act)(a_deed);
  } catch (const Refusal& refusal) {
    m_server.Log("neighbour, " + a_deed.name + ": " + refusal.what());
  } catch (const std::exception& error) {  // a failure must not prevent the player's call
    m_server.Log("failed neighbour, " + a_deed.name + ": " + error.what());
  }
  m_server.SetForward(TimeSpan() - back);
}

void Neighbours::CatchUp(const std::string& a_call, ServerCall& a_asker) {
  constexpr double c_second = 1000;
  constexpr int32_t c_mostDeeds = 30;
  // Deeds are run on the calls through which a client could see their results: guild, chat,
  // friends, close friends and battle records.
  const bool isSocial = a_call.starts_with("QorvGuildAPI/") || a_call.starts_with("ChatService/") ||
                        a_call.starts_with("FriendService/") || a_call.starts_with("CloseFriendsAPI/") ||
                        a_call == "AttackLedger/GetBattleRecords";
  if (!isSocial || !IsPlayed(a_asker.player)) return;
  Database& state = m_server.State();
  const std::string asked = "asked " + a_asker.player->handle;
  const auto before = state.Query("select value from numbers where name = ?", asked);
  const double now = m_server.Milliseconds();
  const double answered = before.empty() ? 0 : static_cast<double>(before[0].Whole("value"));
  const double left = a_asker.player->record["Info"]["m_lastAccessTime"].AsNumber().value_or(0);
  // The later of the last answered call and the recorded last access, where the latter is capped
  // at the present. With an answer at 1000, an access time of 5000 and a clock of 4000, the result
  // is 4000. It is 0 for a player with neither.
  const double last = std::max(answered, std::min(left, now));
  // Clients treat a donation as known if it is older than their last response or than the end of their last visit. So
  // new actions must be at least a second later.
  if (now - last < 2 * c_second) return;
  state.Execute("insert or replace into numbers values (?, ?)", asked, static_cast<int64_t>(now));

  const std::optional<Guild> guild = Guild::Of(m_server, a_asker.player->handle);
  const std::string home = guild ? guild->Channel() : "";
  const Json channels = GameServer::PublicChannels();
  // Only a channel from the public list is accepted from the call; otherwise the name stays empty
  // and no public gossip is planned or run.
  const std::string channel = channels.Find(a_asker.Text("chatChannel")) ? a_asker.Text("chatChannel") : "";
  // Planning comes before the loop, so deeds planned with a time in the past already run in this
  // call.
  KeepUp(a_asker, home, channel);
  PlanRaid(*a_asker.player, last);
  for (int32_t i = 0; i < c_mostDeeds; ++i) {
    // The query is repeated for each deed because the one just run may have planned a successor
    // that is due too and belongs next in order. Excluding an empty "around" matters because home
    // and channel are empty when there is no guild or public channel. Deeds beyond the limit stay
    // in the table for later calls.
    const auto due = state.Query(
        "select * from deeds where time <= ? and around != '' and around in (?, ?, ?) order by time, id limit 1",
        static_cast<int64_t>(now), a_asker.player->handle, home, channel);
    if (due.empty()) return;
    // Deleting first means that a failing deed is not tried again at the next call, and that the
    // method can plan the same deed anew.
    state.Execute("delete from deeds where id = ?", due[0].Whole("id"));
    const Deed deed{due[0].Text("name"), due[0].Text("around"), due[0].Text("about")};
    // Deeds around the player himself are moved to at least a second after his last response, so
    // that his client takes them for new. Those of a guild or public channel may keep an older
    // time.
    const double first = deed.around == a_asker.player->handle ? last + c_second : 0;
    DoAt(deed, std::clamp(static_cast<double>(due[0].Whole("time")), first, now - c_second));
  }
}

// Makes sure that the recurring deeds exist, without touching those already planned, and shortens
// the backlog of the chatty ones. An empty guild or channel name skips the deeds that belong to
// it.
void Neighbours::KeepUp(ServerCall& a_asker, const std::string& a_guild, const std::string& a_channel) {
  constexpr int32_t c_minute = 60, c_hour = 60 * c_minute;
  m_lot.seed(m_server.Random());
  const auto keep = [&](const char* a_name, const std::string& a_around, TimeSpan a_after) {
    if (!a_around.empty() && !IsPlanned(a_name, a_around)) Plan({a_name, a_around, ""}, a_after);
  };
  const std::string& self = a_asker.player->handle;
  keep("ask for friendship", self, Between(5 * c_minute, 15 * c_minute));
  if (!Related(self, "friend").empty()) keep("send gift", self, Between(2 * c_minute, c_hour));
  // Starting fifteen minutes back gives a newly visited channel some history. Gossip repeats after
  // 150 to 210 seconds, so the loop in CatchUp produces about five lines at once.
  keep("gossip", a_channel, TimeSpan::FromMinutes(-15));
  keep("talk", a_guild, Between(2 * c_minute, 6 * c_minute));
  std::optional<Guild> guild = GuildAt(a_guild);
  // With no neighbour's request open, the pending "ask" is discarded and replaced by one that is
  // already due, so a new request can appear in this very call instead of after the usual delay of
  // 1 to 2.5 hours.
  if (guild && Asking(m_server, guild->id).empty()) {
    m_server.State().Execute("delete from deeds where name = 'ask' and around = ?", a_guild);
  }
  keep("ask", a_guild, TimeSpan::FromSeconds(-1));
  keep("win stars", a_guild, Between(c_minute, 8 * c_hour));
  // Apply stops planning itself once enough neighbours have joined or the guild is closed. The
  // master's calls restart it here a minute later, so free places are filled again after a
  // neighbour leaves.
  if (guild && guild->RoleOf(a_asker.player->handle) == Guild::Master)
    keep("apply", a_guild, Between(c_minute, c_minute));
  // After a long absence, only the latest actions are run.
  for (const auto& [name, most] : {std::pair("gossip", 15 * c_minute), std::pair("talk", 15 * c_minute),
                                   std::pair("ask", 15 * c_minute), std::pair("win stars", 8 * 24 * c_hour)}) {
    // Overdue deeds are moved up to this time, others are left alone. A "talk" due three days ago
    // becomes one due fifteen minutes ago, which leaves a handful of lines to run. "win stars" may
    // go back eight days, or 24 turns of eight hours.
    const auto first = static_cast<int64_t>(m_server.Milliseconds() - 1000.0 * most);
    m_server.State().Execute("update deeds set time = ? where name = ? and around in (?, ?) and time < ?", first, name,
                             a_guild, a_channel, first);
  }
}

// Plans at most one attack per absence of six hours or more, and none before the player has seen the report of the
// previous one and has finished the introduction.
void Neighbours::PlanRaid(Player& a_player, double a_lastSeen) {
  constexpr int32_t c_lastLesson = 1000;
  const double away = m_server.Milliseconds() - a_lastSeen;
  // A last time of 0 means that the player has not been seen before, so there is no absence during
  // which an attack could have happened.
  if (a_lastSeen <= 0 || away < TimeSpan::FromHours(6).TotalMilliseconds() || IsPlanned("raid", a_player.handle))
    return;
  const Json& lessons = a_player.At("Challenges", "m_completedTutorials");
  if (std::ranges::none_of(lessons.Items(), [&](const Json& a_id) { return a_id.AsInt() == c_lastLesson; })) return;
  const Json reports = m_server.ReportsOf(a_player);
  const auto isNew = [](const Json& a_report) { return !a_report["m_hasBeenViewed"].AsBool().value_or(false); };
  if (std::ranges::any_of(reports.Items(), isNew)) return;
  // The attack is placed in the middle of the absence: after eight hours away it is dated four
  // hours ago.
  Plan({"raid", a_player.handle, ""}, TimeSpan::FromMilliseconds(-away / 2));
}

// --- Reactions to players ---

// Returns the kind of answer for a chat line, by its keywords.
static const char* KindOf(const std::string& a_line) {
  // The added spaces let whole-word patterns such as " hi " match at the start and end of the line
  // as well.
  std::string line = " " + a_line + " ";
  for (char& sign : line) {
    if (sign >= 'A' && sign <= 'Z') sign = static_cast<char>(sign - 'A' + 'a');
  }
  // Patterns are plain fragments, so "attack" also finds "attacked" and "defen" finds "defended".
  // Those with spaces around them, such as " won ", need a separate word.
  const auto has = [&](std::initializer_list<std::string_view> a_words) {
    return std::ranges::any_of(a_words,
                               [&](std::string_view a_word) { return line.find(a_word) != std::string::npos; });
  };
  // The order of the tests decides mixed lines: "Thanks, who won?" is thanks, "Hi, who won?" is a
  // question, and "Hello, nice battle" is about a fight. The result is also the name of the line
  // group that Answer passes to Say, and must not contain a space.
  if (has({"thank", "thx", " ty "})) return "thanks";
  if (has({"?"})) return "question";
  if (has({"attack", "fight", "fought", " star", "defen", "raid", "battle", " won ", " lost ", " win "}))
    return "fight";
  if (has({"hello", " hi ", " hi,", " hi!", " hey", "morning", "evening"})) return "greeting";
  return "other";
}

// Turns a player's call into delayed reactions. It has to run after the call was handled, since
// several branches need the statusMessage it produced, such as the ID of a new token request or
// guild. Calls by neighbours are ignored, so they don't react to each other here.
void Neighbours::Notice(const std::string& a_call, ServerCall& a_asker) {
  constexpr std::string_view c_guilds = "QorvGuildAPI/";
  if (!IsPlayed(a_asker.player)) return;
  const std::string& self = a_asker.player->handle;
  const bool isOfGuilds = a_call.starts_with(c_guilds);
  const std::string name = isOfGuilds ? a_call.substr(c_guilds.size()) : a_call;
  const auto about = [&] { return a_asker.Record("a_data"); };
  if (name == "ChatService/postMessage") {
    const std::string channel = a_asker.Text("chatChannel");
    // While an answer is pending in the channel, further lines get none, so a burst of messages is
    // not answered line by line.
    if (channel.empty() || a_asker.Text("systemMessage") == "true" || IsPlanned("answer", channel)) return;
    m_lot.seed(m_server.Random());
    // The subject packs two values, for example "greeting H7" for the player with handle H7;
    // Answer splits it at the first space.
    const Deed answer{"answer", channel, KindOf(a_asker.Text("messageToPost")) + (" " + self)};
    Plan(answer, Between(10, 35));
    if (Draw(3) == 0) Plan(answer, Between(20, 40));
  } else if (name == "MakeTokenRequest") {
    m_lot.seed(m_server.Random());
    // Give looks up the request by this ID, and the chain of donations begins with this deed.
    Plan({"give", self, a_asker.statusMessage}, Between(30, 110));
  } else if (name == "RequestMembership") {
    m_lot.seed(m_server.Random());
    Plan({"judge", self, TextIn(about(), "GuildID")}, Between(20, 55));
  } else if (name == "InvitePlayer") {
    m_lot.seed(m_server.Random());
    Plan({"follow invitation", self, TextIn(about(), "PlayerID")}, Between(20, 55));
  } else if (name == "FriendService/inviteFriend") {
    m_lot.seed(m_server.Random());
    Plan({"accept friendship", self, a_asker.Text("playerId")}, Between(10, 40));
  } else if (name == "CloseFriendsAPI/InviteCloseFriend" && a_asker.Text("a_inviteTargetID").empty()) {
    Plan({"move next door", self, a_asker.statusMessage}, TimeSpan::FromMinutes(2));
  } else if (name == "CreateGuild") {
    // The guild's channel name is "Guild" followed by its ID, and serves as the key for deeds
    // around a guild.
    Plan({"apply", "Guild" + a_asker.statusMessage, ""}, TimeSpan::FromMinutes(1));
  } else if (name == "AddMember" || name == "UpdateInvite" || name == "UpdateRequest") {
    m_lot.seed(m_server.Random());
    Welcome(TextIn(about(), "PlayerID"));
  }
}

// Plans greetings for someone who has just joined a guild. A neighbour gets one deed, in which he
// speaks himself; a player gets two, and a third half of the time. Since the calls that lead here
// may also decline or fail, a join time older than a second is taken as not having joined.
void Neighbours::Welcome(const std::string& a_handle) {
  Player* newcomer = m_server.FindByHandle(a_handle);
  const std::optional<Guild> guild = newcomer ? Guild::Of(m_server, a_handle) : std::nullopt;
  const double joined = newcomer ? newcomer->GuildData()["m_guildJoinTime"].AsNumber().value_or(0) : 0;
  if (!guild || joined < m_server.Milliseconds() - 1000) return;  // the player was refused
  const Deed greeting{"greet", guild->Channel(), a_handle};
  Plan(greeting, Between(8, 25));
  if (!IsPlayed(newcomer)) return;
  Plan(greeting, Between(20, 40));
  if (Draw(2) == 0) Plan(greeting, Between(35, 55));
}

// --- Chat ---

// Greets a new guild member. If he is a neighbour himself, he greets the others. Nobody greets twice.
void Neighbours::Greet(const Deed& a_deed) {
  Player* newcomer = m_server.FindByHandle(a_deed.about);
  std::optional<Guild> guild = GuildAt(a_deed.around);
  if (!newcomer || !guild || !guild->RoleOf(newcomer->handle)) return;
  if (!IsPlayed(newcomer)) return Say(*newcomer, "joined", a_deed.around);
  const double joined = newcomer->GuildData()["m_guildJoinTime"].AsNumber().value_or(0);
  // Any line since the newcomer joined counts as having spoken, not just a greeting.
  const auto hasSpoken = [&](const Player& a_speaker) {
    return !m_server.State()
                .Query("select 1 as there from chat where channel = ? and author = ? and time > ?", a_deed.around,
                       a_speaker.handle, static_cast<int64_t>(joined))
                .empty();
  };
  // Speakers are drawn at random and may repeat, so the search gives up after ten draws. In a
  // small guild a planned greeting can therefore be left out.
  for (int tries = 0; tries < 10; ++tries) {
    const Player* speaker = Speaker(a_deed.around);
    if (speaker && !hasSpoken(*speaker)) return Say(*speaker, "welcome", a_deed.around, newcomer->name);
  }
}

void Neighbours::Answer(const Deed& a_deed) {
  const size_t space = a_deed.about.find(' ');
  const Player* player = m_server.FindByHandle(a_deed.about.substr(space + 1));
  const Player* speaker = Speaker(a_deed.around);
  if (player && speaker) Say(*speaker, a_deed.about.substr(0, space).c_str(), a_deed.around, player->name);
}

void Neighbours::Talk(const Deed& a_deed) {
  if (const Player* speaker = Speaker(a_deed.around)) Say(*speaker, "guild", a_deed.around);
  // The next line is planned even if nobody was there to speak, which keeps the chain going.
  Plan(a_deed, Between(120, 360));
}

// Some lines are system messages in the client's format: "[TownLevelUp|HANDLE|TOWNNAME,The Mill|LEVEL,11]".
void Neighbours::Gossip(const Deed& a_deed) {
  // Planned before the early returns below, so that none of them ends the chain.
  Plan(a_deed, Between(150, 210));
  Player* speaker = Speaker(a_deed.around);
  if (!speaker) return;
  const uint32_t lot = Draw(10);
  // Eight draws in ten give an ordinary line. Draw 1 announces a token if the chosen unit is a
  // citizen of at least epic rarity; otherwise it becomes a level announcement, as does draw 0.
  if (lot > 1) return Say(*speaker, "public", a_deed.around);
  std::string event = "|" + speaker->handle + "|TOWNNAME," + TextIn(speaker->At("Town"), "TownName");
  const auto& units = UnitManager::Instance()->Manifest->UnitTemplates;
  const UnitTemplate& found = *units[Draw(units.size())];
  if (lot == 1 && found.IsCitizen && found.Rarity >= Enums::RARITY::EPIC) {
    const char* rarity = found.Rarity == Enums::RARITY::EPIC ? "EPIC" : "LEGENDARY";
    event = "[GainedToken" + event + "|TOKENNAME," + found.DebugName + "|TOKENRARITY," + rarity + "]";
  } else {
    event = "[TownLevelUp" + event + "|LEVEL," + std::to_string(speaker->Level()) + "]";
  }
  // The same announcement appears once per channel while it is kept in the chat; a repeat is
  // replaced by an ordinary line.
  const bool isOld = !m_server.State()
                          .Query("select 1 as there from chat where channel = ? and text = ?", a_deed.around, event)
                          .empty();
  if (isOld) return Say(*speaker, "public", a_deed.around);
  m_server.Say({.channel = a_deed.around, .author = speaker->handle, .text = event, .isSystem = "true"});
}

// --- Tokens ---

namespace {

struct Wish {
  bool isTower;
  int32_t kind;
  Enums::RARITY rarity;
};

Enums::RARITY RarityOf(bool a_isTower, int32_t a_kind) {
  if (a_isTower) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Instance()->FindTowerData(a_kind);
    return tower ? tower->m_rarity : Enums::RARITY::NONE;
  }
  const Ref<UnitTemplate> unit = UnitManager::Instance()->FindUnit(a_kind);
  return unit ? unit->Rarity : Enums::RARITY::NONE;
}

// Returns those units and towers of the player that guild members request tokens for.
std::vector<Wish> WishesFor(Player& a_player) {
  // Units owned by several players, or listed for each of them, appear repeatedly in the joined
  // list in Ask and are drawn more often. A kind without a template has rarity NONE.
  std::vector<Wish> wishes;
  for (const bool isTower : {false, true}) {
    for (const Json& owned : a_player.At("Town", isTower ? "AllDefenseTowers" : "AllCitizens").Items()) {
      const int32_t kind = Number(owned, "TID");
      const Enums::RARITY rarity = RarityOf(isTower, kind);
      if (rarity >= Enums::RARITY::STARTER && rarity <= Enums::RARITY::RARE) wishes.push_back({isTower, kind, rarity});
    }
  }
  return wishes;
}

// Gives the neighbour the required tokens, as if he had found them in safes.
void Provide(Player& a_neighbour, bool a_isTower, int32_t a_kind, int32_t a_tokens) {
  // The token count is raised to the required amount but not lowered. If the neighbour lacks the
  // unit or tower, it is added at level 1 first.
  Json* owned = a_isTower ? a_neighbour.Tower(a_kind) : a_neighbour.Citizen(a_kind);
  if (!owned) {
    Json& list = a_neighbour.At("Town", a_isTower ? "AllDefenseTowers" : "AllCitizens");
    owned = &list.Add(Json::Object({{"TID", a_kind}, {"LVL", 1}, {"TOK", 0}, {"FLG", 1}}));
  }
  owned->Set("TOK", std::max(Number(*owned, "TOK"), a_tokens));
  a_neighbour.isChanged = true;
}

}  // namespace

// Keeps one to three requests open.
void Neighbours::Ask(const Deed& a_deed) {
  constexpr size_t c_mostOpen = 3;
  constexpr std::array c_amounts = {20, 10, 4};  // by rarity; used if the content defines no limits
  std::optional<Guild> guild = GuildAt(a_deed.around);
  if (!guild) return;
  const std::set<std::string> asking = Asking(m_server, guild->id);
  std::vector<Player*> askers = People(a_deed.around);
  std::erase_if(askers, [&](const Player* a_player) { return asking.contains(a_player->handle); });
  std::vector<Wish> wishes;
  for (const JsonMember& member : guild->Members().Members()) {
    Player* player = m_server.FindByHandle(member.name);
    if (IsPlayed(player)) std::ranges::copy(WishesFor(*player), std::back_inserter(wishes));
  }
  // Planned before the checks, so a guild with enough requests is looked at again later. A guild
  // that no longer exists has returned above, which ends its chain.
  Plan(a_deed, Between(3600, 9000));
  if (asking.size() >= c_mostOpen || askers.empty() || wishes.empty()) return;

  const Wish& wish = wishes[Draw(wishes.size())];
  Player& asker = *askers[Draw(askers.size())];
  // Zero tokens suffice here: the call makes sure that the asker owns the unit or tower he
  // requests tokens for.
  Provide(asker, wish.isTower, wish.kind, 0);
  Gifts::Dismiss(m_server, asker);  // ends his previous requests
  const int32_t limit = TokenGiftingManager::Instance()->GetRequestLimit(asker.Band(), wish.rarity);
  // Without a positive limit, the rarity's number serves as index into c_amounts, so that array
  // needs an entry for each rarity that WishesFor lets through.
  const Json request = Json::Object({{"$type", wish.isTower ? "QorvSim.Common.TowerTokenRequestData, QVClient"
                                                            : "QorvSim.Common.CitizenTokenRequestData, QVClient"},
                                     {"m_templateID", wish.kind},
                                     {"m_amount", limit > 0 ? limit : c_amounts[static_cast<size_t>(wish.rarity)]}});
  const GameServer::Outcome made = m_server.Do(asker, "QorvGuildAPI/MakeTokenRequest",
                                               {{"a_tokenRequest", Json::Object({{"m_data", request}}).ToText()}});
  // The chat line refers to the request by the ID from the call; for ID 57 it reads
  // "$TokenRequest:57$".
  m_server.Say({.channel = a_deed.around,
                .author = asker.handle,
                .text = "$TokenRequest:" + made.statusMessage + "$",
                .isSystem = "true"});
}

// Donates to the player's request until it is complete.
void Neighbours::Give(const Deed& a_deed) {
  constexpr int32_t c_gifts = 10;
  const auto rows = m_server.State().Query("select * from gifts where id = ?", a_deed.about);
  const Json request = rows.empty() ? Json() : Json::Parse(rows[0].Text("record"));
  const Player* asker = m_server.FindByHandle(a_deed.around);
  if (rows.empty() || !asker || !IsOpen(m_server, rows[0], request)) return;
  // Planned after the check for an open request, so the chain ends when the request is complete or
  // expired, but goes on if no donor can give this time.
  Plan(a_deed, Between(20 * 60, 45 * 60));
  const int64_t guild = rows[0].Whole("guild");
  const std::string channel = "Guild" + std::to_string(guild);
  const bool isTower = TextIn(request, "$type").find("Tower") != std::string::npos;
  const int32_t missing = Number(request, "m_amount") - Number(request, "m_amountReceived");
  // A tenth of the request, but at least 1 and no more than is missing. A request for 20 gets
  // gifts of 2, one for 4 gets gifts of 1, and at 19 of 20 the last gift is 1. IsOpen has ensured
  // that at least one token is missing, so the bounds are in order.
  const int32_t amount = std::clamp(Number(request, "m_amount") / c_gifts, 1, missing);
  const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", a_deed.about}})}, {"m_amount", amount}});
  std::vector<Player*> donors = People(channel);
  // Shuffles the donors, so that the first one able to give is not the same at each donation.
  for (size_t i = donors.size(); i > 1; --i) std::swap(donors[i - 1], donors[Draw(i)]);
  for (Player* donor : donors) {
    // The donor receives the tokens beforehand, since the donation goes through the same
    // Gifts::Give as other gifts. The first successful donor ends the method.
    Provide(*donor, isTower, Number(request, "m_templateID"), amount);
    ServerCall call{m_server, {}, donor, ""};
    const Gifts::Outcome outcome = Gifts::Give(call, guild, Json::Array({gift}));
    if (outcome.done.Members().empty()) continue;  // he has reached his daily limit
    if (Draw(4) == 0) Say(*donor, "gave", channel, asker->name);
    return;
  }
}

// --- Stars ---

// Runs three times a day, so that each member wins one to three stars per day.
void Neighbours::WinStars(const Deed& a_deed) {
  constexpr int64_t c_turn = 8 * 60 * 60 * 1000;
  constexpr size_t c_turns = 3;
  Plan(a_deed, TimeSpan::FromMilliseconds(c_turn));
  const auto turn = static_cast<size_t>(static_cast<int64_t>(m_server.Milliseconds()) / c_turn);
  const std::vector<Player*> people = People(a_deed.around);
  for (size_t i = 0; i < people.size(); ++i) {
    // Successive turns give a member one certain star in three, and zero or one in the other two.
    // With turn 30, the member at index 0 has the certain star; index 2 has it in turn 31 and
    // index 1 in turn 32. This relies on People keeping its order between runs.
    const int32_t stars = (turn + i) % c_turns == 0 ? 1 : static_cast<int32_t>(Draw(2));
    if (stars > 0) WeeklySafe::AddStars(m_server, people[i]->handle, stars);
  }
}

// --- Membership ---

static Json Membership(int64_t a_guild, const std::string& a_player, int32_t a_action) {
  return Json::Object({{"GuildID", std::to_string(a_guild)}, {"PlayerID", a_player}, {"Action", a_action}});
}

// A neighbour joins a player's guild, or requests it if the guild is not open. Repeated until enough have done so.
void Neighbours::Apply(const Deed& a_deed) {
  std::optional<Guild> guild = GuildAt(a_deed.around);
  if (!guild || Number(guild->record, "recruiting") == Guild::Closed) return;
  std::set<std::string> taken;
  for (Guild& other : Guild::All(m_server)) {
    for (const JsonMember& member : other.Members().Members()) taken.insert(member.name);
    // Must come after Members(): both functions may create a missing list, which invalidates references.
    for (const JsonMember& member : other.Requests().Members()) taken.insert(member.name);
  }
  // Handles without a known player count as neighbours here. Requests count as well, so a guild
  // that is slow to answer doesn't collect more than eight.
  const auto isNeighbour = [&](const JsonMember& a_member) { return !IsPlayed(m_server.FindByHandle(a_member.name)); };
  const auto count = std::ranges::count_if(guild->Members().Members(), isNeighbour) +
                     std::ranges::count_if(guild->Requests().Members(), isNeighbour);
  std::vector<Player*> people = People("");
  // Excludes neighbours who are in a guild or have applied to one, and those below the required
  // level, which is at least 3: a minimum of 0 still means 3, a minimum of 7 means 7.
  std::erase_if(people, [&](Player* a_player) {
    return taken.contains(a_player->handle) || a_player->Level() < std::max(3, Number(guild->record, "minTownLevel"));
  });
  if (static_cast<size_t>(count) >= c_foundersFriends || people.empty()) return;
  Player& neighbour = *people[Draw(people.size())];
  const bool isOpen = guild->RecruitingOf(m_server, neighbour.handle) == Guild::Open;
  m_server.Do(neighbour, isOpen ? "QorvGuildAPI/AddMember" : "QorvGuildAPI/RequestMembership",
              {{"a_data", Membership(guild->id, neighbour.handle, 0).ToText()}});
  // A request has not led to membership yet; the greeting then follows from Notice, once the
  // player accepts it.
  if (isOpen) Welcome(neighbour.handle);
  Plan(a_deed, TimeSpan::FromMinutes(10));
}

// A neighbour who is an officer answers the player's join request. Officers who are real players decide themselves.
void Neighbours::Judge(const Deed& a_deed) {
  constexpr int32_t c_accept = 0, c_decline = 1;
  std::optional<Guild> guild = GuildAt("Guild" + a_deed.about);
  if (!guild || !guild->Requests().Find(a_deed.around)) return;
  for (const JsonMember& member : guild->Members().Members()) {
    Player* officer = m_server.FindByHandle(member.name);
    // A member without a numeric role is skipped too, because an empty optional compares less than
    // any number.
    if (!officer || IsPlayed(officer) || member.value.AsInt() < Guild::Officer) continue;
    const auto answer = [&](int32_t a_action) {
      m_server.Do(*officer, "QorvGuildAPI/UpdateRequest",
                  {{"a_data", Membership(guild->id, a_deed.around, a_action).ToText()}});
    };
    try {
      answer(c_accept);
      Welcome(a_deed.around);
    } catch (const Refusal&) {  // he has joined another guild, or his level is too low
      answer(c_decline);
    }
    // The first suitable officer settles the request. If there is none, it stays open for the
    // players.
    return;
  }
}

void Neighbours::FollowInvitation(const Deed& a_deed) {
  constexpr int32_t c_accept = 0, c_decline = 1;
  Player* invited = m_server.FindByHandle(a_deed.about);
  std::optional<Guild> guild = Guild::Of(m_server, a_deed.around);
  if (!invited || IsPlayed(invited) || !guild || !guild->Invites().Find(invited->handle)) return;
  // Determined before the call, since accepting puts him into a guild and would change the answer
  // for the greeting below.
  const bool isFree = m_server.GuildOf(*invited) == 0;
  m_server.Do(*invited, "QorvGuildAPI/UpdateInvite",
              {{"a_data", Membership(guild->id, invited->handle, isFree ? c_accept : c_decline).ToText()}});
  if (isFree) Welcome(invited->handle);
}

// --- Friends ---

std::vector<Player*> Neighbours::Related(const std::string& a_player, const char* a_kind) {
  std::vector<Player*> found;
  for (const DatabaseRow& row :
       m_server.State().Query("select who from relations where kind = ? and whom = ?", a_kind, a_player)) {
    Player* neighbour = m_server.FindByHandle(row.Text("who"));
    if (neighbour && Is(*neighbour)) found.push_back(neighbour);
  }
  return found;
}

// Sends friend requests one after another until the player has some friends.
void Neighbours::AskForFriendship(const Deed& a_deed) {
  constexpr size_t c_enough = 4;
  // Planned again even with enough friends, so that lost ones are replaced later.
  Plan(a_deed, Between(3 * 3600, 12 * 3600));
  // Open invitations count towards the four, so a player who leaves them unanswered is not sent
  // more and more.
  if (Related(a_deed.around, "friend").size() + Related(a_deed.around, "invited").size() >= c_enough) return;
  std::vector<Player*> people = People("");
  // A relation of any kind, in either direction, rules a neighbour out, so nobody is invited twice
  // while an entry exists.
  std::erase_if(people, [&](const Player* a_player) {
    return !m_server.State()
                .Query("select 1 as there from relations where (who = ? and whom = ?) or (who = ? and whom = ?)",
                       a_player->handle, a_deed.around, a_deed.around, a_player->handle)
                .empty();
  });
  if (people.empty()) return;
  m_server.Do(*people[Draw(people.size())], "FriendService/inviteFriend", {{"playerId", a_deed.around}});
}

void Neighbours::AcceptFriendship(const Deed& a_deed) {
  Player* asked = m_server.FindByHandle(a_deed.about);
  if (asked && Is(*asked)) m_server.Do(*asked, "FriendService/acceptInvitation", {{"playerId", a_deed.around}});
}

void Neighbours::SendGift(const Deed& a_deed) {
  // The chain goes on without friends too and resumes giving when there are some; one friend,
  // drawn at random, sends the gift each time.
  Plan(a_deed, Between(6 * 3600, 14 * 3600));
  const std::vector<Player*> friends = Related(a_deed.around, "friend");
  if (!friends.empty()) m_server.Do(*friends[Draw(friends.size())], "FriendService/sendSocialGift", {});
}

// A neighbour accepts the player's invitation link and becomes a close friend.
void Neighbours::MoveNextDoor(const Deed& a_deed) {
  std::vector<Player*> people = People("");
  std::set<std::string> met;  // players whom he already knows
  for (const DatabaseRow& row : m_server.State().Query("select whom from relations where who = ?", a_deed.around)) {
    met.insert(row.Text("whom"));
  }
  std::erase_if(people, [&](const Player* a_player) {
    return met.contains(a_player->handle) || CloseFriends::HasPlace(m_server, a_player->handle, a_deed.around);
  });
  if (people.empty()) return;
  Player& friendly = *people[Draw(people.size())];
  m_server.Do(friendly, "CloseFriendsAPI/AcceptCloseFriendInvite",
              {{"a_handleID", friendly.handle}, {"a_inviteSourceID", a_deed.around}, {"a_inviteID", a_deed.about}});
  // From here on the new friend wins fights for as long as he has his place.
  Plan({"win fight", a_deed.around, friendly.handle}, Between(5 * 60, 20 * 60));
}
void Neighbours::WinFight(const Deed& a_deed) {
  // Returning without a new plan ends the victories when the close friendship is over.
  if (!CloseFriends::HasPlace(m_server, a_deed.about, a_deed.around)) return;
  CloseFriends::NoteVictory(m_server, a_deed.about);
  Plan(a_deed, Between(3600, 6 * 3600));
}

// --- Attacks ---

// The Baron attacks first, as his letter announces; later neighbours with a similar number of trophies.
void Neighbours::Raid(const Deed& a_deed) {
  Player* player = m_server.FindByHandle(a_deed.around);
  if (!player) return;
  std::vector<Player*> raiders = m_server.Players();
  const Json reports = m_server.ReportsOf(*player);
  // An empty list of reports means that the player has not been attacked yet, so the search is for
  // an unplayed "Baron". If there is none, the list is empty as in the other branch, and the
  // choice below applies.
  if (reports.Items().empty()) {
    std::erase_if(raiders, [](const Player* a_other) { return IsPlayed(a_other) || a_other->name != "Baron"; });
  } else {
    raiders.clear();
  }
  if (raiders.empty()) {
    raiders = People("");
    // Sorts by the distance that AwayFrom gives and keeps the five nearest; the raider is drawn
    // from these. With fewer than five neighbours all remain, and with none there is no attack.
    std::ranges::stable_sort(raiders, {}, [&](Player* a_other) { return a_other->AwayFrom(*player); });
    constexpr size_t c_choice = 5;
    raiders.resize(std::min(raiders.size(), c_choice));
  }
  if (!raiders.empty()) m_server.Attack(*raiders[Draw(raiders.size())], *player);
}

}  // namespace qorv
