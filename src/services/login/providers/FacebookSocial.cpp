/*
 * Connects the game's social interfaces to the SDK behind FacebookSDK::Get(). Authenticate
 * initializes the SDK first if necessary, then logs in, and ends in FinishLogin, which copies the
 * SDK's user into m_localUser and reports to the stored callback. Requests for users, invitations
 * and posts go straight to the SDK, and a lambda turns each Result into a user, null or a bool.
 * Lambdas that touch members hold a Ref, so the object outlives a pending answer.
 */
#include "services/login/providers/FacebookSocial.h"

#include "engine/routines/Routine.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/Runnable.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

QORV_DESCRIBE(FacebookSocial) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformSocial, ISocialPlatformFeed, ISocialPlatformInvite, ISocialPlatformLogoff,
                  ISocialPlatformPausable>();
}
QORV_DESCRIBE(AuthProviderFB) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<ISocialCreator>();
}

InterfaceRef<IPlatformSocial> AuthProviderFB::Create() {
  return New<SocialAuthenticator>(ProviderID(), New<FacebookSocial>());
}

FacebookSocial* FacebookSocial::Instance() {
  const ClientSocial* social = ClientSocial::Active();
  return social ? dynamic_cast<FacebookSocial*>(social->GetInternalPlatform(AuthenProvider::AP_FACEBOOK)) : nullptr;
}
bool FacebookSocial::IsReady() {
  return FacebookSDK::Get().IsInitialized() && FacebookSDK::Get().IsLoggedIn();
}

// Turns malformed text into a null value, so that callers can look up keys without handling
// exceptions themselves.
static Json ReadText(const std::string& a_text) {
  try {
    return Json::Parse(a_text);
  } catch (const JsonError&) {
    return {};
  }
}
Json FacebookSocial::Read(const FacebookSDK::Result& a_result) {
  return a_result.Error.empty() ? ReadText(a_result.Text) : Json();
}

// --- Signing in ---

void FacebookSocial::FillLocalUser() {
  const FacebookSDK& sdk = FacebookSDK::Get();
  const std::string id = sdk.UserId();
  // Must be compared before SetUserID below overwrites the old id. If "12" is stored and "34" is
  // signed in, the old data is cleared and "34" serves as the name; if the ids are equal, a name
  // that was already loaded is kept.
  const bool isAnother = m_localUser->id() != id;
  // Comes before the setters, so that it cannot wipe the values of the new account.
  if (isAnother && m_localUser->Initialized()) m_localUser->Clear();
  if (isAnother) m_localUser->SetUserName(id);  // until the name has been loaded
  m_localUser->SetUserID(id);
  m_localUser->SetState(PlatformUserState::Online);
  m_localUser->SetAuthenticated(sdk.IsLoggedIn());
  m_localUser->SetAuthToken(sdk.AccessToken());
  if (isAnother && m_localUser->Initialized()) m_localUser->ReadAccount(nullptr);
  m_localUser->Initialize();
}

FBLocalUser* FacebookSocial::localUser() {
  if (!m_localUser) m_localUser = New<FBLocalUser>();
  // Once a valid id is stored, later calls skip this block and return the same object.
  if (FacebookSDK::Get().IsLoggedIn() && !AccountUtility::IsValidAccountID(m_localUser->id())) {
    FillLocalUser();
    m_users.Set(m_localUser);
  }
  return m_localUser.Get();
}

void FacebookSocial::Authenticate(IPlatformLocalUser& /*a_user*/, std::function<void(bool)> a_onDone) {
  constexpr const char* c_permissions = "user_friends,public_profile,email";
  FacebookSDK& sdk = FacebookSDK::Get();
  const Ref<FacebookSocial> self(this);
  m_authenticateCallback = std::move(a_onDone);
  if (!sdk.IsInitialized()) {
    const auto onReady = [self] {
      // Without this check, a failed initialization would make Authenticate call Init again, and
      // so on without end. FinishLogin(nullptr) reports false here if nobody is signed in.
      if (!FacebookSDK::Get().IsInitialized()) return self->FinishLogin(nullptr);
      // Starts over with the stored callback; this time the call gets past the initialization
      // branch.
      self->Authenticate(*self->localUser(), self->m_authenticateCallback);
    };
    // Stops the game's clock while a screen of the SDK covers the game.
    const auto onHideGame = [](bool a_isGameShown) { Clock::SetScale(a_isGameShown ? 1 : 0); };
    return sdk.Init(SettingsPort::Item("proj.FacebookAppID"), onReady, onHideGame);
  }
  // A player who is already signed in gets no login screen; FinishLogin fills the local user and
  // reports true.
  if (sdk.IsLoggedIn()) return FinishLogin(nullptr);
  m_loginInProgress = true;
  sdk.Login(c_permissions, [self](const FacebookSDK::Result& a_result) {
    // Both this answer and CheckLogin can end a login. Whichever comes first clears the flag, and
    // the other then leaves that login alone.
    if (self->m_loginInProgress) self->FinishLogin(&a_result);
  });
}

// A cancellation arrives as an error whose text is JSON: {"cancelled":"True"} gives true after
// ToLower. A plain error text does not start with a brace and gives false without being parsed,
// and so does JSON without the key.
static bool IsCancelResponse(const std::string& a_error) {
  return a_error.starts_with("{") && ToLower(ReadText(a_error)["cancelled"].AsText().value_or("")) == "true";
}

