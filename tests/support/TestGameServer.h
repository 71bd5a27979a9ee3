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

#include <deque>
#include <mutex>

#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "net/Reachability.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/ports/SettingsPort.h"
#include "storage/SecureFile.h"
#include "support/TestWebServer.h"

namespace qorv {

class TestGameServer : public LoginIDsPort {
 public:
  std::string cid;  // the account; none at first
  static inline std::map<std::string, std::string> settings = {{"QVWWW.Timeout", "20"}};

  explicit TestGameServer(bool a_isEnciphered = false)
      : m_server([this](const TestWebServer::Request& a_request) { return Answer(a_request); }) {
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
  ~TestGameServer() override { LoginIDsPort::Install(nullptr); }

  std::string CID() const override { return cid; }
  std::string PID() const override { return cid.empty() ? "" : "P" + cid; }

  // Replies come in their order, the last one again and again. Without one the call is not known. "getToken" counts.
  void Reply(const std::string& a_call, const std::string& a_body, const std::string& a_status = "200 OK") {
    std::lock_guard lock(m_lock);
    m_replies[a_call].push_back({.status = a_status, .headers = "Content-Type: application/json\r\n", .body = a_body});
  }
  std::vector<TestWebServer::Request> Asked(const std::string& a_call = "") {
    std::lock_guard lock(m_lock);
    std::vector<TestWebServer::Request> found;
    for (const TestWebServer::Request& request : m_asked) {
      if (Name(request) == a_call || (a_call.empty() && Name(request) != "qvncsi.txt")) found.push_back(request);
    }
    return found;
  }
  static std::string Name(const TestWebServer::Request& a_request) {
    const std::string path = a_request.target.substr(0, a_request.target.find('?'));
    return path.substr(path.rfind('/') + 1);
  }

  // Steps frames while the test is true.
  template <class Test>
  static void Frames(Test a_test) {
    for (int i = 0; i < 20000 && a_test(); ++i) {
      ::usleep(300);
      FrameLoop::Step(0.02f);
    }
  }

 private:
  static std::string Encipher(const std::string& a_text) { return SecureFile::Encode(a_text).value(); }

  TestWebServer::Reply Answer(const TestWebServer::Request& a_request) {
    std::lock_guard lock(m_lock);
    m_asked.push_back(a_request);
    const std::string name = Name(a_request);
    if (name == "getToken") {
      return {.headers = "Content-Type: application/json\r\n",
              .body = R"({"status":0,"statusMessage":"","result":"token)" + std::to_string(++m_tokens) + "\"}"};
    }
    std::deque<TestWebServer::Reply>& replies = m_replies[name];
    if (replies.empty()) return {.status = "404 Not Found"};
    const TestWebServer::Reply reply = replies.front();
    if (replies.size() > 1) replies.pop_front();
    return reply;
  }

  std::mutex m_lock;
  std::map<std::string, std::deque<TestWebServer::Reply>> m_replies;
  std::vector<TestWebServer::Request> m_asked;
  int m_tokens = 0;
  TestWebServer m_server;
};

}  // namespace qorv
