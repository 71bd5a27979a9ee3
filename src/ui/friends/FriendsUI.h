// The screen of the player's friends: those he has, asked, blocked or might like, and a search by name. The town HUD
// opens it, and the screens of guild and mail.
#pragma once

#include <array>
#include <vector>

#include "services/friends/LocalPlayerHandle.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/friends/FriendEntry.h"

namespace qorv {

class Button;
class CloseFriendsDisplayData;
class CloseFriendsUI;
class FadeGroup;
class LocalizationText;
class MadlibBlock;
class PlayerProfileDetailsUI;
class QorvInputField;

class FriendsUI final : public QorvBaseUI {
  QORV_TYPE(FriendsUI, QorvBaseUI)
 public:
  FriendsUI();
  ~FriendsUI() override;

  static FriendsUI* Instance();  // the open one; may be none
  static bool HasActions();      // something waits for the player
  // For texts that name somebody, and what went wrong with him.
  static Ref<MadlibBlock> Arguments(const std::string& a_name, std::optional<PlayerHandleResult> a_error = {});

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
  void OnFindFriends();  // leads a player without friends to the search
  void SendGiftsClicked();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  using FriendType = FriendEntry::FriendType;
  using Rows = std::vector<Ref<FriendEntry>>;
  enum Section { Friends, Pending, Blocked, Recommended, Searched, c_sections };

  bool IsAlive() const { return Running() && !IsClosing(); }
  // Passes on what answers the latest reload of the lists.
  LocalPlayerHandle::UsersCallback IfNew(void (FriendsUI::*a_show)(const PlatformUsers&));

  void UpdateFriendsList();
  void OnStandardUsersLoaded(const PlatformUsers& a_users);
  void OnPendingFriendsLoaded(const PlatformUsers& a_users);
  void OnBlockedUsersLoaded(const PlatformUsers& a_users);
  void OnFriendsUpdated();
  void OnAccountFriendsUpdated(AuthenProvider a_providerID);
  Routine ClearLoadingCR();
  void ShowCount();

  // The section above the lists; what it knows shows on their rows, too.
  void LoadCloseFriends();
  void ShowCloseFriends(const Ref<CloseFriendsDisplayData>& a_data);
  void OnCloseFriendsUpdated();
  void UpdateCloseFriendDetails(FriendEntry& a_entry);
  void UpdateEditButton();

  void UpdateRecommendedFriends();
  void OnRecommendedUsersLoaded(const PlatformUsers& a_users);

  void CreateFriendEntries(Section a_section, const PlatformUsers& a_users, FriendType a_type);
  Routine CreateFriendEntriesCR(Section a_section, PlatformUsers a_users, FriendType a_type, int32_t a_number);
  void ClearFriendEntries(Section a_section);
  void EnableEditMode(bool a_enabled, bool a_force);

  void UsersFound(const std::string& a_name, const PlatformUsers& a_users);
  void ShowSearching(bool a_show);
  void SetBusy(bool a_isBusy);
  void UpdateSearchButtons();
  void OnRequestSent(const Ref<FriendEntry>& a_entry, const Ref<QorvFriendData>& a_friend, PlayerHandleResult a_result);
  void OnFriendAdded(IAuthUser& a_user);
  void RemoveFriendConfirmed();
  void RemovePendingFriendConfirmed();
  void OnRemoved(const Ref<QorvFriendData>& a_friend);
  void OnUnblockConfirm(const Ref<QorvFriendData>& a_friend);
  void OnResourceBarClicked();

  // Set in the tree.
  Ref<Label> m_friendCountText;
  int32_t m_friendListItemTID = 0;
  Ref<SceneObject> m_loadingSpinner;
  Ref<FadeGroup> m_friendsContentCanvasGroup;
  Ref<QorvInputField> m_searchInputField;
  Ref<Button> m_searchButton;
  Ref<Button> m_endSearchButton;
  Ref<Button> m_editButton;
  Ref<SceneObject> m_exitEditButtonGO;
  Ref<SceneObject> m_searchingClickBlocker;
  std::vector<Ref<SceneObject>> m_sectionParents;  // by Section
  Ref<SceneObject> m_friendsHeading;
  Ref<SceneObject> m_noFriends;
  Ref<SceneObject> m_sendGifts;  // there while a friend has none of today
  Ref<SceneObject> m_GuildTabGO;
  Ref<SceneObject> m_infoPopup;
  int32_t m_mailboxTID = 0;
  Ref<SceneObject> m_MailboxNotification;
  Ref<LocalizationText> m_confirmRemoveFriendPromptLT;
  Ref<LocalizationText> m_confirmRemovePendingFriendPromptLT;
  Ref<LocalizationText> m_errorRemoveFriendPromptLT;
  Ref<LocalizationText> m_requestSentMessage;
  Ref<LocalizationText> m_requestErrorMessage;
  Ref<LocalizationText> m_userNotFoundMessage;
  Ref<LocalizationText> m_confirmUnblock;

  std::array<Rows, c_sections> m_rows;
  std::array<size_t, c_sections> m_counts{};    // with the rows that are still to come
  std::array<int32_t, c_sections> m_numbers{};  // of the lists; what is made for an older one stops
  int32_t m_load = 0;                           // of the lists; answers to older ones come too late
  bool isEditing = false;
  bool m_isRequestiongFriend = false;
  bool m_searching = false;
  bool m_loadRecommendedFriends = true;
  bool m_retryRecommended = false;
  bool m_recommendedWideSearch = false;
  bool m_isUpdateDue = false;  // lists have changed during the wide search
  Ref<FriendEntry> m_unblockingUser;
  Ref<QorvFriendData> m_friendToRemove;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  Ref<CloseFriendsUI> m_closeFriendsUI;
};

// Why a request for friendship did not reach the other one.
Ref<LocalizationText> FriendRequestError(PlayerHandleResult a_result);

}  // namespace qorv
