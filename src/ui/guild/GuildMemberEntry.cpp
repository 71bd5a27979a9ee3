#include "ui/guild/GuildMemberEntry.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/PlayerSummaryData.h"
#include "net/TimeUtility.h"
#include "services/chat/QorvChat.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/scores/ScoreData.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildScore.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE(GuildMemberEntry) {
  QORV_FIELDS(m_ClaimFocus, m_Icon, m_noIcon, m_TownLevelTitleText, m_TownLevelText, m_NameText, m_LastActivityLT,
              m_PvpRank, m_eloText, m_starIcon, m_GuildName, m_GuildIcon, m_GuildRankBG, m_guildRankText,
              m_MemberRoleText, m_InactiveMasterIconGO, m_donationTitleText, m_donationValueText,
              m_ReviewNeededNotification, m_guildSafeStarsContributedText, m_MainBG, m_IconBG, m_LevelPlate,
              m_LevelTextOtherColor, m_LevelTextPlayerColor, m_GuildNameOtherColor, m_GuildNamePlayerColor,
              m_MemberRoleOtherColor, m_MemberRolePlayerColor, m_GuildRankGoldColor, m_GuildRankSilverColor,
              m_GuildRankBronzeColor, m_GuildRankUnrankedColor, m_titleTextEffectPlayerColor,
              m_titleTextEffectOtherColor, m_titleTextfields);
  QORV_METHODS(OnShowDetails, OnApproveGuildMembershipButtonClicked, OnDenyGuildMembershipButtonClicked);
}

LogSubSystem& GuildMemberEntry::SubSys = LogSubSystem::Create("GuildMemberEntry", LogLevel::All);

GuildMemberEntry::GuildMemberEntry()
    : m_DenyMembershipErrorTitle(New<LocalizationText>("GuildError", "DenyMembershipErrorTitle")),
      m_ApproveMembershipErrorTitle(New<LocalizationText>("GuildError", "ApproveMembershipErrorTitle")),
      m_membershipRequestedText(New<LocalizationText>("Guild", "MembershipRequested")) {}
GuildMemberEntry::~GuildMemberEntry() = default;

Ref<GuildMemberEntry> GuildMemberEntry::Make(int32_t a_tid, const Ref<SceneObject>& a_parent) {
  Ref<GuildMemberEntry> row(AssetCacher::Get().InstantiateComponent<GuildMemberEntry>(a_tid, a_parent.Get()));
  if (row) row->Owner().SetActive(false);
  return row;
}

PlayerSummaryData* GuildMemberEntry::SummaryData() const {
  return m_summaryData.Get();
}
ScoreData* GuildMemberEntry::Score() const {
  return m_score.Get();
}

// --- Lifecycle ---

void GuildMemberEntry::OnStarted() {
  const bool isEmpty =
      !m_guildInfo && !m_memberInfo && !m_memberInviteInfo && !m_summaryData && !m_score && !m_IAuthUser;
  if (isEmpty) ClearView();
}
void GuildMemberEntry::OnEnabled() {
  if (m_ClaimFocus && InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
  if (!m_memberInfo && m_MemberRoleText) m_MemberRoleText->SetText("");
}
void GuildMemberEntry::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}
void GuildMemberEntry::CloseUI(bool a_force) {
  if (m_ClaimFocus || a_force) Owner().SetActive(false);
}

// --- Guild members and requests ---

static InterfaceRef<IAuthUser> AsAuthUser(const Ref<Object>& a_holder, IPlatformUserProfile* a_profile) {
  auto* user = dynamic_cast<IAuthUser*>(a_profile);
  return user ? InterfaceRef<IAuthUser>(a_holder, user) : nullptr;
}

// Keeps m_summaryData, so that cleared rows still have it.
void GuildMemberEntry::ClearData() {
  m_guildInfo = nullptr;
  m_memberInfo = nullptr;
  m_memberInviteInfo = nullptr;
  m_score = nullptr;
  m_IAuthUser = nullptr;
}

