#include "services/login/providers/LoadAccountUsersRequest.h"

#include <algorithm>

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "services/login/LoginClientFactory.h"

namespace qorv {

QORV_DESCRIBE(LoadAccountUsersRequest) {
  type.Namespace("Platform.AuthProviders.AuthV2");
}

LoadAccountUsersRequest::LoadAccountUsersRequest(LoadArgs a_args) : m_args(std::move(a_args)) {
  std::vector<std::string> distinct;
  for (const std::string& id : m_args.m_requestedUserIDs) {
    if (std::ranges::find(distinct, id) == distinct.end()) distinct.push_back(id);
  }
  m_args.m_requestedUserIDs = std::move(distinct);
}

RequestQueue::Queue& LoadAccountUsersRequest::InternalQueue() const {
  static std::map<AuthenProvider, Queue> queues;
  return queues[m_args.m_providerID];
}

bool LoadAccountUsersRequest::IsComplete() const {
  const auto isKnown = [this](const std::string& a_id) { return static_cast<bool>(m_args.FindUser(a_id)); };
  return !LoginClientFactory::LoginClient()->IsLoggedIn(m_args.m_providerID) ||
         std::ranges::all_of(m_args.m_requestedUserIDs, isKnown);
}
void LoadAccountUsersRequest::OnComplete() {
  const auto onLoaded = std::exchange(m_args.OnLoadComplete, nullptr);
  if (!onLoaded) return;
  PlatformUsers users;
  for (const std::string& id : m_args.m_requestedUserIDs) {
    if (User user = m_args.FindUser(id)) users.push_back(std::move(user));
  }
  onLoaded(std::move(users));
}

// If the player signs out or the provider takes too long, the callback gets only the known users, so that the next
// request can start.
Routine LoadAccountUsersRequest::OnProcess() {
  const double end = Clock::Real() + c_patience;
  const auto isOver = [this, end] { return IsComplete() || Clock::Real() >= end; };
  co_await While([&] { return !isOver() && !m_args.IsProviderReady(); });
  if (!isOver()) {
    std::vector<std::string> missing = m_args.m_requestedUserIDs;
    std::erase_if(missing, [this](const std::string& a_id) { return static_cast<bool>(m_args.FindUser(a_id)); });
    m_pendingRequests = static_cast<int32_t>(missing.size());
    for (const std::string& id : missing) {
      m_args.LoadUser(id, [self = Ref<LoadAccountUsersRequest>(this)] { --self->m_pendingRequests; });
    }
    co_await While([&] { return m_pendingRequests > 0 && !isOver(); });
  }
  OnComplete();
}

}  // namespace qorv
