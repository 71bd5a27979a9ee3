// Kills clients while they write files, and damages files.
#include <fmt/format.h>
#include <sys/inotify.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tools/crash_test/CrashTest.h"
#include "tools/crash_test/SharedState.h"

namespace qorv {

namespace {

// The position of a text is the `a_way` that Damage applies, so both must keep the same order. The
// texts only describe the attempt.
constexpr std::array c_ways = {"cut short", "emptied",           "full of zeros",
                               "deleted",   "with flipped bits", "with a flipped bit"};

// The same bit can be drawn twice, which restores it, so at most `a_count` bits differ afterwards.
// The check for empty bytes prevents a modulo by zero.
void FlipBits(std::string& a_bytes, int a_count, std::mt19937& a_random) {
  for (int i = 0; i < a_count && !a_bytes.empty(); ++i) {
    a_bytes[a_random() % a_bytes.size()] ^= static_cast<char>(1 << a_random() % 8);
  }
}

// Returns the client's files, relative to its folder.
std::vector<std::string> AllFiles() {
  std::set<std::string> names;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(Folders::Files())) {
    const std::string name = std::filesystem::relative(entry.path(), Folders::Files());
    const bool isForeign = name.starts_with("server/") || name.starts_with("data/") || name.ends_with("-shm");
    if (entry.is_regular_file() && !isForeign) names.insert(name);
  }
  return {names.begin(), names.end()};
}

}  // namespace

size_t CrashTest::CountPlayers() {
  return Balances::Open().Query("select cid from players where device != ''").size();
}

// `a_players` must be counted before the call, because the client started here might register as
// another player. It is killed before the comparison, so that it does not act meanwhile. All
// findings are joined into a single fault.
void CrashTest::CheckWithNextClient(const Attempt& a_last, size_t a_players) {
  const std::unique_ptr<ClientProcess> next = Start(PlayerAction::Idle);
  std::string fault = next->Settle();
  next->Kill();
  fault += CheckResult(a_last);
  if (CountPlayers() != a_players) fault += "; another player";
  if (!fault.empty()) ReportFault(fault, a_last.description);
}

// Waits until the file was changed this many times. Returns false after a timeout.
bool CrashTest::WaitForFile(ClientProcess& a_client, const std::string& a_file, int a_times) {
  constexpr double c_longestStart = 40;
  constexpr double c_longestAction = 0.8;
  // Reads must not block, since the loop also has to notice a new phase, the timeout and the
  // client's death. Without events, read returns -1 and the inner loop is skipped.
  const int watch = ::inotify_init1(IN_NONBLOCK);
  ::inotify_add_watch(watch, Folders::Files().c_str(),
                      IN_CREATE | IN_MODIFY | IN_MOVED_TO | IN_DELETE | IN_CLOSE_WRITE);
  double end = c_longestStart;
  alignas(inotify_event) char buffer[65536];
  while (a_times > 0 && a_client.Seconds() < end && a_client.IsAlive()) {
    SharedState& state = SharedState::Shared();
    // KillWhileWriting calls neither Settle nor Prepare, so this loop moves the client on while it
    // already counts events. Changes during the start count too, so the kill may come before the
    // action.
    if (state.phase == SharedState::Settled) state.phase = SharedState::Preparing;
    if (state.phase == SharedState::Ready) {
      a_client.Act();
      end = a_client.Seconds() + c_longestAction;
    }
    const long size = ::read(watch, buffer, sizeof buffer);
    for (long at = 0; at < size;) {
      const auto* event = reinterpret_cast<const inotify_event*>(buffer + at);
      // Creating, writing and closing are separate events, so one save can count several times.
      // `a_times` falls below zero if a buffer holds more matches than needed.
      if (event->len > 0 && std::string_view(event->name).find(a_file) != std::string_view::npos) --a_times;
      at += static_cast<long>(sizeof *event + event->len);
    }
  }
  ::close(watch);
  return a_times <= 0;
}

// A client that misses the file is killed and checked too, but is no hit. This limits the
// attempts: 10 kills allow at most 20 clients.
void CrashTest::KillWhileWriting(const std::string& a_file, int a_kills) {
  Run(0);
  int hits = 0;
  for (int i = 0; hits < a_kills && i < 2 * a_kills && !HasTooManyFaults(); ++i) {
    Attempt attempt{.action = ChooseAction(), .description = "killed at " + a_file};
    // Must come before the balances are read. A mail prepared here then belongs to the state
    // before, and collecting it shows as one mail less.
    m_friend->Prepare(attempt.action, m_starts);
    attempt.before = Balances::Read();
    const std::unique_ptr<ClientProcess> client = Start(attempt.action, true);
    const bool isHit = WaitForFile(*client, a_file, 1 + static_cast<int>(Random(5)));
    // Half of the hits are delayed by up to 399 microseconds, which varies the point of the kill
    // within the write.
    if (isHit && Random(2) == 0) ::usleep(Random(400));
    client->Kill();
    attempt.counts = client->Counts();
    hits += isHit ? 1 : 0;
    ++m_kills;
    CheckWithNextClient(attempt, CountPlayers());
  }
  if (hits == 0) ReportFault("the file was not written", a_file);
  std::cout << fmt::format("{}: killed {} times while it was written", a_file, hits) << std::endl;
}

void CrashTest::Damage(const std::string& a_file, size_t a_way) {
  std::string bytes = Files::Read(a_file);
  // Keeps between a quarter and three quarters: 25 to 75 of 100 bytes. An empty file stays empty.
  if (a_way == 0) bytes.resize(bytes.size() / 4 + Random(static_cast<uint32_t>(bytes.size() / 2 + 1)));
  if (a_way == 1) bytes.clear();
  if (a_way == 2) bytes.assign(bytes.size(), '\0');
  // Returns early, because the stream below would create the file again.
  if (a_way == 3) return static_cast<void>(Files::Delete(a_file));
  if (a_way == 4) FlipBits(bytes, 20, m_random);
  if (a_way == 5) FlipBits(bytes, 1, m_random);
  std::ofstream(a_file, std::ios::binary | std::ios::trunc) << bytes;
}

void CrashTest::DamageFiles(const std::vector<std::string>& a_files) {
  Run(0);
  for (const std::string& name : a_files.empty() ? AllFiles() : a_files) {
    const std::string path = Folders::Files() + "/" + name;
    int times = 0;
    for (size_t way = 0; way < c_ways.size() && !HasTooManyFaults(); ++way) {
      // Starts an action first, so that there are pending changes.
      Attempt attempt{.action = ChooseAction(), .description = name + " " + c_ways[way]};
      m_friend->Prepare(attempt.action, m_starts);
      attempt.before = Balances::Read();
      const std::unique_ptr<ClientProcess> client = Start(attempt.action);
      if (const std::string fault = client->Settle(); !fault.empty()) ReportFault(fault, "before damaging a file");
      if (client->Prepare()) client->Act();
      ::usleep(Random(Random(2) == 0 ? 100'000 : 800'000));
      client->Kill();
      attempt.counts = client->Counts();
      ++m_kills;
      // The file may be missing, for example after it was deleted in the previous round. Then this
      // way is skipped along with its check.
      if (!Files::Exists(path)) continue;
      Damage(path, way);
      ++times;
      CheckWithNextClient(attempt, CountPlayers());
    }
    if (times == 0 && !a_files.empty() && !HasTooManyFaults()) ReportFault("the file does not exist", name);
    std::cout << fmt::format("{}: damaged {} times", name, times) << std::endl;
  }
}

}  // namespace qorv
