#include "tools/crash_test/CrashTest.h"

#include <fmt/format.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>

#include "driver/game/GameStart.h"
#include "driver/game/Trace.h"
#include "foundation/files/Folders.h"
#include "tools/crash_test/SharedState.h"

namespace qorv {

namespace {

// Gives the player enough money and tokens for all actions.
std::string RichContent() {
  return GameStart::ContentWith(
      {{"Trained", "\"Version\": 1,", "\"Version\": 1, \"m_XP\": {\"m_level\": 5, \"m_points\": 3000},"},
       {"Trained", R"("GOLD": 500, "TP": 20, "DUST": 5)", R"("GOLD": 900000, "TP": 400000, "DUST": 400000)"},
       {"Trained", "\"LVL\": 1, \"TOK\": 0", "\"LVL\": 1, \"TOK\": 2000"}});
}

}  // namespace

CrashTest::CrashTest(uint32_t a_seed, const std::vector<PlayerAction>& a_actions)
    : m_random(a_seed), m_actions(a_actions), m_server(RichContent()) {}

std::string CrashTest::Log() const {
  return Folders::Application() + fmt::format("/client-{}.err", m_starts);
}

std::unique_ptr<ClientProcess> CrashTest::Start(PlayerAction a_action, bool a_savesAlways) {
  std::error_code error;
  std::filesystem::remove(Log(), error);  // the previous client's log; those of faults were copied
  ++m_starts;
  return std::make_unique<ClientProcess>(a_action, m_random(), Log(), a_savesAlways);
}

void CrashTest::RestartServer() {
  m_server.Kill();
  m_server.Start();
}

bool CrashTest::HasTooManyFaults() const {
  constexpr int c_mostFaults = 20;
  return m_faults >= c_mostFaults;
}

void CrashTest::ReportFault(const std::string& a_fault, const std::string& a_description) {
  ++m_faults;
  Trace::LogFault("client {}: {}", m_starts, a_fault);
  std::cout << fmt::format("FAULT client {}: {} | before: {}", m_starts, a_fault, a_description) << std::endl;
  std::error_code error;
  std::filesystem::copy(Log(), Folders::Application() + fmt::format("/fault-{}.err", m_starts), error);
}

void CrashTest::Run(int a_kills) {
  constexpr int c_betweenReports = 50;
  const int end = m_kills + a_kills;
  std::optional<Attempt> last;
  while ((!m_friend || m_kills < end || last) && !HasTooManyFaults()) {
    if (last && Chance(10)) KillAtStart(*last);
    const PlayerAction action = m_kills < end ? ChooseAction() : PlayerAction::Idle;
    const std::unique_ptr<ClientProcess> client = Start(action);
    std::string fault = client->Settle();
    const bool isSettled = SharedState::Shared().phase == SharedState::Settled;
    if (last && isSettled) fault += CheckResult(*last);
    if (!fault.empty() && last &&
        !last->startDisturbance.empty()) {  // the disturbed start may have failed, so another one must succeed
      Trace::Log("retrying after {}: {}", last->startDisturbance, fault);
      last->startDisturbance.clear();
      client->Kill();
      RestartServer();
      continue;
    }
    if (!fault.empty()) ReportFault(fault, last ? last->description : "nothing");
    last.reset();
    if (!isSettled) {
      client->Kill();
      RestartServer();
    } else if (!m_friend) {
      m_friend = std::make_unique<FriendAccount>(m_server.Local(),
                                                 Balances::Read());  // the next client loads him as a guild member
    } else if (m_kills < end) {
      last = KillDuringAction(*client, action);
      if (m_kills < end && m_kills % c_betweenReports == 0) Report();
    }
  }
}

std::optional<CrashTest::Attempt> CrashTest::KillDuringAction(ClientProcess& a_client, PlayerAction a_action) {
  Attempt attempt{.action = a_action, .description = PlayerActions::Name(a_action)};
  m_friend->Prepare(a_action, m_starts);
  attempt.before = Balances::Read();
  const bool acts = a_client.Prepare();
  if (acts) {
    if (Chance(45)) attempt.description += ", " + Disturb(a_action);
    a_client.Act();
    const int delay = WaitForRandomTime(a_client, a_action, attempt.description);
    if (!a_client.IsAlive()) ReportFault("the client has crashed", attempt.description);
    a_client.Kill();
    ++m_kills;
    attempt.description += fmt::format(", killed after {} us", delay);
    attempt.counts = a_client.Counts();
  } else {
    ReportFault(fmt::format("could not start the action: {}", SharedState::Shared().faults), attempt.description);
    a_client.Kill();
  }
  m_server.Kill();
  ResetDailyLimits();
  m_server.Start();
  for (const char* store : {"Token", "Dust"}) {
    m_server.Local().SendRequest(fmt::format("/Game/QorvStoreAPI/ForceReroll{}StoreData", store),
                                 "ContactID=" + attempt.before.cid);
  }
  if (!acts) return std::nullopt;
  if (Random(6) == 0) DisturbStart(attempt);
  Trace::Log("client {}: {}", m_starts, attempt.description);
  return attempt;
}

// Waits for a random time, after which the client must be killed, and returns it in microseconds.
int CrashTest::WaitForRandomTime(ClientProcess& a_client, PlayerAction a_action, std::string& a_description) {
  const uint32_t kind = Random(10);
  uint32_t delay = Random(kind < 3 ? 10'000 : kind < 5 ? 80'000 : kind < 8 ? 500'000 : 2'500'000);
  if (a_action == PlayerAction::Money && Random(2) == 0) delay += 250'000;  // time for the store's question
  if (a_action == PlayerAction::Request) {
    ::usleep(Random(400'000));
    if (m_friend->Donate(1 + static_cast<int>(Random(2)))) a_description += ", with a donation";
  }
  if (!Chance(15)) {
    ::usleep(delay);
    return static_cast<int>(delay);
  }
  const uint32_t serverDelay = Random(delay + 1);
  ::usleep(serverDelay);
  m_server.Kill();
  a_description += fmt::format(", the server is killed after {} us", serverDelay);
  if (a_client.IsAlive()) ::usleep(delay - serverDelay);
  return static_cast<int>(delay);
}

void CrashTest::KillAtStart(Attempt& a_last) {
  const std::unique_ptr<ClientProcess> client = Start(PlayerAction::Idle);
  const uint32_t delay = 300'000 + Random(2'500'000);
  ::usleep(delay);
  client->Kill();
  ++m_kills;
  a_last.description += fmt::format(", the next start killed after {} us", delay);
}

std::string CrashTest::Disturb(PlayerAction a_action) {
  constexpr std::pair<Fault::What, const char*> c_kinds[] = {{Fault::LoseResponse, "loses its response"},
                                                             {Fault::LoseResponse, "loses its response"},
                                                             {Fault::Delay, "is delayed"},
                                                             {Fault::Code, "fails"},
                                                             {Fault::Hold, "is held back"},
                                                             {Fault::Truncate, "is cut off"},
                                                             {Fault::Ignore, "gets no response"}};
  // Without responses from the guild, nobody could donate.
  const uint32_t kinds = a_action == PlayerAction::Request ? 4 : std::size(c_kinds);
  const auto& [what, name] = c_kinds[Random(kinds)];
  const auto calls = PlayerActions::Calls(a_action);
  const Fault fault{.call = calls[Random(static_cast<uint32_t>(calls.size()))],
                    .what = what,
                    .times = std::array{1, 1, 2, 5, 20}[Random(5)],
                    .seconds = 0.01 * Random(60),
                    .code = std::array{500, 503, 404}[Random(3)],
                    .bytes = Random(100)};
  m_server.Disturb(fault);
  return fmt::format("{} {} {} times", fault.call, name, fault.times);
}

void CrashTest::DisturbStart(Attempt& a_last) {
  constexpr std::array c_calls = {"LoadPlayerData",  "getCatalog", "loginV2",     "getMessagesV2",
                                  "verifyPurchase2", "RqCRC",      "getBalances", "ProcessBatch"};
  const char* call = c_calls[Random(c_calls.size())];
  m_server.Disturb({.call = call,
                    .what = Random(2) == 0 ? Fault::Code : Fault::LoseResponse,
                    .times = 1 + static_cast<int>(Random(2)),
                    .code = 503});
  a_last.startDisturbance = std::string(call) + " fails";
}

// Resets the daily limit of donated tokens. Must be called while the server is down.
void CrashTest::ResetDailyLimits() {
  constexpr std::string_view c_given = "\"m_totalTokensGiftedToday\":";
  Database database = Balances::Open();
  for (const DatabaseRow& row : database.Query("select cid, record from players where device != ''")) {
    std::string record = row.Text("record");
    for (size_t at = 0; (at = record.find(c_given, at)) != record.npos;) {
      at += c_given.size();
      record.replace(at, record.find_first_of(",}", at) - at, "0");
    }
    database.Execute("update players set record = ? where cid = ?", record, row.Text("cid"));
  }
}

std::string CrashTest::CheckResult(const Attempt& a_last) {
  const Balances after = Balances::Read();
  const Balances change = after - a_last.before;
  const PaymentCheck check(a_last.action, change, a_last.counts);
  ++m_counts[a_last.action][static_cast<size_t>(std::clamp<int64_t>(check.done, 0, 2))];
  Trace::Log("  changes: {}", change.ToText());
  if (check.isCorrect) return "";
  return fmt::format("{}: {} (requested {}, confirmed {}, sold {}); units {}, before {}",
                     PlayerActions::Name(a_last.action), change.ToText(), a_last.counts.requested,
                     a_last.counts.confirmed, a_last.counts.sold, after.units, a_last.before.units);
}

void CrashTest::Report() const {
  const auto seconds =
      std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now() - m_start).count();
  std::cout << fmt::format("{} starts, {} kills, {} faults, {} s; actions with 0/1/more effects:", m_starts, m_kills,
                           m_faults, seconds);
  for (const auto& [action, counts] : m_counts) {
    std::cout << fmt::format(" {} {}/{}/{}", PlayerActions::Name(action), counts[0], counts[1], counts[2]);
  }
  std::cout << std::endl;
}

}  // namespace qorv
