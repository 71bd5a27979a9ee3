// Loads a web page and displays it inside the game, for example for support, news and offers. Sends form fields with
// the request, verifies with a second request that the page exists, and reports an error after a timeout. The owner
// displays the page after it is loaded:
//
//   auto page = New<WebViewWrapper>();
//   page->OnLoadComplete.Add(this, &NewsPages::ShowPage);  // check HasError(), then call DisplayWebView()
//   page->OnViewClosed.Add(this, &NewsPages::DropPage);    // closed by the player: call RemoveWebView()
//   page->InitWebView(data);
//   page->LoadWebView();
//
// Each instance is for one page and cannot be used after RemoveWebView.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/net/WebView.h"
#include "engine/routines/Routine.h"

namespace qorv {

class LogSubSystem;

class WebViewWrapper final : public Object {
  QORV_TYPE(WebViewWrapper, Object)
 public:
  class WebViewData final : public Object {
    QORV_TYPE(WebViewData, Object)
   public:
    struct PostData {
      std::string m_fieldName;
      std::string m_value;
    };

    std::string m_url;
    EdgeInsets m_insets;
    bool m_isOnTop = false;  // true: above message boxes and loading screens
    bool m_showViewWhileLoading = false;
    bool m_showSpinnerWhenLoading = false;
    float m_timeout = 5;  // seconds; 0 or less: no timeout
    std::optional<std::vector<PostData>> PostDataList;
    std::vector<std::string> URLSchemeList;

    void AddPostData(PostData a_postData);
    // Replaces an earlier value of the cookie.
    void AddCookie(const std::string& a_cookieName, const std::string& a_cookieValue);
    void AddDefaultPostData();                           // adds data about the game, the device and the language
    void AddURLSchemeData(const std::string& a_scheme);  // links with this scheme raise OnReceivedMessage
    bool Validate() const;                               // true if there are a URL and post data
    std::string ToString() const;
  };

  // Schemes of links that the game handles: buying a product and opening an item of the shop. Register http and https
  // only to handle ordinary links in the game, too.
  static constexpr const char* WEB_SCHEME_IAP = "iap";
  static constexpr const char* WEB_SCHEME_SHOP = "shop";
  static constexpr const char* WEB_HTTP = "http";
  static constexpr const char* WEB_HTTPS = "https";
  static constexpr const char* WEB_ARG_SKU = "sku";  // the SKU of the product

  static LogSubSystem& SubSys;

  WebViewWrapper();
  ~WebViewWrapper() override;

  Event<WebViewWrapper*> OnLoadBegin;
  Event<WebViewWrapper*> OnLoadComplete;  // also raised for pages that the player opens by links; check HasError()
  Event<WebViewWrapper*> OnViewClosed;
  Event<WebViewWrapper*, const WebViewMessage&> OnReceivedMessage;

  void InitWebView(Ref<WebViewData> a_webData);
  // Each returns true on success.
  bool LoadWebView();
  bool DisplayWebView();  // requires a page that was loaded without an error
  bool HideWebView();
  bool RemoveWebView();

  const Ref<WebViewData>& ViewData() const { return m_viewData; }
  const Ref<qorv::WebView>& WebView() const { return m_webView; }
  bool HasError() const { return !m_errorString.empty(); }
  const std::string& ErrorString() const { return m_errorString; }
  std::string ToString() const;

  static Ref<qorv::WebView> CreateWebView();

 private:
  void LoadBeginHandler(qorv::WebView* a_view, const std::string& a_url);
  void LoadCompleteHandler(qorv::WebView* a_view, bool a_success, const std::string& a_message);
  bool WebViewShouldCloseHandler(qorv::WebView* a_webView);
  void WebViewReceivedMessage(qorv::WebView* a_webView, const WebViewMessage& a_message);
  static Routine WaitForVerificationCR(Ref<WebViewWrapper> a_self);
  void LoadComplete();
  void Show();

  Ref<WebViewData> m_viewData;
  Ref<qorv::WebView> m_webView;
  std::string m_errorString;
  Ref<WebRequest> m_verification;
  std::string m_verificationParams;
  RoutineHandle m_waiting;
  bool m_initialized = false;
  bool m_loading = false;
  bool m_loaded = false;
  bool m_webViewLoaded = false;
};

}  // namespace qorv
