// The base class of ClientSocial and SocialAuthenticator.
#pragma once

#include "foundation/Errors.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class Leaderboard;

class SocialPlatform : public Object, public virtual IPlatformSocial {
  QORV_TYPE(SocialPlatform, Object)
 public:
  virtual void OnApplicationPause(bool a_paused) = 0;
  virtual void Logoff() = 0;

  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;

  // --- Not supported: the game has its own achievements and leaderboards, so these functions throw ---
  using Answer = std::function<void(bool)>;
  [[noreturn]] void ReportProgress(const std::string& /*a_id*/, double /*a_progress*/, Answer /*a_onDone*/) {
    Refuse();
  }
  [[noreturn]] void LoadAchievementDescriptions(Answer /*a_onLoaded*/) { Refuse(); }
  [[noreturn]] void LoadAchievements(Answer /*a_onLoaded*/) { Refuse(); }
  [[noreturn]] void CreateAchievement() { Refuse(); }
  [[noreturn]] void ReportScore(int64_t /*a_score*/, const std::string& /*a_boardID*/, Answer /*a_onDone*/) {
    Refuse();
  }
  [[noreturn]] void LoadScores(const std::string& /*a_boardID*/, Answer /*a_onLoaded*/) { Refuse(); }
  [[noreturn]] void LoadScores(Leaderboard& /*a_board*/, Answer /*a_onLoaded*/) { Refuse(); }
  [[noreturn]] void CreateLeaderboard() { Refuse(); }
  [[noreturn]] void ShowAchievementsUI() { Refuse(); }
  [[noreturn]] void ShowLeaderboardUI() { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw NotSupported("The game has its own achievements and boards."); }
};

}  // namespace qorv
