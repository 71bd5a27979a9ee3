#include "net/QVWWWSettings.h"

#include "foundation/patterns/Pattern.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Enum.h"

namespace qorv {

QORV_DESCRIBE(QVWWWSettings) {
  type.Implements<IMutableAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

void QVWWWSettings::Load() {
  auto found = ReadLines("QVWWW");
  if (!found) return;
  std::vector<std::string>& lines = *found;
  lines.resize(5);
  m_requestTimeout = lines[0];
  Enum<PreferredNetwork>::TryParse(lines[1], m_preferredNetwork);
  TryParse(lines[2], m_alwaysOffline);
  if (!TryParse(lines[3], m_queueDepth)) m_queueDepth = 20;
  TryParse(lines[4], m_queueHardLimited);
}

bool QVWWWSettings::IsValid() const {
  static const Pattern c_number(R"(^-?[0-9]*(?:\.[0-9]*)?$)");
  return c_number.IsIn(m_requestTimeout);
}

std::string QVWWWSettings::Item(const std::string& a_key) const {
  if (a_key == "Timeout") return m_requestTimeout;
  if (a_key == "Network") return Value(m_preferredNetwork).ToText();
  if (a_key == "QueueDepth") return qorv::ToText(m_queueDepth);
  if (a_key == "QueueHardLimited") return qorv::ToText(m_queueHardLimited);
  if (a_key == "AlwaysOffline") return qorv::ToText(m_alwaysOffline);
  return "";
}

void QVWWWSettings::SetItem(const std::string& a_key, const std::string& a_value) {
  if (a_key == "Timeout") m_requestTimeout = a_value;
  if (a_key == "Network") Enum<PreferredNetwork>::TryParse(a_value, m_preferredNetwork);
  if (a_key == "QueueDepth") TryParse(a_value, m_queueDepth);
  if (a_key == "QueueHardLimited") TryParse(a_value, m_queueHardLimited);
  if (a_key == "AlwaysOffline") TryParse(a_value, m_alwaysOffline);
  if (QVWWW::HasInstance()) QVWWW::Instance()->RefreshSettings();
}

}  // namespace qorv
