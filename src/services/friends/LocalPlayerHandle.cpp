#include "services/friends/LocalPlayerHandle.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/AccountUtility.h"
#include "services/login/LocalClientUser.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LocalPlayerHandle::Relationship) {
  type.In<LocalPlayerHandle>();
  QORV_MEMBERS(LocalPlayerHandle::Relationship, None, AccountFriend, BlockedUser, Friend, FriendRequest,
               RecommendedFriend, PendingFriend);
}
QORV_DESCRIBE(LocalPlayerHandle) {}

Ref<LocalPlayerHandle> LocalPlayerHandle::CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs) {
  Ref<LocalPlayerHandle> handle = New<LocalPlayerHandle>();
  handle->Construct(Read(a_record, a_accountIDs));
  return handle;
}

void LocalPlayerHandle::LoadUsersByRelationship(Relationship /*a_relationship*/, UsersCallback a_onLoaded) {
  if (a_onLoaded) a_onLoaded({});
}
void LocalPlayerHandle::SendFriendRequest(IAuthUser* /*a_user*/, RequestCallback a_onDone) {
  if (a_onDone) a_onDone(PlayerHandleResult::Unknown);
}
void LocalPlayerHandle::AcceptFriendRequest(IAuthUser* /*a_user*/, RequestCallback /*a_onDone*/) {
  NotBuilt("LocalPlayerHandle::AcceptFriendRequest");
}
void LocalPlayerHandle::DeclineFriendRequest(IAuthUser* /*a_user*/, RequestCallback /*a_onDone*/) {
  NotBuilt("LocalPlayerHandle::DeclineFriendRequest");
}
void LocalPlayerHandle::BlockUser(IAuthUser* /*a_user*/, RequestCallback /*a_onDone*/) {
  NotBuilt("LocalPlayerHandle::BlockUser");
}

bool LocalPlayerHandle::HasGift(IAuthUser* a_user) const {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  return handle && !handle->id().empty() && m_receivedGifts.contains(handle->id());
}
void LocalPlayerHandle::CollectGifts(IAuthUser* /*a_friend*/, RequestCallback /*a_onDone*/) {
  NotBuilt("LocalPlayerHandle::CollectGifts");
}

void LocalPlayerHandle::PollNow() {}
void LocalPlayerHandle::RelationshipPollingPause(bool /*a_pauses*/) {}

void LocalPlayerHandle::DownloadPlayerHandle(RequestCallback a_onDone) {
  Runnable::Run(RetrievePlayerHandle(std::move(a_onDone)), "RetrievePlayerHandleDownload");
}
Routine LocalPlayerHandle::RetrievePlayerHandle(RequestCallback a_onDone) {
  const Ref<QVWWW::Request> request = Post("getMyAvatarInfo", AccountForm());
  co_await request;
  Json reply;
  const PlayerHandleResult result = ParseResponse(*request, reply);
  LocalClientUser* user = QorvUserManager::LocalClientUser();
  if (result == PlayerHandleResult::Success && user) {
    AccountIDs accounts;
    for (int32_t i = 0; i < NUM_AUTHENTICATORS && user->playerHandle(); ++i) {
      const auto provider = static_cast<AuthenProvider>(i);
      const std::string id = user->playerHandle()->GetAccountID(provider);
      if (AccountUtility::IsValidAccountID(id)) accounts[provider] = id;
    }
    user->UpdatePlayerHandle(CreateFromJSON(reply, accounts));
    user->ClearImage();
  }
  if (a_onDone) a_onDone(result);
}

}  // namespace qorv
