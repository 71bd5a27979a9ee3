// The program of the local server. See Help for its options.
#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/prctl.h>

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <future>
#include <span>
#include <thread>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "server/FightCheck.h"
#include "server/GameServer.h"
#include "server/battle/Battle.h"

namespace qorv {
namespace {

const char* Help() {
  return "Usage: qorv_server [OPTION]...\n"
         "Runs the local game server for development. Accepts connections from this device only.\n\n"
         "  --port N         port to listen on; 0 selects a free port (default: 8477)\n"
         "  --folder PATH    folder for the database (default: server-data)\n"
         "  --content PATH   content folder (default: content)\n"
         "  --bundles PATH   output folder of qorv_pack, served to clients under /bundles (default: none)\n"
         "  --players A,B    files in players/ of the content folder: the first one is the template for new players, "
         "the\n"
         "                   others become simulated players (default: New,Rival,Baron)\n"
         "  --seed N         seed for random numbers (default: 1)\n"
         "  --neighbours     add simulated players with guilds\n"
         "  --offers         enable offers in the shop\n"
         "  --quiet          do not print successful requests\n"
         "  --with-parent    exit when the parent process exits\n"
         "  --games PATH     exit when no game locks this file any more, instead of on SIGHUP, SIGINT and SIGTERM\n"
         "  --help           print this text\n\n"
         "Prints the port in the first line, then one line for each request.\n";
}

// Passes the calls from the listener's threads to the main thread, one at a time, because the model may only be used
// there.
class RequestQueue {
 public:
  Listener::Reply Handle(const Listener::Request& a_request) {
    std::packaged_task<Listener::Reply()> task([this, &a_request] { return m_server->HandleRequest(a_request); });
    std::future<Listener::Reply> reply = task.get_future();
    {
      const std::lock_guard lock(m_lock);
      m_tasks.push_back(std::move(task));
    }
    m_changed.notify_one();
    return reply.get();
  }

  [[noreturn]] void Run(GameServer& a_server) {
    m_server = &a_server;
    while (true) {
      std::unique_lock lock(m_lock);
      m_changed.wait(lock, [this] { return !m_tasks.empty(); });
      std::packaged_task<Listener::Reply()> task = std::move(m_tasks.front());
      m_tasks.pop_front();
      lock.unlock();
      task();
    }
  }

 private:
  GameServer* m_server = nullptr;
  std::mutex m_lock;
  std::condition_variable m_changed;
  std::deque<std::packaged_task<Listener::Reply()>> m_tasks;
};

// Exits when no other process locks the file any more. The signals are ignored because they may end the games, too,
// which then send their last changes.
void ExitAfterGames(const std::string& a_path) {
  for (const int signal : {SIGHUP, SIGINT, SIGTERM}) ::signal(signal, SIG_IGN);
  const int file = ::open(a_path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  std::thread([file] {
    ::flock(file, LOCK_EX);
    std::_Exit(0);
  }).detach();
}

int RunProgram(std::span<char*> a_arguments) {
  GameServer::Options options;
  options.folder = "server-data";
  int32_t port = 8477;
  std::string recording;
  for (size_t i = 1; i < a_arguments.size(); ++i) {
    const std::string name = a_arguments[i];
    if (name == "--with-parent") {
      ::prctl(PR_SET_PDEATHSIG, SIGKILL);
      continue;
    }
    if (name == "--neighbours" || name == "--offers" || name == "--quiet") {
      (name == "--neighbours" ? options.neighbours : name == "--offers" ? options.offers : options.quiet) = true;
      continue;
    }
    if (i + 1 == a_arguments.size()) return std::fputs(Help(), stdout), name == "--help" ? 0 : 2;
    const std::string value = a_arguments[++i];
    bool isValid = true;
    if (name == "--port") {
      isValid = TryParse(value, port);
    } else if (name == "--folder") {
      options.folder = value;
    } else if (name == "--content") {
      options.content = value;
    } else if (name == "--bundles") {
      options.bundles = value;
    } else if (name == "--players") {
      options.players = String_Extension::Split(std::string(value), ",");
    } else if (name == "--seed") {
      isValid = TryParse(value, options.seed);
    } else if (name == "--games") {
      ExitAfterGames(value);
    } else if (name == "--verify") {
      recording = value;
    } else {
      isValid = false;
    }
    if (!isValid) return std::fputs(Help(), stdout), 2;
  }
  if (!recording.empty()) return FightCheck::Main(options.content, recording);

  Files::MakeFolders(options.folder);
  Battle::StartManagers(options.content);
  GameServer server(options);
  RequestQueue queue;
  Listener listener([&queue](const Listener::Request& a_request) { return queue.Handle(a_request); }, port);
  server.SetListener(&listener);
  std::printf("%d\n", listener.Port());
  std::fflush(stdout);
  queue.Run(server);
}

}  // namespace
}  // namespace qorv

int main(int a_count, char** a_arguments) {
  try {
    return qorv::RunProgram({a_arguments, static_cast<size_t>(a_count)});
  } catch (const std::exception& error) {  // such as a port in use, a folder that cannot be created, or missing content
    std::fprintf(stderr, "qorv_server: %s\n", error.what());
    return 1;
  }
}
