// Tests FacebookSocial with a simulated SDK.
#include "services/login/providers/FacebookSocial.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/json/Json.h"
#include "tests/services/login/providers/FacebookDouble.h"

namespace qorv {
namespace {

using testing::Contains;
using testing::ElementsAre;

// The order of the members matters: the simulated SDK must be installed before FacebookSocial is
// created.
struct FacebookSocialTest : testing::Test {
  std::string SignIn() {
    std::string told;
    // The callback refers to a local variable, so the answer has to arrive during the frames of
    // Pass. The returned text separates success from being signed in: a canceled login gives
    // "fine" without ", signed in".
    social->Authenticate(*social->localUser(), [&told](bool a_isFine) { told = a_isFine ? "fine" : "failed"; });
    Pass();
    return told + (social->localUser()->authenticated() ? ", signed in" : "");
  }
  static void Pass(int a_frames = 10) {
    for (int i = 0; i < a_frames; ++i) FrameLoop::Step(0.1f);
  }

  TestClock clock;
  FacebookDouble facebook;
  const Ref<FacebookSocial> social = New<FacebookSocial>();
};

}  // namespace

TEST_F(FacebookSocialTest, TreatsCanceledLoginAsSuccess) {
  // The SDK delivers a cancellation as an error whose text is JSON. It has to be told apart from a
  // real error such as the plain text below.
  facebook.loginError = R"({"cancelled":"True"})";
  EXPECT_EQ(SignIn(), "fine");
  facebook.loginError = "No connection";
  EXPECT_EQ(SignIn(), "failed");
  facebook.loginError = "";
  EXPECT_EQ(SignIn(), "fine, signed in");
  // The field accountId carries the access token "t", not the user id 77.
  EXPECT_EQ(social->localUser()->CredentialsToJSON().ToText(), R"({"accountId":"t"})");
  EXPECT_EQ(SignIn(), "fine, signed in");
}

TEST_F(FacebookSocialTest, FailsIfPlayerLeavesLogin) {
  facebook.isSilent = true;
  // An empty optional means that the callback has not been called, which a plain bool could not
  // distinguish from a failure.
  std::optional<bool> told;
  social->Authenticate(*social->localUser(), [&told](bool a_isFine) { told = a_isFine; });
  Pass();
  social->OnApplicationPause(true);
  // 15 frames of 0.1 seconds pass while the application is paused, and this must not end the
  // login. The same time after the return does, because by then an answer should have arrived.
  Pass(15);
  EXPECT_EQ(told, std::nullopt);
  social->OnApplicationPause(false);
  Pass(15);
  EXPECT_EQ(told, false);
}

TEST_F(FacebookSocialTest, LoadsNameAndFriendsAfterLogin) {
  // The entry 7 among the friends is not an object and must be skipped, which leaves Ben as the
  // one friend. An unfamiliar permission must not disturb the reading of the others, and a denied
  // one doesn't count.
  facebook.answers = {{"me/?fields=first_name", R"({"first_name":"Anna"})"},
                      {"me/permissions/", R"({"data":[{"permission":"user_friends","status":"granted"},
                                      {"permission":"another","status":"granted"},
                                      {"permission":"email","status":"denied"}]})"},
                      {"me/friends/?fields=first_name,last_name,id", R"({"data":[{"id":"78","first_name":"Ben"},7]})"},
                      {"me/apprequests", R"({"data":[{"id":"r1"},{"id":""}]})"}};
  SignIn();
  FBLocalUser& player = *social->localUser();
  EXPECT_EQ(player.userName(), "Anna");
  EXPECT_FALSE(player.HasPermission(FBLocalUser::PermissionType::email));
  EXPECT_THAT(facebook.asked, Contains("DELETE r1"));
  player.LoadFriends([](bool) {});
  Pass();
  ASSERT_EQ(player.friends().size(), 1U);
  EXPECT_EQ(player.friends()[0]->userName(), "Ben");

  social->Logoff();
  EXPECT_EQ(player.id(), "0");
  SignIn();
  EXPECT_EQ(player.userName(), "Anna");
}

// No answers are set, so API requests fail with 404, and initialization must finish nevertheless.
TEST_F(FacebookSocialTest, InitializesEvenIfPermissionsCannotBeLoaded) {
  SignIn();
  EXPECT_TRUE(social->localUser()->Initialized());
  // Starts as true so that false proves the callback ran. No frame passes before the check, so the
  // refusal comes from FacebookSocial itself; the SDK double would answer later.
  bool isPosted = true;
  social->PostFeed({}, [&isPosted](bool a_isFine) { isPosted = a_isFine; });
  EXPECT_FALSE(isPosted);
}

TEST_F(FacebookSocialTest, DoesNotRequestMissingUserAgain) {
  SignIn();
  facebook.asked.clear();
  int answers = 0;
  for (int i = 0; i < 2; ++i) {
    // A user that was found would add 100, so a sum of 2 means two calls with null. The frames
    // after each call let the first request finish, so the second answer comes from memory and not
    // from a shared request.
    social->LoadUser("99", [&answers](const Ref<FBUser>& a_user) { answers += a_user ? 100 : 1; });
    Pass();
  }
  EXPECT_EQ(answers, 2);
  EXPECT_THAT(facebook.asked, ElementsAre("GET 99?fields=first_name,last_name,id"));
}

TEST_F(FacebookSocialTest, RequestsPictureInGivenSize) {
  SignIn();
  facebook.asked.clear();
  social->localUser()->LoadImage(New<SocialUser::ImageLoadParams>(SocialUser::ImageSize::Small), nullptr);
  EXPECT_THAT(facebook.asked, ElementsAre("GET me/picture?redirect=true&type=normal&height=64&width=64"));
  // The answer is still queued. It has to be processed while the objects it refers to exist.
  Pass();
}

// The three requests are sent before an answer is processed, so an open invitation must not hold
// back the next. All is expressed by leaving out the filter.
TEST_F(FacebookSocialTest, InvitationsUseFilter) {
  for (const InviteFilter filter : {InviteFilter::All, InviteFilter::Users, InviteFilter::NonUsers}) {
    social->InviteFriends("Come", "Title", filter, {}, nullptr);
  }
  Pass();
  ASSERT_EQ(facebook.sent.size(), 3U);
  EXPECT_THAT(facebook.sent[0].filters, ElementsAre());
  EXPECT_THAT(facebook.sent[1].filters, ElementsAre("app_users"));
  EXPECT_THAT(facebook.sent[2].filters, ElementsAre("app_non_users"));
}

}  // namespace qorv
