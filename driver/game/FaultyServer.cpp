#include "driver/game/FaultyServer.h"

#include <algorithm>
#include <array>

#include "driver/game/Trace.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "services/friends/QorvUserManager.h"

namespace qorv {

// Runs `a_do`, which may fail because the server is down or its responses are disturbed.
template <class Do>
void FaultyServer::Try(Do a_do) {
  if (!m_isRunning) return;
  try {
    a_do();
  } catch (const std::exception& error) {
    Trace::Log("  server: {}", error.what());
  }
}

void FaultyServer::Disturb(std::mt19937& a_random) {
  constexpr std::string_view c_done = "done ";  // followed by the call and the player's id
  for (const std::string& line : m_server.Log(std::string(c_done))) {
    const std::string call = line.substr(c_done.size(), line.find(' ', c_done.size()) - c_done.size());
    m_calls.insert(call.substr(call.rfind('/') + 1));
  }
  if (m_calls.empty()) return;
  auto call = m_calls.begin();
  std::advance(call, a_random() % m_calls.size());
  static const std::array<const char*, 10> c_texts = {"",
                                                      "{}",
                                                      "[]",
                                                      "null",
                                                      "<html><body>Please sign in to this network</body></html>",
                                                      R"({"status":0,"statusMessage":"","result":""})",
                                                      R"({"status":0,"statusMessage":"","result":"{}"})",
                                                      R"({"status":0,"statusMessage":"","result":"{\"Obj\":{\"Inf"})",
                                                      R"({"status":1,"statusMessage":"","result":"InvalidArmy"})",
                                                      R"({"status":207})"};
  Fault fault{.call = *call,
              .what = Fault::What(a_random() % 8),
              .from = 1 + static_cast<int>(a_random() % 2),
              .times = a_random() % 4 == 0 ? 20 : 1 + static_cast<int>(a_random() % 2),
              .seconds = 0.01 * static_cast<double>(a_random() % 100),
              .code = std::array{500, 503, 404, 403}[a_random() % 4],
              .text = c_texts[a_random() % c_texts.size()],
              .bytes = a_random() % 200};
  if (fault.what == Fault::Refuse) {
    fault.code = 1;
    fault.text = std::array{"ActionBatchFail", "HandleIDError", "BadParameters"}[a_random() % 3];
  }
  Disturb(fault);
}

void FaultyServer::Disturb(const Fault& a_fault) {
  constexpr std::array c_names = {"delay",       "status code",   "text",      "cut off",
                                  "no response", "lost response", "held back", "refused"};
  Trace::Log("server: simulated fault of {}: {}, first call {}, {} calls ({} s, code {}, text {})", a_fault.call,
             c_names[a_fault.what], a_fault.from, a_fault.times, a_fault.seconds, a_fault.code, a_fault.text);
  Try([&] { m_server.Disturb(a_fault); });
  m_isDisturbed = true;
}

void FaultyServer::Kill() {
  if (!m_isRunning) return;
  Trace::Log("server: killed");
  m_server.Kill();
  m_isRunning = false;
}
void FaultyServer::Start() {
  if (m_isRunning) return;
  m_server.Start();
  Trace::Log("server: started");
  m_isRunning = true;
  m_isDisturbed = false;
}
void FaultyServer::EndFaults() {
  if (m_isDisturbed) Kill();
  Start();
}

double FaultyServer::SyncClock(const DateTime& a_clientTime) {
  double ahead = 0;
  Try([&] {
    ahead = (m_server.Now() - a_clientTime).TotalSeconds();
    if (ahead <= -1) m_server.Forward(static_cast<int32_t>(-ahead));
  });
  return std::max(ahead, 0.0);
}

void FaultyServer::TriggerRandomEvent(std::mt19937& a_random) {
  const std::string player = QorvUserManager::LocalPlayerHandleID();
  constexpr std::array c_events = {"Harvest", "Purse", "Squatters", "Raid", "Meltdown", "Loosening"};
  constexpr std::array c_offers = {"Founder", "Kite", "Crystals", "Three", "Pick", "Surprise"};
  const uint32_t what = a_random() % 4;
  const size_t which = a_random() % c_events.size();
  const auto seconds = 60 + static_cast<int32_t>(a_random() % 3600);
  const Json gift = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 50}})");
  const Json letter =
      Json::Object({{"sender", "writer-2"}, {"subject", "Toll"}, {"body", "Change."}, {"action", gift}});
  Trace::Log("server: {}", std::array{"attacks the player", c_events[which], "makes an offer", "sends a gift"}[what]);
  Try([&] {
    if (what == 0) m_server.Attack(player);
    if (what == 1) m_server.StartEvent(c_events[which], seconds, 600);
    if (what == 2) m_server.StartOffer(player, c_offers[which], seconds);
    if (what == 3) m_server.Mail(player, letter);
  });
}

Json FaultyServer::Record() const {
  return m_server.Record(QorvUserManager::LocalPlayerHandleID());
}

}  // namespace qorv
