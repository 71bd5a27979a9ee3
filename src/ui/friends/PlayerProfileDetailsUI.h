// The profile of a player: who he is, how he fights, his guild, and what one can do with him. Others open it by its
// template id, keep it, and fill it with what they know of the player; the rest it asks for.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/events/Event.h"
#include "services/guild/GuildInfo.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class IAuthUser;
class PlayerSummaryData;
class QorvGuildPendingJoinInfo;
class ScoreData;

class PlayerProfileDetailsUI final : public QorvBaseUI {
  QORV_TYPE(PlayerProfileDetailsUI, QorvBaseUI)
 public:
  PlayerProfileDetailsUI();
  ~PlayerProfileDetailsUI() override;

  static Event<> OnPvpRankUpdated;  // the player's own rank is shown
  Event<PlayerProfileDetailsUI*> del_ShowDetails;
  Event<const std::string&> del_OnMemberRemoved;  // by his player id
  Event<GuildMemberInfo*> OnMemberRoleChanged;    // none: a request, or the master
  Event<> del_OnMasterRoleReleased;
  Event<> del_OnTownVisited;
  Event<> del_OnRemoveClicked;  // a close friend
  Event<IAuthUser&> del_OnFriendAdded;

  // --- Whom it shows ---
  QorvGuildMemberInfo* memberInfo() const;  // each may be none
  QorvGuildPendingJoinInfo* memberInviteInfo() const;
  // A member of a guild; none clears the panel. The role is that of the local player in that guild.
  void UpdateView(QorvGuildMemberInfo* a_memberInfo, bool a_isPlayer, int32_t a_guildRanking, GuildInfo* a_guildInfo,
                  GuildMemberRole a_localPlayerRole);
  // Somebody who asks to join, or was asked.
  void UpdateView(QorvGuildPendingJoinInfo* a_memberInviteInfo, int32_t a_guildRanking,
                  GuildMemberRole a_localPlayerRole);
  // Somebody on a leaderboard. a_rankOverride: below 0 for the rank of the score.
  void UpdateView(PlayerSummaryData* a_player, ScoreData* a_score, bool a_isPlayer, int32_t a_rankOverride);
  void UpdateView(ScoreData* a_scoreData, bool a_isPlayer);
  void UpdateView(IAuthUser& a_user, PlayerSummaryData* a_player, GuildInfo* a_guildInfo);
  void UpdateView(PlayerSummaryData* a_player, IAuthUser& a_user, bool a_fromFriendsPanel);
  void ClearView();
  // After the last form:
  void SetAsPendingFriend();
  void ShowRemoveCloseFriendButton();

  void PromoteCanvas(int32_t a_canvasSortingDepth);  // above the screen that opened it
  std::string GetPlayerName() const;
  void OnShowDetails();
  void OnClose();

  // --- What one can do with him ---
  void OnAddFriendClicked();
  void OnDisabledAddFriendClicked();
  void OnBlockButtonClicked();
  void OnUnBlockButtonClicked();
  void OnReportButtonClicked();
  void OnVisitTownButtonClicked();
  void OnRemoveCloseFriendClicked();
  void OnApproveGuildMembershipButtonClicked();
  void OnDenyGuildMembershipButtonClicked();
  void OnRevokeGuildMembershipButtonClicked();
  void OnPromoteGuildRoleButtonClicked();
  void OnDemoteGuildRoleButtonClicked();
  void OnReplaceClicked();
};

}  // namespace qorv
