// The local server for development: accounts, towns, fights and their results, stored in one database. It grants the
// client's requests after simple checks; the real service checks more.
//
// Each call, its effects and its response are one transaction, which is committed before the response is sent. The
// calls are implemented in services/, grouped by service.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/files/Database.h"
#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "server/Listener.h"
#include "server/Player.h"
#include "server/ServerClock.h"

namespace qorv {

class GameServer;
class Neighbours;

// Fails a call. Game calls return the name of an `ErrorCodes` value, platform calls a status number.
struct Refusal : std::runtime_error {
  Refusal(std::string a_code, const std::string& a_reason) : std::runtime_error(a_reason), code(std::move(a_code)) {}
  Refusal(int32_t a_status, const std::string& a_reason) : std::runtime_error(a_reason), platformStatus(a_status) {}
  Refusal(std::string a_code, int32_t a_status, const std::string& a_reason)
      : std::runtime_error(a_reason), code(std::move(a_code)), platformStatus(a_status) {}
  Refusal(int32_t a_status, const std::string& a_reason, Json a_details)
      : std::runtime_error(a_reason), platformStatus(a_status), details(std::move(a_details)) {}
  std::string code;
  int32_t gameStatus = 1;
  int32_t platformStatus = 1;
  Json details;               // additional members of the platform's response
  bool keepsChanges = false;  // what the call has done before it failed is not reverted
};

struct ServerCall {
  GameServer& server;
  std::map<std::string, std::string> fields;
  Player* player;             // the player whose account the call contains; may be null
  std::string statusMessage;  // of the response, for the few calls that return their result there
  std::string device = "";    // that has sent the call; empty for game calls and older clients

  bool Has(const std::string& a_field) const { return fields.contains(a_field); }
  std::string Text(const std::string& a_field) const;  // empty if the field is missing
  int32_t Int(const std::string& a_field) const;       // 0 if the field is missing
  Json ReadJson(const std::string& a_field) const;  // without its type information; throws a Refusal if it is malformed
  Player& Caller() const;                           // throws a Refusal if the call has no account
  // Runs `a_do` once per player and id, and returns the stored result for repeated calls, which clients send after a
  // lost response. Without an id, runs it each time.
  Json RunOnce(const std::string& a_kind, const std::string& a_id, const std::function<Json()>& a_do) const;
  bool IsDone(const std::string& a_kind, const std::string& a_id) const;
  // Throws a Refusal if another device has loaded the player since. The client then reloads the player.
  void RequireCurrentClient() const;
  bool IsFromReplacedClient() const;  // true if another device has loaded the player since
  void ReplaceAllClients() const;     // from now on, each device must load the player again before its next action
};

class GameServer {
 public:
  struct Options {
    std::string content = "content";
    std::string folder;   // for the database
    std::string bundles;  // output of the packer, for clients that download their content; may be empty
    int32_t seed = 1;
    std::vector<std::string> players = {"New", "Rival", "Baron"};  // the first one is the template for new players
    bool neighbours = false;                                       // adds simulated players with guilds
    bool offers = false;                                           // enables offers in the shop
    bool quiet = false;                                            // does not log successful calls
  };
  // Returns the result of a game call, or the members of a platform service's response.
  using Call = Json (*)(ServerCall&);
  using Calls = std::map<std::string, Call, std::less<>>;  // by names such as "PlayerDataStore/LoadPlayerData"

  static constexpr int64_t c_newsTime =
      1796083200000;  // time when the news page was written, in milliseconds since 1970
  static constexpr const char* c_lastBatch = "batch";  // kind of values: the times of the players' last batches
  static constexpr const char* c_badReplays = "SERVER-BadReplay-VTS";  // context of stored objects: rejected duels

  explicit GameServer(Options a_options);
  ~GameServer();

  // The listener that the control address adds faults to; may be null.
  void SetListener(Listener* a_listener) { m_listener = a_listener; }

  // Must be called on the main thread.
  Listener::Reply HandleRequest(const Listener::Request& a_request);

