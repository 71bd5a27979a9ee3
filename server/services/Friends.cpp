// Friends and their gifts, friend requests, recommended strangers and blocked players.
#include <algorithm>
#include <set>

#include "server/CloseFriends.h"
#include "server/GameServer.h"
#include "server/Neighbours.h"

namespace qorv {
namespace {

bool HasRelation(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  return !a_call.server.State()
              .Query("select 1 as there from relations where kind = ? and who = ? and whom = ?", a_kind, a_who, a_whom)
              .empty();
}
void AddRelation(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  a_call.server.State().Execute("insert or ignore into relations values (?, ?, ?)", a_kind, a_who, a_whom);
}
void RemoveRelation(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  a_call.server.State().Execute("delete from relations where kind = ? and who = ? and whom = ?", a_kind, a_who, a_whom);
}

Json ListPlayers(ServerCall& a_call, Sql a_sql) {
  Json handles = Json::Array();
  for (const DatabaseRow& row : a_call.server.State().Query(a_sql, a_call.Caller().handle)) {
    const Player* player = a_call.server.FindByHandle(row.Text("handle"));
    if (player) handles.Add(a_call.server.Identity(*player));
  }
  return handles;
}

// --- Recommendations (repeated until the player ignores them) ---

bool IsStranger(ServerCall& a_call, const Player& a_other) {
  const std::string& self = a_call.Caller().handle;
  if (a_other.handle == self) return false;
  for (const char* kind : {"friend", "invited", "blocked", "ignored"}) {
    if (HasRelation(a_call, kind, self, a_other.handle)) return false;
  }
  return !HasRelation(a_call, "invited", a_other.handle, self) && !HasRelation(a_call, "blocked", a_other.handle, self);
}

// Returns true if all criteria match. As on leaderboards, the upper half of a rating contains the rank band.
bool Fits(const Json& a_criteria, const Player& a_player) {
  const int64_t band = a_player.Band();
  const int64_t rating = (band << 32) + a_player.Rating();
  return std::ranges::all_of(a_criteria.Items(), [&](const Json& a_criterion) {
    return rating >= a_criterion["minValue"].AsInt64().value_or(0) &&
           rating <= a_criterion["maxValue"].AsInt64().value_or(INT64_MAX);
  });
}

// Returns strangers who were not recommended before, and also the earlier ones if `a_isKnownWanted` is true.
Json Recommend(ServerCall& a_call, int32_t a_count, bool a_isKnownWanted, const Json& a_criteria) {
  const std::string self = a_call.Caller().handle;
  std::set<std::string> recommended;
  for (const DatabaseRow& row :
       a_call.server.State().Query("select whom from relations where kind = 'recommended' and who = ?", self)) {
    recommended.insert(row.Text("whom"));
  }
  Json strangers = Json::Array();
  std::vector<Player*> people = a_call.server.Players();
  const auto isNeighbour = [](const Player* a_player) { return Neighbours::Is(*a_player); };
  if (std::ranges::any_of(people,
                          isNeighbour)) {  // in this case, the players who exist only as opponents are not recommended
    std::erase_if(people, [&](const Player* a_player) { return !a_player->IsHuman() && !isNeighbour(a_player); });
  }
  for (Player* player : people) {
    if (static_cast<int32_t>(strangers.Items().size()) >= a_count) break;
    const bool isKnown = recommended.contains(player->handle);
    if ((isKnown && !a_isKnownWanted) || !Fits(a_criteria, *player) || !IsStranger(a_call, *player)) continue;
    AddRelation(a_call, "recommended", self, player->handle);
    strangers.Add(a_call.server.Identity(*player));
  }
  return strangers;
}

Json FindRecommended(ServerCall& a_call) {
  const Json criteria = a_call.Has("data") ? a_call.ReadJson("data")["criteria"] : Json::Array();
  return Json::Object(
      {{"recommendedStrangers", Recommend(a_call, a_call.Int("requiredNumberOfFriends"),
                                          a_call.Text("currentFriendsAcceptable") == "true", criteria)}});
}

Json AddRecommended(ServerCall& a_call) {
  const Player& other = a_call.server.RequirePlayer(a_call.Text("playerId"));
  RemoveRelation(a_call, "ignored", a_call.Caller().handle, other.handle);
  AddRelation(a_call, "recommended", a_call.Caller().handle, other.handle);
  return Json::Object();
}

// Recommends friends from another network, whose accounts the client has listed.
int32_t RecommendAccounts(ServerCall& a_call, const std::string& a_provider) {
  int32_t count = 0;
  const std::string accounts = "," + a_call.Text("accountIds") + ",";
  a_call.server.State().Execute("delete from relations where kind = ? and who = ?", "on " + a_provider,
                                a_call.Caller().handle);
  for (const DatabaseRow& row :
       a_call.server.State().Query("select id, cid from linked_accounts where provider = ?", a_provider)) {
    const Player* player = a_call.server.FindPlayer(row.Text("cid"));
    const bool isListed = accounts.find("," + row.Text("id") + ",") != std::string::npos;
    if (!player || !isListed || !IsStranger(a_call, *player)) continue;
    AddRelation(a_call, ("on " + a_provider).c_str(), a_call.Caller().handle, player->handle);
    ++count;
  }
  return count;
}
Json SetSocialFriends(ServerCall& a_call) {
  return Json::Object({{"numRecommendedSocialRelationships", RecommendAccounts(a_call, a_call.Text("authenticator"))}});
}
Json SetFacebookFriends(ServerCall& a_call) {
  return Json::Object({{"numRecommendedFacebookRelationships", RecommendAccounts(a_call, "FACEBOOK")}});
}

Json AccountFriends(ServerCall& a_call) {
  Json friends = Json::Array();
  for (const DatabaseRow& row : a_call.server.State().Query(
           "select kind, whom from relations where kind like 'on %' and who = ?", a_call.Caller().handle)) {
    const Player* player = a_call.server.FindByHandle(row.Text("whom"));
    if (!player || !IsStranger(a_call, *player)) continue;
    Json record = a_call.server.Identity(*player);
    record.Set("recommendedByAuthenticators", GameServer::ProviderNumber(row.Text("kind").substr(3)));
    friends.Add(std::move(record));
  }
  return friends;
}

// --- Gifts (one per friend and day) ---

constexpr char c_gift[] = "Daily";
constexpr char c_giftProduct[] = "QV-QS-BASIC-1";
constexpr int32_t c_giftQuantity = 10;

Json GiftList(bool a_isThere) {
  return a_isThere ? Json::Array({Json::Object({{"giftName", c_gift}})}) : Json::Array();
}

// Returns the friends with today's gift to them and the uncollected gifts from them.
Json Friends(ServerCall& a_call) {
  Database& state = a_call.server.State();
  const std::string& self = a_call.Caller().handle;
  Json friends =
      ListPlayers(a_call, "select whom as handle from relations where kind = 'friend' and who = ? order by rowid");
  for (Json& record : Player::Items(friends)) {
    const std::string other = record["playerId"].AsText().value_or("");
    const auto sent = state.Query("select 1 as there from social_gifts where who = ? and whom = ? and day = ?", self,
                                  other, a_call.server.Today());
    const auto received =
        state.Query("select 1 as there from social_gifts where who = ? and whom = ? and is_collected = 0", other, self);
    record.Set("sentSocialGifts", GiftList(!sent.empty()));
    record.Set("receivedSocialGifts", GiftList(!received.empty()));
  }
  return friends;
}

Json GiftCounts(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const auto count = [&](Sql a_sql) {
    return static_cast<int32_t>(a_call.server.State().Query(a_sql, self)[0].Integer("count"));
  };
  const int32_t sent = count("select count(*) as count from social_gifts where who = ?");
  const int32_t received = count("select count(*) as count from social_gifts where whom = ? and is_collected = 1");
  return Json::Array({Json::Object({{"giftName", c_gift},
                                    {"maxReceivedQuantity", 0},
                                    {"maxSentQuantity", 0},
                                    {"receivedCount", received},
                                    {"sentCount", sent},
                                    {"receivedQuantity", received * c_giftQuantity},
                                    {"sentQuantity", sent * c_giftQuantity}})});
}

Json SendGifts(ServerCall& a_call) {
  const bool isKnown = !a_call.Has("giftName") || a_call.Text("giftName") == c_gift;
  if (!isKnown) throw Refusal(100, "Unknown gift " + a_call.Text("giftName") + ".");
  a_call.server.State().Execute(
      "insert or ignore into social_gifts select who, whom, ?, 0 from relations where kind = 'friend' and who = ?",
      a_call.server.Today(), a_call.Caller().handle);
  return Json::Object({{"socialGifts", Json::Array()}});
}

// Collects the gifts of one friend or of all. The client requests their goods separately.
Json CollectGifts(ServerCall& a_call) {
  Database& state = a_call.server.State();
  const std::string& self = a_call.Caller().handle;
  const std::string from = a_call.Text("playerIds");
  Json gifts = Json::Array();
  const bool isKnown = !a_call.Has("giftNames") || a_call.Text("giftNames") == c_gift;
  for (const DatabaseRow& row : state.Query(
           "select who, day from social_gifts where whom = ? and is_collected = 0 and (? = '' or who = ?) order by day",
           self, from, from)) {
    if (!isKnown) break;
    state.Execute("update social_gifts set is_collected = 1 where who = ? and whom = ? and day = ?", row.Text("who"),
                  self, row.Integer("day"));
    gifts.Add(Json::Object({{"giftName", c_gift}, {"sku", c_giftProduct}, {"quantity", c_giftQuantity}}));
    a_call.server.ChangePendingGifts(a_call.Caller(), c_giftProduct, c_giftQuantity);
  }
  return Json::Object({{"result", gifts}});
}

// --- Relationships, the oldest first ---

constexpr int32_t c_maxFriends = 50;

// Open requests count too, so that each of them can be accepted.
int32_t CountFriendsAndRequests(ServerCall& a_call) {
  const auto rows = a_call.server.State().Query(
      "select count(*) as count from relations where kind in ('friend', 'invited') and who = ?",
      a_call.Caller().handle);
  return static_cast<int32_t>(rows[0].Integer("count"));
}

Json GetRelationships(ServerCall& a_call) {
  if (a_call.Has("restoreGifts")) a_call.server.RestoreGifts(a_call.Caller());
  const Json friends = Friends(a_call);
  const Json outgoing =
      ListPlayers(a_call, "select whom as handle from relations where kind = 'invited' and who = ? order by rowid");
  return Json::Object(
      {{"friendCount", CountFriendsAndRequests(a_call)},
       {"maxFriendCount", c_maxFriends},
       {"invitationSubject", "Come and build a town"},
       {"invitationBody", "I play a game in which we could fight side by side."},
       {"socialGiftCount", GiftCounts(a_call)},
       {"incomingInvitations",
        ListPlayers(a_call, "select who as handle from relations where kind = 'invited' and whom = ? order by rowid")},
       {"outgoingInvitations", outgoing},
       {"blocked",
        ListPlayers(a_call, "select whom as handle from relations where kind = 'blocked' and who = ? order by rowid")},
       {"friends", Json::Object({{"qvfriends", friends},
                                 {"recommendedSocialFriends", AccountFriends(a_call)},
                                 {"recommendedStrangers",
                                  Recommend(a_call, a_call.Int("maxRecommendedEveryone"), true, Json::Array())}})}});
}

// Neighbours have no limit, because they are friends of many players.
void RequireFreePlace(ServerCall& a_call) {
  constexpr int32_t c_tooManyFriends = 2400;
  if (a_call.Caller().IsHuman() && CountFriendsAndRequests(a_call) >= c_maxFriends)
    throw Refusal(c_tooManyFriends, "The friend list is full.");
}

void Befriend(ServerCall& a_call, const std::string& a_one, const std::string& a_other) {
  for (const auto& [who, whom] : {std::pair(a_one, a_other), std::pair(a_other, a_one)}) {
    RemoveRelation(a_call, "invited", who, whom);
    AddRelation(a_call, "friend", who, whom);
  }
}

// Simulated players accept at once; neighbours answer later.
Json Invite(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const Player& other = a_call.server.RequirePlayer(a_call.Text("playerId"));
  if (other.handle == self) throw Refusal(1, "Players cannot invite themselves.");
  for (const char* kind : {"friend", "invited"}) {
    if (HasRelation(a_call, kind, self, other.handle)) return Json::Object();
  }
  RequireFreePlace(a_call);
  if (HasRelation(a_call, "blocked", other.handle, self)) return Json::Object();  // a blocked player is not informed
  if ((!other.IsHuman() && !Neighbours::Is(other)) || HasRelation(a_call, "invited", other.handle, self)) {
    Befriend(a_call, self, other.handle);
  } else {
    AddRelation(a_call, "invited", self, other.handle);
  }
  return Json::Object();
}

Json Accept(ServerCall& a_call) {
  constexpr int32_t c_noInvitation = 2403;  // error code: the request does not exist any more
  const std::string& self = a_call.Caller().handle;
  const Player& other = a_call.server.RequirePlayer(a_call.Text("playerId"));
  if (HasRelation(a_call, "friend", self, other.handle)) return Json::Object();
  if (!HasRelation(a_call, "invited", other.handle, self))
    throw Refusal(c_noInvitation, "The invitation does not exist any more.");
  RequireFreePlace(a_call);
  Befriend(a_call, self, other.handle);
  return Json::Object();
}

// Stored, so that neighbours do not ask again.
Json Decline(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const std::string other = a_call.Text("playerId");
  if (HasRelation(a_call, "invited", other, self)) AddRelation(a_call, "declined", self, other);
  RemoveRelation(a_call, "invited", other, self);
  return Json::Object();
}

// Removes a friend, a friend request or a blocked player. For strangers, stops recommending them.
Json RemoveRelationship(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const std::string other = a_call.server.RequirePlayer(a_call.Text("playerId")).handle;
  if (IsStranger(a_call, a_call.server.RequirePlayer(other))) AddRelation(a_call, "ignored", self, other);
  for (const char* kind : {"friend", "invited", "blocked"}) RemoveRelation(a_call, kind, self, other);
  RemoveRelation(a_call, "friend", other, self);
  return Json::Object();
}

Json Block(ServerCall& a_call) {
  const Player& other = a_call.server.RequirePlayer(a_call.Text("playerId"));
  RemoveRelationship(a_call);
  RemoveRelation(a_call, "ignored", a_call.Caller().handle, other.handle);
  Decline(a_call);
  // A player who has collected all rewards has no slot for the other one any more, but the other one may still have a
  // slot for him.
  const std::string& self = a_call.Caller().handle;
  if (!CloseFriends::EndFriendship(a_call.server, self, other.handle))
    CloseFriends::EndFriendship(a_call.server, other.handle, self);
  AddRelation(a_call, "blocked", a_call.Caller().handle, other.handle);
  return Json::Object();
}

}  // namespace

Json GameServer::PendingGifts(const Player& a_receiver) {
  Json waiting = LoadValue("gifts", a_receiver.handle);
  return waiting.IsNull() ? Json::Object() : waiting;
}

bool GameServer::ChangePendingGifts(const Player& a_receiver, const std::string& a_item, int32_t a_change) {
  Json waiting = PendingGifts(a_receiver);
  const int32_t count = waiting[a_item].AsInt().value_or(0) + a_change;
  if (count < 0) return false;
  waiting.Set(a_item, count);
  StoreValue("gifts", a_receiver.handle, waiting);
  return true;
}

// Restores collected gifts whose goods were not requested, because the client has ended or the response was lost.
void GameServer::RestoreGifts(const Player& a_receiver) {
  const int32_t count = PendingGifts(a_receiver)[c_giftProduct].AsInt().value_or(0) / c_giftQuantity;
  m_state.Execute(
      "update social_gifts set is_collected = 0 where rowid in "
      "(select rowid from social_gifts where whom = ? and is_collected = 1 order by day desc limit ?)",
      a_receiver.handle, count);
  ChangePendingGifts(a_receiver, c_giftProduct, -count * c_giftQuantity);
}

void AddFriendCalls(GameServer::Calls& a_platform) {
  a_platform["FriendService/acceptInvitation"] = &Accept;
  a_platform["FriendService/addRecommendedStranger"] = &AddRecommended;
  a_platform["FriendService/blockRelationship"] = &Block;
  a_platform["FriendService/collectPendingGifts"] = &CollectGifts;
  a_platform["FriendService/declineInvitation"] = &Decline;
  a_platform["FriendService/getRecommendedEveryoneV2"] = &FindRecommended;
  a_platform["FriendService/getRelationships"] = &GetRelationships;
  a_platform["FriendService/inviteFriend"] = &Invite;
  a_platform["FriendService/removeRelationship"] = &RemoveRelationship;
  a_platform["FriendService/sendSocialGift"] = &SendGifts;
  a_platform["FriendService/setRecommendedFacebook"] = &SetFacebookFriends;
  a_platform["FriendService/setRecommendedSocialFriends"] = &SetSocialFriends;
}

}  // namespace qorv
