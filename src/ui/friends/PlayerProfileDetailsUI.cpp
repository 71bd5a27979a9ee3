#include "ui/friends/PlayerProfileDetailsUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileDetailsUI) {
  QORV_METHODS(OnShowDetails, OnClose, OnAddFriendClicked, OnDisabledAddFriendClicked, OnBlockButtonClicked,
               OnUnBlockButtonClicked, OnReportButtonClicked, OnVisitTownButtonClicked, OnRemoveCloseFriendClicked,
               OnApproveGuildMembershipButtonClicked, OnDenyGuildMembershipButtonClicked,
               OnRevokeGuildMembershipButtonClicked, OnPromoteGuildRoleButtonClicked, OnDemoteGuildRoleButtonClicked,
               OnReplaceClicked);
}

PlayerProfileDetailsUI::PlayerProfileDetailsUI() = default;
PlayerProfileDetailsUI::~PlayerProfileDetailsUI() = default;

Event<> PlayerProfileDetailsUI::OnPvpRankUpdated;

std::string PlayerProfileDetailsUI::GetPlayerName() const {
  return {};
}

QorvGuildMemberInfo* PlayerProfileDetailsUI::memberInfo() const {
  return nullptr;
}
QorvGuildPendingJoinInfo* PlayerProfileDetailsUI::memberInviteInfo() const {
  return nullptr;
}
void PlayerProfileDetailsUI::UpdateView(QorvGuildMemberInfo* /*a_memberInfo*/, bool /*a_isPlayer*/,
                                        int32_t /*a_guildRanking*/, GuildInfo* /*a_guildInfo*/,
                                        GuildMemberRole /*a_localPlayerRole*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::UpdateView(QorvGuildPendingJoinInfo* /*a_memberInviteInfo*/, int32_t /*a_guildRanking*/,
                                        GuildMemberRole /*a_localPlayerRole*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::UpdateView(PlayerSummaryData* /*a_player*/, ScoreData* /*a_score*/, bool /*a_isPlayer*/,
                                        int32_t /*a_rankOverride*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::UpdateView(ScoreData* /*a_scoreData*/, bool /*a_isPlayer*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::UpdateView(IAuthUser& /*a_user*/, PlayerSummaryData* /*a_player*/,
                                        GuildInfo* /*a_guildInfo*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::UpdateView(PlayerSummaryData* /*a_player*/, IAuthUser& /*a_user*/,
                                        bool /*a_fromFriendsPanel*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}
void PlayerProfileDetailsUI::ClearView() {
  NotBuilt("PlayerProfileDetailsUI::ClearView");
}
void PlayerProfileDetailsUI::SetAsPendingFriend() {
  NotBuilt("PlayerProfileDetailsUI::SetAsPendingFriend");
}
void PlayerProfileDetailsUI::ShowRemoveCloseFriendButton() {
  NotBuilt("PlayerProfileDetailsUI::ShowRemoveCloseFriendButton");
}
void PlayerProfileDetailsUI::PromoteCanvas(int32_t /*a_canvasSortingDepth*/) {
  NotBuilt("PlayerProfileDetailsUI::PromoteCanvas");
}
void PlayerProfileDetailsUI::OnShowDetails() {
  NotBuilt("PlayerProfileDetailsUI::OnShowDetails");
}
void PlayerProfileDetailsUI::OnClose() {
  NotBuilt("PlayerProfileDetailsUI::OnClose");
}
void PlayerProfileDetailsUI::OnAddFriendClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnAddFriendClicked");
}
void PlayerProfileDetailsUI::OnDisabledAddFriendClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnDisabledAddFriendClicked");
}
void PlayerProfileDetailsUI::OnBlockButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnBlockButtonClicked");
}
void PlayerProfileDetailsUI::OnUnBlockButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnUnBlockButtonClicked");
}
void PlayerProfileDetailsUI::OnReportButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnReportButtonClicked");
}
void PlayerProfileDetailsUI::OnVisitTownButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnVisitTownButtonClicked");
}
void PlayerProfileDetailsUI::OnRemoveCloseFriendClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnRemoveCloseFriendClicked");
}
void PlayerProfileDetailsUI::OnApproveGuildMembershipButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnApproveGuildMembershipButtonClicked");
}
void PlayerProfileDetailsUI::OnDenyGuildMembershipButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnDenyGuildMembershipButtonClicked");
}
void PlayerProfileDetailsUI::OnRevokeGuildMembershipButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnRevokeGuildMembershipButtonClicked");
}
void PlayerProfileDetailsUI::OnPromoteGuildRoleButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnPromoteGuildRoleButtonClicked");
}
void PlayerProfileDetailsUI::OnDemoteGuildRoleButtonClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnDemoteGuildRoleButtonClicked");
}
void PlayerProfileDetailsUI::OnReplaceClicked() {
  NotBuilt("PlayerProfileDetailsUI::OnReplaceClicked");
}

}  // namespace qorv