  const Options& Settings() const { return m_options; }
  std::string ClientVersion() const;  // the version of the client that calculates fights as this server does
  std::string Address(const std::string& a_path) const { return m_listener ? m_listener->Address(a_path) : a_path; }
  Database& State() { return m_state; }
  // Stores a value permanently under a kind and an id.
  void StoreValue(const std::string& a_kind, const std::string& a_id, const Json& a_value);
  Json LoadValue(const std::string& a_kind, const std::string& a_id);               // null if there is none
  std::vector<std::pair<std::string, Json>> LoadValues(const std::string& a_kind);  // with their ids, the newest first
  DateTime Now() const;
  double Milliseconds() const;  // since 1970
  void AdvanceClock(TimeSpan a_time) { m_clock.Advance(a_time); }
  DateTime DayEnd() const;  // the next daily reset
  uint32_t Random();        // continues the sequence of the last run

  Player* FindPlayer(std::string_view a_cid);
  Player* FindByHandle(std::string_view a_handle);
  void ResetRecord(Player& a_player, const std::string& a_record);  // replaces the player's record
  Player& AddPlayer(const std::string& a_device, const std::string& a_record, const std::string& a_name);
  std::vector<Player*> Players();
  Player& RequirePlayer(const std::string& a_handle);  // throws a Refusal for an unknown player
  // Returns the simulated player with this name. If there is none, returns a placeholder with this name and handle.
  Player SimulatedPlayer(const std::string& a_name, const std::string& a_handle) const;
  void Rename(Player& a_player,
              const std::string& a_name);         // throws a Refusal for names that are rude, taken or malformed
  Json Identity(const Player& a_player);          // the player's public data
  double LastSeen(const Player& a_player) const;  // milliseconds since 1970
  // Returns the time at which the player did something, as sent by the client, but at the earliest one hour before the
  // player's previous batch of actions. Requests may arrive hours late, for example if the device was suspended.
  DateTime LimitTime(const Player& a_player, std::optional<double> a_milliseconds);
  Json TownOf(const Player& a_player);  // the complete town; the records of neighbours only contain its strength
  Json Banners() const;                 // of guilds
  std::string Banner(const std::string& a_key) const;  // its address; empty for an unknown banner
  static std::string ProviderNumber(
      const std::string& a_provider);  // the number that clients use for a provider such as "GOOGLE"
  int64_t Today() const;               // days since 1970
  // Does nothing for simulated players. A mail without a sender comes from a letter writer, who cannot be blocked.
  void SendMail(const Json& a_message, const std::string& a_handle);
  static std::map<std::string, int64_t> GoodsIn(const Json& a_message);  // the attached items with their amounts
  // Returns how many of the item were attached to a mail, even if it was deleted. Throws a Refusal for an unknown mail
  // and for one that a player has sent.
  int64_t CountAttached(const Player& a_receiver, const std::string& a_mail, const std::string& a_item);
  // Changes the number of items that friends have given to the player but that were not created yet. Returns false if
  // it would become negative.
  bool ChangePendingGifts(const Player& a_receiver, const std::string& a_item, int32_t a_change);
  void RestoreGifts(const Player& a_receiver);  // gifts that were not created can be collected again
  // Sends a mail that the client processes without showing it.
  void Notify(const std::string& a_handle, const std::string& a_action, const Json& a_payload);
  int64_t GuildOf(const Player& a_player);  // 0: none
  // Adds a message to a channel, which keeps only the newest ones, or sends it to a single player. Returns its id.
  struct ChatMessage {
    std::string channel;
    std::string receiver = "";
    std::string author = "";  // empty for guild news
    std::string text;
    std::string isSystem = "false";
  };
  int64_t AddChatMessage(const ChatMessage& a_message);
  static Json PublicChannels();  // with the number of users in each
  // Runs a call on behalf of a player. Throws a Refusal if the call fails.
  struct Outcome {
    Json result;
    std::string statusMessage;
  };
  Outcome CallAs(Player& a_player, const std::string& a_call, std::map<std::string, std::string> a_fields);
  Json ReportsOf(const Player& a_player);                       // the latest attacks on his town
  void SimulateAttack(Player& a_attacker, Player& a_defender);  // adds the attack to the defence log
  std::string NewToken(const std::string& a_cid);               // for one call
  void Log(std::string a_line);                                 // one line per call
  void LogDone(const std::string& a_name, const ServerCall& a_call);

