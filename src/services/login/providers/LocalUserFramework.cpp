#include "services/login/providers/LocalUserFramework.h"

#include "engine/net/WebForm.h"
#include "foundation/json/Json.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

Ref<Object> LocalUserFramework::Owner() const {
  return dynamic_cast<Object*>(&m_userImpl);
}

void LocalUserFramework::Initialize() {
  if (m_isInitialized || std::exchange(m_isInitializing, true)) return;
  Runnable::Run(WaitForInitialization(Owner(), this), "WaitForInitialization");
}
Routine LocalUserFramework::WaitForInitialization(Ref<Object> /*a_owner*/, LocalUserFramework* a_self) {
  co_await Through(a_self->InitializeInternal());
  a_self->m_isInitialized = true;
  a_self->m_isInitializing = false;
  if (!a_self->m_onFriendsLoaded.empty()) a_self->StartLoading();
}
Routine LocalUserFramework::InitializeInternal() {
  return m_userImpl.InitializeInternal();
}

Json LocalUserFramework::CredentialsToJSON() const {
  Json json = Json::Object();
  for (const auto& [name, value] : GetCredentials()) json.Set(name, value);
  return json;
}
void LocalUserFramework::PopulateFormData(WebForm& a_form) const {
  for (const auto& [name, value] : GetCredentials()) a_form.Add(name, value);
}

void LocalUserFramework::ClearFriends() {
  m_friendsLoaded = false;
  m_userImpl.ClearFriends();
  if (m_loadingFriends) m_onFriendsLoaded.emplace_back([this](bool) { ClearFriends(); });
}
void LocalUserFramework::LoadFriends(std::function<void(bool)> a_onLoaded) {
  if (m_friendsLoaded && a_onLoaded) a_onLoaded(true);
  if (a_onLoaded) m_onFriendsLoaded.push_back(std::move(a_onLoaded));
  if (m_isInitialized && !m_loadingFriends) StartLoading();
}
void LocalUserFramework::StartLoading() {
  m_loadingFriends = true;
  LoadFriendsFromAccount([this, owner = Owner()](bool a_isLoaded) {
    m_friendsLoaded = a_isLoaded;
    m_loadingFriends = false;
    for (const auto& onLoaded : std::exchange(m_onFriendsLoaded, {})) onLoaded(a_isLoaded);
  });
}
void LocalUserFramework::LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) {
  m_userImpl.LoadFriendsFromAccount(std::move(a_onLoaded));
}

}  // namespace qorv
