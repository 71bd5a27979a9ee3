#include "driver/servers/LocalServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/DateTime.h"

namespace qorv {

LocalServer::LocalServer(Options a_options)
    : m_options(std::move(a_options)),
      m_folder((m_options.hostFolder.empty() ? Folders::Files() : m_options.hostFolder) + "/server") {
  Start();
  WriteConfiguration();
}

LocalServer::~LocalServer() {
  Kill();
  if (m_reservedSocket >= 0) ::close(m_reservedSocket);
}

static sockaddr_in LoopbackAddress(int a_port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(a_port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

void LocalServer::ReservePort() {
  if (m_reservedSocket >= 0) return;
  m_reservedSocket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const int reuse = 1;
  ::setsockopt(m_reservedSocket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
  sockaddr_in address = LoopbackAddress(0);
  socklen_t size = sizeof address;
  auto* general = reinterpret_cast<sockaddr*>(&address);
  if (::bind(m_reservedSocket, general, size) != 0 || ::getsockname(m_reservedSocket, general, &size) != 0) {
    throw std::runtime_error("No free port for the local server");
  }
  m_port = ntohs(address.sin_port);
}

void LocalServer::Start() {
  const std::string portFile = m_folder + "/port";
  if (!m_options.hostFolder.empty()) {
    m_port = std::atoi(Files::Read(portFile).c_str());
    return;
  }
  ReservePort();
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "server/qorv_server";
  Files::MakeFolders(m_folder);
  const std::string log = m_folder + "/server.log";
  const size_t begin = Files::Exists(log) ? Files::Read(log).size() : 0;
  std::string players;
  for (const std::string& player : m_options.players) players += (players.empty() ? "" : ",") + player;
  std::vector<std::string> arguments = {"qorv_server", "--port",    std::to_string(m_port), "--folder",
                                        m_folder,      "--content", m_options.content,      "--players",
                                        players,       "--bundles", m_options.bundles,      "--with-parent"};
  if (m_options.neighbours) arguments.push_back("--neighbours");
  if (m_options.offers) arguments.push_back("--offers");
  std::vector<char*> list;
  for (std::string& argument : arguments) list.push_back(argument.data());
  list.push_back(nullptr);
  m_process = ::fork();
  if (m_process == 0) {
    const int file = ::open(log.c_str(), O_CREAT | O_WRONLY | O_APPEND, 0600);
    ::dup2(file, STDOUT_FILENO);
    ::execv(program.c_str(), list.data());
    ::_exit(127);
  }
  for (int i = 0; i < 12000; ++i) {
    const std::string text = Files::Exists(log) ? Files::Read(log).substr(begin) : "";
    if (text.find('\n') != std::string::npos) {
      Files::Replace(portFile, std::to_string(m_port));
      return;
    }
    if (::waitpid(m_process, nullptr, WNOHANG) != 0) break;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  m_process = 0;
  throw std::runtime_error("The local server did not start. See " + log);
}

void LocalServer::Kill() {
  if (m_process == 0) return;
  if (::waitpid(m_process, nullptr, WNOHANG) == m_process) {
    std::fprintf(stderr, "The local server has crashed. See %s/server.log\n", m_folder.c_str());
    std::abort();
  }
  ::kill(m_process, SIGKILL);
  ::waitpid(m_process, nullptr, 0);
  m_process = 0;
}

void LocalServer::WriteConfiguration() const {
  FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
  Folders::Set(paths);
  Files::MakeFolders(Folders::Data());
  const std::string root = Address();
  const std::string versions = SendRequest("/versions.txt", "");  // such as "1.1 r0"
  const std::string releases = m_options.bundles.empty()
                                   ? ""
                                   : "<BundleBaseURL>" + root + "/bundles/{0}</BundleBaseURL><ClientVersionURL>" +
                                         root + "/versions.txt</ClientVersionURL>";
  Files::Replace(Folders::Data() + "/ClientConfig.xml",
                 "<Configuration><AppID>Qorv</AppID><AppVersion>" + versions.substr(0, versions.find(' ')) +
                     "</AppVersion><Revision>r0</Revision><ServiceURL>" + root +
                     "</ServiceURL><ServiceName>Game</ServiceName><FelderwynHost>" + root +
                     "</FelderwynHost><NCSIUrl>" + root + "</NCSIUrl><SupportTicketURL>" + root +
                     "/ticket.html</SupportTicketURL><ContactURL>" + root + "/ticket.html</ContactURL><FAQURL>" + root +
                     "/questions.html</FAQURL>" + releases + "</Configuration>");
  Files::Replace(Folders::Data() + "/PrivacyPolicySettings.txt",
                 root + "/privacy.html?locale={LOCALE}\n" + root + "/optout\nDE:1\n");
}

std::string LocalServer::SendRequest(const std::string& a_path, const std::string& a_fields, const char* a_method,
                                     const std::string& a_device) const {
  const std::string request = std::string(a_method) + " " + a_path + "?" + a_fields +
                              " HTTP/1.1\r\nHost: 127.0.0.1:" + std::to_string(m_port) + "\r\nDevice-ID: " + a_device +
                              "\r\n\r\n";
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  const sockaddr_in address = LoopbackAddress(m_port);
  std::string reply;
  if (::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
    ::send(socket, request.data(), request.size(), MSG_NOSIGNAL);
    char bytes[16384];
    for (long count; (count = ::recv(socket, bytes, sizeof bytes, 0)) > 0;) {
      reply.append(bytes, static_cast<size_t>(count));
    }
  }
  ::close(socket);
  return reply.starts_with("HTTP/1.1 200") ? reply.substr(reply.find("\r\n\r\n") + 4) : "";
}

std::string LocalServer::Control(const std::string& a_call, const std::string& a_fields) const {
  std::string reply =
      SendRequest("/control/" + a_call, "key=" + Files::Read(m_folder + "/control.key") + "&" + a_fields);
  if (reply.empty()) throw std::runtime_error("The local server refused the control call " + a_call);
  return reply;
}

void LocalServer::Disturb(const Fault& a_fault) const {
  Control("disturb", "call=" + Listener::Encode(a_fault.call) + "&what=" + std::to_string(a_fault.what) +
                         "&from=" + std::to_string(a_fault.from) + "&times=" + std::to_string(a_fault.times) +
                         "&seconds=" + std::to_string(a_fault.seconds) + "&code=" + std::to_string(a_fault.code) +
                         "&bytes=" + std::to_string(a_fault.bytes) + "&text=" + Listener::Encode(a_fault.text));
}
void LocalServer::Release(const std::string& a_call) const {
  Control("release", "call=" + Listener::Encode(a_call));
}
void LocalServer::Forward(int32_t a_seconds) const {
  Control("forward", "seconds=" + std::to_string(a_seconds));
}
DateTime LocalServer::Now() const {
  return DateTime::FromUnixMilliseconds(Json::Parse(Control("time", "")).AsInt64().value_or(0));
}
void LocalServer::StartEvent(const std::string& a_event, int32_t a_seconds, int32_t a_graceSeconds) const {
  Control("event",
          "event=" + a_event + "&seconds=" + std::to_string(a_seconds) + "&grace=" + std::to_string(a_graceSeconds));
}
void LocalServer::StartOffer(const std::string& a_handle, const std::string& a_group, int32_t a_seconds) const {
  Control("offer", "player=" + a_handle + "&group=" + a_group + "&seconds=" + std::to_string(a_seconds));
}
void LocalServer::Give(const std::string& a_handle, const std::string& a_resource, int32_t a_amount) const {
  Control("give", "player=" + a_handle + "&resource=" + a_resource + "&amount=" + std::to_string(a_amount));
}
void LocalServer::Refund(const std::string& a_handle, const std::string& a_sku) const {
  Control("refund", "player=" + a_handle + "&sku=" + a_sku);
}
void LocalServer::Mail(const std::string& a_handle, const Json& a_message) const {
  Control("mail", "player=" + a_handle + "&data=" + Listener::Encode(a_message.ToText()));
}
void LocalServer::Attack(const std::string& a_handle) const {
  Control("attack", "player=" + a_handle);
}
Json LocalServer::Record(const std::string& a_handle) const {
  return Json::Parse(Control("record", "player=" + a_handle));
}

std::vector<std::string> LocalServer::Log(const std::string& a_kind) const {
  std::istringstream log(Files::Read(m_folder + "/server.log"));
  std::vector<std::string> lines;
  for (std::string line; std::getline(log, line);) {
    if (line.starts_with(a_kind)) lines.push_back(line);
  }
  return lines;
}

size_t LocalServer::CountRequests(const std::string& a_call) const {
  const Json paths = Json::Parse(Control("asked", ""));
  return static_cast<size_t>(std::ranges::count_if(
      paths.Items(), [&](const Json& a_path) { return a_path.AsText().value_or("").ends_with("/" + a_call); }));
}

}  // namespace qorv
