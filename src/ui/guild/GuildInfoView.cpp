/*
 * Fills a guild panel and drives its join button. Guild data comes in as a ready record, as a
 * leaderboard entry carrying the guild as JSON, or as a score row with a banner URL. Each of the
 * three replaces m_guildInfo, which the banner, join button, tooltip and details code then read.
 * The first two share ShowGuild, while the score row fills a shorter layout by itself. The join
 * button is recomputed from the guild, the local player and two request flags, and the banner may
 * arrive later through a callback.
 */
#include "ui/guild/GuildInfoView.h"

#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "services/friends/PlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/scores/ScoreData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(GuildInfoView) {
  QORV_FIELDS(m_GuildBG, m_GuildRankBG, m_GuildRankText, m_GuildRankTextOutline, m_Icon, m_NameText, m_MemberCountText,
              m_donationValueText, m_DescriptionText, m_eloText, m_GuildTypeText, m_JoinButton, m_JoinButtonText,
              m_membersPanel, m_donationsPanel, m_joinButtonAnimator, m_greenAnimator, m_blueAnimator, m_JoinTextEntry,
              m_ApplyTextEntry, m_AppliedTextEntry, m_ClosedTextEntry, m_LevelTooLowTextEntry, m_GuildRankGoldColor,
              m_GuildRankSilverColor, m_GuildRankBronzeColor, m_GuildRankUnrankedColor);
  QORV_METHODS(OnJoinButtonClicked, OnDisabledJoinButtonClicked, OnShowDetails);
}

static constexpr const char* NUM = LocSettings::GENERIC_NUMBER_MADLIB;

LogSubSystem& GuildInfoView::SubSys = LogSubSystem::Create("GuildInfoView", LogLevel::All);

static Ref<LocalizationText> Tip(const char* a_key) {
  return New<LocalizationText>("Guild", a_key);
}
GuildInfoView::GuildInfoView()
    : m_AlreadyInGuildLT(Tip("AlreadyInGuildTooltip")),
      m_TownLevelTooLowLT(Tip("TownLevelTooLowTooltip")),
      m_GuildIsFullLT(Tip("GuildIsFullTooltip")),
      m_GuildIsClosedLT(Tip("GuildIsClosedTooltip")),
      m_ApplicationSentLT(Tip("ApplicationSentTooltip")) {}
GuildInfoView::~GuildInfoView() = default;

// Without a current player the level is 0, so a guild with a minimum town level of 1 or more
// counts as out of reach.
int32_t GuildInfoView::TownLevel() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Town->XP->Level() : 0;
}

void GuildInfoView::OnStarted() {
  // A banner may already have been set before this runs, and m_iconLoaded keeps it from being
  // hidden again.
  if (!m_iconLoaded) UIUtils::SetActive(m_Icon, false);
}

// --- Content ---

void GuildInfoView::UpdateView(Ref<QorvGuildInfo> a_guildInfo) {
  m_guildInfo = std::move(a_guildInfo);
  // The view may have shown a ranked entry before, so its rank badge has to go.
  HideRank();
  ShowGuild();
}

void GuildInfoView::UpdateView(const QorvGuildLeaderboardEntry& a_guildLeaderboardEntry) {
  // Cleared first because the assignment below happens only if parsing succeeds. Otherwise the
  // previous guild would stay in place under the new entry's rank.
  m_guildInfo = nullptr;
  Guarded(this, "reading a guild of the leaderboard",
          [&] { m_guildInfo = FromJson<Ref<QorvGuildInfo>>(Json::Parse(a_guildLeaderboardEntry.GuildData)); });
  const int32_t rank = a_guildLeaderboardEntry.GuildRank;
  // Ranks 1 to 3 get white outlined digits on their medal colour. Rank 4, or a rank of 0, gets
  // plain black digits.
  const bool isOnPodium = rank >= 1 && rank <= 3;
  ShowRank(rank);
  if (m_GuildRankText) m_GuildRankText->SetColor(isOnPodium ? Color::White : Color{0, 0, 0, 1});
  UIUtils::SetEnabled(m_GuildRankTextOutline, isOnPodium);
  ShowGuild();
}

void GuildInfoView::ShowGuild() {
  ShowStyle(m_guildInfo ? m_guildInfo->GuildID : "");
  // A null guild still goes to UpdateJoinButton, because that is where the error message is
  // raised.
  if (!m_guildInfo) return UpdateJoinButton();
  LoadBanner();
  if (m_NameText) m_NameText->SetText(EscapeTags(m_guildInfo->Name));
  if (m_MemberCountText) {
    m_MemberCountText->SetText(Fill("{0}/{1}", m_guildInfo->MemberCount, GuildManager::MAX_GUILD_MEMBERS));
  }
  UpdateDonations();
  UIUtils::SetMadlibArgs(m_eloText, NUM, Value(static_cast<int64_t>(m_guildInfo->Score)), true);
  UpdateGuildTypeText();
  if (m_DescriptionText) m_DescriptionText->SetText(EscapeTags(m_guildInfo->Description));
  UpdateJoinButton();
}

