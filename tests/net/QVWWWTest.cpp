#include "net/QVWWW.h"

#include <gmock/gmock.h>
#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/Connectivity.h"
#include "net/RecurringWebRequest.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using Status = QVWWW::Status;

struct QVWWWTest : testing::Test {
  QVWWWTest() { root = ClientConfig::Get().Get("FelderwynHost"); }
  WebForm Form(const std::string& a_name) {
    WebForm form;
    form.Add("call", a_name);
    return form;
  }
  Ref<QVWWW::Request> Transaction(const std::string& a_name) {
    return QVWWW::RequestContentsWithTransaction(root + "/" + a_name, "C", Form(a_name));
  }
  void Finish(std::initializer_list<Ref<QVWWW::Request>> a_requests) {
    for (const auto& request : a_requests) {
      server.Frames([&] { return !request->isDone(); });
    }
  }

  TestClock clock;
  TestGameServer server;
  std::string root;
};

}  // namespace

TEST_F(QVWWWTest, RenewsExpiredTokenBeforeNextTransaction) {
  server.cid = "C";
  server.Reply("First", R"({"status":0,"token":"one"})");
  server.Reply("A", R"({"status":207})");
  server.Reply("A", R"({"status":0,"token":"three"})");
  server.Reply("B", R"({"status":0})");
  Finish({Transaction("First")});
  const auto a = Transaction("A"), b = Transaction("B");
  Finish({a, b});
  EXPECT_EQ(a->Status(), Status::Success);
  EXPECT_EQ(b->Status(), Status::Success);
  std::vector<std::string> sent;
  for (const auto& request : server.Asked()) sent.push_back(request.Name() + " " + request.body);
  EXPECT_THAT(sent, ElementsAre("getToken ", "First call=First&token=token1", "A call=A&token=one", "getToken ",
                                "A call=A&token=token2", "B call=B&token=three"));
}

TEST_F(QVWWWTest, StopsTransactionsUntilInvalidTokenIsReset) {
  server.cid = "C";
  server.Reply("Bad", R"({"status":206,"tokenCid":"other"})");
  server.Reply("Same", R"({"status":206,"tokenCid":"C"})");
  server.Reply("Good", R"({"status":0})");
  int told = 0;
  QVWWW::InvalidTokenEvent.Add(nullptr, [&told] { ++told; });
  const auto same = Transaction("Same");
  const auto other = QVWWW::RequestContentsWithTransaction(root + "/Good", "gone", std::nullopt);
  const auto bad = Transaction("Bad"), later = Transaction("Good");
  Finish({same, other, bad, later});
  EXPECT_EQ(same->Status(), Status::TransactionCanceled);
  EXPECT_EQ(other->Status(), Status::TransactionCanceled);
  EXPECT_EQ(bad->Status(), Status::InvalidToken);
  EXPECT_EQ(later->Status(), Status::InvalidToken);
  EXPECT_EQ(told, 1);
  QVWWW::InvalidTokenEvent.Clear();
  QVWWW::ResetToken();
  const auto again = Transaction("Good");
  Finish({again});
  EXPECT_EQ(again->Status(), Status::Success);
  EXPECT_EQ(QVWWW::RequestContentsWithTransaction(root, "", std::nullopt)->Status(), Status::Invalid);
}

TEST_F(QVWWWTest, ContinuesAfterExceptionsInListeners) {
  server.cid = "C";
  server.Reply("Banned", R"({"status":205})");
  server.Reply("Bad", R"({"status":206,"tokenCid":"other"})");
  server.Reply("Good", R"({"status":0})");
  const auto fail = [] { throw std::runtime_error("no screen"); };
  for (Event<>* event : {&QVWWW::InvalidTokenEvent, &QVWWW::DeviceBannedEvent, &QVWWW::PlayerDataOutOfDateEvent}) {
    event->Add(nullptr, fail);
  }
  Connectivity::OnConnectionStrengthChanged.Add(nullptr, [fail](Connectivity::ConnectionStrength) { fail(); });
  QVWWW::Instance();
  FrameLoop::Step(0);
  FrameLoop::SetPaused(true);
  FrameLoop::SetPaused(false);
  const auto resumed = Transaction("Bad"), banned = Transaction("Banned"), bad = Transaction("Bad");
  Finish({resumed, banned, bad});
  EXPECT_EQ(resumed->Status(), Status::TransactionCanceled);
  EXPECT_EQ(banned->Status(), Status::DeviceBanned);
  EXPECT_EQ(bad->Status(), Status::InvalidToken);
  QVWWW::ResetToken();
  for (int i = 0; i < 12; ++i) Finish({QVWWW::RequestContents("http://127.0.0.1:1/")});  // requests without a response
  const auto good = Transaction("Good");
  Finish({good});
  EXPECT_EQ(good->Status(), Status::Success);
}

