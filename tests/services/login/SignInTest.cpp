// Tests logins to the account service, from a new device to several linked accounts.
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginData.h"
#include "tests/services/login/ScriptedProviders.h"
#include "tests/services/login/TestSignIn.h"

namespace qorv {
namespace {

using enum AuthenProvider;
using enum LoginResult;
using testing::ElementsAre;

// The base fixture is built before providers, so clock and server exist when the scripted
// providers are created, and they are destroyed after them.
struct LinkedSignInTest : SignInTest {
  ScriptedProviders providers;
};

}  // namespace

TEST_F(SignInTest, CreatesAccountOnNewDevice) {
  // An offset with half an hour shows that the fraction survives: -3.5 hours has to arrive as
  // utcOffset=-3.50, with two decimals.
  TestClock::SetZone(TimeSpan::FromHours(-3.5));
  Device::Facts().system = "System";
  Device::Facts().model = "Model";
  Device::Facts().deviceId = "D";
  server.Reply("loginV2", Account());
  EXPECT_THAT(Login(), ElementsAre(LR_OK));
  ASSERT_EQ(Asked().size(), 1U);
  // MatchesRegex compares the whole form, so an added, missing or reordered field fails here. The
  // device has no CID yet, therefore no cid field may appear. The signature joins the system and
  // model set above with a dot.
  EXPECT_THAT(Asked()[0], testing::MatchesRegex("appId=A&version=1.2&platform=WINDOWS&deviceId=D&"
                                                "authenticator=ANONYMOUS&utcOffset=-3.50&locale=[^&]*&"
                                                "signature=System.Model&screenHeight=[0-9]+&screenWidth=[0-9]+&"
                                                "deviceDPI=[0-9]+"));
  // Joining the ids checks three values at once: c1, p1 and s1 come from the reply built by
  // Account.
  EXPECT_EQ(LoginIDs::CID() + LoginIDs::PID() + LoginIDs::SupportID(), "c1p1s1");
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON");
  const LocalClientUser& user = LoginClient::Get().LocalUser();
  EXPECT_TRUE(user.FirstLogin() && user.authenticated());
  EXPECT_EQ(user.id() + user.userName(), "h1Fox");
  EXPECT_EQ(LoginData::GetFromCID("c1")->UnreadMailCount(), 3);
}

// A rejected login changes nothing except the support id.
struct Refusal {
  // The text isn't owned, so a case needs a string literal or something else that outlives the
  // test run. PrintTo makes a failure message show the reply.
  const char* reply;
  LoginResult result;
  friend void PrintTo(const Refusal& a_refusal, std::ostream* a_out) { *a_out << a_refusal.reply; }
};
struct RefusedSignInTest : SignInTest, testing::WithParamInterface<Refusal> {};
// With status 0 the result text decides, and its case doesn't matter for "Banned". Status 0
// without a result is still an internal error, even if a cid is present, and so is a reply that
// has no status or cannot be parsed. Other status values are mapped to results of their own.
INSTANTIATE_TEST_SUITE_P(Replies, RefusedSignInTest,
                         testing::Values(Refusal{R"({})", LR_INTERNAL_ERROR},
                                         Refusal{R"({"playerId":"h1"})", LR_INTERNAL_ERROR},
                                         Refusal{R"({"status":0,"cid":"c2"})", LR_INTERNAL_ERROR},
                                         Refusal{R"({"status":0,"result":"Banned","playerId":"h1"})", LR_BANNED},
                                         Refusal{R"({"status":0,"result":"quarantined"})", LR_QUARANTINED},
                                         Refusal{R"({"status":201,"supportId":"s2"})", LR_INVALID_CID},
                                         Refusal{R"({"status":202})", LR_INTERNAL_ERROR},
                                         Refusal{R"({"status":1033})", LR_FAIL},
                                         Refusal{"no json", LR_INTERNAL_ERROR}));

TEST_P(RefusedSignInTest, ChangesNothing) {
  const auto& [reply, result] = GetParam();
  server.Reply("loginV2", reply);
  EXPECT_THAT(Login(), ElementsAre(result));
  EXPECT_EQ(LoginIDs::CID() + LoginIDs::PID(), "");
  // Just the reply with status 201 contains s2. For that case the support id must be stored
  // although the login was refused; for the others it stays empty.
  EXPECT_EQ(LoginIDs::SupportID(), std::string_view(reply).find("s2") != std::string::npos ? "s2" : "");
  EXPECT_FALSE(LoginClient::Get().LocalUser().playerHandle());
  EXPECT_FALSE(Preferences::Has("Social"));
}

// The result must reach both the OnLogin handler and GetLoginState, although no request was sent
// and no player was set.
TEST_F(SignInTest, SendsNoLoginWithoutConnection) {
  Network::SetKind(NetworkKind::None);
  EXPECT_THAT(Login(), ElementsAre(LR_NETWORK_UNAVAILABLE));
  EXPECT_TRUE(Asked().empty());
  EXPECT_FALSE(LoginClient::Get().LocalUser().playerHandle());
  EXPECT_EQ(LoginClient::Get().GetLoginState(AP_ANON), LR_NETWORK_UNAVAILABLE);
}

// Preferences may come from another device.
TEST_F(SignInTest, UsesAnonymousAccountIfProviderIsUnavailable) {
  // This fixture installs no scripted providers, so the stored provider cannot be used. Login gets
  // an empty list and therefore starts from this preference. After the anonymous login the
  // preference is overwritten, so the unusable provider is not read again.
  Preferences::Set("Social", "AP_GOOGLE_PLAY");
  server.Reply("loginV2", Account());
  EXPECT_THAT(Login(), ElementsAre(LR_OK));
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON");
}

// The result of a version check without a connection must not be used for the next login.
TEST_F(SignInTest, RejectsOutdatedClientOnceConnected) {
  const std::string file = Folders::Data() + "/ClientConfig.xml";
  const std::string versions = "<ClientVersionURL>" + server.Address("versions.txt") + "</ClientVersionURL>";
  std::string config = Files::Read(file);
  // The element goes directly before the closing tag. If the tag were not found, insert would
  // throw because npos lies beyond the end of the text.
  Files::Replace(file, config.insert(config.find("</Configuration>"), versions));
  // The configuration has to be loaded again after the file was changed, and before the first
  // login, which would otherwise run without the version address.
  ClientConfig::Get().Load();
  server.Reply("versions.txt", "1.3");  // not the version of the client
  Network::SetKind(NetworkKind::None);
  EXPECT_THAT(Login(), ElementsAre(LR_NETWORK_UNAVAILABLE));
  Network::SetKind(NetworkKind::Local);
  TestGameServer::Pass(6);  // until the connection is noticed
  EXPECT_THAT(Login(), ElementsAre(LR_CLIENT_OUT_OF_DATE));
  // Neither login may reach loginV2: the first has no connection and the second ends at the
  // version check.
  EXPECT_TRUE(Asked().empty());
}

TEST_F(LinkedSignInTest, StaysSignedInAtProvidersAfterOfflineStart) {
  LoginIDs::SetCID("c1");
  // Signing in again at this provider would be canceled, and with a known CID that ends a login
  // with LR_CANCELED. The final LR_OK therefore shows that the offline start has left the existing
  // sign-in untouched and that the second login uses it.
  providers[AP_GOOGLE_PLAY] = {.id = "g1", .ends = ScriptedProviders::Ends::Canceled, .isSignedIn = true};
  Network::SetKind(NetworkKind::None);
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_NETWORK_UNAVAILABLE));
  Network::SetKind(NetworkKind::Local);
  TestGameServer::Pass(6);  // until the connection is noticed
  server.Reply("loginV2", Account(Linked("2", "g1")));
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
}

