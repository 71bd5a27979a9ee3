#include "services/scores/ScoreData.h"

#include <fmt/format.h>

#include <cmath>
#include <map>

#include "foundation/logging/Log.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/ClientUser.h"
#include "services/login/LocalClientUser.h"
#include "services/scores/LeaderboardManager.h"

namespace qorv {

QORV_DESCRIBE(ScoreData) {}

ScoreData::ScoreData() : date(DateTime::FromUnixMilliseconds(0)) {}
ScoreData::ScoreData(std::string a_leaderboardID, int64_t a_value, const DateTime& a_date)
    : leaderboardID(std::move(a_leaderboardID)), value(a_value), date(a_date) {}
ScoreData::~ScoreData() = default;

// --- Parsing records of the scoring service ---

template <class T>
static T ReadNumber(const Json& a_record, const char* a_name) {
  const Json& number = a_record[a_name];
  if (number.IsNull()) return 0;
  const std::optional<int64_t> whole = number.AsInt64();
  if (!whole || !std::in_range<T>(*whole)) {
    throw FormatError(fmt::format("\"{}\" is no number: {}", a_name, number.ToText()));
  }
  return static_cast<T>(*whole);
}

static DateTime ReadDate(const std::string& a_milliseconds) {
  double milliseconds = 0;
  if (!a_milliseconds.empty() && !TryParse(a_milliseconds, milliseconds)) {
    throw FormatError("Not a time: " + a_milliseconds);
  }
  return LeaderboardManager::DateTimeFromMS(milliseconds);
}

// Returns null for an invalid record, so that the remaining scores can still be used.
template <class Read>
static Ref<ScoreData> ReadOrDrop(const Read& a_read) {
  try {
    return a_read();
  } catch (const std::exception& error) {
    log::Final(LeaderboardManager::SubSys.Error() + "Skipped an invalid score: " + error.what());
    return nullptr;
  }
}

Ref<ScoreData> ScoreData::CreateFromJSON(const Json& a_jsonData) {
  const auto text = [&a_jsonData](const char* a_name) { return a_jsonData[a_name].AsText().value_or(""); };
  return ReadOrDrop([&] {
    auto score = New<ScoreData>();
    Enum<AuthenProvider>::TryParse(text("authenticatorType"), score->m_authType);
    score->m_accountID = text("accountId");
    score->value = ReadNumber<int64_t>(a_jsonData, "score");
    score->experience = ReadNumber<int64_t>(a_jsonData, "xp");
    score->m_rank = ReadNumber<int32_t>(a_jsonData, "rank");
    score->m_totalScores = ReadNumber<int32_t>(a_jsonData, "total");
    score->date = ReadDate(text("timestamp"));
    score->m_guildID = text("guildId");
    score->m_guildName = text("guildName");
    score->m_bannerImageKey = text("bannerImageKey");
    score->m_playerHandle = PlayerHandle::CreateFromJSON(a_jsonData);
    return score;
  });
}

// --- Users ---

bool ScoreData::IsLocalPlayerScore() const {
  const LocalClientUser* user = QorvUserManager::LocalClientUser();
  const LocalPlayerHandle* handle = user ? user->playerHandle() : nullptr;
  if (!handle) return false;
  if (m_playerHandle && !m_playerHandle->id().empty()) return m_playerHandle->id() == handle->id();
  return AccountUtility::IsValidAccountID(m_accountID) && m_accountID == handle->GetAccountID(m_authType);
}

bool ScoreData::FromSameUser(const ScoreData& a_lhs, const ScoreData& a_rhs) {
  if (a_lhs.m_user && a_rhs.m_user) return a_lhs.m_user == a_rhs.m_user;
  if (!a_lhs.m_guildID.empty() && !a_rhs.m_guildID.empty()) return a_lhs.m_guildID == a_rhs.m_guildID;
  if (a_lhs.m_playerHandle && a_rhs.m_playerHandle) return a_lhs.m_playerHandle->id() == a_rhs.m_playerHandle->id();
  return a_lhs.m_authType == a_rhs.m_authType && a_lhs.m_accountID == a_rhs.m_accountID;
}

void ScoreData::ReportScore(std::function<void(bool)> a_callback) {
  LeaderboardManager::Get().ReportScore(this, std::move(a_callback));
}

void ScoreData::LoadUsers(const std::vector<Ref<ScoreData>>& a_scores, std::function<void()> a_onUsersLoaded) {
  using ByID = std::map<std::string, Ref<ScoreData>>;
  ByID byHandle;
  std::map<AuthenProvider, ByID> byAccount;
  for (const Ref<ScoreData>& score : a_scores) {
    if (!score || score->m_user) continue;
    if (score->m_playerHandle && !score->m_playerHandle->id().empty()) {
      byHandle[score->m_playerHandle->id()] = score;
    } else if (AccountUtility::IsValidAccountID(score->m_accountID)) {
      byAccount[score->m_authType][score->m_accountID] = score;
    }
  }

  const Ref<ClientSocial> social = ClientSocial::Active();
  if (!social) {  // without a social platform, the users are created from their handles
    for (const auto& [id, score] : byHandle) score->m_user = ClientUser::Of(score->m_playerHandle);
    if (a_onUsersLoaded) a_onUsersLoaded();
    return;
  }
  // The callback is called even if the provider knows none of the users.
  const auto loadAccounts = [social, byAccount, a_onUsersLoaded] {
    if (byAccount.empty() && a_onUsersLoaded) a_onUsersLoaded();
    const auto waiting = std::make_shared<size_t>(byAccount.size());
    for (const auto& [provider, scores] : byAccount) {
      std::vector<std::string> ids;
      for (const auto& [id, score] : scores) ids.push_back(id);
      const auto onLoaded = [scores = scores, waiting, a_onUsersLoaded](const PlatformUsers& a_users) {
        for (const auto& user : a_users) {
          const auto found = user ? scores.find(user->id()) : scores.end();
          if (found != scores.end()) found->second->m_user = user;
        }
        if (--*waiting == 0 && a_onUsersLoaded) a_onUsersLoaded();
      };
      social->LoadUsersByAccountID(provider, ids, onLoaded);
    }
  };
  std::vector<Ref<PlayerHandle>> handles;
  for (const auto& [id, score] : byHandle) handles.push_back(score->m_playerHandle);
  social->LoadUsersByPlayerHandle(handles, [byHandle, loadAccounts](const PlatformUsers& a_users) {
    for (const auto& user : a_users) {
      const auto* known = dynamic_cast<IAuthUser*>(user.Get());
      const PlayerHandle* handle = known ? known->playerHandle() : nullptr;
      const auto found = handle ? byHandle.find(handle->id()) : byHandle.end();
      if (found != byHandle.end()) found->second->m_user = user;
    }
    loadAccounts();
  });
}

// --- Local storage ---

std::string ScoreData::ToString() const {
  return fmt::format("{}|{}|{}|{}", leaderboardID, value, std::llround(LeaderboardManager::MSFromDateTime(date)),
                     experience);
}

Ref<ScoreData> ScoreData::FromString(const std::string& a_text) {
  const std::vector<std::string_view> parts = String_Extension::Split(a_text, "|");
  if (a_text.empty() || parts.size() != 4) return nullptr;
  return ReadOrDrop([&] {
    int64_t value = 0, experience = 0;
    if (!TryParse(parts[1], value) || !TryParse(parts[3], experience))
      throw FormatError("Not a list of numbers: " + a_text);
    auto score = New<ScoreData>(std::string(parts[0]), value, ReadDate(std::string(parts[2])));
    score->experience = experience;
    return score;
  });
}

}  // namespace qorv
