/*
 * Loads the data of Facebook users through FacebookSDK and keeps it in the user objects. For the
 * local user, InitializeInternal sets the order: wait until Facebook is ready, read name and
 * permissions with ReadAccount, then request the friends and delete old app requests. The
 * permission map links these steps: ReadAccount fills it, and LoadFriendsFromAccount refuses to
 * run without the right entry. Replies arrive in callbacks, which hold a reference to the user
 * where they write to it.
 */
#include "services/login/providers/FBUser.h"

#include "analytics/events/Analytics.h"
#include "engine/routines/Routine.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/login/AccountUtility.h"
#include "services/login/providers/FacebookSDK.h"
#include "services/login/providers/FacebookSocial.h"

namespace qorv {

QORV_DESCRIBE_ENUM(FBLocalUser::PermissionType) {
  type.In<FBLocalUser>();
  QORV_MEMBERS(FBLocalUser::PermissionType, unknown, email, user_friends, public_profile, publish_actions, installed);
}
QORV_DESCRIBE_ENUM(FBLocalUser::PermissionStatus) {
  type.In<FBLocalUser>();
  QORV_MEMBERS(FBLocalUser::PermissionStatus, unknown, denied, granted);
}
QORV_DESCRIBE(FBUser) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformUserProfile>();
}
QORV_DESCRIBE(FBLocalUser) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformLocalUser, ILocalUserExt, ILocalUserMore>();
}

static LogSubSystem& SubSys = LogSubSystem::Create("FACEBOOK", LogLevel::All);

static std::string TextOf(const Json& a_record, const char* a_name) {
  return a_record[a_name].AsText().value_or("");
}

// --- FBUser ---

FBUser::FBUser(const Json& a_record)
    : m_id(TextOf(a_record, "id")),
      m_firstName(TextOf(a_record, "first_name")),
      m_lastName(TextOf(a_record, "last_name")) {}

void FBUser::ClearUser() {
  ClearImage();
  m_lastName.clear();
  m_isFriend = false;
  m_state = PlatformUserState::Offline;
  m_id = std::string(AccountUtility::INVALID_ACCOUNT_ID);
  m_firstName.clear();
}

void FBUser::LoadImageFromAccount(ImageSize a_size, std::function<void(Ref<Texture>)> a_onLoaded) {
  if (!FacebookSDK::Get().IsInitialized()) return a_onLoaded(nullptr);
  // For a small picture of the local user, the path is
  // "me/picture?redirect=true&type=normal&height=64&width=64".
  const int32_t edge = a_size == ImageSize::Normal ? 100 : 64;
  const std::string path = Fill("{0}/picture?redirect=true&type=normal&height={1}&width={2}", GraphID(), edge, edge);
  FacebookSDK::Get().API(path, "GET", [a_onLoaded = std::move(a_onLoaded)](const FacebookSDK::Result& a_result) {
    a_onLoaded(a_result.Error.empty() ? a_result.Texture : nullptr);
  });
}

// --- FBLocalUser ---

