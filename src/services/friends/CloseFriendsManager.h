// Sends requests about close friends to the game server: invitations, rewards, and the list of close friends. It stores
// no data; after a change, screens request the whole CloseFriendsDisplayData again.
//
// All callbacks may be null. Rewards are granted before a_onDone is called.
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

  // Raised when the list of close friends may have changed without a successful request of the screen: after a lost
  // response, after the confirmation of an invitation, and when a user was blocked.
  static inline Event<> OnChanged;

  using Done = std::function<void()>;
  using Error = std::function<void(const std::string&)>;
  using Data = std::function<void(const Ref<CloseFriendsDisplayData>&)>;
  using Rewards = std::vector<Ref<LootTableRewards>>;  // in the order of the breakpoint's reward templates
  using Resources = std::map<Enums::RTYPE, int32_t>;

  // --- Invitations ---
  // If a_inviteTargetID is empty, the invitation is valid for anybody who gets a link with its id.
  void InviteCloseFriend(const std::string& a_inviteTargetID, int32_t a_slotIndex, bool a_isNewUser,
                         std::function<void(const GUID&)> a_onInvited, Done a_onError);
  // Also sends a normal friend request to the inviter.
  void AcceptCloseFriendInvite(const std::string& a_inviteSourceID, const std::string& a_inviteID,
                               Done a_onDone = nullptr, Error a_onError = nullptr);
  void CancelCloseFriendInvite(const std::string& a_inviteID, Done a_onDone = nullptr, Error a_onError = nullptr);
  // Completes an invitation of this player after the other player has accepted it.
  void ConfirmCloseFriendInvite(const std::string& a_inviteTargetID, const std::string& a_inviteID,
                                Done a_onDone = nullptr, Error a_onError = nullptr);
  void RemoveCloseFriend(const std::string& a_friendID, Done a_onDone = nullptr, Error a_onError = nullptr);

  // Sends a normal friend request.
  static void AskToBeFriends(const std::string& a_handleID);

  // --- Notifications to other players ---
  void SendCloseFriendAcceptInvitePN(const std::string& a_friendID, Done a_onDone = nullptr, Error a_onError = nullptr);
  void NotifyReceiverOfFriendRequest(const std::string& a_receiverID);  // for a normal friend request

  // --- CloseFriendsDisplayData, with the user of each slot loaded ---
  void GetCloseFriendsData(Data a_onLoaded, Error a_onError = nullptr);
  void GetCloseFriendsDataForPlayer(const std::string& a_playerID, Data a_onLoaded, Error a_onError = nullptr);

  // --- Rewards ---
  // a_slotIndex can be CloseFriendsDisplayData::GLOBAL_PROGRESSBAR_SLOT_INDEX.
  void CollectReward(int32_t a_slotIndex, int32_t a_breakpointIndex, std::function<void(const Rewards&)> a_onDone,
                     std::function<void(const Ref<LocalizationText>&)> a_onError);
  void CollectPooledCurrencyFromSlot(int32_t a_slotIndex, std::function<void(const Resources&)> a_onDone,
                                     Error a_onError);
  void AdvanceSlotProgressBar(int32_t a_slotIndex, int32_t a_amount, Done a_onDone = nullptr,
                              Error a_onError = nullptr);

 private:
  // If the response is lost, raises OnChanged instead of calling a_onDone or a_onError.
  static void SendCloseFriendRequest(const std::string& a_method, QVServiceClient::Form a_form, Done a_onDone,
                                     Error a_onError);
  static void LoadData(const std::string& a_method, QVServiceClient::Form a_form, Data a_onLoaded, Error a_onError);
};

}  // namespace qorv
