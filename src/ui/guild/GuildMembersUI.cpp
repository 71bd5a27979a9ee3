#include "ui/guild/GuildMembersUI.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildMembersUI::SortMethod) {
  type.In<GuildMembersUI>();
  QORV_MEMBERS(GuildMembersUI::SortMethod, PvPRank, Donations, Stars);
}
QORV_DESCRIBE(GuildMembersUI) {
  QORV_FIELDS(m_titleText, m_summary, m_listAttachObj, m_loadingPrompt, m_sortByButtonText, m_reviewInvitePanel,
              m_inviteItemTID, m_inviteItemAnchor, m_sortByPvPRank, m_sortByDonations, m_sortByPvPStars,
              m_GuildMemberListRecordViewTID);
  QORV_METHODS(ToggleSortMethod, CloseButtonClicked);
}

static constexpr int c_rows = 30;

GuildMembersUI::GuildMembersUI() = default;
GuildMembersUI::~GuildMembersUI() = default;

// --- Opening and closing ---

void GuildMembersUI::OnCreated() {
  QorvGuildManager::OnGuildInfoUpdated.AddWhileRunning(this, &GuildMembersUI::OnGuildInfoUpdated);
  QorvGuildManager::OnPlayerGuildMembersUpdated.AddWhileRunning(this, &GuildMembersUI::OnPlayerGuildMembersUpdated);
  QorvGuildManager::OnGuildSafeUpdated.AddWhileRunning(this, &GuildMembersUI::OnGuildSafeUpdated);
}
void GuildMembersUI::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
  UIUtils::SetActive(m_loadingPrompt, true);
  if (!m_recordsCreated) CreateRecords();
  OnGuildSafeUpdated();
  UpdateView();
}
void GuildMembersUI::OnDisabled() {
  for (const Ref<GuildMemberEntry>& row : m_memberRecords) UIUtils::SetActive(row, false);
}
void GuildMembersUI::OnDestroyed() {
  m_memberRecords.clear();
  if (TownHUDUI* town = Screens::TownHUD()) town->DisplayAchievementNotifications(0);
}

void GuildMembersUI::CloseButtonClicked() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  Destroy(&Owner());
}
void GuildMembersUI::CloseUI(bool /*a_force*/) {
  CloseButtonClicked();
}

void GuildMembersUI::CreateRecords() {
  for (int i = 0; i < c_rows; ++i) {
    const Ref<GuildMemberEntry> row = GuildMemberEntry::Make(m_GuildMemberListRecordViewTID, m_listAttachObj);
    if (!row) continue;
    row->del_ShowDetails.Add(this, &GuildMembersUI::OnEntryDetails);
    m_memberRecords.push_back(row);
  }
  if (m_reviewInvitePanel) m_reviewInvitePanel->MoveFirst();
  m_scrollRect = Owner().GetInChildren<ScrollView>(true);
  m_recordsCreated = true;
}

void GuildMembersUI::ScrollToTop() {
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->SetPositionY(1);
}

// --- Content ---

void GuildMembersUI::SetGuildInfoView(Ref<GuildInfoView> a_guildInfoView) {
  m_GuildInfoView = std::move(a_guildInfoView);
  UpdateView();
}

void GuildMembersUI::UpdateView() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const Ref<QorvGuildInfo> guild(guilds ? guilds->LocalGuildInfo() : nullptr);
  if (!m_GuildInfoView || !guild) return;
  Owner().SetActive(true);
  m_GuildInfoView->UpdateView(guild);
  if (m_summary) m_summary->UpdateView(guild);
  UIUtils::SetMadlibArgs(m_titleText, "NAME", Value(EscapeTags(guild->Name)), true);
  if (Running() && m_recordsCreated) UpdateRequestsAndInvites();
}

void GuildMembersUI::UpdateRequestsAndInvites() {
  const int32_t fetch = ++m_fetch;
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  const std::string guild = guilds->LocalPlayerGuildID();
  if (guild.empty() || !guilds->CanViewPendingGuildJoinRequests()) {
    m_membershipInvites.clear();
    m_membershipRequests.clear();
    return UpdateMemberListView();
  }
  // On failure, keeps the invitations and requests that are already known.
  const auto show = [self = Ref(this), fetch](const PendingJoins* a_invites) {
    if (!self || self->m_fetch != fetch) return;
    if (a_invites) self->m_membershipInvites = *a_invites;
    self->UpdateMemberListView();
  };
  const auto askForInvites = [self = Ref(this), fetch, guild, show](const PendingJoins* a_requests) {
    QorvGuildManager* guilds = QorvGuildManager::Instance();
    if (!self || self->m_fetch != fetch || !guilds) return;
    if (a_requests) self->m_membershipRequests = *a_requests;
    guilds->GetGuildInvites(
        guild, [show](const PendingJoins& a_invites) { show(&a_invites); },
        [show](const Ref<LocalizationText>&) { show(nullptr); });
  };
  guilds->GetGuildMembershipRequests(
      guild, [askForInvites](const PendingJoins& a_requests) { askForInvites(&a_requests); },
      [askForInvites](const Ref<LocalizationText>&) { askForInvites(nullptr); });
}

