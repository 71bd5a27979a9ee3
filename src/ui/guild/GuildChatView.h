// The main screen of the player's guild: the guild's card, its chat, requesting and donating tokens, and buttons for
// members, guild safe, friends and mailbox. Opened by TownHUDUI.
//
// Implemented in GuildChatView.cpp (screen), GuildHubChat.cpp (chat) and GuildHubTokens.cpp (tokens).
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/ids/GUID.h"
#include "foundation/time/DateTime.h"
#include "ui/chat/ChatScreen.h"

namespace qorv {

class ArsenalTokenEntry;
class GuildInfoView;
class GuildSafeView;
class Label;
class LocalizationText;
class LogSubSystem;
class NumChildrenChanged;
class Picture;
class PvPBandTemplate;
class QorvGuildInfo;
class QorvGuildMemberInfo;
class ResourceShowerSettings;
class TokenDonationResponse;
class TokenRequest;
class TokenRequestData;
class TokenRequestPickerUI;

class GuildChatView final : public ChatScreen {
  QORV_TYPE(GuildChatView, ChatScreen)
 public:
  static LogSubSystem& SubSys;
  static constexpr int32_t DONATION_ACHIEVEMENT_GROUP_ID = 12;

  class ChatCullNodeData final : public MessageRow {
    QORV_TYPE(ChatCullNodeData, MessageRow)
   public:
    ChatCullNodeData(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message, bool a_isBulletin,
                     bool a_isFakeRequest);
    ~ChatCullNodeData() override;
    void SetTokenRequest(Ref<qorv::TokenRequest> a_request, Ref<QorvGuildMemberInfo> a_member);
    const Ref<qorv::TokenRequest>& TokenRequest() const { return m_tokenRequest; }  // may be null
    bool IsBulletin() const { return m_isBulletin; }
    bool IsFakeRequest() const { return m_isFakeRequest; }
    QorvGuildMemberInfo* Member() const { return m_member.Get(); }  // the author of the token request; may be null

   protected:
    void GetPoolInstance() override;

   private:
    void ShowTokenRequest();

    Ref<qorv::TokenRequest> m_tokenRequest;
    bool m_isBulletin;
    bool m_isFakeRequest;
    Ref<QorvGuildMemberInfo> m_member;
  };

  GuildChatView();
  ~GuildChatView() override;

  static Event<bool> OnOpened;              // argument: true when opened, false when closed
  static DateTime LastOpenTime;             // older token requests do not notify the player
  static bool Preloading;                   // true if the screen is created in advance, without being shown
  static int32_t numDonationNotifications;  // requests that the player can donate to; set by CanDonateTokens

  static GuildChatView* Instance();  // null if the screen is not open

  // --- Tokens. Also usable if the screen is not open ---
  static bool CanRequestTokens();
  static bool CanDonateTokens();  // true if there is a new request to which the player can donate
  static bool ShouldNotifyPlayerAboutRequest(const TokenRequest& a_request, int32_t a_dailyDonateTotal,
                                             const PvPBandTemplate& a_currentBandTemplate);
  // Uses the number of tokens that the player has donated today.
  static bool ShouldNotifyPlayerAboutRequest(const TokenRequest& a_request);

  void PlayRevealAnim(bool a_playerShowAnim);
  void CloseButtonClicked(bool a_playExitAnim);
  void ShowGuildMembersView();
  void UpdateMembershipRequestsCount();
  void ForceRefreshRequestButton();
  void OnGuildChannelPolled(const Messages& a_batch);  // receives new chat messages

  // --- Buttons ---
  void OnCloseClicked() { CloseButtonClicked(true); }
  void OnShowMembersButtonClicked();
  void OnGuildSafeInfoButtonClicked();
  void ShowGuildSearchView();
  void ShowEditGuildView();
  void OnFriendsPanelButton();
  void OnCloseFriendsPanelButton();
  void OnMailboxPanelButton();
  void OnRequestTokensButtonClicked();
  void ScrollToFirstActive();  // scrolls to a token request that the player has not seen yet

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  void FinishClose() override;
  std::string Channel() const override { return m_memberChatChannel; }
  GuildInfo* Guild() const override;
  void OnTownVisit() override { CloseButtonClicked(false); }

 private:
  using Node = Ref<ChatCullNodeData>;

  // --- Screen ---
  void OnGuildInfoUpdated();
  void OnPlayerGuildMembersUpdated() { OnReceiveMembers(); }
  void OnReceiveMembers();
  void CloseWithPanels(bool a_playExitAnim);
  void OnRemovedFromGuild();
  void OnMembershipRevoked();
  void OnResourceBarClicked() { CloseWithPanels(false); }
  void OnStoreOpen();
  void OnStoreClose();
  void LowerNameplateIfInTheWay(NumChildrenChanged* a_screens);
  void UpdateView();
  void FollowChannel();
  void LeaveChannel();
  void ForgetMessages();
  void OfferMasterRole();
  void AttemptReplaceMasterPayment();
  void ReplaceMaster(int32_t a_primaryCost, int32_t a_secondaryCost);

  // --- Chat ---
  void InitChatMessages();
  void PollChatMessages();
  void UpdateNewMessages(const Messages& a_batch);
  Node AddChatMessage(const Ref<Chat::Message>& a_msg, bool a_isBulletin, bool a_fakeRequest);
  Node FindNode(const Chat::Message* a_message) const;
  void RemoveNode(const Chat::Message* a_message);
  void UpdateBulletinMessage();
  void UpdatePrompts();
  void ShowEmptyPrompt();
  void OnDeleteChatMessage(ChatMessageEntry& a_line);
  void OnShowDetails(QorvGuildMemberInfo& a_member);

