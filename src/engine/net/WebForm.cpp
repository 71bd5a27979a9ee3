#include "engine/net/WebForm.h"

#include "engine/net/Url.h"

namespace qorv {

void WebForm::Add(std::string_view a_name, std::string_view a_value) {
  if (!m_body.empty()) m_body += '&';
  m_body += EscapeUrl(a_name);
  m_body += '=';
  m_body += EscapeUrl(a_value);
}

}  // namespace qorv