void GuildMemberEntry::UpdateView(Ref<QorvGuildMemberInfo> a_memberInfo, bool a_isPlayer, int32_t a_guildRanking,
                                  Ref<GuildInfo> a_guildInfo, GuildMemberRole /*a_localPlayerRole*/) {
  // Keeps the avatar if the row shows the same player, because lists are refreshed every minute.
  const bool isSame = a_memberInfo && m_memberInfo && a_memberInfo->PlayerID == m_memberInfo->PlayerID;
  const InterfaceRef<IAuthUser> user = isSame ? m_IAuthUser : nullptr;
  ClearData();
  m_IAuthUser = user;
  m_guildInfo = std::move(a_guildInfo);
  m_memberInfo = std::move(a_memberInfo);
  if (m_memberInfo) m_summaryData = m_memberInfo->SummaryData;
  m_isPlayer = a_isPlayer;
  SetupStyle(a_isPlayer);
  UpdateGuildAndPvPItems(a_guildRanking);

  if (m_TownLevelText) m_TownLevelText->SetText(m_memberInfo ? std::to_string(m_memberInfo->TownLevel) : "");
  if (m_NameText) m_NameText->SetText(m_memberInfo ? EscapeTags(m_memberInfo->PlayerHandle) : "");
  ShowActivity();
  UIUtils::SetActive(m_InactiveMasterIconGO, !a_isPlayer && CanBeUsurped());

  int64_t score = 0;
  UIUtils::SetActive(m_PvpRank, m_memberInfo != nullptr);
  if (m_PvpRank && m_memberInfo) {
    if (a_isPlayer) {
      m_PvpRank->InitAsLocalPlayer(true);
    } else {
      m_PvpRank->Init(m_memberInfo->PvPRank, m_memberInfo->RewardBand, -1);
    }
    score = GuildScore::Of(m_memberInfo->PvPELO, m_memberInfo->PvPRank);
  }
  ShowDonations(m_memberInfo ? m_memberInfo->TokenDonationCount : 0, m_memberInfo != nullptr);
  ShowScore(score);
  UIUtils::SetActive(m_ReviewNeededNotification, false);
  if (!isSame) SetSprite(nullptr);
  ShowAvatar();
}

void GuildMemberEntry::UpdateView(Ref<QorvGuildPendingJoinInfo> a_memberInviteInfo, int32_t a_guildRanking,
                                  GuildMemberRole /*a_localPlayerRole*/) {
  ClearData();
  m_summaryData = nullptr;
  m_memberInviteInfo = std::move(a_memberInviteInfo);
  m_isPlayer = false;
  SetupStyle(false);
  UpdateGuildAndPvPItems(a_guildRanking);
  UpdateGuildSafeStarContributionText(nullptr);
  const QorvGuildPendingJoinInfo* applicant = m_memberInviteInfo.Get();
  if (m_TownLevelText) m_TownLevelText->SetText(applicant ? std::to_string(applicant->TownLevel) : "");
  if (m_NameText) m_NameText->SetText(applicant ? EscapeTags(applicant->PlayerHandle) : "");
  ShowActivity();
  UIUtils::SetActive(m_InactiveMasterIconGO, false);
  ShowDonations(0, false);
  ShowScore(applicant ? GuildScore::Of(applicant->PvPELO, applicant->PvPRank) : 0);
  UIUtils::SetActive(m_ReviewNeededNotification, true);
  SetSprite(nullptr);
  GetIAuthUser();
}

void GuildMemberEntry::ClearView() {
  UpdateView(Ref<QorvGuildMemberInfo>(), false, -1, nullptr, GuildMemberRole::MEMBER);
}

// --- Scores ---

static std::string NameOf(const ScoreData& a_score) {
  if (a_score.user() && !a_score.user()->userName().empty()) return a_score.user()->userName();
  return a_score.playerHandle() ? a_score.playerHandle()->userName() : a_score.guildName();
}

void GuildMemberEntry::ShowScoreOf(const ScoreData& a_score) {
  if (m_NameText) m_NameText->SetText(EscapeTags(NameOf(a_score)));
  UIUtils::SetActive(m_LastActivityLT, false);
  UIUtils::SetActive(m_InactiveMasterIconGO, false);
  ShowDonations(0, false);
  ShowScore(GuildScore::Of(a_score.value));
  UIUtils::SetActive(m_ReviewNeededNotification, false);
}

void GuildMemberEntry::UpdateView(Ref<ScoreData> a_scoreData, bool a_isPlayer) {
  EnablePlayerDetailsButton(false);
  ClearData();
  m_summaryData = nullptr;
  m_score = std::move(a_scoreData);
  m_isPlayer = a_isPlayer;
  SetupStyle(a_isPlayer);
  SetSprite(nullptr);
  if (m_TownLevelText) UIUtils::SetActive(Ref(m_TownLevelText->Owner().Parent()), false);
  if (!m_score) return;
  m_IAuthUser = AsAuthUser(m_score, m_score->user());
  UpdateGuildAndPvPItems(m_score->rank());
  ShowScoreOf(*m_score);
}

