#include "server/GameServer.h"

#include <fmt/format.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <limits>
#include <random>
#include <system_error>
#include <utility>

#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/json/JsonError.h"
#include "foundation/patterns/Pattern.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "foundation/types/TypeInfo.h"
#include "server/EventCalendar.h"
#include "server/Letters.h"
#include "server/Neighbours.h"
#include "server/Offers.h"
#include "server/Shop.h"
#include "server/battle/Battle.h"
#include "server/battle/PlayerRecord.h"
#include "server/battle/TownDefinition.h"
#include "server/battle/TownPlan.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

constexpr int32_t c_invalidAccount = 201;
constexpr int32_t c_exception = 2;  // status of a game call that has caused an exception

// --- Parameters of calls ---

std::string ServerCall::Text(const std::string& a_field) const {
  const auto found = fields.find(a_field);
  return found == fields.end() ? "" : found->second;
}
int32_t ServerCall::Int(const std::string& a_field) const {
  int32_t number = 0;
  return TryParse(Text(a_field), number) ? number : 0;
}

// JSON texts have at most 256 levels. Letters and fights are sent to other players within larger responses, which could
// not be written if requests used all levels.
static void CheckLevels(const Json& a_record, int a_left = 128) {
  if (a_left == 0) throw JsonError("Nested too deeply");
  for (const Json& item : a_record.Items()) CheckLevels(item, a_left - 1);
  for (const JsonMember& member : a_record.Members()) CheckLevels(member.value, a_left - 1);
}

Json ServerCall::ReadJson(const std::string& a_field) const {
  try {
    Json record = Json::Parse(Text(a_field));
    CheckLevels(record);
    if (record.Find("Obj")) record = Json(record["Obj"]);
    return record.Find("$values") ? record["$values"] : record;  // a list with type information
  } catch (const JsonError& error) {
    throw Refusal("BadParameters", a_field + ": " + error.what());
  }
}
Player& ServerCall::Caller() const {
  if (!player) throw Refusal("HandleIDError", c_invalidAccount, "The request contains no known account.");
  return *player;
}

Json ServerCall::RunOnce(const std::string& a_kind, const std::string& a_id, const std::function<Json()>& a_do) const {
  if (a_id.empty()) return a_do();
  const std::string id = Caller().cid + "/" + a_id;
  const auto known = server.State().Query("select answer from answers where call = ? and id = ?", a_kind, id);
  if (!known.empty()) return Json::Parse(known[0].Text("answer"));
  Json answer = a_do();
  server.State().Execute("insert into answers values (?, ?, ?)", a_kind, id, answer.ToText());
  return answer;
}

bool ServerCall::IsDone(const std::string& a_kind, const std::string& a_id) const {
  const std::string id = Caller().cid + "/" + a_id;
  return !server.State().Query("select 1 as there from answers where call = ? and id = ?", a_kind, id).empty();
}

// --- State ---

