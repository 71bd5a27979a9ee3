// The part of LocalPlayerHandle that stores relationships, polls the friend service and loads users.
#include "services/friends/LocalPlayerHandle.h"

#include <algorithm>
#include <memory>
#include <set>

#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/RecurringWebRequest.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LocalPlayerHandle::Relationship) {
  type.In<LocalPlayerHandle>();
  QORV_MEMBERS(LocalPlayerHandle::Relationship, None, AccountFriend, BlockedUser, Friend, FriendRequest,
               RecommendedFriend, PendingFriend);
}
QORV_DESCRIBE(LocalPlayerHandle) {}

LocalPlayerHandle::LocalPlayerHandle() = default;
LocalPlayerHandle::~LocalPlayerHandle() = default;

Ref<LocalPlayerHandle> LocalPlayerHandle::CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs) {
  Ref<LocalPlayerHandle> handle = New<LocalPlayerHandle>();
  handle->Construct(Read(a_record, a_accountIDs));
  return handle;
}
LocalPlayerHandle* LocalPlayerHandle::Current() {
  return QorvUserManager::LocalPlayerHandle();
}
InterfaceRef<IAuthUser> LocalPlayerHandle::Hold(IAuthUser* a_user) {
  return {Ref<Object>(dynamic_cast<Object*>(a_user)), a_user};
}

void LocalPlayerHandle::NotifyAll() {
  OnBlockListUpdated.Raise();
  for (int32_t i = 0; i < NUM_AUTHENTICATORS; ++i) OnAccountFriendsUpdated.Raise(static_cast<AuthenProvider>(i));
  for (const Event<>* event : {&OnFriendListUpdated, &OnFriendRequestsUpdated, &OnFriendStatsUpdated,
                               &OnGiftStatsUpdated, &OnPendingFriendsUpdated, &OnRecommendedFriendsUpdated}) {
    event->Raise();
  }
}

// --- Relationship lists ---

bool LocalPlayerHandle::Has(const IDs& a_ids, const IAuthUser* a_user) {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  return handle && std::ranges::find(a_ids, handle->id()) != a_ids.end();
}
bool LocalPlayerHandle::HasAccountFriend(const IAuthUser* a_user, AuthenProvider a_providerID) const {
  return a_providerID >= AuthenProvider::AP_ANON && Has(m_accountFriends.at(static_cast<size_t>(a_providerID)), a_user);
}
bool LocalPlayerHandle::IsAccountFriend(const IAuthUser& a_user) const {
  return std::ranges::any_of(m_accountFriends, [&a_user](const IDs& a_friends) { return Has(a_friends, &a_user); });
}

bool LocalPlayerHandle::Add(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed) {
  if (a_user.id().empty() || Has(a_ids, &a_user)) return false;
  a_ids.push_back(a_user.id());
  a_changed.Raise();
  return true;
}
bool LocalPlayerHandle::Remove(IDs& a_ids, const IAuthUser& a_user, const Event<>& a_changed) {
  if (std::erase(a_ids, a_user.id()) == 0) return false;
  a_changed.Raise();
  return true;
}
void LocalPlayerHandle::Count(int32_t a_change) {
  m_friendStats.Num += a_change;
  OnFriendStatsUpdated.Raise();
}

bool LocalPlayerHandle::AddFriend(const IAuthUser& a_user) {
  a_user.playerHandle()->SetIsFriend(true);
  const bool isNew = Add(m_friends, a_user, OnFriendListUpdated);
  if (isNew) Count(1);
  return isNew;
}
bool LocalPlayerHandle::RemoveFriend(const IAuthUser& a_user) {
  a_user.playerHandle()->SetIsFriend(false);
  const bool wasThere = Remove(m_friends, a_user, OnFriendListUpdated);
  if (wasThere) Count(-1);
  return wasThere;
}
bool LocalPlayerHandle::AddPending(const IAuthUser& a_user) {
  const bool isNew = Add(m_pendingFriends, a_user, OnPendingFriendsUpdated);
  if (isNew) Count(1);
  return isNew;
}
bool LocalPlayerHandle::RemovePending(const IAuthUser& a_user) {
  const bool wasThere = Remove(m_pendingFriends, a_user, OnPendingFriendsUpdated);
  if (wasThere) Count(-1);
  return wasThere;
}

LocalPlayerHandle::AccountFlags LocalPlayerHandle::RemoveAccountFriend(const IAuthUser& a_user) {
  AccountFlags removed{};
  for (size_t i = 0; i < m_accountFriends.size(); ++i) {
    removed[i] = std::erase(m_accountFriends[i], a_user.id()) > 0;
    if (removed[i]) OnAccountFriendsUpdated.Raise(static_cast<AuthenProvider>(i));
  }
  return removed;
}
void LocalPlayerHandle::AddAccountFriend(const IAuthUser& a_user, const AccountFlags& a_flags) {
  for (size_t i = 0; i < m_accountFriends.size(); ++i) {
    if (!a_flags[i] || Has(m_accountFriends[i], &a_user)) continue;
    m_accountFriends[i].push_back(a_user.id());
    OnAccountFriendsUpdated.Raise(static_cast<AuthenProvider>(i));
  }
}

