// The player's own identity, with his friends, requests, blocked players and gifts as the friend service tells them. It
// is asked every half minute. What the player changes is changed here at once, and taken back when the service refuses.
//
// The local user holds the handle that counts; a new sign-in brings another one. The bodies stand in
// LocalPlayerHandle.cpp (lists and polling), FriendRequests.cpp, FriendGifts.cpp and OwnIdentity.cpp.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <utility>

#include "foundation/events/Event.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/SocialGift.h"

namespace qorv {

class EmailMessage;

class LocalPlayerHandle final : public PlayerHandle {
  QORV_TYPE(LocalPlayerHandle, PlayerHandle)
 public:
  using RequestCallback = std::function<void(PlayerHandleResult)>;
  using UsersCallback = std::function<void(const PlatformUsers&)>;
  using Providers = std::vector<AuthenProvider>;

  static constexpr float RELATIONSHIP_POLLING_INTERVAL = 30;  // seconds, unless the service wants another one

  // Can be combined.
  enum class Relationship : int32_t {
    None = 0,
    AccountFriend = 1,  // a friend at another network, who might become one here
    BlockedUser = 2,
    Friend = 4,
    FriendRequest = 8,  // to the player
    RecommendedFriend = 16,
    PendingFriend = 32  // a request of the player
  };

  // For one of a search for players: a place on a leaderboard.
  struct RecommendCriteria {
    enum class LeaderboardNameType : int32_t { Category, ID };
    enum class LeaderboardValueType : int32_t { Score, XP };
    LeaderboardNameType LeaderboardType = LeaderboardNameType::Category;
    LeaderboardValueType ValueType = LeaderboardValueType::Score;
    int64_t MaxValue = 0;
    int64_t MinValue = 0;
    std::string LeaderboardName;
  };

  // Why a name was refused: the first and last place of each bad piece.
  struct FilterDetail {
    std::vector<std::pair<int64_t, int64_t>> BadIndexes;
    std::string FailedText;
    std::string ServiceErrorReason;
  };

  // No poll is sent or counts while one of these exists.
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
  static inline Event<> OnFriendListUpdated;  // their gifts, too
  static inline Event<> OnFriendRequestsUpdated;
  static inline Event<> OnFriendStatsUpdated;  // how many there are, and may be
  static inline Event<> OnGiftStatsUpdated;
  static inline Event<> OnPendingFriendsUpdated;
  static inline Event<> OnRecommendedFriendsUpdated;
  static inline Event<AuthenProvider> OnAccountFriendsUpdated;
  static void NotifyAll();

  static inline int32_t RecommendedFriendLimit = 0;  // the most recommendations to ask for

  LocalPlayerHandle();
  ~LocalPlayerHandle() override;
  static Ref<LocalPlayerHandle> CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs = {});
  bool isFriend() const override { return true; }

  // --- Who belongs to whom ---
  int32_t CurrentFriendCount() const { return static_cast<int32_t>(m_friends.size()); }
  int32_t FriendRequestCount() const { return static_cast<int32_t>(m_friendRequests.size()); }
  int32_t MaximumFriendCount() const { return m_friendStats.Max; }
  int32_t OverallFriendCount() const { return m_friendStats.Num; }  // with those who were asked
  int32_t PendingFriendCount() const { return OverallFriendCount() - CurrentFriendCount(); }

  bool HasFriend(const IAuthUser* a_user) const { return Has(m_friends, a_user); }
  bool HasFriendRequest(const IAuthUser* a_user) const { return Has(m_friendRequests, a_user); }
  bool HasPendingFriend(const IAuthUser* a_user) const { return Has(m_pendingFriends, a_user); }
  bool HasBlockedUser(const IAuthUser* a_user) const { return Has(m_blockedUsers, a_user); }
  bool HasAccountFriend(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  static bool HasRecommendedFriend(const IAuthUser* a_user) { return Has(s_recommendedFriends, a_user); }

  // Once the service was asked for the first time. Account friends need providers, the others must have none.
  void LoadUsersByRelationship(Relationship a_relationship, UsersCallback a_onLoaded, Providers a_providers = {});

  // --- Changes. Each tells its result, once; MissingRequired: it could not even be asked for ---
  void SendFriendRequest(IAuthUser* a_user,
                         RequestCallback a_onDone);  // accepts that of the other one, if there is one
  void AcceptFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void DeclineFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void BlockUser(IAuthUser* a_user, RequestCallback a_onDone);
  void Unfriend(IAuthUser* a_user, RequestCallback a_onDone);
  void CancelFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void Unblock(IAuthUser* a_user, RequestCallback a_onDone);
  void IgnoreRecommendation(IAuthUser* a_user, RequestCallback a_onDone);
  static void AddRecommendation(IAuthUser* a_user, RequestCallback a_onDone);
  // Players who fit all criteria; none when the service refuses.
  static void FindRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                     std::vector<RecommendCriteria> a_criteria);
  void CullRecommendedFriends(int32_t a_inactivityHours);  // drops those who were away so long

  // --- Gifts ---
  using Gifts = std::map<std::string, std::vector<std::string>>;  // names by the handle ids of the friends
  using AllGiftStats = std::map<std::string, SocialGiftStats>;    // by names
  const Gifts& SocialGifts() const { return m_receivedGifts; }    // those that wait
  const AllGiftStats& GiftStats() const { return m_giftStats; }
  std::optional<SocialGiftStats> GetSocialGiftStats(const std::string& a_giftName) const;
  // Of one kind, or of all without a name.
  void ModifyGiftStats(const std::string& a_giftName, int32_t a_amount, SocialGiftStats::Modification a_modification);
  bool HasGift(const IAuthUser* a_user) const;
  bool SentGiftToAll(const std::string& a_giftName) const;
  // From one friend, or from all without one; of one kind, or of all without a name.
  void CollectGifts(IAuthUser* a_friend, RequestCallback a_onDone, std::string a_giftName = "");
  void SendGifts(RequestCallback a_onDone, std::string a_giftName = "");  // to all friends