// Google is the sole provider here, so no other linked account could lead to the old player. The
// client drops the CID and asks once more; when that also ends with status 1027, it reports the
// result instead of trying a third time.
TEST_F(LinkedSignInTest, RetriesOnceWithoutDisabledProfile) {
  LoginIDs::SetCID("old");
  Preferences::Set("Social", "AP_GOOGLE_PLAY");
  server.Reply("loginV2", R"({"status":1027})");
  EXPECT_THAT(Login(), ElementsAre(LR_DISABLED_PROFILE));
  ASSERT_EQ(Asked().size(), 2U);
  EXPECT_THAT(Asked()[0], testing::HasSubstr("&cid=old&authenticator=GOOGLE&"));
  EXPECT_THAT(Asked()[0], testing::HasSubstr("&authenticatorCredentials={\"accountId\":\"g1\"}&"));
  EXPECT_THAT(Asked()[1], testing::Not(testing::HasSubstr("&cid=")));
  EXPECT_EQ(LoginIDs::CID(), "");
}

// The replies are used in order: Google succeeds, Facebook fails, and the client then logs in with
// Google again by itself. That is why the second call reports two results, LR_FAIL and LR_OK. The
// third reply names the provider as AP_GOOGLE_PLAY instead of 2, and both forms must be
// understood.
TEST_F(LinkedSignInTest, RestoresPreviousAccountIfLoginFails) {
  server.Reply("loginV2", Account(Linked("2", "g1")));
  server.Reply("loginV2", R"({"status":0,"result":"fail"})");
  server.Reply("loginV2", Account(Linked("AP_GOOGLE_PLAY", "g1")));
  EXPECT_THAT(Login({AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
  EXPECT_THAT(Login({AP_FACEBOOK}), ElementsAre(LR_FAIL, LR_OK));
  // Requests are counted over the whole test, whereas the reported results start anew with every
  // call of the fixture's Login.
  ASSERT_EQ(Asked().size(), 3U);
  EXPECT_THAT(Asked()[1], testing::HasSubstr("authenticator=FACEBOOK"));
  EXPECT_THAT(Asked()[2], testing::HasSubstr("authenticator=GOOGLE"));
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_GOOGLE_PLAY");
}

TEST_F(LinkedSignInTest, RunningLoginKeepsItsProviders) {
  LoginIDs::SetCID("old");
  server.Reply("loginV2", R"({"status":1027})");
  server.Reply("loginV2", Account(Linked("2", "g1")));
  LoginClient& client = LoginClient::Get();
  // The client is called directly because the fixture's Login would wait until the login has
  // ended, and the second call has to arrive while the first is running.
  client.Login(true, false, {AP_ANON, AP_GOOGLE_PLAY});
  // IsLoggingIn is part of the condition so that a login that ends without a request cannot keep
  // the loop running forever.
  while (client.IsLoggingIn() && Asked().empty()) {  // until the request has been sent
    ::usleep(200);
    FrameLoop::Step(0.001f);
  }
  // The first login still has to repeat its request after status 1027. This call must not change
  // the providers used for that, and it must not get lost either: two results are expected, and
  // afterwards its own provider is the current one.
  client.Login(AP_GOOGLE_PLAY, true, false);
  TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
  EXPECT_THAT(told, ElementsAre(LR_OK, LR_OK));
  EXPECT_THAT(client.CurrentAuthenProviders(), ElementsAre(AP_GOOGLE_PLAY));
}

// Google is used although it is neither first nor last in the list, so the order of the arguments
// doesn't decide. The profile lists Google alone, which is why Facebook stays signed out although
// the caller asked for it.
TEST_F(LinkedSignInTest, LogsInWithHighestPriorityAndFollowsProfile) {
  server.Reply("loginV2", Account(Linked("2", "g1")));
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY, AP_FACEBOOK}), ElementsAre(LR_OK));
  EXPECT_THAT(Asked()[0], testing::HasSubstr("authenticator=GOOGLE"));
  EXPECT_FALSE(providers[AP_FACEBOOK].isSignedIn);
  EXPECT_EQ(ClientSocial::Active()->ToText(), "ANONYMOUS,GOOGLE");
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_GOOGLE_PLAY");
}