// --- Polling ---

static Ref<RecurringWebRequest>& Polling() {
  // Never destroyed: polls run until the program ends.
  static Ref<RecurringWebRequest>& polling = *new Ref<RecurringWebRequest>;
  return polling;
}

void LocalPlayerHandle::PollNow() {
  s_waitingForFriends = LoginIDs::CID();
  const bool isFirst = !Polling();
  if (isFirst) {
    Polling() =
        New<RecurringWebRequest>(1000 * RELATIONSHIP_POLLING_INTERVAL, &PollRelationshipStatus, "PollRelationships");
  }
  Polling()->Start();
  if (isFirst) return;
  NotifyAll();
  Runnable::Run(PollRelationshipStatus(), "PollRelationshipStatus");
}
void LocalPlayerHandle::RelationshipPollingPause(bool a_pauses) {
  static std::unique_ptr<PauseRelationshipPolling> held;
  if (a_pauses == (held != nullptr)) return;
  held = a_pauses ? std::make_unique<PauseRelationshipPolling>() : nullptr;
}

Ref<QVWWW::Request> LocalPlayerHandle::PostToFriends(const char* a_method, WebForm a_form) {
  const std::string url = ClientConfig::Get().GetVeskarURL("FriendService") + a_method;
  return QVWWW::RequestContentsWithTransaction(url, LoginIDs::CID(), std::move(a_form));
}

// If polling is paused or the local handle has changed when the response arrives, the response is outdated and the
// request is repeated.
Routine LocalPlayerHandle::PollRelationshipStatus() {
  HandleRef handle;
  std::string cid;
  Ref<QVWWW::Request> request;
  do {
    co_await While([] { return PauseRelationshipPolling::IsPaused() || !Current(); });
    handle = Current();
    cid = LoginIDs::CID();
    WebForm form = LoginIDs::Form();
    for (const char* part : {"includeIncomingInvitations", "includeOutgoingInvitations", "includeBlocked"}) {
      form.Add(part, "true");
    }
    if (handle->m_mayHaveLostGifts) form.Add("restoreGifts", "true");
    if (RecommendedFriendLimit > 0) form.Add("maxRecommendedEveryone", std::to_string(RecommendedFriendLimit));
    request = PostToFriends("getRelationships", std::move(form));
    co_await request;
  } while (PauseRelationshipPolling::IsPaused() || handle != Current());

  Json reply;
  if (ParseResponse(*request, reply) == PlayerHandleResult::Success) {
    handle->m_mayHaveLostGifts = false;
    handle->Apply(reply);
  }
  if (s_waitingForFriends == cid) s_waitingForFriends.clear();
}

void LocalPlayerHandle::Apply(const Json& a_reply) {
  ReadInvitation(a_reply);
  ReadFriendStats(a_reply);
  ReadGiftStats(a_reply["socialGiftCount"]);
  ReadList(m_friendRequests, a_reply["incomingInvitations"], OnFriendRequestsUpdated);
  ReadList(m_pendingFriends, a_reply["outgoingInvitations"], OnPendingFriendsUpdated);
  ReadList(m_blockedUsers, a_reply["blocked"], OnBlockListUpdated);
  const Json& friends = a_reply["friends"];
  ReadFriends(friends["qvfriends"]);
  ReadAccountFriends(friends);
  ReadRecommended(friends, true, nullptr);
}

void LocalPlayerHandle::ReadFriendStats(const Json& a_reply) {
  const FriendStats stats{.Max = a_reply["maxFriendCount"].AsInt().value_or(0),
                          .Num = a_reply["friendCount"].AsInt().value_or(0)};
  if (stats == m_friendStats) return;
  m_friendStats = stats;
  OnFriendStatsUpdated.Raise();
}

PlayerHandle::Handles LocalPlayerHandle::ReadHandles(const Json& a_records) {
  Handles handles;
  for (const Json& record : a_records.Items()) {
    Ref<PlayerHandle> handle = PlayerHandle::CreateFromJSON(record);
    if (!handle->id().empty()) handles.push_back(std::move(handle));
  }
  return handles;
}

// Returns false if both lists have the same players. The current order is kept then.
bool LocalPlayerHandle::Replace(IDs& a_ids, const Handles& a_handles) {
  IDs ids;
  std::set<std::string> known;
  for (const Ref<PlayerHandle>& handle : a_handles) {
    if (known.insert(handle->id()).second) ids.push_back(handle->id());
  }
  if (std::set<std::string>(a_ids.begin(), a_ids.end()) == known) return false;
  a_ids = std::move(ids);
  return true;
}

