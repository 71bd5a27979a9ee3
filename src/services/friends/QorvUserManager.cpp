#include "services/friends/QorvUserManager.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/PingService.h"
#include "net/ports/MessageBoxPort.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginManager.h"
#include "services/login/providers/SocialUser.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingOverlay.h"

namespace qorv {

QORV_DESCRIBE(QorvUserManager) {
  type.Implements<IUserManager>();
  QORV_FIELDS(m_messageNetworkUnavailable, m_messageFriendRequestErrorTooManyFriends, m_anonymousUsername,
              m_defaultProfileIcon);
  QORV_METHODS(CreateSingleton);
}

QorvUserManager::QorvUserManager() = default;
QorvUserManager::~QorvUserManager() = default;

// Created from content, which sets its texts and the default icon.
Ref<QorvUserManager> QorvUserManager::CreateSingleton() {
  const Ref<SceneObject> authored = Content::Load<SceneObject>("Game/Players");
  return authored ? SceneObject::Clone(*authored)->Get<QorvUserManager>() : nullptr;
}
void QorvUserManager::OnCreated() {
  MonoSingleton::OnCreated();
  Start(LoadPlayerHandlesCR());
}

// --- The local player ---

LocalClientUser* QorvUserManager::LocalClientUser() {
  return ClientSocial::Active() ? ClientSocial::Active()->localUser() : nullptr;
}
LocalPlayerHandle* QorvUserManager::LocalPlayerHandle() {
  return LocalClientUser() ? LocalClientUser()->playerHandle() : nullptr;
}
std::string QorvUserManager::LocalPlayerHandleID() {
  return LocalPlayerHandle() ? LocalPlayerHandle()->id() : std::string();
}
Ref<Sprite> QorvUserManager::LocalPlayerAvatarSprite() {
  return HasInstance() ? Instance()->m_localPlayerAvatarSprite : nullptr;
}

void QorvUserManager::LoadLocalPlayerAvatar(ImageCallback a_onLoaded) {
  const auto keep = [self = Ref(this), a_onLoaded = std::move(a_onLoaded)](const Ref<Texture>& a_picture) {
    if (self) self->m_localPlayerAvatarSprite = a_picture ? SpriteHelpers::CreateSprite(a_picture) : nullptr;
    if (a_onLoaded) a_onLoaded(a_picture);
  };
  if (IAuthUser* user = LocalClientUser()) {
    LoadImage(*user, keep);
  } else {
    keep(m_defaultProfileIcon);
  }
}

void QorvUserManager::UpdateLocalPlayerHandle(const std::string& a_userName, const std::string& a_avatarKey,
                                              std::function<void(PlayerHandleResult)> a_onComplete,
                                              ImageCallback a_onAvatarLoaded, std::function<void()> a_onNotConnected) {
  if ((a_userName.empty() && a_avatarKey.empty()) || !LoginManager::Instance()) return;
  const auto onChanged = [self = Ref(this), a_onComplete, a_onAvatarLoaded](PlayerHandleResult a_result) {
    // Also needed after a change of the name: loading the handle again has cleared the avatar.
    if (self && a_result == PlayerHandleResult::Success) self->LoadLocalPlayerAvatar(a_onAvatarLoaded);
    if (a_onComplete) a_onComplete(a_result);
  };
  LoginManager::Instance()->PingServer([self = Ref(this), a_userName, a_avatarKey, onChanged, a_onNotConnected](
                                           const PingService& a_ping, ReachabilityStatus a_status) {
    if (IsFullConnection(a_status) && a_ping.IsSuccessful()) {
      qorv::LocalPlayerHandle::SetPlayerHandle(a_userName, a_avatarKey, onChanged);
    } else {
      if (self) MessageBoxPort::Get().ShowMessage(self->m_messageNetworkUnavailable);
      if (a_onNotConnected) a_onNotConnected();
    }
  });
}

bool QorvUserManager::VerifyPlayerHandle(std::function<void(bool)> a_callback) {
  const bool hasName = LocalPlayerHandle() && LocalPlayerHandle()->isValidHandle();
  if (hasName) {
    if (a_callback) a_callback(true);
  } else {
    AttemptOpenPlayerHandleUI(std::move(a_callback), false);
  }
  return hasName;
}
void QorvUserManager::AttemptOpenPlayerHandleUI(std::function<void(bool)> a_callback, bool a_forceOpen) {
  LoadingOverlay::Push(LOAD_USER_MANAGER);
  const auto onPing = [self = Ref(this), a_callback = std::move(a_callback), a_forceOpen](bool a_isConnected) {
    LoadingOverlay::Pop(LOAD_USER_MANAGER);
    if (!a_isConnected && self) MessageBoxPort::Get().ShowMessage(self->m_messageNetworkUnavailable);
    const bool hasName = LocalPlayerHandle() && LocalPlayerHandle()->isValidHandle();
    if (a_callback) a_callback(a_isConnected && !a_forceOpen && hasName);  // the game has no screen for entering a name
  };
  if (!LoginManager::HasInstance()) return onPing(IsFullConnection(Reachability::CurrentStatus()));
  LoginManager::Instance()->PingServer([onPing](const PingService& a_ping, ReachabilityStatus a_status) {
    onPing(IsFullConnection(a_status) && a_ping.IsSuccessful());
  });
}

// --- Other players ---

void QorvUserManager::LoadUser(const std::string& a_playerID, std::function<void(IAuthUser&)> a_onLoaded,
                               Object* a_owner) {
  if (!AccountUtility::IsValidAccountID(a_playerID) || !a_onLoaded) return;
  std::vector<Callback>& callbacks = m_callbackList[a_playerID].callbacks;
  const bool isKnown = a_owner && std::ranges::any_of(callbacks, [&](const Callback& a_one) {
                         return a_one.owner == a_owner && a_one.function.target_type() == a_onLoaded.target_type();
                       });
  if (!isKnown) callbacks.push_back({std::move(a_onLoaded), a_owner});
}

// Requests players that the services do not know again: once in the next frame, and then at increasing intervals.
Routine QorvUserManager::LoadPlayerHandlesCR() {
  constexpr double c_longestPause = 60;
  while (true) {
    co_await NextFrame();
    if (m_requesting) continue;
    std::vector<std::string> ids;
    for (auto& [id, waiting] : m_callbackList) {
      if (waiting.next > Clock::Real()) continue;
      ids.push_back(id);
      waiting.next = Clock::Real() + waiting.pause;
      waiting.pause = std::clamp(2 * waiting.pause, 1.0, c_longestPause);
    }
    if (ids.empty()) continue;
    m_requesting = true;
    LoadUsers(ids, [self = Ref(this)](const PlatformUsers& a_users) {
      if (self) self->OnHandlesLoaded(a_users);
    });
  }
}
void QorvUserManager::OnHandlesLoaded(const PlatformUsers& a_users) {
  m_requesting = false;
  for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
    auto* loaded = As<IAuthUser>(user.Holder());
    const auto waiting = loaded ? m_callbackList.extract(user->id()) : decltype(m_callbackList)::node_type();
    if (!waiting) continue;
    for (const Callback& callback : waiting.mapped().callbacks) {
      const bool isOwnerGone = callback.owner.Identity() && !callback.owner;
      if (!isOwnerGone) callback.function(*loaded);
    }
  }
}

