// A row for one player: a guild member, a player who wants to join, or a score on a leaderboard. Lists create their
// rows once and call UpdateView again for each change.
//
//   row->del_ShowDetails.Add(this, &GuildMemberLeaderboardView::OnShowDetails);
//   row->UpdateView(member, isPlayer, rank, guild, role);
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "engine/view/Color32.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "services/guild/GuildInfo.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class GuildSafe;
class ImageSwapper;
class Label;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class Picture;
class PlayerSummaryData;
class RankIconPanel;
class ScoreData;
class Sprite;

class GuildMemberEntry final : public Component, public IQorvUIFocus {
  QORV_TYPE(GuildMemberEntry, Component)
 public:
  static LogSubSystem& SubSys;

  GuildMemberEntry();
  ~GuildMemberEntry() override;
  // Creates a hidden row as the last child of a_parent. Returns null if the template does not exist.
  static Ref<GuildMemberEntry> Make(int32_t a_tid, const Ref<SceneObject>& a_parent);

  Event<GuildMemberEntry&> del_ShowDetails;  // raised when the row is tapped
  // Raised after a join request was answered; null if the player is not a member.
  Event<GuildMemberInfo*> OnMemberRoleChanged;

  // --- Displayed player ---
  // Shows a guild member. a_guildRanking starts at 1. a_guildInfo may be null.
  void UpdateView(Ref<QorvGuildMemberInfo> a_memberInfo, bool a_isPlayer, int32_t a_guildRanking,
                  Ref<GuildInfo> a_guildInfo, GuildMemberRole a_localPlayerRole);
  // Shows a player who has requested to join or was invited.
  void UpdateView(Ref<QorvGuildPendingJoinInfo> a_memberInviteInfo, int32_t a_guildRanking,
                  GuildMemberRole a_localPlayerRole);
  // Shows a score, first without and later with the player's summary. If a_rankOverride is negative, the score's own
  // rank is used.
  void UpdateView(Ref<ScoreData> a_scoreData, bool a_isPlayer);
  void UpdateView(Ref<PlayerSummaryData> a_player, Ref<ScoreData> a_score, bool a_isPlayer, int32_t a_rankOverride);
  void ClearView();
  // Shows the number of stars that the player has added to the guild safe, or 0 if a_guildSafe is null.
  void UpdateGuildSafeStarContributionText(const GuildSafe* a_guildSafe);

  // Each returns null if the row shows other data.
  QorvGuildMemberInfo* memberInfo() const { return m_memberInfo.Get(); }
  QorvGuildPendingJoinInfo* memberInviteInfo() const { return m_memberInviteInfo.Get(); }
  QorvGuildPendingJoinInfo* inviteInfo() const { return m_memberInviteInfo.Get(); }
  PlayerSummaryData* SummaryData() const;
  ScoreData* Score() const;
  bool IsPlayer() const { return m_isPlayer; }
  std::string GetPlayerName() const;

  bool CanBeUsurped() const;                      // an inactive master of the local player's guild
  void SetLastActivity(TimeSpan a_lastActivity);  // time since the last activity; hidden after two weeks
  void EnablePlayerDetailsButton(bool a_enabled);
  void CloseUI(bool a_force) override;

  // --- Buttons ---
  void OnShowDetails() { del_ShowDetails.Raise(*this); }
  void OnApproveGuildMembershipButtonClicked() { AnswerRequest(GuildMembershipAction::ACCEPT); }
  void OnDenyGuildMembershipButtonClicked() { AnswerRequest(GuildMembershipAction::REJECT); }

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ClearData();
  void SetupStyle(bool a_isPlayer);
  void ShowScore(int64_t a_score);
  void ShowScoreOf(const ScoreData& a_score);
  void ShowDonations(int32_t a_count, bool a_isShown);
  void ShowActivity();  // uses the later time of guild data and user account

  void UpdateGuildAndPvPItems(int32_t a_guildRanking);
  void UpdateGuildItems();
  void UpdateGuildInfo(const std::string& a_guildID);
  void UpdateRoleText();

  void ShowAvatar();
  void GetIAuthUser();
  void LoadAvatar();
  void SetSprite(const Ref<Sprite>& a_sprite);
  void SetBanner(const Ref<Sprite>& a_banner);

  void AnswerRequest(GuildMembershipAction a_action);
  void CallOnMemberRoleChanged(GuildMemberInfo* a_memberInfo, bool a_sendChat, GuildMemberRole a_newRole);

  // Set by the .tree file.
  bool m_ClaimFocus = true;
  Ref<Picture> m_Icon;
  Ref<SceneObject> m_noIcon;  // visible until the avatar is loaded
  Ref<Label> m_TownLevelTitleText;
  Ref<Label> m_TownLevelText;
  Ref<Label> m_NameText;
  Ref<LocalizedText> m_LastActivityLT;
  Ref<RankIconPanel> m_PvpRank;
  Ref<LocalizedText> m_eloText;
  Ref<SceneObject> m_starIcon;
  Ref<Label> m_GuildName;
  Ref<Picture> m_GuildIcon;
  Ref<Picture> m_GuildRankBG;
  Ref<LocalizedText> m_guildRankText;
  Ref<Label> m_MemberRoleText;
  Ref<SceneObject> m_InactiveMasterIconGO;
  Ref<Label> m_donationTitleText;
  Ref<LocalizedText> m_donationValueText;
  Ref<SceneObject> m_ReviewNeededNotification;
  Ref<LocalizedText> m_guildSafeStarsContributedText;
  Ref<ImageSwapper> m_MainBG;  // 0: same guild, 1: local player, 2: another guild
  Ref<ImageSwapper> m_IconBG;  // 0: other players, 1: local player
  Ref<ImageSwapper> m_LevelPlate;
  Color32 m_LevelTextOtherColor{255, 255, 255};
  Color32 m_LevelTextPlayerColor{255, 255, 255};
  Color32 m_GuildNameOtherColor{128, 98, 63};
  Color32 m_GuildNamePlayerColor{128, 98, 63};
  Color32 m_MemberRoleOtherColor{128, 98, 63};
  Color32 m_MemberRolePlayerColor{128, 98, 63};
  Color32 m_GuildRankGoldColor{255, 190, 53};
  Color32 m_GuildRankSilverColor{190, 200, 212};
  Color32 m_GuildRankBronzeColor{214, 144, 92};
  Color32 m_GuildRankUnrankedColor{226, 205, 159};
  Color32 m_titleTextEffectPlayerColor{43, 29, 61};
  Color32 m_titleTextEffectOtherColor{43, 29, 61};
  std::vector<Ref<Label>> m_titleTextfields;
  Ref<LocalizationText> m_DenyMembershipErrorTitle;
  Ref<LocalizationText> m_ApproveMembershipErrorTitle;
  Ref<LocalizationText> m_membershipRequestedText;

  Ref<GuildInfo> m_guildInfo;
  Ref<QorvGuildMemberInfo> m_memberInfo;
  Ref<QorvGuildPendingJoinInfo> m_memberInviteInfo;
  Ref<PlayerSummaryData> m_summaryData;
  Ref<ScoreData> m_score;
  bool m_isPlayer = false;
  InterfaceRef<IAuthUser> m_IAuthUser;
  std::string m_lookedUpName;  // the name that is currently being searched
  int32_t m_guildRanking = 0;
};

}  // namespace qorv
