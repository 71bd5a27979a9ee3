#include "server/Neighbours.h"

#include <algorithm>
#include <string>

#include "foundation/files/Files.h"
#include "server/GameServer.h"
#include "server/Guild.h"
#include "server/battle/TownPlan.h"

namespace qorv {

constexpr char c_data[] = "Neighbour";  // member of the record that only the server uses

static const Json& DataOf(const Player& a_player) {
  return a_player.record[c_data];
}

Neighbours::Neighbours(GameServer& a_server)
    : m_server(a_server), m_content(Json::Parse(Files::Read(a_server.Settings().content + "/server/Neighbours.json"))) {
  for (const Json& person : m_content["people"].Items()) CreateNeighbour(person);
  CreateHistories();
  for (const Json& guild : m_content["guilds"].Items()) CreateGuild(guild);
}

bool Neighbours::Is(const Player& a_player) {
  return !DataOf(a_player).IsNull();
}
std::optional<int32_t> Neighbours::InitialRating(const Player& a_player) {
  return DataOf(a_player)["rating"].AsInt();
}
std::optional<int32_t> Neighbours::Portrait(const Player& a_player) {
  return DataOf(a_player)["face"].AsInt();
}

// --- Creating the neighbours ---

static Player* FindNeighbour(GameServer& a_server, const Json& a_name) {
  for (Player* player : a_server.Players()) {
    if (Neighbours::Is(*player) && player->name == a_name.AsText()) return player;
  }
  return nullptr;
}

static Json Owned(int32_t a_kind, int32_t a_level) {
  return Json::Object({{"TID", a_kind}, {"LVL", a_level}, {"TOK", 0}, {"FLG", 1}});
}

void Neighbours::CreateNeighbour(const Json& a_person) {
  constexpr size_t c_seats = 4;
  Player* known = FindNeighbour(m_server, a_person["name"]);
  if (known && InitialRating(*known)) return;  // neighbours that an older version has created have no town of their own
  const std::string name = a_person["name"].AsText().value_or("");
  Player& player = known ? *known : m_server.AddPlayer("", R"({"Obj": {}})", name);

  Json units = Json::Array();
  Json army = Json::Array();
  for (const Json& unit : a_person["units"].Items()) {
    units.Add(Owned(unit[0].AsInt().value_or(0), unit[1].AsInt().value_or(1)));
    if (army.Items().size() < c_seats) army.Add(unit[0]);
  }
  const TownPlan plan(a_person);
  Json towers = Json::Array();
  for (const int32_t kind : plan.Kinds()) towers.Add(Owned(kind, plan.LevelOf(kind)));
  player.At("Town") = Json::Object({{"planned", plan.Trophies()},
                                    {"Version", 1},
                                    {"TownName", name},
                                    {"m_XP", Json::Object({{"m_level", a_person["level"]}, {"m_points", 0}})},
                                    {"AllCitizens", units},
                                    {"AllDefenseTowers", towers},
                                    {"m_towerSlots", Json::Array({plan.Kinds().begin(), plan.Kinds().end()})}});
  player.At("PvP") = Json::Object({{"Shared", Json::Object({{"ELO", a_person["rating"]}})},
                                   {"m_currentBandID", a_person["band"]},
                                   {"m_highestBandIDReached", a_person["band"]}});
  player.At("Info", "Army").Set("m_occupantIDs", army);
  player.At(c_data) = Json::Object({{"is", a_person["is"]},
                                    {"face", a_person["face"]},
                                    {"rating", a_person["rating"]},
                                    {"hours", a_person["hours"]},
                                    {"awayDays", a_person["awayDays"].AsInt().value_or(0)}});
  player.isChanged = true;
}

// Gives the neighbours a plausible history: enough duel victories for their trophies, the latest against the next
// weaker neighbour.
void Neighbours::CreateHistories() {
  constexpr int32_t c_trophiesForWin = 40;
  std::vector<Player*> people = NeighboursIn("");
  std::ranges::stable_sort(people, {}, &Player::Trophies);
  for (size_t i = 1; i < people.size(); ++i) {
    Json& standing = people[i]->At("PvP");
    if (standing["m_totalWins"].AsInt().value_or(0) > 0) continue;
    standing.Set("m_totalWins", people[i]->Trophies() / c_trophiesForWin);
    standing.Set("LastVictoryAgainstName", people[i - 1]->name);
    standing.Set("LastVictoryAgainstLevel", people[i - 1]->Level());
    people[i]->isChanged = true;
  }
}

// The first member is the master, the second one an officer.
void Neighbours::CreateGuild(const Json& a_guild) {
  const std::string name = a_guild["name"].AsText().value_or("");
  for (const Guild& known : Guild::All(m_server)) {
    if (known.record["name"].AsText() == name) return;
  }
  std::vector<Player*> members;
  for (const Json& member : a_guild["members"].Items()) {
    Player* player = FindNeighbour(m_server, member);
    if (player && m_server.GuildOf(*player) == 0) members.push_back(player);
  }
  if (members.empty()) return;
  Json about = Json::Object();
  for (const char* member : {"description", "message", "banner", "recruiting", "minTownLevel"}) {
    about.Set(member, a_guild[member]);
  }
  Guild guild = Guild::Create(m_server, name, *members.front(), about);
  for (size_t i = 0; i < members.size(); ++i) {
    if (i > 0) guild.At("members").Set(members[i]->handle, int32_t(i == 1 ? Guild::Officer : Guild::Member));
    members[i]->At("m_clientGuildData").Set("CurrentGuildID", std::to_string(guild.id));
    members[i]->isChanged = true;
  }
  guild.Store(m_server);
}

// --- Online times ---

static int32_t HoursSince(int32_t a_hour, int32_t a_now) {
  return (a_now - a_hour + 24) % 24;
}
static bool IsAwake(const Json& a_data, const DateTime& a_now) {
  const int32_t from = a_data["hours"][0].AsInt().value_or(0);
  const int32_t to = a_data["hours"][1].AsInt().value_or(24);
  return a_data["awayDays"].AsInt().value_or(0) == 0 && HoursSince(from, a_now.Hour()) < HoursSince(from, to);
}

std::optional<double> Neighbours::LastSeen(const Player& a_player, const DateTime& a_now) {
  const Json& home = DataOf(a_player);
  if (home.IsNull()) return std::nullopt;
  const auto now = static_cast<double>(a_now.ToUnixMilliseconds());
  const double days = TimeSpan::FromDays(home["awayDays"].AsInt().value_or(0)).TotalMilliseconds();
  if (days > 0) return now - days;
  const auto minutes = static_cast<double>(a_player.name.size() * 7 % 20);
  const int32_t hours = IsAwake(home, a_now) ? 0 : HoursSince(home["hours"][1].AsInt().value_or(0), a_now.Hour());
  return now - TimeSpan::FromHours(hours).TotalMilliseconds() - TimeSpan::FromMinutes(minutes).TotalMilliseconds();
}

// --- Chat ---

uint32_t Neighbours::RandomIndex(size_t a_count) {
  return static_cast<uint32_t>(m_random() % std::max<size_t>(a_count, 1));
}
TimeSpan Neighbours::RandomDelay(int32_t a_least, int32_t a_most) {
  return TimeSpan::FromSeconds(a_least + static_cast<int32_t>(RandomIndex(static_cast<size_t>(a_most - a_least + 1))));
}

std::optional<Guild> Neighbours::GuildAt(const std::string& a_channel) {
  for (Guild& guild : Guild::All(m_server)) {
    if (guild.Channel() == a_channel) return std::move(guild);
  }
  return {};
}

std::vector<Player*> Neighbours::NeighboursIn(const std::string& a_channel) {
  std::vector<Player*> people = m_server.Players();
  const std::optional<Guild> guild = GuildAt(a_channel);
  std::erase_if(people, [&](const Player* a_player) {
    return guild ? a_player->IsHuman() || !guild->RoleOf(a_player->handle) : !Is(*a_player);
  });
  return people;
}

// Prefers a neighbour who is online, talkative, and not the author of the last line.
Player* Neighbours::ChooseSpeaker(const std::string& a_channel) {
  const auto last =
      m_server.State().Query("select author from chat where channel = ? order by id desc limit 1", a_channel);
  std::vector<Player*> people = NeighboursIn(a_channel);
  if (people.size() > 1 && !last.empty()) std::erase(people, m_server.FindByHandle(last[0].Text("author")));
  std::vector<Player*> tickets;
  for (Player* player : people) {
    const bool isThere = !Is(*player) || IsAwake(DataOf(*player), m_server.Now());
    const size_t count = DataOf(*player)["is"].AsText() == "talkative" ? 4 : 2;
    tickets.insert(tickets.end(), isThere ? 10 * count : count, player);
  }
  return tickets.empty() ? nullptr : tickets[RandomIndex(tickets.size())];
}

// Says a random line that was not used in the last 24 hours.
void Neighbours::PostLine(const Player& a_speaker, const char* a_lines, const std::string& a_channel,
                          const std::string& a_to) {
  constexpr std::string_view c_name = "{name}";
  std::vector<std::string> lines;
  for (const Json& line : m_content["lines"][a_lines].Items()) {
    std::string text = line.AsText().value_or("");
    if (const size_t at = text.find(c_name); at != std::string::npos) text.replace(at, c_name.size(), a_to);
    lines.push_back(std::move(text));
  }
  const double yesterday = m_server.Milliseconds() - TimeSpan::FromDays(1).TotalMilliseconds();
  for (const DatabaseRow& row : m_server.State().Query("select text from chat where channel = ? and time > ?",
                                                       a_channel, static_cast<int64_t>(yesterday))) {
    std::erase(lines, row.Text("text"));
  }
  if (lines.empty()) return;
  m_server.AddChatMessage({.channel = a_channel, .author = a_speaker.handle, .text = lines[RandomIndex(lines.size())]});
}

}  // namespace qorv
