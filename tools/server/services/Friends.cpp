// Friends, invitations and blocked players.
#include "server/GameServer.h"

namespace qorv {
namespace {

bool Has(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  return !a_call.server.State()
              .Query("select 1 as there from relations where kind = ? and who = ? and whom = ?", a_kind, a_who, a_whom)
              .empty();
}
void Add(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  a_call.server.State().Execute("insert or ignore into relations values (?, ?, ?)", a_kind, a_who, a_whom);
}
void Remove(ServerCall& a_call, const char* a_kind, const std::string& a_who, const std::string& a_whom) {
  a_call.server.State().Execute("delete from relations where kind = ? and who = ? and whom = ?", a_kind, a_who, a_whom);
}

Json Handles(ServerCall& a_call, Sql a_sql) {
  Json handles = Json::Array();
  for (const DatabaseRow& row : a_call.server.State().Query(a_sql, a_call.Caller().handle)) {
    const Player* player = a_call.server.FindByHandle(row.Text("handle"));
    if (player) handles.Add(a_call.server.Identity(*player));
  }
  return handles;
}

Json Strangers(ServerCall& a_call) {
  Json strangers = Json::Array();
  const std::string& self = a_call.Caller().handle;
  for (const Player* player : a_call.server.Players()) {
    const bool isKnown = player->handle == self || Has(a_call, "friend", self, player->handle) ||
                         Has(a_call, "invited", self, player->handle) || Has(a_call, "blocked", self, player->handle);
    if (!isKnown) strangers.Add(a_call.server.Identity(*player));
  }
  return strangers;
}

Json GetRelationships(ServerCall& a_call) {
  constexpr int32_t c_mostFriends = 50;
  Json friends = Handles(a_call, "select whom as handle from relations where kind = 'friend' and who = ?");
  const Json outgoing = Handles(a_call, "select whom as handle from relations where kind = 'invited' and who = ?");
  const auto count = static_cast<int32_t>(friends.Items().size() + outgoing.Items().size());
  return Json::Object(
      {{"friendCount", count},
       {"maxFriendCount", c_mostFriends},
       {"socialGiftCount", Json::Array()},
       {"incomingInvitations",
        Handles(a_call, "select who as handle from relations where kind = 'invited' and whom = ?")},
       {"outgoingInvitations", outgoing},
       {"blocked", Handles(a_call, "select whom as handle from relations where kind = 'blocked' and who = ?")},
       {"friends", Json::Object({{"qvfriends", friends},
                                 {"recommendedSocialFriends", Json::Array()},
                                 {"recommendedStrangers", Strangers(a_call)}})}});
}

void Befriend(ServerCall& a_call, const std::string& a_one, const std::string& a_other) {
  for (const auto& [who, whom] : {std::pair(a_one, a_other), std::pair(a_other, a_one)}) {
    Remove(a_call, "invited", who, whom);
    Add(a_call, "friend", who, whom);
  }
}

// Those whom nobody plays say yes at once.
Json Invite(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const Player& other = a_call.server.Other(a_call.Text("playerId"));
  if (other.device.empty() || Has(a_call, "invited", other.handle, self)) {
    Befriend(a_call, self, other.handle);
  } else {
    Add(a_call, "invited", self, other.handle);
  }
  return Json::Object();
}

Json Accept(ServerCall& a_call) {
  const Player& other = a_call.server.Other(a_call.Text("playerId"));
  if (Has(a_call, "invited", other.handle, a_call.Caller().handle)) {
    Befriend(a_call, a_call.Caller().handle, other.handle);
  }
  return Json::Object();
}

Json Decline(ServerCall& a_call) {
  Remove(a_call, "invited", a_call.Text("playerId"), a_call.Caller().handle);
  return Json::Object();
}

// A friend, an invited or a blocked one.
Json RemoveRelationship(ServerCall& a_call) {
  const std::string& self = a_call.Caller().handle;
  const std::string other = a_call.Text("playerId");
  for (const char* kind : {"friend", "invited", "blocked"}) Remove(a_call, kind, self, other);
  Remove(a_call, "friend", other, self);
  return Json::Object();
}

Json Block(ServerCall& a_call) {
  const Player& other = a_call.server.Other(a_call.Text("playerId"));
  RemoveRelationship(a_call);
  Decline(a_call);
  Add(a_call, "blocked", a_call.Caller().handle, other.handle);
  return Json::Object();
}

Json Recommend(ServerCall& a_call) {
  return Json::Object({{"recommendedStrangers", Strangers(a_call)}});
}

// Gifts and friends of other networks do not exist here.
Json Nothing(ServerCall&) {
  return Json::Object({{"result", Json::Array()},
                       {"socialGifts", Json::Array()},
                       {"numRecommendedSocialRelationships", 0},
                       {"numRecommendedFacebookRelationships", 0}});
}

}  // namespace

void AddFriendCalls(GameServer::Calls& a_platform) {
  a_platform["FriendService/acceptInvitation"] = &Accept;
  a_platform["FriendService/addRecommendedStranger"] = &Nothing;
  a_platform["FriendService/blockRelationship"] = &Block;
  a_platform["FriendService/collectPendingGifts"] = &Nothing;
  a_platform["FriendService/declineInvitation"] = &Decline;
  a_platform["FriendService/getRecommendedEveryoneV2"] = &Recommend;
  a_platform["FriendService/getRelationships"] = &GetRelationships;
  a_platform["FriendService/inviteFriend"] = &Invite;
  a_platform["FriendService/removeRelationship"] = &RemoveRelationship;
  a_platform["FriendService/sendSocialGift"] = &Nothing;
  a_platform["FriendService/setRecommendedFacebook"] = &Nothing;
  a_platform["FriendService/setRecommendedSocialFriends"] = &Nothing;
}

}  // namespace qorv
