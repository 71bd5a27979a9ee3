// Tests GooglePlaySocial with a simulated plug-in, which calls back on its own thread.
#include "services/login/providers/GooglePlaySocial.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/device/NativeBridge.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/threads/Thread.h"
#include "services/login/ClientSocial.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Plays the plug-in: requests are noted in calls, and user is its login state, where an empty id
// means signed out. Setup hands over the listener, through which Answer then reports back.
struct GooglePlaySocialTest : testing::Test {
  GooglePlaySocialTest() {
    const auto note = [this](const std::string& a_call) { calls.push_back(a_call); };
    const NativeMethods methods = {
        {"Setup", [this](const NativeObject& a_listener) { listener = a_listener; }},
        {"Authenticate", [note](const std::string&) { note("Authenticate"); }},
        {"IsLoggedIn", [this] { return !user.empty(); }},
        {"GetUserId", [this] { return user; }},
        {"GetUserName", [] { return std::string("Anna"); }},
        {"GetAuthToken", [] { return std::string("auth"); }},
        {"GetIdToken", [] { return std::string("id"); }},
        {"Logoff", [this] { user.clear(); }},
        {"LoadFriends", [note] { note("LoadFriends"); }},
        {"LoadInvitations", [note] { note("LoadInvitations"); }},
        {"LoadUser", [note](const std::string& a_id) { note("LoadUser " + a_id); }},
        {"LoadUserImage", [note](const std::string& a_id,
                                 int32_t a_size) { note("LoadUserImage " + a_id + " " + std::to_string(a_size)); }},
        {"InviteFriends", [note](const std::string& a_message, const std::string&) { note(a_message); }}};
    const auto plugin = NativeBridge::Listener("Login", methods);
    NativeBridge::Install("com.Felderwyn.social.Login", {{"Instance", [plugin] { return plugin; }}});
    // Created in the constructor body because the plug-in must be installed before
    // GooglePlaySocial looks for it.
    social = New<GooglePlaySocial>();
  }
  // Delivers a callback on another thread. Waiting for that thread keeps the captured references
  // valid, and on return the callback has been handed over but takes effect with a later frame.
  template <class... Arguments>
  void Answer(const char* a_method, const Arguments&... a_arguments) {
    Thread thread("Plug-in", [&] { listener.Call(a_method, a_arguments...); });
    thread.Start();
    thread.Join();
  }
  static NativeObject Player(const std::string& a_id, int64_t a_secondsAgo = 0) {
    // The time is fixed when the player is created, in milliseconds: 60 seconds ago means 60000
    // less than now.
    const int64_t time = Clock::Utc().ToUnixMilliseconds() - 1000 * a_secondsAgo;
    return NativeBridge::Listener("Player", {{"getPlayerId", [a_id] { return a_id; }},
                                             {"getDisplayName", [a_id] { return "name of " + a_id; }},
                                             {"getRetrievedTimestamp", [time] { return time; }}});
  }
  static NativeObject Picture(const std::string& a_id) {
    return NativeBridge::Listener("Picture", {{"UserID", [a_id] { return a_id; }},
                                              {"Width", [] { return 1; }},
                                              {"Height", [] { return 1; }},
                                              {"Format", [] { return std::string("BGRA32"); }},
                                              {"Buffer", [] { return std::string("abcd"); }}});
  }

  TestClock clock;
  std::string user;
  std::vector<std::string> calls;
  NativeObject listener;
  Ref<GooglePlaySocial> social;
};

}  // namespace

