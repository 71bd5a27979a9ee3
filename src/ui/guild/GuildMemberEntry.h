// One player in a list: a member of a guild, somebody who would like to be one, or a score on a leaderboard. Lists make
// their rows once and fill them again and again.
//
//   row->del_ShowDetails.Add(this, &GuildMembersUI::ShowDetails);
//   row->UpdateView(member, isPlayer, place, guild, role);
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
  // A hidden one, behind the others below that object; may be none.
  static Ref<GuildMemberEntry> Make(int32_t a_tid, const Ref<SceneObject>& a_parent);

  Event<GuildMemberEntry&> del_ShowDetails;     // the player wants to know more
  Event<GuildMemberInfo*> OnMemberRoleChanged;  // somebody's wish to join was answered; none for a mere applicant

  // --- Whom it shows ---
  // A member; the place counts from 1. The guild may be none.
  void UpdateView(Ref<QorvGuildMemberInfo> a_memberInfo, bool a_isPlayer, int32_t a_guildRanking,
                  Ref<GuildInfo> a_guildInfo, GuildMemberRole a_localPlayerRole);
  // Somebody who asks to join, or was asked.
  void UpdateView(Ref<QorvGuildPendingJoinInfo> a_memberInviteInfo, int32_t a_guildRanking,
                  GuildMemberRole a_localPlayerRole);
  // A score, first alone and then with the player's summary. a_rankOverride: below 0 for the place that the score has.
  void UpdateView(Ref<ScoreData> a_scoreData, bool a_isPlayer);
  void UpdateView(Ref<PlayerSummaryData> a_player, Ref<ScoreData> a_score, bool a_isPlayer, int32_t a_rankOverride);
  void ClearView();
  // How many stars he has brought to the guild's safe; without a safe 0.
  void UpdateGuildSafeStarContributionText(const GuildSafe* a_guildSafe);

  QorvGuildMemberInfo* memberInfo() const { return m_memberInfo.Get(); }  // each may be none
  QorvGuildPendingJoinInfo* memberInviteInfo() const { return m_memberInviteInfo.Get(); }
  QorvGuildPendingJoinInfo* inviteInfo() const { return m_memberInviteInfo.Get(); }
  PlayerSummaryData* SummaryData() const;
  ScoreData* Score() const;
  bool IsPlayer() const { return m_isPlayer; }
  std::string GetPlayerName() const;

  bool CanBeUsurped() const;                      // a master of the player's guild who was away for too long
  void SetLastActivity(TimeSpan a_lastActivity);  // how long ago; after two weeks it is not told
  void EnablePlayerDetailsButton(bool a_enabled);
  void CloseUI(bool a_force) override;

  // --- Its buttons ---
  void OnShowDetails() { del_ShowDetails.Raise(*this); }
  void OnApproveGuildMembershipButtonClicked() { AnswerRequest(GuildMembershipAction::ACCEPT); }
  void OnDenyGuildMembershipButtonClicked() { AnswerRequest(GuildMembershipAction::REJECT); }

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Forget();
  void SetupStyle(bool a_isPlayer);
  void ShowScore(int64_t a_score);
  void ShowScoreOf(const ScoreData& a_score);
  void ShowDonations(int32_t a_count, bool a_isShown);
  void ShowActivity();  // as the guild and his profile know it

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

  // Set in the tree.
  bool m_ClaimFocus = true;
  Ref<Picture> m_Icon;
  Ref<SceneObject> m_noIcon;  // stands there until his picture has come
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
  Ref<ImageSwapper> m_MainBG;  // of a mate, the player himself, somebody from elsewhere
  Ref<ImageSwapper> m_IconBG;  // of others, the player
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
  std::string m_lookedUpName;  // of whom the services are being asked
  int32_t m_guildRanking = 0;
};

}  // namespace qorv
