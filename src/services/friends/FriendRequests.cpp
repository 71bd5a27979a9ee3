// The part of LocalPlayerHandle that changes friendships, friend requests and blocked users. Each change is applied
// locally first. Polling is paused until the service has responded; if the request fails, the change is reverted.
#include <algorithm>

#include "foundation/time/Clock.h"
#include "foundation/types/Enum.h"
#include "net/Account.h"
#include "net/Reachability.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {

using enum PlayerHandleResult;

static void Tell(const LocalPlayerHandle::RequestCallback& a_onDone, PlayerHandleResult a_result) {
  if (a_onDone) a_onDone(a_result);
}
static PlayerHandleResult ResultOf(const QVWWW::Request& a_request) {
  Json reply;
  return PlayerHandle::ParseResponse(a_request, reply);
}

// Repeats the request once if there is no response. Only for requests that the service accepts again after it has made
// the change.
static Routine PostRepeatablyCR(std::function<Ref<QVWWW::Request>()> a_post, PlayerHandleResult& a_result) {
  const int32_t account = Account::Number();
  const double lastStart = Clock::Real() + 20;  // after a long timeout, the player has waited long enough
  const Ref<QVWWW::Request> request = a_post();
  co_await request;
  a_result = ResultOf(*request);
  if (a_result != Unknown || !IsFullConnection(Reachability::CurrentStatus())) co_return;
  co_await Seconds(4);
  if (Clock::Real() > lastStart || Account::HasChangedSince(account)) co_return;
  const Ref<QVWWW::Request> repeated = a_post();
  co_await repeated;
  a_result = ResultOf(*repeated);
}

bool LocalPlayerHandle::IsKnown(const User& a_user) {
  return a_user && a_user->playerHandle() && !a_user->playerHandle()->id().empty();
}
WebForm LocalPlayerHandle::FormAbout(const User& a_user) {
  WebForm form = LoginIDs::Form();
  form.Add("playerId", a_user->playerHandle()->id());
  return form;
}

bool LocalPlayerHandle::RemovedSuggestion::HasAccount() const {
  return std::ranges::count(accounts, true) > 0;
}
LocalPlayerHandle::RemovedSuggestion LocalPlayerHandle::RemoveSuggestion(const IAuthUser& a_user) {
  RemovedSuggestion removed;
  removed.accounts = RemoveAccountFriend(a_user);
  removed.isRecommended = Remove(s_recommendedFriends, a_user, OnRecommendedFriendsUpdated);
  return removed;
}
void LocalPlayerHandle::RestoreSuggestion(const IAuthUser& a_user, const RemovedSuggestion& a_removed) {
  AddAccountFriend(a_user, a_removed.accounts);
  if (a_removed.isRecommended) Add(s_recommendedFriends, a_user, OnRecommendedFriendsUpdated);
}

// --- Friend requests ---

void LocalPlayerHandle::SendFriendRequest(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(InviteFriend(this, Hold(a_user), std::move(a_onDone)), "InviteFriend");
}
Routine LocalPlayerHandle::InviteFriend(HandleRef a_self, User a_user, RequestCallback a_onDone) {
  if (!IsKnown(a_user) || a_self->IsOwn(*a_user)) co_return Tell(a_onDone, MissingRequired);
  const bool isDone = a_self->HasPendingFriend(a_user.Get()) || a_self->HasFriend(a_user.Get());
  if (isDone) co_return Tell(a_onDone, Success);
  if (a_self->HasFriendRequest(a_user.Get())) co_return a_self->AcceptFriendRequest(a_user.Get(), a_onDone);

  a_self->AddPending(*a_user);
  const RemovedSuggestion removed = a_self->RemoveSuggestion(*a_user);
  const PauseRelationshipPolling pause;
  const auto post = [a_user] { return PostToFriends("inviteFriend", FormAbout(a_user)); };
  PlayerHandleResult result = Unknown;
  co_await Through(PostRepeatablyCR(post, result));
  if (result != Success) {
    a_self->RemovePending(*a_user);
    a_self->RestoreSuggestion(*a_user, removed);
  } else if (removed.HasAccount()) {
    a_self->ResubmitAccountFriends();
  }
  Tell(a_onDone, result);
}