void GuildMemberEntry::UpdateView(Ref<PlayerSummaryData> a_player, Ref<ScoreData> a_score, bool a_isPlayer,
                                  int32_t a_rankOverride) {
  ClearData();
  m_summaryData = std::move(a_player);
  m_score = std::move(a_score);
  m_isPlayer = a_isPlayer;
  SetupStyle(a_isPlayer);
  if (!m_score) return;
  m_IAuthUser = AsAuthUser(m_score, m_score->user());
  UpdateGuildAndPvPItems(a_rankOverride < 0 ? m_score->rank() : a_rankOverride);
  if (m_TownLevelText && m_summaryData) {
    UIUtils::SetActive(Ref(m_TownLevelText->Owner().Parent()), true);
    m_TownLevelText->SetText(std::to_string(m_summaryData->TownLevel));
  }
  ShowScoreOf(*m_score);
  UIUtils::SetActive(m_PvpRank, a_isPlayer || m_summaryData);
  if (m_PvpRank && a_isPlayer) {
    m_PvpRank->InitAsLocalPlayer(true);
  } else if (m_PvpRank && m_summaryData) {
    m_PvpRank->Init(m_summaryData->PvPRank, m_summaryData->RewardBand, m_summaryData->VictoryPoints);
  }
  if (m_summaryData) UpdateGuildInfo(m_summaryData->GuildID.value_or(""));
  SetSprite(nullptr);
  ShowAvatar();
  EnablePlayerDetailsButton(true);
  Owner().SetActive(true);
}

// --- Appearance ---

void GuildMemberEntry::SetupStyle(bool a_isPlayer) {
  const GuildManager* guilds = GuildManager::Instance();
  const bool isElsewhere = m_guildInfo && guilds && m_guildInfo->GuildID != guilds->LocalPlayerGuildID();
  if (m_MainBG) m_MainBG->SetCurrentIndex(a_isPlayer ? 1 : isElsewhere ? 2 : 0);
  if (m_IconBG) m_IconBG->SetCurrentIndex(a_isPlayer ? 1 : 0);
  if (m_LevelPlate) m_LevelPlate->SetCurrentIndex(a_isPlayer ? 1 : 0);
  const auto paint = [a_isPlayer](const Ref<Label>& a_text, Color32 a_player, Color32 a_other) {
    if (a_text) a_text->SetColor(Color(a_isPlayer ? a_player : a_other));
  };
  paint(m_GuildName, m_GuildNamePlayerColor, m_GuildNameOtherColor);
  paint(m_MemberRoleText, m_MemberRolePlayerColor, m_MemberRoleOtherColor);
  paint(m_TownLevelTitleText, m_LevelTextPlayerColor, m_LevelTextOtherColor);
  paint(m_TownLevelText, m_LevelTextPlayerColor, m_LevelTextOtherColor);
  const Color effect(a_isPlayer ? m_titleTextEffectPlayerColor : m_titleTextEffectOtherColor);
  for (const Ref<Label>& text : m_titleTextfields) {
    if (!text) continue;
    for (const Ref<Component>& part : text->Owner().Components()) {
      if (auto* line = As<Shadow>(part.Get())) line->SetColor(effect);
    }
  }
}

void GuildMemberEntry::ShowScore(int64_t a_score) {
  UIUtils::SetMadlibArgs(m_eloText, LocSettings::GENERIC_NUMBER_MADLIB, Value(a_score), true);
}
void GuildMemberEntry::ShowDonations(int32_t a_count, bool a_isShown) {
  UIUtils::SetMadlibArgs(m_donationValueText, LocSettings::GENERIC_NUMBER_MADLIB, Value(a_count), true);
  UIUtils::SetActive(m_donationValueText, a_isShown);
  UIUtils::SetActive(m_donationTitleText, a_isShown);
}

void GuildMemberEntry::ShowActivity() {
  int64_t last = m_memberInfo ? m_memberInfo->LastActivityTime : 0;
  if (m_memberInviteInfo) last = m_memberInviteInfo->LastActivityTime;
  const PlayerHandle* handle = m_IAuthUser ? m_IAuthUser->playerHandle() : nullptr;
  if (!m_memberInfo && !m_memberInviteInfo && !handle) return UIUtils::SetActive(m_LastActivityLT, false);
  DateTime seen = DateTime::FromUnixMilliseconds(static_cast<double>(last));
  if (handle) seen = std::max(seen, handle->lastActivityTime());
  SetLastActivity(TimeUtility::Server() - seen);
}
void GuildMemberEntry::SetLastActivity(TimeSpan a_lastActivity) {
  constexpr double c_longestDays = 14;
  const bool isShown = a_lastActivity.TotalDays() < c_longestDays;
  UIUtils::SetActive(m_LastActivityLT, isShown);
  if (!isShown) return;
  const std::string text = LocSettings::Current().FormatTimeSpanToActivityString(a_lastActivity);
  UIUtils::SetMadlibArgs(m_LastActivityLT, "TIME", Value(text), true);
}

