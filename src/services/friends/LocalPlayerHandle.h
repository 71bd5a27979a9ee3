// The handle of the local player, with the friends, friend requests, blocked users and gifts that the friend service
// returns. The service is polled every 30 seconds. Changes made by the player are applied locally at once, and reverted
// if the service rejects them.
//
// The local user owns the current handle (QorvUserManager::LocalPlayerHandle); each login creates a new one. The class
// is implemented in LocalPlayerHandle.cpp (lists and polling), FriendRequests.cpp, FriendGifts.cpp and OwnIdentity.cpp.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <utility>

#include "foundation/events/Event.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/SocialGift.h"

namespace qorv {

class LocalPlayerHandle final : public PlayerHandle {
  QORV_TYPE(LocalPlayerHandle, PlayerHandle)
 public:
  using RequestCallback = std::function<void(PlayerHandleResult)>;
  using UsersCallback = std::function<void(const PlatformUsers&)>;
  using Providers = std::vector<AuthenProvider>;

  static constexpr float RELATIONSHIP_POLLING_INTERVAL = 30;  // seconds, unless the service sets another interval

  // Flags that can be combined.
  enum class Relationship : int32_t {
    None = 0,
    AccountFriend = 1,  // a friend at a social network, but not in the game
    BlockedUser = 2,
    Friend = 4,
    FriendRequest = 8,  // sent to the player
    RecommendedFriend = 16,
    PendingFriend = 32  // sent by the player
  };

  // A condition for recommended players: a range of scores or XP on a leaderboard.
  struct RecommendCriteria {
    enum class LeaderboardNameType : int32_t { Category, ID };
    enum class LeaderboardValueType : int32_t { Score, XP };
    LeaderboardNameType LeaderboardType = LeaderboardNameType::Category;
    LeaderboardValueType ValueType = LeaderboardValueType::Score;
    int64_t MaxValue = 0;
    int64_t MinValue = 0;
    std::string LeaderboardName;
  };

  // Why a name was rejected. BadIndexes has the first and last position of each rejected part.
  struct FilterDetail {
    std::vector<std::pair<int64_t, int64_t>> BadIndexes;
    std::string FailedText;
    std::string ServiceErrorReason;
  };

  // While an instance exists, no poll is sent, and responses to earlier polls are discarded.
  class PauseRelationshipPolling {
   public:
    PauseRelationshipPolling() { ++s_count; }
    ~PauseRelationshipPolling() { --s_count; }
    PauseRelationshipPolling(const PauseRelationshipPolling&) = delete;
    PauseRelationshipPolling& operator=(const PauseRelationshipPolling&) = delete;
    static bool IsPaused() { return s_count > 0; }

   private:
    static inline int32_t s_count = 0;
  };

  static inline Event<> OnBlockListUpdated;
  static inline Event<> OnFriendListUpdated;  // also raised when their gifts change
  static inline Event<> OnFriendRequestsUpdated;
  static inline Event<> OnFriendStatsUpdated;  // the current and maximum number of friends
  static inline Event<> OnGiftStatsUpdated;
  static inline Event<> OnPendingFriendsUpdated;
  static inline Event<> OnRecommendedFriendsUpdated;
  static inline Event<AuthenProvider> OnAccountFriendsUpdated;
  static void NotifyAll();

  static inline int32_t RecommendedFriendLimit = 0;  // maximum number of recommendations to request per poll

  LocalPlayerHandle();
  ~LocalPlayerHandle() override;
  static Ref<LocalPlayerHandle> CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs = {});
  bool isFriend() const override { return true; }

  // --- Relationships ---
  int32_t CurrentFriendCount() const { return static_cast<int32_t>(m_friends.size()); }
  int32_t FriendRequestCount() const { return static_cast<int32_t>(m_friendRequests.size()); }
  int32_t MaximumFriendCount() const { return m_friendStats.Max; }
  int32_t OverallFriendCount() const { return m_friendStats.Num; }  // includes players who have not accepted yet
  int32_t PendingFriendCount() const { return OverallFriendCount() - CurrentFriendCount(); }

