/*
 * Passes requests to the native plug-in through Call and keeps the callers' callbacks in members
 * until the answer comes. The listener receives answers on the plug-in's threads and wraps each
 * one as Work in m_callbackQueue. ProcessCallbackQueue takes out one per frame and runs it on the
 * main thread, so the lists of waiting callbacks need no lock. The instances share s_listening,
 * which tells whose listener the plug-in has.
 */
#include "services/login/providers/GooglePlaySocial.h"

#include "engine/view/Texture.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/Runnable.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/SocialAuthenticator.h"
#include "services/login/providers/DesktopAccounts.h"
#include "services/login/providers/GooglePlayServicesSettings.h"
#include "services/login/providers/ImageData.h"

namespace qorv {

QORV_DESCRIBE(GooglePlaySocial) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformSocial, ISocialPlatformInvite, ISocialPlatformLogoff>();
}
QORV_DESCRIBE(AuthProviderGP) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<ISocialCreator>();
  type.Static("IsAvailableForDevice", [] { return Value(IsAvailableForDevice()); });
}

bool AuthProviderGP::IsAvailableForDevice() {
  return OS::GetOperatingSystem() == "Android";
}
InterfaceRef<IPlatformSocial> AuthProviderGP::Create() {
  // Must come first, because the constructor of GooglePlaySocial already calls the plug-in.
  DesktopAccounts::Install();
  return New<SocialAuthenticator>(ProviderID(), New<GooglePlaySocial>());
}

// The instance whose listener is registered at the plug-in.
static const GooglePlaySocial* s_listening = nullptr;

// The listener and the routine both take the queue, so m_callbackQueue must stay declared before
// m_listener and m_processing. Plugin() registers the listener and therefore runs last.
GooglePlaySocial::GooglePlaySocial()
    : m_listener(MakeListener(m_callbackQueue)),
      m_processing(Runnable::Run(ProcessCallbackQueue(this, m_callbackQueue), "ProcessCallbackQueue")) {
  Plugin();
}
GooglePlaySocial::~GooglePlaySocial() {
  // Otherwise a later instance at the same address would be taken for the registered one, and its
  // listener would never be set up.
  if (s_listening == this) s_listening = nullptr;
  // The routine has only a plain pointer to this object, so it must not run any longer.
  m_processing.Stop();
}

GooglePlaySocial* GooglePlaySocial::Instance() {
  const ClientSocial* social = ClientSocial::Active();
  return social ? dynamic_cast<GooglePlaySocial*>(social->GetInternalPlatform(AuthenProvider::AP_GOOGLE_PLAY))
                : nullptr;
}

// --- Plug-in ---

NativeObject GooglePlaySocial::Plugin() const {
  const NativeObject plugin = NativeBridge::Class("com.Felderwyn.social.Login").Call<NativeObject>("Instance");
  // Registers the listener again if another instance has replaced it. This happens when a login with another account
  // fails and the previous one is used again.
  if (std::exchange(s_listening, this) != this) plugin.Call("Setup", m_listener);
  return plugin;
}
template <class Result, class... Arguments>
Result GooglePlaySocial::Call(const char* a_method, const Arguments&... a_arguments) const {
  const NativeObject plugin = Plugin();
  // The size is the number of arguments plus one: a call with two arguments, as in InviteFriends,
  // gets 3.
  const NativeFrame frame(sizeof...(a_arguments) + 1);
  return plugin.Call<Result>(a_method, a_arguments...);
}

static Ref<GPUser> ToUser(const NativeObject& a_player) {
  if (!a_player) return nullptr;
  constexpr int64_t c_onlineFor = 60'000;
  const Ref<GPUser> user = New<GPUser>();
  user->SetUserID(a_player.Call<std::string>("getPlayerId"));
  user->SetUserName(a_player.Call<std::string>("getDisplayName"));
  const int64_t age = Clock::Utc().ToUnixMilliseconds() - a_player.Call<int64_t>("getRetrievedTimestamp");
  // The state follows from the age of the data. A player retrieved 45 seconds ago has age 45000
  // and is online; at 61000 he is offline. Exactly 60000 still counts as online.
  user->SetState(age <= c_onlineFor ? PlatformUserState::Online : PlatformUserState::Offline);
  return user;
}

template <class Callbacks, class... Arguments>
static void CallAll(Callbacks& a_waiting, const Arguments&... a_arguments) {
  // Empties the list before the first call. A callback that makes the same request again thus
  // starts a new list and sends a new request, instead of being added to the list that is being
  // walked.
  for (const auto& callback : std::exchange(a_waiting, {})) {
    if (callback) Guarded(nullptr, "a callback for the plug-in", [&] { callback(a_arguments...); });
  }
}