int GuildMembersUI::CompareMembers(const QorvGuildMemberInfo& a_left, const QorvGuildMemberInfo& a_right) const {
  const auto more = [](int32_t a_one, int32_t a_other) { return a_one > a_other ? -1 : a_one < a_other ? 1 : 0; };
  int order = 0;
  if (m_sortBy == SortMethod::PvPRank) {
    order = more(a_left.PvPRank, a_right.PvPRank);
    if (order == 0) order = more(a_left.PvPELO, a_right.PvPELO);
  } else if (m_sortBy == SortMethod::Donations) {
    order = more(a_left.TokenDonationCount, a_right.TokenDonationCount);
  } else if (m_guildSafe) {
    order = more(m_guildSafe->GetContribution(a_left.PlayerID), m_guildSafe->GetContribution(a_right.PlayerID));
  }
  if (order == 0) order = more(static_cast<int32_t>(a_left.Role), static_cast<int32_t>(a_right.Role));
  if (order != 0 || a_left.PlayerHandle.empty() || a_right.PlayerHandle.empty()) return order;
  const auto names = CompareText(a_left.PlayerHandle, a_right.PlayerHandle);
  return names < 0 ? -1 : names > 0 ? 1 : 0;
}

void GuildMembersUI::UpdateMemberListView() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildManager::Members* known = guilds ? guilds->PlayerGuildMembers() : nullptr;
  if (!known || known->empty()) return;
  GuildManager::Members members = *known;
  StableSort(members, [this](const Ref<QorvGuildMemberInfo>& a_left, const Ref<QorvGuildMemberInfo>& a_right) {
    return CompareMembers(*a_left, *a_right);
  });
  ShowPending();

  const std::string player = GuildManager::LocalPlayerHandleID();
  const Ref<GuildInfo> guild(guilds->LocalGuildInfo());
  Ref<GuildMemberEntry> viewed;
  for (const Ref<GuildMemberEntry>& row : m_inviteRecords) {
    if (row->inviteInfo()->PlayerID == m_currentlyViewedMemberID) viewed = row;
  }
  for (size_t i = 0; i < m_memberRecords.size(); ++i) {
    const Ref<GuildMemberEntry>& row = m_memberRecords[i];
    UIUtils::SetActive(row, i < members.size());
    if (!row || i >= members.size()) continue;
    const Ref<QorvGuildMemberInfo>& member = members[i];
    row->UpdateView(member, member->PlayerID == player, static_cast<int32_t>(i) + 1, guild, guilds->LocalGuildRole());
    row->UpdateGuildSafeStarContributionText(m_guildSafe.Get());
    if (member->PlayerID == m_currentlyViewedMemberID) viewed = row;
  }
  if (IsPlayerDetailsOpen()) viewed ? OnShowDetails(*viewed) : ClosePlayerDetails();
  UIUtils::SetActive(m_loadingPrompt, false);
}

void GuildMembersUI::ShowPending() {
  for (const Ref<GuildMemberEntry>& row : std::exchange(m_inviteRecords, {})) {
    if (row) Destroy(&row->Owner());
  }
  PendingJoins pending = m_membershipInvites;
  pending.insert(pending.end(), m_membershipRequests.begin(), m_membershipRequests.end());
  UIUtils::SetActive(m_reviewInvitePanel, !pending.empty());
  for (const Ref<QorvGuildPendingJoinInfo>& applicant : pending) {
    const Ref<GuildMemberEntry> row = GuildMemberEntry::Make(m_inviteItemTID, m_inviteItemAnchor);
    if (!row) continue;
    row->Owner().SetActive(true);
    row->UpdateView(applicant, 0, QorvGuildManager::Instance()->LocalGuildRole());
    row->del_ShowDetails.Add(this, &GuildMembersUI::OnEntryDetails);
    row->OnMemberRoleChanged.Add(this, &GuildMembersUI::OnMemberRoleUpdated);
    m_inviteRecords.push_back(row);
  }
}

void GuildMembersUI::ToggleSortMethod() {
  struct Step {
    SortMethod next;
    const Ref<LocalizationText>& caption;
  };
  const Step step = m_sortBy == SortMethod::PvPRank     ? Step{SortMethod::Donations, m_sortByDonations}
                    : m_sortBy == SortMethod::Donations ? Step{SortMethod::Stars, m_sortByPvPStars}
                                                        : Step{SortMethod::PvPRank, m_sortByPvPRank};
  m_sortBy = step.next;
  UIUtils::SetText(m_sortByButtonText, step.caption);
  UpdateMemberListView();
}