GameServer::GameServer(Options a_options)
    : m_options(std::move(a_options)), m_state(m_options.folder + "/server.db"), m_key(Cipher::NewGuid()) {
  AddAccountCalls(m_platform);
  AddCoinCalls(m_platform);
  AddPlayerCalls(m_game);
  AddFightCalls(m_game);
  AddExhaustionCalls(m_game);
  AddMissionCalls(m_game);
  AddMapCalls(m_game);
  AddCrystalCalls(m_game);
  AddFriendCalls(m_platform);
  AddChatCalls(m_platform);
  AddMailCalls(m_platform);
  AddStoredObjectCalls(m_platform);
  AddLeaderboardCalls(m_platform);
  AddGuildCalls(m_game, m_platform);
  AddGuildChangeCalls(m_game);
  AddGiftCalls(m_game);
  AddEventCalls(m_game, m_platform);
  AddStoreCalls(m_game);
  AddDailyStoreCalls(m_game);
  AddOrderCalls(m_platform);
  AddCloseFriendCalls(m_game);
  AddConsoleCalls(m_game);
  AddIgnoredCalls(m_game, m_platform);

  const Pattern fight(R"(^fight[0-9]+\.json(\.part)?$)");  // a file of FightCheck, left over from a killed server
  for (const std::string& file : Files::List(m_options.folder)) {
    if (fight.IsIn(file)) Files::Delete(m_options.folder + "/" + file);
  }
  const std::string keyFile = m_options.folder + "/control.key";
  Files::Replace(keyFile, m_key);
  ::chmod(keyFile.c_str(), S_IRUSR | S_IWUSR);
  // Each change is synced, which is the default: the client deletes its record of a purchase after the response.
  m_state.Execute("pragma journal_mode = wal");
  Database::Transaction tables(m_state);
  m_state.Execute(
      "create table if not exists players (id integer primary key, cid text unique, handle text unique, device text, "
      "name text, is_new integer, next_batch integer, record text)");
  m_state.Execute("create table if not exists call_tokens (token text primary key, cid text)");
  m_state.Execute(
      "create table if not exists balances (cid text, currency text, balance integer, "
      "primary key (cid, currency))");
  m_state.Execute(
      "create table if not exists journal (cid text, sequence integer, start integer, "
      "primary key (cid, sequence, start))");
  m_state.Execute("create table if not exists answers (call text, id text, answer text, primary key (call, id))");
  m_state.Execute("create table if not exists notes (kind text, id text, text text, primary key (kind, id))");
  m_state.Execute("create table if not exists reports (id integer primary key, handle text, record text)");
  m_state.Execute("create index if not exists reports_of on reports (handle)");
  m_state.Execute(
      "create table if not exists relations (kind text, who text, whom text, primary key (kind, who, whom))");
  m_state.Execute("create table if not exists mail (id integer primary key, handle text, message text)");
  m_state.Execute("create index if not exists mail_of on mail (handle)");
  m_state.Execute("create table if not exists deleted_mail (id integer primary key)");
  m_state.Execute(
      "create table if not exists chat (id integer primary key, channel text, whom text, author text, text text, "
      "is_system text, time integer)");
  m_state.Execute("create table if not exists guilds (id integer primary key, record text)");
  m_state.Execute(
      "create table if not exists gifts (id text primary key, guild integer, handle text, ends integer, record text)");
  m_state.Execute(
      "create table if not exists objects (cid text, context text, id text, record text, "
      "primary key (cid, context, id))");
  m_state.Execute(
      "create table if not exists events (name text primary key, start integer, end integer, grace_end integer)");
  m_state.Execute("create table if not exists devices (device text primary key, cid text)");
  m_state.Execute(
      "create table if not exists linked_accounts (provider text, id text, cid text, primary key (provider, id))");
  // The last login of each device, which may have used a linked account.
  if (m_state.Query("select 1 as there from sqlite_master where name = 'logins'").empty()) {
    m_state.Execute("create table logins (device text primary key, cid text)");
    // Older versions did not store logins, so an unknown device may use the linked accounts.
    m_state.Execute("insert or ignore into devices select distinct 'unknown, of ' || cid, cid from linked_accounts");
  }
  m_state.Execute("create table if not exists close_friends (handle text primary key, record text)");
  m_state.Execute("create table if not exists avatars (cid text primary key, avatar text)");
  m_state.Execute(
      "create table if not exists social_gifts (who text, whom text, day integer, is_collected integer, "
      "primary key (who, whom, day))");
  m_state.Execute(
      "create table if not exists scores (board text, cid text, score integer, experience integer, time integer, "
      "primary key (board, cid))");
  m_state.Execute("create table if not exists numbers (name text primary key, value integer)");
  m_state.Execute("create index if not exists chat_lines on chat (channel, id)");
  m_state.Execute(
      "create table if not exists deeds (id integer primary key, name text, around text, about text, time integer)");
  RestoreClock();
  WithholdTokensAfterUpdate();
  tables.Commit();
  Load();
  if (m_players.empty()) Seed();
  UpdateFeatureSwitches();
  ReplaceSenderOfOldMail();
  if (m_options.neighbours) {
    Database::Transaction transaction(m_state);
    m_neighbours = std::make_unique<Neighbours>(*this);
    Save();
    transaction.Commit();
  }
}

GameServer::~GameServer() = default;

