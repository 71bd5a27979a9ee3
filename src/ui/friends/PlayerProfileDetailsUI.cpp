// Part of PlayerProfileDetailsUI: the displayed data and the visibility of the buttons.
#include "ui/friends/PlayerProfileDetailsUI.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/PersistManager.h"
#include "net/TimeUtility.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/scores/ScoreData.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/PlayerProfileTokenEntry.h"
#include "ui/guild/GuildScore.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileDetailsUI) {
  QORV_FIELDS(m_Icon, m_NameText, m_TownLevelText, m_PvpRank, m_eloText, m_playerMark, m_pvpLoadingGO, m_pvpWinsText,
              m_noLastVictoryGO, m_lastVictoryGO, m_lastVictoryTownNameText, m_lastVictoryTownLevelText, m_lastUnitsGO,
              m_armyGO, m_towersGO, m_lastGoons, m_currentTowers, m_guildGO, m_GuildName, m_GuildIcon, m_MemberRoleText,
              m_donationTitleText, m_donationValueText, m_BlockButton, m_UnBlockButton, m_ReportButton,
              m_DenyGuildMembershipButton, m_ApproveGuildMembershipButton, m_RevokeGuildMembershipButton,
              m_DemoteGuildRoleButton, m_PromoteGuildRoleButton, m_ReplaceMasterButton, m_RemoveCloseFriendButton,
              m_AddFriendButton, m_VisitTownButton, m_processingScreen);
  QORV_METHODS(OnShowDetails, OnClose, OnAddFriendClicked, OnDisabledAddFriendClicked, OnBlockButtonClicked,
               OnUnBlockButtonClicked, OnReportButtonClicked, OnVisitTownButtonClicked, OnRemoveCloseFriendClicked,
               OnApproveGuildMembershipButtonClicked, OnDenyGuildMembershipButtonClicked,
               OnRevokeGuildMembershipButtonClicked, OnPromoteGuildRoleButtonClicked, OnDemoteGuildRoleButtonClicked,
               OnReplaceClicked);
}

using enum GuildMemberRole;
using Band = Enums::SURVIVALREWARDBAND;

static constexpr const char* NUM = LocSettings::GENERIC_NUMBER_MADLIB;

Event<> PlayerProfileDetailsUI::OnPvpRankUpdated;

PlayerProfileDetailsUI::PlayerProfileDetailsUI() = default;
PlayerProfileDetailsUI::~PlayerProfileDetailsUI() = default;

// Clears the profile if UpdateView has not been called yet: the opening screen may have to load the player first.
void PlayerProfileDetailsUI::OnStarted() {
  if (m_view != 0) return;
  ClearView();
  ShowLoading();
}
void PlayerProfileDetailsUI::OnShowDetails() {
  del_ShowDetails.Raise(this);
}
void PlayerProfileDetailsUI::OnClose() {
  BaseClose(true);
}
void PlayerProfileDetailsUI::PromoteCanvas(int32_t a_canvasSortingDepth) {
  Canvas::Raise(Owner(), a_canvasSortingDepth);
}

QorvGuildMemberInfo* PlayerProfileDetailsUI::memberInfo() const {
  return m_memberInfo.Get();
}
QorvGuildPendingJoinInfo* PlayerProfileDetailsUI::memberInviteInfo() const {
  return m_memberInviteInfo.Get();
}

static InterfaceRef<IAuthUser> AsAuthUser(IPlatformUserProfile* a_user) {
  auto* object = dynamic_cast<Object*>(a_user);
  return {Ref<Object>(object), dynamic_cast<IAuthUser*>(object)};
}
static std::string HandleName(const IAuthUser* a_user) {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  return handle ? handle->userName() : "";
}

std::string PlayerProfileDetailsUI::GetPlayerName() const {
  if (m_memberInfo) return m_memberInfo->PlayerHandle;
  if (m_memberInviteInfo) return m_memberInviteInfo->PlayerHandle;
  const std::string name = m_score ? HandleName(AsAuthUser(m_score->user()).Get()) : "";
  return name.empty() ? HandleName(m_IAuthUser.Get()) : name;
}

// --- Reset before each UpdateView ---

