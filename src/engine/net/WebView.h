// A web page on top of the game, for support, news and offers. On devices other than phones, this class only downloads
// the page, and WebPageUI displays it. Except for OnShouldClose, events are raised by OnFrame, never during the call
// that causes them.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/WebForm.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class WebRequest;

// The distance between the page and the edges of the screen, in pixels.
struct EdgeInsets {
  QORV_STRUCT(EdgeInsets)
  int32_t top = 0;
  int32_t left = 0;
  int32_t bottom = 0;
  int32_t right = 0;
  bool operator==(const EdgeInsets&) const = default;
};

// A link on the page that is handled by the game, such as "shop://open?sku=gold+1".
struct WebViewMessage {
  std::string rawMessage;
  std::string scheme;
  std::string path;
  std::map<std::string, std::string> args;  // unescaped
};

class WebView : public Component {
  QORV_TYPE(WebView, Component)
 public:
  WebView();
  ~WebView() override;

  EdgeInsets insets;
  bool showsSpinner = false;

  // Links with a registered scheme raise OnReceivedMessage instead of loading a page.
  void AddUrlScheme(std::string a_scheme);

  // Adds a form field for the following calls of Load, which then use POST.
  void AddPostData(std::string_view a_name, std::string_view a_value) { m_form.Add(a_name, a_value); }
  const std::string& PostData() const { return m_form.Body(); }  // URL-encoded
  void ClearPostData() { m_form = {}; }

  void Load(std::string a_url) { QueueLoad(std::move(a_url), m_form); }
  void Stop();  // cancels the current load; its events are not raised any more
  void Show() { m_visible = true; }
  void Hide() { m_visible = false; }
  bool Visible() const { return m_visible; }

  static void ClearCookies() {}  // no-op: cookies are stored only on phones
  void ClearCache() {}           // no-op: pages are cached only on phones
  std::string UserAgent() const;

  Event<WebView*, const std::string&> OnLoadBegin;           // URL
  Event<WebView*, bool, const std::string&> OnLoadComplete;  // success, error text
  Event<bool(WebView*)> OnShouldClose;                       // called by Close; returns false to keep the page open
  Event<WebView*, const WebViewMessage&> OnReceivedMessage;

  // The actions of the player.
  void FollowLink(std::string a_url);
  bool Close();  // returns false if OnShouldClose has kept the page open
  const std::string& PageText() const { return m_page; }

  void OnFrame() override;
  void OnDestroyed() override { Stop(); }

 private:
  bool IsMessage(std::string_view a_url) const;
  void QueueLoad(std::string a_url, WebForm a_form);
  void Begin();
  void Complete();

  std::vector<std::string> m_schemes;
  WebForm m_form;
  bool m_visible = false;
  std::string m_queuedUrl;  // URL to load in the next OnFrame, with m_queuedForm
  WebForm m_queuedForm;
  std::vector<std::string> m_messages;
  std::string m_url;  // URL of the current page
  Ref<WebRequest> m_request;
  std::string m_page;
};

}  // namespace qorv