void LocalPlayerHandle::AcceptFriendRequest(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(AcceptInvitation(this, Hold(a_user), std::move(a_onDone)), "AcceptInvitation");
}
Routine LocalPlayerHandle::AcceptInvitation(HandleRef a_self, User a_user, RequestCallback a_onDone) {
  if (!IsKnown(a_user)) co_return Tell(a_onDone, MissingRequired);
  if (!a_self->HasFriendRequest(a_user.Get())) co_return Tell(a_onDone, Success);

  Remove(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated);
  const bool isNew = a_self->AddFriend(*a_user);
  const RemovedSuggestion removed = a_self->RemoveSuggestion(*a_user);
  const PauseRelationshipPolling pause;
  const auto post = [a_user] { return PostToFriends("acceptInvitation", FormAbout(a_user)); };
  PlayerHandleResult result = Unknown;
  co_await Through(PostRepeatablyCR(post, result));
  if (result != Success) {
    // If the sender has taken the request back, it is not restored.
    if (result != SenderNonExistent) Add(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated);
    if (isNew) a_self->RemoveFriend(*a_user);
    a_self->RestoreSuggestion(*a_user, removed);
  }
  Tell(a_onDone, result);
}

void LocalPlayerHandle::DeclineFriendRequest(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(DeclineInvitation(this, Hold(a_user), std::move(a_onDone)), "DeclineInvitation");
}
Routine LocalPlayerHandle::DeclineInvitation(HandleRef a_self, User a_user, RequestCallback a_onDone) {
  if (!IsKnown(a_user)) co_return Tell(a_onDone, MissingRequired);
  if (!Remove(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated)) co_return Tell(a_onDone, Success);
  const PauseRelationshipPolling pause;
  const Ref<QVWWW::Request> request = PostToFriends("declineInvitation", FormAbout(a_user));
  co_await request;
  const PlayerHandleResult result = ResultOf(*request);
  if (result != Success) Add(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated);
  Tell(a_onDone, result);
}

// --- Blocking and removing ---

void LocalPlayerHandle::BlockUser(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(BlockRelationship(this, Hold(a_user), std::move(a_onDone)), "BlockRelationship");
}
Routine LocalPlayerHandle::BlockRelationship(HandleRef a_self, User a_user, RequestCallback a_onDone) {
  if (!IsKnown(a_user) || a_self->IsOwn(*a_user)) co_return Tell(a_onDone, MissingRequired);
  const PauseRelationshipPolling pause;  // MailboxManager also waits until it ends
  if (!Add(a_self->m_blockedUsers, *a_user, OnBlockListUpdated)) co_return Tell(a_onDone, Success);

  const bool wasFriend = a_self->RemoveFriend(*a_user);
  const bool wasAsked = a_self->RemovePending(*a_user);
  const bool hasAsked = Remove(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated);
  const RemovedSuggestion removed = a_self->RemoveSuggestion(*a_user);
  const auto post = [a_user] { return PostToFriends("blockRelationship", FormAbout(a_user)); };
  PlayerHandleResult result = Unknown;
  co_await Through(PostRepeatablyCR(post, result));
  if (result != Success) {
    Remove(a_self->m_blockedUsers, *a_user, OnBlockListUpdated);
    if (wasFriend) a_self->AddFriend(*a_user);
    if (wasAsked) a_self->AddPending(*a_user);
    if (hasAsked) Add(a_self->m_friendRequests, *a_user, OnFriendRequestsUpdated);
    a_self->RestoreSuggestion(*a_user, removed);
  } else if (removed.HasAccount()) {
    a_self->ResubmitAccountFriends();
  }
  if (result == Success) CloseFriendsManager::OnChanged.Raise();  // the service has also ended a close friendship
  Tell(a_onDone, result);
}