void PlayerProfileDetailsUI::Begin(bool a_isPlayer, int32_t a_guildRanking, GuildMemberRole a_localPlayerRole) {
  ++m_view;
  ShowProcessingScreen(false);
  m_guildInfo = nullptr;
  m_memberInfo = nullptr;
  m_memberInviteInfo = nullptr;
  m_summary = nullptr;
  m_score = nullptr;
  m_IAuthUser = nullptr;
  m_openedFromFriendsPanel = false;
  m_iAuthloadingInProgress = false;
  m_onIAuthLoaded.clear();
  m_isPlayer = a_isPlayer;
  m_guildRanking = a_guildRanking;
  m_localPlayerRole = a_localPlayerRole;
  UIUtils::SetActive(m_playerMark, a_isPlayer);
  UIUtils::SetActive(m_PvpRank, false);
  UIUtils::SetActive(m_Icon, false);
}
// GuildMembersUI calls UpdateView again after each update of the guild, also for the same member.
std::function<bool()> PlayerProfileDetailsUI::IfSame() const {
  return [self = Ref<const PlayerProfileDetailsUI>(this), view = m_view, id = MemberID()] {
    return self && (self->m_view == view || (!id.empty() && self->MemberID() == id));
  };
}
std::string PlayerProfileDetailsUI::MemberID() const {
  if (m_memberInfo) return m_memberInfo->PlayerID;
  return m_memberInviteInfo ? m_memberInviteInfo->PlayerID : "";
}

// --- UpdateView ---

void PlayerProfileDetailsUI::ClearView() {
  UpdateView(static_cast<QorvGuildMemberInfo*>(nullptr), false, -1, nullptr, MEMBER);
}

void PlayerProfileDetailsUI::UpdateView(QorvGuildMemberInfo* a_memberInfo, bool a_isPlayer, int32_t a_guildRanking,
                                        GuildInfo* a_guildInfo, GuildMemberRole a_localPlayerRole) {
  const Ref<QorvGuildMemberInfo> member = a_memberInfo;
  const Ref<GuildInfo> guild = a_guildInfo;
  Begin(a_isPlayer, a_guildRanking, a_localPlayerRole);
  m_guildInfo = guild;
  m_memberInfo = member;
  if (member) m_summary = member->SummaryData;
  UpdateGuildItems();
  ShowName(member ? member->PlayerHandle : "");
  if (m_TownLevelText) m_TownLevelText->SetText(member ? std::to_string(member->TownLevel) : "");
  if (member && a_isPlayer) UpdateLocalPlayerRank();
  if (member && !a_isPlayer) ShowRank(member->PvPRank, member->RewardBand, -1);
  ShowScore(m_PvpRank && member ? GuildScore::Of(member->PvPELO, member->PvPRank) : 0);
  ShowDonations(member.Get());
  if (member) {
    ShowLoading();
    GetIAuthUser([this] {
      ShowOtherPlayerData(m_summary.Get());
      if (m_IAuthUser) ShowIcon();
    });
  } else {
    ShowOtherPlayerData(nullptr);
  }
  UpdateButtons();
}

void PlayerProfileDetailsUI::UpdateView(QorvGuildPendingJoinInfo* a_memberInviteInfo, int32_t a_guildRanking,
                                        GuildMemberRole a_localPlayerRole) {
  const Ref<QorvGuildPendingJoinInfo> asking = a_memberInviteInfo;
  Begin(false, a_guildRanking, a_localPlayerRole);
  if (!asking) return ClearView();
  m_memberInviteInfo = asking;
  UpdateGuildItems();
  ShowLevel(asking->TownLevel);
  ShowName(asking->PlayerHandle);
  ShowScore(GuildScore::Of(asking->PvPELO, asking->PvPRank));
  ShowDonations(nullptr);
  ShowLoading();
  GetIAuthUser([this] {
    if (!m_IAuthUser) return ShowOtherPlayerData(nullptr);
    ShowIcon();
    PersistManager::Get().GetPlayerSummaryInfo(m_IAuthUser->id(),
                                               [this, isSame = IfSame()](const Ref<PlayerSummaryData>& a_summary) {
                                                 if (isSame()) ShowOtherPlayerData(a_summary.Get());
                                               });
  });
  UpdateButtons();
}