// The plug-in calls the listener on its own threads. Friends and other users are read there; everything else happens on
// the main thread.
NativeObject GooglePlaySocial::MakeListener(const std::shared_ptr<CallbackQueue>& a_queue) {
  // Holds the queue and not the object, so the plug-in can still call the listener after the
  // object is gone. The work gets the object only when it is processed.
  const auto post = [a_queue](Work a_work) { a_queue->LockEnqueue(std::move(a_work)); };
  const auto onFriends = [post](const NativeObject& a_friends, bool a_isLoaded) {
    std::vector<Ref<GPUser>> friends;
    // A failed load counts as zero friends but is still posted, so that the waiting callers get
    // their answer.
    const int32_t count = a_isLoaded && a_friends ? a_friends.Call<int32_t>("getCount") : 0;
    for (int32_t i = 0; i < count; ++i) {
      if (Ref<GPUser> user = ToUser(a_friends.Call<NativeObject>("get", i))) friends.push_back(std::move(user));
    }
    post([friends, a_isLoaded](GooglePlaySocial& a_self) {
      CallAll(a_self.m_onLoadFriendsFinished, friends, a_isLoaded);
    });
  };
  const auto onUser = [post](const std::string& a_id, const NativeObject& a_player, bool a_isLoaded) {
    const Ref<GPUser> user = a_isLoaded ? ToUser(a_player) : nullptr;
    post([a_id, user](GooglePlaySocial& a_self) {
      // Takes the entry out before the callbacks run, so that a new LoadUser for this id starts
      // afresh. If a repeated request brings a second answer, there is no entry left and nothing
      // happens.
      auto waiting = a_self.m_userRequests.extract(a_id);
      if (waiting) CallAll(waiting.mapped().waiting, user);
    });
  };
  return NativeBridge::Listener(
      "com.Felderwyn.social.LoginListener",
      {{"Authenticated",
        [post](bool a_isSuccessful) {
          post([=](GooglePlaySocial& a_self) { a_self.OnAuthenticated(a_isSuccessful); });
        }},
       {"OnFriendsLoaded", onFriends},
       {"OnImageLoaded",
        [post](bool a_isLoaded, const NativeObject& a_icon) {
          post([=](GooglePlaySocial& a_self) { a_self.OnImageLoaded(a_isLoaded, a_icon); });
        }},
       {"OnInvitationLoaded",
        [post](bool a_isLoaded) {
          post([=](GooglePlaySocial& a_self) { CallAll(a_self.m_onLoadInvitationsFinished, a_isLoaded); });
        }},
       {"OnInvitationsSent",
        [post](int32_t /*a_count*/, int32_t a_code) {
          enum ResultCode { RESULT_OK = -1, RESULT_CANCELED = 0 };
          // Closing the invitation screen without sending is not a failure: -1 and 0 both give
          // true, other codes give false.
          const bool isFine = a_code == RESULT_OK || a_code == RESULT_CANCELED;
          post([=](GooglePlaySocial& a_self) { CallAll(a_self.m_onInviteFriendsFinished, isFine); });
        }},
       {"OnUserLoaded", onUser}});
}

// Takes a plain pointer on purpose: a Ref held by the routine would keep the object alive, and the
// destructor that stops the routine would not run.
Routine GooglePlaySocial::ProcessCallbackQueue(GooglePlaySocial* a_self, std::shared_ptr<CallbackQueue> a_queue) {
  while (true) {
    // Waits before the first read, so that no work runs while the constructor is still busy. Three
    // answers that arrive together take three frames.
    co_await NextFrame();
    if (const Work work = a_queue->LockDequeue()) {
      const Ref<GooglePlaySocial> self(a_self);  // keeps the object alive until the callback returns
      Guarded(a_self, "processing a response of the plug-in", [&] { work(*self); });
    }
  }
}

// --- Local user ---

void GooglePlaySocial::FillLocalUser(const std::string& a_id) {
  // Needs an existing m_localUser, which both callers ensure. Initialize comes last, when the id,
  // the tokens and the authenticated flag are set.
  m_localUser->SetUserID(a_id);
  m_localUser->SetUserName(Call<std::string>("GetUserName"));
  m_localUser->SetState(PlatformUserState::Online);
  m_localUser->SetAuthenticated(true);
  m_localUser->SetAuthTokens(Call<std::string>("GetAuthToken"), Call<std::string>("GetIdToken"));
  m_localUser->Initialize();
}

GPLocalUser* GooglePlaySocial::localUser() {
  if (!m_localUser) m_localUser = New<GPLocalUser>();
  // The id is tested first, so the plug-in is not asked again once the user is filled.
  if (!AccountUtility::IsValidAccountID(m_localUser->id()) && Call<bool>("IsLoggedIn")) {
    if (m_localUser->Initialized()) m_localUser->Clear();
    FillLocalUser(Call<std::string>("GetUserId"));
    m_users.Set(m_localUser);
  }
  return m_localUser.Get();
}

