/*
 * Runs WebRequest against Listener servers inside the test process. A request is started with Get
 * or Post, and its visible state advances when WebRequest::UpdateAll runs, so the tests pump
 * frames through Finished before they look at the result. Fetch is the exception, as it returns a
 * request that is already done. The handlers capture local variables by reference, so whatever a
 * handler uses is declared before its server.
 */
#include "engine/net/WebRequest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <future>

#include "engine/content/Asset.h"
#include "engine/content/Bundle.h"
#include "engine/device/Network.h"
#include "engine/net/Transfers.h"
#include "engine/net/WebForm.h"
#include "engine/sound/SoundClip.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "server/Listener.h"
#include "tests/engine/net/TlsChannel.h"

namespace qorv {
namespace {

using testing::HasSubstr;
using Reply = Listener::Reply;
using Request = Listener::Request;

// Stands in for a frame of the program. The short sleep gives transfer and server time to work
// between two updates.
void Frame() {
  ::usleep(500);
  WebRequest::UpdateAll();
}

// Pumps frames until the request is done, with no time limit. Holding a reference of its own lets
// callers pass a request that they have just created.
Ref<WebRequest> Finished(Ref<WebRequest> a_request) {
  while (!a_request->Done()) Frame();
  return a_request;
}

TEST(WebRequest, SendsRequestsAndReceivesResponses) {
  // Echoes what arrived, so one comparison of the text covers method, target, headers and body.
  Listener server([](const Request& a_request) {
    return Reply{.headers = "Content-Type: text/plain\r\nX-Twice: a\r\nx-twice: b\r\n",
                 .body = a_request.method + " " + a_request.target + " " + a_request.Header("x-own") + " " +
                         a_request.Header("content-type") + " " + a_request.body};
  });
  // The value of X-Bad contains a line break that would smuggle in a second X-Own header. The
  // server must still see the plain value 1.
  Ref<WebRequest> get = WebRequest::Get(server.Address("/a b?c=d"), {{"X-Own", "1"}, {"X-Bad", "1\r\nX-Own: 2"}});
  EXPECT_FALSE(get->Done());
  EXPECT_EQ(get->Bytes(), "");
  Finished(get);
  EXPECT_EQ(get->Error(), "");
  EXPECT_EQ(get->Text(), "GET /a%20b?c=d 1  ");
  // Counts the body alone: GET, the 10 characters of the target, the 1 and four blanks make 18.
  EXPECT_EQ(get->Received(), 18);
  // Names are stored in upper case, the status line is filed under STATUS, and repeated headers
  // are joined with a comma.
  EXPECT_EQ(get->Headers().at("STATUS"), "HTTP/1.1 200 OK");
  EXPECT_EQ(get->Headers().at("CONTENT-TYPE"), "text/plain");
  EXPECT_EQ(get->Headers().at("X-TWICE"), "a, b");

  WebForm form;
  form.Add("a", "x y");
  Ref<WebRequest> post = Finished(WebRequest::Post(server.Address("/"), form, {{"X-Own", "1"}}));
  EXPECT_EQ(post->Text(), "POST / 1 application/x-www-form-urlencoded a=x+y");
  std::string large(3 << 20, 'x');
  // The echo puts 43 characters before the body, from POST to the blank after the content type. A
  // plain string is thus sent with the same content type as a form.
  EXPECT_EQ(Finished(WebRequest::Post(server.Address("/"), large, {{"X-Own", "1"}}))->Bytes().size(),
            large.size() + 43);
}

TEST(WebRequest, DecodesPicturesSoundsAndBundles) {
  std::string picture = Texture::Make(16, 9)->ToPng();
  // One second of silence: 8000 samples of 8 bits.
  std::string sound("RIFF\x64\x1F\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x40\x1F\0\0\1\0\x08\0data\x40\x1F\0\0", 44);
  // Samples of 8 bits are unsigned, so silence is 0x80 and not 0. The header is built with an
  // explicit length because it contains zero bytes, at which a plain C string would end.
  sound.append(8000, '\x80');
  const std::map<std::string, std::string> replies = {{"/picture", picture},
                                                      {"/none", Texture::Make(8, 8)->ToPng()},
                                                      {"/sound", sound},
                                                      {"/text", "text"},
                                                      {"/bundle", Bundle::Write({{"a.txt", 5, "hello"}})}};
  // A target that is missing from the map makes at throw, so each address used below needs an
  // entry.
  Listener server([&](const Request& a_request) { return Reply{.body = replies.at(a_request.target)}; });
  Ref<WebRequest> request = WebRequest::Get(server.Address("/picture"));
  // Nothing has arrived yet, so there is no picture either.
  EXPECT_FALSE(request->AsPicture());
  ASSERT_TRUE(Finished(request)->AsPicture());
  EXPECT_EQ(request->AsPicture()->Width(), 16);
  EXPECT_FALSE(request->AsSound());
  // A valid PNG of 8 by 8 pixels counts as no picture, unlike the one of 16 by 9 above.
  EXPECT_FALSE(Finished(WebRequest::Get(server.Address("/none")))->AsPicture()) << "too small to be one";
  request = Finished(WebRequest::Get(server.Address("/sound")));
  ASSERT_TRUE(request->AsSound());
  EXPECT_NEAR(request->AsSound()->Length(), 1, 0.01);
  EXPECT_FALSE(request->AsPicture());
  request = Finished(WebRequest::Get(server.Address("/bundle")));
  ASSERT_TRUE(request->AsBundle());
  // Both calls must return the same object, so asking again does not open a second bundle.
  EXPECT_EQ(request->AsBundle(), request->AsBundle());
  EXPECT_EQ(request->AsBundle()->Load<TextResource>("a.txt")->Text(), "hello");
  request = Finished(WebRequest::Get(server.Address("/text")));
  // Data of another kind gives null from these methods.
  EXPECT_FALSE(request->AsPicture());
  EXPECT_FALSE(request->AsBundle());
}

TEST(WebRequest, ReportsHttpStatus) {
  struct Case {
    const char* status;
    const char* headers;
    const char* error;
  };
  // A missing reason is filled in, as 404 becomes 404 Not Found, but one sent by the server is
  // kept. A header named Status must not replace the real status line. Redirects without a target,
  // or to file and ftp addresses, are not followed and count as plain replies without an error.
  const Case cases[] = {{"404 Not Found", "", "404 Not Found"},
                        {"404 Not Found", "Status: 200 OK\r\n", "404 Not Found"},
                        {"404 ", "", "404 Not Found"},
                        {"503 Busy", "", "503 Busy"},
                        {"304 Not Modified", "", ""},
                        {"302 Found", "", ""},
                        {"302 Found", "Location: file:///etc/passwd\r\n", ""},
                        {"302 Found", "Location: ftp://127.0.0.1/x\r\n", ""}};
  for (const Case& one : cases) {
    Listener server(
        [&](const Request&) { return Reply{.status = one.status, .headers = one.headers, .body = "body"}; });
    Ref<WebRequest> request = Finished(WebRequest::Get(server.Address("/")));
    EXPECT_EQ(request->Error(), one.error) << one.status << one.headers;
    EXPECT_THAT(request->Headers().at("STATUS"), HasSubstr(std::string("HTTP/1.1 ") + one.status));
    // A 304 reply has no body in HTTP, whatever the handler returns.
    EXPECT_EQ(request->Text(), std::string(one.status) == "304 Not Modified" ? "" : "body");
  }
}

TEST(WebRequest, FollowsUpToFiveRedirects) {
  // "/n" redirects to "/n-1" until "/0".
  Listener server([](const Request& a_request) {
    int left = std::stoi(a_request.target.substr(1));
    if (left == 0) return Reply{.body = "end"};
    // The location is relative, so 4 sent in reply to /5 leads to /4.
    return Reply{.status = "302 Found", .headers = "Location: " + std::to_string(left - 1) + "\r\n", .body = "moved"};
  });
  EXPECT_EQ(Finished(WebRequest::Get(server.Address("/5")))->Text(), "end");
  // Five redirects lead from /6 to /1. The sixth is not followed, so its own reply is what the
  // caller gets.
  Ref<WebRequest> tooFar = Finished(WebRequest::Get(server.Address("/6")));
  EXPECT_EQ(tooFar->Headers().at("STATUS"), "HTTP/1.1 302 Found");
  EXPECT_EQ(tooFar->Text(), "moved");
  // A redirect in reply to a POST is handed to the caller instead of being followed.
  EXPECT_EQ(Finished(WebRequest::Post(server.Address("/1"), "x"))->Headers().at("LOCATION"), "0");
}

TEST(WebRequest, HidesHeadersFromOtherServers) {
  auto tell = [](const Request& a_request) {
    return Reply{.body = a_request.Header("authorization") + a_request.Header("cookie") +
                         a_request.Header("x-session") + a_request.Header("range")};
  };
  // Redirects once more within itself, which shows that headers dropped on the way here do not
  // come back on the next step.
  Listener other([&](const Request& a_request) {
    if (a_request.target == "/end") return tell(a_request);
    return Reply{.status = "302 Found", .headers = "Location: /end\r\n"};
  });
  Listener server([&](const Request& a_request) {
    if (a_request.target == "/end") return tell(a_request);
    // The target /own stays on this server, while /other leads to the second one.
    std::string target = a_request.target == "/own" ? "/end" : other.Address(a_request.target);
    return Reply{.status = "302 Found", .headers = "Location: " + target + "\r\n"};
  });
  WebHeaders headers = {{"Authorization", "A"}, {"cookie", "C"}, {"X-Session", "S"}, {"Range", "R"}};
  EXPECT_EQ(Finished(WebRequest::Get(server.Address("/own"), headers))->Text(), "ACSR");
  // Login, cookie and the custom header are withheld from the other server, but Range still gets
  // through.
  EXPECT_EQ(Finished(WebRequest::Get(server.Address("/other"), headers))->Text(), "R");
  // Asked directly, the same server receives the full set, so the loss above is due to the
  // redirect.
  EXPECT_EQ(Finished(WebRequest::Get(other.Address("/end"), headers))->Text(), "ACSR");
}

TEST(WebRequest, ReportsConnectionErrors) {
  std::string closed;
  {
    Listener server([](const Request&) { return Reply(); });
    // The server ends with this block, so the address then points to a port where nobody listens.
    closed = server.Address("/?token=secret");
  }
  Ref<WebRequest> request = Finished(WebRequest::Get(closed));
  EXPECT_THAT(request->Error(), HasSubstr("failed to connect to 127.0.0.1"));
  // Error texts may end up in logs, so the query must not appear in them.
  EXPECT_THAT(request->Error(), Not(HasSubstr("secret")));
  // Invalid host name, fails without a DNS request.
  std::string impossible = "http://" + std::string(70, 'x') + ".invalid/";
  EXPECT_THAT(Finished(WebRequest::Get(impossible))->Error(), HasSubstr("Could not resolve host"));
  // Addresses that cannot be used at all are reported through the request too, like a failed
  // connection.
  for (const char* address : {"nonsense", "ftp://127.0.0.1/", "http://"}) {
    EXPECT_THAT(Finished(WebRequest::Get(address))->Error(), HasSubstr("failed to connect to")) << address;
  }
  Network::SetKind(NetworkKind::None);
  // The same address gave a resolver error above. Without a network, the message says that the
  // device is offline instead.
  EXPECT_THAT(Finished(WebRequest::Get(impossible))->Error(), HasSubstr("appears to be offline"));
}

TEST(WebRequest, ReachesThisDeviceWithoutProxy) {
  ::setenv("http_proxy", "http://127.0.0.1:1", 1);
  Listener server([](const Request&) { return Reply{.body = "hello"}; });
  // The proxy set above does not work, so a reply proves that the request went straight to
  // 127.0.0.1.
  EXPECT_EQ(Finished(WebRequest::Get(server.Address("/")))->Text(), "hello");
  EXPECT_THAT(Finished(WebRequest::Get("http://host.invalid/"))->Error(), HasSubstr("failed to connect"));
}

TEST(WebRequest, ReportsInterruptedTransfers) {
  // The server breaks off after 300 of the 1000 bytes.
  Listener server([](const Request&) { return Reply{.body = std::string(1000, 'x'), .breakAfter = 300}; });
  Ref<WebRequest> request = Finished(WebRequest::Get(server.Address("/")));
  EXPECT_THAT(request->Error(), HasSubstr("connection was lost"));
  EXPECT_EQ(request->Headers().at("STATUS"), "HTTP/1.1 200 OK");
  EXPECT_EQ(request->Bytes(), "") << "half a reply is none";
  // The count of received bytes survives the failure, although the bytes themselves are withheld.
  EXPECT_EQ(request->Received(), 300);
}

TEST(WebRequest, VerifiesCertificates) {
  std::string file = Folders::Files() + "/certificate.pem";
  TlsIdentity identity(file);
  Listener server([](const Request&) { return Reply{.body = "secret"}; }, 0,
                  [&](int a_socket) { return identity.Open(a_socket); });
  // The certificate is not trusted yet, so no byte of the reply may reach the caller.
  Ref<WebRequest> refused = Finished(WebRequest::Get(server.Address("/", "https")));
  EXPECT_THAT(refused->Error(), HasSubstr("failed to connect to"));
  EXPECT_EQ(refused->Bytes(), "");
  Transfers::SetCertificateFile(file);
  EXPECT_EQ(Finished(WebRequest::Get(server.Address("/", "https")))->Text(), "secret");

  // Overwrites the trusted file with the second certificate. It is trusted then, and what remains
  // wrong is its name, which does not fit 127.0.0.1.
  TlsIdentity stranger(file, "DNS:elsewhere.example");
  Listener wrong([](const Request&) { return Reply{.body = "secret"}; }, 0,
                 [&](int a_socket) { return stranger.Open(a_socket); });
  EXPECT_THAT(Finished(WebRequest::Get(wrong.Address("/", "https")))->Error(), HasSubstr("failed to connect to"));
}

TEST(WebRequest, IgnoresResponseAfterCancel) {
  // The first promise tells the test that the request has reached the server, the second holds
  // back the reply. Both can be set just once, so the handler must run a single time.
  std::promise<void> arrived, released;
  Listener server([&](const Request&) {
    arrived.set_value();
    released.get_future().wait();
    return Reply{.body = "late"};
  });
  Ref<WebRequest> request = WebRequest::Get(server.Address("/"));
  arrived.get_future().wait();
  WebRequest::UpdateAll();
  EXPECT_FALSE(request->Done());
  // Gives up the last reference held by the test while the server is still waiting.
  request = nullptr;
  released.set_value();
  // The late reply arrives during these frames and must not touch the released request.
  for (int i = 0; i < 5; ++i) Frame();
}

// AddressSanitizer reports errors in this test.
Ref<WebRequest> s_forgotten;
// Returns without waiting, so the global reference is released after main has ended, when other
// static objects may already be gone.
TEST(WebRequest, CanBeReleasedDuringStaticDestruction) {
  s_forgotten = WebRequest::Get("http://127.0.0.1:1/");
}

TEST(WebRequest, ChangesOnlyBetweenFrames) {
  Listener server([&](const Request&) { return Reply{.body = std::string(10000, 'x'), .breakAfter = 5000}; });
  Ref<WebRequest> request = WebRequest::Get(server.Address("/"));
  ::usleep(50000);
  // The transfer had 50 milliseconds in the background, but without UpdateAll the request must
  // look untouched.
  EXPECT_EQ(request->Received(), 0);
  EXPECT_FALSE(request->Done());
  float before = 0;
  while (!request->Done()) {
    Frame();
    // The transfer breaks off halfway, and even then the progress must not fall back.
    EXPECT_GE(request->Progress(), before);
    before = request->Progress();
  }
}

TEST(WebRequest, ReadsOnlyFilesInProgramFolders) {
  // The name contains a blank, a literal %20 and a plus sign, so the file is found only if the
  // path is taken as it stands, without unescaping.
  std::string path = Folders::Files() + "/a b%20c+.txt";
  // The text starts with a UTF-8 byte order mark, which Text leaves out.
  Files::Replace(path, "\xEF\xBB\xBFhello");
  for (std::string prefix : {"file://", "jar:file://"}) {
    Ref<WebRequest> request = Finished(WebRequest::Get(prefix + path));
    EXPECT_EQ(request->Error(), "");
    EXPECT_EQ(request->Text(), "hello");
    EXPECT_TRUE(request->Headers().empty());
    EXPECT_EQ(WebRequest::Fetch(prefix + path)->Text(), "hello");
  }
  std::string outside = Folders::Application() + "/outside";
  Files::Replace(outside, "secret");
  // Must succeed, as otherwise the case of the link below would pass merely because the file is
  // missing.
  ASSERT_EQ(::symlink(outside.c_str(), (Folders::Files() + "/link").c_str()), 0);
  // Tries a direct path, a detour through .., a link that leads out, a missing file, a folder and
  // a system file. The same error for each does not reveal which of them exist.
  for (std::string refused : {outside, Folders::Files() + "/../outside", Folders::Files() + "/link",
                              Folders::Files() + "/none", Folders::Files(), std::string("/etc/passwd")}) {
    Ref<WebRequest> request = WebRequest::Fetch("file://" + refused);
    EXPECT_TRUE(request->Done());
    EXPECT_THAT(request->Error(), HasSubstr("FileNotFoundException")) << refused;
    EXPECT_EQ(request->Text(), "");
  }
  // Fetch does not wait for a server, so a web address gives an error.
  EXPECT_NE(WebRequest::Fetch("http://127.0.0.1/")->Error(), "");
}

}  // namespace
}  // namespace qorv
