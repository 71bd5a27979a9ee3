/*
 * Turns ids, names or handles into users, with the active ClientSocial as the store of known ones.
 * A request keeps its distinct valid keys, asks for the handles of those not yet known, loads
 * their accounts at the linked providers, and stores the handles in ClientSocial. The callback's
 * users are read back from that store and not from the answers, so storing must come before
 * OnComplete. The active ClientSocial may change during a wait, which is why it is looked up again
 * after each one.
 */
#include "services/login/LoadUsersRequest.h"

#include <algorithm>
#include <memory>

#include "foundation/types/Describe.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/SocialAuthenticator.h"
#include "services/login/UserAccount.h"

namespace qorv {

using LoadRequest = PlayerHandle::LoadRequest;

QORV_DESCRIBE(LoadUsersRequest) {
  type.Namespace("Platform.Login.AuthV2");
}

LoadUsersRequest::LoadUsersRequest() = default;
LoadUsersRequest::~LoadUsersRequest() = default;

// --- Creation ---

template <class T, class Test>
static std::vector<T> Distinct(const std::vector<T>& a_all, Test a_isValid) {
  // Keeps the first occurrence of each valid value and the order: b, a, b becomes b, a. Each value
  // is searched for in the result so far, so the cost grows with the square of the length.
  std::vector<T> distinct;
  for (const T& one : a_all) {
    if (a_isValid(one) && std::ranges::find(distinct, one) == distinct.end()) distinct.push_back(one);
  }
  return distinct;
}

Ref<LoadUsersRequest> LoadUsersRequest::CreateByAccountID(Ref<SocialAuthenticator> a_platform,
                                                          const std::vector<std::string>& a_accountIDs,
                                                          Callback a_onComplete) {
  // Account ids pass the same validity test as handle ids, so only the type and the platform are
  // set afterwards. The platform must not be null if a valid id remains, because Find asks it for
  // its provider.
  Ref<LoadUsersRequest> request = CreateByHandleID(a_accountIDs, std::move(a_onComplete));
  request->m_requestType = LoadRequest::ByAccountID;
  request->m_platform = std::move(a_platform);
  return request;
}
Ref<LoadUsersRequest> LoadUsersRequest::CreateByHandleID(const std::vector<std::string>& a_handleIDs,
                                                         Callback a_onComplete) {
  const Ref<LoadUsersRequest> request = New<LoadUsersRequest>();
  request->m_requestType = LoadRequest::ByHandleID;
  request->m_ids = Distinct(a_handleIDs, &AccountUtility::IsValidAccountID);
  request->m_onRequestComplete = std::move(a_onComplete);
  return request;
}
Ref<LoadUsersRequest> LoadUsersRequest::CreateByHandleName(const std::vector<std::string>& a_names,
                                                           Callback a_onComplete) {
  const Ref<LoadUsersRequest> request = New<LoadUsersRequest>();
  request->m_requestType = LoadRequest::ByHandleName;
  request->m_ids = Distinct(a_names, [](const std::string& a_name) { return !a_name.empty(); });
  request->m_onRequestComplete = std::move(a_onComplete);
  return request;
}
Ref<LoadUsersRequest> LoadUsersRequest::CreateByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_handles,
                                                             Callback a_onComplete) {
  // m_ids stays empty, so the default request type is never consulted and OnProcess goes straight
  // to loading the accounts.
  const Ref<LoadUsersRequest> request = New<LoadUsersRequest>();
  request->m_handles = Distinct(a_handles, [](const Ref<PlayerHandle>& a_handle) { return a_handle != nullptr; });
  request->m_onRequestComplete = std::move(a_onComplete);
  return request;
}

// --- Known users ---

ClientUser* LoadUsersRequest::Find(const ClientSocial& a_social, const std::string& a_id) const {
  switch (m_requestType) {
    case LoadRequest::ByAccountID:
      return a_social.TryGetUser(m_platform->ProviderID(), a_id);
    case LoadRequest::ByHandleName:
      return a_social.TryGetUserByName(a_id);
    // This is the case of ByHandleID, where the id needs no provider.
    default:
      return a_social.TryGetUser(a_id);
  }
}

std::vector<std::string> LoadUsersRequest::UserIDsToLoad() const {
  const ClientSocial* social = ClientSocial::Active();
  std::vector<std::string> missing = m_ids;
  // Without an active ClientSocial, every id counts as missing. Otherwise, of a, b and c with b
  // known, a and c remain.
  if (social) std::erase_if(missing, [&](const std::string& a_id) { return Find(*social, a_id) != nullptr; });
  return missing;
}

