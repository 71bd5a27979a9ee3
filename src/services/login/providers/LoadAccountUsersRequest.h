// Loads users of a provider by account id, with one request for each unknown user. Instances for the same provider run
// one after another. Users are missing from the result if the provider does not respond in time.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "services/login/LoginInterfaces.h"
#include "services/login/RequestQueue.h"

namespace qorv {

// The known users of a provider, by account id.
template <class User>
class KnownUsers {
 public:
  Ref<User> Find(const std::string& a_id) const {
    const auto found = m_users.find(a_id);
    // The ids differ if the local user has signed in with another account since.
    return found == m_users.end() || found->second->id() != a_id ? nullptr : found->second;
  }
  void Add(const Ref<User>& a_user) {
    if (!Find(a_user->id())) Set(a_user);
  }
  void Set(const Ref<User>& a_user) { m_users[a_user->id()] = a_user; }
  // Replaces users that are already known by the existing objects.
  void AddFriends(std::vector<Ref<User>>& a_friends) {
    for (Ref<User>& user : a_friends) {
      Add(user);
      user = Find(user->id());
      user->SetIsFriend(true);
    }
  }

 private:
  std::map<std::string, Ref<User>> m_users;
};

class LoadAccountUsersRequest final : public RequestQueue {
  QORV_TYPE(LoadAccountUsersRequest, RequestQueue)
 public:
  using User = InterfaceRef<IPlatformUserProfile>;
  struct LoadArgs {
    AuthenProvider m_providerID;
    std::vector<std::string> m_requestedUserIDs;
    std::function<bool()> IsProviderReady;
    std::function<User(const std::string&)> FindUser;  // may return null
    // Loads and stores a user. Must call back even if that fails.
    std::function<void(const std::string&, std::function<void()>)> LoadUser;
    std::function<void(PlatformUsers)> OnLoadComplete;  // in the requested order, without unknown users
  };
  static constexpr double c_patience = 10;  // timeout in seconds
  explicit LoadAccountUsersRequest(LoadArgs a_args);

  // Creates and enqueues a request. UserType is the class of the provider's users; a_provider->LoadUser loads them.
  template <class Provider, class UserType>
  static void Start(const Ref<Provider>& a_provider, KnownUsers<UserType>& a_known, AuthenProvider a_providerID,
                    std::function<bool()> a_isReady, const std::vector<std::string>& a_ids,
                    std::function<void(PlatformUsers)> a_onLoaded) {
    const auto find = [a_provider, &a_known](const std::string& a_id) -> User {
      const Ref<UserType> user = a_known.Find(a_id);
      return user ? User(user) : User();
    };
    const auto load = [a_provider, &a_known](const std::string& a_id, std::function<void()> a_onAnswered) {
      a_provider->LoadUser(a_id, [a_provider, &a_known, a_onAnswered](const Ref<UserType>& a_user) {
        if (a_user) a_known.Add(a_user);
        a_onAnswered();
      });
    };
    New<LoadAccountUsersRequest>(LoadArgs{a_providerID, a_ids, std::move(a_isReady), find, load, std::move(a_onLoaded)})
        ->Enqueue();
  }

 protected:
  Queue& InternalQueue() const override;
  bool IsComplete() const override;
  void OnComplete() override;
  Routine OnProcess() override;

 private:
  LoadArgs m_args;
  int32_t m_pendingRequests = 0;
};

}  // namespace qorv