void GameServer::StoreValue(const std::string& a_kind, const std::string& a_id, const Json& a_value) {
  m_state.Execute("insert or replace into notes values (?, ?, ?)", a_kind, a_id, a_value.ToText());
}
Json GameServer::LoadValue(const std::string& a_kind, const std::string& a_id) {
  const auto rows = m_state.Query("select text from notes where kind = ? and id = ?", a_kind, a_id);
  return rows.empty() ? Json() : Json::Parse(rows[0].Text("text"));
}
std::vector<std::pair<std::string, Json>> GameServer::LoadValues(const std::string& a_kind) {
  std::vector<std::pair<std::string, Json>> notes;
  for (const DatabaseRow& row :
       m_state.Query("select id, text from notes where kind = ? order by rowid desc", a_kind)) {
    notes.emplace_back(row.Text("id"), Json::Parse(row.Text("text")));
  }
  return notes;
}

static std::string Serialize(const Player& a_player, const std::string& a_record) {
  return fmt::format("{} {} {} {} {}", a_player.device, a_player.name, a_player.isNew, a_player.nextBatch, a_record);
}

void GameServer::Read(const DatabaseRow& a_row, Player& a_player) {
  a_player.cid = a_row.Text("cid");
  a_player.handle = a_row.Text("handle");
  a_player.device = a_row.Text("device");
  a_player.name = a_row.Text("name");
  a_player.isNew = a_row.Integer("is_new") != 0;
  a_player.nextBatch = static_cast<int32_t>(a_row.Integer("next_batch"));
  const std::string record = a_row.Text("record");
  a_player.record = Json::Parse(record);
  a_player.stored = Serialize(a_player, record);
  a_player.isChanged = false;
}

void GameServer::Load() {
  m_players.clear();
  for (const DatabaseRow& row : m_state.Query("select * from players order by id")) {
    Read(row, *m_players.emplace_back(std::make_unique<Player>()));
  }
  m_isOutdated = false;
}

// Creates the simulated players that everybody can meet. Nobody can sign in as one of them.
void GameServer::Seed() {
  Database::Transaction transaction(m_state);
  for (size_t i = 1; i < m_options.players.size(); ++i) {
    const std::string& name = m_options.players[i];
    AddPlayer("", ReadPlayerRecord(m_options.content, name), name);
  }
  if (!m_players.empty()) SeedGuild();
  Save();
  transaction.Commit();
}

Json GameServer::FeatureSwitches() const {
  Json first = Json::Parse(Files::Read(m_options.content + "/players/" + m_options.players.at(0) + ".json"));
  Json switches = first["Obj"]["SystemStatus"];
  if (m_options.offers) {
    switches.Set("m_dmOffersEnabled", true);
    switches.Set("m_enabledDMOfferTypes", "Single,Multiple,AlaCarte,Random");
  }
  return switches;
}

// Applies changed feature switches to existing players.
void GameServer::UpdateFeatureSwitches() {
  const Json status = FeatureSwitches();
  Database::Transaction transaction(m_state);
  for (const std::unique_ptr<Player>& player : m_players) {
    if (!player->IsHuman() || player->record["SystemStatus"] == status) continue;
    player->At("SystemStatus") = status;
    player->isChanged = true;
  }
  Save();
  transaction.Commit();
}

// Writes the changed records. Most calls change nothing.
void GameServer::Save() {
  bool isWritten = false;
  for (const std::unique_ptr<Player>& player : m_players) {
    if (!std::exchange(player->isChanged, false)) continue;
    const std::string record = player->record.ToText();
    std::string all = Serialize(*player, record);
    if (all == player->stored) continue;
    player->stored = std::move(all);
    m_state.Execute(
        "insert into players (cid, handle, device, name, is_new, next_batch, record) "
        "values (?, ?, ?, ?, ?, ?, ?) on conflict (cid) do update set device = excluded.device, "
        "name = excluded.name, is_new = excluded.is_new, next_batch = excluded.next_batch, "
        "record = excluded.record",
        player->cid, player->handle, player->device, player->name, player->isNew, player->nextBatch, record);
    isWritten = true;
  }
  if (isWritten) SaveClock();
}

void GameServer::ResetRecord(Player& a_player, const std::string& a_record) {
  a_player.record = Json::Parse(a_record)["Obj"];
  if (m_options.offers) a_player.At("SystemStatus") = FeatureSwitches();
  a_player.At("Info").Set("m_newspaperLastSeenTime",
                          Milliseconds());  // so that the first session does not begin with the newspaper
}