void PlayerProfileDetailsUI::UpdateView(PlayerSummaryData* a_player, ScoreData* a_score, bool a_isPlayer,
                                        int32_t a_rankOverride) {
  const Ref<PlayerSummaryData> summary = a_player;
  const Ref<ScoreData> score = a_score;
  if (!score) return ClearView();
  Begin(a_isPlayer, a_rankOverride < 0 ? score->rank() : a_rankOverride, MEMBER);
  m_summary = summary;
  m_score = score;
  m_IAuthUser = AsAuthUser(score->user());
  if (summary) LoadGuildDetails(summary->GuildID.value_or(""));
  ShowOtherPlayerData(summary.Get());
  UpdateGuildItems();
  if (summary) ShowLevel(summary->TownLevel);
  ShowName(HandleName(m_IAuthUser.Get()));
  ShowDonations(nullptr);
  ShowScore(GuildScore::Of(score->value));
  if (a_isPlayer) {
    UpdateLocalPlayerRank();
  } else if (summary) {
    ShowRank(summary->PvPRank, summary->RewardBand, summary->VictoryPoints);
  } else {
    UIUtils::SetActive(m_PvpRank, true);
  }
  ShowIcon();
  UpdateButtons();
  Owner().SetActive(true);
}

void PlayerProfileDetailsUI::UpdateView(ScoreData* a_scoreData, bool a_isPlayer) {
  const Ref<ScoreData> score = a_scoreData;
  if (!score) return ClearView();
  Begin(a_isPlayer, score->rank(), MEMBER);
  m_score = score;
  m_IAuthUser = AsAuthUser(score->user());
  UpdateGuildItems();
  ShowName(HandleName(m_IAuthUser.Get()));
  ShowDonations(nullptr);
  ShowScore(GuildScore::Of(score->value));
  if (m_TownLevelText) m_TownLevelText->Owner().Parent()->SetActive(false);
}

void PlayerProfileDetailsUI::UpdateView(IAuthUser& a_user, PlayerSummaryData* a_player, GuildInfo* a_guildInfo) {
  const InterfaceRef<IAuthUser> user = AsAuthUser(&a_user);
  const Ref<PlayerSummaryData> summary = a_player;
  const Ref<GuildInfo> guild = a_guildInfo;
  Begin(dynamic_cast<IAuthLocalUser*>(&a_user) != nullptr, -1, MEMBER);
  m_IAuthUser = user;
  m_guildInfo = guild;
  m_summary = summary;
  if (summary) LoadGuildDetails(summary->GuildID.value_or(""));
  ShowOtherPlayerData(summary.Get());
  UpdateGuildItems();
  if (summary) {
    ShowRank(summary->PvPRank, summary->RewardBand, -1);
    ShowLevel(summary->TownLevel);
    ShowScore(GuildScore::Of(summary->ELO, summary->PvPRank));
  }
  ShowName(user->userName());
  ShowDonations(nullptr);
  ShowIcon();
  UpdateButtons();
}

// a_player may be a few minutes old, so the summary is loaded again.
void PlayerProfileDetailsUI::UpdateView(PlayerSummaryData* a_player, IAuthUser& a_user, bool a_fromFriendsPanel) {
  const InterfaceRef<IAuthUser> user = AsAuthUser(&a_user);
  const Ref<PlayerSummaryData> summary = a_player;
  Begin(dynamic_cast<IAuthLocalUser*>(&a_user) != nullptr, -1, MEMBER);
  m_IAuthUser = user;
  m_summary = summary;
  m_openedFromFriendsPanel = a_fromFriendsPanel;
  if (summary) {
    LoadGuildDetails(summary->GuildID.value_or(""));
    ShowOtherPlayerData(summary.Get());
    ShowLevel(summary->TownLevel);
  } else {
    ShowLoading();
    if (m_TownLevelText) m_TownLevelText->SetText("");
  }
  UpdateGuildItems();
  ShowName(user->userName());
  ShowScore(summary ? GuildScore::Of(summary->ELO, summary->PvPRank) : 0);
  ShowDonations(nullptr);
  ShowIcon();
  UpdateButtons();
  PersistManager::Get().GetPlayerSummaryInfo(user->id(),
                                             [this, isSame = IfSame()](const Ref<PlayerSummaryData>& a_summary) {
                                               if (!isSame()) return;
                                               if (!a_summary && !m_summary) ShowOtherPlayerData(nullptr);
                                               if (!a_summary) return;
                                               const bool isFirst = !std::exchange(m_summary, a_summary);
                                               // The local player's first summary is incomplete.
                                               if (isFirst || m_isPlayer) {
                                                 ShowOtherPlayerData(a_summary.Get());
                                                 LoadGuildDetails(a_summary->GuildID.value_or(""));
                                               }
                                               ShowLevel(a_summary->TownLevel);
                                               ShowScore(GuildScore::Of(a_summary->ELO, a_summary->PvPRank));
                                               ShowRank(a_summary->PvPRank, a_summary->RewardBand, -1);
                                             });
  Owner().SetActive(true);
}

