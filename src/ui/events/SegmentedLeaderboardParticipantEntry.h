// A row of an event's leaderboard: a player's rank, picture, name, guild and points. Tapping it opens the player's
// profile.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class GuildInfo;
class IAuthUser;
class Picture;
class ScoreData;
class Sprite;
class Visual;

class SegmentedLeaderboardParticipantEntry final : public Component {
  QORV_TYPE(SegmentedLeaderboardParticipantEntry, Component)
 public:
  static constexpr const char* IS_PLAYER_PARAM = "bIsPlayer";

  SegmentedLeaderboardParticipantEntry();
  ~SegmentedLeaderboardParticipantEntry() override;

  void UpdateView(Ref<ScoreData> a_scoreData);  // null: an empty row
  bool isPlayer() const { return m_isPlayer; }
  int32_t score() const;  // the rank; -1 for an empty row
  void OnShowDetails();

  void OnEnabled() override;

 private:
  void SetEmpty();
  void ShowTexts();
  Routine WaitForUserCR();
  void ShowIcon();
  void LoadIcon(IAuthUser& a_user);
  void SetSprite(const Ref<Sprite>& a_sprite);
  void RequestGuild();
  void ShowGuild(const Ref<GuildInfo>& a_guild);
  void ShowBanner(const Ref<Sprite>& a_banner);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Picture> m_Icon;
  Ref<Visual> m_NameText;
  Ref<Visual> m_RankText;
  Ref<Visual> m_TicketCountText;  // the points
  Ref<Picture> m_GuildIcon;       // its parent is a frame, which is hidden if there is no banner
  Ref<Visual> m_GuildNameText;

  Ref<ScoreData> m_scoreData;
  Ref<GuildInfo> m_guild;
  bool m_isPlayer = false;
  RoutineHandle m_waitForUser;
};

}  // namespace qorv
