/*
 * Answers the calls of the game's Google Play and Facebook code from a fixed list of accounts,
 * without any network. Both providers share one sign-in path: SignIn either goes on with the
 * stored account or opens a question through AskCR, which stores the answer in the preferences,
 * and then the provider's callback runs and can read the result with SignedIn. While a question is
 * open, s_asked hides the stored account of that provider. s_signedOut remembers the last account
 * signed out, so that a sign-in in the same frame can bring it back.
 */
#include "services/login/providers/DesktopAccounts.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/device/NativeBridge.h"
#include "engine/frame/MainThread.h"
#include "engine/storage/Preferences.h"
#include "engine/view/Texture.h"
#include "foundation/files/Cipher.h"
#include "foundation/json/Json.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/LoginInterfaces.h"
#include "services/login/LoginManager.h"
#include "services/login/providers/FacebookSDK.h"
#include "ui/base/boxes/DesktopQuestion.h"

namespace qorv {

using Account = DesktopAccounts::Account;

const std::vector<Account>& DesktopAccounts::All() {
  static const std::vector<Account> accounts = {
      {"anna", "Anna", "Faces/Face02"}, {"ben", "Ben", "Faces/Face05"}, {"cleo", "Cleo", "Faces/Face08"}};
  return accounts;
}
const Account* DesktopAccounts::Find(const std::string& a_id) {
  const auto found = std::ranges::find(All(), a_id, &Account::id);
  return found == All().end() ? nullptr : &*found;
}

// The provider whose question is open. Nobody is signed in there until the player has answered.
static AuthenProvider s_asked = AuthenProvider::AP_UNSUPPORTED;

static std::string KeyOf(AuthenProvider a_providerID) {
  return "DesktopAccount_" + Enum_Extension::GetDescription(a_providerID);
}
std::string DesktopAccounts::SignedIn(AuthenProvider a_providerID) {
  if (a_providerID == s_asked) return "";
  // A stored id that isn't in the list, such as one of a removed account, counts as signed out.
  const Account* account = Find(Preferences::Get(KeyOf(a_providerID), ""));
  return account ? account->id : "";
}
void DesktopAccounts::SetSignedIn(AuthenProvider a_providerID, const std::string& a_id) {
  // Nothing is written if the account stays the same. While the question is open, SignedIn returns
  // an empty string, so a sign-out then leaves the stored account as it is.
  if (SignedIn(a_providerID) == a_id) return;
  a_id.empty() ? Preferences::Delete(KeyOf(a_providerID)) : Preferences::Set(KeyOf(a_providerID), a_id);
  Preferences::Save();
}

// Signing out and in again in the same frame replaces the account. The old one is kept until the player has chosen
// another one, also if the program ends before.
struct SignedOut {
  AuthenProvider provider = AuthenProvider::AP_UNSUPPORTED;
  std::string account;
  uint64_t frame = 0;
};
// One record serves both providers, so signing out of the second one overwrites the first.
static SignedOut s_signedOut;

static void SignOut(AuthenProvider a_providerID) {
  s_signedOut = {a_providerID, DesktopAccounts::SignedIn(a_providerID), Clock::Frame()};
  DesktopAccounts::SetSignedIn(a_providerID, "");
}
static void KeepReplacedAccount(AuthenProvider a_providerID) {
  // Signing out in frame 500 and asking in frame 500 restores the account; asking in frame 501
  // doesn't.
  const bool isReplaced = s_signedOut.provider == a_providerID && s_signedOut.frame == Clock::Frame();
  if (isReplaced) DesktopAccounts::SetSignedIn(a_providerID, s_signedOut.account);
}

static std::string Token(AuthenProvider a_providerID) {
  const std::string id = DesktopAccounts::SignedIn(a_providerID);
  return id.empty() ? "" : id + "|" + Cipher::NewGuid();
}

static Ref<LocalizationText> Text(const std::string& a_key) {
  return New<LocalizationText>("DesktopAccounts", a_key);
}

static Routine AskCR(AuthenProvider a_providerID, std::function<void()> a_onAnswered) {
  const bool isGoogle = a_providerID == AuthenProvider::AP_GOOGLE_PLAY;
  std::vector<Ref<LocalizationText>> buttons;
  for (const Account& account : DesktopAccounts::All()) buttons.push_back(Text(account.name));
  int32_t answer = DesktopQuestion::c_none;
  // Puts the account back before the question opens. If the player gives no answer, SignedIn then
  // returns the old account again.
  KeepReplacedAccount(a_providerID);
  s_asked = a_providerID;
  co_await Through(DesktopQuestion::AskCR(Text(isGoogle ? "GoogleTitle" : "FacebookTitle"), Text("Question"), nullptr,
                                          buttons, answer));
  // Must come before the callback, which would otherwise see nobody signed in, since SignedIn
  // hides the account while s_asked is set.
  s_asked = AuthenProvider::AP_UNSUPPORTED;
  if (answer != DesktopQuestion::c_none) {
    // The buttons were made from All() in order, so the answer is an index into it: 1 is Ben.
    DesktopAccounts::SetSignedIn(a_providerID, DesktopAccounts::All().at(static_cast<size_t>(answer)).id);
  }
  a_onAnswered();
}
// While the game starts, and on a new device, it signs in automatically. The player must not be asked then, unless the
// last login used this provider: without it, the login would be cancelled, and a new town would begin.
static bool CanAsk(AuthenProvider a_providerID) {
  if (!LoginManager::HasInstance() || LoginIDs::CID().empty()) return false;
  return LoginManager::Instance()->HasLoggedIn() ||
         std::ranges::count(LoginClient::Get().PreviousAuthenProviders(), a_providerID) > 0;
}
static void SignIn(AuthenProvider a_providerID, std::function<void()> a_onAnswered) {
  const bool isKnown = !DesktopAccounts::SignedIn(a_providerID).empty();
  // The callback also runs if the player can't be asked. Nobody is signed in then, so the call
  // alone is no proof of a sign-in.
  if (isKnown || !CanAsk(a_providerID)) return MainThread::Post(std::move(a_onAnswered));
  Runnable::Run(AskCR(a_providerID, std::move(a_onAnswered)), "DesktopAccounts");
}

// --- GooglePlayStandIn ---

namespace {

NativeObject Describe(const Account& a_account) {
  const NativeMethods methods = {{"getPlayerId", [id = a_account.id] { return id; }},
                                 {"getDisplayName", [name = a_account.name] { return name; }},
                                 {"getRetrievedTimestamp", [] { return Clock::Utc().ToUnixMilliseconds(); }}};
  return NativeBridge::Listener("Player", methods);
}

}  // namespace

// Offers the methods of the native plug-in. Queries return their value directly, while loading and
// signing in answer by calling a named method of the listener, so Setup has to come first.
class GooglePlayStandIn final : public Object {
  QORV_TYPE(GooglePlayStandIn, Object)
 public:
  using Listener = Ref<Object>;
  static constexpr AuthenProvider c_provider = AuthenProvider::AP_GOOGLE_PLAY;

