// Asks the game server for everything about close friends: who is one, invitations, and the rewards that they bring. It
// keeps nothing itself; after a change the screens read the whole record again.
//
// Each call may go without its callbacks. What was won is the player's before a_onDone is called.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "net/QVServiceClient.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class CloseFriendsDisplayData;
class GUID;
class LocalizationText;
class LogSubSystem;
class LootTableRewards;

class CloseFriendsManager final : public Singleton<CloseFriendsManager> {
  QORV_TYPE(CloseFriendsManager, Singleton<CloseFriendsManager>)
 public:
  static constexpr const char* API = "CloseFriendsAPI/";
  static LogSubSystem& SubSys;

  // The record has changed, or may have: an invitation was confirmed by mail, or an answer got lost.
  static inline Event<> OnChanged;

  using Done = std::function<void()>;
  using Error = std::function<void(const std::string&)>;
  using Data = std::function<void(const Ref<CloseFriendsDisplayData>&)>;
  using Rewards = std::vector<Ref<LootTableRewards>>;  // of the templates that a breakpoint names, in their order
  using Resources = std::map<Enums::RTYPE, int32_t>;

  // --- Invitations ---
  // Without a target for whoever gets a link with the id.
  void InviteCloseFriend(const std::string& a_inviteTargetID, int32_t a_slotIndex, bool a_isNewUser,
                         std::function<void(const GUID&)> a_onInvited, Done a_onError);
  // Then asks the inviter to be an ordinary friend, too.
  void AcceptCloseFriendInvite(const std::string& a_inviteSourceID, const std::string& a_inviteID,
                               Done a_onDone = nullptr, Error a_onError = nullptr);
  void CancelCloseFriendInvite(const std::string& a_inviteID, Done a_onDone = nullptr, Error a_onError = nullptr);
  // By the inviter, once it was accepted.
  void ConfirmCloseFriendInvite(const std::string& a_inviteTargetID, const std::string& a_inviteID,
                                Done a_onDone = nullptr, Error a_onError = nullptr);
  void RemoveCloseFriend(const std::string& a_friendID, Done a_onDone = nullptr, Error a_onError = nullptr);

  // As ordinary ones, too.
  static void AskToBeFriends(const std::string& a_handleID);

  // --- Notices to others ---
  void SendCloseFriendAcceptInvitePN(const std::string& a_friendID, Done a_onDone = nullptr, Error a_onError = nullptr);
  void NotifyReceiverOfFriendRequest(const std::string& a_receiverID);  // of an ordinary one

  // --- The record, with the users of all places ---
  void GetCloseFriendsData(Data a_onLoaded, Error a_onError = nullptr);
  void GetCloseFriendsDataForPlayer(const std::string& a_playerID, Data a_onLoaded, Error a_onError = nullptr);

  // --- Rewards ---
  // The slot -1 is the bar over all friends.
  void CollectReward(int32_t a_slotIndex, int32_t a_breakpointIndex, std::function<void(const Rewards&)> a_onDone,
                     std::function<void(const Ref<LocalizationText>&)> a_onError);
  void CollectPooledCurrencyFromSlot(int32_t a_slotIndex, std::function<void(const Resources&)> a_onDone,
                                     Error a_onError);
  void AdvanceSlotProgressBar(int32_t a_slotIndex, int32_t a_amount, Done a_onDone = nullptr,
                              Error a_onError = nullptr);

 private:
  static void SendCloseFriendRequest(const std::string& a_method, QVServiceClient::Form a_form, Done a_onDone,
                                     Error a_onError);
  static void LoadData(const std::string& a_method, QVServiceClient::Form a_form, Data a_onLoaded, Error a_onError);
};

}  // namespace qorv
