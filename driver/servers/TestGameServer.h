// A local stand-in for the game server and the platform services. It answers calls, identified by the last part of
// their path, as the test defines, issues tokens and records all requests. The client's configuration points to it.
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
  std::string cid;  // the account; empty at first
  static inline std::map<std::string, std::string> settings = {{"QVWWW.Timeout", "20"}};

  explicit TestGameServer(bool a_isEnciphered = false);
  ~TestGameServer() override;

  std::string CID() const override { return cid; }
  std::string PID() const override { return cid.empty() ? "" : "P" + cid; }

  // As the status of a reply: holds the reply back until the same call is made again.
  static constexpr const char* c_late = "late";

  // Adds a reply for the call. Replies are sent in order, and the last one is repeated. Calls without a reply get
  // status 404, except "getToken", which returns a new token each time.
  void Reply(const std::string& a_call, const std::string& a_body, const std::string& a_status = "200 OK");
  // Lets `a_answer` create the replies to the call instead. It runs on the server's threads.
  void Reply(const std::string& a_call, Listener::Handler a_answer);
  std::vector<Listener::Request> Asked(const std::string& a_call = "");

  std::string Address(const std::string& a_path) const { return m_server.Address("/" + a_path); }

  // If set, the clock also advances while this call waits for its response, as soon as the request was sent. For tests
  // with LocalServer; to delay replies of this class, use c_late.
  static void SetSilent(const std::string& a_call, bool a_isSilent);

  // Runs frames while `a_test` returns true.
  template <class Test>
  static void Frames(Test a_test) {
    for (int i = 0; i < 20000 && a_test(); ++i) Step(0.02f);
  }
  // Like Frames, for states between a request and its response, which may be held back: tests after each frame, and
  // hardly any time passes while requests are pending.
  static void FramesWithoutWaiting(const std::function<bool()>& a_test);
  static void Pass(float a_seconds);
  // Runs frames without advancing the clock until all requests and background tasks are complete, then one frame of
  // `a_seconds`. So the speed of the machine does not matter.
  static void Step(float a_seconds);

 private:
  static std::string Name(const std::string& a_target);
  static bool IsBusy();
  bool HasUnreadRequests();
  Listener::Reply Answer(const Listener::Request& a_request);
  Listener::Reply NextReply(const std::string& a_name);

  static inline TestGameServer* s_running = nullptr;
  static inline std::mutex s_silentLock;
  static inline std::set<std::string> s_silent;  // calls that Step does not wait for

  std::mutex m_lock;
  std::condition_variable m_changed;
  std::map<std::string, int> m_counts;
  std::map<std::string, Listener::Handler> m_answers;
  bool m_isStopping = false;
  std::map<std::string, std::deque<Listener::Reply>> m_replies;
  std::vector<Listener::Request> m_asked;
  int m_tokens = 0;
  Listener m_server;
  const LoginIDsPort::Installation loginIDsPort{*this};
};

}  // namespace qorv