// Does not go through ShowGuild: member count, donations and description are hidden rather than
// filled, and the join button is not recomputed. The created guild is used without a null check,
// so CreateQorvGuildInfo has to return one.
void GuildInfoView::UpdateView(const ScoreData& a_guildLeaderboardEntry, const std::string& a_bannerURL) {
  m_guildInfo = QorvGuildInfo::CreateQorvGuildInfo(a_guildLeaderboardEntry, a_bannerURL);
  ShowStyle(m_guildInfo->GuildID);
  ShowRank(a_guildLeaderboardEntry.rank());
  LoadBanner();
  if (m_NameText) {
    // If both labels have the same parent, aligns them on one line.
    if (m_eloText && m_eloText->Owner().Parent() == m_NameText->Owner().Parent()) {
      // Only the height is taken from the score label. A name at (10, 4, 0) beside a score at
      // height -6 moves to (10, -6, 0).
      const Vector3 at = m_NameText->Owner().LocalPosition();
      m_NameText->Owner().SetLocalPosition({at.x, m_eloText->Owner().LocalPosition().y, at.z});
    }
    m_NameText->SetText(EscapeTags(a_guildLeaderboardEntry.guildName()));
  }
  UIUtils::SetActive(m_membersPanel, false);
  UIUtils::SetActive(m_donationsPanel, false);
  UIUtils::SetMadlibArgs(m_eloText, NUM, Value(static_cast<int32_t>(a_guildLeaderboardEntry.value)), true);
  UIUtils::SetActive(m_DescriptionText, false);
}

void GuildInfoView::UpdateDonations() {
  if (m_guildInfo) UIUtils::SetMadlibArgs(m_donationValueText, NUM, Value(m_guildInfo->TotalTokenDonationCount), true);
}

void GuildInfoView::ShowStyle(const std::string& a_guildID) {
  const GuildManager* guilds = GuildManager::Instance();
  // An empty ID is never the player's own guild, so two empty IDs do not count as a match.
  const bool isOwn = guilds && !a_guildID.empty() && a_guildID == guilds->LocalPlayerGuildID();
  if (m_GuildBG) m_GuildBG->SetCurrentIndex(isOwn ? 1 : 0);
}
void GuildInfoView::HideRank() {
  UIUtils::SetActive(m_GuildRankBG, false);
  UIUtils::SetActive(m_GuildRankText, false);
}
// Sets the badge colour and number but not the digit colour, which the JSON leaderboard path sets
// itself after this call. Rank 2 gives silver, rank 4 the unranked colour.
void GuildInfoView::ShowRank(int32_t a_rank) {
  UIUtils::SetActive(m_GuildRankBG, true);
  UIUtils::SetActive(m_GuildRankText, true);
  if (m_GuildRankBG) {
    m_GuildRankBG->SetColor(Color(a_rank == 1   ? m_GuildRankGoldColor
                                  : a_rank == 2 ? m_GuildRankSilverColor
                                  : a_rank == 3 ? m_GuildRankBronzeColor
                                                : m_GuildRankUnrankedColor));
  }
  if (m_GuildRankText) m_GuildRankText->SetText(std::to_string(a_rank));
}

// Hides the previous guild's banner until the new one is loaded.
void GuildInfoView::LoadBanner() {
  // Needs a non-null m_guildInfo. An image already held by the guild is shown at once, without
  // hiding the icon first.
  if (m_guildInfo->BannerImage) return SetBanner();
  UIUtils::SetActive(m_Icon, false);
  m_guildInfo->LoadBannerImage([self = Ref(this), guild = m_guildInfo] {
    // The view can move from guild A to guild B while A's image is loading. Comparing the captured
    // guild with the current one makes A's late callback do nothing, so it cannot put its banner
    // on B.
    if (self && self->m_guildInfo == guild) self->SetBanner();
  });
}
void GuildInfoView::SetBanner() {
  // If loading ended without an image, the icon stays hidden as LoadBanner left it.
  if (!m_Icon || !m_guildInfo->BannerImage) return;
  m_Icon->SetSprite(SpriteHelpers::CreateSprite(m_guildInfo->BannerImage));
  m_Icon->Owner().SetActive(true);
  m_iconLoaded = true;
}

void GuildInfoView::UpdateGuildTypeText() {
  const Ref<LocalizationText> text = TypeText(m_guildInfo->Recruiting);
  if (m_GuildTypeText && text) m_GuildTypeText->SetText(text->Text());
}
Ref<LocalizationText> GuildInfoView::TypeText(GuildRecruitmentStatus a_recruiting) {
  switch (a_recruiting) {
    case GuildRecruitmentStatus::OPEN:
      return Tip("RecruitementStatusOpenDescription");
    case GuildRecruitmentStatus::INVITE:
      return Tip("RecruitementStatusRestrictedDescription");
    case GuildRecruitmentStatus::CLOSED:
      return Tip("RecruitementStatusCloseDescription");
  }
  // A status outside the three known ones has no text, and UpdateGuildTypeText then leaves the
  // label alone.
  return nullptr;
}

