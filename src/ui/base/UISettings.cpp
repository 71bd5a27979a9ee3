#include "ui/base/UISettings.h"

#include <fmt/format.h>

#include "foundation/text/Letters.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {

QORV_DESCRIBE(UISettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

namespace {

const std::string c_modal = "LoadingOverlayModalTID";
const std::string c_nonModal = "LoadingOverlayNonModalTID";
const std::string c_messageBox = "MessageBoxTID";

int32_t ParseNumber(const std::vector<std::string>& a_lines, size_t a_line) {
  int32_t number = 0;
  if (a_line >= a_lines.size() || !TryParse(Trim(a_lines[a_line]), number)) {
    throw FormatError(fmt::format("Line {} of the UI settings is not a number.", a_line + 1));
  }
  return number;
}

}  // namespace

int32_t UISettings::ReadTID(const char* a_name) {
  int32_t tid = 0;
  TryParse(SettingsPort::Item(Prefix() + "." + a_name), tid);
  return tid;
}

void UISettings::Load() {
  if (const auto lines = ReadLines(SETTINGS_FILE)) {
    const auto count = static_cast<size_t>(std::max(ParseNumber(*lines, 0), 0));
    ReadProperties(*lines, 1, count);
    ReadTIDs(*lines, 1 + count);
  } else {
    if (const auto properties = ReadLines("UISettings")) ReadProperties(*properties, 0, 2);
    if (const auto tids = ReadLines("UI")) ReadTIDs(*tids, 0);
  }
  m_isValid = true;
}

void UISettings::ReadProperties(const Lines& a_lines, size_t a_first, size_t a_count) {
  for (size_t i = a_first; i < std::min(a_first + a_count, a_lines.size()); ++i) {
    const std::string_view line = a_lines[i];
    if (line.empty()) continue;
    const size_t split = std::min(line.find('='), line.size());
    std::string_view key = Trim(line.substr(0, split));
    if (key.starts_with(Prefix())) key.remove_prefix(std::min(Prefix().size() + 1, key.size()));
    m_defaults[std::string(key)] = split == line.size() ? "" : std::string(Trim(line.substr(split + 1)));
  }
}

void UISettings::ReadTIDs(const Lines& a_lines, size_t a_first) {
  m_loadingOverlayModalTID = ParseNumber(a_lines, a_first);
  m_loadingOverlayNonModalTID = ParseNumber(a_lines, a_first + 1);
  m_messageBoxTID = ParseNumber(a_lines, a_first + 2);
  m_loadingScreenTIDs.clear();
  if (a_first + 3 >= a_lines.size()) return;
  for (const std::string_view item : String_Extension::Split(std::string_view(a_lines[a_first + 3]), ",")) {
    if (Trim(item).empty()) continue;
    const int32_t tid = ParseNumber({std::string(item)}, 0);
    if (tid != 0) m_loadingScreenTIDs.push_back(tid);
  }
}

std::string UISettings::Item(const std::string& a_key) const {
  if (a_key == c_modal) return qorv::ToText(m_loadingOverlayModalTID);
  if (a_key == c_nonModal) return qorv::ToText(m_loadingOverlayNonModalTID);
  if (a_key == c_messageBox) return qorv::ToText(m_messageBoxTID);
  const auto found = m_defaults.find(a_key);
  return found == m_defaults.end() ? "" : found->second;
}

void UISettings::PopulateDictionary(std::map<std::string, std::string>& a_map) {
  const std::string prefix = Prefix() + ".";
  for (const auto& [key, value] : m_defaults) a_map[prefix + key] = value;
  for (const std::string& key : {c_modal, c_nonModal, c_messageBox}) a_map[prefix + key] = Item(key);
}

}  // namespace qorv
