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

#include "Books.h"
#include "Client.h"
#include "Deed.h"
#include "Mate.h"
#include "driver/game/FaultyServer.h"

namespace qorv {

class Storm {
 public:
  Storm(uint32_t a_seed, const std::vector<Deed>& a_deeds);

  // These three functions stop after many faults.
  void Rage(int a_kills);  // 0 kills: only creates the player and his friend, which the other two functions need
  // Kills the client while it writes a file whose name contains `a_file`.
  void KillAtFile(const std::string& a_file, int a_kills);
  // Damages the client's files in different ways. An empty list contains all files.
  void DamageFiles(const std::vector<std::string>& a_files);

  void Report() const;
  int Faults() const { return m_faults; }

 private:
  struct Attempt {  // one run of an action
    Deed deed = Deed::Idle;
    Books before = {};
    Verdict::Counts counts = {};
    std::string story = {};             // description for the log
    std::string startDisturbance = {};  // fault during the start of the next client
  };

  uint32_t Random(uint32_t a_below) { return static_cast<uint32_t>(m_random() % a_below); }
  bool Chance(uint32_t a_percent) { return Random(100) < a_percent; }
  Deed Choose() { return m_deeds[Random(static_cast<uint32_t>(m_deeds.size()))]; }
  std::string Log() const;  // the log file of the latest client
  std::unique_ptr<Client> Start(Deed a_deed, bool a_savesAlways = false);
  void RestartServer();
  bool IsHopeless() const;

  std::optional<Attempt> KillAtDeed(Client& a_client, Deed a_deed);
  void KillAtStart(Attempt& a_last);
  int KillWithin(Client& a_client, Deed a_deed, std::string& a_story);
  std::string Disturb(Deed a_deed);
  void DisturbStart(Attempt& a_last);
  void NewDay();
  std::string Judge(const Attempt& a_last);
  void Found(const std::string& a_fault, const std::string& a_story);

  // Starts another client to check the result of the attempt.
  void JudgeByNext(const Attempt& a_last, size_t a_players);
  static size_t Players();
  bool WaitForFile(Client& a_client, const std::string& a_file, int a_times);
  void Damage(const std::string& a_file, size_t a_way);

  std::mt19937 m_random;
  const std::vector<Deed> m_deeds;
  FaultyServer m_server;
  std::unique_ptr<Mate> m_mate;
  int m_lives = 0;
  int m_kills = 0;
  int m_faults = 0;
  const std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
  std::map<Deed, std::array<int, 3>> m_counts;  // results by action: had no effect, one, or several
};

}  // namespace qorv
