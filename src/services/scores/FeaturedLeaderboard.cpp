#include "services/scores/FeaturedLeaderboard.h"

#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/LeaderboardManager.h"
#include "services/scores/ScoreData.h"

namespace qorv {

QORV_DESCRIBE(FeaturedLeaderboard) {}

FeaturedLeaderboard::FeaturedLeaderboard(LoadedCallback a_onLoaded, Leaderboard::RequestType a_requestType,
                                         int32_t a_contextPadding, bool a_useMostRecentScore)
    : RequestType(a_requestType),
      ContextPadding(a_contextPadding),
      UseMostRecentScore(a_useMostRecentScore),
      m_onLoadedCallback(std::move(a_onLoaded)) {}
FeaturedLeaderboard::~FeaturedLeaderboard() = default;

void FeaturedLeaderboard::Load() {
  if (loading) return;
  Clear();
  loading = true;
  LeaderboardManager::Get().LoadFeaturedLeaderboard(this);
}
void FeaturedLeaderboard::LoadScores(std::function<void(bool)> a_callback) {
  if (a_callback) m_callbacks.push_back(std::move(a_callback));
  Load();
}
void FeaturedLeaderboard::Clear() {
  id.clear();
  m_topRankedScores.clear();
  m_playerWithContext.clear();
  timeSlice = TimeSlice::Today;
}

void FeaturedLeaderboard::AddTopRanked(Ref<ScoreData> a_score) {
  Leaderboard::AddUniqueScore(std::move(a_score), m_topRankedScores);
}
void FeaturedLeaderboard::AddContext(Ref<ScoreData> a_score) {
  Leaderboard::AddUniqueScore(std::move(a_score), m_playerWithContext);
}

void FeaturedLeaderboard::OnLoadComplete(bool a_success) {
  loading = false;
  for (const auto& callback : std::exchange(m_callbacks, {})) callback(a_success);
  if (m_onLoadedCallback) m_onLoadedCallback(a_success, *this);
}

FeaturedLeaderboard::Scores FeaturedLeaderboard::scores() const {
  Scores merged;
  auto top = m_topRankedScores.begin();
  auto context = m_playerWithContext.begin();
  while (top != m_topRankedScores.end() && context != m_playerWithContext.end()) {
    if ((*context)->rank() < (*top)->rank()) {
      merged.push_back(*context++);
    } else {
      if ((*context)->rank() == (*top)->rank()) ++context;
      merged.push_back(*top++);
    }
  }
  merged.insert(merged.end(), top, m_topRankedScores.end());
  merged.insert(merged.end(), context, m_playerWithContext.end());
  return merged;
}
ScoreData* FeaturedLeaderboard::localUserScore() const {
  return m_playerWithContext.empty() ? nullptr : m_playerWithContext[m_playerWithContext.size() / 2].Get();
}

}  // namespace qorv
