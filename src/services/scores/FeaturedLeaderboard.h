// The leaderboard that the scoring service currently features: its top scores, and the player's score with its
// neighbors.
#pragma once

#include "services/scores/Leaderboard.h"

namespace qorv {

class FeaturedLeaderboard final : public Object {
  QORV_TYPE(FeaturedLeaderboard, Object)
 public:
  using Scores = Leaderboard::Scores;
  using LoadedCallback = std::function<void(bool, FeaturedLeaderboard&)>;

  FeaturedLeaderboard(LoadedCallback a_onLoaded, Leaderboard::RequestType a_requestType, int32_t a_contextPadding,
                      bool a_useMostRecentScore);
  ~FeaturedLeaderboard() override;

  void Load();  // does nothing while the leaderboard is being loaded
  void LoadScores(std::function<void(bool)> a_callback);
  void Clear();
  void OnLoadComplete(bool a_success);

  const Scores& TopRankedScores() const { return m_topRankedScores; }
  const Scores& PlayerWithContext() const { return m_playerWithContext; }
  Scores scores() const;              // both lists, sorted by rank, without duplicate ranks
  ScoreData* localUserScore() const;  // may be null

  // Must be called in the order in which the service returns the scores.
  void AddTopRanked(Ref<ScoreData> a_score);
  void AddContext(Ref<ScoreData> a_score);

  std::string id;
  TimeSlice timeSlice = TimeSlice::Today;
  bool loading = false;
  Leaderboard::RequestType RequestType;
  int32_t ContextPadding;
  bool UseMostRecentScore;
  bool IncludeQVFriends = false;
  std::vector<AuthenProvider> includeAuthenticatorFriends;
  bool includeRecommendedFriends = false;

 private:
  Scores m_topRankedScores;
  Scores m_playerWithContext;
  LoadedCallback m_onLoadedCallback;
  std::vector<std::function<void(bool)>> m_callbacks;  // waiting for the current load
};

}  // namespace qorv