  bool HasFriend(const IAuthUser* a_user) const { return Has(m_friends, a_user); }
  bool HasFriendRequest(const IAuthUser* a_user) const { return Has(m_friendRequests, a_user); }
  bool HasPendingFriend(const IAuthUser* a_user) const { return Has(m_pendingFriends, a_user); }
  bool HasBlockedUser(const IAuthUser* a_user) const { return Has(m_blockedUsers, a_user); }
  bool HasAccountFriend(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  static bool HasRecommendedFriend(const IAuthUser* a_user) { return Has(s_recommendedFriends, a_user); }

  // Waits for the first response of the friend service. a_providers is required for Relationship::AccountFriend and
  // must be empty otherwise.
  void LoadUsersByRelationship(Relationship a_relationship, UsersCallback a_onLoaded, Providers a_providers = {});

  // --- Changing relationships ---
  // Each callback is called once. MissingRequired means that the request is not possible and was not sent.
  void SendFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);  // or accepts a request from a_user
  void AcceptFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void DeclineFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void BlockUser(IAuthUser* a_user, RequestCallback a_onDone);
  void Unfriend(IAuthUser* a_user, RequestCallback a_onDone);
  void CancelFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void Unblock(IAuthUser* a_user, RequestCallback a_onDone);
  void IgnoreRecommendation(IAuthUser* a_user, RequestCallback a_onDone);
  static void AddRecommendation(IAuthUser* a_user, RequestCallback a_onDone);
  // Finds players who match all criteria. The list is empty if the request fails.
  static void FindRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                     std::vector<RecommendCriteria> a_criteria);
  void CullRecommendedFriends(int32_t a_inactivityHours);  // removes players who were inactive for that long

  // --- Gifts ---
  using Gifts = std::map<std::string, std::vector<std::string>>;  // gift names by the friends' handle ids
  using AllGiftStats = std::map<std::string, SocialGiftStats>;    // by gift name
  const Gifts& SocialGifts() const { return m_receivedGifts; }    // not collected yet
  const AllGiftStats& GiftStats() const { return m_giftStats; }
  std::optional<SocialGiftStats> GetSocialGiftStats(const std::string& a_giftName) const;
  // If a_giftName is empty, all kinds of gifts are changed.
  void ModifyGiftStats(const std::string& a_giftName, int32_t a_amount, SocialGiftStats::Modification a_modification);
  bool HasGift(const IAuthUser* a_user) const;
  bool SentGiftToAll(const std::string& a_giftName) const;
  // If a_friend is null, collects the gifts of all friends. If a_giftName is empty, collects all kinds of gifts.
  void CollectGifts(IAuthUser* a_friend, RequestCallback a_onDone, std::string a_giftName = "");
  void SendGifts(RequestCallback a_onDone, std::string a_giftName = "");  // to all friends

  // --- Polling ---
  // Must be called when this handle becomes that of the local user. The first call starts the polling; later calls also
  // send a poll immediately.
  void PollNow();
  // Polling stays paused until this is called with false.
  static void RelationshipPollingPause(bool a_pauses);

  // --- Name and avatar ---
  // An empty string leaves the name or the avatar unchanged. If the service says why the name is not allowed,
  // a_onFiltered is called before a_onDone.
  static void SetPlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                              std::function<void(const FilterDetail&)> a_onFiltered = nullptr);
  // Loads the local user's handle from the account service again.
  static void DownloadPlayerHandle(RequestCallback a_onDone);
  void ResubmitAccountFriends();  // sends the player's friends at social networks to the service again
  static void SendEmailInvitation(const std::vector<std::string>& a_recipients);

 private:
  using IDs = std::vector<std::string>;  // handle ids without duplicates, in the service's order
  using AccountFriends = std::array<IDs, NUM_AUTHENTICATORS>;
  using AccountFlags = std::array<bool, NUM_AUTHENTICATORS>;
  using User = InterfaceRef<IAuthUser>;
  using HandleRef = Ref<LocalPlayerHandle>;
  struct FriendStats {
    int32_t Max = 0;
    int32_t Num = 0;
    bool operator==(const FriendStats&) const = default;
  };

  // Lists from which RemoveSuggestion has removed a user, for reverting the change.
  struct RemovedSuggestion {
    AccountFlags accounts{};
    bool isRecommended = false;
    bool HasAccount() const;
  };

  static bool Has(const IDs& a_ids, const IAuthUser* a_user);
  static User Hold(IAuthUser* a_user);
  static LocalPlayerHandle* Current();  // may be null
  static Ref<QVWWW::Request> PostToFriends(const char* a_method, WebForm a_form);
  static WebForm FormAbout(const User& a_user);
  static bool IsKnown(const User& a_user);  // true if the user has a handle id

  // --- Polling and parsing responses ---
  static Routine PollRelationshipStatus();
  void Apply(const Json& a_reply);
  void ReadFriendStats(const Json& a_reply);
  static Handles ReadHandles(const Json& a_records);
  static bool Replace(IDs& a_ids, const Handles& a_handles);  // returns whether the players have changed
  void ReadList(IDs& a_ids, const Json& a_records, const Event<>& a_changed);
  void ReadFriends(const Json& a_records);
  void ForgetFormerFriends(const IDs& a_before);
  bool ReadGifts(const Json& a_friends);
  void ReadGiftStats(const Json& a_records);
  void ReadAccountFriends(const Json& a_friends);
  static void ReadRecommended(const Json& a_reply, bool a_replaces, UsersCallback a_onLoaded);
  static void ReadInvitation(const Json& a_reply);

  // --- Local changes. They return false if there was nothing to change ---
  static bool Add(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed);
  static bool Remove(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed);
  void Count(int32_t a_change);
  bool AddFriend(const IAuthUser& a_user);
  bool RemoveFriend(const IAuthUser& a_user);
  bool AddPending(const IAuthUser& a_user);
  bool RemovePending(const IAuthUser& a_user);
  AccountFlags RemoveAccountFriend(const IAuthUser& a_user);
  void AddAccountFriend(const IAuthUser& a_user, const AccountFlags& a_flags);
  // Removes the user from the recommendations and the account friends.
  RemovedSuggestion RemoveSuggestion(const IAuthUser& a_user);
  void RestoreSuggestion(const IAuthUser& a_user, const RemovedSuggestion& a_removed);
  bool IsAccountFriend(const IAuthUser& a_user) const;
  bool IsOwn(const IAuthUser& a_user) const { return a_user.id() == id(); }

  static Routine WaitForUsers(HandleRef a_self, Relationship a_relationship, UsersCallback a_onLoaded,
                              Providers a_providers);
  static Routine InviteFriend(HandleRef a_self, User a_user, RequestCallback a_onDone);
  static Routine AcceptInvitation(HandleRef a_self, User a_user, RequestCallback a_onDone);
  static Routine DeclineInvitation(HandleRef a_self, User a_user, RequestCallback a_onDone);
  static Routine BlockRelationship(HandleRef a_self, User a_user, RequestCallback a_onDone);
  static Routine RemoveRelationship(HandleRef a_self, User a_user, Relationship a_relationship,
                                    RequestCallback a_onDone);
  static Routine AddRecommendedFriend(User a_user, RequestCallback a_onDone);
  static Routine GetRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                       std::vector<RecommendCriteria> a_criteria);

  Gifts TakeGifts(const std::string& a_friendID, const std::string& a_giftName);
  static Routine CollectPendingGifts(HandleRef a_self, User a_friend, std::string a_giftName, RequestCallback a_onDone);
  static Routine SendSocialGift(HandleRef a_self, std::string a_giftName, RequestCallback a_onDone);

  static Routine SubmitAccountFriends(HandleRef a_self);
  static Routine UpdatePlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                                    std::function<void(const FilterDetail&)> a_onFiltered);
  static Routine RetrievePlayerHandle(RequestCallback a_onDone);

  static inline IDs s_recommendedFriends;
  static inline std::string s_waitingForFriends;  // CID of the account while it waits for its first poll

  Gifts m_receivedGifts;
  Gifts m_sentGifts;
  bool m_mayHaveLostGifts = false;  // the server may have counted gifts as collected, although the request failed
  AllGiftStats m_giftStats;
  FriendStats m_friendStats;
  IDs m_blockedUsers;
  IDs m_friendRequests;
  IDs m_friends;
  IDs m_pendingFriends;
  AccountFriends m_accountFriends;
  bool m_submittedAccountFriends = false;
};
QORV_ENUM(LocalPlayerHandle::Relationship)

constexpr LocalPlayerHandle::Relationship operator|(LocalPlayerHandle::Relationship a_left,
                                                    LocalPlayerHandle::Relationship a_right) {
  return static_cast<LocalPlayerHandle::Relationship>(static_cast<int32_t>(a_left) | static_cast<int32_t>(a_right));
}

}  // namespace qorv
