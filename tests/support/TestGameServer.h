// Stands in for the game server and the services of the platform, on this device: answers calls by their last name as
// the test says, hands out tokens and keeps what it was asked. The client's configuration points to it.
//
//   TestGameServer server;
//   server.Reply("GetServerTime", R"({"status":0,"statusMessage":"","result":"5"})");
//   ...
//   server.Frames([&] { return !request->isDone(); });
//   EXPECT_EQ(server.Asked("GetServerTime")[0].body, "AppID=A&AppVersion=1.2");
#pragma once

#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <set>

#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "net/Reachability.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/TaskProcessor.h"
#include "server/Listener.h"
#include "storage/SecureFile.h"

namespace qorv {

class TestGameServer : public LoginIDsPort {
 public:
  std::string cid;  // the account; none at first
  static inline std::map<std::string, std::string> settings = {{"QVWWW.Timeout", "20"}};

  explicit TestGameServer(bool a_isEnciphered = false)
      : m_server([this](const Listener::Request& a_request) { return Answer(a_request); }) {
    Reply("qvncsi.txt", Reachability::c_marker);
    FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
    Folders::Set(paths);
    Files::MakeFolders(Folders::Data());
    const std::string root = m_server.Address("");
    std::string config = "<Configuration><ServiceURL>" + root + "/</ServiceURL><ServiceName>Game</ServiceName>" +
                         "<AppID>A</AppID><AppVersion>1.2</AppVersion><NCSIUrl>" + root + "</NCSIUrl>" +
                         "<FelderwynHost>" + root + "</FelderwynHost></Configuration>";
    if (a_isEnciphered) config = Encipher(config);
    Files::Replace(Folders::Data() + "/ClientConfig.xml", config);
    Network::SetKind(NetworkKind::Local);
    LoginIDsPort::Install(this);
    SettingsPort::Install([](const std::string& a_key) -> std::optional<std::string> {
      const auto found = settings.find(a_key);
      return found == settings.end() ? std::nullopt : std::optional(found->second);
    });
  }
  ~TestGameServer() override {
    LoginIDsPort::Install(nullptr);
    std::lock_guard lock(m_lock);
    m_isOver = true;
    m_changed.notify_all();
  }

  std::string CID() const override { return cid; }
  std::string PID() const override { return cid.empty() ? "" : "P" + cid; }

  // The status of a reply that does not come before the call is made again.
  static constexpr const char* c_late = "late";

  // Replies come in their order, the last one again and again. Without one the call is not known. "getToken" counts.
  void Reply(const std::string& a_call, const std::string& a_body, const std::string& a_status = "200 OK") {
    std::lock_guard lock(m_lock);
    m_replies[a_call].push_back({.status = a_status, .headers = "Content-Type: application/json\r\n", .body = a_body});
  }
  // In place of set replies. Runs on the server's threads.
  void Reply(const std::string& a_call, Listener::Answer a_answer) {
    std::lock_guard lock(m_lock);
    m_answers[a_call] = std::move(a_answer);
  }
  std::vector<Listener::Request> Asked(const std::string& a_call = "") {
    std::lock_guard lock(m_lock);
    std::vector<Listener::Request> found;
    for (const Listener::Request& request : m_asked) {
      if (Name(request) == a_call || (a_call.empty() && Name(request) != "qvncsi.txt")) found.push_back(request);
    }
    return found;
  }
  static std::string Name(const Listener::Request& a_request) { return Name(a_request.target); }

  std::string Address(const std::string& a_path) const { return m_server.Address("/" + a_path); }

  // Time passes while such a call waits for its answer, too; not before the server has it.
  static void SetSilent(const std::string& a_call, bool a_isSilent) {
    std::lock_guard lock(s_silentLock);
    a_isSilent ? static_cast<void>(s_silent.insert(a_call)) : static_cast<void>(s_silent.erase(a_call));
  }

  // Steps frames while the test is true.
  template <class Test>
  static void Frames(Test a_test) {
    for (int i = 0; i < 20000 && a_test(); ++i) Step(0.02f);
  }
  // The same for a moment between a call and its answer, which may be held: looks after each frame, and next to no time
  // passes meanwhile.
  template <class Test>
  static void Moments(Test a_test) {
    for (int i = 0; i < 300000 && a_test(); ++i) {
      const bool isBusy = IsBusy();
      if (isBusy) ::usleep(200);
      FrameLoop::Step(isBusy ? 0.0001f : 0.02f);
    }
  }
  static void Pass(float a_seconds) {
    for (float i = 0; i < a_seconds; i += 0.25f) Step(0.25f);
  }
  // A frame of so much time, once requests and background tasks have ended: no time passes for these, so that a busy
  // machine changes nothing.
  static void Step(float a_seconds) {
    while (IsBusy()) {
      ::usleep(100);
      FrameLoop::Step(0);
    }
    FrameLoop::Step(a_seconds);
  }

 private:
  static std::string Name(const std::string& a_target) {
    const std::string path = a_target.substr(0, a_target.find('?'));
    return path.substr(path.rfind('/') + 1);
  }
  static bool IsBusy() {
    std::lock_guard lock(s_silentLock);
    const auto isAnswered = [](const std::string& a_address) { return !s_silent.contains(Name(a_address)); };
    return TaskProcessor::UnderWay() > 0 || WebRequest::IsSending() ||
           std::ranges::any_of(WebRequest::UnderWay(), isAnswered);
  }
  static std::string Encipher(const std::string& a_text) { return SecureFile::Encode(a_text).value(); }

  Listener::Reply Answer(const Listener::Request& a_request) {
    const std::string name = Name(a_request);
    Listener::Answer answer;
    {
      std::lock_guard lock(m_lock);
      m_asked.push_back(a_request);
      answer = m_answers[name];
      SetSilent(name, false);
      ++m_counts[name];
      m_changed.notify_all();
    }
    Listener::Reply reply = answer ? answer(a_request) : SetReply(name);
    if (reply.status != c_late) return reply;
    std::unique_lock lock(m_lock);
    SetSilent(name, true);
    m_changed.wait(lock, [&, count = m_counts[name]] { return m_isOver || m_counts[name] > count; });
    reply.status = "200 OK";
    return reply;
  }
  Listener::Reply SetReply(const std::string& a_name) {
    std::lock_guard lock(m_lock);
    if (a_name == "getToken") {
      return {.headers = "Content-Type: application/json\r\n",
              .body = R"({"status":0,"statusMessage":"","result":"token)" + std::to_string(++m_tokens) + "\"}"};
    }
    std::deque<Listener::Reply>& replies = m_replies[a_name];
    if (replies.empty()) return {.status = "404 Not Found"};
    const Listener::Reply reply = replies.front();
    if (replies.size() > 1) replies.pop_front();
    return reply;
  }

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
};

}  // namespace qorv
