// Kills the client at random times, simulates faults of the server and kills it, too. Each time, checks whether the
// next client and the server agree on payments and goods.
#pragma once

#include <array>
#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "driver/game/FaultyServer.h"
#include "tools/crash_test/Balances.h"
#include "tools/crash_test/ClientProcess.h"
#include "tools/crash_test/FriendAccount.h"
#include "tools/crash_test/PlayerAction.h"

namespace qorv {

class CrashTest {
 public:
  CrashTest(uint32_t a_seed, const std::vector<PlayerAction>& a_actions);

  // These three functions stop after many faults.
  void Run(int a_kills);  // 0 kills: only creates the player and his friend, which the other two functions need
  // Kills the client while it writes a file whose name contains `a_file`.
  void KillWhileWriting(const std::string& a_file, int a_kills);
  // Damages the client's files in different ways. An empty list contains all files.
  void DamageFiles(const std::vector<std::string>& a_files);

  void Report() const;
  int Faults() const { return m_faults; }

 private:
  struct Attempt {  // one run of an action
    PlayerAction action = PlayerAction::Idle;
    Balances before = {};
    PaymentCheck::Counts counts = {};
    std::string description = {};       // for the log
    std::string startDisturbance = {};  // fault during the start of the next client
  };

  uint32_t Random(uint32_t a_below) { return static_cast<uint32_t>(m_random() % a_below); }
  bool Chance(uint32_t a_percent) { return Random(100) < a_percent; }
  PlayerAction ChooseAction() { return m_actions[Random(static_cast<uint32_t>(m_actions.size()))]; }
  std::string Log() const;  // the log file of the latest client
  std::unique_ptr<ClientProcess> Start(PlayerAction a_action, bool a_savesAlways = false);
  void RestartServer();
  bool HasTooManyFaults() const;

  std::optional<Attempt> KillDuringAction(ClientProcess& a_client, PlayerAction a_action);
  void KillAtStart(Attempt& a_last);
  int WaitForRandomTime(ClientProcess& a_client, PlayerAction a_action, std::string& a_description);
  std::string Disturb(PlayerAction a_action);
  void DisturbStart(Attempt& a_last);
  void ResetDailyLimits();
  std::string CheckResult(const Attempt& a_last);
  void ReportFault(const std::string& a_fault, const std::string& a_description);

  // Starts another client to check the result of the attempt.
  void CheckWithNextClient(const Attempt& a_last, size_t a_players);
  static size_t CountPlayers();
  bool WaitForFile(ClientProcess& a_client, const std::string& a_file, int a_times);
  void Damage(const std::string& a_file, size_t a_way);

  std::mt19937 m_random;
  const std::vector<PlayerAction> m_actions;
  FaultyServer m_server;
  std::unique_ptr<FriendAccount> m_friend;
  int m_starts = 0;
  int m_kills = 0;
  int m_faults = 0;
  const std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
  std::map<PlayerAction, std::array<int, 3>> m_counts;  // results by action: had no effect, one, or several
};

}  // namespace qorv