  Ref<Object> Instance() { return this; }
  void Setup(const Listener& a_listener) { m_listener = a_listener; }
  void Authenticate(const std::string& /*a_clientID*/) {
    // Copies the listener, so the answer goes to the one that was set when Authenticate was
    // called, however long the question stays open.
    SignIn(c_provider, [listener = m_listener] { listener.Call("Authenticated", true); });
  }
  bool IsLoggedIn() { return !GetUserId().empty(); }
  std::string GetUserId() { return DesktopAccounts::SignedIn(c_provider); }
  // Find can't return null here, because SignedIn returns an id only if Find knows it.
  std::string GetUserName() { return IsLoggedIn() ? DesktopAccounts::Find(GetUserId())->name : ""; }
  std::string GetAuthToken() { return Token(c_provider); }
  std::string GetIdToken() { return Token(c_provider); }
  void Logoff() { SignOut(c_provider); }

  void LoadFriends() {
    std::vector<NativeObject> friends;
    for (const Account& account : DesktopAccounts::All()) {
      // With Anna signed in, the list holds Ben and Cleo. With nobody signed in, it is empty and
      // the listener gets false.
      if (IsLoggedIn() && account.id != GetUserId()) friends.push_back(Describe(account));
    }
    const NativeMethods methods = {{"getCount", [count = static_cast<int32_t>(friends.size())] { return count; }},
                                   {"get", [friends](int32_t a_index) { return friends.at(a_index); }}};
    m_listener.Call("OnFriendsLoaded", NativeBridge::Listener("Players", methods), IsLoggedIn());
  }
  void LoadInvitations() { m_listener.Call("OnInvitationLoaded", true); }
  void LoadUser(const std::string& a_id) {
    const Account* account = DesktopAccounts::Find(a_id);
    m_listener.Call("OnUserLoaded", a_id, account ? Describe(*account) : NativeObject(), account != nullptr);
  }
  void LoadUserImage(const std::string& a_id, int32_t /*a_size*/) {
    const Account* account = DesktopAccounts::Find(a_id);
    // Without a picture, the sizes are 0, the buffer is empty, and the listener gets false. The
    // requested size isn't used, so Width and Height are those of the texture itself.
    const Ref<Texture> picture = account ? Content::Load<Texture>(account->picture) : nullptr;
    const std::string file = picture ? picture->ToPng() : "";
    const NativeMethods fields = {{"UserID", [a_id] { return a_id; }},
                                  {"Width", [picture] { return picture ? picture->Width() : 0; }},
                                  {"Height", [picture] { return picture ? picture->Height() : 0; }},
                                  {"Format", [] { return std::string("PNG"); }},
                                  {"Buffer", [file] { return file; }}};
    m_listener.Call("OnImageLoaded", picture != nullptr, NativeBridge::Listener("Picture", fields));
  }
  void InviteFriends(const std::string& /*a_message*/, const std::string& /*a_title*/) {
    m_listener.Call("OnInvitationsSent", 0, -1);  // all accounts already play the game
  }

