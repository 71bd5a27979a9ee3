// Lists the members of the player's guild in one of three orders. Officers and the guild master also see pending join
// requests. GuildChatView opens it and passes in its own guild card:
//
//   auto* members = MainUICanvas::Instance()->LoadAndInstantiateTID<GuildMembersUI>(m_GuildMembersViewTID);
//   if (members) members->SetGuildInfoView(m_GuildInfoView);
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class GuildInfoView;
class GuildMemberEntry;
class GuildMemberInfo;
class GuildSafe;
class Label;
class LocalizationText;
class LocalizedText;
class PlayerProfileDetailsUI;
class QorvGuildMemberInfo;
class QorvGuildPendingJoinInfo;
class Routine;
class ScrollView;

class GuildMembersUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(GuildMembersUI, Component)
 public:
  enum class SortMethod : int32_t { PvPRank, Donations, Stars };

  GuildMembersUI();
  ~GuildMembersUI() override;

  void SetGuildInfoView(Ref<GuildInfoView> a_guildInfoView);
  void UpdateView();
  void SetGuildSafe(Ref<GuildSafe> a_guildSafe);
  void UpdateRecordGuildStars();
  void ScrollToTop();
  void CloseUI(bool a_force) override;

  void OnShowDetails(GuildMemberEntry& a_entry);
  void OnShowDetails(const PlayerProfileDetailsUI& a_panel);  // for the player that a_panel shows
  void ClosePlayerDetails();

  // --- Buttons ---
  void ToggleSortMethod();
  void CloseButtonClicked();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  using PendingJoins = std::vector<Ref<QorvGuildPendingJoinInfo>>;

  void CreateRecords();
  void UpdateRequestsAndInvites();
  void UpdateMemberListView();
  void ShowPending();
  int CompareMembers(const QorvGuildMemberInfo& a_left, const QorvGuildMemberInfo& a_right) const;
  void OnEntryDetails(GuildMemberEntry& a_entry) { OnShowDetails(a_entry); }
  void ShowDetailsOf(QorvGuildMemberInfo* a_member, QorvGuildPendingJoinInfo* a_pending);
  bool IsPlayerDetailsOpen() const;
  void OpenPlayerDetails();
  void ReleasePlayerDetails();

  void OnGuildInfoUpdated();
  Routine FollowGuildCR();
  void OnPlayerGuildMembersUpdated() { UpdateView(); }
  void OnGuildSafeUpdated();
  void OnVisitTownClicked();
  void OnMemberRemoved(const std::string& a_playerID);
  void OnMemberRoleUpdated(GuildMemberInfo* a_member);
  void OnMasterRoleReleased();

  // Set by the .tree file.
  Ref<LocalizedText> m_titleText;
  Ref<GuildInfoView> m_summary;  // the guild's card above the list
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_loadingPrompt;
  Ref<Label> m_sortByButtonText;
  Ref<SceneObject> m_reviewInvitePanel;
  int32_t m_inviteItemTID = 0;
  Ref<SceneObject> m_inviteItemAnchor;
  Ref<LocalizationText> m_sortByPvPRank;
  Ref<LocalizationText> m_sortByDonations;
  Ref<LocalizationText> m_sortByPvPStars;
  int32_t m_GuildMemberListRecordViewTID = 0;

  Ref<GuildInfoView> m_GuildInfoView;  // the card in GuildChatView
  PendingJoins m_membershipInvites;
  PendingJoins m_membershipRequests;
  int32_t m_fetch = 0;  // number of the latest request; responses to earlier ones are ignored
  std::vector<Ref<GuildMemberEntry>> m_inviteRecords;
  std::vector<Ref<GuildMemberEntry>> m_memberRecords;
  Ref<ScrollView> m_scrollRect;
  bool m_recordsCreated = false;
  std::string m_currentlyViewedMemberID;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  Ref<GuildSafe> m_guildSafe;
  SortMethod m_sortBy = SortMethod::PvPRank;
};
QORV_ENUM(GuildMembersUI::SortMethod)

}  // namespace qorv
