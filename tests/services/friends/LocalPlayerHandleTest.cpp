// Tests friendships, gifts and the player's name with a simulated friend service.
#include "services/friends/LocalPlayerHandle.h"

#include <fmt/format.h>

#include "services/friends/QorvFriendManager.h"
#include "tests/services/friends/SignedIn.h"

namespace qorv {
namespace {

using enum PlayerHandleResult;
using testing::ElementsAre;

struct FriendshipsTest : SignedIn {
  FriendshipsTest() {
    const std::pair<const char*, Event<>*> events[] = {{"blocked ", &LocalPlayerHandle::OnBlockListUpdated},
                                                       {"friends ", &LocalPlayerHandle::OnFriendListUpdated},
                                                       {"requests ", &LocalPlayerHandle::OnFriendRequestsUpdated},
                                                       {"count ", &LocalPlayerHandle::OnFriendStatsUpdated},
                                                       {"gifts ", &LocalPlayerHandle::OnGiftStatsUpdated},
                                                       {"asked ", &LocalPlayerHandle::OnPendingFriendsUpdated},
                                                       {"strangers ", &LocalPlayerHandle::OnRecommendedFriendsUpdated}};
    for (const auto& [name, event] : events) event->Add(nullptr, [this, name = name] { changes += name; });
    LocalPlayerHandle::OnAccountFriendsUpdated.Add(nullptr, [this](AuthenProvider a_provider) {
      changes += fmt::format("account{} ", static_cast<int32_t>(a_provider));
    });
  }
  // A and B are friends, C has sent a friend request, and D is a friend at two social networks.
  static std::string Relationships() {
    return R"({"status":0,"friendCount":2,"maxFriendCount":50,"incomingInvitations":[)" + Record("C") +
           R"(],"friends":{"qvfriends":[)" + Record("A") + "," + Record("B") + R"(],"recommendedSocialFriends":[)" +
           Record("D", R"(,"recommendedByAuthenticators":"AP_GOOGLE_PLAY,4")") + "]}}";
  }
  void SignInWith(const std::string& a_relationships) {
    server.Reply("getRelationships", a_relationships);
    SignIn();
    changes.clear();
  }
  std::function<void(PlayerHandleResult)> Note() {
    return [this](PlayerHandleResult a_result) { result = a_result; };
  }
  PlayerHandleResult Wait() {
    TestGameServer::Frames([this] { return !result; });
    return *std::exchange(result, std::nullopt);
  }
  // The number of friends, the number including pending requests, and the relationships of each player: f: friend, r:
  // has sent a request, p: has got a request, b: blocked, a: friend at a social network.
  static std::string State() {
    std::string state = fmt::format("{}/{}", Player().CurrentFriendCount(), Player().OverallFriendCount());
    for (const char* id : {"A", "B", "C", "D"}) {
      const IAuthUser* user = User(id);
      state += std::string(" ") + id;
      if (Player().HasFriend(user) && user->isFriend()) state += 'f';
      if (Player().HasFriendRequest(user)) state += 'r';
      if (Player().HasPendingFriend(user)) state += 'p';
      if (Player().HasBlockedUser(user)) state += 'b';
      for (const auto provider : {AuthenProvider::AP_GOOGLE_PLAY, AuthenProvider::AP_FACEBOOK}) {
        if (Player().HasAccountFriend(user, provider)) state += 'a';
      }
    }
    return state;
  }

