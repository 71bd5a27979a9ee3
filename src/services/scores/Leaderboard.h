// A board of the scoring service: what is asked of it, and the scores that came back. Scores of earlier loads stay; for
// fresh ones make another board.
//
//   const Ref<Leaderboard> board = LeaderboardManager::Instance()->CreateLeaderboard();
//   Leaderboard::LoadListScoresArgs args;
//   args.m_ids = "GlobalELO";
//   board->LoadScores(args, {this, [this](bool a_isLoaded) { ... }});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/login/LoginTypes.h"
#include "services/scores/TimeSlice.h"
#include "simulation/ports/LeaderboardPort.h"

namespace qorv {

class ScoreData;

struct RequestRange {
  int64_t Min = 0;  // for pages the page, from 1 on; for others the lowest score, -1: none
  int64_t Max = 0;
  int32_t Count = 0;  // for pages their size; 0: as many as the service likes
};

class Leaderboard final : public EventLeaderboard {
  QORV_TYPE(Leaderboard, EventLeaderboard)
 public:
  enum class SortOrder : int32_t { Ascending, Descending };
  enum class ServiceType : int32_t { UserRanking, Pages, HighestScores, RandomScores };
  enum class RequestType : int32_t { Score, XP };
  using Scores = std::vector<Ref<ScoreData>>;

  // Who hears of the end of a load, as long as he is there.
  struct Callbacks {
    Ref<Object> receiver;
    std::function<void(bool)> onDone;
    std::function<void(const Scores&)> onScores;
  };

  // What can be asked. Either m_ids or m_categories is set.
  struct LoadUserScoresArgs {
    RequestType m_request = RequestType::Score;
    std::string m_ids;  // several are joined by ","
    std::string m_categories;
    bool m_includeQVFriends = false;
    std::vector<AuthenProvider> m_includeAuthenticatorFriends;
    bool m_includeRecommendedFriends = false;
    bool m_isGuildRequest = false;  // the board ranks guilds
    std::string m_primaryGuildId;
    std::vector<std::string> m_includedPlayers;
    TimeSlice m_scope = TimeSlice::AllTime;
  };
  struct LoadHighScoresArgs : LoadUserScoresArgs {
    int64_t m_minRange = 0;
    int64_t m_maxRange = -1;
    int32_t m_resultCount = 10;
  };
  struct LoadRandomScoresArgs : LoadHighScoresArgs {
    LoadRandomScoresArgs() { m_resultCount = 1; }
    std::vector<std::string> m_excludeIDs;
  };
  struct LoadListScoresArgs : LoadHighScoresArgs {
    LoadListScoresArgs() { m_minRange = 1; }
    int32_t m_contextPadding = 5;  // entries above and below the player
  };

  Leaderboard();
  ~Leaderboard() override;

  // Throws std::invalid_argument for both or neither of ids and categories.
  void LoadScores(const LoadUserScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadHighScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadRandomScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadListScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(Callbacks a_callbacks);  // as before

  const Scores& scores() const { return m_scores; }
  ScoreData* localUserScore() const;  // may be none
  // One for each player, and for each board that it holds.
  void AddScore(Ref<ScoreData> a_score);
  static bool AddUniqueScore(Ref<ScoreData> a_score, Scores& a_scoreList);

  // For the live events, which know a board by its scores only.
  std::string Id() const override { return id; }
  std::optional<Score> LocalUserScore() const override;
  void LoadScores(std::function<void(bool)> a_onLoaded) override;

  std::string id;
  bool loading = false;
  RequestRange requestRange;
  TimeSlice timeSlice = TimeSlice::AllTime;
  bool includeQVFriends = false;
  std::vector<AuthenProvider> includeAuthenticatorFriends;
  bool includeRecommendedFriends = false;
  std::string categories;
  RequestType requestType = RequestType::Score;
  ServiceType serviceType = ServiceType::UserRanking;
  int32_t contextPadding = 0;
  std::string includedPlayers;  // or guilds
  std::string excludedPlayers;
  bool isGuildRequest = false;
  std::string primaryGuildId;
  bool useMostRecentScore = false;  // instead of the best one

 private:
  void Take(const LoadUserScoresArgs& a_args, ServiceType a_service);
  void Take(const LoadHighScoresArgs& a_args, ServiceType a_service);

  Scores m_scores;
  Ref<ScoreData> m_localUserScore;
};

}  // namespace qorv
