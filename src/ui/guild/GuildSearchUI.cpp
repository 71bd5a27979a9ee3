#include "ui/guild/GuildSearchUI.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/guild/GuildConfig.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildCreateEditUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberLeaderboardView.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(GuildSearchUI) {
  QORV_FIELDS(m_guildsTabTitleText, m_friendsTabTitleText, m_mailboxTabTitleText, m_listAttachObj,
              m_noGuildsFoundPrompt, m_noGuildsFoundText, m_waitingSign, m_guildMemberLeaderboardView, m_searchInput,
              m_createButton, m_MailboxNotification, m_friendsNotif, m_needToBeHigherLevelLT, m_GuildListRecordViewTID,
              m_createGuildDetailsTID, m_initOnStart, m_openSafeGO);
  QORV_METHODS(GetNextBrowsePage, OnSearchClicked, OnRefreshSearchClicked, OnClearSearchClicked, OnCreateButton,
               OnDisabledCreateButton, OnFriendsPanelButton, OnMailboxPanelButton, CloseButtonClicked);
}

GuildSearchUI::GuildSearchUI()
    : m_friendsTabTitleLT(New<LocalizationText>("PlayerInfo", "Friends")),
      m_mailboxTabTitleLT(New<LocalizationText>("PlayerInfo", "Inbox")),
      m_GuildApplicationSentTitleLT(New<LocalizationText>("Guild", "GuildApplicationSentTitle")) {}
GuildSearchUI::~GuildSearchUI() = default;

static bool IsMember() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return guilds && guilds->LocalPlayerIsGuildMember();
}

// --- Opening and closing ---

void GuildSearchUI::OnStarted() {
  if (m_initOnStart) Init();
}
void GuildSearchUI::OnCreated() {
  QorvGuildManager::OnGuildInfoUpdated.AddWhileRunning(this, &GuildSearchUI::OnGuildInfoUpdated);
  QorvGuildManager::OnGuildInfoRetrieved.AddWhileRunning(this, &GuildSearchUI::OnGuildInfoUpdated);
}
void GuildSearchUI::OnEnabled() {
  QorvBaseUI::OnEnabled();
  Init();
}
void GuildSearchUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  OnFirstGuildResponse();  // don't open GuildChatView after the player has closed this screen
}

// Updates the buttons if the player has joined or left a guild. LocalGuildInfo() still returns the previous guild
// during OnGuildInfoUpdated, so wait one frame.
void GuildSearchUI::OnGuildInfoUpdated() {
  Start(FollowGuildCR());
}
Routine GuildSearchUI::FollowGuildCR() {
  const bool wasMember = m_isMember;
  co_await NextFrame();
  if (wasMember == IsMember()) co_return;
  UpdateUI();
  // If the player has created the guild, GuildCreateEditUI opens GuildChatView itself.
  const Ref<GuildCreateEditUI> page(Owner().GetInChildren<GuildCreateEditUI>());
  const auto isOpen = [&page] { return static_cast<bool>(page); };
  co_await While(isOpen);
  if (IsMember() && IsAlive()) OnFirstGuildUpdate();
}

void GuildSearchUI::Init() {
  if (std::exchange(initTriggered, true)) return;
  m_scrollRect = Owner().GetInChildren<ScrollView>(true);
  UIUtils::SetText(m_friendsTabTitleText, m_friendsTabTitleLT);
  UIUtils::SetText(m_mailboxTabTitleText, m_mailboxTabTitleLT);
  UIUtils::SetActive(m_MailboxNotification, MailboxPanel::HasActions());
  UIUtils::SetActive(m_friendsNotif, FriendsUI::HasActions());
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds) return;
  const int32_t needed = guilds->GetGuildConfig().CreateGuildMinPlayerLevel();
  UIUtils::SetInteractive(m_createButton, GuildInfoView::TownLevel() >= needed);
  if (m_searchInput) m_searchInput->AddValidator(InputFieldValidator::Get());
  GetNextBrowsePage();
}

void GuildSearchUI::PlayRevealAnim(bool a_play) {
  if (a_play) UIUtils::SetTrigger(m_baseAnimator, "tShow");
}
void GuildSearchUI::CloseButtonClicked(bool a_playExitAnim) {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowSocialNotification();
  BaseClose(a_playExitAnim);
}

void GuildSearchUI::OnFriendsPanelButton() {
  if (OpenScreen(&QorvUISettings::FriendsUITID)) CloseButtonClicked(false);
}
void GuildSearchUI::OnMailboxPanelButton() {
  if (OpenScreen(&QorvUISettings::MailboxUITID)) CloseButtonClicked(false);
}

// --- Browsing and searching ---

