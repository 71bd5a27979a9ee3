// The rows of a leaderboard: made one in a frame, filled with scores, and once more when the players' summaries come. A
// tap on one opens the profile of its player.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class GuildMemberEntry;
class PlayerProfileDetailsUI;
class RankLeaderboardUI;
class Routine;
class ScoreData;

class ScoreRows final : public Component {
  QORV_TYPE(ScoreRows, Component)
 public:
  using Scores = std::vector<Ref<ScoreData>>;

  ScoreRows();
  ~ScoreRows() override;

  int32_t Count() const { return m_numEntries; }
  // Makes the rows, or hides those that there are.
  Routine Build(Ref<RankLeaderboardUI> a_screen);
  void Show(const Scores& a_scores);

 private:
  void OnShowDetails(GuildMemberEntry& a_entry);

  // Set in the tree.
  int32_t m_numEntries = 10;
  Ref<SceneObject> m_entryAttachPoint;
  int32_t m_entryViewTID = 0;

  std::vector<Ref<GuildMemberEntry>> m_entries;  // some may be missing
  Ref<RankLeaderboardUI> m_screen;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
};

}  // namespace qorv
