// The screen of the player's friends: those he has, asked, blocked or might like, and a search by name. The town HUD
// opens it, and the screens of guild and mail.
#pragma once

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class FriendEntry;
class IAuthUser;
class QorvFriendData;

class FriendsUI final : public QorvBaseUI {
  QORV_TYPE(FriendsUI, QorvBaseUI)
 public:
  FriendsUI();
  ~FriendsUI() override;

  static FriendsUI* Instance();  // the open one; may be none
  static bool HasActions();      // something waits for the player

  void PlayRevealAnim(bool a_playShowAnim);
  void MailboxTabClicked();
  void GuildTabClicked();
  void CloseButtonClicked(bool a_playExitAnim);
  void Refresh();
  void OnVisitTown();

  // --- What its rows ask for ---
  void ShowPlayerDetails(QorvFriendData* a_friend, bool a_isPending);
  void AddFriend(FriendEntry* a_entry);
  void ShowConfirmRemoveFriendPrompt(QorvFriendData* a_friend);
  void ShowConfirmRemovePendingFriendPrompt(QorvFriendData* a_friend);
  void UnblockUser(FriendEntry* a_entry);

  // --- Its controls ---
  void ShowSearchButtonToggled(bool a_enabled);
  void EditButtonToggled(bool a_enabled);
  void ShowInfoButtonToggled(bool a_enabled);
  void SearchButtonClicked();
  void OnClearFriendInputFieldClicked();
  void OnSearchInputFieldEdit();
  void OnSearchInputEditEnd();
};

}  // namespace qorv