void GuildMembersUI::SetGuildSafe(Ref<GuildSafe> a_guildSafe) {
  m_guildSafe = std::move(a_guildSafe);
}
void GuildMembersUI::UpdateRecordGuildStars() {
  for (const Ref<GuildMemberEntry>& row : m_memberRecords) {
    if (row) row->UpdateGuildSafeStarContributionText(m_guildSafe.Get());
  }
}

// --- Profile of a member ---

void GuildMembersUI::OnShowDetails(GuildMemberEntry& a_entry) {
  ShowDetailsOf(a_entry.memberInfo(), a_entry.memberInviteInfo());
}
void GuildMembersUI::OnShowDetails(const PlayerProfileDetailsUI& a_panel) {
  ShowDetailsOf(a_panel.memberInfo(), a_panel.memberInviteInfo());
}
void GuildMembersUI::ShowDetailsOf(QorvGuildMemberInfo* a_member, QorvGuildPendingJoinInfo* a_pending) {
  if (!a_member && !a_pending) return;
  m_currentlyViewedMemberID = a_member ? a_member->PlayerID : a_pending->PlayerID;
  if (!IsPlayerDetailsOpen()) OpenPlayerDetails();
  if (!m_playerInfoDetails) return;
  const QorvGuildManager& guilds = *QorvGuildManager::Instance();
  if (a_member) {
    const bool isPlayer = a_member->PlayerID == GuildManager::LocalPlayerHandleID();
    m_playerInfoDetails->UpdateView(a_member, isPlayer, -1, guilds.LocalGuildInfo(), guilds.LocalGuildRole());
  } else {
    m_playerInfoDetails->UpdateView(a_pending, -1, guilds.LocalGuildRole());
  }
}

bool GuildMembersUI::IsPlayerDetailsOpen() const {
  return m_playerInfoDetails && m_playerInfoDetails->Owner().Shown();
}
void GuildMembersUI::OpenPlayerDetails() {
  ReleasePlayerDetails();
  const int32_t screen = GameSettings::Screens().PlayerProfileDetailsTID();
  if (UIManager::HasInstance()) m_playerInfoDetails = UIManager::Instance()->OpenUI<PlayerProfileDetailsUI>(screen);
  if (!m_playerInfoDetails) return;
  m_playerInfoDetails->del_OnTownVisited.Add(this, &GuildMembersUI::OnVisitTownClicked);
  m_playerInfoDetails->del_OnMemberRemoved.Add(this, &GuildMembersUI::OnMemberRemoved);
  m_playerInfoDetails->OnMemberRoleChanged.Add(this, &GuildMembersUI::OnMemberRoleUpdated);
  m_playerInfoDetails->del_OnMasterRoleReleased.Add(this, &GuildMembersUI::OnMasterRoleReleased);
}
// UIManager reuses closed screens, so the listeners must be removed.
void GuildMembersUI::ReleasePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> panel = std::exchange(m_playerInfoDetails, nullptr);
  if (!panel) return;
  panel->del_OnTownVisited.Remove(this, &GuildMembersUI::OnVisitTownClicked);
  panel->del_OnMemberRemoved.Remove(this, &GuildMembersUI::OnMemberRemoved);
  panel->OnMemberRoleChanged.Remove(this, &GuildMembersUI::OnMemberRoleUpdated);
  panel->del_OnMasterRoleReleased.Remove(this, &GuildMembersUI::OnMasterRoleReleased);
}
void GuildMembersUI::ClosePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> panel = m_playerInfoDetails;
  ReleasePlayerDetails();
  if (panel && UIManager::HasInstance()) UIManager::Instance()->CloseUI(panel.Get());
}

// --- Guild events ---

// LocalGuildInfo() still returns the previous guild during this event, so FollowGuildCR waits one frame.
void GuildMembersUI::OnGuildInfoUpdated() {
  Start(FollowGuildCR());
}
Routine GuildMembersUI::FollowGuildCR() {
  co_await NextFrame();
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (guilds && guilds->LocalGuildInfo()) {
    UpdateView();
  } else {
    ClosePlayerDetails();
    CloseButtonClicked();  // QorvGuildManager has already displayed a message
  }
}
void GuildMembersUI::OnGuildSafeUpdated() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildSafePackage* safes = guilds ? guilds->GuildSafeInfo() : nullptr;
  if (safes) SetGuildSafe(safes->GuildSafe);
}

void GuildMembersUI::OnVisitTownClicked() {
  CloseButtonClicked();
  if (GuildChatView* hub = GuildChatView::Instance()) hub->CloseButtonClicked(true);
}
void GuildMembersUI::OnMemberRemoved(const std::string& /*a_playerID*/) {
  UpdateView();
  ClosePlayerDetails();
  m_currentlyViewedMemberID.clear();
}
void GuildMembersUI::OnMemberRoleUpdated(GuildMemberInfo* /*a_member*/) {
  UpdateView();
}
void GuildMembersUI::OnMasterRoleReleased() {
  ClosePlayerDetails();
  if (QorvGuildManager* guilds = QorvGuildManager::Instance()) guilds->ForceGuildInfoUpdate();
}

}  // namespace qorv