void PlayerProfileDetailsUI::SetAsPendingFriend() {
  UIUtils::SetActive(m_AddFriendButton, false);
}
void PlayerProfileDetailsUI::ShowRemoveCloseFriendButton() {
  UIUtils::SetActive(m_RemoveCloseFriendButton, true);
}

// --- Single fields ---

void PlayerProfileDetailsUI::ShowName(const std::string& a_name) {
  if (m_NameText) m_NameText->SetText(EscapeTags(a_name));
}
void PlayerProfileDetailsUI::ShowLevel(int32_t a_level) {
  if (!m_TownLevelText) return;
  m_TownLevelText->Owner().Parent()->SetActive(true);
  m_TownLevelText->SetText(std::to_string(a_level));
}
void PlayerProfileDetailsUI::ShowScore(int64_t a_score) {
  UIUtils::SetMadlibArgs(m_eloText, NUM, a_score, true);
}
void PlayerProfileDetailsUI::ShowDonations(const QorvGuildMemberInfo* a_member) {
  UIUtils::SetMadlibArgs(m_donationValueText, NUM, a_member ? a_member->TokenDonationCount : 0, true);
  UIUtils::SetActive(m_donationTitleText, a_member != nullptr);
}
void PlayerProfileDetailsUI::ShowRank(int32_t a_rank, Band a_band, int32_t a_victoryPoints) {
  UIUtils::SetActive(m_PvpRank, true);
  if (m_PvpRank) m_PvpRank->Init(a_rank, a_band, a_victoryPoints);
}
void PlayerProfileDetailsUI::UpdateLocalPlayerRank() {
  UIUtils::SetActive(m_PvpRank, true);
  OnPvpRankUpdated.Raise();
  if (m_PvpRank) m_PvpRank->InitAsLocalPlayer(true);
}

void PlayerProfileDetailsUI::SetIcon(const Ref<Sprite>& a_sprite) {
  if (m_Icon && a_sprite) m_Icon->SetSprite(a_sprite);
  UIUtils::SetActive(m_Icon, a_sprite != nullptr);
}
void PlayerProfileDetailsUI::ShowIcon() {
  if (m_isPlayer) return SetIcon(QorvUserManager::LocalPlayerAvatarSprite());
  GetIAuthUser([this] {
    if (!m_IAuthUser) return;
    QorvUserManager::Get().LoadImage(*m_IAuthUser, [this, isSame = IfSame()](const Ref<Texture>& a_picture) {
      if (isSame() && a_picture) SetIcon(SpriteHelpers::CreateSprite(a_picture));
    });
  });
}

// Shows as many tokens as there are entries.
template <class Find>
static void ShowTokens(const Ref<SceneObject>& a_group, const std::vector<Ref<PlayerProfileTokenEntry>>& a_entries,
                       const std::vector<int32_t>& a_ids, Find a_find) {
  UIUtils::SetActive(a_group, std::ranges::any_of(a_ids, [&](int32_t a_id) { return a_find(a_id) != nullptr; }));
  for (size_t i = 0; i < a_entries.size(); ++i) {
    const auto found = i < a_ids.size() ? a_find(a_ids[i]) : nullptr;
    UIUtils::SetActive(a_entries[i], found != nullptr);
    if (found && a_entries[i]) a_entries[i]->Init(found.Get());
  }
}

void PlayerProfileDetailsUI::ShowOtherPlayerData(const PlayerSummaryData* a_summary) {
  UIUtils::SetActive(m_pvpLoadingGO, false);
  const bool hasWon = a_summary && !a_summary->LastVictoryAgainstName.empty();
  UIUtils::SetActive(m_noLastVictoryGO, !hasWon);
  UIUtils::SetActive(m_lastVictoryGO, hasWon);
  UIUtils::SetActive(m_lastUnitsGO, a_summary != nullptr);
  UIUtils::SetMadlibArgs(m_pvpWinsText, NUM, a_summary ? a_summary->TotalWins : 0, true);
  if (!a_summary) return;
  if (hasWon && m_lastVictoryTownNameText) {
    m_lastVictoryTownNameText->SetText(EscapeTags(a_summary->LastVictoryAgainstName));
  }
  if (hasWon && m_lastVictoryTownLevelText) {
    m_lastVictoryTownLevelText->SetText(std::to_string(a_summary->LastVictoryAgainstLevel));
  }
  ShowTokens(m_armyGO, m_lastGoons, a_summary->LastPvPArmy,
             [](int32_t a_id) { return UnitManager::Get().FindUnit(a_id); });
  ShowTokens(m_towersGO, m_currentTowers, a_summary->CurrentTowers,
             [](int32_t a_id) { return BuildingManager::Get().FindTowerData(a_id); });
}

