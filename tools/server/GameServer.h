// The server that development plays against: accounts, towns, fights and what comes of them, in one file of the data
// folder. It grants what the client asks as long as cheap checks hold; the real service does more.
//
// Each call, its effects and its answer are one transaction, written before the answer leaves. The calls stand in
// services/, by the service that they belong to.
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

namespace qorv {

class GameServer;
class Neighbours;

// What a call fails with. The game hears the name of an `ErrorCodes` value, the platform its status.
struct Refusal : std::runtime_error {
  Refusal(std::string a_code, const std::string& a_reason) : std::runtime_error(a_reason), code(std::move(a_code)) {}
  Refusal(int32_t a_status, const std::string& a_reason) : std::runtime_error(a_reason), platformStatus(a_status) {}
  Refusal(std::string a_code, int32_t a_status, const std::string& a_reason)
      : std::runtime_error(a_reason), code(std::move(a_code)), platformStatus(a_status) {}
  Refusal(int32_t a_status, const std::string& a_reason, Json a_details)
      : std::runtime_error(a_reason), platformStatus(a_status), details(std::move(a_details)) {}
  std::string code;
  int32_t platformStatus = 1;
  Json details;  // more members of the platform's reply
};

struct ServerCall {
  GameServer& server;
  std::map<std::string, std::string> fields;
  Player* player;             // whose account the call names; may be none
  std::string statusMessage;  // of the reply, for the few calls whose result stands there

  bool Has(const std::string& a_field) const { return fields.contains(a_field); }
  std::string Text(const std::string& a_field) const;  // empty when it is missing
  int32_t Whole(const std::string& a_field) const;     // 0
  Json Record(const std::string& a_field) const;       // without its wrap; refuses a damaged one
  Player& Caller() const;                              // refuses a call without an account
  // For what comes again under its id when the answer was lost: it is done once for this player, and answered from
  // memory then. Without an id it is done each time.
  Json Once(const std::string& a_kind, const std::string& a_id, const std::function<Json()>& a_do) const;
  bool IsDone(const std::string& a_kind, const std::string& a_id) const;
};

class GameServer {
 public:
  struct Options {
    std::string content = "content";
    std::string folder;   // for the state
    std::string bundles;  // what the packer wrote, for clients that load their content; may be empty
    int32_t seed = 1;
    std::vector<std::string> players = {"New", "Rival", "Baron"};  // the first is how everybody begins
    bool neighbours = false;                                       // people live there, in guilds
    bool offers = false;                                           // players are made offers
  };
  // Gives what goes to the caller: the result of a call of the game, the members of the reply of a platform service.
  using Call = Json (*)(ServerCall&);
  using Calls = std::map<std::string, Call, std::less<>>;  // "PlayerDataStore/LoadPlayerData"

  static constexpr int64_t c_newsEdition =
      1796083200000;                                   // when the page of news was written, in milliseconds since 1970
  static constexpr const char* c_version = "version";  // notes of what players play, by their handles
  static constexpr const char* c_badReplays = "SERVER-BadReplay-VTS";  // where refused fights of players are kept

  explicit GameServer(Options a_options);
  ~GameServer();

  // Whom the control address tells of faults; may be none.
  void SetListener(Listener* a_listener) { m_listener = a_listener; }

  // One at a time, on the main thread.
  Listener::Reply Answer(const Listener::Request& a_request);

  const Options& Settings() const { return m_options; }
  std::string Address(const std::string& a_path) const { return m_listener ? m_listener->Address(a_path) : a_path; }
  Database& State() { return m_state; }
  // What is remembered between calls, under a kind and an id.
  void Note(const std::string& a_kind, const std::string& a_id, const Json& a_note);
  Json Noted(const std::string& a_kind, const std::string& a_id);                 // null when there is none
  std::vector<std::pair<std::string, Json>> AllNoted(const std::string& a_kind);  // with their ids, the newest first
  DateTime Now() const;
  double Milliseconds() const;  // since 1970
  void SetForward(TimeSpan a_time) { m_ahead = m_ahead + a_time; }
  DateTime DayEnd() const;  // the next reset of all that is daily
  uint32_t Random();        // goes on where the last run ended