void LocalPlayerHandle::Unfriend(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(RemoveRelationship(this, Hold(a_user), Relationship::Friend, std::move(a_onDone)),
                "RemoveRelationshipUnfriend");
}
void LocalPlayerHandle::CancelFriendRequest(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(RemoveRelationship(this, Hold(a_user), Relationship::PendingFriend, std::move(a_onDone)),
                "RemoveRelationshipCancel");
}
void LocalPlayerHandle::Unblock(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(RemoveRelationship(this, Hold(a_user), Relationship::BlockedUser, std::move(a_onDone)),
                "RemoveRelationshipUnblock");
}
void LocalPlayerHandle::IgnoreRecommendation(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(RemoveRelationship(this, Hold(a_user), Relationship::RecommendedFriend, std::move(a_onDone)),
                "RemoveRelationshipIgnore");
}

// The service ends any relationship between the two players. a_relationship only selects the local list to change.
Routine LocalPlayerHandle::RemoveRelationship(HandleRef a_self, User a_user, Relationship a_relationship,
                                              RequestCallback a_onDone) {
  if (!IsKnown(a_user)) co_return Tell(a_onDone, MissingRequired);
  const auto change = [&](bool a_isAdded) {
    switch (a_relationship) {
      case Relationship::Friend:
        return a_isAdded ? a_self->AddFriend(*a_user) : a_self->RemoveFriend(*a_user);
      case Relationship::PendingFriend:
        return a_isAdded ? a_self->AddPending(*a_user) : a_self->RemovePending(*a_user);
      case Relationship::BlockedUser:
        return a_isAdded ? Add(a_self->m_blockedUsers, *a_user, OnBlockListUpdated)
                         : Remove(a_self->m_blockedUsers, *a_user, OnBlockListUpdated);
      default:
        return a_isAdded ? Add(s_recommendedFriends, *a_user, OnRecommendedFriendsUpdated)
                         : Remove(s_recommendedFriends, *a_user, OnRecommendedFriendsUpdated);
    }
  };
  if (!change(false)) co_return Tell(a_onDone, Success);
  const PauseRelationshipPolling pause;
  const Ref<QVWWW::Request> request = PostToFriends("removeRelationship", FormAbout(a_user));
  co_await request;
  const PlayerHandleResult result = ResultOf(*request);
  if (result != Success) {
    change(true);
  } else if (std::ranges::any_of(Enum<AuthenProvider>::Values(),
                                 [&](AuthenProvider a_one) { return a_user->IsAccountFriend(a_one); })) {
    a_self->ResubmitAccountFriends();
  }
  Tell(a_onDone, result);
}

// --- Recommended friends ---

void LocalPlayerHandle::AddRecommendation(IAuthUser* a_user, RequestCallback a_onDone) {
  Runnable::Run(AddRecommendedFriend(Hold(a_user), std::move(a_onDone)), "AddRecommendedFriend");
}
Routine LocalPlayerHandle::AddRecommendedFriend(User a_user, RequestCallback a_onDone) {
  const LocalPlayerHandle* self = Current();
  const IAuthUser* user = a_user.Get();
  if (!IsKnown(a_user) ||
      (self && (self->IsOwn(*user) || self->IsAccountFriend(*user) || self->HasBlockedUser(user) ||
                self->HasFriend(user) || self->HasFriendRequest(user) || self->HasPendingFriend(user)))) {
    co_return Tell(a_onDone, MissingRequired);
  }
  if (!Add(s_recommendedFriends, *a_user, OnRecommendedFriendsUpdated)) co_return Tell(a_onDone, Success);
  const PauseRelationshipPolling pause;
  const Ref<QVWWW::Request> request = PostToFriends("addRecommendedStranger", FormAbout(a_user));
  co_await request;
  const PlayerHandleResult result = ResultOf(*request);
  if (result != Success) Remove(s_recommendedFriends, *a_user, OnRecommendedFriendsUpdated);
  Tell(a_onDone, result);
}

static Json ToJson(const std::vector<LocalPlayerHandle::RecommendCriteria>& a_criteria) {
  using Criteria = LocalPlayerHandle::RecommendCriteria;
  Json criteria = Json::Array();
  for (const Criteria& one : a_criteria) {
    const bool isCategory = one.LeaderboardType == Criteria::LeaderboardNameType::Category;
    criteria.Add(Json::Object({{isCategory ? "leaderboardCategory" : "leaderboardName", one.LeaderboardName},
                               {"minValue", std::to_string(one.MinValue)},
                               {"maxValue", std::to_string(one.MaxValue)},
                               {"valueType", one.ValueType == Criteria::LeaderboardValueType::XP ? "XP" : "SCORE"}}));
  }
  return Json::Object({{"criteria", criteria}});
}