// Ids are never reused: if a player was deleted from the database, other tables may still contain his data.
static std::string NewCid(Database& a_state, const Player* a_lastPlayer) {
  int64_t last = 999;
  if (a_lastPlayer) TryParse(a_lastPlayer->cid, last);
  const auto rows = a_state.Query("select value from numbers where name = 'last cid'");
  if (!rows.empty()) last = std::max(last, rows[0].Integer("value"));
  a_state.Execute("insert or replace into numbers values ('last cid', ?)", last + 1);
  return std::to_string(last + 1);
}

Player& GameServer::AddPlayer(const std::string& a_device, const std::string& a_record, const std::string& a_name) {
  auto player = std::make_unique<Player>();
  player->cid = NewCid(m_state, m_players.empty() ? nullptr : m_players.back().get());
  player->handle = Cipher::NewGuid();
  player->device = a_device;
  player->name = a_name;
  ResetRecord(*player, a_record);
  player->isChanged = true;
  m_players.push_back(std::move(player));
  return *m_players.back();
}

Player* GameServer::FindPlayer(std::string_view a_cid) {
  for (const std::unique_ptr<Player>& player : m_players) {
    if (!a_cid.empty() && player->cid == a_cid) return player.get();
  }
  return nullptr;
}
Player* GameServer::FindByHandle(std::string_view a_handle) {
  for (const std::unique_ptr<Player>& player : m_players) {
    if (!a_handle.empty() && player->handle == a_handle) return player.get();
  }
  return nullptr;
}
std::vector<Player*> GameServer::Players() {
  std::vector<Player*> players;
  for (const std::unique_ptr<Player>& player : m_players) players.push_back(player.get());
  return players;
}

Player GameServer::SimulatedPlayer(const std::string& a_name, const std::string& a_handle) const {
  for (const std::unique_ptr<Player>& player : m_players) {
    if (player->name == a_name && !player->IsHuman()) return *player;
  }
  Player known;
  known.name = a_name;
  known.handle = a_handle;
  known.record = Json::Parse(R"({"PvP": {"Shared": {"ELO": 1000}}, "Info": {"Army": {"m_occupantIDs": [1, 3]}}})");
  return known;
}
Player& GameServer::RequirePlayer(const std::string& a_handle) {
  constexpr int32_t c_noSuchPlayer = 2403;
  Player* player = FindByHandle(a_handle);
  if (!player) throw Refusal("HandleIDError", c_noSuchPlayer, "Unknown player \"" + a_handle + "\".");
  return *player;
}

Json GameServer::TownOf(const Player& a_player) {
  const Json& own = a_player.record["Town"];
  const auto trophies = own["planned"].AsInt();
  if (!trophies) return own;
  Json& town = m_towns[a_player.handle];
  if (town.IsNull()) town = TownDefinition(TownPlan(a_player.name, a_player.Level(), *trophies).Draw()).PlayerTown();
  for (const char* member : {"Version", "TownName", "m_XP", "AllCitizens"}) town.Set(member, own[member]);
  return town;
}

// Simulated players are always present, unless they are neighbours who are asleep.
double GameServer::LastSeen(const Player& a_player) const {
  if (!a_player.IsHuman()) return Neighbours::LastSeen(a_player, Now()).value_or(Milliseconds());
  return std::max(a_player.lastCall, a_player.record["Info"]["m_lastAccessTime"].AsNumber().value_or(0));
}

DateTime GameServer::LimitTime(const Player& a_player, std::optional<double> a_milliseconds) {
  const double now = Milliseconds();
  const double lastBatch = LoadValue(c_lastBatch, a_player.cid).AsNumber().value_or(now);
  const double hour = TimeSpan::FromHours(1).TotalMilliseconds();
  return DateTime::FromUnixMilliseconds(std::clamp(a_milliseconds.value_or(now), std::min(lastBatch, now) - hour, now));
}

void GameServer::RestoreClock() {
  const auto rows = m_state.Query("select value from numbers where name = 'now'");
  if (!rows.empty()) m_clock = ServerClock(DateTime::FromUnixMilliseconds(rows[0].Integer("value")));
}
void GameServer::SaveClock() {
  m_state.Execute(
      "insert into numbers values ('now', ?) on conflict (name) do update set value = max(value, excluded.value)",
      Now().ToUnixMilliseconds());
}

