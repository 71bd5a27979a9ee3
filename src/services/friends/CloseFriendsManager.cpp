#include "services/friends/CloseFriendsManager.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/ids/GUID.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/ports/MessageBoxPort.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/rewards/GrantRewardLists.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsManager) {}

LogSubSystem& CloseFriendsManager::SubSys = LogSubSystem::Create("CloseFriendsManager", LogLevel::All);

using Response = QVServiceClient::ServiceResponse;

// --- Responses ---

static bool IsDone(const Response* a_response) {
  return a_response && a_response->StatusCode == QVServiceClient::OK;
}

// If the response says that the service is disabled, shows a message and returns true.
static bool HandleCloseFriendsDisabledError(const Response* a_response) {
  const bool isDisabled = a_response && a_response->StatusCode == QVServiceClient::ERROR &&
                          a_response->Error() == ErrorCodes::CloseFriendsDisabled;
  if (isDisabled) MessageBoxPort::Get().ShowMessage(LocSettings::Current().CloseFriendsServiceDisabled());
  return isDisabled;
}

using OnReply = std::function<void(const Response*)>;

static OnReply MakeOnReply(CloseFriendsManager::Done a_onDone, CloseFriendsManager::Error a_onError) {
  return [a_onDone = std::move(a_onDone), a_onError = std::move(a_onError)](const Response* a_response) {
    if (!a_response) return CloseFriendsManager::OnChanged.Raise();  // the request may have succeeded
    if (IsDone(a_response)) {
      if (a_onDone) a_onDone();
    } else if (!HandleCloseFriendsDisabledError(a_response) && a_onError) {
      a_onError(a_response->StatusMessage);
    }
  };
}

// For requests that the player cannot repeat. Makes up to four attempts to get a response. Does not use the queue of
// ServerActionManager, because it drops requests while the player is being reloaded.
static void SendWithRetries(const std::string& a_method, QVServiceClient::Form a_form, OnReply a_onReply) {
  const auto request = New<VTSRequest>(
      CloseFriendsManager::API + a_method, std::move(a_form), std::move(a_onReply),
      VTSRequest::Options{.callNormalCallbackOnFailure = true, .autoRetry = false, .retriesSilently = true});
  Runnable::Run(request->Process(), "CloseFriendRequest");
}

void CloseFriendsManager::SendCloseFriendRequest(const std::string& a_method, QVServiceClient::Form a_form,
                                                 Done a_onDone, Error a_onError) {
  const OnReply onReply = MakeOnReply(std::move(a_onDone), a_onError);
  const bool isSent = QVServiceClient::Request(API + a_method, std::move(a_form), onReply);
  if (!isSent && a_onError) a_onError("Failed to send request: " + a_method);
}

// --- Invitations ---

void CloseFriendsManager::InviteCloseFriend(const std::string& a_inviteTargetID, int32_t a_slotIndex, bool a_isNewUser,
                                            std::function<void(const GUID&)> a_onInvited, Done a_onError) {
  const auto onReply = [a_onInvited, a_onError](const Response* a_response) {
    const GUID invitation = IsDone(a_response) ? a_response->Get<GUID>() : GUID();
    if (!GUID::IsNull(invitation)) {
      if (a_onInvited) a_onInvited(invitation);
    } else if (!HandleCloseFriendsDisabledError(a_response) && a_onError) {
      a_onError();
    }
  };
  const bool isSent = QVServiceClient::Request(API + std::string("InviteCloseFriend"),
                                               {{"a_inviteTargetID", Value(a_inviteTargetID)},
                                                {"a_slotIndex", Value(a_slotIndex)},
                                                {"a_isNewUser", Value(a_isNewUser)}},
                                               onReply);
  if (!isSent && a_onError) a_onError();
  QorvAnalytics::CloseFriendInvite(QorvUserManager::LocalPlayerHandleID(), a_inviteTargetID, a_isNewUser, true);
}

void CloseFriendsManager::AskToBeFriends(const std::string& a_handleID) {
  QorvUserManager* users = QorvUserManager::Instance();
  if (!users) return;
  users->LoadUser(a_handleID, [](IAuthUser& a_user) {
    LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
    if (player) player->SendFriendRequest(&a_user, nullptr);
  });
}

