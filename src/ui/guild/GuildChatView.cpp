#include "ui/guild/GuildChatView.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildChatView) {
  QORV_METHODS(CloseButtonClicked, OnShowMembersButtonClicked, OnGuildSafeInfoButtonClicked, ShowGuildSearchView,
               ShowEditGuildView, OnFriendsPanelButton, OnCloseFriendsPanelButton, OnMailboxPanelButton,
               OnRequestTokensButtonClicked, ScrollToFirstActive, OnSendClicked, OnComposeComplete, ScrollToBottom);
}

GuildChatView::GuildChatView() = default;
GuildChatView::~GuildChatView() = default;

Event<bool> GuildChatView::OnOpened;
DateTime GuildChatView::LastOpenTime;
bool GuildChatView::Preloading = false;
int32_t GuildChatView::numDonationNotifications = 0;

GuildChatView* GuildChatView::Instance() {
  return nullptr;
}

bool GuildChatView::CanRequestTokens() {
  return false;
}
bool GuildChatView::CanDonateTokens() {
  return false;
}
bool GuildChatView::ShouldNotifyPlayerAboutRequest(const TokenRequest& /*a_request*/, int32_t /*a_dailyDonateTotal*/,
                                                   const PvPBandTemplate& /*a_currentBandTemplate*/) {
  return false;
}

void GuildChatView::PlayRevealAnim(bool /*a_playerShowAnim*/) {
  NotBuilt("GuildChatView::PlayRevealAnim");
}
void GuildChatView::CloseButtonClicked(bool /*a_playExitAnim*/) {
  NotBuilt("GuildChatView::CloseButtonClicked");
}
void GuildChatView::ShowGuildMembersView() {
  NotBuilt("GuildChatView::ShowGuildMembersView");
}
void GuildChatView::UpdateMembershipRequestsCount() {}

void GuildChatView::OnShowMembersButtonClicked() {
  NotBuilt("GuildChatView::OnShowMembersButtonClicked");
}
void GuildChatView::OnGuildSafeInfoButtonClicked() {
  NotBuilt("GuildChatView::OnGuildSafeInfoButtonClicked");
}
void GuildChatView::ShowGuildSearchView() {
  NotBuilt("GuildChatView::ShowGuildSearchView");
}
void GuildChatView::ShowEditGuildView() {
  NotBuilt("GuildChatView::ShowEditGuildView");
}
void GuildChatView::OnFriendsPanelButton() {
  NotBuilt("GuildChatView::OnFriendsPanelButton");
}
void GuildChatView::OnCloseFriendsPanelButton() {
  NotBuilt("GuildChatView::OnCloseFriendsPanelButton");
}
void GuildChatView::OnMailboxPanelButton() {
  NotBuilt("GuildChatView::OnMailboxPanelButton");
}
void GuildChatView::OnRequestTokensButtonClicked() {
  NotBuilt("GuildChatView::OnRequestTokensButtonClicked");
}
void GuildChatView::ScrollToFirstActive() {
  NotBuilt("GuildChatView::ScrollToFirstActive");
}
void GuildChatView::OnSendClicked() {
  NotBuilt("GuildChatView::OnSendClicked");
}
void GuildChatView::OnComposeComplete() {
  NotBuilt("GuildChatView::OnComposeComplete");
}
void GuildChatView::ScrollToBottom() {
  NotBuilt("GuildChatView::ScrollToBottom");
}

}  // namespace qorv
