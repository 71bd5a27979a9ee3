/*
 * Drives a WebView against a local server and compares the events it raises. The fixture turns
 * each event into a line of m_log. After runs frames until enough lines exist, then returns and
 * clears them, so a test reads as a series of actions and expected lines. Actions raise no load or
 * message events themselves; these come with later frames.
 */
#include "engine/net/WebView.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/frame/FrameLoop.h"
#include "server/Listener.h"

namespace qorv {
namespace {

using Reply = Listener::Reply;
using Lines = std::vector<std::string>;

class WebViewTest : public testing::Test {
 protected:
  WebViewTest() {
    m_view = SceneObject::New("WebViewObject_1_")->Add<WebView>();
    m_view->OnLoadBegin.Add(nullptr, [this](WebView*, const std::string& a_url) {
      // Searching from index 8 skips the slashes of the scheme, so the line starts at the path and
      // does not depend on the port of the server.
      m_log.push_back("begin " + a_url.substr(a_url.find('/', 8)));
    });
    m_view->OnLoadComplete.Add(nullptr, [this](WebView*, bool a_fine, const std::string& a_message) {
      m_log.push_back(a_fine ? "complete" : "failed " + a_message.substr(0, 20));
    });
    m_view->OnReceivedMessage.Add(nullptr, [this](WebView*, const WebViewMessage& a_message) {
      m_log.push_back("message " + a_message.rawMessage);
      m_message = a_message;
    });
  }

  // Runs frames until the given number of events was raised, and one more to detect excess events. Returns the events.
  Lines After(size_t a_events) {
    while (m_log.size() < a_events) Frame();
    // An unexpected event in this frame makes the returned list longer than the expected one.
    Frame();
    return std::exchange(m_log, {});
  }
  void Frame() {
    ::usleep(500);
    FrameLoop::Step(0.01f);
  }

  // Declared before the view, so the server is destroyed after it.
  Listener m_server{[](const Listener::Request& a_request) {
    if (a_request.target == "/to-shop") return Reply{.status = "302 Found", .headers = "Location: shop://a?sku=1\r\n"};
    if (a_request.target == "/missing") return Reply{.status = "404 Not Found"};
    return Reply{.body = a_request.method + " " + a_request.target + " " + a_request.body};
  }};
  Ref<WebView> m_view;
  Lines m_log;
  WebViewMessage m_message;
};

TEST_F(WebViewTest, LoadsPageWithPostData) {
  m_view->AddPostData("a", "x y");
  m_view->AddPostData("b", "1");
  EXPECT_EQ(m_view->PostData(), "a=x+y&b=1");
  m_view->Load(m_server.Address("/ticket"));
  // Load has already taken the fields, so clearing them here must not empty the request.
  m_view->ClearPostData();
  EXPECT_EQ(m_log, Lines());
  EXPECT_EQ(After(2), (Lines{"begin /ticket", "complete"}));
  EXPECT_EQ(m_view->PageText(), "POST /ticket a=x+y&b=1");
  // The link is resolved against the current page and sent as GET without the earlier fields.
  m_view->FollowLink("next?c=d");
  EXPECT_EQ(After(2), (Lines{"begin /next?c=d", "complete"}));
  EXPECT_EQ(m_view->PageText(), "GET /next?c=d ");
  m_view->Load(m_server.Address("/missing"));
  EXPECT_EQ(After(2), (Lines{"begin /missing", "failed 404 Not Found"}));
}

TEST_F(WebViewTest, ReportsRegisteredSchemesAsMessages) {
  m_view->AddUrlScheme("shop");
  m_view->Load(m_server.Address("/"));
  // Discards the two events of the page load.
  After(2);
  m_view->FollowLink("shop://open/item?sku=gold%201+2&x&y=#end");
  EXPECT_EQ(m_log, Lines());
  EXPECT_EQ(After(1), Lines{"message shop://open/item?sku=gold%201+2&x&y=#end"});
  EXPECT_EQ(m_message.scheme, "shop");
  EXPECT_EQ(m_message.path, "open/item");
  // Values are unescaped, with + as a blank. A name without a value gives an empty string, and the
  // fragment is left out, though rawMessage keeps it.
  EXPECT_EQ(m_message.args, (std::map<std::string, std::string>{{"sku", "gold 1 2"}, {"x", ""}, {"y", ""}}));
  m_view->FollowLink("iap://x");
  // Starts with the registered name but is another scheme, so it is ignored like iap.
  m_view->FollowLink("shopping://x");
  EXPECT_EQ(After(0), Lines());
  m_view->FollowLink("to-shop");
  // The redirect to the registered scheme ends the page load normally before the message is
  // raised.
  EXPECT_EQ(After(3), (Lines{"begin /to-shop", "complete", "message shop://a?sku=1"}));
}

TEST_F(WebViewTest, RaisesNoEventsAfterStop) {
  m_view->Load(m_server.Address("/"));
  // Stopped before the first frame, the load does not even report its beginning.
  m_view->Stop();
  EXPECT_EQ(After(0), Lines());
  m_view->Load(m_server.Address("/"));
  // The extra frame in After may already bring the completion, so just the first line is compared.
  EXPECT_EQ(After(1).at(0), "begin /");
  m_view->Stop();
  m_log.clear();
  for (int i = 0; i < 20; ++i) Frame();
  EXPECT_EQ(m_log, Lines());
}

TEST_F(WebViewTest, ClosesOnlyIfAllowed) {
  m_view->Show();
  bool mayClose = false;
  m_view->OnShouldClose.Add(nullptr, [&](WebView* a_view) {
    // Destroys the view inside its own event, so Close must not touch the view afterwards and
    // still has to return true.
    if (mayClose) DestroyNow(&a_view->Owner());
    return mayClose;
  });
  EXPECT_FALSE(m_view->Close());
  EXPECT_TRUE(m_view->Visible());
  mayClose = true;
  EXPECT_TRUE(m_view->Close());
  // The reference turns null once its object is destroyed.
  EXPECT_FALSE(m_view);
}

}  // namespace
}  // namespace qorv