PlatformUsers LoadUsersRequest::LoadedUsers() const {
  PlatformUsers users;
  const ClientSocial* social = ClientSocial::Active();
  const auto add = [&users](ClientUser* a_user) {
    // Users who were not found are left out, so the result can be shorter than the request and its
    // positions need not match those of the ids.
    if (a_user) users.emplace_back(a_user);
  };
  if (!social) return users;
  for (const std::string& id : m_ids) add(Find(*social, id));
  // In a request with ids, m_handles holds the answers for those same users. Adding them too would
  // list the users twice.
  if (!m_ids.empty()) return users;
  for (const Ref<PlayerHandle>& handle : m_handles) add(social->TryGetUser(handle->id()));
  return users;
}

// --- Processing ---

RequestQueue::Queue& LoadUsersRequest::InternalQueue() const {
  // One queue is shared by all requests of this class.
  static Queue queue;
  return queue;
}
bool LoadUsersRequest::IsComplete() const {
  // Given handles still have to be stored, so a request that holds any is not complete, even if
  // their users are known.
  return m_handles.empty() && UserIDsToLoad().empty();
}
void LoadUsersRequest::OnComplete() {
  // The callback is taken out of the member before it runs, so a second call of OnComplete does
  // nothing.
  if (m_onRequestComplete) std::exchange(m_onRequestComplete, nullptr)(LoadedUsers());
}

Routine LoadUsersRequest::OnProcess() {
  // Computed when the processing begins, so users who became known since the request was created
  // are not asked for again.
  const std::vector<std::string> missing = UserIDsToLoad();
  if (!missing.empty()) {
    // The flag is shared with the callback, which can then still write to it if this routine has
    // ended.
    const auto isAnswered = std::make_shared<bool>(false);
    const PlayerHandle::HandlesCallback onLoaded = [self = Ref<LoadUsersRequest>(this),
                                                    isAnswered](std::optional<PlayerHandle::Handles> a_handles) {
      // A missing answer becomes an empty list. The request then ends normally, with just the
      // users who were already known.
      self->m_handles = std::move(a_handles).value_or(PlayerHandle::Handles());
      *isAnswered = true;
    };
    if (m_requestType == LoadRequest::ByHandleName) {
      PlayerHandle::LoadPlayerHandlesByHandleName(missing, onLoaded);
    } else if (m_requestType == LoadRequest::ByHandleID) {
      PlayerHandle::LoadPlayerHandlesByHandleID(missing, onLoaded);
    } else {
      PlayerHandle::LoadPlayerHandlesByAccountID(m_platform->ProviderID(), missing, onLoaded);
    }
    // The callback sets the flag after it has stored the handles, so they are complete once this
    // wait ends.
    co_await While([&isAnswered] { return !*isAnswered; });
  }
  // Reached with handles from the answer as well as with those given to CreateByPlayerHandle.
  if (!m_handles.empty() && ClientSocial::Active()) {
    co_await Through(LoadAccounts());
    if (ClientSocial* social = ClientSocial::Active()) social->StoreUsers(m_handles);
  }
  OnComplete();
}

// Loads the users' accounts at the linked providers, except those that are already known there.
Routine LoadUsersRequest::LoadAccounts() {
  // The references keep the authenticators alive during the waits below, even if another
  // ClientSocial becomes active meanwhile.
  std::vector<Ref<SocialAuthenticator>> linked;
  ClientSocial::Active()->ForEachAuthenticator([&](SocialAuthenticator& a_one) { linked.emplace_back(&a_one); });
  for (const Ref<SocialAuthenticator>& authenticator : linked) {
    std::vector<std::string> ids;
    for (const Ref<PlayerHandle>& handle : m_handles) {
      const std::string id = handle->GetAccountID(authenticator->ProviderID());
      if (AccountUtility::IsValidAccountID(id) && !authenticator->TryGetUser(id)) ids.push_back(id);
    }
    if (ids.empty()) continue;
    const auto isAnswered = std::make_shared<bool>(false);
    const std::function<void(PlatformUsers)> onLoaded = [authenticator, isAnswered](const PlatformUsers& a_users) {
      authenticator->StoreUsers(a_users);
      *isAnswered = true;
    };
    authenticator->Social().LoadUsers(ids, onLoaded);
    // Providers are asked one after the other. Nothing else ends this wait, so LoadUsers has to
    // call back after a failure too.
    co_await While([&isAnswered] { return !*isAnswered; });
  }
}

}  // namespace qorv