  // --- Requesting tokens ---
  Routine RequestButtonCR();
  float ShowTimer(TimeSpan a_left, TimeSpan a_whole);  // returns the seconds until the next update
  static TokenRequest* GetLocalPlayerActiveTokenRequest();
  void OnTokensRequested(ArsenalTokenEntry* a_token);
  void OnTokenRequestPickerClosed();
  void OnTokensRequestDone(const TokenRequestData& a_data, bool a_isAccepted);
  void CreateFakeTokenRequest(const Ref<TokenRequestData>& a_data);
  void RemoveFakeRequestMessage(const TokenRequestData& a_data);
  void OnGuildInfoRetrieved();
  void OnRetrievedGuildForTokenRequests(const QorvGuildInfo* a_guild, const Messages& a_messages);
  void OnTokenRequestUpdated(ChatMessageEntry& a_line, TokenRequest& a_request, QorvGuildMemberInfo& a_member);

  // --- Donating tokens ---
  void OnDonationSubmitted(ChatMessageEntry& a_record, int32_t a_amount);
  void OnDonated(const GUID& a_requestID, const TokenDonationResponse& a_gift);
  void OnDonationFailed(const GUID& a_requestID, const Ref<LocalizationText>& a_why);
  bool CanGive(const TokenRequest& a_request) const;
  void DisableGiftsOverLimit();
  void UpdateRequests();
  void EndGift(const GUID& a_requestID);
  Node FindRequest(const GUID& a_requestID) const;
  void CheckGifts();  // removes donations that QorvGuildManager has discarded without a callback
  void EvaluateTokenRequestsAreActiveForJumpIndicator();
  Routine DelayedTokenEvaluation();
  bool IsOpenRequest(const ChatCullNodeData& a_node) const;
  void TokenRequestViewed(NumChildrenChanged* a_watcher);
  void ShowJumpToRequest();
  static void VerifyDonationAmount();
  static int32_t GetNumberOfDonationsInAchievement();

  // Set by the .tree file.
  Ref<Label> m_titleText;
  Ref<Label> m_guildsTabTitleText;
  Ref<Label> m_closeFriendsTabTitleText;
  Ref<Label> m_friendsTabTitleText;
  Ref<Label> m_mailboxTabTitleText;
  Ref<GuildInfoView> m_GuildInfoView;
  Ref<SceneObject> m_AwaitingCountGO;
  Ref<Label> m_AwaitingCountText;
  Ref<GuildSafeView> m_GuildSafeView;  // not used
  int32_t m_GuildSafeInfoPanelTID = 0;
  Ref<Button> m_RequestTokensButton;
  Ref<SceneObject> m_RequestTokensNotif;
  Ref<Button> m_EditGuildButton;
  Ref<Button> m_GuildMemberListButton;
  Ref<SceneObject> m_TimerGO;
  Ref<Visual> m_TimerText;
  Ref<Picture> m_TimerProgressFillImage;
  Ref<SceneObject> m_CannotRequestTokens_TooNewGO;
  Ref<SceneObject> m_CannotRequestTokens_OutstandingRequestGO;
  int32_t m_chatMessageTID = 0;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  int32_t m_guildSearchUITID = 0;
  int32_t m_guildCreateEditUITID = 0;
  int32_t m_GuildMembersViewTID = 0;
  int32_t m_closeFriendsPanelTID = 0;
  int32_t m_friendsPanelTID = 0;
  int32_t m_mailboxPanelTID = 0;
  Ref<SceneObject> m_MailboxNotification;
  Ref<SceneObject> m_friendsNotif;
  Ref<SceneObject> m_jumpToFirstActiveTokenGO;
  Ref<Visual> m_jumpToActiveTokenCountText;
  Ref<LocalizationText> m_titleLT;

  Ref<LocalizationText> m_guildsTabTitleLT;
  Ref<LocalizationText> m_closeFriendsTabTitleLT;
  Ref<LocalizationText> m_friendsTabTitleLT;
  Ref<LocalizationText> m_mailboxTabTitleLT;
  Ref<LocalizationText> m_ReplaceEmptyGuildMasterRoleMessageLT;
  Ref<LocalizationText> m_UsurpGuildMasterErrorT;
  RoutineHandle m_requestButtonUpdateCR;
  std::string m_memberChatChannel;  // the chat channel that is polled; may be empty
  std::unordered_map<const Chat::Message*, Node> m_entries;
  RoutineHandle m_activeTokenCheckCR;
  Node m_localFakeRequestMessage;  // placeholder for a token request until the server returns it
  std::unordered_set<int32_t> m_seenSystemMessages;
  bool m_polling = false;
  bool m_isNameplateInTheWay = false;  // lowered, because another screen is open above this one
  bool m_replaceGuildMasterPopupSeen = false;
  Ref<Chat::Message> m_bulletinMessage;
  bool m_requestingTokens = false;
  bool m_collectTokenRequests = true;  // true until the jump button has been updated for the first time
  std::vector<Node> m_tokenCullNodeData;
  // Chat messages by request id, for requests that the guild data does not contain yet.
  std::map<std::string, Ref<Chat::Message>> m_pendingTokenRequests;
  Ref<TokenRequestPickerUI> m_requestPicker;  // CloseWithPanels also closes m_requestPicker and m_safePopup
  Ref<GuildSafeView> m_safePopup;
  std::map<GUID, int32_t> m_gifts;  // unconfirmed donations: number of tokens by request id
};

}  // namespace qorv
