// The profile of a player: name, rank, guild, and what one can do with him.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class IAuthUser;
class PlayerSummaryData;
class QorvGuildMemberInfo;
class ScoreData;

class PlayerProfileDetailsUI final : public Component {
  QORV_TYPE(PlayerProfileDetailsUI, Component)
 public:
  static Event<> OnPvpRankUpdated;
  Event<> OnTownVisited;

  void PromoteCanvas(int32_t a_depth);
  void UpdateView(IAuthUser& a_user, PlayerSummaryData* a_summary, QorvGuildMemberInfo* a_memberInfo);
  // Somebody on a leaderboard. a_rankOverride: below 0 for the rank of the score.
  void UpdateView(PlayerSummaryData* a_summary, ScoreData* a_score, bool a_isLocal, int32_t a_rankOverride);
};

}  // namespace qorv