static void Store(const PlayerHandle::Handles& a_handles, std::function<void(const PlatformUsers&)> a_onStored) {
  if (ClientSocial* social = ClientSocial::Active()) social->LoadUsersByPlayerHandle(a_handles, std::move(a_onStored));
}

void LocalPlayerHandle::ReadList(IDs& a_ids, const Json& a_records, const Event<>& a_changed) {
  const Handles handles = ReadHandles(a_records);
  Store(handles, nullptr);
  if (Replace(a_ids, handles)) a_changed.Raise();
}

void LocalPlayerHandle::ReadFriends(const Json& a_records) {
  const Handles friends = ReadHandles(a_records);
  for (const Ref<PlayerHandle>& handle : friends) handle->SetIsFriend(true);
  const IDs before = m_friends;
  const bool hasChanged = Replace(m_friends, friends);
  if (hasChanged) ForgetFormerFriends(before);
  Store(friends, [self = HandleRef(this)](const PlatformUsers&) {
    if (!self->m_submittedAccountFriends) self->ResubmitAccountFriends();
  });
  if (ReadGifts(a_records) || hasChanged) OnFriendListUpdated.Raise();
}

void LocalPlayerHandle::ForgetFormerFriends(const IDs& a_before) {
  IDs former;
  std::ranges::copy_if(a_before, std::back_inserter(former), [this](const std::string& a_id) {
    return std::ranges::find(m_friends, a_id) == m_friends.end();
  });
  ClientSocial* social = ClientSocial::Active();
  if (former.empty() || !social) return;
  social->LoadUsersByHandleID(former, [self = HandleRef(this)](const PlatformUsers& a_users) {
    for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
      const auto* known = As<IAuthUser>(user.Holder());
      if (known && known->playerHandle() && !self->HasFriend(known)) known->playerHandle()->SetIsFriend(false);
    }
  });
}

// --- Loading users ---

void LocalPlayerHandle::LoadUsersByRelationship(Relationship a_relationship, UsersCallback a_onLoaded,
                                                Providers a_providers) {
  const bool isByAccount = (static_cast<int32_t>(a_relationship) & static_cast<int32_t>(Relationship::AccountFriend));
  const bool isKnown = std::ranges::find(a_providers, AuthenProvider::AP_UNSUPPORTED) == a_providers.end();
  if (isByAccount && (a_providers.empty() || !isKnown)) {
    throw std::invalid_argument("Loading friends for Relationship.AccountFriend requires a valid AuthenProvider");
  }
  if (!isByAccount && !a_providers.empty()) {
    throw std::invalid_argument("AuthenProviders are only valid when loading friends for Relationship.AccountFriend");
  }
  Runnable::Run(WaitForUsers(this, a_relationship, std::move(a_onLoaded), std::move(a_providers)), "WaitForUsers");
}

Routine LocalPlayerHandle::WaitForUsers(HandleRef a_self, Relationship a_relationship, UsersCallback a_onLoaded,
                                        Providers a_providers) {
  co_await While([] { return !s_waitingForFriends.empty(); });
  if (Current()) a_self = Current();  // the player may have signed in again meanwhile

  struct Answers {
    int32_t outstanding = 0;
    PlatformUsers users;
  };
  const auto answers = std::make_shared<Answers>();
  const auto load = [&answers](const IDs& a_ids) {
    ClientSocial* social = ClientSocial::Active();
    if (!social) return;
    ++answers->outstanding;
    social->LoadUsersByHandleID(a_ids, [answers](const PlatformUsers& a_users) {
      --answers->outstanding;
      for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
        if (std::ranges::find(answers->users, user) == answers->users.end()) answers->users.push_back(user);
      }
    });
  };
  const auto isWanted = [a_relationship](Relationship a_one) {
    return (static_cast<int32_t>(a_relationship) & static_cast<int32_t>(a_one)) != 0;
  };
  if (isWanted(Relationship::FriendRequest)) load(a_self->m_friendRequests);
  if (isWanted(Relationship::PendingFriend)) load(a_self->m_pendingFriends);
  if (isWanted(Relationship::BlockedUser)) load(a_self->m_blockedUsers);
  if (isWanted(Relationship::Friend)) load(a_self->m_friends);
  for (const AuthenProvider provider : a_providers) load(a_self->m_accountFriends.at(static_cast<size_t>(provider)));
  if (isWanted(Relationship::RecommendedFriend)) load(s_recommendedFriends);
  co_await While([&answers] { return answers->outstanding > 0; });
  if (a_onLoaded) a_onLoaded(answers->users);
}

}  // namespace qorv
