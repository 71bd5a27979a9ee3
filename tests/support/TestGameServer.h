// Stands in for the game server and the services of the platform, on this device: answers calls by their last name as
// the test says, hands out tokens and keeps what it was asked. The client's configuration points to it.
//
//   TestGameServer server;
//   server.Reply("GetServerTime", R"({"status":0,"statusMessage":"","result":"5"})");
//   ...
//   server.Frames([&] { return !request->isDone(); });
//   EXPECT_EQ(server.Asked("GetServerTime")[0].body, "AppID=A&AppVersion=1.2");
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "net/ports/LoginIDsPort.h"
#include "server/Listener.h"

namespace qorv {

class TestGameServer : public LoginIDsPort {
 public:
  std::string cid;  // the account; none at first
  static inline std::map<std::string, std::string> settings = {{"QVWWW.Timeout", "20"}};

  explicit TestGameServer(bool a_isEnciphered = false);
  ~TestGameServer() override;

  std::string CID() const override { return cid; }
  std::string PID() const override { return cid.empty() ? "" : "P" + cid; }

  // The status of a reply that does not come before the call is made again.
  static constexpr const char* c_late = "late";

  // Replies come in their order, the last one again and again. Without one the call is not known. "getToken" counts.
  void Reply(const std::string& a_call, const std::string& a_body, const std::string& a_status = "200 OK");
  // In place of set replies. Runs on the server's threads.
  void Reply(const std::string& a_call, Listener::Answer a_answer);
  std::vector<Listener::Request> Asked(const std::string& a_call = "");
  static std::string Name(const Listener::Request& a_request) { return Name(a_request.target); }

  std::string Address(const std::string& a_path) const { return m_server.Address("/" + a_path); }

  // Time passes while such a call waits for its answer, too; not before the server has it.
  static void SetSilent(const std::string& a_call, bool a_isSilent);

  // Steps frames while the test is true.
  template <class Test>
  static void Frames(Test a_test) {
    for (int i = 0; i < 20000 && a_test(); ++i) Step(0.02f);
  }
  // The same for a moment between a call and its answer, which may be held: looks after each frame, and next to no time
  // passes meanwhile.
  static void Moments(const std::function<bool()>& a_test);
  static void Pass(float a_seconds);
  // A frame of so much time, once requests and background tasks have ended: no time passes for these, so that a busy
  // machine changes nothing.
  static void Step(float a_seconds);

 private:
  static std::string Name(const std::string& a_target);
  static bool IsBusy();
  bool IsUnread();
  Listener::Reply Answer(const Listener::Request& a_request);
  Listener::Reply SetReply(const std::string& a_name);

  static inline TestGameServer* s_running = nullptr;
  static inline std::mutex s_silentLock;
  static inline std::set<std::string> s_silent;  // calls that nobody waits for

  std::mutex m_lock;
  std::condition_variable m_changed;
  std::map<std::string, int> m_counts;
  std::map<std::string, Listener::Answer> m_answers;
  bool m_isOver = false;
  std::map<std::string, std::deque<Listener::Reply>> m_replies;
  std::vector<Listener::Request> m_asked;
  int m_tokens = 0;
  Listener m_server;
  const LoginIDsPort::Installation loginIDsPort{*this};
};

}  // namespace qorv