 private:
  NativeObject m_listener;
};
QORV_DESCRIBE(GooglePlayStandIn) {
  QORV_METHODS(Instance, Setup, Authenticate, IsLoggedIn, GetUserId, GetUserName, GetAuthToken, GetIdToken, Logoff,
               LoadFriends, LoadInvitations, LoadUser, LoadUserImage, InviteFriends);
}

void DesktopAccounts::Install() {
  // The static is initialised once, so the plug-in is replaced at the first call only; the comma
  // expression gives true to keep as the value.
  static const bool isInstalled = (NativeBridge::Install("com.Felderwyn.social.Login", New<GooglePlayStandIn>()), true);
  static_cast<void>(isInstalled);
}

// --- FacebookStandIn ---

namespace {

// Keeps no account of its own; a Result with an empty Error means success.
class FacebookStandIn final : public FacebookSDK {
  static constexpr AuthenProvider c_provider = AuthenProvider::AP_FACEBOOK;
  static constexpr const char* c_cancelled = R"({"cancelled":"true"})";

  static void Answer(const Callback& a_onDone, Result a_result) {
    MainThread::Post([a_onDone, a_result = std::move(a_result)] { a_onDone(a_result); });
  }

 public:
  void Init(const std::string& /*a_appID*/, std::function<void()> a_onDone, std::function<void(bool)>) override {
    m_isInitialized = true;
    MainThread::Post(std::move(a_onDone));
  }
  bool IsInitialized() const override { return m_isInitialized; }
  // An account stored in an earlier run doesn't count until Init has been called.
  bool IsLoggedIn() const override { return m_isInitialized && !DesktopAccounts::SignedIn(c_provider).empty(); }
  std::string UserId() const override { return IsLoggedIn() ? DesktopAccounts::SignedIn(c_provider) : ""; }
  std::string AccessToken() const override { return Token(c_provider); }
  void Login(const std::string& /*a_permissions*/, Callback a_onDone) override {
    // IsLoggedIn() is evaluated after the question. If the player cancels while replacing an
    // account, the old one is back, and the login succeeds with it. The captured pointer stays
    // valid, since Facebook() keeps the object in a static.
    SignIn(c_provider,
           [this, a_onDone = std::move(a_onDone)] { a_onDone({IsLoggedIn() ? "" : c_cancelled, "{}", {}}); });
  }
  void Logout() override { SignOut(c_provider); }
  bool IsAsking() const override { return s_asked == c_provider; }

