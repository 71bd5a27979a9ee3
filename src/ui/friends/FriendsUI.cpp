#include "ui/friends/FriendsUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FriendsUI) {
  QORV_METHODS(CloseButtonClicked, GuildTabClicked, MailboxTabClicked, ShowSearchButtonToggled, EditButtonToggled,
               ShowInfoButtonToggled, SearchButtonClicked, OnClearFriendInputFieldClicked, OnSearchInputFieldEdit,
               OnSearchInputEditEnd);
}

FriendsUI::FriendsUI() = default;
FriendsUI::~FriendsUI() = default;

FriendsUI* FriendsUI::Instance() {
  return nullptr;
}
bool FriendsUI::HasActions() {
  return false;
}

void FriendsUI::PlayRevealAnim(bool /*a_playShowAnim*/) {
  NotBuilt("FriendsUI::PlayRevealAnim");
}
void FriendsUI::MailboxTabClicked() {
  NotBuilt("FriendsUI::MailboxTabClicked");
}
void FriendsUI::GuildTabClicked() {
  NotBuilt("FriendsUI::GuildTabClicked");
}
void FriendsUI::CloseButtonClicked(bool /*a_playExitAnim*/) {
  NotBuilt("FriendsUI::CloseButtonClicked");
}
void FriendsUI::Refresh() {
  NotBuilt("FriendsUI::Refresh");
}
void FriendsUI::OnVisitTown() {
  NotBuilt("FriendsUI::OnVisitTown");
}
void FriendsUI::ShowPlayerDetails(QorvFriendData* /*a_friend*/, bool /*a_isPending*/) {
  NotBuilt("FriendsUI::ShowPlayerDetails");
}
void FriendsUI::AddFriend(FriendEntry* /*a_entry*/) {
  NotBuilt("FriendsUI::AddFriend");
}
void FriendsUI::ShowConfirmRemoveFriendPrompt(QorvFriendData* /*a_friend*/) {
  NotBuilt("FriendsUI::ShowConfirmRemoveFriendPrompt");
}
void FriendsUI::ShowConfirmRemovePendingFriendPrompt(QorvFriendData* /*a_friend*/) {
  NotBuilt("FriendsUI::ShowConfirmRemovePendingFriendPrompt");
}
void FriendsUI::UnblockUser(FriendEntry* /*a_entry*/) {
  NotBuilt("FriendsUI::UnblockUser");
}
void FriendsUI::ShowSearchButtonToggled(bool /*a_enabled*/) {
  NotBuilt("FriendsUI::ShowSearchButtonToggled");
}
void FriendsUI::EditButtonToggled(bool /*a_enabled*/) {
  NotBuilt("FriendsUI::EditButtonToggled");
}
void FriendsUI::ShowInfoButtonToggled(bool /*a_enabled*/) {
  NotBuilt("FriendsUI::ShowInfoButtonToggled");
}
void FriendsUI::SearchButtonClicked() {
  NotBuilt("FriendsUI::SearchButtonClicked");
}
void FriendsUI::OnClearFriendInputFieldClicked() {
  NotBuilt("FriendsUI::OnClearFriendInputFieldClicked");
}
void FriendsUI::OnSearchInputFieldEdit() {
  NotBuilt("FriendsUI::OnSearchInputFieldEdit");
}
void FriendsUI::OnSearchInputEditEnd() {
  NotBuilt("FriendsUI::OnSearchInputEditEnd");
}

}  // namespace qorv
