// The part of LocalPlayerHandle for the player's name, avatar and friends at social networks.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <memory>

#include "foundation/patterns/Pattern.h"
#include "foundation/text/JavaArray_Extension.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Enum.h"
#include "net/EmailMessage.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {

using enum PlayerHandleResult;

// --- Name and avatar ---

static bool IsNameAllowed(const std::string& a_name) {
  static const Pattern doubled(R"(([\s\[\]_"'`])\1)");
  return !a_name.empty() && !doubled.IsIn(a_name);
}

void LocalPlayerHandle::SetPlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                                        std::function<void(const FilterDetail&)> a_onFiltered) {
  Runnable::Run(
      UpdatePlayerHandle(std::move(a_name), std::move(a_avatarKey), std::move(a_onDone), std::move(a_onFiltered)),
      "UpdatePlayerHandle");
}
Routine LocalPlayerHandle::UpdatePlayerHandle(std::string a_name, std::string a_avatarKey, RequestCallback a_onDone,
                                              std::function<void(const FilterDetail&)> a_onFiltered) {
  const std::string name = Trim(std::string(a_name));
  if (!a_name.empty() && !IsNameAllowed(name)) {
    if (a_onDone) a_onDone(PlayerHandleInvalid);
    co_return;
  }
  const std::optional<AuthenProvider> provider = AuthenProvider_Extension::Parse(a_avatarKey);
  WebForm form = LoginIDs::Form();
  if (!name.empty()) form.Add("playerHandle", name);
  if (!a_avatarKey.empty()) form.Add(provider ? "authenticatorAvatarToEnable" : "avatarImageKey", a_avatarKey);
  const Ref<QVWWW::Request> request = Post("setAvatarInfoV2", std::move(form));
  co_await request;
  Json reply;
  PlayerHandleResult result = ParseResponse(*request, reply);
  switch (result) {
    case Success:
      co_await Through(RetrievePlayerHandle([&result](PlayerHandleResult a_result) { result = a_result; }));
      break;
    case Unknown:  // the request may have succeeded without a response
      co_await Through(RetrievePlayerHandle(nullptr));
      if (Current() && (name.empty() || Current()->userName() == name) &&
          (a_avatarKey.empty() || Current()->FindAvatarKey() == a_avatarKey)) {
        result = Success;
      }
      break;
    case AccountAvatarBanned:
      if (Current() && provider >= AuthenProvider::AP_ANON) Current()->BanAvatar(*provider);
      [[fallthrough]];
    case InvalidUTF8:
    case PlayerHandleTaken:
    case RequiresNonSpecialCharacter:
    case PlayerHandleInvalid:
    case MaxRenamesReached:
      if (const std::string reason = reply["reason"].AsText().value_or(""); a_onFiltered && !reason.empty()) {
        const auto places = JavaArray_Extension::TryParseJavaIndexes(reply["badIndexes"].AsText().value_or(""));
        a_onFiltered({.BadIndexes = places.value_or(std::vector<std::pair<int64_t, int64_t>>()),
                      .FailedText = name,
                      .ServiceErrorReason = reason});
      }
      break;
    default:
      break;
  }
  if (a_onDone) a_onDone(result);
}

void LocalPlayerHandle::DownloadPlayerHandle(RequestCallback a_onDone) {
  Runnable::Run(RetrievePlayerHandle(std::move(a_onDone)), "RetrievePlayerHandleDownload");
}
Routine LocalPlayerHandle::RetrievePlayerHandle(RequestCallback a_onDone) {
  const Ref<QVWWW::Request> request = Post("getMyAvatarInfo", LoginIDs::Form());
  co_await request;
  Json reply;
  PlayerHandleResult result = ParseResponse(*request, reply);
  LocalClientUser* user = QorvUserManager::LocalClientUser();
  if (result == Success && user) {
    AccountIDs accounts;
    for (int32_t i = 0; i < NUM_AUTHENTICATORS && user->playerHandle(); ++i) {
      const auto provider = static_cast<AuthenProvider>(i);
      const std::string id = user->playerHandle()->GetAccountID(provider);
      if (AccountUtility::IsValidAccountID(id)) accounts[provider] = id;
    }
    const Ref<LocalPlayerHandle> told = CreateFromJSON(reply, accounts);
    // Another account may have signed in meanwhile.
    if (told->id().empty() || (user->playerHandle() && user->id() != told->id())) {
      result = Unknown;
    } else {
      user->UpdatePlayerHandle(told);
      user->ClearImage();
    }
  }
  if (a_onDone) a_onDone(result);
}

// --- Friends at social networks ---

