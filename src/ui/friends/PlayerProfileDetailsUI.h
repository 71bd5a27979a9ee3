// The profile of a player: who he is, how he fights, his guild, and what one can do with him. Others open it by its
// template id, keep it, and fill it with what they know of the player; the rest it asks for. What is answered after it
// has been filled for another player is dropped.
//
// The bodies stand in PlayerProfileDetailsUI.cpp and, for the buttons, in PlayerProfileActions.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "services/guild/GuildInfo.h"
#include "services/login/LoginInterfaces.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class Label;
class LocalizedText;
class Picture;
class PlayerProfileTokenEntry;
class PlayerSummaryData;
class QorvGuildPendingJoinInfo;
class RankIconPanel;
class ScoreData;
class Sprite;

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

  void OnStarted() override;

 private:
  std::function<bool()> IfSame() const;  // whether the player is still the one of this moment

  void Begin(bool a_isPlayer, int32_t a_guildRanking, GuildMemberRole a_localPlayerRole);
  void ShowName(const std::string& a_name);
  void ShowLevel(int32_t a_level);
  void ShowScore(int64_t a_score);
  void ShowDonations(const QorvGuildMemberInfo* a_member);
  void ShowRank(int32_t a_rank, Enums::SURVIVALREWARDBAND a_band, int32_t a_victoryPoints);
  void UpdateLocalPlayerRank();
  void ShowIcon();
  void SetIcon(const Ref<Sprite>& a_sprite);
  void ShowOtherPlayerData(const PlayerSummaryData* a_summary);
  void ShowLoading();

  void LoadGuildDetails(const std::string& a_guildID);
  void LoadAdditionalDetails();
  void SetGuild(GuildInfo* a_guild);
  void UpdateGuildItems();
  void UpdateRoleText();

  // Called once, also when nobody was found.
  void GetIAuthUser(std::function<void()> a_callback);
  bool IsBlocked() const;
  void UpdateButtons();
  void UpdateAddFriendButton();
  bool CanBeUsurped() const;
  std::vector<Ref<Button>> Buttons() const;
  void SetRequestInFlight(bool a_isInFlight);
  void ShowProcessingScreen(bool a_isShown);

  void ChangeBlock(bool a_isBlocked);
  void SetRole(GuildMemberRole a_role);
  void UsurpGuildMaster(int32_t a_primaryAmount, int32_t a_secondaryAmount);
  void CallOnMemberRoleChanged(GuildMemberInfo* a_memberInfo, bool a_sendChat, GuildMemberRole a_newRole);

  // Set in the tree; each may be missing.
  Ref<Picture> m_Icon;
  Ref<Label> m_NameText;
  Ref<Label> m_TownLevelText;
  Ref<RankIconPanel> m_PvpRank;
  Ref<LocalizedText> m_eloText;
  Ref<SceneObject> m_playerMark;  // the player himself is shown
  Ref<SceneObject> m_pvpLoadingGO;
  Ref<LocalizedText> m_pvpWinsText;
  Ref<SceneObject> m_noLastVictoryGO;
  Ref<SceneObject> m_lastVictoryGO;
  Ref<Label> m_lastVictoryTownNameText;
  Ref<Label> m_lastVictoryTownLevelText;
  Ref<SceneObject> m_lastUnitsGO;
  Ref<SceneObject> m_armyGO;  // each with its heading
  Ref<SceneObject> m_towersGO;
  std::vector<Ref<PlayerProfileTokenEntry>> m_lastGoons;
  std::vector<Ref<PlayerProfileTokenEntry>> m_currentTowers;
  Ref<SceneObject> m_guildGO;  // he has one, or wants to join the player's
  Ref<Label> m_GuildName;
  Ref<Picture> m_GuildIcon;  // its parent is the frame
  Ref<Label> m_MemberRoleText;
  Ref<SceneObject> m_donationTitleText;
  Ref<LocalizedText> m_donationValueText;
  Ref<Button> m_BlockButton;
  Ref<Button> m_UnBlockButton;
  Ref<Button> m_ReportButton;
  Ref<Button> m_DenyGuildMembershipButton;
  Ref<Button> m_ApproveGuildMembershipButton;
  Ref<Button> m_RevokeGuildMembershipButton;
  Ref<Button> m_DemoteGuildRoleButton;
  Ref<Button> m_PromoteGuildRoleButton;
  Ref<Button> m_ReplaceMasterButton;
  Ref<Button> m_RemoveCloseFriendButton;
  Ref<Button> m_AddFriendButton;
  Ref<Button> m_VisitTownButton;
  Ref<SceneObject> m_processingScreen;

  // --- Of the view ---
  int32_t m_view = 0;
  Ref<GuildInfo> m_guildInfo;
  Ref<QorvGuildMemberInfo> m_memberInfo;
  Ref<QorvGuildPendingJoinInfo> m_memberInviteInfo;
  Ref<PlayerSummaryData> m_summary;
  Ref<ScoreData> m_score;
  InterfaceRef<IAuthUser> m_IAuthUser;  // once he is known
  bool m_isPlayer = false;
  GuildMemberRole m_localPlayerRole = GuildMemberRole::MEMBER;
  int32_t m_guildRanking = -1;
  bool m_openedFromFriendsPanel = false;
  bool m_requestInFlight = false;
  bool m_iAuthloadingInProgress = false;
  std::vector<std::function<void()>> m_onIAuthLoaded;
};

}  // namespace qorv
