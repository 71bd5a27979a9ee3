#include "services/friends/LocalPlayerHandle.h"

#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/AccountUtility.h"
#include "services/login/LocalClientUser.h"

namespace qorv {

QORV_DESCRIBE(LocalPlayerHandle) {}

Ref<LocalPlayerHandle> LocalPlayerHandle::CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs) {
  Ref<LocalPlayerHandle> handle = New<LocalPlayerHandle>();
  handle->Construct(Read(a_record, a_accountIDs));
  return handle;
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
