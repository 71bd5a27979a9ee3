// The rows of a leaderboard. Creates one row per frame, fills it with a score, and updates it when the player's summary
// is loaded. Tapping a row opens the player's profile.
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
  // Creates the rows. If they already exist, hides them.
  Routine Build(Ref<RankLeaderboardUI> a_screen);
  void Show(const Scores& a_scores);

 private:
  void OnShowDetails(GuildMemberEntry& a_entry);

  // Set by the .tree file.
  int32_t m_numEntries = 10;
  Ref<SceneObject> m_entryAttachPoint;
  int32_t m_entryViewTID = 0;

  std::vector<Ref<GuildMemberEntry>> m_entries;  // may contain null
  Ref<RankLeaderboardUI> m_screen;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
};

}  // namespace qorv
