/*
 * Checks one page load in two ways at once: the WebView fetches the page while a small WebRequest
 * asks for the status of the same address. A routine started at load begin waits for both or for
 * the timeout, and LoadComplete then settles the state and raises OnLoadComplete. InitWebView must
 * come before LoadWebView, and DisplayWebView works only after a load has finished without an
 * error. All paths share m_errorString, which is never emptied once it holds text, so an instance
 * that failed stays failed.
 */
#include "ui/web/WebViewWrapper.h"

#include <algorithm>
#include <utility>

#include "engine/net/WebRequest.h"
#include "engine/screen/Display.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "ui/web/WebPageUI.h"

namespace qorv {

QORV_DESCRIBE(WebViewWrapper) {}
QORV_DESCRIBE(WebViewWrapper::WebViewData) {}

LogSubSystem& WebViewWrapper::SubSys = LogSubSystem::Create("WebViewWrapper", LogLevel::All);

WebViewWrapper::WebViewWrapper() = default;
WebViewWrapper::~WebViewWrapper() = default;

// --- WebViewData ---

void WebViewWrapper::WebViewData::AddPostData(PostData a_postData) {
  // The list is created with the first field, because Validate and LoadWebView tell a missing list
  // from an empty one.
  if (!PostDataList) PostDataList.emplace();
  PostDataList->push_back(std::move(a_postData));
}

void WebViewWrapper::WebViewData::AddCookie(const std::string& a_cookieName, const std::string& a_cookieValue) {
  const std::string field = "cookie_" + a_cookieName;
  // AddPostData only appends, so the old field is removed first to keep one value per cookie.
  if (PostDataList) std::erase_if(*PostDataList, [&](const PostData& a_data) { return a_data.m_fieldName == field; });
  AddPostData({field, a_cookieValue});
}

void WebViewWrapper::WebViewData::AddDefaultPostData() {
  const ClientConfig& config = ClientConfig::Get();
  const DisplayFacts& display = Display::Facts();
  AddPostData({"mobile", "true"});
  AddPostData({"gameId", config.Get("AppID")});
  AddPostData({"gameVersion", config.Get("AppVersion")});
  AddPostData({"clientOS", OS::GetOperatingSystem()});
  AddPostData({"clientOSVersion", OS::GetVersion()});
  AddPostData({"screenHeight", std::to_string(display.height)});
  AddPostData({"screenWidth", std::to_string(display.width)});
  // The cast drops any fraction, so 326.7 is sent as 326.
  AddPostData({"deviceDPI", std::to_string(static_cast<int32_t>(display.dotsPerInch))});
  const std::string& locale = QVLocale::Get().IsoCode();
  // An unknown language adds no field. A repeated call replaces this one, while the fields above
  // would be added again.
  if (!locale.empty()) AddCookie("USER_PREFERRED_LOCALE", locale);
}

void WebViewWrapper::WebViewData::AddURLSchemeData(const std::string& a_scheme) {
  // Duplicates are dropped so that InitWebView registers each scheme once.
  if (!a_scheme.empty() && std::ranges::count(URLSchemeList, a_scheme) == 0) URLSchemeList.push_back(a_scheme);
}

bool WebViewWrapper::WebViewData::Validate() const {
  // Tests only that the list exists, so an empty list passes too.
  return !m_url.empty() && PostDataList;
}

std::string WebViewWrapper::WebViewData::ToString() const {
  return Fill("WebViewData - URL[{0}] ; ShowWhileLoading[{1}] ; ShowSpinner[{2}] ; PostData[{3}]", m_url,
              m_showViewWhileLoading, m_showSpinnerWhenLoading,
              PostDataList ? std::to_string(PostDataList->size()) : "<null>");
}

// --- Loading and displaying ---

Ref<WebView> WebViewWrapper::CreateWebView() {
  static int32_t s_webViewCount = 0;
  // The qualified name is needed because inside this class WebView means the accessor. The counter
  // keeps object names distinct, starting with WebViewObject_1_.
  const Ref<qorv::WebView> view = SceneObject::New(Fill("WebViewObject_{0}_", ++s_webViewCount))->Add<qorv::WebView>();
  qorv::WebView::ClearCookies();
  return view;
}

void WebViewWrapper::InitWebView(Ref<WebViewData> a_webData) {
  // A second call is ignored and the first data stay in use. After a null argument, LoadWebView
  // returns false.
  if (!a_webData || m_initialized) return;
  m_viewData = std::move(a_webData);
  m_webView = CreateWebView();
  m_webView->OnLoadBegin.Add(this, &WebViewWrapper::LoadBeginHandler);
  m_webView->OnLoadComplete.Add(this, &WebViewWrapper::LoadCompleteHandler);
  m_webView->OnShouldClose.Add(this, &WebViewWrapper::WebViewShouldCloseHandler);
  m_webView->OnReceivedMessage.Add(this, &WebViewWrapper::WebViewReceivedMessage);
  m_webView->insets = m_viewData->m_insets;
  m_webView->showsSpinner = m_viewData->m_showSpinnerWhenLoading;
  for (const std::string& scheme : m_viewData->URLSchemeList) m_webView->AddUrlScheme(scheme);
  m_initialized = true;
}

bool WebViewWrapper::LoadWebView() {
  if (!m_initialized || !m_webView) return false;
  if (m_viewData->PostDataList) {
    for (const auto& [name, value] : *m_viewData->PostDataList) m_webView->AddPostData(name, value);
  }
  // Shown before Load so that the panel is already open when loading begins.
  if (m_viewData->m_showViewWhileLoading) Show();
  m_loading = true;
  m_webView->Load(m_viewData->m_url);
  // Saved before the fields are cleared, for the verification request. Clearing them keeps another
  // LoadWebView from sending each field twice.
  m_verificationParams = m_webView->PostData();
  m_webView->ClearPostData();
  return true;
}

void WebViewWrapper::LoadBeginHandler(qorv::WebView* a_view, const std::string& a_url) {
  // WebView reports error pages such as 404 as loaded, so a separate request checks the status.
  if (!m_loaded && !m_verification) {
    std::string address = a_url;
    const std::string params = std::exchange(m_verificationParams, {});
    // The fields go into the query of the check: parameters "mobile=true" turn "/news" into
    // "/news?mobile=true". An address that already has a query stays as it is.
    if (!params.empty() && address.find('?') == std::string::npos) address += "?" + params;
    // Asks for the first byte only, since the status matters and not the content.
    WebHeaders headers = {{"Range", "bytes=0-0"}};
    if (const std::string agent = a_view->UserAgent(); !agent.empty()) headers["User-Agent"] = agent;
    m_verification = WebRequest::Get(address, headers);
  }
  // Reset before the routine starts, or it would take the previous page's result for this one.
  // Stopping the old routine keeps two of them from both reporting completion.
  m_webViewLoaded = false;
  m_waiting.Stop();
  m_waiting = Runnable::Run(WaitForVerificationCR(this), "WebViewWrapperVerification");
  OnLoadBegin.Raise(this);
}

// Static with a Ref parameter, so that the suspended routine itself holds on to the wrapper.
Routine WebViewWrapper::WaitForVerificationCR(Ref<WebViewWrapper> a_self) {
  const double start = Clock::Real();
  // A missing verification request counts as done.
  while (!a_self->m_webViewLoaded || (a_self->m_verification && !a_self->m_verification->Done())) {
    const float timeout = a_self->m_viewData->m_timeout;
    if (timeout > 0 && Clock::Real() - start > timeout) {
      // Set before Stop: if stopping reports a failed load, LoadCompleteHandler sees the error and
      // returns, so completion is not raised twice.
      a_self->m_errorString = "Timed out waiting for verification.";
      if (a_self->m_webView) a_self->m_webView->Stop();
      break;
    }
    co_await NextFrame();
  }
  a_self->LoadComplete();
}

void WebViewWrapper::LoadCompleteHandler(qorv::WebView* /*a_view*/, bool a_success, const std::string& a_message) {
  m_webViewLoaded = true;
  // After a success the routine still has to wait for the verification. A failure needs no second
  // opinion and completes the load at once.
  if (a_success || HasError()) return;
  m_waiting.Stop();
  m_errorString = a_message;
  LoadComplete();
}

void WebViewWrapper::LoadComplete() {
  // An error of the WebView or a timeout takes precedence over the result of the verification.
  if (m_verification && !HasError()) m_errorString = m_verification->Error();
  // The page may already be visible because of m_showViewWhileLoading.
  if (HasError()) HideWebView();
  m_loading = false;
  // Means finished, not successful, which is why DisplayWebView also checks HasError.
  m_loaded = true;
  m_verification = nullptr;
  // Raised last, so that a handler can call DisplayWebView directly.
  OnLoadComplete.Raise(this);
}

void WebViewWrapper::Show() {
  // The view is shown first, because the panel closes itself when its view is hidden.
  m_webView->Show();
  WebPageUI::Open(*m_webView, m_viewData->m_isOnTop);
}

bool WebViewWrapper::DisplayWebView() {
  if (!m_loaded || HasError() || !m_webView) return false;
  Show();
  return true;
}

bool WebViewWrapper::HideWebView() {
  if (m_webView) m_webView->Hide();
  return true;
}

bool WebViewWrapper::RemoveWebView() {
  m_waiting.Stop();  // no further events after the removal
  if (!m_webView) return true;
  m_webView->OnLoadBegin.Remove(this, &WebViewWrapper::LoadBeginHandler);
  m_webView->OnLoadComplete.Remove(this, &WebViewWrapper::LoadCompleteHandler);
  m_webView->OnShouldClose.Remove(this, &WebViewWrapper::WebViewShouldCloseHandler);
  m_webView->OnReceivedMessage.Remove(this, &WebViewWrapper::WebViewReceivedMessage);
  Destroy(&m_webView->Owner());
  return true;
}

bool WebViewWrapper::WebViewShouldCloseHandler(qorv::WebView* a_webView) {
  a_webView->Stop();
  // Without this, the routine could still raise OnLoadComplete for a page that the player has
  // closed.
  m_waiting.Stop();
  OnViewClosed.Raise(this);
  return true;
}

void WebViewWrapper::WebViewReceivedMessage(qorv::WebView* /*a_webView*/, const WebViewMessage& a_message) {
  OnReceivedMessage.Raise(this, a_message);
}

std::string WebViewWrapper::ToString() const {
  return Fill("WebViewWrapper - Data[{0}] ; Error[{1}] ; WebView[{2}] ; Initialized[{3}] ; Loading[{4}] ; Loaded[{5}]",
              m_viewData ? m_viewData->ToString() : "", m_errorString, m_webView ? m_webView->Owner().Name() : "",
              m_initialized, m_loading, m_loaded);
}

}  // namespace qorv