TEST_F(QVWWWTest, SendsNothingBeforeTheFirstConnectivityCheck) {
  server.Reply("Page", "{}");
  std::string message;
  Reachability::OperationsMessage.Add(nullptr, [&message](const std::string& a_text) { message = a_text; });
  ClientConfig::Get().Reset();
  const auto page = QVWWW::RequestContents(root + "/Page");
  for (int i = 0; i < 20; ++i) FrameLoop::Step(0.02f);
  EXPECT_EQ(page->Status(), Status::Queued);
  EXPECT_TRUE(server.Asked("qvncsi.txt").empty());
  server.Reply("qvncsi.txt", Reachability::c_marker + std::string("|Maintenance at 5"));
  ClientConfig::Get().Load();
  Finish({page});
  EXPECT_EQ(page->Status(), Status::Success);
  EXPECT_EQ(Reachability::CurrentStatus(), ReachabilityStatus::WiFi_Full);
  Reachability::OperationsMessage.Clear();
}

// Leaves this process without interfaces except for loopback. Returns false if the system does not allow it.
static bool DisconnectNetworks() {
  if (::unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) return false;
  const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
  ifreq loopback{.ifr_ifrn = {"lo"}, .ifr_ifru = {}};
  loopback.ifr_flags = IFF_UP;
  const bool isUp = ::ioctl(socket, SIOCSIFFLAGS, &loopback) == 0;
  ::close(socket);
  return isUp;
}

TEST(Reachability, ReachesServerOnThisDeviceWithoutNetwork) {
  if (!DisconnectNetworks()) GTEST_SKIP() << "The system does not allow network namespaces.";
  const TestClock clock;
  TestGameServer server;
  Network::SetKind(std::nullopt);
  EXPECT_EQ(Network::Kind(), NetworkKind::None);
  ReachabilityStatus status = Reachability::CurrentStatus();
  Reachability::AddStatusChanged(nullptr, [&status](ReachabilityStatus a_status) { status = a_status; });
  server.Pass(6);
  EXPECT_EQ(status, ReachabilityStatus::WiFi_Full);
}

TEST_F(QVWWWTest, SendsNothingInOfflineMode) {
  TestGameServer::settings["QVWWW.AlwaysOffline"] = "true";
  const auto page = QVWWW::RequestContents(root + "/Page");
  Finish({page});
  EXPECT_EQ(page->Status(), Status::NoConnection);
  EXPECT_TRUE(server.Asked().empty());
}

TEST_F(QVWWWTest, MapsResponsesAndErrorsToStatus) {
  server.Reply("Banned", R"({"status":205})");
  server.Reply("Broken", "not JSON");
  server.Reply("Missing", "{}", "403 Forbidden");
  const auto banned = QVWWW::RequestContents(root + "/Banned"), broken = QVWWW::RequestContents(root + "/Broken"),
             missing = QVWWW::RequestContents(root + "/Missing"),
             refused = QVWWW::RequestContents("http://127.0.0.1:1/"), file = QVWWW::RequestContents("file:///none");
  Finish({banned, broken, missing, refused, file});
  EXPECT_EQ(banned->Status(), Status::DeviceBanned);
  EXPECT_EQ(broken->Status(), Status::Success);
  EXPECT_TRUE(broken->json().IsNull());
  EXPECT_EQ(missing->Status(), Status::Forbidden);
  EXPECT_EQ(missing->text(), "");
  EXPECT_NE(refused->Status(), Status::Success);
  EXPECT_EQ(file->Status(), Status::NotFound);
  EXPECT_EQ(Connectivity::Get().RawStrength(), 0);  // failures of the request itself are not counted
}

TEST_F(QVWWWTest, ToStringHidesTokens) {
  server.Reply("Login", R"({"status":0,"token":"secret"})");
  const auto login = QVWWW::RequestLogin(root + "/Login?token=hidden&a=1", std::nullopt);
  Finish({login});
  EXPECT_EQ(login->Status(), Status::Success);
  EXPECT_EQ(login->ToString().find("secret"), std::string::npos);
  EXPECT_EQ(login->ToString().find("hidden"), std::string::npos);
  EXPECT_NE(login->ToString().find("&a=1"), std::string::npos);
}

TEST_F(QVWWWTest, RepeatsRequestsLessOftenIfTheServerIsOverloaded) {
  for (int i = 0; i < 3; ++i) server.Reply("Mail", R"({"backOffOverloaded":"true","pollingTime":0})");
  server.Reply("Mail", "{}");
  RecurringWebRequest mail(
      10000,
      [this]() -> Routine {
        const auto request = QVWWW::RequestContents(root + "/Mail");
        co_await request;
      },
      "Mail");
  mail.Start();
  for (const float seconds : {20.f, 40.f, 80.f, 40.f}) {
    server.Frames([&] { return mail.IsWaitingForResponse(); });
    EXPECT_EQ(mail.GetCurrentWaitTimeMS(), seconds * 1000);
    const double start = Clock::Real();
    server.Pass(seconds - 1);
    EXPECT_FALSE(mail.IsWaitingForResponse());
    while (!mail.IsWaitingForResponse()) server.Pass(0.25f);
    EXPECT_LE(Clock::Real() - start, seconds + 1);
  }
  EXPECT_TRUE(mail.Stop());
  EXPECT_THROW(RecurringWebRequest(0, nullptr, "").Start(), std::logic_error);
}

}  // namespace qorv
