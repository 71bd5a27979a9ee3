// The members of any guild, the best fighter first: what a tap on a card in the search, or on the board of guilds,
// opens. Of the player's own guild it also lists who would like to join.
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

  void UpdateView(Ref<GuildInfo> a_guildInfo);  // opens it
  void ScrollToTop();
  void CloseUI(bool a_force) override;
  void CloseButtonClicked() { CloseUI(false); }
  void OnShowDetails(GuildMemberEntry& a_entry);
  void OnMemberRemoved(const std::string& a_playerID);
  void OnMemberRoleUpdated(GuildMemberInfo* a_member);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  using PendingJoins = std::vector<Ref<QorvGuildPendingJoinInfo>>;
  using Members = std::vector<Ref<QorvGuildMemberInfo>>;

  void CreateRecords();
  void OnMembersReceived(const Members* a_members, int32_t a_fetch);
  Routine AskAgainCR(int32_t a_fetch);  // while there was no answer
  void OnRequestsReceived(const PendingJoins& a_requests, int32_t a_fetch);
  void OnInvitesReceived(const PendingJoins& a_invites, int32_t a_fetch);
  void UpdateMemberListView();
  static int CompareMembers(const QorvGuildMemberInfo& a_left, const QorvGuildMemberInfo& a_right);
  bool IsLocalGuild() const;
  bool IsPlayerDetailsOpen() const;
  void OpenPlayerDetails();
  void ForgetPlayerDetails();
  void ClosePlayerDetails();

  // Set in the tree.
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
  int32_t m_fetch = 0;  // answers to earlier ones come too late
};

}  // namespace qorv
