// The client of the scoring service: submits scores and loads leaderboards. There is one queue for submitted scores,
// one for leaderboards and one for the featured leaderboard. The users of the scores are loaded before the callback is
// called.
#pragma once

#include <functional>
#include <string>

#include "platform/instances/Singleton.h"
#include "services/scores/Leaderboard.h"

namespace qorv {

class FeaturedLeaderboard;
class LogSubSystem;

class LeaderboardManager final : public Singleton<LeaderboardManager> {
  QORV_TYPE(LeaderboardManager, Singleton<LeaderboardManager>)
 public:
  static LogSubSystem& SubSys;

  // Submits the scores from LeaderboardBackupFile.
  void OnCreateInstance() override;

  void ReportScore(int64_t a_score, const std::string& a_leaderboardID, std::function<void(bool)> a_callback);
  void ReportScore(Ref<ScoreData> a_scoreData, std::function<void(bool)> a_callback);

  Ref<Leaderboard> CreateLeaderboard() const { return New<Leaderboard>(); }
  void LoadScores(Ref<Leaderboard> a_board, Leaderboard::Callbacks a_callbacks);
  // Loads the ranking for TimeSlice::AllTime.
  void LoadScores(const std::string& a_boardID, bool a_includeQVFriends,
                  std::vector<AuthenProvider> a_includeAuthenticatorFriends, bool a_includeRecommendedFriends,
                  Leaderboard::Callbacks a_callbacks);
  void LoadFeaturedLeaderboard(Ref<FeaturedLeaderboard> a_request);

  // Read from the configuration when the instance is created.
  static const std::string& WebServiceURL() { return sm_webServiceURL; }

  static double MSFromDateTime(const DateTime& a_date);  // milliseconds since 1970
  static DateTime DateTimeFromMS(double a_milliseconds);

 private:
  static inline std::string sm_webServiceURL;
};

}  // namespace qorv