  // --- Polling ---
  // This is the handle of the local user from now on. The first one in a run starts the polling, others ask at once.
  void PollNow();
  // Whoever pauses it has to end the pause.
  static void RelationshipPollingPause(bool a_pauses);

  // --- The player himself ---
  // An empty text changes nothing. a_onFiltered: told before the result, when the service says what is bad.
  static void SetPlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                              std::function<void(const FilterDetail&)> a_onFiltered = nullptr);
  // What the account service tells now goes into the handle of the local user.
  static void DownloadPlayerHandle(RequestCallback a_onDone);
  void ResubmitAccountFriends();  // the service matches the player's friends at other networks anew
  static void SendEmailInvitation(const std::vector<std::string>& a_recipients);

 private:
  using IDs = std::vector<std::string>;  // of handles, without doubles, in the order of the service
  using AccountFriends = std::array<IDs, NUM_AUTHENTICATORS>;
  using AccountFlags = std::array<bool, NUM_AUTHENTICATORS>;
  using User = InterfaceRef<IAuthUser>;
  using Keeper = Ref<LocalPlayerHandle>;
  struct FriendStats {
    int32_t Max = 0;
    int32_t Num = 0;
    bool operator==(const FriendStats&) const = default;
  };

  // What changes at once beside the friendship that is begun or ended, to be taken back.
  struct Dropped {
    AccountFlags accounts{};
    bool isRecommended = false;
    bool HasAccount() const;
  };

  static bool Has(const IDs& a_ids, const IAuthUser* a_user);
  static User Hold(IAuthUser* a_user);
  static LocalPlayerHandle* Current();  // may be none
  static Ref<QVWWW::Request> PostToFriends(const char* a_method, WebForm a_form);
  static WebForm FormAbout(const User& a_user);
  static bool IsKnown(const User& a_user);  // has a handle

  // --- What the service tells ---
  static Routine PollRelationshipStatus();
  void Apply(const Json& a_reply);
  void ReadFriendStats(const Json& a_reply);
  static Handles ReadHandles(const Json& a_records);
  static bool Replace(IDs& a_ids, const Handles& a_handles);  // whether it has changed
  void ReadList(IDs& a_ids, const Json& a_records, const Event<>& a_changed);
  void ReadFriends(const Json& a_records);
  void ForgetFormerFriends(const IDs& a_before);
  bool ReadGifts(const Json& a_friends);
  void ReadGiftStats(const Json& a_records);
  void ReadAccountFriends(const Json& a_friends);
  static void ReadRecommended(const Json& a_reply, bool a_replaces, UsersCallback a_onLoaded);
  static void ReadInvitation(const Json& a_reply);

  // --- Changes at once. They tell whether there was something to change ---
  static bool Add(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed);
  static bool Remove(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed);
  void Count(int32_t a_change);
  bool AddFriend(const IAuthUser& a_user);
  bool RemoveFriend(const IAuthUser& a_user);
  bool AddPending(const IAuthUser& a_user);
  bool RemovePending(const IAuthUser& a_user);
  AccountFlags RemoveAccountFriend(const IAuthUser& a_user);
  void AddAccountFriend(const IAuthUser& a_user, const AccountFlags& a_flags);
  Dropped DropAsStranger(const IAuthUser& a_user);  // nobody recommends him any more
  void RestoreStranger(const IAuthUser& a_user, const Dropped& a_dropped);
  bool IsAccountFriend(const IAuthUser& a_user) const;
  bool IsOwn(const IAuthUser& a_user) const { return a_user.id() == id(); }

  static Routine WaitForUsers(Keeper a_self, Relationship a_relationship, UsersCallback a_onLoaded,
                              Providers a_providers);
  static Routine InviteFriend(Keeper a_self, User a_user, RequestCallback a_onDone);
  static Routine AcceptInvitation(Keeper a_self, User a_user, RequestCallback a_onDone);
  static Routine DeclineInvitation(Keeper a_self, User a_user, RequestCallback a_onDone);
  static Routine BlockRelationship(Keeper a_self, User a_user, RequestCallback a_onDone);
  static Routine RemoveRelationship(Keeper a_self, User a_user, Relationship a_relationship, RequestCallback a_onDone);
  static Routine AddRecommendedFriend(User a_user, RequestCallback a_onDone);
  static Routine GetRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                       std::vector<RecommendCriteria> a_criteria);

  Gifts TakeGifts(const std::string& a_friendID, const std::string& a_giftName);
  static Routine CollectPendingGifts(Keeper a_self, User a_friend, std::string a_giftName, RequestCallback a_onDone);
  static Routine SendSocialGift(Keeper a_self, std::string a_giftName, RequestCallback a_onDone);

  static Routine SubmitAccountFriends(Keeper a_self);
  static Routine UpdatePlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                                    std::function<void(const FilterDetail&)> a_onFiltered);
  static Routine RetrievePlayerHandle(RequestCallback a_onDone);

  static inline IDs s_recommendedFriends;
  static inline std::string s_waitingForFriends;  // the account that was not polled yet

  Gifts m_receivedGifts;
  Gifts m_sentGifts;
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