DateTime GameServer::Now() const {
  return m_clock.Now();
}
double GameServer::Milliseconds() const {
  return static_cast<double>(Now().ToUnixMilliseconds());
}

DateTime GameServer::DayEnd() const {
  return Now().Date() + TimeSpan::FromDays(1);
}

int64_t GameServer::Today() const {
  return Now().Date().ToUnixMilliseconds() / (24 * 60 * 60 * 1000);
}

uint32_t GameServer::Random() {
  const auto rows = m_state.Query("select value from numbers where name = 'random'");
  const int64_t drawn = rows.empty() ? 0 : rows[0].Integer("value");
  m_state.Execute("insert or replace into numbers values ('random', ?)", drawn + 1);
  std::seed_seq seed{m_options.seed, static_cast<int32_t>(drawn)};
  return std::mt19937(seed)();
}

// Running clients must notice an update, or players see wrong prices. They check their version when they need to
// request a token, and reuse the result for ten minutes.
void GameServer::WithholdTokensAfterUpdate() {
  constexpr const char* c_version = "version";
  const std::string version = ClientVersion();
  Json last = LoadValue(c_version, "");
  if (last["name"].AsText() != version) {
    // Older servers did not store their version. A new one has no tokens, and needs no pause.
    const bool isNew = last.IsNull() && m_state.Query("select 1 as there from call_tokens limit 1").empty();
    const double pause = isNew ? 0 : TimeSpan::FromMinutes(15).TotalMilliseconds();
    last = Json::Object({{"name", version}, {"withholdsTokensUntil", Milliseconds() + pause}});
    StoreValue(c_version, "", last);
    m_state.Execute("delete from call_tokens");
  }
  m_withholdsTokensUntil = last["withholdsTokensUntil"].AsNumber().value_or(0);
}

std::string GameServer::NewToken(const std::string& a_cid) {
  constexpr int32_t c_kept = 10;  // per player, who may use several devices; tokens of lost responses are never used
  std::string token = Cipher::NewGuid();
  m_state.Execute("insert into call_tokens values (?, ?)", token, a_cid);
  m_state.Execute(
      "delete from call_tokens where cid = ?1 and rowid not in "
      "(select rowid from call_tokens where cid = ?1 order by rowid desc limit ?2)",
      a_cid, c_kept);
  return token;
}
bool GameServer::ConsumeToken(const std::string& a_cid, const std::string& a_token) {
  const bool isValid =
      !m_state.Query("select 1 as there from call_tokens where token = ? and cid = ?", a_token, a_cid).empty();
  if (isValid) m_state.Execute("delete from call_tokens where token = ?", a_token);
  return isValid;
}

// --- Handling requests ---

void GameServer::Log(std::string a_line) {
  // Texts of clients must not be able to begin a new line.
  std::ranges::replace_if(a_line, [](unsigned char a_character) { return a_character < ' '; }, ' ');
  std::printf("%s\n", a_line.c_str());
  std::fflush(stdout);
}

// Logs the call with the player who has sent it.
void GameServer::LogDone(const std::string& a_name, const ServerCall& a_call) {
  if (m_options.quiet) return;
  Log("done " + a_name + (a_call.player ? " " + a_call.player->handle : ""));
}

Listener::Reply GameServer::HandleRequest(const Listener::Request& a_request) {
  try {
    if (m_isOutdated) Load();
    Database::Transaction transaction(m_state);
    Listener::Reply reply = Route(a_request);
    Save();
    transaction.Commit();
    return reply;
  } catch (const std::exception& error) {
    Log("failed " + a_request.Path() + ": " + error.what());
    m_isOutdated = true;  // the next request discards the changes of this one
    return {.status = "500 Internal Server Error"};
  }
}

// The client only reads tokens from responses with this content type.
static Listener::Reply JsonReply(const Json& a_reply) {
  return {.headers = "Content-Type: application/json\r\n", .body = a_reply.ToText()};
}

