// The player's own identity, with his friends. The local user holds the one that counts.
#pragma once

#include <map>

#include "foundation/events/Event.h"
#include "services/friends/PlayerHandle.h"

namespace qorv {

class LocalPlayerHandle final : public PlayerHandle {
  QORV_TYPE(LocalPlayerHandle, PlayerHandle)
 public:
  using RequestCallback = std::function<void(PlayerHandleResult)>;
  using UsersCallback = std::function<void(const PlatformUsers&)>;

  // Can be combined.
  enum class Relationship : int32_t {
    None = 0,
    AccountFriend = 1,
    BlockedUser = 2,
    Friend = 4,
    FriendRequest = 8,
    RecommendedFriend = 16,
    PendingFriend = 32
  };

  static inline Event<> OnBlockListUpdated;
  static inline Event<> OnFriendListUpdated;  // their gifts, too
  static inline Event<> OnFriendRequestsUpdated;

  static inline int32_t RecommendedFriendLimit = 0;  // the most recommendations to ask for

  static Ref<LocalPlayerHandle> CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs = {});
  bool isFriend() const override { return true; }

  // --- Other players ---
  void LoadUsersByRelationship(Relationship a_relationship, UsersCallback a_onLoaded);
  void SendFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void AcceptFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void DeclineFriendRequest(IAuthUser* a_user, RequestCallback a_onDone);
  void BlockUser(IAuthUser* a_user, RequestCallback a_onDone);

  // --- Their gifts: the names of those that wait, by the handle ids of the friends ---
  using Gifts = std::map<std::string, std::vector<std::string>>;
  const Gifts& SocialGifts() const { return m_receivedGifts; }
  bool HasGift(IAuthUser* a_user) const;
  void CollectGifts(IAuthUser* a_friend, RequestCallback a_onDone);

  // Asks the friend service at once, for a handle that has taken the place of another.
  void PollNow();
  // The friend service is asked every half minute.
  static void RelationshipPollingPause(bool a_pauses);

  // What the account service tells now goes into the handle of the local user.
  static void DownloadPlayerHandle(RequestCallback a_onDone);

 private:
  static Routine RetrievePlayerHandle(RequestCallback a_onDone);

  Gifts m_receivedGifts;
};
QORV_ENUM(LocalPlayerHandle::Relationship)

}  // namespace qorv