// Returns the social networks at which the player is signed in, separated by commas.
static std::string SignedInProviders() {
  std::string names;
  for (const AuthenProvider provider : Enum<AuthenProvider>::Values()) {
    const bool isNetwork = provider > AuthenProvider::AP_ANON && provider != AuthenProvider::AP_UNSUBSCRIBED;
    if (!isNetwork || !LoginClient::HasInstance() || !LoginClient::Instance()->IsLoggedIn(provider)) continue;
    names += (names.empty() ? "" : ",") + Enum_Extension::GetDescription(provider);
  }
  return names;
}

void LocalPlayerHandle::FindRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                               std::vector<RecommendCriteria> a_criteria) {
  Runnable::Run(GetRecommendedFriends(a_includesKnown, a_count, std::move(a_onFound), std::move(a_criteria)),
                "GetRecommendedFriends");
}
Routine LocalPlayerHandle::GetRecommendedFriends(bool a_includesKnown, int32_t a_count, UsersCallback a_onFound,
                                                 std::vector<RecommendCriteria> a_criteria) {
  const PauseRelationshipPolling pause;
  WebForm form = LoginIDs::Form();
  form.Add("requiredNumberOfFriends", a_count);
  form.Add("currentFriendsAcceptable", a_includesKnown ? "true" : "false");
  if (const std::string providers = SignedInProviders(); !providers.empty()) form.Add("authenticators", providers);
  form.Add("cutoffAgeInDays", 30);
  if (!a_criteria.empty()) form.Add("data", ToJson(a_criteria).ToText());
  const Ref<QVWWW::Request> request = PostToFriends("getRecommendedEveryoneV2", std::move(form));
  co_await request;
  Json reply;
  if (ParseResponse(*request, reply) == Success) {
    ReadRecommended(reply, false, a_onFound);
  } else if (a_onFound) {
    a_onFound({});
  }
}

void LocalPlayerHandle::ReadRecommended(const Json& a_reply, bool a_replaces, UsersCallback a_onLoaded) {
  const LocalPlayerHandle* self = Current();
  Handles strangers = ReadHandles(a_reply["recommendedStrangers"]);
  std::erase_if(strangers, [self](const Ref<PlayerHandle>& a_handle) {
    return self && std::ranges::any_of(self->m_accountFriends, [&a_handle](const IDs& a_friends) {
             return std::ranges::find(a_friends, a_handle->id()) != a_friends.end();
           });
  });
  ClientSocial* social = ClientSocial::Active();
  if (social) {
    social->LoadUsersByPlayerHandle(strangers, std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded({});
  }
  bool hasChanged = false;
  if (a_replaces) {
    hasChanged = Replace(s_recommendedFriends, strangers);
  } else {
    for (const Ref<PlayerHandle>& handle : strangers) {
      if (std::ranges::find(s_recommendedFriends, handle->id()) != s_recommendedFriends.end()) continue;
      s_recommendedFriends.push_back(handle->id());
      hasChanged = true;
    }
  }
  if (hasChanged) OnRecommendedFriendsUpdated.Raise();
}

void LocalPlayerHandle::CullRecommendedFriends(int32_t a_inactivityHours) {
  if (a_inactivityHours < 1) return;
  LoadUsersByRelationship(
      Relationship::RecommendedFriend, [self = HandleRef(this), a_inactivityHours](const PlatformUsers& a_users) {
        for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
          auto* stranger = As<IAuthUser>(user.Holder());
          if (!stranger || !stranger->playerHandle()) continue;
          const TimeSpan away = TimeUtility::Server() - stranger->playerHandle()->lastActivityTime();
          if (away.TotalHours() >= a_inactivityHours) self->IgnoreRecommendation(stranger, nullptr);
        }
      });
}

}  // namespace qorv