void CloseFriendsManager::AcceptCloseFriendInvite(const std::string& a_inviteSourceID, const std::string& a_inviteID,
                                                  Done a_onDone, Error a_onError) {
  const std::string self = QorvUserManager::LocalPlayerHandleID();
  const auto onAccepted = [a_inviteSourceID, a_onDone] {
    AskToBeFriends(a_inviteSourceID);
    if (a_onDone) a_onDone();
  };
  SendWithRetries(
      "AcceptCloseFriendInvite",
      {{"a_handleID", Value(self)}, {"a_inviteSourceID", Value(a_inviteSourceID)}, {"a_inviteID", Value(a_inviteID)}},
      MakeOnReply(onAccepted, std::move(a_onError)));
  QorvAnalytics::CloseFriendResponse(a_inviteSourceID, self, true, true);
}

void CloseFriendsManager::CancelCloseFriendInvite(const std::string& a_inviteID, Done a_onDone, Error a_onError) {
  SendCloseFriendRequest("CancelCloseFriendInvite", {{"a_inviteID", Value(a_inviteID)}}, std::move(a_onDone),
                         std::move(a_onError));
  QorvAnalytics::CloseFriendResponse(QorvUserManager::LocalPlayerHandleID(), a_inviteID, false, true);
}

void CloseFriendsManager::ConfirmCloseFriendInvite(const std::string& a_inviteTargetID, const std::string& a_inviteID,
                                                   Done a_onDone, Error a_onError) {
  const auto onConfirmed = [a_onDone = std::move(a_onDone)] {
    if (a_onDone) a_onDone();
    OnChanged.Raise();
  };
  SendWithRetries("ConfirmCloseFriendInvite",
                  {{"a_inviteTargetID", Value(a_inviteTargetID)}, {"a_inviteID", Value(a_inviteID)}},
                  MakeOnReply(onConfirmed, std::move(a_onError)));
}

void CloseFriendsManager::RemoveCloseFriend(const std::string& a_friendID, Done a_onDone, Error a_onError) {
  SendCloseFriendRequest(
      "RemoveCloseFriend",
      {{"a_handleID", Value(QorvUserManager::LocalPlayerHandleID())}, {"a_friendID", Value(a_friendID)}},
      std::move(a_onDone), std::move(a_onError));
}

// --- Notifications to other players ---

void CloseFriendsManager::SendCloseFriendAcceptInvitePN(const std::string& a_friendID, Done a_onDone, Error a_onError) {
  SendCloseFriendRequest("SendCloseFriendAcceptInvitePN", {{"a_friendID", Value(a_friendID)}}, std::move(a_onDone),
                         std::move(a_onError));
}
void CloseFriendsManager::NotifyReceiverOfFriendRequest(const std::string& a_receiverID) {
  SendCloseFriendRequest(
      "NotifyNormalFriendRequest",
      {{"a_requesterId", Value(QorvUserManager::LocalPlayerHandleID())}, {"a_receiverId", Value(a_receiverID)}},
      nullptr, nullptr);
}

// --- Loading CloseFriendsDisplayData ---

// In seconds. LoadUser never calls back for a player who no longer exists. After this time, the data is delivered
// without that user.
static constexpr float c_longestWaitForUsers = 10;

namespace {
struct WaitingRecord {
  Ref<CloseFriendsDisplayData> record;
  CloseFriendsManager::Data onLoaded;
  size_t missing = 0;

  void Deliver() {
    if (const auto tell = std::exchange(onLoaded, nullptr)) tell(record);
  }
};
}  // namespace

static Routine DeliverLateCR(std::shared_ptr<WaitingRecord> a_waiting) {
  co_await RealSeconds(c_longestWaitForUsers);
  a_waiting->Deliver();
}

static void LoadUsersOf(const Ref<CloseFriendsDisplayData>& a_record, CloseFriendsManager::Data a_onLoaded) {
  const auto waiting = std::make_shared<WaitingRecord>(WaitingRecord{a_record, std::move(a_onLoaded)});
  QorvUserManager* users = QorvUserManager::Instance();
  for (const Ref<SlotDisplayData>& slot : a_record->m_slots) {
    if (!users || slot->m_state == Enums::CloseFriendSlotState::Empty || slot->m_handleID.empty()) continue;
    ++waiting->missing;
    users->LoadUser(slot->m_handleID, [waiting, slot](IAuthUser& a_user) {
      slot->m_user = {Ref<Object>(dynamic_cast<Object*>(&a_user)), &a_user};
      if (--waiting->missing == 0) waiting->Deliver();
    });
  }
  if (waiting->missing == 0) return waiting->Deliver();
  Runnable::Run(DeliverLateCR(waiting), "CloseFriendsWithoutUsers");
}

