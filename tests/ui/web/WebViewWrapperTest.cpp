#include "ui/web/WebViewWrapper.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/screen/Display.h"
#include "engine/storage/Preferences.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using PageData = WebViewWrapper::WebViewData;

struct WebViewWrapperTest : testing::Test {
  WebViewWrapperTest() {
    server.Reply("page", "<title>Page</title>");
    data->m_url = ClientConfig::Get().Get("NCSIUrl") + "/page";
    page->OnLoadComplete.Add(nullptr, [this](WebViewWrapper* a_page) {
      told.push_back(a_page->HasError() ? a_page->ErrorString() : a_page->DisplayWebView() ? "shown" : "?");
    });
    page->OnViewClosed.Add(nullptr, [this](WebViewWrapper*) { told.push_back("closed"); });
    page->OnReceivedMessage.Add(nullptr, [this](WebViewWrapper*, const WebViewMessage& a_message) {
      told.push_back(a_message.args.at(WebViewWrapper::WEB_ARG_SKU));
    });
  }
  void Load() {
    page->InitWebView(data);
    ASSERT_TRUE(page->LoadWebView());
    TestGameServer::Pass(2);
  }

  TestClock clock;
  TestGameServer server;
  Ref<PageData> data = New<PageData>();
  Ref<WebViewWrapper> page = New<WebViewWrapper>();
  std::vector<std::string> told;
};

TEST_F(WebViewWrapperTest, SendsDefaultDataAndOneCookiePerName) {
  DisplayFacts display = Display::Facts();
  display.width = 1080;
  display.height = 1920;
  display.dotsPerInch = 420.7f;
  Display::Set(display);
  QVLocale::Get().SetLocale(LocIsoCode("en_US"));
  EXPECT_FALSE(data->Validate());
  data->AddDefaultPostData();
  EXPECT_TRUE(data->Validate());
  data->AddCookie("A", "1");
  data->AddCookie("A", "2");
  std::string fields;
  for (const auto& [name, value] : *data->PostDataList) {
    if (!name.starts_with("clientOS")) fields += name + "=" + value + " ";
  }
  EXPECT_EQ(fields,
            "mobile=true gameId=A gameVersion=1.2 screenHeight=1920 screenWidth=1080 deviceDPI=420 "
            "cookie_USER_PREFERRED_LOCALE=en_US cookie_A=2 ");
}

TEST_F(WebViewWrapperTest, PostsFormAndVerifiesPage) {
  data->AddPostData({"a", "x y"});
  Load();
  EXPECT_THAT(told, ElementsAre("shown"));
  const std::vector<Listener::Request> asked = server.Asked("page");
  ASSERT_EQ(asked.size(), 2U);
  const bool formIsFirst = asked[0].method == "POST";
  const Listener::Request& form = asked[formIsFirst ? 0 : 1];
  const Listener::Request& check = asked[formIsFirst ? 1 : 0];
  EXPECT_EQ(form.body, "a=x+y");
  EXPECT_EQ(check.target, "/page?a=x+y");
  EXPECT_EQ(check.Header("range"), "bytes=0-0");
  EXPECT_THAT(check.Header("user-agent"), HasSubstr("WebView"));

  // Pages that are opened by links are not verified.
  page->WebView()->FollowLink("page?b");
  TestGameServer::Pass(2);
  EXPECT_THAT(told, ElementsAre("shown", "shown"));
  EXPECT_EQ(server.Asked("page").size(), 3U);
}

TEST_F(WebViewWrapperTest, VerifiesUrlWithItsOwnQuery) {
  data->m_url += "?b=1";
  data->AddPostData({"a", "1"});
  Load();
  EXPECT_THAT(told, ElementsAre("shown"));
  for (const Listener::Request& request : server.Asked("page")) EXPECT_EQ(request.target, "/page?b=1");
}

TEST_F(WebViewWrapperTest, VerificationDetectsMissingPage) {
  server.Reply("page", [](const Listener::Request& a_request) {
    const bool isCheck = !a_request.Header("range").empty();
    return Listener::Reply{.status = isCheck ? "404 Not Found" : "200 OK", .body = "fine"};
  });
  Load();
  EXPECT_THAT(told, ElementsAre("404 Not Found"));
  EXPECT_FALSE(page->DisplayWebView());
}

TEST_F(WebViewWrapperTest, RaisesEventsUntilRemoved) {
  data->AddURLSchemeData(WebViewWrapper::WEB_SCHEME_SHOP);
  data->AddURLSchemeData(WebViewWrapper::WEB_SCHEME_SHOP);
  data->AddURLSchemeData("");
  EXPECT_EQ(data->URLSchemeList.size(), 1U);
  Load();
  const Ref<WebView> view = page->WebView();
  view->FollowLink("shop://open?sku=gold");
  TestGameServer::Pass(1);
  EXPECT_TRUE(view->Close());
  EXPECT_THAT(told, ElementsAre("shown", "gold", "closed"));

  view->FollowLink("page");
  FrameLoop::Step(0);
  page->RemoveWebView();
  TestGameServer::Pass(8);
  EXPECT_EQ(told.size(), 3U);  // no events after the removal
  EXPECT_FALSE(view);
}

}  // namespace
}  // namespace qorv