Routine FBLocalUser::InitializeInternal() {
  ClearImage();
  co_await While([] { return !FacebookSocial::IsReady(); });
  // The callback owns a share of the flag, so an answer that comes after this routine has been
  // destroyed still writes to valid memory.
  const auto isAnswered = std::make_shared<bool>(false);
  ReadAccount([isAnswered] { *isAnswered = true; });
  // LoadFriendsFromAccount checks the permissions, so the friends have to wait for them. The name
  // isn't waited for.
  co_await While([&isAnswered] { return !*isAnswered; });
  m_framework.LoadFriends(nullptr);
  RemoveAppRequests();
}
void FBLocalUser::ReadAccount(std::function<void()> a_onAnswered) {
  // Keeps the user alive until both replies have come.
  const Ref<FBLocalUser> self(this);
  FacebookSDK::Get().API("me/?fields=first_name", "GET", [self](const FacebookSDK::Result& a_result) {
    const std::string name = TextOf(FacebookSocial::Read(a_result), "first_name");
    if (!name.empty()) self->SetUserName(name);
  });
  // Until the new reply comes, HasPermission returns false for everything.
  m_permissionMap.reset();
  // Calls back after errors as well, because other code waits for it.
  const auto onPermissions = [self, a_onAnswered = std::move(a_onAnswered)](const FacebookSDK::Result& a_result) {
    // Created before the reply is read, so a reply without entries leaves an empty map, not
    // nullopt.
    self->m_permissionMap.emplace();
    const Json reply = FacebookSocial::Read(a_result);
    for (const Json& one : reply["data"].Items()) {
      PermissionType permission;
      PermissionStatus status;
      // An entry with a name or status that the enums don't have is skipped, and HasPermission
      // returns false for it.
      if (!Enum<PermissionType>::TryParse(TextOf(one, "permission"), permission)) continue;
      if (!Enum<PermissionStatus>::TryParse(TextOf(one, "status"), status)) continue;
      if (permission != PermissionType::unknown && status != PermissionStatus::unknown) {
        (*self->m_permissionMap)[permission] = status;
      }
    }
    if (a_onAnswered) a_onAnswered();
  };
  FacebookSDK::Get().API("me/permissions/", "GET", onPermissions);
}
// Deletes the requests of friends that have led the player to the game.
void FBLocalUser::RemoveAppRequests() {
  FacebookSDK::Get().API("me/apprequests", "GET", [](const FacebookSDK::Result& a_result) {
    const Json reply = FacebookSocial::Read(a_result);
    for (const Json& one : reply["data"].Items()) {
      const std::string id = TextOf(one, "id");
      // Each request is deleted on its own, with its id as the path; the result is ignored.
      if (!id.empty()) FacebookSDK::Get().API(id, "DELETE", [](const FacebookSDK::Result&) {});
    }
  });
}

bool FBLocalUser::HasPermission(PermissionType a_type) const {
  if (!m_permissionMap) return false;
  const auto found = m_permissionMap->find(a_type);
  return found != m_permissionMap->end() && found->second == PermissionStatus::granted;
}

void FBLocalUser::LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) {
  // a_onLoaded is called unchecked here and below, so it must not be empty. Without the
  // permission, no request is sent and the old friends stay.
  if (!HasRequiredPermission(PermissionType::user_friends)) return a_onLoaded(false);
  const auto onAnswer = [self = Ref<FBLocalUser>(this), a_onLoaded](const FacebookSDK::Result& a_result) {
    if (!a_result.Error.empty()) return a_onLoaded(false);
    // Cleared only after a successful reply, so an error leaves the former list in place.
    self->m_friends.clear();
    const Json reply = FacebookSocial::Read(a_result);
    for (const Json& one : reply["data"].Items()) {
      if (!TextOf(one, "id").empty()) self->m_friends.push_back(New<FBUser>(one));
    }
    if (FacebookSocial* social = FacebookSocial::Instance()) social->AddFriends(self->m_friends);
    a_onLoaded(true);
  };
  FacebookSDK::Get().API("me/friends/?fields=first_name,last_name,id", "GET", onAnswer);
}

void FBLocalUser::LogFirstLogin() {
  FacebookSDK::Get().API("me/?fields=email", "GET", [](const FacebookSDK::Result& a_result) {
    if (!a_result.Error.empty()) return;
    // A reply without an email address is still logged, with an empty value; after an error
    // nothing is logged.
    const auto email = FacebookSocial::Read(a_result)["email"].AsText();
    Analytics::Get().LogEvent("LINKEDAUTHENTICATOR", {email ? Value(*email) : Value(), 0, 0, ""});
  });
}

void FBLocalUser::Clear() {
  NetworkLocalUser::Clear();
  m_permissionMap.reset();
  m_authToken.clear();
}

}  // namespace qorv
