// The card of a guild in the search, on the leaderboard, and at the top of GuildChatView. Shows whether the player can
// join. Joining itself is up to the listener:
//
//   card->del_JoinClicked.Add(this, &GuildSearchUI::OnJoinGuild);
//   card->UpdateView(guild);
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/view/Color32.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class AnimatorGraph;
class Button;
class GuildInfo;
class ImageSwapper;
class Label;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class Picture;
class QorvGuildInfo;
class QorvGuildLeaderboardEntry;
class ScoreData;
class Shadow;
enum class GuildRecruitmentStatus : int32_t;

class GuildInfoView final : public Component {
  QORV_TYPE(GuildInfoView, Component)
 public:
  using UIJoinGuildButtonClicked = Event<GuildInfoView&>;
  using UIViewGuildDetailsButtonClicked = Event<qorv::GuildInfo*>;

  static LogSubSystem& SubSys;

  GuildInfoView();
  ~GuildInfoView() override;

  UIJoinGuildButtonClicked del_JoinClicked;
  UIViewGuildDetailsButtonClicked del_ShowDetailsClicked;

  void UpdateView(Ref<QorvGuildInfo> a_guildInfo);
  // For leaderboards, which provide only name, rank and score.
  void UpdateView(const ScoreData& a_guildLeaderboardEntry, const std::string& a_bannerURL);
  void UpdateView(const QorvGuildLeaderboardEntry& a_guildLeaderboardEntry);
  void UpdateJoinButton();
  void UpdateDonations();
  void SetAlreadyRequestedJoin(bool a_requested);
  void SetJoiningGuild(bool a_joining);

  QorvGuildInfo* GuildInfo() const { return m_guildInfo.Get(); }  // may be null
  static int32_t TownLevel();                                     // level of the local player's town
  // Describes who can join the guild.
  static Ref<LocalizationText> TypeText(GuildRecruitmentStatus a_recruiting);

  // --- Buttons ---
  void OnJoinButtonClicked() { del_JoinClicked.Raise(*this); }
  void OnDisabledJoinButtonClicked();  // displays the reason
  void OnShowDetails();

  void OnStarted() override;

 private:
  void ShowStyle(const std::string& a_guildID);
  void ShowRank(int32_t a_rank);
  void HideRank();
  void ShowGuild();
  void LoadBanner();
  void SetBanner();
  void UpdateGuildTypeText();

  // Set by the .tree file.
  Ref<ImageSwapper> m_GuildBG;  // 0: other guilds, 1: the player's guild
  Ref<Picture> m_GuildRankBG;
  Ref<Label> m_GuildRankText;
  Ref<Shadow> m_GuildRankTextOutline;
  Ref<Picture> m_Icon;
  Ref<Label> m_NameText;
  Ref<Label> m_MemberCountText;
  Ref<LocalizedText> m_donationValueText;
  Ref<Label> m_DescriptionText;
  Ref<LocalizedText> m_eloText;
  Ref<Label> m_GuildTypeText;
  Ref<Button> m_JoinButton;
  Ref<Label> m_JoinButtonText;
  Ref<SceneObject> m_membersPanel;
  Ref<SceneObject> m_donationsPanel;
  Ref<Animator> m_joinButtonAnimator;
  Ref<AnimatorGraph> m_greenAnimator;  // for guilds that everybody can join
  Ref<AnimatorGraph> m_blueAnimator;   // for guilds that approve new members
  Ref<LocalizationText> m_JoinTextEntry;
  Ref<LocalizationText> m_ApplyTextEntry;
  Ref<LocalizationText> m_AppliedTextEntry;
  Ref<LocalizationText> m_ClosedTextEntry;
  Ref<LocalizationText> m_LevelTooLowTextEntry;  // with "{0}" for the required level
  Color32 m_GuildRankGoldColor{255, 190, 53};
  Color32 m_GuildRankSilverColor{190, 200, 212};
  Color32 m_GuildRankBronzeColor{214, 144, 92};
  Color32 m_GuildRankUnrankedColor{226, 205, 159};

  Ref<LocalizationText> m_AlreadyInGuildLT;
  Ref<LocalizationText> m_TownLevelTooLowLT;
  Ref<LocalizationText> m_GuildIsFullLT;
  Ref<LocalizationText> m_GuildIsClosedLT;
  Ref<LocalizationText> m_ApplicationSentLT;
  bool m_iconLoaded = false;
  bool m_alreadyRequestedJoin = false;
  bool m_joiningGuild = false;
  Ref<QorvGuildInfo> m_guildInfo;
};

}  // namespace qorv