void CloseFriendsManager::LoadData(const std::string& a_method, QVServiceClient::Form a_form, Data a_onLoaded,
                                   Error a_onError) {
  constexpr const char* c_error = "Failed to load close friends data";
  const auto onReply = [a_onLoaded, a_onError](const Response* a_response) {
    if (const auto record = IsDone(a_response) ? a_response->Get<Ref<CloseFriendsDisplayData>>() : nullptr) {
      std::erase(record->m_slots, nullptr);
      return LoadUsersOf(record, a_onLoaded);
    }
    HandleCloseFriendsDisabledError(a_response);
    if (a_onError) a_onError(c_error);
  };
  const bool isSent = QVServiceClient::Request(API + a_method, std::move(a_form), onReply);
  if (!isSent && a_onError) a_onError(c_error);
}

void CloseFriendsManager::GetCloseFriendsData(Data a_onLoaded, Error a_onError) {
  LoadData("GetCloseFriendsData", {}, std::move(a_onLoaded), std::move(a_onError));
}
void CloseFriendsManager::GetCloseFriendsDataForPlayer(const std::string& a_playerID, Data a_onLoaded,
                                                       Error a_onError) {
  LoadData("GetCloseFriendsDataForPlayer", {{"a_playerID", Value(a_playerID)}}, std::move(a_onLoaded),
           std::move(a_onError));
}

// --- Rewards ---

void CloseFriendsManager::CollectReward(int32_t a_slotIndex, int32_t a_breakpointIndex,
                                        std::function<void(const Rewards&)> a_onDone,
                                        std::function<void(const Ref<LocalizationText>&)> a_onError) {
  const std::string details =
      Fill("Collecting rewards from Breakpoint Index:{0} SlotIndexD:{1}", a_breakpointIndex, a_slotIndex);
  const auto onReply = [details, a_onDone, a_onError](const Response* a_response) {
    const auto reply = IsDone(a_response) ? a_response->Get<Ref<CollectProgressBarRewardResponse>>() : nullptr;
    if (!reply) {
      HandleCloseFriendsDisabledError(a_response);
      if (a_onError) a_onError(LocSettings::Current().CloseFriendCollectRewardError());
      return;
    }
    GrantRewardLists(reply->Lists(), details);
    if (a_onDone) a_onDone(reply->m_rewards);
  };
  ServerActionManager::SendVTSRequest(API + std::string("CollectReward"),
                                      {{"a_slotIndex", Value(a_slotIndex)},
                                       {"a_breakpointIndex", Value(a_breakpointIndex)},
                                       {"a_handleID", Value(QorvUserManager::LocalPlayerHandleID())}},
                                      onReply, {.callNormalCallbackOnFailure = true});
}

void CloseFriendsManager::CollectPooledCurrencyFromSlot(int32_t a_slotIndex,
                                                        std::function<void(const Resources&)> a_onDone,
                                                        Error a_onError) {
  const auto onReply = [a_onDone, a_onError](const Response* a_response) {
    const auto resources = IsDone(a_response) ? a_response->Get<std::optional<Resources>>() : std::nullopt;
    const PlayerData* player = PlayerData::Current();
    if (!resources || !player) {
      if (!HandleCloseFriendsDisabledError(a_response) && a_onError) a_onError("Failed to colelct currency");
      return;
    }
    for (const auto& [type, amount] : *resources) {
      const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
      info->gameDetails = "Collect Close Friend Currency Pool";
      player->Info->IncrementResource(type, amount, info.Get());
    }
    if (a_onDone) a_onDone(*resources);
  };
  ServerActionManager::SendVTSRequest(API + std::string("CollectPooledCurrencyFromSlot"),
                                      {{"a_slotIndex", Value(a_slotIndex)}}, onReply,
                                      {.callNormalCallbackOnFailure = true});
}

void CloseFriendsManager::AdvanceSlotProgressBar(int32_t a_slotIndex, int32_t a_amount, Done a_onDone,
                                                 Error a_onError) {
  SendCloseFriendRequest("AdvanceSlotProgressBar", {{"a_slotIndex", Value(a_slotIndex)}, {"a_amount", Value(a_amount)}},
                         std::move(a_onDone), std::move(a_onError));
}

}  // namespace qorv