void GooglePlaySocial::Authenticate(IPlatformLocalUser& /*a_user*/, std::function<void(bool)> a_onDone) {
  // Stored before the plug-in is called; OnAuthenticated takes it out when the answer is
  // processed.
  m_onAuthenticationFinished = std::move(a_onDone);
  const std::string client = SettingsPort::Item(GooglePlayServicesSettings::Prefix() + ".ClientID");
  Call("Authenticate", client);
}
void GooglePlaySocial::OnAuthenticated(bool a_isSuccessful) {
  if (!m_localUser) m_localUser = New<GPLocalUser>();
  // The plug-in's present state decides what the local user contains, while the callback gets the
  // reported result.
  if (Call<bool>("IsLoggedIn")) {
    const std::string id = Call<std::string>("GetUserId");
    // Data of another account must go before the new id is filled in. If the same player signs in
    // again, his loaded data stays.
    if (m_localUser->Initialized() && m_localUser->id() != id) m_localUser->Clear();
    FillLocalUser(id);
  } else {
    m_localUser->Clear();
  }
  // Taken out before the call, so that the callback can start another login.
  if (const auto onDone = std::exchange(m_onAuthenticationFinished, nullptr)) onDone(a_isSuccessful);
}
void GooglePlaySocial::Logoff() {
  Call("Logoff");
  if (m_localUser) m_localUser->Clear();
}

// --- Other users ---

void GooglePlaySocial::LoadUsers(const std::vector<std::string>& a_userIDs,
                                 std::function<void(PlatformUsers)> a_onLoaded) {
  LoadAccountUsersRequest::Start(
      Ref<GooglePlaySocial>(this), m_users, AuthenProvider::AP_GOOGLE_PLAY, [] { return true; }, a_userIDs,
      std::move(a_onLoaded));
}
void GooglePlaySocial::LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) {
  a_user.LoadFriends(std::move(a_onLoaded));
}

void GooglePlaySocial::LoadUser(const std::string& a_userID, std::function<void(Ref<GPUser>)> a_onLoaded) {
  if (a_userID.empty()) return a_onLoaded(nullptr);
  UserRequest& request = m_userRequests[a_userID];
  request.waiting.push_back(std::move(a_onLoaded));
  const double now = Clock::Real();
  // A first caller has size 1 and always sends. Later callers only join the list while the request
  // is younger than c_patience; after that, the next one sends again and restarts the time. The
  // first answer then serves everybody in the list.
  if (request.waiting.size() > 1 && now - request.askedAt < LoadAccountUsersRequest::c_patience) return;
  request.askedAt = now;
  Call("LoadUser", a_userID);
}

void GooglePlaySocial::StartImageRequest(const std::string& a_userID, SocialUser::ImageSize a_size,
                                         ImageCallback a_onLoaded) {
  if (a_userID.empty()) return a_onLoaded(false, nullptr);
  auto& waiting = m_imageRequests[a_userID];
  waiting.push_back(std::move(a_onLoaded));
  // Only the first waiting caller sends; the others join until OnImageLoaded removes the entry.
  if (waiting.size() == 1) Call("LoadUserImage", a_userID, static_cast<int32_t>(a_size));
}
void GooglePlaySocial::OnImageLoaded(bool a_isLoaded, const NativeObject& a_icon) {
  if (!a_icon) {  // the user is unknown, so all waiting requests fail
    // The map is emptied first, so that requests made by these callbacks go into a new one.
    for (auto& [id, waiting] : std::exchange(m_imageRequests, {})) CallAll(waiting, false, Ref<Texture>());
    return;
  }
  auto waiting = m_imageRequests.extract(a_icon.Get<std::string>("UserID"));
  if (!waiting) return;
  // Stays null if loading failed. Otherwise the image is converted once, and all waiting callers
  // share the texture.
  Ref<Texture> texture;
  if (a_isLoaded) {
    const ImageData image{a_icon.Get<int32_t>("Width"), a_icon.Get<int32_t>("Height"),
                          a_icon.Get<std::string>("Format"), a_icon.Get<std::string>("Buffer")};
    texture = image.ToTexture2D();
  }
  CallAll(waiting.mapped(), a_isLoaded, texture);
}

void GooglePlaySocial::StartLoadingFriends(FriendsCallback a_onLoaded) {
  m_onLoadFriendsFinished.push_back(std::move(a_onLoaded));
  // If three callers come before the answer, only the first sends. CallAll empties the list, so
  // the next caller after that has size 1 and sends again. Invitations below work in the same way.
  if (m_onLoadFriendsFinished.size() == 1) Call("LoadFriends");
}
void GooglePlaySocial::StartLoadingInvitations(std::function<void(bool)> a_onLoaded) {
  m_onLoadInvitationsFinished.push_back(std::move(a_onLoaded));
  if (m_onLoadInvitationsFinished.size() == 1) Call("LoadInvitations");
}
void GooglePlaySocial::InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter /*a_types*/,
                                     const std::vector<std::string>& /*a_toIDs*/, std::function<void(bool)> a_onDone) {
  // The filter and the recipients are not passed on; the plug-in gets only the message and the
  // title.
  m_onInviteFriendsFinished.push_back(std::move(a_onDone));
  if (m_onInviteFriendsFinished.size() == 1) Call("InviteFriends", a_message, a_title);
}

}  // namespace qorv
