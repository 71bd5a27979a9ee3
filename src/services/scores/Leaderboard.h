// A leaderboard of the scoring service, with the parameters of the request and the loaded scores. Loading again keeps
// the existing scores; create a new object to get only current ones.
//
//   const Ref<Leaderboard> board = LeaderboardManager::Get().CreateLeaderboard();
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
  int64_t Min = 0;  // ServiceType::Pages: page number, from 1; otherwise the lowest score, or -1 for no limit
  int64_t Max = 0;
  // ServiceType::Pages: page size; otherwise the maximum number of scores, or 0 for the service's default.
  int32_t Count = 0;
};

class Leaderboard final : public EventLeaderboard {
  QORV_TYPE(Leaderboard, EventLeaderboard)
 public:
  enum class SortOrder : int32_t { Ascending, Descending };
  enum class ServiceType : int32_t { UserRanking, Pages, HighestScores, RandomScores };
  enum class RequestType : int32_t { Score, XP };
  using Scores = std::vector<Ref<ScoreData>>;

  // Called after loading, unless the receiver is null or has been destroyed.
  struct Callbacks {
    Ref<Object> receiver;
    std::function<void(bool)> onDone;
    std::function<void(const Scores&)> onScores;
  };

  // Parameters of a request. Either m_ids or m_categories must be set.
  struct LoadUserScoresArgs {
    RequestType m_request = RequestType::Score;
    std::string m_ids;  // separated by commas
    std::string m_categories;
    bool m_includeQVFriends = false;
    std::vector<AuthenProvider> m_includeAuthenticatorFriends;
    bool m_includeRecommendedFriends = false;
    bool m_isGuildRequest = false;  // the leaderboard ranks guilds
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
    int32_t m_contextPadding = 5;  // number of entries above and below the player
  };

  Leaderboard();
  ~Leaderboard() override;

  // These throw std::invalid_argument unless exactly one of m_ids and m_categories is set.
  void LoadScores(const LoadUserScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadHighScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadRandomScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(const LoadListScoresArgs& a_args, Callbacks a_callbacks);
  void LoadScores(Callbacks a_callbacks);  // uses the parameters of the previous request

  const Scores& scores() const { return m_scores; }
  ScoreData* localUserScore() const;  // may be null
  // Adds the score unless there is already one of the same player in the same leaderboard.
  void AddScore(Ref<ScoreData> a_score);
  static bool AddUniqueScore(Ref<ScoreData> a_score, Scores& a_scoreList);

  // Implements EventLeaderboard for live events.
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
  std::string includedPlayers;  // player ids or guild ids
  std::string excludedPlayers;
  bool isGuildRequest = false;
  std::string primaryGuildId;
  bool useMostRecentScore = false;  // otherwise the best score

 private:
  void Take(const LoadUserScoresArgs& a_args, ServiceType a_service);
  void Take(const LoadHighScoresArgs& a_args, ServiceType a_service);

  Scores m_scores;
  Ref<ScoreData> m_localUserScore;
};

}  // namespace qorv
