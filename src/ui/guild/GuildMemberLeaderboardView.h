// Lists the members of any guild, ordered by score. Opened by tapping a guild in the search or on the leaderboard. For
// the player's own guild, officers also see the pending join requests.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class GuildInfo;
class GuildMemberEntry;
class GuildMemberInfo;
class LocalizedText;
class PlayerProfileDetailsUI;
class QorvGuildMemberInfo;
class QorvGuildPendingJoinInfo;
class ScrollView;

class GuildMemberLeaderboardView final : public Component, public IQorvUIFocus {
  QORV_TYPE(GuildMemberLeaderboardView, Component)
 public:
  GuildMemberLeaderboardView();
  ~GuildMemberLeaderboardView() override;

  void UpdateView(Ref<GuildInfo> a_guildInfo);  // also makes the view visible
  void ScrollToTop();
  void CloseUI(bool a_force) override;
  void CloseButtonClicked() { CloseUI(false); }
  void OnShowDetails(GuildMemberEntry& a_entry);
  void OnMemberRemoved(const std::string& a_playerID);
  void OnMemberRoleUpdated(GuildMemberInfo* a_member);
  void OnMasterRoleReleased();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  using PendingJoins = std::vector<Ref<QorvGuildPendingJoinInfo>>;
  using Members = std::vector<Ref<QorvGuildMemberInfo>>;

  void CreateRecords();
  void OnMembersReceived(const Members* a_members, int32_t a_fetch);
  Routine AskAgainCR(int32_t a_fetch);  // repeats the request after a failure
  void OnRequestsReceived(const PendingJoins& a_requests, int32_t a_fetch);
  void OnInvitesReceived(const PendingJoins& a_invites, int32_t a_fetch);
  void UpdateMemberListView();
  static int CompareMembers(const QorvGuildMemberInfo& a_left, const QorvGuildMemberInfo& a_right);
  bool IsLocalGuild() const;
  bool IsPlayerDetailsOpen() const;
  void OpenPlayerDetails();
  void ReleasePlayerDetails();
  void ClosePlayerDetails();

  // Set by the .tree file.
  Ref<LocalizedText> m_titleText;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_loadingPrompt;
  int32_t m_GuildMemberListRecordViewTID = 0;

  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  PendingJoins m_membershipInvites;
  PendingJoins m_membershipRequests;
  Members m_memberInfo;
  std::vector<Ref<GuildMemberEntry>> m_memberRecords;
  Ref<ScrollView> m_scrollRect;
  Ref<GuildInfo> m_guildInfo;
  bool m_recordsCreated = false;
  std::string m_currentlyViewedMemberID;
  bool m_updating = false;
  int32_t m_fetch = 0;  // number of the latest request; responses to earlier ones are ignored
};

}  // namespace qorv
