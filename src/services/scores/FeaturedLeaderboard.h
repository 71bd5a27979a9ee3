// The board that the scoring service puts forward at the moment: its best players, and the player amid his neighbours.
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

  void Load();  // unless it is being loaded
  void LoadScores(std::function<void(bool)> a_callback);
  void Clear();
  void OnLoadComplete(bool a_success);

  const Scores& TopRankedScores() const { return m_topRankedScores; }
  const Scores& PlayerWithContext() const { return m_playerWithContext; }
  Scores scores() const;              // both by rank, each rank once
  ScoreData* localUserScore() const;  // may be none

  // As the service delivers them.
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
  std::vector<std::function<void(bool)>> m_callbacks;  // of those who wait for the current load
};

}  // namespace qorv