void GuildSearchUI::GetNextBrowsePage() {
  if (m_searchInput) m_searchInput->SetText("");  // the next page does not depend on it
  ++m_currentGuildPage;
  BrowsePage();
}
void GuildSearchUI::OnClearSearchClicked() {
  if (m_searchInput) m_searchInput->SetText("");
  m_currentGuildPage = 0;
  BrowsePage();
}

void GuildSearchUI::SetWaiting(bool a_isWaiting) {
  UIUtils::SetActive(m_waitingSign, a_isWaiting);
  if (a_isWaiting) UIUtils::SetActive(m_noGuildsFoundPrompt, false);  // at the same place
}

void GuildSearchUI::BrowsePage() {
  m_loadingComplete = false;
  SetWaiting(true);
  const int32_t fetch = ++m_fetch;
  const auto onFound = [self = Ref(this), fetch](const Guilds& a_guilds) {
    if (self && self->IsAlive() && self->m_fetch == fetch) self->OnGuildPageLoaded(a_guilds);
  };
  const auto onError = [self = Ref(this), fetch](const Ref<LocalizationText>& a_why) {
    if (!self || !self->IsAlive() || self->m_fetch != fetch) return;
    const bool isFirstPage = self->m_currentGuildPage == 0;
    self->OnGuildPageFailed(a_why);
    // Without a list, the screen shows the reason itself.
    if (isFirstPage && !self->m_createdEntries.empty()) QorvPlatformMessageBox::QorvOK(a_why);
  };
  QorvGuildManager::Instance()->BrowseGuilds(m_currentGuildPage, GuildManager::DEFAULT_PAGE_SIZE,
                                             GuildManager::MAX_GUILD_MEMBERS, GuildInfoView::TownLevel(), onFound,
                                             onError);
  LoadRequestedGuilds();
}

void GuildSearchUI::OnSearchClicked() {
  const std::string name = m_searchInput ? m_searchInput->Text() : "";
  if (name.empty()) return OnClearSearchClicked();
  m_currentGuildPage = 0;
  SetWaiting(true);
  const int32_t fetch = ++m_fetch;
  const auto onFound = [self = Ref(this), fetch](const Guilds& a_guilds) {
    if (self && self->IsAlive() && self->m_fetch == fetch) self->OnGuildPageLoaded(a_guilds);
  };
  const auto onError = [self = Ref(this), fetch](const Ref<LocalizationText>& a_why) {
    if (!self || !self->IsAlive() || self->m_fetch != fetch) return;
    self->OnGuildPageFailed(a_why);
    QorvPlatformMessageBox::QorvOK(a_why);
  };
  QorvGuildManager::Instance()->SearchGuilds(name, onFound, onError);
  LoadRequestedGuilds();
}

// Called for each search, because the guilds may have answered the requests since.
void GuildSearchUI::LoadRequestedGuilds() {
  const auto onRequests = [self = Ref(this), fetch = m_fetch](const Guilds& a_guilds) {
    if (!self || !self->IsAlive() || self->m_fetch != fetch) return;
    self->m_requestedGuildEntries = a_guilds;
    self->UpdateUI();
  };
  QorvGuildManager::Instance()->GetPlayerGuildMembershipRequests(onRequests, nullptr);
}

void GuildSearchUI::OnGuildPageLoaded(const Guilds& a_guilds) {
  m_loadingComplete = true;
  SetWaiting(false);
  m_normalGuildEntries = a_guilds;
  UpdateUI();
}
// Requests the first page after the last one: the service reports an empty page as a failure. If the first page fails,
// keeps the previous results.
void GuildSearchUI::OnGuildPageFailed(const Ref<LocalizationText>& a_why) {
  if (std::exchange(m_currentGuildPage, 0) > 0) return BrowsePage();
  if (a_why) UIUtils::SetText(m_noGuildsFoundText, a_why);
  m_loadingComplete = true;
  SetWaiting(false);
  UIUtils::SetActive(m_noGuildsFoundPrompt, m_createdEntries.empty());
}

// --- List ---

static bool Contains(const GuildSearchUI::Guilds& a_guilds, const QorvGuildInfo& a_guild) {
  return std::ranges::any_of(
      a_guilds, [&](const Ref<QorvGuildInfo>& a_other) { return a_other && a_other->GuildID == a_guild.GuildID; });
}
bool GuildSearchUI::IsRequested(const QorvGuildInfo& a_guild) const {
  return Contains(m_requestedGuildEntries, a_guild);
}