 private:
  Listener::Reply Route(const Listener::Request& a_request);
  Listener::Reply HandleGameCall(const std::string& a_name, const Listener::Request& a_request);
  Json RunGameCall(const std::string& a_name, Call a_do, ServerCall& a_call);
  Json FindResponse(const std::string& a_caller, const std::string& a_requestId);
  void StoreResponse(const std::string& a_caller, const std::string& a_requestId, const Json& a_response);
  Listener::Reply HandlePlatformCall(const std::string& a_name, const Listener::Request& a_request);
  Listener::Reply HandleControlCall(const Listener::Request& a_request);
  std::optional<Listener::Reply> ServePage(const Listener::Request& a_request);  // pages and files
  Listener::Reply Picture(const std::string& a_name) const;                      // of a player or guild
  bool ConsumeToken(const std::string& a_cid, const std::string& a_token);       // returns false if it is not valid
  void Seed();
  void SeedGuild();
  void Load();
  static void Read(const DatabaseRow& a_row, Player& a_player);
  void UpdateFeatureSwitches();
  void ReplaceSenderOfOldMail();
  Json PendingGifts(const Player& a_receiver);
  Json FeatureSwitches() const;  // feature switches for all players
  void Save();
  Json Run(const std::string& a_name, Call a_do, ServerCall& a_call) const;
  void Rollback(const std::string& a_cid, ServerCall& a_call);  // reverts everything that a refused call has changed

  const Options m_options;
  Database m_state;
  Calls m_game;
  Calls m_platform;
  std::vector<std::unique_ptr<Player>> m_players;
  bool m_isOutdated = false;            // m_players must be loaded again, because a request has failed
  std::map<std::string, Json> m_towns;  // generated towns by the handles of their owners
  std::unique_ptr<Neighbours> m_neighbours;
  void RestoreClock();
  void WithholdTokensAfterUpdate();
  void SaveClock();

  ServerClock m_clock;
  double m_withholdsTokensUntil = 0;  // see Milliseconds
  std::string m_key;                  // for the control address
  Listener* m_listener = nullptr;
};

// Defined in the files of services/.
void AddAccountCalls(GameServer::Calls& a_platform);
void AddCoinCalls(GameServer::Calls& a_platform);
void AddPlayerCalls(GameServer::Calls& a_game);
void AddFightCalls(GameServer::Calls& a_game);
void AddExhaustionCalls(GameServer::Calls& a_game);
void AddMissionCalls(GameServer::Calls& a_game);
void AddMapCalls(GameServer::Calls& a_game);
void AddCrystalCalls(GameServer::Calls& a_game);
void AddFriendCalls(GameServer::Calls& a_platform);
void AddChatCalls(GameServer::Calls& a_platform);
void AddMailCalls(GameServer::Calls& a_platform);
void AddStoredObjectCalls(GameServer::Calls& a_platform);
void AddLeaderboardCalls(GameServer::Calls& a_platform);
void AddGuildChangeCalls(GameServer::Calls& a_game);
void AddGiftCalls(GameServer::Calls& a_game);
void AddGuildCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);
void AddEventCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);
void AddStoreCalls(GameServer::Calls& a_game);
void AddDailyStoreCalls(GameServer::Calls& a_game);
void AddOrderCalls(GameServer::Calls& a_platform);
void AddCloseFriendCalls(GameServer::Calls& a_game);
void AddConsoleCalls(GameServer::Calls& a_game);
void AddIgnoredCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);

}  // namespace qorv