// The SDK's state decides, not a_result: if somebody is signed in, the result is true even after
// an error. Otherwise a_result is read only to tell a cancellation, which gives true, from a
// failure or a null result, which give false.
void FacebookSocial::FinishLogin(const FacebookSDK::Result* a_result) {
  m_loginInProgress = false;
  bool isFine = true;
  if (FacebookSDK::Get().IsLoggedIn()) {
    if (!m_localUser) m_localUser = New<FBLocalUser>();
    FillLocalUser();
  } else {
    if (m_localUser) m_localUser->Clear();
    isFine = a_result && IsCancelResponse(a_result->Error);
  }
  // Empties the member before the call, so that the callback can start another Authenticate
  // without its new callback being erased afterwards.
  if (const auto onDone = std::exchange(m_authenticateCallback, nullptr)) onDone(isFine);
}

void FacebookSocial::Logoff() {
  if (!FacebookSDK::Get().IsInitialized()) return;
  FacebookSDK::Get().Logout();
  // The object is kept and only emptied, so pointers that localUser() has returned stay valid.
  if (m_localUser) m_localUser->Clear();
}

void FacebookSocial::OnApplicationPause(bool a_paused) {
  if (!a_paused) Runnable::Run(CheckLogin(this), "CheckLoginFB");
}
Routine FacebookSocial::CheckLogin(Ref<FacebookSocial> a_self) {
  co_await RealSeconds(1);
  // A question on the game's own screen is still waiting for the player, so the login must not be
  // ended yet. The flag is read after both waits, so an answer that came in the meantime counts.
  co_await While([] { return FacebookSDK::Get().IsAsking(); });
  if (a_self->m_loginInProgress) a_self->FinishLogin(nullptr);
}

// --- Other users ---

void FacebookSocial::LoadUsers(const std::vector<std::string>& a_userIDs,
                               std::function<void(PlatformUsers)> a_onLoaded) {
  LoadAccountUsersRequest::Start(Ref<FacebookSocial>(this), m_users, AuthenProvider::AP_FACEBOOK, &IsReady, a_userIDs,
                                 std::move(a_onLoaded));
}
void FacebookSocial::LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) {
  a_user.LoadFriends(std::move(a_onLoaded));
}

void FacebookSocial::LoadUser(const std::string& a_id, std::function<void(Ref<FBUser>)> a_onLoaded) {
  // Here the callback runs before LoadUser returns, unlike after a request to the SDK.
  if (m_nonexistentUsers.contains(a_id)) return a_onLoaded(nullptr);
  const auto onAnswer = [self = Ref<FacebookSocial>(this), a_id, a_onLoaded](const FacebookSDK::Result& a_result) {
    if (!a_result.Error.empty()) {
      // For {"error":{"code":7}} this stores 7, and 0 if the text has no such number. The presence
      // of the key is what makes later calls fail at once, not the code.
      self->m_nonexistentUsers[a_id] = ReadText(a_result.Text)["error"]["code"].AsInt().value_or(0);
      return a_onLoaded(nullptr);
    }
    a_onLoaded(New<FBUser>(Read(a_result)));
  };
  FacebookSDK::Get().API(Fill("{0}?fields=first_name,last_name,id", a_id), "GET", onAnswer);
}

// --- Invitations and posts ---

std::vector<std::string> FacebookSocial::Filters(InviteFilter a_types) {
  // An empty list means that no filter is applied.
  if (a_types == InviteFilter::All) return {};
  return {a_types == InviteFilter::Users ? "app_users" : "app_non_users"};
}

void FacebookSocial::InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                                   const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) {
  const auto onAnswer = [a_onDone = std::move(a_onDone)](const FacebookSDK::Result& a_result) {
    const Json reply = Read(a_result);
    std::vector<std::string> invited;
    // After an error the reply is null, so the loop adds nobody and no users are loaded.
    for (const Json& id : reply["to"].Items()) invited.push_back(id.AsText().value_or(""));
    ClientSocial* social = ClientSocial::Active();
    // Loads the invited users, so that their names are known when they start to play.
    if (social && !invited.empty()) social->LoadUsersByAccountID(AuthenProvider::AP_FACEBOOK, invited, nullptr);
    if (a_onDone) a_onDone(a_result.Error.empty());
  };
  FacebookSDK::Get().Send({a_message, a_title, a_toIDs, Filters(a_types)}, onAnswer);
}

void FacebookSocial::PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) {
  // Before the first sign-in there is no local user, which counts as a missing permission.
  const bool isAllowed = m_localUser && m_localUser->HasPermission(FBLocalUser::PermissionType::publish_actions);
  if (m_postFeedInProgress || !isAllowed) {
    if (a_onDone) a_onDone(false);
    return;
  }
  m_postFeedInProgress = true;
  FacebookSDK::Get().Feed(
      a_post, [self = Ref<FacebookSocial>(this), a_onDone = std::move(a_onDone)](const FacebookSDK::Result& a_result) {
        // Cleared before the callback runs, so that the callback can send the next post.
        self->m_postFeedInProgress = false;
        if (a_onDone) a_onDone(a_result.Error.empty());
      });
}

}  // namespace qorv
