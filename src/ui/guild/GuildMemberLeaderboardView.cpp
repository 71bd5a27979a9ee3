#include "ui/guild/GuildMemberLeaderboardView.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "services/guild/QorvGuildManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/guild/GuildScore.h"

namespace qorv {

QORV_DESCRIBE(GuildMemberLeaderboardView) {
  QORV_FIELDS(m_titleText, m_listAttachObj, m_loadingPrompt, m_GuildMemberListRecordViewTID);
  QORV_METHODS(CloseButtonClicked);
}

static constexpr int c_shownRanks = 30;
static constexpr size_t c_mostPending = 10;  // for invitations and for requests

GuildMemberLeaderboardView::GuildMemberLeaderboardView() = default;
GuildMemberLeaderboardView::~GuildMemberLeaderboardView() = default;

// --- Opening and closing ---

void GuildMemberLeaderboardView::OnEnabled() {
  UIUtils::SetActive(m_loadingPrompt, true);
  if (!m_recordsCreated) CreateRecords();
  if (m_guildInfo) UpdateView(m_guildInfo);
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void GuildMemberLeaderboardView::OnDisabled() {
  for (const Ref<GuildMemberEntry>& row : m_memberRecords) UIUtils::SetActive(row, false);
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}
void GuildMemberLeaderboardView::OnDestroyed() {
  m_memberRecords.clear();
}
void GuildMemberLeaderboardView::CloseUI(bool /*a_force*/) {
  Owner().SetActive(false);
}

void GuildMemberLeaderboardView::CreateRecords() {
  m_scrollRect = Owner().GetInChildren<ScrollView>(true);
  for (int i = 0; i < c_shownRanks; ++i) {
    const Ref<GuildMemberEntry> row = GuildMemberEntry::Make(m_GuildMemberListRecordViewTID, m_listAttachObj);
    if (!row) continue;
    row->del_ShowDetails.Add(this, &GuildMemberLeaderboardView::OnShowDetails);
    row->OnMemberRoleChanged.Add(this, &GuildMemberLeaderboardView::OnMemberRoleUpdated);
    m_memberRecords.push_back(row);
  }
  m_recordsCreated = true;
}

void GuildMemberLeaderboardView::ScrollToTop() {
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->SetPositionY(1);
}

// --- Content ---

bool GuildMemberLeaderboardView::IsLocalGuild() const {
  const GuildManager* guilds = GuildManager::Instance();
  return m_guildInfo && guilds && !m_guildInfo->GuildID.empty() && m_guildInfo->GuildID == guilds->LocalPlayerGuildID();
}

void GuildMemberLeaderboardView::UpdateView(Ref<GuildInfo> a_guildInfo) {
  // SetActive below calls OnEnabled, which would call UpdateView with the previous guild.
  if (m_updating || !a_guildInfo) return;
  m_updating = true;
  Owner().SetActive(true);
  const bool isOther = !m_guildInfo || m_guildInfo->GuildID != a_guildInfo->GuildID;
  m_guildInfo = std::move(a_guildInfo);
  UIUtils::SetMadlibArgs(m_titleText, "NAME", Value(EscapeTags(m_guildInfo->Name)), true);
  if (isOther) {
    m_memberInfo.clear();
    m_membershipInvites.clear();
    m_membershipRequests.clear();
    for (const Ref<GuildMemberEntry>& row : m_memberRecords) UIUtils::SetActive(row, false);
    UIUtils::SetActive(m_loadingPrompt, true);
    ScrollToTop();
  }
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (Running() && m_recordsCreated && guilds) {
    guilds->GetGuildMembers(m_guildInfo->GuildID, [self = Ref(this), fetch = ++m_fetch](const Members* a_members) {
      if (self) self->OnMembersReceived(a_members, fetch);
    });
  }
  m_updating = false;
}

void GuildMemberLeaderboardView::OnMembersReceived(const Members* a_members, int32_t a_fetch) {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (a_fetch != m_fetch || !guilds) return;
  if (a_members) m_memberInfo = *a_members;
  if (m_memberInfo.empty() && !a_members) return void(Start(AskAgainCR(a_fetch)));
  if (!IsLocalGuild() || !guilds->CanViewPendingGuildJoinRequests()) {
    m_membershipInvites.clear();
    m_membershipRequests.clear();
    return UpdateMemberListView();
  }
  // On failure, keeps the requests that are already known.
  const auto show = [self = Ref(this), a_fetch](const PendingJoins& a_requests) {
    if (self) self->OnRequestsReceived(a_requests, a_fetch);
  };
  const auto keep = [self = Ref(this), show](const Ref<LocalizationText>&) {
    if (self) show(PendingJoins(self->m_membershipRequests));
  };
  guilds->GetGuildMembershipRequests(m_guildInfo->GuildID, show, keep);
}
Routine GuildMemberLeaderboardView::AskAgainCR(int32_t a_fetch) {
  co_await Seconds(3);
  if (a_fetch == m_fetch) UpdateView(m_guildInfo);
}
void GuildMemberLeaderboardView::OnRequestsReceived(const PendingJoins& a_requests, int32_t a_fetch) {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (a_fetch != m_fetch || !guilds) return;
  m_membershipRequests = a_requests;
  if (!IsLocalGuild() || guilds->LocalGuildRole() != GuildMemberRole::MASTER) {
    m_membershipInvites.clear();
    return UpdateMemberListView();
  }
  const auto show = [self = Ref(this), a_fetch](const PendingJoins& a_invites) {
    if (self) self->OnInvitesReceived(a_invites, a_fetch);
  };
  const auto keep = [self = Ref(this), show](const Ref<LocalizationText>&) {
    if (self) show(PendingJoins(self->m_membershipInvites));
  };
  guilds->GetGuildInvites(m_guildInfo->GuildID, show, keep);
}
void GuildMemberLeaderboardView::OnInvitesReceived(const PendingJoins& a_invites, int32_t a_fetch) {
  if (a_fetch != m_fetch) return;
  m_membershipInvites = a_invites;
  UpdateMemberListView();
}

// If the ratings differ, compares the scores, otherwise donations, role and name. This is not a strict weak ordering,
// so std::sort must not be used.
int GuildMemberLeaderboardView::CompareMembers(const QorvGuildMemberInfo& a_left, const QorvGuildMemberInfo& a_right) {
  if (a_left.PvPELO != a_right.PvPELO) {
    return GuildScore::Of(a_left.PvPELO, a_left.PvPRank) > GuildScore::Of(a_right.PvPELO, a_right.PvPRank) ? -1 : 1;
  }
  if (a_left.TokenDonationCount != a_right.TokenDonationCount) {
    return a_left.TokenDonationCount > a_right.TokenDonationCount ? -1 : 1;
  }
  if (a_left.Role != a_right.Role) return a_left.Role > a_right.Role ? -1 : 1;
  const auto names = CompareText(a_left.PlayerHandle, a_right.PlayerHandle);
  return names < 0 ? -1 : names > 0 ? 1 : 0;
}

void GuildMemberLeaderboardView::UpdateMemberListView() {
  StableSort(m_memberInfo, [](const Ref<QorvGuildMemberInfo>& a_left, const Ref<QorvGuildMemberInfo>& a_right) {
    return CompareMembers(*a_left, *a_right);
  });
  const GuildMemberRole role = QorvGuildManager::Instance()->LocalGuildRole();
  const std::string player = GuildManager::LocalPlayerHandleID();
  Ref<GuildMemberEntry> viewed;
  size_t next = 0;
  const auto fill = [&](const std::string& a_playerID, const auto& a_show) {
    while (next < m_memberRecords.size() && !m_memberRecords[next]) ++next;
    if (next >= m_memberRecords.size()) return;
    const Ref<GuildMemberEntry>& row = m_memberRecords[next++];
    row->Owner().SetActive(true);
    a_show(*row);
    if (a_playerID == m_currentlyViewedMemberID) viewed = row;
  };
  for (const PendingJoins* list : {&m_membershipInvites, &m_membershipRequests}) {
    for (size_t i = 0; i < std::min(list->size(), c_mostPending); ++i) {
      const Ref<QorvGuildPendingJoinInfo>& applicant = (*list)[i];
      fill(applicant->PlayerID, [&](GuildMemberEntry& a_row) { a_row.UpdateView(applicant, 0, role); });
    }
  }
  int32_t place = 0;
  for (const Ref<QorvGuildMemberInfo>& member : m_memberInfo) {
    ++place;
    fill(member->PlayerID, [&](GuildMemberEntry& a_row) {
      a_row.UpdateView(member, member->PlayerID == player, place, m_guildInfo, role);
    });
  }
  for (; next < m_memberRecords.size(); ++next) UIUtils::SetActive(m_memberRecords[next], false);
  if (IsPlayerDetailsOpen()) viewed ? OnShowDetails(*viewed) : ClosePlayerDetails();
  UIUtils::SetActive(m_loadingPrompt, false);
}

// --- Profile of a member ---

void GuildMemberLeaderboardView::OnShowDetails(GuildMemberEntry& a_entry) {
  QorvGuildMemberInfo* member = a_entry.memberInfo();
  QorvGuildPendingJoinInfo* pending = a_entry.memberInviteInfo();
  if (!member && !pending) return;
  m_currentlyViewedMemberID = member ? member->PlayerID : pending->PlayerID;
  if (!IsPlayerDetailsOpen()) OpenPlayerDetails();
  if (!m_playerInfoDetails) return;
  const GuildMemberRole role =
      IsLocalGuild() ? QorvGuildManager::Instance()->LocalGuildRole() : GuildMemberRole::MEMBER;
  if (member) {
    const bool isPlayer = IsLocalGuild() && member->PlayerID == GuildManager::LocalPlayerHandleID();
    m_playerInfoDetails->UpdateView(member, isPlayer, -1, m_guildInfo.Get(), role);
    m_playerInfoDetails->Owner().SetActive(true);
  } else {
    m_playerInfoDetails->UpdateView(pending, 0, role);
  }
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(m_playerInfoDetails);
}

bool GuildMemberLeaderboardView::IsPlayerDetailsOpen() const {
  return m_playerInfoDetails && m_playerInfoDetails->Owner().Shown();
}
void GuildMemberLeaderboardView::OpenPlayerDetails() {
  ReleasePlayerDetails();
  const int32_t screen = GameSettings::Screens().PlayerProfileDetailsTID();
  if (UIManager::HasInstance()) m_playerInfoDetails = UIManager::Instance()->OpenUI<PlayerProfileDetailsUI>(screen);
  if (!m_playerInfoDetails) return;
  m_playerInfoDetails->del_OnMemberRemoved.Add(this, &GuildMemberLeaderboardView::OnMemberRemoved);
  m_playerInfoDetails->OnMemberRoleChanged.Add(this, &GuildMemberLeaderboardView::OnMemberRoleUpdated);
  m_playerInfoDetails->del_OnMasterRoleReleased.Add(this, &GuildMemberLeaderboardView::OnMasterRoleReleased);
}
void GuildMemberLeaderboardView::ReleasePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> panel = std::exchange(m_playerInfoDetails, nullptr);
  if (!panel) return;
  panel->del_OnMemberRemoved.Remove(this, &GuildMemberLeaderboardView::OnMemberRemoved);
  panel->OnMemberRoleChanged.Remove(this, &GuildMemberLeaderboardView::OnMemberRoleUpdated);
  panel->del_OnMasterRoleReleased.Remove(this, &GuildMemberLeaderboardView::OnMasterRoleReleased);
}
void GuildMemberLeaderboardView::ClosePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> panel = m_playerInfoDetails;
  ReleasePlayerDetails();
  if (panel) panel->CloseUI(false);
}

void GuildMemberLeaderboardView::OnMemberRemoved(const std::string& /*a_playerID*/) {
  UpdateView(m_guildInfo);
  ClosePlayerDetails();
  m_currentlyViewedMemberID.clear();
}
void GuildMemberLeaderboardView::OnMemberRoleUpdated(GuildMemberInfo* /*a_member*/) {
  UpdateView(m_guildInfo);
}
// Closes the profile first, because LocalGuildRole() still returns MASTER until the next update of the guild.
void GuildMemberLeaderboardView::OnMasterRoleReleased() {
  ClosePlayerDetails();
  UpdateView(m_guildInfo);
}

}  // namespace qorv
