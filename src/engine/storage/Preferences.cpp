#include "engine/storage/Preferences.h"

#include <charconv>
#include <map>
#include <optional>
#include <variant>

#include "engine/frame/MainThread.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"

namespace qorv {
namespace {

LogSubSystem& PreferencesLog() {
  static LogSubSystem& channel = LogSubSystem::Create("Preferences", LogLevel::All);
  return channel;
}

using Entry = std::variant<std::string, int32_t, float>;

// File format: the number of entries, then one line per entry with kind (t: text, i: integer, f: float), key and value,
// separated by tabs. Line breaks, tabs and backslashes are escaped.
constexpr std::string_view c_head = "preferences ";
constexpr std::string_view c_kinds = "tif";

void AppendEscaped(std::string& a_line, std::string_view a_text) {
  for (char c : a_text) {
    switch (c) {
      case '\\':
        a_line += "\\\\";
        break;
      case '\t':
        a_line += "\\t";
        break;
      case '\n':
        a_line += "\\n";
        break;
      case '\r':
        a_line += "\\r";
        break;
      default:
        a_line += c;
    }
  }
}

std::string Unescape(std::string_view a_text) {
  std::string text;
  for (size_t i = 0; i < a_text.size(); ++i) {
    char c = a_text[i];
    if (c == '\\' && ++i < a_text.size()) {
      c = a_text[i] == 't' ? '\t' : a_text[i] == 'n' ? '\n' : a_text[i] == 'r' ? '\r' : a_text[i];
    }
    text += c;
  }
  return text;
}

template <class T>
std::optional<T> ParseNumber(std::string_view a_text) {
  T number{};
  auto [end, error] = std::from_chars(a_text.data(), a_text.data() + a_text.size(), number);
  if (error != std::errc() || end != a_text.data() + a_text.size()) return std::nullopt;
  return number;
}

std::string ToLine(const std::string& a_key, const Entry& a_entry) {
  std::string line(1, c_kinds[a_entry.index()]);
  line += '\t';
  AppendEscaped(line, a_key);
  line += '\t';
  if (const std::string* text = std::get_if<std::string>(&a_entry)) {
    AppendEscaped(line, *text);
  } else {
    char digits[32];
    char* end = a_entry.index() == 1 ? std::to_chars(digits, std::end(digits), std::get<int32_t>(a_entry)).ptr
                                     : std::to_chars(digits, std::end(digits), std::get<float>(a_entry)).ptr;
    line.append(digits, end);
  }
  return line += '\n';
}

class Store {
 public:
  Store() : m_path(Folders::Files() + "/Preferences") {
    const bool isThere = Files::Exists(m_path);
    if (isThere && Read(m_path)) return;
    if (isThere) {
      log::Final(PreferencesLog().Error() + "The stored preferences are unreadable; kept as " + m_path + ".unreadable");
      ::rename(m_path.c_str(), (m_path + ".unreadable").c_str());
    }
    m_changed = Read(Copy());
    Save();  // restores the main file, which is read first at the next start
  }

  const Entry* Find(std::string_view a_key) const {
    auto found = m_entries.find(a_key);
    return found == m_entries.end() ? nullptr : &found->second;
  }

  template <class T>
  const T* Find(std::string_view a_key) const {
    return std::get_if<T>(Find(a_key));
  }

  void Set(std::string_view a_key, Entry a_entry) {
    auto found = m_entries.find(a_key);
    if (found == m_entries.end()) {
      m_entries.emplace(a_key, std::move(a_entry));
    } else if (found->second != a_entry) {
      found->second = std::move(a_entry);
    } else {
      return;
    }
    m_changed = true;
  }

  void Delete(std::string_view a_key) {
    auto found = m_entries.find(a_key);
    if (found == m_entries.end()) return;
    m_entries.erase(found);
    m_changed = true;
  }

  bool Save() {
    if (!m_changed) return true;
    std::string text = std::string(c_head) + std::to_string(m_entries.size()) + '\n';
    for (const auto& [key, entry] : m_entries) text += ToLine(key, entry);
    try {
      Files::Replace(m_path, text);
      Files::Replace(Copy(), text);
    } catch (const FileError& error) {
      log::Final(PreferencesLog().Error() + "Preferences not saved: " + error.what());
      return false;
    }
    m_changed = false;
    return true;
  }

 private:
  // A backup, since the preferences contain the device id, which identifies the player.
  std::string Copy() const { return m_path + ".copy"; }

  // Reads either the complete file or nothing.
  bool Read(const std::string& a_path) {
    try {
      if (Files::Exists(a_path) && ReadLines(Files::ReadLines(a_path))) return true;
    } catch (const FileError&) {
    }
    m_entries.clear();
    return false;
  }
  // Returns false if a line is invalid.
  bool ReadLines(const std::vector<std::string>& a_lines) {
    if (a_lines.empty() || !a_lines[0].starts_with(c_head)) return false;
    if (ParseNumber<size_t>(std::string_view(a_lines[0]).substr(c_head.size())) != a_lines.size() - 1) return false;
    for (size_t i = 1; i < a_lines.size(); ++i) {
      std::string_view line = a_lines[i];
      size_t tab = line.find('\t', 2);
      if (tab == std::string_view::npos || line[1] != '\t') return false;
      std::string_view value = line.substr(tab + 1);
      std::optional<Entry> entry;
      if (line[0] == 't') entry = Unescape(value);
      if (line[0] == 'i') entry = ParseNumber<int32_t>(value);
      if (line[0] == 'f') entry = ParseNumber<float>(value);
      if (!entry) return false;
      m_entries.emplace(Unescape(line.substr(2, tab - 2)), std::move(*entry));
    }
    return true;
  }

  std::string m_path;
  std::map<std::string, Entry, std::less<>> m_entries;
  bool m_changed = false;
};

Store& TheStore() {
  MainThread::AssertCurrent();
  static Store store;
  return store;
}

}  // namespace

bool Preferences::Has(std::string_view a_key) {
  return TheStore().Find(a_key) != nullptr;
}

std::string Preferences::Get(std::string_view a_key, std::string_view a_default) {
  const std::string* value = TheStore().Find<std::string>(a_key);
  return value ? *value : std::string(a_default);
}
int32_t Preferences::Get(std::string_view a_key, int32_t a_default) {
  const int32_t* value = TheStore().Find<int32_t>(a_key);
  return value ? *value : a_default;
}
float Preferences::Get(std::string_view a_key, float a_default) {
  const float* value = TheStore().Find<float>(a_key);
  return value ? *value : a_default;
}

void Preferences::Set(std::string_view a_key, std::string_view a_value) {
  TheStore().Set(a_key, std::string(a_value));
}
void Preferences::Set(std::string_view a_key, int32_t a_value) {
  TheStore().Set(a_key, a_value);
}
void Preferences::Set(std::string_view a_key, float a_value) {
  TheStore().Set(a_key, a_value);
}
void Preferences::Delete(std::string_view a_key) {
  TheStore().Delete(a_key);
}
bool Preferences::Save() {
  return TheStore().Save();
}

}  // namespace qorv
