// One web page shown inside the game: support, news, offers. It asks for the page with its form fields, makes sure by a
// request of its own that the page is there, and gives up after a time. The owner shows it once it is complete:
//
//   auto page = New<WebViewWrapper>();
//   page->OnLoadComplete.Add(this, &NewsPages::ShowPage);  // HasError(), or DisplayWebView()
//   page->OnViewClosed.Add(this, &NewsPages::DropPage);    // the player closed it: RemoveWebView()
//   page->InitWebView(data);
//   page->LoadWebView();
//
// A wrapper shows one page and is dropped after RemoveWebView.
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
    bool m_showViewWhileLoading = false;
    bool m_showSpinnerWhenLoading = false;
    float m_timeout = 5;  // seconds; 0 and less: no limit
    std::optional<std::vector<PostData>> PostDataList;
    std::vector<std::string> URLSchemeList;

    void AddPostData(PostData a_postData);
    void AddCookie(const std::string& a_cookieName, const std::string& a_cookieValue);  // in place of that name's last
    void AddDefaultPostData();                           // what every page may know of game, device and language
    void AddURLSchemeData(const std::string& a_scheme);  // its links come as messages
    bool Validate() const;                               // has an address and fields
    std::string ToString() const;
  };

  // Links that mean the game: buy a product, open an item of the shop. The web's own two are registered by owners who
  // want to open ordinary links themselves.
  static constexpr const char* WEB_SCHEME_IAP = "iap";
  static constexpr const char* WEB_SCHEME_SHOP = "shop";
  static constexpr const char* WEB_HTTP = "http";
  static constexpr const char* WEB_HTTPS = "https";
  static constexpr const char* WEB_ARG_SKU = "sku";  // names the product

  static LogSubSystem& SubSys;

  WebViewWrapper();
  ~WebViewWrapper() override;

  Event<WebViewWrapper*> OnLoadBegin;
  Event<WebViewWrapper*> OnLoadComplete;  // of each page that the player goes on to, too; see HasError
  Event<WebViewWrapper*> OnViewClosed;
  Event<WebViewWrapper*, const WebViewMessage&> OnReceivedMessage;

  void InitWebView(Ref<WebViewData> a_webData);
  // What they answer: whether it was done.
  bool LoadWebView();
  bool DisplayWebView();  // a page that is loaded and fine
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
