#include "services/scores/ScoreData.h"

#include "tests/services/friends/SignedIn.h"

namespace qorv {
namespace {

struct ScoreDataTest : SignedIn {};

}  // namespace

TEST_F(ScoreDataTest, LoadsUsersWhileAnotherAccountSignsIn) {
  SignIn();
  server.Reply("getAvatarInfo", R"({"status":0,"result":[]})");
  ClientSocial::Active()->LoadUsersByHandleID({"A"}, nullptr);  // the users of the scores have to wait for this request
  const auto scores = {ScoreData::CreateFromJSON(Json::Parse(Record("B"))),
                       ScoreData::CreateFromJSON(Json::Parse(R"({"accountId":"f1"})"))};
  bool isLoaded = false;
  ScoreData::LoadUsers(scores, [&] { isLoaded = true; });
  EXPECT_FALSE(isLoaded);
  ActiveSocialPlatform::Set(nullptr);  // as at the start of a login
  TestGameServer::Pass(1);
  EXPECT_TRUE(isLoaded);
}

}  // namespace qorv