int GuildSearchUI::GuildInfoSorter::Compare(const Ref<QorvGuildInfo>& a_left, const Ref<QorvGuildInfo>& a_right) const {
  const bool isLeftAsked = Contains(requested, *a_left);
  if (isLeftAsked != Contains(requested, *a_right)) return isLeftAsked ? 1 : -1;
  if (a_left->MemberCount != a_right->MemberCount) return a_left->MemberCount < a_right->MemberCount ? -1 : 1;
  const auto names = CompareText(a_left->Name, a_right->Name);
  return names < 0 ? -1 : names > 0 ? 1 : 0;
}

void GuildSearchUI::UpdateUI() {
  m_isMember = IsMember();
  UIUtils::SetActive(m_createButton, !m_isMember);
  m_allGuildEntries.clear();
  for (const Ref<QorvGuildInfo>& guild : m_normalGuildEntries) {
    if (guild && !IsRequested(*guild)) m_allGuildEntries.push_back(guild);
  }
  for (const Ref<QorvGuildInfo>& guild : m_requestedGuildEntries) {
    if (guild) m_allGuildEntries.push_back(guild);
  }
  const GuildInfoSorter sorter{m_requestedGuildEntries};
  StableSort(m_allGuildEntries, [&](const Ref<QorvGuildInfo>& a_left, const Ref<QorvGuildInfo>& a_right) {
    return sorter.Compare(a_left, a_right);
  });

  const size_t count = std::min(m_allGuildEntries.size(), MAX_GUILD_ENTRIES);
  while (m_createdEntries.size() < count) {
    const Ref<GuildInfoView> card = CreateRecord();
    if (!card) break;
    m_createdEntries.push_back(card);
  }
  while (m_createdEntries.size() > count) {
    Destroy(&m_createdEntries.back()->Owner());
    m_createdEntries.pop_back();
  }
  for (size_t i = 0; i < m_createdEntries.size(); ++i) {
    GuildInfoView& card = *m_createdEntries[i];
    card.UpdateView(m_allGuildEntries[i]);
    card.SetAlreadyRequestedJoin(IsRequested(*m_allGuildEntries[i]));
    card.SetJoiningGuild(m_joiningGuild);
  }
  if (!m_loadingComplete || (m_waitingSign && m_waitingSign->Active())) return;
  UIUtils::SetActive(m_noGuildsFoundPrompt, m_createdEntries.empty());
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->SetPositionY(1);
}

Ref<GuildInfoView> GuildSearchUI::CreateRecord() {
  const Ref<GuildInfoView> card(
      AssetCacher::Get().InstantiateComponent<GuildInfoView>(m_GuildListRecordViewTID, m_listAttachObj.Get()));
  if (!card) return nullptr;
  card->del_JoinClicked.Add(this, &GuildSearchUI::OnJoinGuild);
  card->del_ShowDetailsClicked.Add(this, &GuildSearchUI::OnShowGuildDetails);
  return card;
}

void GuildSearchUI::OnShowGuildDetails(GuildInfo* a_guild) {
  if (m_guildMemberLeaderboardView) m_guildMemberLeaderboardView->UpdateView(a_guild);
}

// --- Joining ---

void GuildSearchUI::OnJoinGuild(GuildInfoView& a_card) {
  const Ref<QorvGuildInfo> guild(a_card.GuildInfo());
  if (!guild || GuildManager::IsFull(*guild) || m_joiningGuild) return;
  if (guild->Recruiting == GuildRecruitmentStatus::INVITE) {
    a_card.SetJoiningGuild(true);  // prevents a second request
    RequestMembership(guild);
  } else if (guild->Recruiting == GuildRecruitmentStatus::OPEN) {
    Join(guild);
  }
}

void GuildSearchUI::RequestMembership(const Ref<QorvGuildInfo>& a_guild) {
  const auto onDone = [self = Ref(this), a_guild] {
    if (self) self->OnMembershipRequested(a_guild);
  };
  const auto onError = [self = Ref(this), guild = a_guild->GuildID](const Ref<LocalizationText>& a_why) {
    if (self) self->SetJoiningGuild(self->m_joiningGuild);
    if (self) self->ReloadGuild(guild);
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), a_why);
  };
  QorvGuildManager::Instance()->RequestMembership(a_guild->GuildID, onDone, onError);
}
void GuildSearchUI::OnMembershipRequested(const Ref<QorvGuildInfo>& a_guild) {
  if (IsAlive()) {
    QorvPlatformMessageBox::QorvOK(m_GuildApplicationSentTitleLT);
    std::erase(m_normalGuildEntries, a_guild);
    if (!IsRequested(*a_guild)) m_requestedGuildEntries.push_back(a_guild);
  }
  for (const Ref<GuildInfoView>& card : m_createdEntries) {
    if (!card || !card->GuildInfo() || card->GuildInfo()->GuildID != a_guild->GuildID) continue;
    card->SetAlreadyRequestedJoin(true);
    card->SetJoiningGuild(m_joiningGuild);
  }
}