  std::string changes;
  std::optional<PlayerHandleResult> result;
};

}  // namespace

TEST_F(FriendshipsTest, PollsRaiseEventsOnlyForChanges) {
  server.Reply("getRelationships", Relationships());
  server.Reply("getRelationships", Relationships());
  server.Reply("getRelationships", R"({"status":0,"friends":{"qvfriends":[)" + Record("B") + "]}}");
  SignIn();
  EXPECT_EQ(changes, "count requests friends account2 account4 ");
  EXPECT_THAT(Forms("getRelationships"), ElementsAre("cid=c1&includeIncomingInvitations=true&"
                                                     "includeOutgoingInvitations=true&includeBlocked=true"));
  EXPECT_EQ(State(), "2/2 Af Bf Cr Daa");
  changes.clear();
  TestGameServer::Pass(30);
  EXPECT_EQ(changes, "");
  TestGameServer::Pass(30);
  EXPECT_EQ(changes, "count requests friends account2 account4 ");
  EXPECT_EQ(State(), "1/0 A Bf C D");
  EXPECT_FALSE(User("A")->isFriend());
}

// Changes are shown immediately, and reverted if the service rejects them.
struct Change {
  const char* call;
  void (*make)(LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone);
  int32_t status;
  const char* meanwhile;
  const char* after;
  friend void PrintTo(const Change& a_change, std::ostream* a_out) { *a_out << a_change.call << a_change.status; }
};
struct FriendshipChangesTest : FriendshipsTest, testing::WithParamInterface<Change> {};

static ClientUser* Known(const char* a_id) {
  return ClientSocial::Active()->TryGetUser(a_id);
}
constexpr auto c_accept = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.AcceptFriendRequest(Known("C"), std::move(a_onDone));
};
constexpr auto c_inviteHimWhoAsks = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.SendFriendRequest(Known("C"), std::move(a_onDone));
};
constexpr auto c_decline = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.DeclineFriendRequest(Known("C"), std::move(a_onDone));
};
constexpr auto c_invite = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.SendFriendRequest(Known("D"), std::move(a_onDone));
};
constexpr auto c_block = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.BlockUser(Known("A"), std::move(a_onDone));
};
constexpr auto c_blockStranger = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.BlockUser(Known("D"), std::move(a_onDone));
};
constexpr auto c_unfriend = [](LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone) {
  a_player.Unfriend(Known("A"), std::move(a_onDone));
};
INSTANTIATE_TEST_SUITE_P(
    Calls, FriendshipChangesTest,
    testing::Values(Change{"acceptInvitation", c_accept, 0, "3/3 Af Bf Cf Daa", "3/3 Af Bf Cf Daa"},
                    Change{"acceptInvitation", c_accept, 7, "3/3 Af Bf Cf Daa", "2/2 Af Bf Cr Daa"},
                    Change{"acceptInvitation", c_accept, 2400, "3/3 Af Bf Cf Daa", "2/2 Af Bf Cr Daa"},
                    Change{"acceptInvitation", c_accept, 2403, "3/3 Af Bf Cf Daa", "2/2 Af Bf C Daa"},
                    Change{"acceptInvitation", c_inviteHimWhoAsks, 0, "3/3 Af Bf Cf Daa", "3/3 Af Bf Cf Daa"},
                    Change{"declineInvitation", c_decline, 1, "2/2 Af Bf C Daa", "2/2 Af Bf Cr Daa"},
                    Change{"inviteFriend", c_invite, 0, "2/3 Af Bf Cr Dp", "2/3 Af Bf Cr Dp"},
                    Change{"inviteFriend", c_invite, 2400, "2/3 Af Bf Cr Dp", "2/2 Af Bf Cr Daa"},
                    Change{"blockRelationship", c_block, 1, "1/1 Ab Bf Cr Daa", "2/2 Af Bf Cr Daa"},
                    Change{"blockRelationship", c_blockStranger, 1, "2/2 Af Bf Cr Db", "2/2 Af Bf Cr Daa"},
                    Change{"removeRelationship", c_unfriend, 0, "1/1 A Bf Cr Daa", "1/1 A Bf Cr Daa"},
                    Change{"removeRelationship", c_unfriend, 1, "1/1 A Bf Cr Daa", "2/2 Af Bf Cr Daa"}));

