// Tests how other players and their summaries are loaded.
#include "services/friends/QorvFriendManager.h"

#include <fmt/format.h>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/String_Extension.h"
#include "net/PersistManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "tests/services/friends/SignedIn.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct OtherPlayersTest : SignedIn {
  OtherPlayersTest() {
    LocalPlayerHandle::RelationshipPollingPause(true);
    SignIn();
    // The simulated service knows every player whose id is a single letter.
    server.Reply("getAvatarInfo", [](const Listener::Request& a_request) {
      std::string records;
      const std::string form = UnescapeUrl(a_request.body);
      const size_t begin =
          form.find('=', form.find("playerId=") + 1 ? form.find("playerId=") : form.find("Handle=")) + 1;
      for (const std::string_view id :
           String_Extension::Split(std::string_view(form).substr(begin, form.find('&', begin) - begin), ",")) {
        if (id.size() == 1) records += (records.empty() ? "" : ",") + Record(std::string(id));
      }
      return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                             .body = R"({"status":0,"result":[)" + records + "]}"};
    });
  }
  std::string told;
};

}  // namespace

TEST_F(OtherPlayersTest, CombinesRequestsOfSameFrame) {
  QorvUserManager& users = QorvUserManager::Get();
  for (int round = 0; round < 2; ++round) {
    for (const char* id : {"A", "B", "C", "D", "E"}) {
      users.LoadUser(id, [this](IAuthUser& a_user) { told += a_user.id(); }, round == 0 ? nullptr : &users);
    }
  }
  users.LoadUser("A", [this](IAuthUser&) { told += "!"; });
  TestGameServer::Pass(1);
  EXPECT_EQ(told, "AA!BBCCDDEE");
  EXPECT_THAT(Forms("getAvatarInfo"), ElementsAre("cid=c1&playerId=A,B,C,D,E"));
}

TEST_F(OtherPlayersTest, CallsSameCallbackOfOwnerOnce) {
  QorvUserManager& users = QorvUserManager::Get();
  const Ref<Object> one = New<SocialGift>("", 1);
  const Ref<Object> other = New<SocialGift>("", 1);
  for (const Ref<Object>& owner : {one, one, other}) {
    users.LoadUser("A", [this](IAuthUser& a_user) { told += a_user.id(); }, owner.Get());
  }
  TestGameServer::Pass(1);
  EXPECT_EQ(told, "AA");
}

// --- Known users ---

TEST_F(OtherPlayersTest, DoesNotRequestKnownUsersAgain) {
  ClientSocial& social = *ClientSocial::Active();
  const auto note = [this](const PlatformUsers& a_users) { told += Ids(a_users) + "."; };
  social.LoadUsersByHandleID({"B", "0", "", "A", "B"}, note);
  social.LoadUsersByHandleID({"A", "B"}, note);  // waits for the first request
  TestGameServer::Pass(1);
  EXPECT_EQ(std::exchange(told, ""), "BA.AB.");
  social.LoadUsersByHandleName({"NAME of a"}, note);
  social.LoadUsersByAccountID(AuthenProvider::AP_FACEBOOK, {"f"}, note);  // the provider is not linked
  EXPECT_EQ(told, "A..");
  EXPECT_THAT(Forms("getAvatarInfo"), ElementsAre("cid=c1&playerId=B,A"));

  // The existing handle is updated, because lists of players refer to it.
  const Ref<PlayerHandle> held = social.TryGetUser("A")->playerHandle();
  social.StoreUsers({PlayerHandle::CreateFromJSON(Json::Parse(R"({"playerId":"A","playerHandle":"New"})"))});
  EXPECT_EQ(held->userName(), "New");
}

// The guild service may send only the names.
TEST_F(OtherPlayersTest, KeepsLinkedAccountsOfGuildMembers) {
  Content::Add("ReflectionFiles/BaseSingletons", 0, New<TextResource>("GuildManager"));
  Content::Add("ReflectionFiles/DerivedSingletons", 0, New<TextResource>("QorvGuildManager"));
  const std::string account = R"(,"authenticators":[{"authenticator":"2","accountId":"g"}])";
  ClientSocial::Active()->StoreUsers({PlayerHandle::CreateFromJSON(Json::Parse(Record("A", account)))});
  const auto accountOf = [] { return User("A")->playerHandle()->GetAccountID(AuthenProvider::AP_GOOGLE_PLAY); };
  ASSERT_EQ(accountOf(), "g");
  server.Reply("getMembers", R"({"status":0,"members":[)" + Record("A") + "]}");
  bool isLoaded = false;
  QorvGuildManager::Instance()->GetGuildMembers("G", [&](const auto* a_members) { isLoaded = a_members != nullptr; });
  TestGameServer::Frames([&] { return !isLoaded; });
  EXPECT_EQ(accountOf(), "g");
}

// --- Summaries ---

TEST_F(OtherPlayersTest, RequestsSummariesInBatchesOfTen) {
  server.Reply("load", "{}");
  server.Reply("GetPlayerSummaryInfo", R"({"status":0,"statusMessage":"","result":"[null]"})");
  PersistManager::Get().StartPersistence(false, nullptr);
  QorvFriendManager& friends = QorvFriendManager::Get();
  std::vector<Ref<PlayerHandle>> handles;
  for (int i = 0; i < 23; ++i) {
    handles.push_back(PlayerHandle::CreateFromJSON(Json::Parse(Record(fmt::format("p{}", i)))));
  }
  ClientSocial::Active()->StoreUsers(handles);
  for (const Ref<PlayerHandle>& handle : handles) {
    QorvFriendData* data = friends.GetFriendData(User(handle->id()));
    EXPECT_EQ(data, friends.GetFriendData(User(handle->id())));
    data->OnFriendLoaded.Add(nullptr, [this] { told += "."; });
  }
  const auto onUpdated = [this] { told += "!"; };
  EXPECT_TRUE(friends.UpdateFriends(onUpdated, false));
  ClientSocial::Active()->StoreUsers({PlayerHandle::CreateFromJSON(Json::Parse(Record("plate")))});
  friends.GetFriendData(User("plate"));  // added during the update
  EXPECT_FALSE(friends.UpdateFriends(onUpdated, false));
  TestGameServer::Frames([this] { return told.find('!') == std::string::npos; });
  EXPECT_EQ(told, std::string(23, '.') + "!");
  std::vector<size_t> asked;
  for (const std::string& form : Forms("GetPlayerSummaryInfo")) {
    asked.push_back(String_Extension::Split(std::string_view(form), "\"p").size() - 1);
  }
  EXPECT_THAT(asked, ElementsAre(10, 10, 4));
}

}  // namespace qorv