// Returns the last two parts of a path: "PlayerDataStore/LoadPlayerData" for "…/Game/PlayerDataStore/LoadPlayerData".
static std::string LastParts(const std::string& a_path) {
  const size_t last = a_path.rfind('/');
  const size_t before = last == 0 || last == std::string::npos ? std::string::npos : a_path.rfind('/', last - 1);
  return a_path.substr(before == std::string::npos ? 0 : before + 1);
}

Listener::Reply GameServer::Route(const Listener::Request& a_request) {
  const std::string path = a_request.Path();
  const std::string name = LastParts(path);
  if (path.starts_with("/control/")) return HandleControlCall(a_request);
  if (std::optional<Listener::Reply> page = ServePage(a_request)) return std::move(*page);
  const bool isPlatform = path.starts_with("/mobile/rest/external/");
  // Any web page can make a browser send GET requests. They may only run the calls that the client sends with GET,
  // which change no account.
  const bool mayUseGet =
      isPlatform && (name == "AuthService/getTime" || name == "AuthService/getToken" || name == "AuthService/ping");
  if (a_request.method != "POST" && !mayUseGet) {
    Log("refused " + name + ": requires a POST request");
    return {.status = "405 Method Not Allowed", .headers = "Allow: POST\r\n"};
  }
  return isPlatform ? HandlePlatformCall(name, a_request) : HandleGameCall(name, a_request);
}

// Reverts the database and the records of all players that the call has changed.
void GameServer::Rollback(const std::string& a_cid, ServerCall& a_call) {
  m_state.Execute("rollback to call");
  std::erase_if(m_players, [](const std::unique_ptr<Player>& a_player) { return a_player->stored.empty(); });
  for (const std::unique_ptr<Player>& player : m_players) {
    if (!player->isChanged && player->cid != a_cid) continue;
    Read(m_state.Query("select * from players where cid = ?", player->cid).at(0), *player);
  }
  a_call.player = FindPlayer(a_cid);
}

// If a call fails without a response, the client repeats it. This only helps if the error is one of the machine, such
// as a full disk.
static bool MayRepeat(const std::exception& a_error) {
  return dynamic_cast<const DatabaseError*>(&a_error) || dynamic_cast<const FileError*>(&a_error) ||
         dynamic_cast<const std::system_error*>(&a_error);
}

Json GameServer::Run(const std::string& a_name, Call a_do, ServerCall& a_call) const {
  try {
    if (a_call.player) a_call.player->lastCall = Milliseconds();
    if (m_neighbours) m_neighbours->BeforeCall(a_name, a_call);
    Json result = a_do(a_call);
    if (m_neighbours) m_neighbours->AfterCall(a_name, a_call);
    return result;
  } catch (const Refusal&) {
    throw;
  } catch (const JsonError& error) {
    throw Refusal("BadParameters", error.what());
  } catch (const std::exception& error) {
    if (MayRepeat(error)) throw;
    // After this status, the client keeps paid goods and fights, and requests them again later.
    Refusal refusal("UnknownError", error.what());
    refusal.gameStatus = c_exception;
    throw refusal;
  }
}

GameServer::Outcome GameServer::CallAs(Player& a_player, const std::string& a_call,
                                       std::map<std::string, std::string> a_fields) {
  ServerCall call{*this, std::move(a_fields), &a_player, ""};
  const auto found = m_game.find(a_call);
  Json result = (found == m_game.end() ? m_platform.at(a_call) : found->second)(call);
  a_player.isChanged = true;
  return {std::move(result), call.statusMessage};
}

static Json GameResponse(int32_t a_status, const std::string& a_statusMessage, const Json& a_result) {
  return Json::Object({{"status", a_status}, {"statusMessage", a_statusMessage}, {"result", a_result}});
}

// Actions identify safes and crystals by their position. If a device that was replaced adds some, for example with a
// fight that it had begun before, the current device would open or sell the wrong ones.
static std::string GoodsByPosition(const Player& a_player) {
  const Json& info = a_player.record["Info"];
  return info["m_locksmith"]["m_safeSlots"].ToText() + info["CrystalInventory"].ToText();
}