void GuildMemberEntry::UpdateGuildSafeStarContributionText(const GuildSafe* a_guildSafe) {
  int32_t stars = 0;
  if (m_memberInviteInfo) {
    UIUtils::SetActive(m_starIcon, false);
  } else if (a_guildSafe) {
    UIUtils::SetActive(m_guildSafeStarsContributedText, true);
    UIUtils::SetActive(m_starIcon, true);
    if (m_memberInfo) stars = a_guildSafe->GetContribution(m_memberInfo->PlayerID);
  }
  UIUtils::SetMadlibArgs(m_guildSafeStarsContributedText, LocSettings::GENERIC_NUMBER_MADLIB, Value(stars), true);
}

void GuildMemberEntry::EnablePlayerDetailsButton(bool a_enabled) {
  if (m_MainBG) UIUtils::SetInteractive(Ref<Control>(m_MainBG->Owner().Get<Button>()), a_enabled);
}

// --- Guild and rank ---

void GuildMemberEntry::UpdateGuildAndPvPItems(int32_t a_guildRanking) {
  m_guildRanking = a_guildRanking;
  UIUtils::SetActive(m_PvpRank, false);
  UpdateGuildItems();
}

void GuildMemberEntry::UpdateGuildItems() {
  if (m_GuildName) m_GuildName->SetText(m_guildInfo ? EscapeTags(m_guildInfo->Name) : "");
  if (m_GuildIcon) {
    SetBanner(m_guildInfo && m_guildInfo->BannerImage ? SpriteHelpers::CreateSprite(m_guildInfo->BannerImage)
                                                      : nullptr);
    if (m_guildInfo && !m_guildInfo->BannerImage) {
      m_guildInfo->LoadBannerImage([self = Ref(this), guild = m_guildInfo] {
        if (self && self->m_guildInfo == guild) self->SetBanner(SpriteHelpers::CreateSprite(guild->BannerImage));
      });
    }
  }
  UIUtils::SetActive(m_GuildRankBG, !m_memberInviteInfo);  // applicants have no place
  if (m_GuildRankBG) {
    m_GuildRankBG->SetColor(Color(m_guildRanking == 1   ? m_GuildRankGoldColor
                                  : m_guildRanking == 2 ? m_GuildRankSilverColor
                                  : m_guildRanking == 3 ? m_GuildRankBronzeColor
                                                        : m_GuildRankUnrankedColor));
  }
  UIUtils::SetMadlibArgs(m_guildRankText, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_guildRanking), true);
  UpdateRoleText();
}
void GuildMemberEntry::SetBanner(const Ref<Sprite>& a_banner) {
  if (!m_GuildIcon) return;
  if (a_banner) m_GuildIcon->SetSprite(a_banner);
  UIUtils::SetActive(Ref(m_GuildIcon->Owner().Parent()), a_banner != nullptr);
}

void GuildMemberEntry::UpdateRoleText() {
  if (!m_MemberRoleText) return;
  const LocSettings& texts = LocSettings::Current();
  LocalizationText* const roles[] = {texts.MemberLT(), texts.OfficerLT(), texts.MasterLT()};
  const auto role = m_memberInfo ? static_cast<size_t>(m_memberInfo->Role) : std::size(roles);
  LocalizationText* text = m_memberInviteInfo        ? m_membershipRequestedText.Get()
                           : role < std::size(roles) ? roles[role]
                                                     : nullptr;
  m_MemberRoleText->SetText(text ? text->Text() : "");
}

void GuildMemberEntry::UpdateGuildInfo(const std::string& a_guildID) {
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds || !guilds->GuildServiceEnabled() || m_guildInfo || a_guildID.empty()) return UpdateGuildItems();
  const auto show = [self = Ref(this), score = m_score](QorvGuildInfo* a_guild) {
    // The row may show another player by now.
    if (!self || self->m_score != score) return;
    self->m_guildInfo = a_guild;
    self->UpdateGuildItems();
  };
  guilds->GetGuildByID(a_guildID, show, [show](const Ref<LocalizationText>&) { show(nullptr); });
}