TEST_P(FriendshipChangesTest, AppliesChangeImmediatelyAndRevertsItOnFailure) {
  SignInWith(Relationships());
  server.Reply(GetParam().call, fmt::format(R"({{"status":{}}})", GetParam().status));
  GetParam().make(Player(), Note());
  EXPECT_EQ(State(), GetParam().meanwhile);
  EXPECT_EQ(static_cast<int32_t>(Wait()), GetParam().status);
  EXPECT_EQ(State(), GetParam().after);
  EXPECT_EQ(Forms(GetParam().call).size(), 1U);
}

TEST_F(FriendshipsTest, RepeatsRequestAfterLostResponse) {
  const struct {
    const char* call;
    void (*make)(LocalPlayerHandle& a_player, LocalPlayerHandle::RequestCallback a_onDone);
    const char* after;
  } rows[] = {{"acceptInvitation", c_accept, "3/3 Af Bf Cf Daa"},
              {"inviteFriend", c_invite, "3/4 Af Bf Cf Dp"},
              {"blockRelationship", c_block, "2/3 Ab Bf Cf Dp"}};
  SignInWith(Relationships());
  for (const auto& row : rows) {
    SCOPED_TRACE(row.call);
    server.Reply(row.call, "", "500 Internal Server Error");
    server.Reply(row.call, R"({"status":0})");
    row.make(Player(), Note());
    EXPECT_EQ(Wait(), Success);
    EXPECT_EQ(State(), row.after);
    EXPECT_EQ(Forms(row.call).size(), 2U);
  }
}

TEST_F(FriendshipsTest, DoesNotSendImpossibleRequests) {
  SignInWith(Relationships());
  LocalPlayerHandle& player = Player();
  player.BlockUser(&LoginClient::Get().LocalUser(), Note());
  EXPECT_EQ(Wait(), MissingRequired);
  player.SendFriendRequest(nullptr, Note());
  EXPECT_EQ(Wait(), MissingRequired);
  LocalPlayerHandle::AddRecommendation(User("A"), Note());
  EXPECT_EQ(Wait(), MissingRequired);
  player.AcceptFriendRequest(User("D"), Note());
  EXPECT_EQ(Wait(), Success);
  player.SendFriendRequest(Known("A"), Note());  // already a friend
  EXPECT_EQ(Wait(), Success);
  for (const char* call : {"blockRelationship", "inviteFriend", "addRecommendedStranger", "acceptInvitation"}) {
    EXPECT_EQ(Forms(call).size(), 0U) << call;
  }
}

// The response to a poll that was sent before the change would restore the old state.
TEST_F(FriendshipsTest, PollDoesNotRevertRunningChange) {
  SignInWith(Relationships());
  server.Reply("removeRelationship", R"({"status":0})", TestGameServer::c_late);
  TestGameServer::Pass(20);
  Player().Unfriend(User("A"), Note());
  TestGameServer::Pass(15);
  EXPECT_EQ(Forms("getRelationships").size(), 1U);
  EXPECT_EQ(State(), "1/1 A Bf Cr Daa");
}

TEST_F(FriendshipsTest, LoadsUsersByRelationshipAfterFirstPoll) {
  using enum LocalPlayerHandle::Relationship;
  server.Reply("getRelationships", Relationships());
  LoginClient::Get().Login(true, false);
  TestGameServer::FramesWithoutWaiting([] { return !LoginClient::Get().LocalUser().playerHandle(); });
  std::string told;
  const auto note = [&told](const PlatformUsers& a_users) { told += Ids(a_users) + "."; };
  Player().LoadUsersByRelationship(Friend | FriendRequest, note);
  Player().LoadUsersByRelationship(AccountFriend, note, {AuthenProvider::AP_FACEBOOK, AuthenProvider::AP_GOOGLE_PLAY});
  EXPECT_EQ(told, "");
  TestGameServer::Frames([&told] { return told.size() < 6; });
  EXPECT_EQ(told, "CAB.D.");
  EXPECT_THROW(Player().LoadUsersByRelationship(AccountFriend, note), std::invalid_argument);
}

