// Runs the local server for tests of the whole client. Starts the program on a free port with a folder of its own,
// writes the client's configuration, and ends the program in the destructor.
//
//   LocalServer server({.players = {"Trained", "Rival"}});
//   server.Disturb({.call = "ProcessBatch", .what = Fault::LoseResponse});
//   server.Kill();      // simulates a crash
//   server.Start();     // continues with the saved state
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
    std::string bundles = "";  // a folder written by qorv_pack
    bool neighbours = false;   // adds simulated players with guilds
    bool offers = false;       // enables offers in the shop
    std::string hostFolder =
        "";  // folder of another game, to use its running server; ignores all options but `bundles`
  };

  LocalServer() : LocalServer(Options()) {}
  explicit LocalServer(Options a_options);  // throws if the program does not start
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  void Start();
  void Kill();  // aborts this program if the server has already crashed
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_port); }

  // Sends a request without the client's web layer, which may be under test or slow to detect a restarted server.
  // Returns an empty string if there is no successful response. `a_device` is the id of the sending device.
  std::string SendRequest(const std::string& a_path, const std::string& a_fields, const char* a_method = "POST",
                          const std::string& a_device = "") const;
  void Disturb(const Fault& a_fault) const;
  void Release(const std::string& a_call) const;
  void Forward(int32_t a_seconds) const;
  DateTime Now() const;
  // Starts a live event by its name in Events.json, followed by its grace period.
  void StartEvent(const std::string& a_event, int32_t a_seconds, int32_t a_graceSeconds) const;
  // Starts an offer of Offers.json for the player, regardless of its conditions.
  void StartOffer(const std::string& a_handle, const std::string& a_group, int32_t a_seconds) const;
  void Give(const std::string& a_handle, const std::string& a_resource,
            int32_t a_amount) const;  // "GOLD", "TP", "DUST"
  // Refunds the player's newest purchase of an item.
  void Refund(const std::string& a_handle, const std::string& a_sku) const;
  void Mail(const std::string& a_handle, const Json& a_message) const;  // from the server, with any sender
  void Attack(const std::string& a_handle) const;                       // simulates an attack on the player's town
  Json Record(const std::string& a_handle) const;                       // the player's record on the server
  // Returns the log lines that begin with this text, such as "done", "refused", "unknown", "failed" or "event".
  std::vector<std::string> Log(const std::string& a_kind) const;
  // Returns how often the call was received since the last start, including refused and ignored requests.
  size_t CountRequests(const std::string& a_call) const;

 private:
  // Keeps the port reserved while the server is down, because clients continue to use it.
  void ReservePort();
  std::string Control(const std::string& a_call, const std::string& a_fields) const;
  void WriteConfiguration() const;

  const Options m_options;
  std::string m_folder;
  pid_t m_process = 0;
  int m_port = 0;
  int m_reservedSocket = -1;  // a bound socket that reserves the port and never listens
};

}  // namespace qorv