bool GuildMemberEntry::CanBeUsurped() const {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !m_memberInfo || m_memberInfo->Role != GuildMemberRole::MASTER) return false;
  if (!m_guildInfo || m_guildInfo->GuildID != guilds->LocalPlayerGuildID()) return false;
  const int64_t away = TimeUtility::Server().ToUnixMilliseconds() - m_memberInfo->LastActivityTime;
  return static_cast<double>(away) >= guilds->GetGuildConfig().GuildMasterUsurpTimeInMillis();
}

// --- Avatar ---

std::string GuildMemberEntry::GetPlayerName() const {
  if (m_memberInfo) return m_memberInfo->PlayerHandle;
  if (m_memberInviteInfo) return m_memberInviteInfo->PlayerHandle;
  std::string name = m_score ? NameOf(*m_score) : "";
  if (name.empty() && m_IAuthUser && m_IAuthUser->playerHandle()) name = m_IAuthUser->playerHandle()->userName();
  return name;
}

void GuildMemberEntry::ShowAvatar() {
  if (m_isPlayer) {
    SetSprite(QorvUserManager::LocalPlayerAvatarSprite());
  } else {
    GetIAuthUser();
  }
}

void GuildMemberEntry::GetIAuthUser() {
  if (m_IAuthUser) return LoadAvatar();
  const std::string name = GetPlayerName();
  if (name.empty() || name == m_lookedUpName) return;
  m_lookedUpName = name;
  QorvUserManager::Get().FindUserByName(name, [self = Ref(this), name](const PlatformUsers& a_users) {
    if (!self) return;
    if (self->m_lookedUpName == name) self->m_lookedUpName.clear();
    if (self->m_isPlayer || self->m_IAuthUser || self->GetPlayerName() != name || a_users.empty()) return;
    self->m_IAuthUser = AsAuthUser(a_users.front().Holder(), a_users.front().Get());
    if (self->m_IAuthUser) self->LoadAvatar();
  });
}
void GuildMemberEntry::LoadAvatar() {
  ShowActivity();
  QorvUserManager::Get().LoadImage(*m_IAuthUser, [self = Ref(this), user = m_IAuthUser](Ref<Texture> a_image) {
    if (self && a_image && self->m_IAuthUser == user) self->SetSprite(SpriteHelpers::CreateSprite(a_image));
  });
}
void GuildMemberEntry::SetSprite(const Ref<Sprite>& a_sprite) {
  if (m_Icon && a_sprite) m_Icon->SetSprite(a_sprite);
  UIUtils::SetActive(m_Icon, a_sprite != nullptr);
  UIUtils::SetActive(m_noIcon, a_sprite == nullptr);
}

// --- Answering join requests ---

static void RefreshHub() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  GuildChatView* hub = canvas ? canvas->Owner().GetInChildren<GuildChatView>() : nullptr;
  if (hub) hub->UpdateMembershipRequestsCount();
}

void GuildMemberEntry::AnswerRequest(GuildMembershipAction a_action) {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !m_memberInviteInfo) return;
  const bool isAccepted = a_action == GuildMembershipAction::ACCEPT;
  const auto onDone = [self = Ref(this), isAccepted] {
    if (isAccepted && QorvGuildManager::Instance()) QorvGuildManager::Instance()->ForceGuildInfoUpdate();
    if (self) self->CallOnMemberRoleChanged(self->memberInfo(), isAccepted, GuildMemberRole::MEMBER);
    RefreshHub();
  };
  const Ref<LocalizationText> title = isAccepted ? m_ApproveMembershipErrorTitle : m_DenyMembershipErrorTitle;
  const auto onError = [self = Ref(this), isAccepted, title](const Ref<LocalizationText>& a_why) {
    QorvPlatformMessageBox::QorvOK(title, a_why);
    // The player may have joined another guild, so the lists must be updated after a failure, too.
    if (self && isAccepted) self->CallOnMemberRoleChanged(self->memberInfo(), false, GuildMemberRole::MEMBER);
  };
  guilds->UpdateMembershipRequest(guilds->LocalPlayerGuildID(), m_memberInviteInfo->PlayerID, a_action,
                                  GuildMemberRole::MEMBER, onDone, onError);
}

void GuildMemberEntry::CallOnMemberRoleChanged(GuildMemberInfo* a_memberInfo, bool a_sendChat,
                                               GuildMemberRole a_newRole) {
  const GuildManager* guilds = GuildManager::Instance();
  if (a_memberInfo && a_sendChat && guilds) {
    QorvChat::SendMemberPromotedMessage(guilds->GuildMemberChatChannel(), a_memberInfo->PlayerHandle, a_newRole);
  }
  OnMemberRoleChanged.Raise(a_memberInfo);
}

}  // namespace qorv
