#include "ui/events/SegmentedLeaderboardLoader.h"

#include <utility>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/Leaderboard.h"
#include "services/scores/ScoreData.h"
#include "simulation/world/events/QorvEventLeaderboardComponentInstance.h"
#include "ui/base/UIUtils.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"

namespace qorv {

QORV_DESCRIBE(SegmentedLeaderboardLoader) {
  QORV_FIELDS(m_loadingSpinner, m_entryAttachPoint, m_leaderboardEntryTID);
}

SegmentedLeaderboardLoader::SegmentedLeaderboardLoader() = default;
SegmentedLeaderboardLoader::~SegmentedLeaderboardLoader() = default;

SegmentedLeaderboardParticipantEntry* SegmentedLeaderboardLoader::playerEntry() const {
  return m_playerEntry.Get();
}

void SegmentedLeaderboardLoader::LoadLeaderboards(
    const QorvEventLeaderboardComponentInstance& a_leaderboardComponentInstance,
    std::function<void()> a_onSuccessCallback, std::function<void()> a_onFailureCallback) {
  m_loading.Stop();
  const Ref<Leaderboard> board = As<Leaderboard>(a_leaderboardComponentInstance.GetLeaderboard());
  UIUtils::SetActive(m_loadingSpinner, board != nullptr);
  if (board) {
    m_loading = Start(ShowCR(board, std::move(a_onSuccessCallback)));
  } else if (a_onFailureCallback) {
    a_onFailureCallback();
  }
}

Routine SegmentedLeaderboardLoader::ShowCR(Ref<Leaderboard> a_board, std::function<void()> a_onShown) {
  co_await While([&a_board] { return a_board->loading; });
  const bool isFirst = !m_playerEntry;
  RemoveRows();
  // The last score of a leaderboard is never shown.
  const Leaderboard::Scores& scores = a_board->scores();
  for (size_t i = 0; i + 1 < scores.size(); ++i) {
    Ref<SegmentedLeaderboardParticipantEntry> row(
        AssetCacher::Get().InstantiateComponent<SegmentedLeaderboardParticipantEntry>(m_leaderboardEntryTID,
                                                                                      m_entryAttachPoint.Get()));
    if (!row) continue;
    row->UpdateView(scores[i]);
    m_entries.push_back(row);
    if (!row->isPlayer()) continue;
    if (m_playerEntry) Destroy(&m_playerEntry->Owner());
    m_playerEntry = row;
  }
  UIUtils::SetActive(m_loadingSpinner, false);
  if (isFirst && m_playerEntry) Start(ShowPlayerCR());
  if (a_onShown) a_onShown();
}

Routine SegmentedLeaderboardLoader::ShowPlayerCR() {
  co_await While([this] { return m_entryAttachPoint && !m_entryAttachPoint->Shown(); });
  co_await NextFrame();  // the layout places the new rows first
  if (!m_entryAttachPoint) co_return;
  const Ref<ScrollView> list(m_entryAttachPoint->GetInParents<ScrollView>());
  const Ref<ScreenRect> row(m_playerEntry ? m_playerEntry->Owner().Rect() : nullptr);
  if (!list || !row) co_return;
  const bool isBelow = row->Corners()[0].y < list->View().Corners()[0].y;
  if (isBelow) ScrollRectUtils::CenterScrollRectToItem(list, row, 0);
}

void SegmentedLeaderboardLoader::RemoveRows() {
  for (const Ref<SegmentedLeaderboardParticipantEntry>& row : m_entries) {
    row->Owner().SetActive(false);
    if (row != m_playerEntry) Destroy(&row->Owner());
  }
  m_entries.clear();
}

}  // namespace qorv
