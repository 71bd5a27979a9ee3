// Opens the pages of customer support: the FAQ in the device's browser, and the form for a support ticket inside the
// game.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class LogSubSystem;
class WebViewWrapper;

class CustomerSupportManager final : public MonoSingleton<CustomerSupportManager>, public ICustomerSupportManager {
  QORV_TYPE(CustomerSupportManager, MonoSingleton<CustomerSupportManager>)
 public:
  static LogSubSystem& SubSys;

  bool DestroyGameObjectOnQuit() const override { return true; }

  // If a page cannot be loaded, OnClose is raised first, then OnError.
  Event<> OnError;
  Event<bool> OnClose;  // true: because of an error

  // Only one ticket can be open at a time. The page becomes visible when it has been loaded.
  bool CreateSupportTicket() override;
  void SetCallbacks(std::function<void()> a_OnError, std::function<void(bool a_withError)> a_OnClose) override;
  void OpenFAQ();
  bool IsOpen() const { return m_isOpen; }
  void ShowError();

 private:
  void OnWebViewLoadBegin(WebViewWrapper* a_webView);
  void OnWebViewLoadComplete(WebViewWrapper* a_webView);
  void OnWebViewClosed(WebViewWrapper* a_webView) { CleanupWebView(a_webView); }
  void CleanupWebView(WebViewWrapper* a_webView);

  bool m_isOpen = false;
};

}  // namespace qorv