// Runs the call and returns the whole response. Reverts a refused call, unless the Refusal keeps its changes.
Json GameServer::RunGameCall(const std::string& a_name, Call a_do, ServerCall& a_call) {
  m_state.Execute("savepoint call");
  try {
    const bool isReplaced = a_call.player && a_call.Has("ClientID") && a_call.IsFromReplacedClient();
    const std::string before = isReplaced ? GoodsByPosition(*a_call.player) : "";
    const Json result = Run(a_name, a_do, a_call);
    // After LoadPlayerData, the caller is no longer a replaced client.
    if (isReplaced && a_call.IsFromReplacedClient() && GoodsByPosition(*a_call.player) != before) {
      a_call.ReplaceAllClients();
    }
    LogDone(a_name, a_call);
    return GameResponse(0, a_call.statusMessage, result.IsText() ? result : Json(result.ToText()));
  } catch (const Refusal& refusal) {
    if (!refusal.keepsChanges) Rollback(a_call.Text("ContactID"), a_call);
    Log("refused " + a_name + ": " + refusal.what());
    return GameResponse(refusal.gameStatus, refusal.what(), refusal.code);
  }
}

// Clients repeat a request with the same id if its response was lost. Returns null for a new request.
Json GameServer::FindResponse(const std::string& a_caller, const std::string& a_requestId) {
  const auto rows =
      m_state.Query("select answer from answers where call = ? and id = ?", "last " + a_caller, a_requestId);
  return rows.empty() ? Json() : Json::Parse(rows[0].Text("answer"));
}
void GameServer::StoreResponse(const std::string& a_caller, const std::string& a_requestId, const Json& a_response) {
  m_state.Execute("insert into answers values (?, ?, ?)", "last " + a_caller, a_requestId, a_response.ToText());
  // Several requests may be pending at a time.
  m_state.Execute(
      "delete from answers where call = ?1 and rowid not in "
      "(select rowid from answers where call = ?1 order by rowid desc limit 10)",
      "last " + a_caller);
}

Listener::Reply GameServer::HandleGameCall(const std::string& a_name, const Listener::Request& a_request) {
  ServerCall call{*this, a_request.Fields(), nullptr, ""};
  const std::string caller = call.Text("ContactID");
  call.player = FindPlayer(caller);
  const auto found = m_game.find(a_name);
  if (found == m_game.end()) {
    Log("unknown " + a_name);
    return JsonReply(GameResponse(0, "", ""));
  }
  // Requests that the client has cancelled may arrive later and must have no effect, because the player was told that
  // they failed.
  constexpr const char* c_cancelled = "given up";
  for (const std::string& cancelled : String_Extension::Split(call.Text("GivenUp"), ",", SplitOptions::DropEmpty)) {
    if (call.player) call.RunOnce(c_cancelled, cancelled, [] { return Json(true); });
  }
  const std::string id = call.Text("RequestID");
  if (!id.empty()) {
    const Json response = FindResponse(caller, id);
    if (!response.IsNull()) {
      LogDone(a_name, call);
      return JsonReply(response);
    }
    if (call.player && call.IsDone(c_cancelled, id)) {
      Log("cancelled " + a_name);
      return JsonReply(GameResponse(1, "The client has cancelled this request.", ""));
    }
  }
  const Json response = RunGameCall(a_name, found->second, call);
  if (call.player) call.player->isChanged = true;
  if (!id.empty() && response["status"].AsInt() != c_exception) StoreResponse(caller, id, response);
  return JsonReply(response);
}

Listener::Reply GameServer::HandlePlatformCall(const std::string& a_name, const Listener::Request& a_request) {
  constexpr int32_t c_expiredToken = 207;
  ServerCall call{*this, a_request.Fields(), nullptr, "", a_request.Header("device-id")};
  const std::string cid = call.Text("cid");
  call.player = FindPlayer(cid);
  Json reply = Json::Object({{"status", 0}, {"statusMessage", ""}});
  const auto found = m_platform.find(a_name);
  const bool needsToken = call.Has("token");
  if (needsToken && !ConsumeToken(cid, call.Text("token"))) {
    reply.Set("status", c_expiredToken);
    return JsonReply(reply);
  }
  if (found == m_platform.end()) {
    Log("unknown " + a_name);
  } else {
    m_state.Execute("savepoint call");
    try {
      const Json members = Run(a_name, found->second, call);
      for (const JsonMember& member : members.Members()) reply.Set(member.name, member.value);
      LogDone(a_name, call);
    } catch (const Refusal& refusal) {
      Rollback(cid, call);
      Log("refused " + a_name + ": " + refusal.what());
      reply.Set("status", refusal.platformStatus);
      reply.Set("statusMessage", refusal.what());
      for (const JsonMember& member : refusal.details.Members()) reply.Set(member.name, member.value);
    }
  }
  if (call.player) call.player->isChanged = true;
  if (needsToken && Milliseconds() >= m_withholdsTokensUntil) reply.Set("token", NewToken(cid));
  return JsonReply(reply);
}

