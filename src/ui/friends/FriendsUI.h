// The friends screen: lists of friends, sent requests, blocked and recommended players, and a search by name. Opened by
// TownHUDUI, GuildChatView, GuildSearchUI, MailboxPanel and tutorials.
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

  static FriendsUI* Instance();  // null if the screen is not open
  static bool HasActions();      // true if close friends are available, but their tutorial is not completed
  // Returns the arguments NAME and, if a_error is set, ERR for message texts.
  static Ref<MadlibBlock> Arguments(const std::string& a_name, std::optional<PlayerHandleResult> a_error = {});

  void PlayRevealAnim(bool a_playShowAnim);
  void MailboxTabClicked();
  void GuildTabClicked();
  void CloseButtonClicked(bool a_playExitAnim);
  void Refresh();
  void OnVisitTown();

  // --- Called by FriendEntry ---
  void ShowPlayerDetails(QorvFriendData* a_friend, bool a_isPending);
  void AddFriend(FriendEntry* a_entry);
  void ShowConfirmRemoveFriendPrompt(QorvFriendData* a_friend);
  void ShowConfirmRemovePendingFriendPrompt(QorvFriendData* a_friend);
  void UnblockUser(FriendEntry* a_entry);

  // --- Controls ---
  void ShowSearchButtonToggled(bool a_enabled);
  void EditButtonToggled(bool a_enabled);
  void ShowInfoButtonToggled(bool a_enabled);
  void SearchButtonClicked();
  void OnClearFriendInputFieldClicked();
  void OnSearchInputFieldEdit();
  void OnSearchInputEditEnd();
  void OnFindFriends();  // focuses the search field; for players without friends
  void SendGiftsClicked();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  using FriendType = FriendEntry::FriendType;
  using Rows = std::vector<Ref<FriendEntry>>;
  enum Section { Friends, Pending, Blocked, Recommended, Searched, c_sections };

  bool IsAlive() const { return Running() && !IsClosing(); }
  // Returns a callback that calls a_show, unless the screen has closed or the lists were reloaded again.
  LocalPlayerHandle::UsersCallback IfNew(void (FriendsUI::*a_show)(const PlatformUsers&));

  void UpdateFriendsList();
  void OnStandardUsersLoaded(const PlatformUsers& a_users);
  void OnPendingFriendsLoaded(const PlatformUsers& a_users);
  void OnBlockedUsersLoaded(const PlatformUsers& a_users);
  void OnFriendsUpdated();
  void OnRecommendedFriendsUpdated();
  void OnAccountFriendsUpdated(AuthenProvider a_providerID);
  Routine ClearLoadingCR();
  void ShowCount();

  // The close friends section. Its data also decides which rows are marked as close friends.
  void LoadCloseFriends();
  void ShowCloseFriends(const Ref<CloseFriendsDisplayData>& a_data);
  void OnCloseFriendsUpdated();
  void UpdateCloseFriendDetails(FriendEntry& a_entry);
  void UpdateEditButton();

  void UpdateRecommendedFriends();
  void OnRecommendedUsersLoaded(const PlatformUsers& a_users);

  void CreateFriendEntries(Section a_section, const PlatformUsers& a_users, FriendType a_type);
  Routine CreateFriendEntriesCR(Section a_section, PlatformUsers a_users, FriendType a_type, int32_t a_number);
  void ClearFriendEntries(Section a_section, const PlatformUsers& a_remaining = {});
  void EnableEditMode(bool a_enabled, bool a_force);

  void UsersFound(const std::string& a_name, const PlatformUsers& a_users);
  void ShowSearching(bool a_show);
  void SetBusy(bool a_isBusy);
  void UpdateSearchButtons();
  void OnRequestSent(const Ref<FriendEntry>& a_entry, const Ref<QorvFriendData>& a_friend);
  void OnFriendAdded(IAuthUser& a_user);
  void RemoveFriendConfirmed();
  void RemovePendingFriendConfirmed();
  void OnRemoved(const Ref<QorvFriendData>& a_friend);
  void OnUnblockConfirm(const Ref<QorvFriendData>& a_friend);
  void OnResourceBarClicked();

  // Set by the .tree file.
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
  std::vector<Ref<SceneObject>> m_sectionParents;  // index: Section
  Ref<SceneObject> m_friendsHeading;
  Ref<SceneObject> m_noFriends;
  Ref<SceneObject> m_sendGifts;  // visible while a friend has not received today's gift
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
  std::array<size_t, c_sections> m_counts{};  // players per section, including rows that are not created yet
  // Per section; changed by ClearFriendEntries to stop CreateFriendEntriesCR.
  std::array<int32_t, c_sections> m_numbers{};
  int32_t m_load = 0;  // number of the latest reload; responses to earlier ones are ignored
  bool isEditing = false;
  bool m_isRequestiongFriend = false;
  bool m_searching = false;
  bool m_loadRecommendedFriends = true;
  bool m_retryRecommended = false;
  bool m_recommendedWideSearch = false;
  bool m_isUpdateDue = false;  // the lists have changed during the wide search
  Ref<FriendEntry> m_unblockingUser;
  Ref<QorvFriendData> m_friendToRemove;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  Ref<CloseFriendsUI> m_closeFriendsUI;
};

// Returns the message for a friend request that failed.
Ref<LocalizationText> FriendRequestError(PlayerHandleResult a_result);

}  // namespace qorv