void LocalPlayerHandle::ResubmitAccountFriends() {
  m_submittedAccountFriends = false;
  Runnable::Run(SubmitAccountFriends(this), "SubmitAccountFriends");
}

Routine LocalPlayerHandle::SubmitAccountFriends(HandleRef a_self) {
  if (a_self->m_submittedAccountFriends) co_return;
  a_self->m_submittedAccountFriends = true;
  for (size_t i = 0; i < a_self->m_accountFriends.size(); ++i) {
    const auto provider = static_cast<AuthenProvider>(i);
    const Ref<LocalClientUser> user = QorvUserManager::LocalClientUser();
    if (!user) co_return;
    const auto isLoaded = std::make_shared<bool>(false);
    user->LoadAccountFriends(provider, [isLoaded](bool) { *isLoaded = true; });
    co_await While([&isLoaded] { return !*isLoaded; });

    IDs handles;
    IDs accounts;
    for (const InterfaceRef<IPlatformUserProfile>& profile : user->GetAccountFriends(provider)) {
      const auto* known = As<IAuthUser>(profile.Holder());
      if (!known || !known->playerHandle() || a_self->HasFriend(known) || a_self->HasPendingFriend(known) ||
          a_self->HasBlockedUser(known)) {
        continue;
      }
      handles.push_back(known->playerHandle()->id());
      accounts.push_back(known->GetAccountID(provider));
    }
    IDs& present = a_self->m_accountFriends[i];
    if (handles.empty()) {
      if (!present.empty()) {
        present.clear();
        OnAccountFriendsUpdated.Raise(provider);
      }
      continue;
    }
    const PauseRelationshipPolling pause;
    WebForm form = LoginIDs::Form();
    form.Add("authenticator", Enum_Extension::GetDescription(provider));
    form.Add("accountIds", fmt::format("{}", fmt::join(accounts, ",")));
    const Ref<QVWWW::Request> request = PostToFriends("setRecommendedSocialFriends", std::move(form));
    co_await request;
    Json reply;
    if (ParseResponse(*request, reply) == Success &&
        reply["numRecommendedSocialRelationships"].AsInt().value_or(0) != 0) {
      present = std::move(handles);
      OnAccountFriendsUpdated.Raise(provider);
    }
  }
}

void LocalPlayerHandle::ReadAccountFriends(const Json& a_friends) {
  const auto store = [](const Handles& a_handles) {
    if (ClientSocial* social = ClientSocial::Active()) social->LoadUsersByPlayerHandle(a_handles, nullptr);
  };
  if (a_friends["recommendedFacebook"].IsArray() && !a_friends["recommendedSocialFriends"].IsArray()) {
    const Handles handles = ReadHandles(a_friends["recommendedFacebook"]);
    store(handles);
    if (Replace(m_accountFriends[static_cast<size_t>(AuthenProvider::AP_FACEBOOK)], handles)) {
      OnAccountFriendsUpdated.Raise(AuthenProvider::AP_FACEBOOK);
    }
    return;
  }
  const bool skipsFacebook =
      LoginClient::HasInstance() && LoginClient::Instance()->IsLoggedIn(AuthenProvider::AP_UNSUBSCRIBED);
  std::array<Handles, NUM_AUTHENTICATORS> lists;
  for (const Json& record : a_friends["recommendedSocialFriends"].Items()) {
    const Ref<PlayerHandle> handle = PlayerHandle::CreateFromJSON(record);
    if (handle->id().empty()) continue;
    const std::string names = record["recommendedByAuthenticators"].AsText().value_or("");
    for (const std::string_view name : String_Extension::Split(names, ",")) {
      const std::optional<AuthenProvider> provider = AuthenProvider_Extension::Parse(name);
      if (!provider || *provider < AuthenProvider::AP_ANON) continue;
      if (skipsFacebook && provider == AuthenProvider::AP_FACEBOOK) continue;
      lists.at(static_cast<size_t>(*provider)).push_back(handle);
    }
  }
  for (const Handles& list : lists) store(list);
  for (size_t i = 0; i < lists.size(); ++i) {
    if (Replace(m_accountFriends[i], lists[i])) OnAccountFriendsUpdated.Raise(static_cast<AuthenProvider>(i));
  }
}

// --- Invitations by email ---

static EmailMessage& Invitation() {
  static EmailMessage invitation("", "");
  return invitation;
}
void LocalPlayerHandle::ReadInvitation(const Json& a_reply) {
  Invitation() =
      EmailMessage(a_reply["invitationSubject"].AsText().value_or(""), a_reply["invitationBody"].AsText().value_or(""));
}
void LocalPlayerHandle::SendEmailInvitation(const std::vector<std::string>& a_recipients) {
  Invitation().Send(a_recipients);
}

}  // namespace qorv