// This also applies to accounts that are already signed in on the device. An account that differs from the profile is
// unlinked.
TEST_F(LinkedSignInTest, LinksProvidersListedInProfile) {
  // Facebook's account f1 is linked in both passes, whether it was signed in before or not.
  // Google's scripted account is g1, but the profile names "other", so Google must end up signed
  // out. The flag is set explicitly because the first pass changes the state that the second one
  // starts from.
  for (const bool isSignedIn : {false, true}) {
    providers[AP_FACEBOOK].isSignedIn = isSignedIn;
    server.Reply("loginV2", Account(Linked("4", "f1") + "," + Linked("2", "other")));
    EXPECT_THAT(Login({AP_ANON}), ElementsAre(LR_OK));
    EXPECT_EQ(ClientSocial::Active()->ToText(), "ANONYMOUS,FACEBOOK");
    EXPECT_FALSE(providers[AP_GOOGLE_PLAY].isSignedIn);
  }
}

// An empty list of authenticators must not unlink the provider that has just been used for the
// login.
TEST_F(LinkedSignInTest, ReportsLoginIfProfileListsNoProvider) {
  server.Reply("loginV2", Account());
  EXPECT_THAT(Login({AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_GOOGLE_PLAY");
}

// Only a device without an account continues with the remaining providers.
TEST_F(LinkedSignInTest, StopsLoginIfKnownPlayerCancelsProvider) {
  // The first login has no CID, so it goes on to the anonymous account after the cancellation and
  // receives c1. That CID makes the player known, and the same cancellation then ends the second
  // login before a request is sent.
  providers[AP_GOOGLE_PLAY].ends = ScriptedProviders::Ends::Canceled;
  server.Reply("loginV2", Account());
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
  ActiveSocialPlatform::Set(nullptr);
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_CANCELED));
  EXPECT_EQ(Asked().size(), 1U);
}

// Another device has linked the provider's account to another player.
TEST_F(LinkedSignInTest, KeepsPlayerIfAnonymousAccountLeadsToHim) {
  const std::string other =
      R"({"status":0,"cid":"c2","profileId":"p2","playerId":"h2","authenticators":[)" + Linked("2", "g1") + "]}";
  // With c1, Google leads to c2 and the anonymous account to c1, so the player stays and Google is
  // dropped. With c3, Google leads to c2 and the anonymous account to c1. Neither matches, so a
  // third request goes back to Google and c2 is accepted. This makes two and three requests, five
  // in total.
  for (const std::string& reply : {other, Account(), other, Account(), other}) server.Reply("loginV2", reply);
  LoginIDs::SetCID("c1");
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
  EXPECT_EQ(Asked().size(), 2U);
  EXPECT_EQ(LoginIDs::CID(), "c1");
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON");

  LoginIDs::SetCID("c3");  // neither account leads to this player
  EXPECT_THAT(Login({AP_ANON, AP_GOOGLE_PLAY}), ElementsAre(LR_OK));
  ASSERT_EQ(Asked().size(), 5U);
  EXPECT_THAT(Asked()[3], testing::HasSubstr("authenticator=ANONYMOUS"));
  EXPECT_EQ(LoginIDs::CID(), "c2");
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_GOOGLE_PLAY");
}

// Another device has unlinked one of the accounts. A failure must not lead to a new town.
TEST_F(LinkedSignInTest, KeepsPlayerIfOtherLinkedAccountLeadsToHim) {
  LoginIDs::SetCID("c1");
  server.Reply("loginV2", R"({"status":1027})");
  // Status 1027 rules out the Google account, but this failure leaves open whether Facebook leads
  // to c1. The login therefore ends with an error and keeps the CID, so that the second attempt
  // can still find the player through Facebook.
  server.Reply("loginV2", R"({"status":5})");
  server.Reply("loginV2", R"({"status":1027})");
  server.Reply("loginV2", Account(Linked("4", "f1")));
  EXPECT_THAT(Login({AP_GOOGLE_PLAY, AP_FACEBOOK}), ElementsAre(LR_INTERNAL_ERROR));
  EXPECT_EQ(LoginIDs::CID(), "c1");
  ActiveSocialPlatform::Set(nullptr);
  EXPECT_THAT(Login({AP_GOOGLE_PLAY, AP_FACEBOOK}), ElementsAre(LR_OK));
  ASSERT_EQ(Asked().size(), 4U);
  EXPECT_THAT(Asked()[3], testing::HasSubstr("&cid=c1&authenticator=FACEBOOK&"));
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_FACEBOOK");
}

TEST_F(LinkedSignInTest, ReadsPreviousProviders) {
  const auto stored = [](const char* a_text) {
    Preferences::Set("Social", a_text);
    return LoginClient::Get().PreviousAuthenProviders();
  };
  // A repeated provider is listed once, at its first position, and AP_UNSUBSCRIBED is read as
  // Facebook.
  EXPECT_THAT(stored("AP_ANON,AP_UNSUBSCRIBED,AP_ANON"), ElementsAre(AP_ANON, AP_FACEBOOK));
  // Numbers and names without the prefix are accepted too. 4 and FACEBOOK are the same provider,
  // so two entries remain, in stored order.
  EXPECT_THAT(stored("4,FACEBOOK,0"), ElementsAre(AP_FACEBOOK, AP_ANON));
  // Without a CID, text that names no provider leads to the default list, which includes Google.
  EXPECT_THAT(stored("nobody"), ElementsAre(AP_ANON, AP_GOOGLE_PLAY));
  LoginIDs::SetCID("c");
  EXPECT_THAT(stored(""), ElementsAre(AP_ANON));
}

}  // namespace qorv
