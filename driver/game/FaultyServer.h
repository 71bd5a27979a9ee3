// The local server with simulated faults of the network and the machine: late, wrong, repeated or missing responses,
// crashes and restarts.
#pragma once

#include <random>
#include <set>

#include "driver/servers/LocalServer.h"

namespace qorv {

class DateTime;

class FaultyServer {
 public:
  explicit FaultyServer(const std::string& a_content) : FaultyServer(LocalServer::Options{.content = a_content}) {}
  explicit FaultyServer(LocalServer::Options a_options) : m_server(std::move(a_options)) {}

  void Disturb(std::mt19937& a_random);
  void Disturb(const Fault& a_fault);
  void Kill();
  void Start();
  bool IsRunning() const { return m_isRunning; }
  bool IsDisturbed() const { return m_isDisturbed; }
  // Ends all faults: every request is answered immediately again.
  void EndFaults();

  // Advances the server's clock to the clients', whose simulated time runs faster or slower than real time. Returns how
  // many seconds the server is ahead.
  double SyncClock(const DateTime& a_clientTime);
  void TriggerRandomEvent(std::mt19937& a_random);  // an attack, an event or a gift

  const LocalServer& Local() const { return m_server; }  // may only be used while the server is running without faults

  Json Record() const;  // the player's record
  std::vector<std::string> Log(const std::string& a_kind) const { return m_server.Log(a_kind); }

 private:
  template <class Do>
  void Try(Do a_do);

  LocalServer m_server;
  std::set<std::string> m_calls;
  bool m_isRunning = true;
  bool m_isDisturbed = false;
};

}  // namespace qorv