void QorvUserManager::LoadUsers(const std::vector<std::string>& a_handleIDs, UsersCallback a_onLoaded) {
  if (ClientSocial* social = ClientSocial::Active()) {
    social->LoadUsersByHandleID(a_handleIDs, std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded({});
  }
}
void QorvUserManager::FindUserByName(const std::string& a_name, UsersCallback a_onFound) {
  if (ClientSocial* social = ClientSocial::Active()) {
    social->LoadUsersByHandleName({a_name}, std::move(a_onFound));
  } else if (a_onFound) {
    a_onFound({});
  }
}

// --- Names ---

QorvUserManager::UserNames QorvUserManager::GetUserNames(const IAuthUser* a_user, AuthenProvider a_providerID) const {
  const std::string accountName = a_user ? a_user->GetAccountUserName(a_providerID) : "";
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  if (handle && handle->isValidHandle()) {
    return {handle->userName(), a_user->IsAccountFriend(a_providerID) ? accountName : ""};
  }
  if (!accountName.empty()) return {"", accountName};
  if (a_user && !a_user->userName().empty()) return {"", a_user->userName()};
  return {m_anonymousUsername ? m_anonymousUsername->Text() : "", ""};
}
std::string QorvUserManager::GetUserName(const IAuthUser* a_user, AuthenProvider a_providerID) const {
  const auto [handleName, accountName] = GetUserNames(a_user, a_providerID);
  if (accountName.empty()) return handleName;
  return handleName.empty() ? accountName : Fill("{0} ({1})", accountName, handleName);
}

int32_t QorvUserManager::CompareUsers(const IAuthUser* a_left, const IAuthUser* a_right) const {
  if (!a_left || !a_right) return (a_left ? 1 : 0) - (a_right ? 1 : 0);
  const auto isOnline = [](const IAuthUser& a_user) {
    return a_user.playerHandle() && a_user.playerHandle()->state() == PlatformUserState::Online;
  };
  if (isOnline(*a_left) != isOnline(*a_right)) return isOnline(*a_left) ? -1 : 1;
  const auto nameOf = [this](const IAuthUser* a_user) { return GetUserName(a_user, AuthenProvider::AP_UNSUPPORTED); };
  const std::strong_ordering order = CompareText(nameOf(a_left), nameOf(a_right));
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}
void QorvUserManager::SortUsers(std::vector<InterfaceRef<IAuthUser>>& a_users) const {
  StableSort(a_users, [this](const InterfaceRef<IAuthUser>& a_left, const InterfaceRef<IAuthUser>& a_right) {
    return CompareUsers(a_left.Get(), a_right.Get());
  });
}

// --- Avatars ---

void QorvUserManager::LoadImage(IAuthUser& a_user, ImageCallback a_onLoaded) {
  LoadImage(a_user, New<SocialUser::ImageLoadParams>(SocialUser::ImageSize::Normal), std::move(a_onLoaded));
}

template <class Test>
static std::optional<AuthenProvider> FirstProvider(Test a_test) {
  for (int32_t i = 0; i < NUM_AUTHENTICATORS; ++i) {
    if (a_test(static_cast<AuthenProvider>(i))) return static_cast<AuthenProvider>(i);
  }
  return std::nullopt;
}

// Loads the active avatar. If that is not possible, loads the user's picture at a social network where he is a friend.
void QorvUserManager::LoadImage(IAuthUser& a_user, Ref<SocialImageLoadParams> a_params, ImageCallback a_onLoaded) {
  const InterfaceRef<IAuthUser> user(Ref<Object>(dynamic_cast<Object*>(&a_user)), &a_user);
  const auto tell = [a_onLoaded = std::move(a_onLoaded), none = m_defaultProfileIcon](const Ref<Texture>& a_picture) {
    if (a_onLoaded) a_onLoaded(a_picture ? a_picture : none);
  };
  const Ref<PlayerHandle> handle = user->playerHandle();
  const auto active = FirstProvider([&handle](AuthenProvider a_one) {
    return handle && handle->GetAvatarStatus(a_one) == PlayerHandle::AvatarStatus::Active;
  });
  const auto loadOfAccount = [user, a_params = std::move(a_params), tell, active] {
    const bool isChosen = active && user->IsAccountFriend(*active);
    const auto provider =
        isChosen ? active : FirstProvider([&user](AuthenProvider a_one) { return user->IsAccountFriend(a_one); });
    if (!provider) return tell(nullptr);
    user->LoadAccountImage(*provider, a_params, [user, provider, tell](bool a_isLoaded) {
      tell(a_isLoaded ? user->GetAccountImage(*provider) : nullptr);
    });
  };
  if (!active) return loadOfAccount();
  handle->LoadImage(New<PlayerHandle::AvatarImageLoadParams>(*active), [handle, tell, loadOfAccount](bool a_isLoaded) {
    a_isLoaded && handle->image() ? tell(handle->image()) : loadOfAccount();
  });
}

// --- Messages to the player ---

void QorvUserManager::NotifyTooManyFriends() {
  MessageBoxPort::Get().ShowMessage(m_messageFriendRequestErrorTooManyFriends);
}

}  // namespace qorv
