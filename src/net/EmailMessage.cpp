#include "net/EmailMessage.h"

#include <fmt/format.h>

#include "engine/device/Device.h"
#include "engine/net/Url.h"

namespace qorv {

static std::string EscapeEmailText(const std::string& a_text) {
  std::string text;
  for (const char c : EscapeUrl(a_text)) text += c == '+' ? std::string("%20") : std::string(1, c);
  return text;
}

void EmailMessage::Send(const std::vector<std::string>& a_recipients) const {
  Device::OpenLink(fmt::format("mailto:{}?subject={}&body={}", fmt::join(a_recipients, ";"), EscapeEmailText(m_subject),
                               EscapeEmailText(m_body)));
}

}  // namespace qorv
