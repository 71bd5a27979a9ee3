// A web page laid over the game: support, news, offers. Off the phone it fetches the page, keeps its text and shows
// nothing; a test is the player who follows its links and closes it. All events but OnShouldClose come in a later frame
// than the call that causes them.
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

// The free space between the page and the edges of the screen, in pixels.
struct EdgeInsets {
  QORV_STRUCT(EdgeInsets)
  int32_t top = 0;
  int32_t left = 0;
  int32_t bottom = 0;
  int32_t right = 0;
  bool operator==(const EdgeInsets&) const = default;
};

// A link of the page that is meant for the game: "shop://open?sku=gold+1".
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

  // Links of a registered scheme lead nowhere: they are reported as messages.
  void AddUrlScheme(std::string a_scheme);

  // Fields for the next page; with any the page is asked for by a form.
  void AddPostData(std::string_view a_name, std::string_view a_value) { m_form.Add(a_name, a_value); }
  const std::string& PostData() const { return m_form.Body(); }  // URL-encoded
  void ClearPostData() { m_form = {}; }

  void Load(std::string a_url) { Order(std::move(a_url), m_form); }
  void Stop();  // no more events of that load
  void Show() { m_visible = true; }
  void Hide() { m_visible = false; }
  bool Visible() const { return m_visible; }

  // Of all pages.
  static void ClearCookies() {}  // none are kept off the phone
  void ClearCache() {}           // nor are pages
  std::string UserAgent() const;

  Event<WebView*, const std::string&> OnLoadBegin;           // the address
  Event<WebView*, bool, const std::string&> OnLoadComplete;  // fine?, what went wrong
  Event<bool(WebView*)> OnShouldClose;                       // the player wants to close it: may it?
  Event<WebView*, const WebViewMessage&> OnReceivedMessage;

  // The player's side.
  void FollowLink(std::string a_url);
  bool Close();  // false when the game keeps it open
  const std::string& PageText() const { return m_page; }

  void OnFrame() override;
  void OnDestroyed() override { Stop(); }

 private:
  bool IsMessage(std::string_view a_url) const;
  void Order(std::string a_url, WebForm a_form);
  void Begin();
  void Complete();

  std::vector<std::string> m_schemes;
  WebForm m_form;
  bool m_visible = false;
  std::string m_ordered;  // the address to load from the next frame on, with these fields
  WebForm m_orderedForm;
  std::vector<std::string> m_messages;
  std::string m_url;  // of the page
  Ref<WebRequest> m_request;
  std::string m_page;
};

}  // namespace qorv
