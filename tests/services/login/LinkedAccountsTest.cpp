// Tests linking the accounts of other services, and linking another device.
#include "engine/storage/Preferences.h"
#include "services/login/ClientSocial.h"
#include "services/login/ServerTimeArgs.h"
#include "services/login/SocialAuthenticator.h"
#include "tests/services/login/ScriptedProviders.h"
#include "tests/services/login/TestSignIn.h"
#include "tests/services/login/providers/FacebookDouble.h"

namespace qorv {
namespace {

using enum AuthenProvider;
using enum LoginResult;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

struct LinkedAccountsTest : SignInTest {
  // Returns "updated" if OnAuthenticatorsUpdated was raised, and the result.
  std::vector<std::string> Told(const std::function<void(ClientSocial&, ClientSocial::ResultCallback)>& a_change) {
    // Filled in the order of the calls, so {"updated", "LR_OK"} shows that the event came before
    // the result, and a list with the result alone shows that the event was not raised.
    std::vector<std::string> heard;
    bool isOver = false;
    // Added before the change starts, because scripted providers call back immediately and an
    // event raised inside a_change would otherwise be missed.
    const EventToken token =
        ClientSocial::OnAuthenticatorsUpdated.Add(nullptr, [&heard] { heard.emplace_back("updated"); });
    a_change(*ClientSocial::Active(), [&](LoginResult a_result) {
      heard.push_back(Value(a_result).ToText());
      isOver = true;
    });
    // The condition says how long to go on, so frames run while the result callback has not been
    // called.
    TestGameServer::Frames([&isOver] { return !isOver; });
    // The event is static and its handler refers to the local list, so the handler must go before
    // this function returns. Otherwise a later event would write to a destroyed vector.
    ClientSocial::OnAuthenticatorsUpdated.Remove(token);
    return heard;
  }
  std::vector<std::string> Add(AuthenProvider a_provider, bool a_errorIfInUse = true) {
    return Told(
        [&](ClientSocial& a_social, auto a_onDone) { a_social.AddAccount(a_provider, a_errorIfInUse, a_onDone); });
  }
  std::vector<std::string> Remove(AuthenProvider a_provider) {
    return Told([&](ClientSocial& a_social, auto a_onDone) { a_social.RemoveAccount(a_provider, a_onDone); });
  }
  std::vector<std::string> Replace(AuthenProvider a_provider) {
    return Told([&](ClientSocial& a_social, auto a_onDone) { a_social.ReplaceAccount(a_provider, true, a_onDone); });
  }
  // Hides SignInTest::Linked, which takes a provider number and an account id and builds a part of
  // a reply. Tests must therefore write SignInTest::Linked when they mean that one.
  static std::string Linked() { return ClientSocial::Active()->ToText(); }
};

// The scripted providers exist from before the test body until after it, so the platforms that a
// test creates in between take their accounts from here. Tests change the scripts at any point,
// and existing users see the change because they refer to the same Script.
struct ScriptedAccountsTest : LinkedAccountsTest {
  ScriptedProviders providers;
};

}  // namespace

TEST_F(LinkedAccountsTest, LinksFacebookAccountWithAccessToken) {
  FacebookDouble facebook;
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  // "4" is the number of Facebook in the service's replies, and "77" is the account id the service
  // reports for it.
  server.Reply("addAuthenticator", Account(SignInTest::Linked("4", "77")));
  EXPECT_THAT(Add(AP_FACEBOOK), ElementsAre("updated", "LR_OK"));
  // The request carries the id that the provider gave, "t". The player handle below takes "77"
  // from the reply instead.
  EXPECT_THAT(Asked("addAuthenticator"),
              ElementsAre(R"(cid=c1&authenticator=FACEBOOK&authenticatorCredentials={"accountId":"t"})"));
  // The preference keeps the enumerator names, unlike Linked(), which gives names such as
  // ANONYMOUS and FACEBOOK.
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_FACEBOOK");
  EXPECT_EQ(LoginClient::Get().LocalUser().playerHandle()->GetAccountID(AP_FACEBOOK), "77");
  // A provider that is already linked is refused through the callback, without an update event.
  // The anonymous provider is refused by an exception instead, so the null callback below is not
  // reached.
  EXPECT_THAT(Add(AP_FACEBOOK), ElementsAre("LR_INTERNAL_ERROR"));
  EXPECT_THROW(ClientSocial::Active()->AddAccount(AP_ANON, true, nullptr), std::invalid_argument);
}

// The caller may want to continue as the other player.
TEST_F(ScriptedAccountsTest, KeepsAccountInUseSignedInOnlyOnRequest) {
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  // Status 1023 is reported to the caller as LR_AUTHENTICATOR_IN_USE. It is set once for both
  // attempts below.
  server.Reply("addAuthenticator", R"({"status":1023})");
  EXPECT_THAT(Add(AP_GOOGLE_PLAY), ElementsAre("LR_AUTHENTICATOR_IN_USE"));
  EXPECT_EQ(Linked(), "ANONYMOUS");
  // The provider itself signed in well, so it has to be signed out again once the service refuses
  // the link.
  EXPECT_FALSE(providers[AP_GOOGLE_PLAY].isSignedIn);
  // With a_errorIfInUse false the result is the same and there is still no update event, but the
  // provider stays in the list and signed in on the device. A caller can then log in with it.
  EXPECT_THAT(Add(AP_GOOGLE_PLAY, false), ElementsAre("LR_AUTHENTICATOR_IN_USE"));
  EXPECT_EQ(Linked(), "ANONYMOUS,GOOGLE");
  EXPECT_TRUE(providers[AP_GOOGLE_PLAY].isSignedIn);
}

TEST_F(ScriptedAccountsTest, DoesNotLinkAccountAfterFailure) {
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  // A canceled sign-in calls back with true but leaves the user signed out, so LR_CANCELED has to
  // come from that combination and not from the callback's value alone.
  providers[AP_FACEBOOK].ends = ScriptedProviders::Ends::Canceled;
  EXPECT_THAT(Add(AP_FACEBOOK), ElementsAre("LR_CANCELED"));
  providers[AP_FACEBOOK].ends = ScriptedProviders::Ends::Well;
  // The provider signs in well in both rounds and it is the request to the service that fails.
  // Both kinds of failure give the same result.
  for (const char* status : {"500 Internal Server Error", TestGameServer::c_late}) {
    server.Reply("addAuthenticator", "", status);
    EXPECT_THAT(Add(AP_FACEBOOK), ElementsAre("LR_INTERNAL_ERROR"));
  }
  Network::SetKind(NetworkKind::None);
  EXPECT_THAT(Add(AP_FACEBOOK), ElementsAre("LR_NETWORK_UNAVAILABLE"));
  EXPECT_EQ(Linked(), "ANONYMOUS");
  // Holds although Ends::Well signed the account in during the loop: each failed attempt has to
  // undo that sign-in.
  EXPECT_FALSE(providers[AP_FACEBOOK].isSignedIn);
}

TEST_F(ScriptedAccountsTest, ReportsErrorIfAnotherLoginStartsMeanwhile) {
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1")));
  Login({AP_ANON, AP_GOOGLE_PLAY});
  // Requests the change straight after starting a login, with no frame in between. It then waits
  // for that login to end, so that the next change meets a login of its own and the final check
  // sees a settled state.
  const auto changeMeanwhile = [&](const std::function<std::vector<std::string>()>& a_change) {
    LoginClient::Get().Login(true, false);
    std::vector<std::string> heard = a_change();
    TestGameServer::Frames([] { return LoginClient::Get().IsLoggingIn(); });
    return heard;
  };
  EXPECT_THAT(changeMeanwhile([this] { return Add(AP_FACEBOOK); }), ElementsAre("LR_INTERNAL_ERROR"));
  EXPECT_THAT(changeMeanwhile([this] { return Replace(AP_GOOGLE_PLAY); }), ElementsAre("LR_INTERNAL_ERROR"));
  EXPECT_THAT(changeMeanwhile([this] { return Remove(AP_GOOGLE_PLAY); }), ElementsAre("LR_INTERNAL_ERROR"));
  // The three refused changes leave the list as it was: Facebook was not added, and Google was
  // neither replaced nor removed.
  EXPECT_EQ(Linked(), "ANONYMOUS,GOOGLE");
}

// The profile lists an account that could not be signed in on this device.
TEST_F(ScriptedAccountsTest, AcceptsOnlyAccountListedInProfile) {
  // Google calls back with false during the login, so the profile lists g1 while the device has no
  // Google account signed in.
  providers[AP_GOOGLE_PLAY].ends = ScriptedProviders::Ends::Badly;
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1")));
  Login({AP_ANON});
  // Assigning a whole Script also resets ends to Well and isSignedIn to false. The sign-in now
  // works, but "another" differs from the "g1" in the profile, so the result is LR_FAIL.
  providers[AP_GOOGLE_PLAY] = {.id = "another"};
  EXPECT_THAT(Add(AP_GOOGLE_PLAY), ElementsAre("LR_FAIL"));
  EXPECT_EQ(Linked(), "ANONYMOUS");
  providers[AP_GOOGLE_PLAY] = {.id = "g1"};
  EXPECT_THAT(Add(AP_GOOGLE_PLAY), ElementsAre("updated", "LR_OK"));
  EXPECT_EQ(Linked(), "ANONYMOUS,GOOGLE");
  // The service already knows the link to g1, so signing in on the device is enough and no request
  // is sent, neither for the wrong account nor for the right one.
  EXPECT_TRUE(Asked("addAuthenticator").empty());
}

TEST_F(ScriptedAccountsTest, LogsInWithRemainingProviderAfterUnlinking) {
  // The replies are used in order: the first answers the login below, the second the login that
  // follows the removal and no longer lists Google.
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1") + "," + SignInTest::Linked("4", "f1")));
  server.Reply("loginV2", Account(SignInTest::Linked("4", "f1")));
  Login({AP_GOOGLE_PLAY, AP_FACEBOOK});
  server.Reply("removeAuthenticator", R"({"status":0})");
  EXPECT_THAT(Remove(AP_GOOGLE_PLAY), ElementsAre("updated", "LR_OK"));
  EXPECT_THAT(Asked("removeAuthenticator"), ElementsAre("cid=c1&authenticator=GOOGLE"));
  // Remove itself causes the second login. It names the same cid and the provider that is left, so
  // the player keeps account c1.
  ASSERT_EQ(Asked().size(), 2U);
  EXPECT_THAT(Asked()[1], HasSubstr("&cid=c1&authenticator=FACEBOOK&"));
  EXPECT_EQ(LoginIDs::CID(), "c1");
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_FACEBOOK");
}

TEST_F(ScriptedAccountsTest, CreatesNewAccountAfterUnlinkingLastProvider) {
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1")));
  server.Reply("loginV2", R"({"status":0,"cid":"c2","playerId":"h2"})");
  Login({AP_ANON, AP_GOOGLE_PLAY});
  // A status other than 0 refuses the removal. The provider must then stay linked and signed in,
  // so that the second attempt can succeed.
  server.Reply("removeAuthenticator", R"({"status":1})");
  server.Reply("removeAuthenticator", R"({"status":0})");
  EXPECT_THAT(Remove(AP_GOOGLE_PLAY), ElementsAre("LR_INTERNAL_ERROR"));
  EXPECT_TRUE(providers[AP_GOOGLE_PLAY].isSignedIn);
  EXPECT_THAT(Remove(AP_GOOGLE_PLAY), ElementsAre("updated", "LR_OK"));
  // Only the anonymous provider is left, so the login after the removal asks for a new account. As
  // this is the second login request, the refused removal before it caused none.
  EXPECT_THAT(Asked()[1], HasSubstr("&reset=true&"));
  EXPECT_EQ(LoginClient::Get().LocalUser().id(), "h2");
  // Google is no longer linked, so removing it again is refused.
  EXPECT_THAT(Remove(AP_GOOGLE_PLAY), ElementsAre("LR_INTERNAL_ERROR"));
}

TEST_F(ScriptedAccountsTest, UsesAnonymousAccountIfNewAccountFails) {
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1")));
  // The service is asked for a new account after the removal and fails. The third reply answers
  // the attempt that follows.
  server.Reply("loginV2", "", "500 Internal Server Error");
  server.Reply("loginV2", Account());
  Login({AP_GOOGLE_PLAY});
  ASSERT_EQ(Linked(), "GOOGLE");
  server.Reply("removeAuthenticator", R"({"status":0})");
  // The removal counts as done even though the login after it fails. That login may still be
  // running when the result arrives, hence the wait below.
  EXPECT_THAT(Remove(AP_GOOGLE_PLAY), ElementsAre("updated", "LR_OK"));
  TestGameServer::Frames([] { return LoginClient::Get().IsLoggingIn(); });
  EXPECT_EQ(Linked(), "ANONYMOUS");
  EXPECT_EQ(LoginClient::Get().GetLoginState(), LR_OK);
  ASSERT_EQ(Asked().size(), 3U);
  EXPECT_THAT(Asked()[1], HasSubstr("&reset=true&"));
  // The last attempt does not ask for a new account again, and it succeeds. The three requests are
  // therefore the login with Google, the failed reset and the anonymous login.
  EXPECT_THAT(Asked()[2], Not(HasSubstr("&reset=")));
}

// The player continues as the owner of a linked account, but this login fails.
TEST_F(ScriptedAccountsTest, ReturnsToPreviousAccountWithoutMovedProvider) {
  server.Reply("loginV2", Account());
  // Status 0 alone does not make a login succeed, because the result "fail" overrules it.
  server.Reply("loginV2", R"({"status":0,"result":"fail"})");
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  server.Reply("addAuthenticator", R"({"status":1023})");
  // Passing false leaves Facebook signed in and listed, which the login with Facebook below builds
  // on.
  EXPECT_THAT(Add(AP_FACEBOOK, false), ElementsAre("LR_AUTHENTICATOR_IN_USE"));
  EXPECT_EQ(Linked(), "ANONYMOUS,FACEBOOK");
  LoginClient::Get().Login(AP_FACEBOOK, true, false);
  TestGameServer::Pass(1);
  EXPECT_FALSE(LoginClient::Get().IsLoggingIn());
  // Facebook belongs to the other player, so it must leave the list and be signed out when the
  // game goes back to the first account.
  EXPECT_EQ(Linked(), "ANONYMOUS");
  EXPECT_FALSE(providers[AP_FACEBOOK].isSignedIn);
  ASSERT_EQ(Asked().size(), 3U);
  // The requests are the anonymous login, the failed login with Facebook, and this one, which
  // returns to the provider used before.
  EXPECT_THAT(Asked()[2], HasSubstr("authenticator=ANONYMOUS&"));
}

TEST_F(ScriptedAccountsTest, RestoresPreviousAccountIfReplacingFails) {
  server.Reply("loginV2", Account(SignInTest::Linked("2", "g1")));
  Login({AP_ANON, AP_GOOGLE_PLAY});
  // Holding a reference keeps the old authenticator alive. Without it, a new object could get the
  // same address and the comparison below would prove nothing.
  const Ref<SocialAuthenticator> before = ClientSocial::Active()->GetAuthenticator(AP_GOOGLE_PLAY);
  server.Reply("replaceAuthenticator", R"({"status":1023})");
  server.Reply("replaceAuthenticator", Account(SignInTest::Linked("2", "g2")));
  EXPECT_THAT(Replace(AP_GOOGLE_PLAY), ElementsAre("LR_AUTHENTICATOR_IN_USE"));
  EXPECT_EQ(ClientSocial::Active()->GetAuthenticator(AP_GOOGLE_PLAY), before.Get());
  // All scripted users of Google read the same Script, so this is true only if the last sign-in or
  // sign-out of Google left the account signed in.
  EXPECT_TRUE(before->localUser()->authenticated());
  providers[AP_GOOGLE_PLAY].id = "g2";
  EXPECT_THAT(Replace(AP_GOOGLE_PLAY), ElementsAre("updated", "LR_OK"));
  EXPECT_EQ(LoginClient::Get().LocalUser().playerHandle()->GetAccountID(AP_GOOGLE_PLAY), "g2");
  // Facebook is not linked here, so there is nothing to replace.
  EXPECT_THAT(Replace(AP_FACEBOOK), ElementsAre("LR_INTERNAL_ERROR"));
}

TEST_F(LinkedAccountsTest, ListsProvidersByNameOrNumber) {
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  // "FACEBOOK" and "4" name the same provider, so three keys give two entries, and Facebook has
  // the value of key "4". The map sorts by provider, which puts Google first.
  server.Reply("listConnectedAuthenticators",
               R"({"status":0,"authenticators":{"FACEBOOK":"a","4":"b","AP_GOOGLE_PLAY":"c"}})");
  std::optional<std::map<AuthenProvider, std::string>> listed;
  ClientSocial::Active()->ListAccounts([&listed](const auto& a_accounts) { listed = a_accounts; });
  TestGameServer::Frames([&listed] { return !listed; });
  EXPECT_THAT(*listed, ElementsAre(std::pair(AP_GOOGLE_PLAY, "c"), std::pair(AP_FACEBOOK, "b")));
}

// --- Users of a provider ---

TEST_F(LinkedAccountsTest, RequestsEachUserOnce) {
  FacebookDouble facebook;
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  server.Reply("addAuthenticator", Account(SignInTest::Linked("4", "77")));
  Add(AP_FACEBOOK);
  // The answer for user 2 carries the id 3, so the id in an answer can differ from the one
  // requested.
  facebook.answers = {{"1?fields=first_name,last_name,id", R"({"id":"1","first_name":"Ben"})"},
                      {"2?fields=first_name,last_name,id", R"({"id":"3"})"}};
  TestGameServer::Pass(1);
  // Drops the requests that linking the account caused, so that the count below covers the two
  // loads alone.
  facebook.asked.clear();
  std::vector<std::string> found;
  const auto load = [&](const std::vector<std::string>& a_ids) {
    ClientSocial::Active()->GetInternalPlatform(AP_FACEBOOK)->LoadUsers(a_ids, [&found](const PlatformUsers& a_users) {
      std::string ids;
      // Joins the ids, so "31" means user 3 followed by user 1, and an empty string means that the
      // callback got no users.
      for (const auto& user : a_users) ids += user->id();
      found.push_back(ids);
    });
    TestGameServer::Pass(1);
  };
  load({"1", "2", "1"});
  load({"3", "1"});
  // The first load asks for 1 and 2 once each. It returns user 1 once despite the duplicate, and
  // leaves out 2, whose answer has another id. The second load needs no request: 1 is known, and
  // so is 3 from the answer for 2. Hence two requests in all.
  EXPECT_THAT(found, ElementsAre("1", "31"));
  EXPECT_EQ(facebook.asked.size(), 2U);

  // Requests end when the player signs out, so that later requests are not blocked.
  facebook.isInitialized = false;
  // Both loads wait while Facebook is not initialized, so the number of results stays at 2.
  load({"4"});
  load({"5"});
  EXPECT_EQ(found.size(), 2U);
  // No frame runs between this line and Logoff, so the waiting loads have no time to continue
  // normally. Each ends with an empty list.
  facebook.isInitialized = true;
  ClientSocial::Active()->Logoff();
  TestGameServer::Pass(1);
  EXPECT_THAT(found, ElementsAre("1", "31", "", ""));
}

// --- Linking another device ---

TEST_F(LinkedAccountsTest, ReturnsLinkCodeWithExpirationTime) {
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  server.Reply("prepareAccountLink", R"({"status":0,"code":"ABC","expireTime":300})");
  server.Reply("prepareAccountLink", R"({"status":5,"statusMessage":"Not now."})");
  std::vector<std::string> told;
  // Sends the second request after the first is answered, which keeps the replies and the entries
  // in order.
  for (size_t i = 1; i <= 2; ++i) {
    LoginClient::Get().RequestAccountLinkCode([&told](const std::string& a_code, TimeSpan a_time) {
      told.push_back(a_code + " " + std::to_string(a_time.TotalMinutes()));
    });
    TestGameServer::Frames([&] { return told.size() < i; });
  }
  // expireTime is in seconds: 300 / 60 = 5 minutes. The refused request still calls back, with an
  // empty code and no time, so its entry starts with the space.
  EXPECT_THAT(told, ElementsAre("ABC 5.000000", " 0.000000"));
  EXPECT_EQ(LoginClient::Get().LastError(), "Not now.");
  EXPECT_EQ(Asked("prepareAccountLink")[0], "cid=c1&codeLength=16");
}

TEST_F(LinkedAccountsTest, LinkCodeSignsInToItsAccount) {
  server.Reply("loginV2", Account());
  server.Reply("loginV2", R"({"status":0,"cid":"c2","playerId":"h2"})");
  Login({AP_ANON});
  server.Reply("createAccountLink", R"({"status":5,"statusMessage":"It is too late."})");
  server.Reply("createAccountLink", "", "500 Internal Server Error");
  server.Reply("createAccountLink", R"({"status":0,"cid":"c2","profileId":"p2"})");
  LoginClient& client = LoginClient::Get();
  std::vector<int32_t> errors;
  for (size_t i = 1; i <= 2; ++i) {
    client.ApplyAccountLinkCode("ABC", [&errors](int32_t a_status) { errors.push_back(a_status); });
    TestGameServer::Frames([&] { return errors.size() < i; });
  }
  // The callback gets the service's own status if there is one, here 5, and -1 if the request
  // itself fails. The second failure has no message, so LastError keeps the first.
  EXPECT_THAT(errors, ElementsAre(5, -1));
  EXPECT_EQ(client.LastError(), "It is too late.");
  EXPECT_EQ(client.LocalUser().id(), "h1");

  // The fixture's list still holds the result of the first login, which would end the wait below
  // at once.
  told.clear();
  // A callback is optional. On success the client logs in again by itself, and the test waits for
  // the result of that login.
  client.ApplyAccountLinkCode("ABC", nullptr);
  TestGameServer::Frames([this] { return told.empty(); });
  EXPECT_THAT(told, ElementsAre(LR_OK));
  EXPECT_EQ(client.LocalUser().id(), "h2");
  EXPECT_EQ(Asked("createAccountLink")[2], "cid=c1&code=ABC");
}

// A proxy between the game and the service may also respond with JSON.
TEST_F(ScriptedAccountsTest, RejectsResponseWithoutStatus) {
  // The scripted Facebook account is f1 too, so the login signs it in from the profile although
  // the test asks for the anonymous provider alone.
  server.Reply("loginV2", Account(SignInTest::Linked("4", "f1")));
  Login({AP_ANON});
  const std::string linked = Linked();
  ASSERT_EQ(linked, "ANONYMOUS,FACEBOOK");
  // Neither a missing status nor one that is not a number may pass for 0, which means success.
  // Each reply is set for both requests, and the loop below takes one pair per round.
  for (const char* reply : {"{}", R"({"status":"welcome"})"}) {
    server.Reply("createAccountLink", reply);
    server.Reply("removeAuthenticator", reply);
  }
  for (int i = 0; i < 2; ++i) {
    std::vector<int32_t> errors;
    LoginClient::Get().ApplyAccountLinkCode("ABC", [&](int32_t a_status) { errors.push_back(a_status); });
    TestGameServer::Pass(1);
    EXPECT_THAT(errors, ElementsAre(-1));
    EXPECT_THAT(Remove(AP_FACEBOOK), ElementsAre("LR_INTERNAL_ERROR"));
    EXPECT_EQ(Linked(), linked);
  }
}

TEST_F(LinkedAccountsTest, DoesNotStoreInvalidServerTime) {
  Login({AP_ANON});  // loads the configuration
  // The time arrives as text in milliseconds since 1970, so 86400000 is exactly one day. "late" is
  // not a number, and "1e300" is one but far beyond any date.
  for (const char* reply :
       {R"({"status":0,"result":"86400000"})", R"({"status":0,"result":"late"})", R"({"status":0,"result":"1e300"})"}) {
    server.Reply("getTime", reply);
  }
  std::vector<double> told;
  for (size_t i = 1; i <= 3; ++i) {
    LoginClient::Get().RequestServerTime(
        [&told](const ServerTimeArgs& a_time) { told.push_back(a_time.UTC.ToUnixMilliseconds()); });
    TestGameServer::Frames([&] { return told.size() < i; });
  }
  // An invalid time still calls back, with 0, so a caller does not wait forever. The stored time
  // stays at the last valid one.
  EXPECT_THAT(told, ElementsAre(86400000, 0, 0));
  EXPECT_EQ(Preferences::Get("ServerTime", ""), "86400000");
}

TEST_F(LinkedAccountsTest, RegistersPushTokenAfterLogin) {
  // The empty token leads to no request. The second one has to wait, because the request needs the
  // cid that the login brings.
  LoginClient::Get().RegisterPushToken("");
  LoginClient::Get().RegisterPushToken("phone");
  TestGameServer::Pass(1);
  EXPECT_TRUE(Asked("registerPushToken").empty());
  server.Reply("loginV2", Account());
  Login({AP_ANON});
  TestGameServer::Pass(1);
  // The waiting token is sent once, without another call to RegisterPushToken.
  EXPECT_THAT(Asked("registerPushToken"), ElementsAre("cid=c1&pushToken=phone"));
}

}  // namespace qorv
