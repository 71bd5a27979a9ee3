// The pages on which the player finds help: questions and answers in the device's browser, a ticket inside the game.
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

  // A page that fails closes first, with an error, and then tells that.
  Event<> OnError;
  Event<bool> OnClose;  // with an error

  // One at a time. It is seen once it has been loaded.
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