// --- Join button ---

void GuildInfoView::SetAlreadyRequestedJoin(bool a_requested) {
  // The exchange stores the new flag and returns the old one, so the button is refreshed only on a
  // real change. Repeating the same value with no guild set therefore does not open the error box
  // again.
  if (std::exchange(m_alreadyRequestedJoin, a_requested) != a_requested) UpdateJoinButton();
}
void GuildInfoView::SetJoiningGuild(bool a_joining) {
  if (std::exchange(m_joiningGuild, a_joining) != a_joining) UpdateJoinButton();
}

void GuildInfoView::UpdateJoinButton() {
  const GuildManager* guilds = GuildManager::Instance();
  if (!m_guildInfo) {
    const auto* rules = QorvGuildManager::Instance();
    if (rules) MessageBox::OK(rules->GetGuildConfig().DefaultGuildErrorMessage());
    return;
  }
  if (!m_JoinButton) return;
  // Switched off up front so that the early return for a low town level leaves the button
  // disabled.
  m_JoinButton->SetInteractive(false);
  const GuildRecruitmentStatus recruiting = m_guildInfo->Recruiting;
  const bool isClosed = recruiting == GuildRecruitmentStatus::CLOSED;
  // With town level 5 and a minimum of 10, an open guild shows the level caption filled with 10. A
  // closed guild skips this branch, since reaching the level would not help, and gets the closed
  // caption below.
  if (TownLevel() < m_guildInfo->MinTownLevel && !isClosed) {
    const std::string caption = m_LevelTooLowTextEntry ? m_LevelTooLowTextEntry->Text() : "";
    if (m_JoinButtonText) m_JoinButtonText->SetText(Fill(caption, m_guildInfo->MinTownLevel));
    return;
  }
  // Every condition must hold, including a guild manager being present. A pending request or a
  // join in progress disables the button even for an open guild.
  m_JoinButton->SetInteractive(guilds && !guilds->LocalPlayerIsGuildMember() && !m_alreadyRequestedJoin &&
                               !m_joiningGuild && !GuildManager::IsFull(*m_guildInfo) && !isClosed);
  if (!m_JoinButtonText) return;
  const bool isInvite = recruiting == GuildRecruitmentStatus::INVITE;
  const Ref<AnimatorGraph>& look = isInvite ? m_blueAnimator : m_greenAnimator;
  // An unknown status keeps the current animator graph and ends up with an empty caption, although
  // the choice below would fall through to the join text.
  const bool isKnown = isInvite || isClosed || recruiting == GuildRecruitmentStatus::OPEN;
  if (m_joinButtonAnimator && look && isKnown) m_joinButtonAnimator->SetGraph(look);
  // The applied caption exists only for invite guilds. An open guild with a pending request keeps
  // the join text on a disabled button.
  const Ref<LocalizationText>& caption = isClosed                 ? m_ClosedTextEntry
                                         : !isInvite              ? m_JoinTextEntry
                                         : m_alreadyRequestedJoin ? m_AppliedTextEntry
                                                                  : m_ApplyTextEntry;
  if (recruiting == GuildRecruitmentStatus::OPEN) {
    // A trigger stays set until a transition consumes it, so leftovers from earlier input are
    // cleared before they can play on the refreshed button.
    UIUtils::ResetTrigger(m_joinButtonAnimator, "Highlighted");
    UIUtils::ResetTrigger(m_joinButtonAnimator, "Pressed");
  }
  m_JoinButtonText->SetText(isKnown && caption ? caption->Text() : "");
}

void GuildInfoView::OnDisabledJoinButtonClicked() {
  const GuildManager* guilds = GuildManager::Instance();
  if (!m_guildInfo || !m_JoinButton) return;
  // The first matching reason wins, so the order decides what the player reads. A full guild with
  // minimum level 10, seen at town level 5, reports the level and not that it is full. A join
  // still in progress has no text of its own and shows nothing.
  const Ref<LocalizationText> why = m_guildInfo->Recruiting == GuildRecruitmentStatus::CLOSED ? m_GuildIsClosedLT
                                    : guilds && guilds->LocalPlayerIsGuildMember()            ? m_AlreadyInGuildLT
                                    : TownLevel() < m_guildInfo->MinTownLevel                 ? m_TownLevelTooLowLT
                                    : GuildManager::IsFull(*m_guildInfo)                      ? m_GuildIsFullLT
                                    : m_alreadyRequestedJoin                                  ? m_ApplicationSentLT
                                                                                              : nullptr;
  if (!why) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(why, &m_JoinButton->Owner(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void GuildInfoView::OnShowDetails() {
  // Listeners receive a plain pointer while the view holds the reference. One that needs the guild
  // after the call should take its own Ref.
  if (m_guildInfo) del_ShowDetailsClicked.Raise(m_guildInfo.Get());
}

}  // namespace qorv
