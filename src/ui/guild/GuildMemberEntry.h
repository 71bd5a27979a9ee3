// One player in a list: of a guild, or of a leaderboard. So far it shows scores.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Label;
class PlayerSummaryData;
class RankIconPanel;
class ScoreData;

class GuildMemberEntry final : public Component {
  QORV_TYPE(GuildMemberEntry, Component)
 public:
  GuildMemberEntry();
  ~GuildMemberEntry() override;

  Event<GuildMemberEntry&> OnShowDetails;  // the player wants to know more

  // The summary comes later than the score. a_rankOverride: below 0 for the place that the score has.
  void UpdateView(Ref<ScoreData> a_score, bool a_isLocal);
  void UpdateView(Ref<PlayerSummaryData> a_summary, Ref<ScoreData> a_score, bool a_isLocal, int32_t a_rankOverride);

  PlayerSummaryData* Summary() const;  // may be none
  ScoreData* Score() const;
  bool IsLocal() const { return m_isLocal; }

  void OnClicked() { OnShowDetails.Raise(*this); }

 private:
  // Set in the tree.
  Ref<Label> m_placeText;
  Ref<Label> m_nameText;
  Ref<Label> m_levelText;
  Ref<SceneObject> m_levelObject;
  Ref<Label> m_scoreText;
  Ref<RankIconPanel> m_rankIcon;
  Ref<SceneObject> m_localMark;

  Ref<PlayerSummaryData> m_summary;
  Ref<ScoreData> m_score;
  bool m_isLocal = false;
};

}  // namespace qorv