  Player* FindPlayer(std::string_view a_cid);
  Player* FindByHandle(std::string_view a_handle);
  void Begin(Player& a_player, const std::string& a_record);  // with that record, from now on
  Player& AddPlayer(const std::string& a_device, const std::string& a_record, const std::string& a_name);
  std::vector<Player*> Players();
  Player& Other(const std::string& a_handle);  // refuses an unknown one
  // Him of that name whom nobody plays; when he lives elsewhere, somebody of whom one hears under that handle.
  Player Known(const std::string& a_name, const std::string& a_handle) const;
  void Rename(Player& a_player, const std::string& a_name);  // refuses names that are rude, taken or hard to read
  Json Identity(const Player& a_player);                     // as others see the player
  double LastSeen(const Player& a_player) const;             // in milliseconds since 1970
  Json TownOf(Player& a_player);                       // whole; the records of neighbours only tell how strong it is
  Json Banners() const;                                // of guilds
  std::string Banner(const std::string& a_key) const;  // where it is; empty for an unknown one
  static std::string ProviderNumber(const std::string& a_provider);  // of "GOOGLE", as clients read it
  int64_t Today() const;                                             // days since 1970
  // Nothing is written for those whom nobody plays.
  void SendMail(const Json& a_message, const std::string& a_handle);
  // So many of an item lay in a mail that came from here, whether or not it is still there. Refuses an unknown mail.
  int32_t Enclosed(const Player& a_receiver, const std::string& a_mail, const std::string& a_item);
  // How much of an item friends have given to him that was not made yet. False: it would be less than nothing.
  bool CountGifts(const Player& a_receiver, const std::string& a_item, int32_t a_change);
  void ReturnGifts(const Player& a_receiver);  // those that were not made wait for him again
  // What the client takes note of without showing it as mail.
  void Notify(const std::string& a_handle, const std::string& a_action, const Json& a_payload);
  int64_t GuildOf(const Player& a_player);  // 0: none
  // Into a channel, of which the newest lines are kept; or to one player alone. Gives the id of the line.
  struct Line {
    std::string channel;
    std::string whom = "";
    std::string author = "";  // none for news of a guild
    std::string text;
    std::string isSystem = "false";
  };
  int64_t Say(const Line& a_line);
  static Json PublicChannels();  // with the number of people who are there
  // What a player asks for without a client. Refusals are thrown.
  struct Outcome {
    Json result;
    std::string statusMessage;
  };
  Outcome Do(Player& a_player, const std::string& a_call, std::map<std::string, std::string> a_fields);
  Json ReportsOf(const Player& a_player);               // the last attacks on his town
  void Attack(Player& a_attacker, Player& a_defender);  // a scripted one, for the defence log
  std::string NewToken(const std::string& a_cid);
  void Log(const std::string& a_line);  // one for each call
  void LogDone(const std::string& a_name, const ServerCall& a_call);

 private:
  Listener::Reply Route(const Listener::Request& a_request);
  Listener::Reply AnswerGame(const std::string& a_name, const Listener::Request& a_request);
  Listener::Reply AnswerPlatform(const std::string& a_name, const Listener::Request& a_request);
  Listener::Reply Control(const Listener::Request& a_request);
  std::optional<Listener::Reply> Get(const Listener::Request& a_request);  // pages and files
  Listener::Reply Picture(const std::string& a_name) const;                // of a player or guild
  bool TakeToken(const std::string& a_cid, const std::string& a_token);
  void Seed();
  void SeedGuild();
  void Load();
  static void Read(const DatabaseRow& a_row, Player& a_player);
  void Renew();
  Json WaitingGifts(const Player& a_receiver);
  Json Switches() const;  // of all players
  void Save();
  Json Run(const std::string& a_name, Call a_do, ServerCall& a_call) const;
  void Undo(const std::string& a_cid, ServerCall& a_call);  // a refused call changes nothing

  const Options m_options;
  Database m_state;
  Calls m_game;
  Calls m_platform;
  std::vector<std::unique_ptr<Player>> m_players;
  std::map<std::string, Json> m_towns;  // that were planned, by the handles of their owners
  std::unique_ptr<Neighbours> m_neighbours;
  void GoOnInTime();
  void NoteTime();

  TimeSpan m_ahead;
  std::string m_key;  // for the control address
  Listener* m_listener = nullptr;
};

// What the files of services/ add.
void AddAccountCalls(GameServer::Calls& a_platform);
void AddMoneyCalls(GameServer::Calls& a_platform);
void AddPlayerCalls(GameServer::Calls& a_game);
void AddFightCalls(GameServer::Calls& a_game);
void AddExhaustionCalls(GameServer::Calls& a_game);
void AddMissionCalls(GameServer::Calls& a_game);
void AddMapCalls(GameServer::Calls& a_game);
void AddCrystalCalls(GameServer::Calls& a_game);
void AddFriendCalls(GameServer::Calls& a_platform);
void AddChatCalls(GameServer::Calls& a_platform);
void AddMailCalls(GameServer::Calls& a_platform);
void AddStoredCalls(GameServer::Calls& a_platform);
void AddBoardCalls(GameServer::Calls& a_platform);
void AddGuildChangeCalls(GameServer::Calls& a_game);
void AddGiftCalls(GameServer::Calls& a_game);
void AddGuildCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);
void AddEventCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);
void AddStoreCalls(GameServer::Calls& a_game);
void AddDailyStoreCalls(GameServer::Calls& a_game);
void AddOrderCalls(GameServer::Calls& a_platform);
void AddCloseFriendCalls(GameServer::Calls& a_game);
void AddConsoleCalls(GameServer::Calls& a_game);
void AddOtherCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform);

}  // namespace qorv
