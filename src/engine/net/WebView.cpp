#include "engine/net/WebView.h"

#include <algorithm>
#include <utility>

#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "engine/net/WebRequest.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

// Splits "shop://open/item?sku=gold+1" into the scheme "shop", the path "open/item" and the arguments.
WebViewMessage ReadMessage(std::string a_url) {
  WebViewMessage message;
  std::string_view rest = a_url;
  size_t colon = rest.find(':');
  message.scheme = rest.substr(0, colon);
  rest.remove_prefix(colon + 1);
  if (rest.starts_with("//")) rest.remove_prefix(2);
  rest = rest.substr(0, rest.find('#'));
  size_t query = std::min(rest.find('?'), rest.size());
  message.path = rest.substr(0, query);
  rest.remove_prefix(query);
  while (!rest.empty()) {
    rest.remove_prefix(1);
    std::string_view pair = rest.substr(0, rest.find('&'));
    rest.remove_prefix(pair.size());
    size_t equals = std::min(pair.find('='), pair.size());
    std::string_view value = pair.substr(std::min(equals + 1, pair.size()));
    if (!pair.empty()) message.args[UnescapeUrl(pair.substr(0, equals))] = UnescapeUrl(value);
  }
  message.rawMessage = std::move(a_url);
  return message;
}

}  // namespace

QORV_DESCRIBE_STRUCT(EdgeInsets) {
  QORV_FIELDS(top, left, bottom, right);
}
QORV_DESCRIBE(WebView) {}

WebView::WebView() = default;
WebView::~WebView() = default;

void WebView::AddUrlScheme(std::string a_scheme) {
  m_schemes.push_back(std::move(a_scheme));
}

std::string WebView::UserAgent() const {
  return Device::Facts().engineName + " WebView/" + Device::Facts().engineVersion;
}

void WebView::QueueLoad(std::string a_url, WebForm a_form) {
  Stop();
  m_queuedUrl = std::move(a_url);
  m_queuedForm = std::move(a_form);
}

void WebView::Stop() {
  m_queuedUrl.clear();
  m_request = nullptr;
}

void WebView::FollowLink(std::string a_url) {
  if (IsMessage(a_url)) {
    m_messages.push_back(std::move(a_url));
  } else if (std::optional<Url> page = Url::Parse(m_url)) {
    std::optional<Url> target = page->Resolve(a_url);
    if (target && target->IsWeb()) QueueLoad(target->Text(), {});
  }
}

bool WebView::Close() {
  if (OnShouldClose.Has() && !OnShouldClose.Raise(this)) return false;
  Hide();
  return true;
}

void WebView::OnFrame() {
  // A handler may destroy this component or load another page.
  Ref<WebView> self = this;
  for (std::string& message : std::exchange(m_messages, {})) {
    if (self) OnReceivedMessage.Raise(this, ReadMessage(std::move(message)));
  }
  if (self && !m_queuedUrl.empty()) Begin();
  if (self && m_request && m_request->Done()) Complete();
}

bool WebView::IsMessage(std::string_view a_url) const {
  return std::any_of(m_schemes.begin(), m_schemes.end(), [&](const std::string& a_scheme) {
    return a_url.starts_with(a_scheme) && a_url.substr(a_scheme.size()).starts_with(':');
  });
}

void WebView::Begin() {
  m_url = std::exchange(m_queuedUrl, {});
  WebHeaders headers = {{"User-Agent", UserAgent()}};
  m_request = m_queuedForm.Body().empty() ? WebRequest::Get(m_url, headers)
                                          : WebRequest::Post(m_url, std::exchange(m_queuedForm, {}), headers);
  OnLoadBegin.Raise(this, m_url);
}

void WebView::Complete() {
  Ref<WebRequest> response = std::exchange(m_request, nullptr);
  m_page = response->Text();
  auto location = response->Headers().find("LOCATION");
  if (location != response->Headers().end() && IsMessage(location->second)) m_messages.push_back(location->second);
  // An error page of the server counts as loaded.
  bool fine = response->Error().empty() || !m_page.empty();
  OnLoadComplete.Raise(this, fine, fine ? "" : response->Error());
}

}  // namespace qorv
