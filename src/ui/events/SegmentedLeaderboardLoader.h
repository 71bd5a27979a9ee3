// Loads the board of a live event and makes a row for each player on it. The events screen and the brochure of the
// fights against other players show it.
#pragma once

#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Leaderboard;
class QorvEventLeaderboardComponentInstance;
class SegmentedLeaderboardParticipantEntry;

class SegmentedLeaderboardLoader final : public Component {
  QORV_TYPE(SegmentedLeaderboardLoader, Component)
 public:
  SegmentedLeaderboardLoader();
  ~SegmentedLeaderboardLoader() override;

  // Success: the rows are there. Failure: the event has no board yet. Both may be none.
  void LoadLeaderboards(const QorvEventLeaderboardComponentInstance& a_leaderboardComponentInstance,
                        std::function<void()> a_onSuccessCallback, std::function<void()> a_onFailureCallback);
  // The player's row; may be none. When a later load does not know him the old one stays, unseen: its score still
  // counts.
  SegmentedLeaderboardParticipantEntry* playerEntry() const;

 private:
  Routine ShowCR(Ref<Leaderboard> a_board, std::function<void()> a_onShown);
  void RemoveRows();

  // Set in the tree.
  Ref<SceneObject> m_loadingSpinner;
  Ref<SceneObject> m_entryAttachPoint;
  int32_t m_leaderboardEntryTID = 0;

  std::vector<Ref<SegmentedLeaderboardParticipantEntry>> m_entries;
  Ref<SegmentedLeaderboardParticipantEntry> m_playerEntry;
  RoutineHandle m_loading;
};

}  // namespace qorv