void GuildSearchUI::Join(const Ref<QorvGuildInfo>& a_guild) {
  SetJoiningGuild(true);
  const auto onDone = [self = Ref(this), id = a_guild->GuildID] {
    ServerActionManager::SendAction(New<JoinedGuildAction>());
    TellMissions({New<MissionJoinGuildData>()}, ToldTo::Missions);
    if (self && self->IsAlive()) {
      QorvGuildManager::OnGuildInfoRetrieved.Add(self.Get(), &GuildSearchUI::OnFirstGuildUpdate);
      QorvGuildManager::OnGuildInfoError.Add(self.Get(), &GuildSearchUI::OnFirstGuildError);
    }
    QorvGuildManager::Instance()->ForceUpdatePlayerGuildState(true);
    QorvAnalytics::JoinGuild(id);
  };
  const auto onError = [self = Ref(this), guild = a_guild->GuildID](const Ref<LocalizationText>& a_why) {
    // If only the response was lost, the player is already a member.
    QorvGuildManager::Instance()->GetGuildMembers(guild, [self, guild, a_why](const GuildManager::Members* a_members) {
      if (self && self->IsAlive()) self->OnJoinFailed(guild, a_why, a_members);
    });
  };
  // a_isCSR must be true: the service accepts players who join on their own only like those added by customer service.
  QorvGuildManager::Instance()->AddGuildMember(a_guild->GuildID, QorvUserManager::LocalPlayerHandleID(), true,
                                               GuildMemberRole::MEMBER, onDone, onError);
}

void GuildSearchUI::OnJoinFailed(const std::string& a_guildID, const Ref<LocalizationText>& a_why,
                                 const GuildManager::Members* a_members) {
  SetJoiningGuild(false);
  const auto isPlayer = [](const Ref<QorvGuildMemberInfo>& a_member) {
    return a_member->PlayerID == QorvUserManager::LocalPlayerHandleID();
  };
  if (a_members && std::ranges::any_of(*a_members, isPlayer)) {
    return QorvGuildManager::Instance()->ForceUpdatePlayerGuildState(true);  // OnGuildInfoUpdated then opens the guild
  }
  ReloadGuild(a_guildID);
  QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), a_why);
}

// Reloads the guild, which must have changed since it was listed if the request was refused.
void GuildSearchUI::ReloadGuild(const std::string& a_guildID) {
  const auto onGuild = [self = Ref(this)](QorvGuildInfo* a_guild) {
    if (!self || !self->IsAlive() || !a_guild) return;
    const auto isIt = [a_guild](const Ref<QorvGuildInfo>& a_other) { return a_other->GuildID == a_guild->GuildID; };
    std::ranges::replace_if(self->m_normalGuildEntries, isIt, Ref(a_guild));
    for (const Ref<GuildInfoView>& card : self->m_createdEntries) {
      if (card && card->GuildInfo() && isIt(card->GuildInfo())) card->UpdateView(a_guild);
    }
  };
  QorvGuildManager::Instance()->GetGuildByID(a_guildID, onGuild, nullptr);
}

void GuildSearchUI::SetJoiningGuild(bool a_joining) {
  m_joiningGuild = a_joining;
  for (const Ref<GuildInfoView>& card : m_createdEntries) {
    if (card && card->Owner().Shown()) card->SetJoiningGuild(a_joining);
  }
}

void GuildSearchUI::OnFirstGuildUpdate() {
  OnFirstGuildResponse();
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuilds(false);
  CloseButtonClicked(false);
}
void GuildSearchUI::OnFirstGuildResponse() {
  QorvGuildManager::OnGuildInfoRetrieved.Remove(this, &GuildSearchUI::OnFirstGuildUpdate);
  QorvGuildManager::OnGuildInfoError.Remove(this, &GuildSearchUI::OnFirstGuildError);
  SetJoiningGuild(false);
}

// --- Creating a guild ---

void GuildSearchUI::OnCreateButton() {
  auto* create = AssetCacher::Get().InstantiateComponent<GuildCreateEditUI>(m_createGuildDetailsTID, &Owner());
  if (create) create->Owner().MoveLast();
}
void GuildSearchUI::OnDisabledCreateButton() {
  const auto level = New<MadlibBlock>();
  level->AddArg(LocSettings::GENERIC_NUMBER_MADLIB,
                QorvGuildManager::Instance()->GetGuildConfig().CreateGuildMinPlayerLevel());
  HUDFloatyTxt::EmitFloatyTextFromObject(m_needToBeHigherLevelLT, &m_createButton->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER, level);
}

}  // namespace qorv
