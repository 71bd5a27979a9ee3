// Loads users: requests unknown players from the account service, and their accounts from the linked providers. The
// callback gets the users that were found, in the requested order.
//
//   LoadUsersRequest::CreateByHandleID(ids, [](PlatformUsers a_users) { ... })->Enqueue();
#pragma once

#include "services/friends/PlayerHandle.h"
#include "services/login/RequestQueue.h"

namespace qorv {

class ClientSocial;
class ClientUser;
class SocialAuthenticator;

class LoadUsersRequest final : public RequestQueue {
  QORV_TYPE(LoadUsersRequest, RequestQueue)
 public:
  using Callback = std::function<void(PlatformUsers)>;

  static Ref<LoadUsersRequest> CreateByAccountID(Ref<SocialAuthenticator> a_platform,
                                                 const std::vector<std::string>& a_accountIDs, Callback a_onComplete);
  static Ref<LoadUsersRequest> CreateByHandleID(const std::vector<std::string>& a_handleIDs, Callback a_onComplete);
  static Ref<LoadUsersRequest> CreateByHandleName(const std::vector<std::string>& a_names, Callback a_onComplete);
  // For players whose handles have already been loaded.
  static Ref<LoadUsersRequest> CreateByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_handles,
                                                    Callback a_onComplete);

  LoadUsersRequest();
  ~LoadUsersRequest() override;

  std::vector<std::string> UserIDsToLoad() const;  // ids of users that are not loaded yet
  PlatformUsers LoadedUsers() const;

 protected:
  Queue& InternalQueue() const override;
  bool IsComplete() const override;
  void OnComplete() override;
  Routine OnProcess() override;

 private:
  ClientUser* Find(const ClientSocial& a_social, const std::string& a_id) const;
  Routine LoadAccounts();

  Callback m_onRequestComplete;
  PlayerHandle::Handles m_handles;  // to be stored in ClientSocial
  PlayerHandle::LoadRequest m_requestType = PlayerHandle::LoadRequest::ByAccountID;
  Ref<SocialAuthenticator> m_platform;
  std::vector<std::string> m_ids;
};

}  // namespace qorv