// --- Guild ---

void PlayerProfileDetailsUI::SetGuild(GuildInfo* a_guild) {
  if (a_guild) m_guildInfo = a_guild;
  UpdateGuildItems();
}
void PlayerProfileDetailsUI::LoadGuildDetails(const std::string& a_guildID) {
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds || m_guildInfo || a_guildID.empty()) return;
  const auto show = [this, isSame = IfSame()](QorvGuildInfo* a_guild) {
    if (isSame()) SetGuild(a_guild);
  };
  guilds->GetGuildByID(a_guildID, show, [show](const Ref<LocalizationText>&) { show(nullptr); });
}
void PlayerProfileDetailsUI::ShowLoading() {
  UIUtils::SetActive(m_noLastVictoryGO, false);
  UIUtils::SetActive(m_lastVictoryGO, false);
  UIUtils::SetActive(m_lastUnitsGO, false);
  UIUtils::SetActive(m_pvpLoadingGO, true);
  UIUtils::SetMadlibArgs(m_pvpWinsText, NUM, 0, true);
}
void PlayerProfileDetailsUI::LoadAdditionalDetails() {
  GuildManager* guilds = GuildManager::Instance();
  const bool isAsked = m_summary && m_summary->GuildID;  // LoadGuildDetails loads the guild by its id
  if (!guilds || !guilds->GuildServiceEnabled() || m_guildInfo || isAsked) return;
  const auto show = [this, isSame = IfSame()](QorvGuildInfo* a_guild) {
    if (isSame()) SetGuild(a_guild);
  };
  guilds->GetOtherPlayersGuild(m_IAuthUser->id(), show, [show](const Ref<LocalizationText>&) { show(nullptr); });
}

void PlayerProfileDetailsUI::UpdateGuildItems() {
  UIUtils::SetActive(m_guildGO, m_guildInfo || m_memberInfo || m_memberInviteInfo);
  if (m_GuildName) m_GuildName->SetText(m_guildInfo ? EscapeTags(m_guildInfo->Name) : "");
  UIUtils::SetActive(m_GuildName, m_guildInfo != nullptr);
  UpdateRoleText();
  SceneObject* frame = m_GuildIcon ? m_GuildIcon->Owner().Parent() : nullptr;
  if (!frame) return;
  const Ref<Texture> banner = m_guildInfo ? m_guildInfo->BannerImage : nullptr;
  if (banner) m_GuildIcon->SetSprite(SpriteHelpers::CreateSprite(banner));
  frame->SetActive(banner != nullptr);
  if (banner || !m_guildInfo) return;
  m_guildInfo->LoadBannerImage([this, isSame = IfSame()] {
    if (isSame() && m_guildInfo && m_guildInfo->BannerImage) UpdateGuildItems();
  });
}
void PlayerProfileDetailsUI::UpdateRoleText() {
  if (!m_MemberRoleText) return;
  const LocSettings& texts = LocSettings::Current();
  Ref<LocalizationText> role;
  if (m_memberInviteInfo) {
    role = New<LocalizationText>("Guild", "MembershipRequested");
  } else if (m_memberInfo) {
    role = m_memberInfo->Role == MASTER    ? texts.MasterLT()
           : m_memberInfo->Role == OFFICER ? texts.OfficerLT()
                                           : texts.MemberLT();
  }
  m_MemberRoleText->SetText(role ? role->Text() : "");
  UIUtils::SetActive(m_MemberRoleText, role != nullptr);
}

// --- User account ---

void PlayerProfileDetailsUI::GetIAuthUser(std::function<void()> a_callback) {
  if (m_IAuthUser) return a_callback();
  m_onIAuthLoaded.push_back(std::move(a_callback));
  if (std::exchange(m_iAuthloadingInProgress, true)) return;
  QorvUserManager::Get().FindUserByName(GetPlayerName(), [this, isSame = IfSame()](const PlatformUsers& a_users) {
    if (!isSame()) return;
    m_iAuthloadingInProgress = false;
    if (!a_users.empty()) m_IAuthUser = AsAuthUser(a_users.front().Get());
    if (m_IAuthUser) LoadAdditionalDetails();
    for (const auto& callback : std::exchange(m_onIAuthLoaded, {})) callback();
    if (m_IAuthUser) UpdateButtons();
  });
}