// Returns an error message if a letter contains too many of an item, otherwise an empty text. Safes and crystals are
// created one by one when the player collects the letter, which blocks the server: 1000 take about a second. Currencies
// and tokens are only added to a balance.
static std::string FindExcess(const Json& a_letter) {
  constexpr int32_t c_maxCreated = 1000;
  for (const auto& [item, count] : GameServer::GoodsIn(a_letter)) {
    const bool isBalance = QorvCurrencyConverter::GetResourceTypeForCurrencyName(item) != Enums::RTYPE::NONE ||
                           UnitManager::Get().GetResourceTemplate(item) ||
                           BuildingManager::Get().GetResourceTemplate(item);
    const int32_t max = isBalance ? std::numeric_limits<int32_t>::max() : c_maxCreated;
    if (count > max) return fmt::format("A letter can contain at most {} {}.\n", max, item);
  }
  return "";
}

// Calls for tests and developers, who find the key in the data folder.
Listener::Reply GameServer::HandleControlCall(const Listener::Request& a_request) {
  ServerCall call{*this, a_request.Fields(), nullptr, ""};
  if (call.Text("key") != m_key) return {.status = "403 Forbidden"};
  const std::string name = a_request.Name();
  Player* player = FindByHandle(call.Text("player"));
  if (name == "disturb" && m_listener) {
    double seconds = 0;
    TryParse(call.Text("seconds"), seconds);
    m_listener->Disturb({.call = call.Text("call"),
                         .what = Fault::What(call.Int("what")),
                         .from = call.Int("from"),
                         .times = call.Int("times"),
                         .seconds = seconds,
                         .code = call.Int("code"),
                         .text = call.Text("text"),
                         .bytes = static_cast<size_t>(call.Int("bytes"))});
  } else if (name == "release" && m_listener) {
    m_listener->Release(call.Text("call"));
  } else if (name == "forward") {
    AdvanceClock(TimeSpan::FromSeconds(call.Int("seconds")));
  } else if (name == "time") {
    return JsonReply(Json(Milliseconds()));
  } else if (name == "give" && player && TypeOf<Enums::RTYPE>().FindMember(call.Text("resource"))) {
    player->Add(call.Text("resource"), call.Int("amount"));
    player->isChanged = true;
  } else if (name == "refund" && player && Shop::Refund(*this, *player, call.Text("sku"))) {
    player->isChanged = true;
  } else if (name == "mail" && player) {
    const Json letter = call.Has("data") ? call.ReadJson("data") : Letters(*this).Message(0);
    const std::string error = FindExcess(letter);
    if (!error.empty()) return {.status = "400 Bad Request", .body = error};
    SendMail(letter, player->handle);
  } else if (name == "attack" && player) {
    for (Player* other : Players()) {
      if (other == player || other->IsHuman()) continue;
      SimulateAttack(*other, *player);
      break;
    }
  } else if (name == "event") {
    EventCalendar(*this).Start(call.Text("event"), TimeSpan::FromSeconds(call.Int("seconds")),
                               TimeSpan::FromSeconds(call.Int("grace")));
  } else if (name == "offer" && player &&
             Offers(*this, *player).Start(call.Text("group"), call.Int("seconds") / 3600.0)) {
    player->isChanged = true;
  } else if (name == "asked" && m_listener) {
    Json calls = Json::Array();
    for (const Listener::Request& request : m_listener->Requests()) calls.Add(request.Path());
    return JsonReply(calls);
  } else if (name == "record" && player) {
    return JsonReply(player->record);
  } else {
    return {.status = "404 Not Found"};
  }
  return {.body = "{}"};
}

}  // namespace qorv
