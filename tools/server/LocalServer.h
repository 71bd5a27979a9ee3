// The local server for a test of the whole client: starts the program on a free port and an empty folder, points the
// client's configuration to it, and ends it with this object.
//
//   LocalServer server({.players = {"Trained", "Rival"}});
//   server.Disturb({.call = "ProcessBatch", .what = Fault::LoseAnswer});
//   server.Kill();      // as a failing machine does
//   server.Start();     // with the state that was written
#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "server/Listener.h"

namespace qorv {

class DateTime;

class LocalServer {
 public:
  struct Options {
    std::vector<std::string> players = {"Trained", "Rival", "Baron"};
    std::string content = "content";
    std::string bundles = "";  // a folder that qorv_pack has written
    bool neighbours = false;   // people live there, in guilds
    bool offers = false;       // the shop has those of the day
    std::string guestOf = "";  // in place of all that: the folder of another game, whose server is there already
  };

  LocalServer() : LocalServer(Options()) {}
  explicit LocalServer(Options a_options);  // throws when the program does not start
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  void Start();
  void Kill();
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_port); }

  // Past the web layer of the client, which may be what is tested, or takes long to find a server that was away. Empty
  // without an answer.
  std::string Ask(const std::string& a_path, const std::string& a_fields) const;
  void Disturb(const Fault& a_fault) const;
  void Release(const std::string& a_call) const;
  void Forward(int32_t a_seconds) const;
  DateTime Now() const;
  // A live event, by the name in Events.json. Its grace period follows.
  void StartEvent(const std::string& a_event, int32_t a_seconds, int32_t a_graceSeconds) const;
  // Makes a player an offer of Offers.json, as if he had earned it.
  void StartOffer(const std::string& a_handle, const std::string& a_group, int32_t a_seconds) const;
  void Give(const std::string& a_handle, const std::string& a_resource,
            int32_t a_amount) const;  // "GOLD", "TP", "DUST"
  // Gives the money for a player's newest purchase of an item back.
  void Refund(const std::string& a_handle, const std::string& a_sku) const;
  void Mail(const std::string& a_handle, const Json& a_message) const;  // from the server, whoever its sender is
  void Attack(const std::string& a_handle) const;                       // somebody attacks this player's town
  Json Record(const std::string& a_handle) const;                       // of a player, as the server has it
  // The lines of its log that begin so: "done", "refused", "unknown", "failed", "event".
  std::vector<std::string> Log(const std::string& a_kind) const;

 private:
  // Clients know the port: while the server is down, nobody else may get it.
  void KeepPort();
  std::string Control(const std::string& a_call, const std::string& a_fields) const;
  void WriteConfiguration() const;

  const Options m_options;
  std::string m_folder;
  pid_t m_process = 0;
  int m_port = 0;
  int m_place = -1;  // a socket that holds it, and never listens
};

}  // namespace qorv