// --- Visibility of the buttons ---

bool PlayerProfileDetailsUI::IsBlocked() const {
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  return player && player->HasBlockedUser(m_IAuthUser.Get());
}
bool PlayerProfileDetailsUI::CanBeUsurped() const {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !m_memberInfo || m_memberInfo->Role != MASTER) return false;
  if (!m_guildInfo || m_guildInfo->GuildID != guilds->LocalPlayerGuildID()) return false;
  const int64_t away = TimeUtility::Server().ToUnixMilliseconds() - m_memberInfo->LastActivityTime;
  return static_cast<double>(away) >= guilds->GetGuildConfig().GuildMasterUsurpTimeInMillis();
}

void PlayerProfileDetailsUI::UpdateButtons() {
  const bool isBlocked = IsBlocked();
  const bool isAsking = m_memberInviteInfo != nullptr;
  const bool isMaster = m_localPlayerRole == MASTER;
  const bool canJudge = isAsking && m_localPlayerRole != MEMBER;
  const bool isOther = !m_isPlayer && !GetPlayerName().empty();
  const bool isPlain = m_memberInfo && m_memberInfo->Role == MEMBER;
  const bool canLead = isOther && (isMaster ? !canJudge : m_localPlayerRole == OFFICER && isPlain);
  UIUtils::SetActive(m_BlockButton, isOther && !isAsking && !isBlocked);
  UIUtils::SetActive(m_UnBlockButton, isOther && isBlocked);
  UIUtils::SetActive(m_ReportButton, false);
  UIUtils::SetActive(m_ApproveGuildMembershipButton, canJudge);
  UIUtils::SetActive(m_DenyGuildMembershipButton, canJudge);
  UIUtils::SetActive(m_RevokeGuildMembershipButton, canLead);
  UIUtils::SetActive(m_PromoteGuildRoleButton, canLead);
  UIUtils::SetActive(m_DemoteGuildRoleButton, canLead && isMaster && m_memberInfo && !isPlain);
  UIUtils::SetActive(m_ReplaceMasterButton, isOther && !isMaster && CanBeUsurped());
  UIUtils::SetActive(m_RemoveCloseFriendButton, false);
  UpdateAddFriendButton();
  const bool isStranger = m_AddFriendButton && m_AddFriendButton->Owner().Active();
  UIUtils::SetActive(m_VisitTownButton, isOther && !isAsking && !isBlocked && !isStranger);
}
void PlayerProfileDetailsUI::UpdateAddFriendButton() {
  const PlayerHandle* handle = m_IAuthUser ? m_IAuthUser->playerHandle() : nullptr;
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  const bool isShown = !m_isPlayer && !m_memberInviteInfo && !IsBlocked() && handle && !handle->isFriend();
  UIUtils::SetActive(m_AddFriendButton, isShown);
  if (!isShown) return;
  const bool isAsked = player && player->HasPendingFriend(m_IAuthUser.Get());
  UIUtils::SetInteractive(m_AddFriendButton, QorvFriendManager::CanAddMoreFriends() && !isAsked && !m_requestInFlight);
}

std::vector<Ref<Button>> PlayerProfileDetailsUI::Buttons() const {
  return {m_BlockButton,
          m_UnBlockButton,
          m_ReportButton,
          m_DenyGuildMembershipButton,
          m_ApproveGuildMembershipButton,
          m_RevokeGuildMembershipButton,
          m_DemoteGuildRoleButton,
          m_PromoteGuildRoleButton,
          m_ReplaceMasterButton,
          m_RemoveCloseFriendButton,
          m_AddFriendButton,
          m_VisitTownButton};
}
void PlayerProfileDetailsUI::SetRequestInFlight(bool a_isInFlight) {
  if (std::exchange(m_requestInFlight, a_isInFlight) == a_isInFlight) return;
  for (const Ref<Button>& button : Buttons()) UIUtils::SetInteractive(button, !a_isInFlight);
}
void PlayerProfileDetailsUI::ShowProcessingScreen(bool a_isShown) {
  SetRequestInFlight(a_isShown);
  UIUtils::SetActive(m_processingScreen, a_isShown);
}

}  // namespace qorv