TEST_F(FriendshipsTest, FindsRecommendedPlayersByScore) {
  using Criteria = LocalPlayerHandle::RecommendCriteria;
  SignInWith(Relationships());
  server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":[)" + Record("E") + "," + Record("D") +
                                               "]}");  // D is already a friend at a social network
  std::string found;
  const Criteria criteria{Criteria::LeaderboardNameType::ID, Criteria::LeaderboardValueType::Score, 25769803775,
                          12884901888, "GlobalELO"};
  LocalPlayerHandle::FindRecommendedFriends(true, 5, [&found](const PlatformUsers& a_users) { found = Ids(a_users); },
                                            {criteria});
  TestGameServer::Frames([&found] { return found.empty(); });
  EXPECT_EQ(found, "E");
  EXPECT_EQ(changes, "strangers ");
  EXPECT_TRUE(LocalPlayerHandle::HasRecommendedFriend(User("E")));
  EXPECT_THAT(Forms("getRecommendedEveryoneV2"),
              ElementsAre("cid=c1&requiredNumberOfFriends=5&currentFriendsAcceptable=true&cutoffAgeInDays=30&"
                          R"(data={"criteria":[{"leaderboardName":"GlobalELO","minValue":"12884901888",)"
                          R"("maxValue":"25769803775","valueType":"SCORE"}]})"));
}

// --- Gifts ---

struct GiftsOfFriendsTest : FriendshipsTest {
  GiftsOfFriendsTest() {
    SignInWith(R"({"status":0,"friendCount":2,"maxFriendCount":50,"socialGiftCount":[{"giftName":"Daily",)"
               R"("maxReceivedQuantity":12,"receivedQuantity":10}],"friends":{"qvfriends":[)" +
               Record("A", R"(,"receivedSocialGifts":[{"giftName":"Weekly"},"Daily"])") + "," + Record("B") + "]}}");
    SocialGift::SetCollector([this](const SocialGift& a_gift, const std::string& a_reason) {
      granted += fmt::format("{} {} {}", a_gift.SKU(), a_gift.Quantity(), a_reason);
    });
  }
  static std::string Waiting() {
    std::string names;
    for (const auto& [id, gifts] : Player().SocialGifts()) {
      names += id + ":";
      for (const std::string& gift : gifts) names += gift + " ";
    }
    return names;
  }
  std::string granted;
};

TEST_F(GiftsOfFriendsTest, GrantsCollectedGiftsOrRestoresThem) {
  EXPECT_EQ(Waiting(), "A:Daily Weekly ");
  server.Reply("collectPendingGifts", R"({"status":5})");
  server.Reply("collectPendingGifts", R"({"status":0,"result":[{"giftName":"Daily","sku":"S","quantity":3},{}]})");
  server.Reply("collectPendingGifts", R"({"status":0})");
  for (const char* stays : {"A:Daily Weekly ", ""}) {
    Player().CollectGifts(User("A"), Note());
    EXPECT_EQ(Waiting(), "");
    EXPECT_EQ(Wait() == Success, !*stays);
    EXPECT_EQ(Waiting(), stays);
  }
  EXPECT_EQ(granted, "S 3 ReceiveSocialGift");
  EXPECT_EQ(Player().GetSocialGiftStats("Daily")->QuantityReceived, 12);
  Player().CollectGifts(nullptr, Note(), "Daily");
  EXPECT_EQ(Wait(), MissingRequired);  // there was no gift left
  EXPECT_THAT(Forms("collectPendingGifts"),
              ElementsAre("cid=c1&playerIds=A", "cid=c1&playerIds=A", "cid=c1&giftNames=Daily"));
}

TEST_F(GiftsOfFriendsTest, SendsGiftsToAllFriends) {
  EXPECT_FALSE(Player().SentGiftToAll("Daily"));
  for (const char* reply : {R"({"status":1})", R"({"status":0})"}) server.Reply("sendSocialGift", reply);
  for (const int32_t status : {1, 0}) {
    Player().SendGifts(Note());
    EXPECT_TRUE(Player().SentGiftToAll("Daily"));
    EXPECT_EQ(static_cast<int32_t>(Wait()), status);
    EXPECT_EQ(Player().SentGiftToAll("Daily"), status == 0);
  }
}

