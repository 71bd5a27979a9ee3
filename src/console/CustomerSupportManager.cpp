/*
 * Takes a support page from request to removal and reports the end through OnClose and OnError.
 * CreateSupportTicket builds the request, subscribes three handlers to the page and starts
 * loading. OnWebViewLoadComplete then displays the page or, on failure, goes through
 * CleanupWebView and ShowError. m_isOpen covers the time from the start of loading to the cleanup
 * and blocks a second ticket.
 */
#include "console/CustomerSupportManager.h"

#include <utility>

#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/web/WebViewWrapper.h"

namespace qorv {

QORV_DESCRIBE(CustomerSupportManager) {
  type.Implements<ICustomerSupportManager>();
}

LogSubSystem& CustomerSupportManager::SubSys = LogSubSystem::Create("CustomerSupportManager", LogLevel::All);

// Adds to the events, so callbacks set earlier stay registered. An empty function is skipped.
void CustomerSupportManager::SetCallbacks(std::function<void()> a_OnError,
                                          std::function<void(bool a_withError)> a_OnClose) {
  if (a_OnError) OnError.Add(nullptr, std::move(a_OnError));
  if (a_OnClose) OnClose.Add(nullptr, std::move(a_OnClose));
}

bool CustomerSupportManager::CreateSupportTicket() {
  if (m_isOpen) return false;
  const auto data = New<WebViewWrapper::WebViewData>();
  data->m_url = ClientConfig::Get().Get("SupportTicketURL");
  data->AddDefaultPostData();
  data->AddPostData({"supportId", Preferences::Get("SupportID", "")});
  // Banned players, and those whose town cannot be loaded, open the page from a message box, which stays open.
  data->m_isOnTop = UIManager::HasInstance() && UIManager::Instance()->IsOpen(MessageBox::TID());
  // Nothing has been subscribed or marked as open yet, so invalid data ends here without any
  // event.
  if (!data->Validate()) return false;

  const auto page = New<WebViewWrapper>();
  page->OnLoadBegin.Add(this, &CustomerSupportManager::OnWebViewLoadBegin);
  page->OnLoadComplete.Add(this, &CustomerSupportManager::OnWebViewLoadComplete);
  page->OnViewClosed.Add(this, &CustomerSupportManager::OnWebViewClosed);
  // Set before loading starts, so that a nested call during InitWebView or LoadWebView is turned
  // away. The result of LoadWebView then decides.
  m_isOpen = true;
  page->InitWebView(data);
  m_isOpen = page->LoadWebView();
  return m_isOpen;
}

void CustomerSupportManager::OpenFAQ() {
  const std::string address = ClientConfig::Get().Get("FAQURL");
  if (!address.empty()) Device::OpenLink(address);
}

void CustomerSupportManager::ShowError() {
  OnError.Raise();
  m_isOpen = false;
}

void CustomerSupportManager::OnWebViewLoadBegin(WebViewWrapper* a_webView) {
  a_webView->WebView()->ClearCache();
}

void CustomerSupportManager::OnWebViewLoadComplete(WebViewWrapper* a_webView) {
  if (!a_webView->HasError() && a_webView->DisplayWebView()) return;
  CleanupWebView(a_webView);
  ShowError();
}

// Clears m_isOpen before OnClose is raised, so that listeners already see the ticket as closed.
// The handlers are removed before RemoveWebView, so removing the view cannot lead back here
// through OnViewClosed.
void CustomerSupportManager::CleanupWebView(WebViewWrapper* a_webView) {
  m_isOpen = false;
  a_webView->OnLoadBegin.Remove(this, &CustomerSupportManager::OnWebViewLoadBegin);
  a_webView->OnLoadComplete.Remove(this, &CustomerSupportManager::OnWebViewLoadComplete);
  a_webView->OnViewClosed.Remove(this, &CustomerSupportManager::OnWebViewClosed);
  a_webView->RemoveWebView();
  OnClose.Raise(a_webView->HasError());
}

}  // namespace qorv