  void API(const std::string& a_path, const char* a_method, Callback a_onDone) override {
    // Compares the text, not the pointers, because one side is a std::string. Methods other than
    // GET, such as DELETE, change nothing and are answered with true.
    const Json reply = a_method == std::string("GET") ? Read(a_path) : Json(true);
    Result result{.Error = reply.IsNull() ? "404 Not Found" : "", .Text = reply.ToText(), .Texture = {}};
    // Replaces the text of the empty reply, so that code which parses it finds an error object.
    if (reply.IsNull()) result.Text = R"({"error":{"code":803}})";
    if (reply["picture"].AsText()) result.Texture = Content::Load<Texture>(*reply["picture"].AsText());
    Answer(a_onDone, std::move(result));
  }

  void Feed(const SocialFeedPost& a_post, Callback a_onDone) override {
    Runnable::Run(SendCR(a_post.linkName, a_post.linkDescription, {}, std::move(a_onDone)), "DesktopAccounts");
  }
  void Send(const AppRequest& a_request, Callback a_onDone) override {
    Runnable::Run(SendCR(a_request.title, a_request.message, a_request.to, std::move(a_onDone)), "DesktopAccounts");
  }

 private:
  // a_path is for example "anna/picture?height=64" or "me/friends/?fields=id".
  Json Read(const std::string& a_path) const {
    // For "anna/picture?height=64", path is "anna/picture", who is "anna" and what is "picture".
    // For "me/?fields=email", what is empty, as it is for a path without a slash.
    const std::string path = a_path.substr(0, a_path.find('?'));
    const std::string who = path.substr(0, path.find('/'));
    const std::string what = who.size() < path.size() ? path.substr(who.size() + 1) : "";
    // With nobody signed in, "me" becomes an empty id, which isn't found, so API reports the
    // error.
    const Account* account = DesktopAccounts::Find(who == "me" ? UserId() : who);
    if (!account) return {};
    Json list = Json::Array();
    if (what.starts_with("picture")) return Json::Object({{"picture", account->picture}});
    if (what.starts_with("friends")) {
      for (const Account& one : DesktopAccounts::All()) {
        // Comparing addresses works because Find points into the same list.
        if (&one != account) list.Add(Describe(one));
      }
    } else if (what.starts_with("permissions")) {
      for (const char* name : {"user_friends", "public_profile", "email", "publish_actions"}) {
        list.Add(Json::Object({{"permission", name}, {"status", "granted"}}));
      }
    } else if (!what.starts_with("apprequests")) {
      // Reached for paths such as "me/?fields=first_name". The whole account is returned, whatever
      // fields are named. Paths with "apprequests" get an empty list instead.
      return Describe(*account);
    }
    return Json::Object({{"data", list}});
  }
  static Json Describe(const Account& a_account) {
    return Json::Object({{"id", a_account.id},
                         {"first_name", a_account.name},
                         {"last_name", "Desktop"},
                         {"email", a_account.id + "@example.com"}});
  }

  // Sends nothing, but shows the player what the recipients would get.
  static Routine SendCR(std::string a_title, std::string a_message, std::vector<std::string> a_to, Callback a_onDone) {
    // The parameters are copies because the coroutine can outlive the call to Feed or Send that
    // started it.
    const auto madlibs = New<MadlibBlock>();
    madlibs->AddArg("MESSAGE", a_title.empty() ? a_message : a_title + "\n" + a_message);
    const std::vector<Ref<LocalizationText>> buttons = {Text("Send"), Text("Cancel")};
    int32_t answer = DesktopQuestion::c_none;
    co_await Through(DesktopQuestion::AskCR(Text("FacebookTitle"), Text("Invite"), madlibs, buttons, answer));
    Json to = Json::Array();
    for (const std::string& id : a_to) to.Add(id);
    // Answer 0 is the Send button. Anything else, also no answer, counts as cancelled, but the
    // recipients are listed in either case. Feed passes none, so its list is empty.
    const Result result{answer == 0 ? "" : c_cancelled, Json::Object({{"to", to}}).ToText(), {}};
    a_onDone(result);
  }

  bool m_isInitialized = false;
};

}  // namespace

FacebookSDK& DesktopAccounts::Facebook() {
  static FacebookStandIn facebook;
  return facebook;
}

FacebookSDK& FacebookSDK::None() {
  return DesktopAccounts::Facebook();
}

}  // namespace qorv