TEST_F(GooglePlaySocialTest, SharesRequestsAndProcessesOneCallbackPerFrame) {
  std::vector<Ref<GPUser>> found;
  const auto keep = [&found](const Ref<GPUser>& a_user) {
    EXPECT_TRUE(MainThread::IsCurrent());
    found.push_back(a_user);
  };
  social->LoadUser("g7", keep);
  social->LoadUser("g7", keep);
  social->LoadUser("g8", keep);
  EXPECT_THAT(calls, ElementsAre("LoadUser g7", "LoadUser g8"));
  // The age of the data decides about the state: 60 seconds still count as online, 61 as offline.
  Answer("OnUserLoaded", "g7", Player("g7", 60), true);
  Answer("OnUserLoaded", "g8", Player("g8", 61), true);
  EXPECT_TRUE(found.empty());
  FrameLoop::Step(0.1f);
  // The first frame handles the callback for g7, which serves both waiting callers with the same
  // object. The one for g8 has to wait for the next frame.
  ASSERT_EQ(found.size(), 2U);
  EXPECT_EQ(found[0], found[1]);
  EXPECT_EQ(found[0]->userName(), "name of g7");
  EXPECT_EQ(found[0]->state(), PlatformUserState::Online);
  FrameLoop::Step(0.1f);
  ASSERT_EQ(found.size(), 3U);
  EXPECT_EQ(found[2]->state(), PlatformUserState::Offline);
}

TEST_F(GooglePlaySocialTest, ReadsLocalUserFromPlugIn) {
  const GPLocalUser& player = *social->localUser();
  std::vector<std::string> told;
  const auto signIn = [&](const char* a_name) {
    social->Authenticate(*social->localUser(), [&told, a_name](bool a_isFine) {
      told.push_back(a_name + std::string(a_isFine ? " fine" : " failed"));
    });
  };
  // The second call replaces the callback of the first, which is not called at all.
  signIn("first");
  signIn("second");
  // The id must be set before the answer because GooglePlaySocial asks the plug-in for the user's
  // data when it processes the callback.
  user = "g1";
  Answer("Authenticated", true);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(told, ElementsAre("second fine"));
  EXPECT_TRUE(player.authenticated());
  EXPECT_EQ(player.id() + player.userName(), "g1Anna");
  EXPECT_EQ(player.CredentialsToJSON().ToText(), R"({"accountId":"auth","idToken":"id"})");

  social->Logoff();
  EXPECT_EQ(player.id(), "0");
  signIn("third");  // the player cancels this login
  // The plug-in reports true, but user is empty since Logoff. The caller hears of a success, yet
  // the player must not count as authenticated.
  Answer("Authenticated", true);
  FrameLoop::Step(0.1f);
  EXPECT_THAT(told, ElementsAre("second fine", "third fine"));
  EXPECT_FALSE(player.authenticated());
}

TEST_F(GooglePlaySocialTest, SharesPictureRequests) {
  std::vector<Ref<Texture>> pictures;
  const auto keep = [&pictures](bool, const Ref<Texture>& a_picture) { pictures.push_back(a_picture); };
  social->StartImageRequest("g7", SocialUser::ImageSize::Small, keep);
  // The second caller joins the open request although it wants another size, so one request with
  // size 0 answers both.
  social->StartImageRequest("g7", SocialUser::ImageSize::Normal, keep);
  EXPECT_THAT(calls, ElementsAre("LoadUserImage g7 0"));
  Answer("OnImageLoaded", true, Picture("g7"));
  FrameLoop::Step(0.1f);
  ASSERT_EQ(pictures.size(), 2U);
  // The bytes "abcd" are blue, green, red and alpha, so red is c, green is b and blue is a.
  EXPECT_EQ(pictures[0]->Pixels()[0], Color32('c', 'b', 'a'));
  social->StartImageRequest("g8", SocialUser::ImageSize::Small, keep);
  // A failure names no user. The result must still reach the caller of the open request, with no
  // picture.
  Answer("OnImageLoaded", false, NativeObject());
  FrameLoop::Step(0.1f);
  ASSERT_EQ(pictures.size(), 3U);
  EXPECT_FALSE(pictures[2]);
}

// If a login with another account fails, the previous GooglePlaySocial is used again.
TEST_F(GooglePlaySocialTest, RegistersListenerOfLastCaller) {
  // Creating another instance makes it the plug-in's listener. Authenticate has to register the
  // first instance again, otherwise the answer would go to the other one and this callback would
  // not be called.
  const auto another = New<GooglePlaySocial>();
  bool isAnswered = false;
  social->Authenticate(*social->localUser(), [&isAnswered](bool) { isAnswered = true; });
  Answer("Authenticated", true);
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(isAnswered);
}

