/*
 * Holds one request to the scoring service together with the scores it brings back. A typed
 * LoadScores first copies its arguments into the board through Take, then hands the board to
 * LeaderboardManager, whose queue reads those fields later and returns each parsed score through
 * AddScore. Because the fields stay on the board, LoadScores with callbacks alone repeats the
 * previous request.
 */
#include "services/scores/Leaderboard.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/LeaderboardManager.h"
#include "services/scores/ScoreData.h"

namespace qorv {

QORV_DESCRIBE(Leaderboard) {}

Leaderboard::Leaderboard() = default;
Leaderboard::~Leaderboard() = default;

void Leaderboard::Take(const LoadUserScoresArgs& a_args, ServiceType a_service) {
  requestType = a_args.m_request;
  serviceType = a_service;
  // Equal results mean that both strings are empty or both are set. With "GlobalELO" and "" the
  // test compares false with true, so the request goes on.
  if (a_args.m_ids.empty() == a_args.m_categories.empty()) {
    throw std::invalid_argument("One (and only one) of m_ids or m_categories must be set");
  }
  id = a_args.m_ids;
  categories = a_args.m_categories;
  includeQVFriends = a_args.m_includeQVFriends;
  includeAuthenticatorFriends = a_args.m_includeAuthenticatorFriends;
  includeRecommendedFriends = a_args.m_includeRecommendedFriends;
  timeSlice = a_args.m_scope;
  isGuildRequest = a_args.m_isGuildRequest;
  primaryGuildId = a_args.m_primaryGuildId;
  // Two ids "a" and "b" become "a,b". An empty list gives an empty string, which leaves the
  // parameter out of the form.
  includedPlayers = fmt::format("{}", fmt::join(a_args.m_includedPlayers, ","));
}
void Leaderboard::Take(const LoadHighScoresArgs& a_args, ServiceType a_service) {
  // The cast selects the other overload; without it this method would call itself endlessly.
  Take(static_cast<const LoadUserScoresArgs&>(a_args), a_service);
  requestRange = {a_args.m_minRange, a_args.m_maxRange, a_args.m_resultCount};
}

void Leaderboard::LoadScores(const LoadUserScoresArgs& a_args, Callbacks a_callbacks) {
  Take(a_args, ServiceType::UserRanking);
  LoadScores(std::move(a_callbacks));
}
void Leaderboard::LoadScores(const LoadHighScoresArgs& a_args, Callbacks a_callbacks) {
  Take(a_args, ServiceType::HighestScores);
  LoadScores(std::move(a_callbacks));
}
void Leaderboard::LoadScores(const LoadRandomScoresArgs& a_args, Callbacks a_callbacks) {
  Take(a_args, ServiceType::RandomScores);
  excludedPlayers = fmt::format("{}", fmt::join(a_args.m_excludeIDs, ","));
  LoadScores(std::move(a_callbacks));
}
void Leaderboard::LoadScores(const LoadListScoresArgs& a_args, Callbacks a_callbacks) {
  Take(a_args, ServiceType::Pages);
  contextPadding = a_args.m_contextPadding;
  LoadScores(std::move(a_callbacks));
}
void Leaderboard::LoadScores(Callbacks a_callbacks) {
  LeaderboardManager::Get().LoadScores(this, std::move(a_callbacks));
}
void Leaderboard::LoadScores(std::function<void(bool)> a_onLoaded) {
  // The board names itself as receiver because the callbacks are skipped when the receiver is
  // null.
  LoadScores(Callbacks{this, std::move(a_onLoaded), nullptr});
}

void Leaderboard::AddScore(Ref<ScoreData> a_score) {
  // The score is passed as a copy of the reference, so it is still set for the check that follows.
  // A null score is refused by AddUniqueScore and therefore never dereferenced here.
  if (AddUniqueScore(a_score, m_scores) && a_score->IsLocalPlayerScore()) m_localUserScore = std::move(a_score);
}
bool Leaderboard::AddUniqueScore(Ref<ScoreData> a_score, Scores& a_scoreList) {
  const auto isSame = [&a_score](const Ref<ScoreData>& a_other) {
    return a_other->leaderboardID == a_score->leaderboardID && ScoreData::FromSameUser(*a_other, *a_score);
  };
  // The null test must come first, since isSame dereferences the score.
  if (!a_score || std::ranges::any_of(a_scoreList, isSame)) return false;
  a_scoreList.push_back(std::move(a_score));
  return true;
}

ScoreData* Leaderboard::localUserScore() const {
  return m_localUserScore.Get();
}
std::optional<EventLeaderboard::Score> Leaderboard::LocalUserScore() const {
  if (!m_localUserScore) return std::nullopt;
  return Score{m_localUserScore->value, m_localUserScore->rank()};
}

}  // namespace qorv
