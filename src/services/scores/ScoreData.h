// The score of a player or a guild on a leaderboard of the scoring service.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class ScoreData : public Object {
  QORV_TYPE(ScoreData, Object)
 public:
  static constexpr size_t MAX_ID_LENGTH = 50;  // of a leaderboard id

  ScoreData();
  ScoreData(std::string a_leaderboardID, int64_t a_value, const DateTime& a_date);
  ~ScoreData() override;

  // Returns null if a number in the record is invalid.
  static Ref<ScoreData> CreateFromJSON(const Json& a_jsonData);

  std::string leaderboardID;
  int64_t value = 0;
  int64_t experience = 0;
  DateTime date;

  int32_t rank() const { return m_rank; }
  int32_t totalScores() const { return m_totalScores; }        // number of scores on the leaderboard
  IPlatformUserProfile* user() const { return m_user.Get(); }  // null before LoadUsers
  PlayerHandle* playerHandle() const { return m_playerHandle.Get(); }
  const std::string& guildID() const { return m_guildID; }
  const std::string& guildName() const { return m_guildName; }
  const std::string& bannerImageKey() const { return m_bannerImageKey; }
  std::string formattedValue() const { return std::to_string(value); }

  bool Valid() const { return !leaderboardID.empty() && leaderboardID.size() <= MAX_ID_LENGTH; }
  static bool Validate(const ScoreData* a_data) { return a_data && a_data->Valid(); }
  bool IsLocalPlayerScore() const;
  static bool FromSameUser(const ScoreData& a_lhs, const ScoreData& a_rhs);

  void ReportScore(std::function<void(bool)> a_callback);
  // Loads the users to whom the scores belong.
  static void LoadUsers(const std::vector<Ref<ScoreData>>& a_scores, std::function<void()> a_onUsersLoaded);

  // The format of LeaderboardBackupFile: leaderboard id, score, time and experience.
  std::string ToString() const override;
  static Ref<ScoreData> FromString(const std::string& a_text);

 private:
  AuthenProvider m_authType = AuthenProvider::AP_ANON;
  std::string m_accountID;
  InterfaceRef<IPlatformUserProfile> m_user;
  int32_t m_rank = 0;
  int32_t m_totalScores = 0;
  Ref<PlayerHandle> m_playerHandle;
  std::string m_guildID;
  std::string m_guildName;
  std::string m_bannerImageKey;
};

}  // namespace qorv