// --- Name and avatar ---

TEST_F(FriendshipsTest, UpdatesExistingHandleAfterNameChange) {
  SignInWith(Relationships());
  server.Reply("setAvatarInfoV2", R"({"status":208,"reason":"TAKEN","badIndexes":"[2-4, 7]"})");
  server.Reply("setAvatarInfoV2", R"({"status":0})");
  server.Reply("getMyAvatarInfo", R"({"status":0,"playerId":"me","playerHandle":"Red Fox"})");
  const Ref<LocalPlayerHandle> handle = &Player();
  for (const char* bad : {"Two__bars", "   "}) {
    LocalPlayerHandle::SetPlayerHandle(bad, "", Note());
    EXPECT_EQ(Wait(), PlayerHandleInvalid) << bad;
  }
  EXPECT_EQ(Forms("setAvatarInfoV2").size(), 0U);

  std::string filtered;
  const auto onFiltered = [&filtered](const LocalPlayerHandle::FilterDetail& a_detail) {
    filtered = a_detail.FailedText + a_detail.ServiceErrorReason;
    for (const auto& [first, last] : a_detail.BadIndexes) filtered += fmt::format(" {}-{}", first, last);
  };
  LocalPlayerHandle::SetPlayerHandle(" Red Fox ", "AP_FACEBOOK", Note(), onFiltered);
  EXPECT_EQ(Wait(), PlayerHandleTaken);
  EXPECT_EQ(filtered, "Red FoxTAKEN 2-4 7-7");
  LocalPlayerHandle::SetPlayerHandle(" Red Fox ", "FACEBOOK", Note(), onFiltered);
  EXPECT_EQ(Wait(), Success);
  EXPECT_THAT(Forms("setAvatarInfoV2"),
              ElementsAre("cid=c1&playerHandle=Red Fox&authenticatorAvatarToEnable=AP_FACEBOOK",
                          "cid=c1&playerHandle=Red Fox&avatarImageKey=FACEBOOK"));
  EXPECT_EQ(handle, &Player());
  EXPECT_EQ(handle->userName(), "Red Fox");
  EXPECT_EQ(State(), "2/2 Af Bf Cr Daa");
}

// The handle was requested before another account signed in, or the response contains no handle.
TEST_F(FriendshipsTest, IgnoresHandleOfAnotherPlayer) {
  SignInWith(Relationships());
  server.Reply("getMyAvatarInfo", R"({"status":0,"playerId":"you","playerHandle":"Hare"})");
  server.Reply("getMyAvatarInfo", R"({"status":0})");
  for (int i = 0; i < 2; ++i) {
    LocalPlayerHandle::DownloadPlayerHandle(Note());
    EXPECT_EQ(Wait(), Unknown);
    EXPECT_EQ(Player().userName(), "Fox");
  }
}

// Handles and users that were loaded before the login belong to the previous account.
TEST_F(FriendshipsTest, LoadsUsersAgainAfterAccountChange) {
  server.Reply("loginV2", R"({"status":0,"cid":"c2","profileId":"p2","playerId":"you","playerHandle":"Hare"})");
  SignInWith(Relationships());
  const Ref<PlayerHandle> before = PlayerHandle::CreateFromJSON(Json::Parse(Record("me")));
  QorvFriendData* friendData = QorvFriendManager::Get().GetFriendData(User("A"));
  SignIn();
  ASSERT_EQ(Player().id(), "you");
  ClientSocial::Active()->StoreUsers({before});
  EXPECT_EQ(ClientUser::Of(before)->id(), "me");
  EXPECT_EQ(Player().id(), "you");
  EXPECT_EQ(QorvFriendManager::Get().GetFriendData(User("A")), friendData);
  EXPECT_EQ(friendData->User(), User("A"));
}

}  // namespace qorv
