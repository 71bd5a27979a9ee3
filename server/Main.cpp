// The program of the local server. See Help for its options.
#include <signal.h>
#include <sys/prctl.h>

#include <cstdio>
#include <deque>
#include <future>
#include <span>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "server/FightCheck.h"
#include "server/GameServer.h"
#include "server/battle/Battle.h"

namespace qorv {
namespace {

const char* Help() {
  return "Usage: qorv_server [OPTION]...   the game's server for development, on this device only\n"
         "  --port N         listens there (8477); 0 for a free one\n"
         "  --folder PATH    keeps its state there (server-data)\n"
         "  --content PATH   plays with this content (content)\n"
         "  --bundles PATH   gives clients the bundles that qorv_pack wrote there, under /bundles\n"
         "  --players A,B    everybody begins as the first; the others can be met\n"
         "  --seed N         of all that is drawn by lot (1)\n"
         "  --neighbours     people live there, in guilds\n"
         "  --offers         players are made offers\n"
         "  --with-parent    ends with the program that has started it\n"
         "It prints its port first, and then a line for each call.\n";
}

// Passes the calls from the listener's threads to the main thread, one at a time, because the model may only be used
// there.
class Desk {
 public:
  Listener::Reply Ask(const Listener::Request& a_request) {
    std::packaged_task<Listener::Reply()> task([this, &a_request] { return m_server->Answer(a_request); });
    std::future<Listener::Reply> reply = task.get_future();
    {
      const std::lock_guard lock(m_lock);
      m_tasks.push_back(std::move(task));
    }
    m_changed.notify_one();
    return reply.get();
  }

  [[noreturn]] void Work(GameServer& a_server) {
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

std::vector<std::string> Split(const std::string& a_list) {
  std::vector<std::string> names;
  for (size_t at = 0; at <= a_list.size();) {
    const size_t end = std::min(a_list.find(',', at), a_list.size());
    names.push_back(a_list.substr(at, end - at));
    at = end + 1;
  }
  return names;
}

int Run(std::span<char*> a_arguments) {
  GameServer::Options options;
  options.folder = "server-data";
  int32_t port = 8477;
  std::string fight;
  for (size_t i = 1; i < a_arguments.size(); ++i) {
    const std::string name = a_arguments[i];
    if (name == "--with-parent") {
      ::prctl(PR_SET_PDEATHSIG, SIGKILL);
      continue;
    }
    if (name == "--neighbours" || name == "--offers") {
      (name == "--offers" ? options.offers : options.neighbours) = true;
      continue;
    }
    if (i + 1 == a_arguments.size()) return std::fputs(Help(), stdout), name == "--help" ? 0 : 2;
    const std::string value = a_arguments[++i];
    bool isKnown = true;
    if (name == "--port") {
      isKnown = TryParse(value, port);
    } else if (name == "--folder") {
      options.folder = value;
    } else if (name == "--content") {
      options.content = value;
    } else if (name == "--bundles") {
      options.bundles = value;
    } else if (name == "--players") {
      options.players = Split(value);
    } else if (name == "--seed") {
      isKnown = TryParse(value, options.seed);
    } else if (name == "--verify") {
      fight = value;
    } else {
      isKnown = false;
    }
    if (!isKnown) return std::fputs(Help(), stdout), 2;
  }
  if (!fight.empty()) return FightCheck::Main(options.content, fight);

  Files::MakeFolders(options.folder);
  Battle::StartManagers(options.content);
  GameServer server(options);
  Desk desk;
  Listener listener([&desk](const Listener::Request& a_request) { return desk.Ask(a_request); }, port);
  server.SetListener(&listener);
  std::printf("%d\n", listener.Port());
  std::fflush(stdout);
  desk.Work(server);
}

}  // namespace
}  // namespace qorv

int main(int a_count, char** a_arguments) {
  try {
    return qorv::Run({a_arguments, static_cast<size_t>(a_count)});
  } catch (const std::exception& error) {  // such as a port in use, a folder that cannot be created, or missing content
    std::fprintf(stderr, "qorv_server: %s\n", error.what());
    return 1;
  }
}
