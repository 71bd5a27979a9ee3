// The profile of a player: name, rank, recent battles, guild, and actions such as adding, blocking or promoting.
// Screens open it by its template id, keep the instance, and call UpdateView with the data that they have. The profile
// requests the rest, and ignores responses that arrive after it has switched to another player.
//
// Implemented in PlayerProfileDetailsUI.cpp and, for the buttons, in PlayerProfileActions.cpp.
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

  static Event<> OnPvpRankUpdated;  // raised before the local player's rank is displayed
  Event<PlayerProfileDetailsUI*> del_ShowDetails;
  Event<const std::string&> del_OnMemberRemoved;  // argument: player id
  // Null after a join request was answered or the guild master was replaced.
  Event<GuildMemberInfo*> OnMemberRoleChanged;
  Event<> del_OnMasterRoleReleased;
  Event<> del_OnTownVisited;
  Event<> del_OnRemoveClicked;  // the button for removing a close friend
  Event<IAuthUser&> del_OnFriendAdded;

  // --- Displayed player ---
  QorvGuildMemberInfo* memberInfo() const;  // each returns null if the profile was opened with other data
  QorvGuildPendingJoinInfo* memberInviteInfo() const;
  // Shows a guild member. Null clears the profile. a_localPlayerRole is the local player's role in the same guild.
  void UpdateView(QorvGuildMemberInfo* a_memberInfo, bool a_isPlayer, int32_t a_guildRanking, GuildInfo* a_guildInfo,
                  GuildMemberRole a_localPlayerRole);
  // Shows a player who has requested to join the guild or was invited.
  void UpdateView(QorvGuildPendingJoinInfo* a_memberInviteInfo, int32_t a_guildRanking,
                  GuildMemberRole a_localPlayerRole);
  // Shows a player of a leaderboard. If a_rankOverride is negative, the rank of a_score is used.
  void UpdateView(PlayerSummaryData* a_player, ScoreData* a_score, bool a_isPlayer, int32_t a_rankOverride);
  void UpdateView(ScoreData* a_scoreData, bool a_isPlayer);
  void UpdateView(IAuthUser& a_user, PlayerSummaryData* a_player, GuildInfo* a_guildInfo);
  void UpdateView(PlayerSummaryData* a_player, IAuthUser& a_user, bool a_fromFriendsPanel);
  void ClearView();
  // Call these after UpdateView(PlayerSummaryData*, IAuthUser&, bool):
  void SetAsPendingFriend();
  void ShowRemoveCloseFriendButton();

  void PromoteCanvas(int32_t a_canvasSortingDepth);  // draws the profile above the screen that opened it
  std::string GetPlayerName() const;
  void OnShowDetails();
  void OnClose();

  // --- Buttons ---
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
  // Returns a function that checks that the profile is open and still shows the current player.
  std::function<bool()> IfSame() const;
  std::string MemberID() const;  // empty unless the profile shows a guild member or somebody who wants to join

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

  // Loads m_IAuthUser if necessary. Calls back once, even if the player was not found, but not if the profile has
  // switched to another player.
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

  // Set by the .tree file. Each may be null.
  Ref<Picture> m_Icon;
  Ref<Label> m_NameText;
  Ref<Label> m_TownLevelText;
  Ref<RankIconPanel> m_PvpRank;
  Ref<LocalizedText> m_eloText;
  Ref<SceneObject> m_playerMark;  // visible if the profile shows the local player
  Ref<SceneObject> m_pvpLoadingGO;
  Ref<LocalizedText> m_pvpWinsText;
  Ref<SceneObject> m_noLastVictoryGO;
  Ref<SceneObject> m_lastVictoryGO;
  Ref<Label> m_lastVictoryTownNameText;
  Ref<Label> m_lastVictoryTownLevelText;
  Ref<SceneObject> m_lastUnitsGO;
  Ref<SceneObject> m_armyGO;  // m_armyGO and m_towersGO contain a heading and the tokens
  Ref<SceneObject> m_towersGO;
  std::vector<Ref<PlayerProfileTokenEntry>> m_lastGoons;
  std::vector<Ref<PlayerProfileTokenEntry>> m_currentTowers;
  Ref<SceneObject> m_guildGO;  // visible for guild members and players who have requested to join
  Ref<Label> m_GuildName;
  Ref<Picture> m_GuildIcon;  // its parent object is the frame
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

  // --- State of the current view ---
  int32_t m_view = 0;
  Ref<GuildInfo> m_guildInfo;
  Ref<QorvGuildMemberInfo> m_memberInfo;
  Ref<QorvGuildPendingJoinInfo> m_memberInviteInfo;
  Ref<PlayerSummaryData> m_summary;
  Ref<ScoreData> m_score;
  InterfaceRef<IAuthUser> m_IAuthUser;  // null until the player is found
  bool m_isPlayer = false;
  GuildMemberRole m_localPlayerRole = GuildMemberRole::MEMBER;
  int32_t m_guildRanking = -1;
  bool m_openedFromFriendsPanel = false;
  bool m_requestInFlight = false;
  bool m_iAuthloadingInProgress = false;
  std::vector<std::function<void()>> m_onIAuthLoaded;
};

}  // namespace qorv