TEST_F(GooglePlaySocialTest, CallsRemainingCallbacksAfterException) {
  std::vector<std::string> heard;
  // The exception must stop neither the second callback for the same user nor the later answer for
  // b.
  social->LoadUser("a", [](const Ref<GPUser>&) { throw std::runtime_error("Oh"); });
  social->LoadUser("a", [&](const Ref<GPUser>& a_user) { heard.push_back(a_user->id()); });
  social->LoadUser("b", [&](const Ref<GPUser>& a_user) { heard.push_back(a_user->id()); });
  Answer("OnUserLoaded", std::string("a"), Player("a"), true);
  Answer("OnUserLoaded", std::string("b"), Player("b"), true);
  TestClock::Frames(4);
  EXPECT_THAT(heard, ElementsAre("a", "b"));
}

TEST_F(GooglePlaySocialTest, MissingResponseDoesNotBlockNextRequest) {
  user = "g1";
  ActiveSocialPlatform::Set(New<ClientSocial>(
      false, std::vector{New<SocialAuthenticator>(AuthenProvider::AP_GOOGLE_PLAY, Ref<GooglePlaySocial>(social))}));
  std::vector<size_t> found;
  const auto load = [&](const std::string& a_id) {
    social->LoadUsers({a_id}, [&found](const PlatformUsers& a_users) { found.push_back(a_users.size()); });
  };
  // The request for "silent" gets no answer. After nine steps of the clock nothing has been
  // reported, and within the next three the caller gets an empty list. Only then is g7 answered,
  // with one user.
  load("silent");
  load("g7");
  TestClock::Frames(9, 1);
  EXPECT_THAT(found, ElementsAre());
  TestClock::Frames(3, 1);
  EXPECT_THAT(found, ElementsAre(0));
  Answer("OnUserLoaded", std::string("g7"), Player("g7"), true);
  TestClock::Frames(3);
  EXPECT_THAT(found, ElementsAre(0, 1));
  // A request that ran out of time doesn't mark the user as missing, so asking again sends a new
  // request at once.
  load("silent");
  EXPECT_THAT(calls, ElementsAre("LoadUser silent", "LoadUser g7", "LoadUser silent"));
  // The active platform holds a reference to the fixture's GooglePlaySocial and would otherwise
  // keep it beyond this test.
  ActiveSocialPlatform::Set(nullptr);
}

TEST_F(GooglePlaySocialTest, DoesNotFindUserByPreviousId) {
  KnownUsers<GPUser> known;
  const Ref<GPUser> player = New<GPUser>();
  player->SetUserID("anna");
  known.Set(player);
  // The user is still filed under anna but now has another id, so a search must compare the
  // current id as well. The outdated entry must also not prevent another user with the id anna
  // from being added.
  player->SetUserID("ben");
  EXPECT_FALSE(known.Find("anna"));
  const Ref<GPUser> anna = New<GPUser>();
  anna->SetUserID("anna");
  std::vector<Ref<GPUser>> friends = {anna};
  known.AddFriends(friends);
  EXPECT_EQ(known.Find("anna"), anna);
}

TEST_F(GooglePlaySocialTest, TreatsCanceledInvitationAsSuccess) {
  std::vector<bool> told;
  // Android activities return -1 for success and 0 for a cancellation. Both are reported as
  // success, 1 as a failure.
  for (const int32_t code : {-1, 0, 1}) {
    social->InviteFriends("Come", "Title", InviteFilter::All, {}, [&told](bool a_isFine) { told.push_back(a_isFine); });
    Answer("OnInvitationsSent", 3, code);
    FrameLoop::Step(0.1f);
  }
  EXPECT_THAT(told, ElementsAre(true, true, false));
}

}  // namespace qorv
