// Loads the leaderboard of a live event and creates a row for each player. Used by the events screen and by the
// brochure for fights against players.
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

  // Calls a_onSuccessCallback when the rows have been created, or a_onFailureCallback if the event has no leaderboard
  // yet. Both may be null.
  void LoadLeaderboards(const QorvEventLeaderboardComponentInstance& a_leaderboardComponentInstance,
                        std::function<void()> a_onSuccessCallback, std::function<void()> a_onFailureCallback);
  // The player's row; may be null. If a later leaderboard does not contain the player, the old row is kept but hidden,
  // because its rank still counts.
  SegmentedLeaderboardParticipantEntry* playerEntry() const;

 private:
  Routine ShowCR(Ref<Leaderboard> a_board, std::function<void()> a_onShown);
  // Scrolls to the player's row if it is below the visible part of the list.
  Routine ShowPlayerCR();
  void RemoveRows();

  // Set by the .tree file.
  Ref<SceneObject> m_loadingSpinner;
  Ref<SceneObject> m_entryAttachPoint;
  int32_t m_leaderboardEntryTID = 0;

  std::vector<Ref<SegmentedLeaderboardParticipantEntry>> m_entries;
  Ref<SegmentedLeaderboardParticipantEntry> m_playerEntry;
  RoutineHandle m_loading;
};

}  // namespace qorv
