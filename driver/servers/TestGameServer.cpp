#include "driver/servers/TestGameServer.h"

#include <unistd.h>

#include <algorithm>

#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/Transfers.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "net/Reachability.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/TaskProcessor.h"
#include "storage/SecureFile.h"

namespace qorv {

static std::string Encipher(const std::string& a_text) {
  return SecureFile::Encode(a_text).value();
}

TestGameServer::TestGameServer(bool a_isEnciphered)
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
  s_running = this;
  SettingsPort::Install([](const std::string& a_key) {
    const auto found = settings.find(a_key);
    return found == settings.end() ? "" : found->second;
  });
}

TestGameServer::~TestGameServer() {
  s_running = nullptr;
  std::lock_guard lock(m_lock);
  m_isStopping = true;
  m_changed.notify_all();
}

// --- Responses ---

void TestGameServer::Reply(const std::string& a_call, const std::string& a_body, const std::string& a_status) {
  std::lock_guard lock(m_lock);
  m_replies[a_call].push_back({.status = a_status, .headers = "Content-Type: application/json\r\n", .body = a_body});
}
void TestGameServer::Reply(const std::string& a_call, Listener::Handler a_answer) {
  std::lock_guard lock(m_lock);
  m_answers[a_call] = std::move(a_answer);
}

std::vector<Listener::Request> TestGameServer::Asked(const std::string& a_call) {
  std::lock_guard lock(m_lock);
  std::vector<Listener::Request> found;
  for (const Listener::Request& request : m_asked) {
    if (request.Name() == a_call || (a_call.empty() && request.Name() != "qvncsi.txt")) found.push_back(request);
  }
  return found;
}

std::string TestGameServer::Name(const std::string& a_target) {
  const std::string path = a_target.substr(0, a_target.find('?'));
  return path.substr(path.rfind('/') + 1);
}

Listener::Reply TestGameServer::Answer(const Listener::Request& a_request) {
  const std::string name = a_request.Name();
  Listener::Handler answer;
  {
    std::lock_guard lock(m_lock);
    m_asked.push_back(a_request);
    answer = m_answers[name];
    SetSilent(name, false);
    ++m_counts[name];
    m_changed.notify_all();
  }
  Listener::Reply reply = answer ? answer(a_request) : NextReply(name);
  if (reply.status != c_late) return reply;
  std::unique_lock lock(m_lock);
  SetSilent(name, true);
  m_changed.wait(lock, [&, count = m_counts[name]] { return m_isStopping || m_counts[name] > count; });
  reply.status = "200 OK";
  return reply;
}

Listener::Reply TestGameServer::NextReply(const std::string& a_name) {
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

// --- Time ---

void TestGameServer::SetSilent(const std::string& a_call, bool a_isSilent) {
  std::lock_guard lock(s_silentLock);
  a_isSilent ? static_cast<void>(s_silent.insert(Name(a_call))) : static_cast<void>(s_silent.erase(Name(a_call)));
}

// Returns true if the server has not yet read all requests. Until then it is unknown whether a repeated call is one
// whose response is held back (c_late).
bool TestGameServer::HasUnreadRequests() {
  std::lock_guard lock(m_lock);
  return m_server.Calls() > m_asked.size();
}
bool TestGameServer::IsBusy() {
  if (TaskProcessor::UnfinishedCount() > 0 || WebRequest::IsSending() || (s_running && s_running->HasUnreadRequests()))
    return true;
  std::lock_guard lock(s_silentLock);
  const auto isAnswered = [](const std::string& a_address) { return !s_silent.contains(Name(a_address)); };
  return std::ranges::any_of(WebRequest::UnfinishedUrls(), isAnswered);
}

void TestGameServer::FramesWithoutWaiting(const std::function<bool()>& a_test) {
  for (int i = 0; i < 300000 && a_test(); ++i) {
    const bool isBusy = IsBusy();
    if (isBusy) ::usleep(200);
    FrameLoop::Step(isBusy ? 0.0001f : 0.02f);
  }
}

void TestGameServer::Pass(float a_seconds) {
  for (float i = 0; i < a_seconds; i += 0.25f) Step(0.25f);
}

void TestGameServer::Step(float a_seconds) {
  // Responses arrive from other threads, so the loop waits for one before each frame, a little longer each time,
  // because a frame may be needed to continue.
  int64_t answers = 0;
  for (int longest = 0; IsBusy(); longest = std::min(longest + 1, 40)) {
    for (int i = 0; i <= longest && Transfer::s_finished == answers && !TaskProcessor::HasProcessed(); ++i)
      ::usleep(100);
    answers = Transfer::s_finished;
    FrameLoop::Step(0);
  }
  FrameLoop::Step(a_seconds);
}

}  // namespace qorv
