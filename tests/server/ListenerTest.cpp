#include "server/Listener.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

namespace qorv {
namespace {

using Request = Listener::Request;

// Sends the text unchanged and returns the complete response.
std::string Send(const Listener& a_listener, const std::string& a_text) {
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(a_listener.Port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  std::string reply;
  if (::connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) {
    ::send(socket, a_text.data(), a_text.size(), MSG_NOSIGNAL);
    char bytes[4096];
    for (long count; (count = ::recv(socket, bytes, sizeof bytes, 0)) > 0;) {
      reply.append(bytes, static_cast<size_t>(count));
    }
  }
  ::close(socket);
  return reply;
}

std::string Post(const Listener& a_listener, const std::string& a_path, const std::string& a_form = "",
                 const std::string& a_more = "") {
  const std::string reply =
      Send(a_listener, "POST " + a_path + " HTTP/1.1\r\nHost: 127.0.0.1:" + std::to_string(a_listener.Port()) +
                           "\r\nContent-Type: application/x-www-form-urlencoded\r\n" + a_more +
                           "Content-Length: " + std::to_string(a_form.size()) + "\r\n\r\n" + a_form);
  const size_t body = reply.find("\r\n\r\n");
  return reply.starts_with("HTTP/1.1 200") ? reply.substr(body + 4) : reply.substr(0, 12);
}

struct ListenerTest : testing::Test {
  std::atomic<int> carriedOut = 0;
  Listener listener{[this](const Request& a_request) {
    return Listener::Reply{.body = a_request.Name() + std::to_string(++carriedOut)};
  }};
};

TEST_F(ListenerTest, ParsesFieldsOfQueryAndForm) {
  Listener reader([](const Request& a_request) {
    std::string text;
    for (const auto& [name, value] : a_request.Fields()) text += name + "=" + value + ";";
    return Listener::Reply{.body = text};
  });
  EXPECT_EQ(Post(reader, "/call?a=1&b=%41+%c3%a4", "b=2%26&c=&%zz=%4"), "%zz=%4;a=1;b=2&;c=;");
  EXPECT_EQ(Post(reader, "/call?text=" + Listener::Encode("ä &=+%")), "text=ä &=+%;");
}

TEST_F(ListenerTest, RefusesBrowsersAndOversizedRequests) {
  EXPECT_EQ(Post(listener, "/call", "", "Origin: http://elsewhere\r\n"), "HTTP/1.1 403");
  EXPECT_EQ(Post(listener, "/call", "", "Sec-Fetch-Site: cross-site\r\n"), "HTTP/1.1 403");  // such as an <img> tag
  EXPECT_EQ(Send(listener, "GET / HTTP/1.1\r\nHost: elsewhere\r\n\r\n").substr(0, 12), "HTTP/1.1 403");
  EXPECT_EQ(Send(listener, "POST / HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n").substr(0, 12), "HTTP/1.1 413");
  EXPECT_EQ(carriedOut, 0);
}

TEST_F(ListenerTest, AppliesFaultsToMatchingCalls) {
  listener.Disturb({.call = "Api/Buy", .what = Fault::Code, .from = 2, .code = 503});
  listener.Disturb({.call = "Read", .what = Fault::Text, .times = 2, .text = "{"});
  listener.Disturb({.call = "Save", .what = Fault::LoseResponse});
  listener.Disturb({.call = "Load", .what = Fault::Truncate, .bytes = 2});
  EXPECT_EQ(Post(listener, "/Api/Buy"), "Buy1");
  EXPECT_EQ(Post(listener, "/Other/Buy"), "Buy2");
  EXPECT_EQ(Post(listener, "/Api/Buy"), "HTTP/1.1 503");
  EXPECT_EQ(Post(listener, "/Api/Buy"), "Buy3");
  EXPECT_EQ(Post(listener, "/Read"), "{");
  EXPECT_EQ(Post(listener, "/Read"), "{");
  EXPECT_EQ(Post(listener, "/Read"), "Read4");
  EXPECT_EQ(Post(listener, "/Save"), "");
  EXPECT_EQ(carriedOut, 5);  // the call was processed despite the lost response
  EXPECT_EQ(Post(listener, "/Load"), "Lo");
  EXPECT_EQ(listener.Requests("Buy").size(), 4U);
  listener.Disturb({.call = "Write", .what = Fault::Refuse, .code = 1, .text = "ActionBatchFail"});
  EXPECT_EQ(Post(listener, "/Write"), R"({"status":1,"statusMessage":"Disturbed","result":"ActionBatchFail"})");
}

TEST_F(ListenerTest, ReleasesHeldCallsInAnyOrder) {
  listener.Disturb({.call = "First", .what = Fault::Hold});
  listener.Disturb({.call = "Second", .what = Fault::Hold});
  auto first = std::async(std::launch::async, [this] { return Post(listener, "/First"); });
  ASSERT_TRUE(listener.WaitFor("First"));
  auto second = std::async(std::launch::async, [this] { return Post(listener, "/Second"); });
  ASSERT_TRUE(listener.WaitFor("Second"));
  listener.Release("Second");
  EXPECT_EQ(second.get().substr(0, 6), "Second");
  EXPECT_EQ(first.wait_for(std::chrono::seconds(0)), std::future_status::timeout);
  listener.Release("First");
  EXPECT_EQ(first.get().substr(0, 5), "First");
}

TEST(Listener, AcceptsConnectionsAfterTooManyOpenFiles) {
  std::future<std::string> reply;
  Listener listener([](const Request&) { return Listener::Reply{.body = "done"}; });
  rlimit limit{};
  ::getrlimit(RLIMIT_NOFILE, &limit);
  const int next = ::socket(AF_INET, SOCK_STREAM, 0);
  ::close(next);
  const rlimit full{.rlim_cur = static_cast<rlim_t>(next) + 1, .rlim_max = limit.rlim_max};
  ::setrlimit(RLIMIT_NOFILE, &full);  // the client can open its socket, but the listener cannot accept it
  reply = std::async(std::launch::async, [&listener] { return Post(listener, "/Call"); });
  EXPECT_EQ(reply.wait_for(std::chrono::milliseconds(50)), std::future_status::timeout);
  ::setrlimit(RLIMIT_NOFILE, &limit);
  ASSERT_EQ(reply.wait_for(std::chrono::seconds(10)), std::future_status::ready);
  EXPECT_EQ(reply.get(), "done");
}

TEST(Listener, ShutsDownWithPendingCalls) {
  std::future<std::string> silent;
  {
    Listener listener([](const Request&) { return Listener::Reply(); });
    listener.Disturb({.call = "Call", .what = Fault::Ignore});
    silent = std::async(std::launch::async, [&listener] { return Post(listener, "/Call"); });
    ASSERT_TRUE(listener.WaitFor("Call"));
  }
  EXPECT_EQ(silent.get(), "");
}

}  // namespace
}  // namespace qorv
