#include "localisation/StringTable.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/logging/Logger.h"
#include "foundation/text/String_Extension.h"
#include "localisation/MadlibBlock.h"
#include "localisation/QVLocale.h"
#include "localisation/STKey.h"
#include "platform/tasks/Runnable.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

QORV_DESCRIBE(StringTable) {}

LogSubSystem& StringTable::SubSys = LogSubSystem::Create("StringTable", LogLevel::All);

namespace {

void ReplaceAll(std::string& a_text, std::string_view a_old, std::string_view a_new) {
  for (size_t at = 0; (at = a_text.find(a_old, at)) != a_text.npos; at += a_new.size()) {
    a_text.replace(at, a_old.size(), a_new);
  }
}

std::string WithoutReturns(std::string_view a_line) {
  const size_t first = a_line.find_first_not_of('\r');
  if (first == a_line.npos) return "";
  return std::string(a_line.substr(first, a_line.find_last_not_of('\r') - first + 1));
}

std::optional<std::string> ReadFile(const std::string& a_sectionName) {
  return AssetPort::Get().LoadText(std::string(StringTable::STRING_DIRECTORY) + "/" + a_sectionName +
                                   StringTable::STRING_FILE_EXTENSION);
}

Ref<StringSection> ReadSection(const std::string& a_name, std::string_view a_text) {
  constexpr std::string_view byteOrderMark = "\uFEFF";
  if (a_text.starts_with(byteOrderMark)) a_text.remove_prefix(byteOrderMark.size());
  const auto section = New<StringSection>(a_name);
  const std::vector<std::string_view> lines = String_Extension::Split(a_text, "\n");
  for (size_t i = 0; i + 1 < lines.size(); i += 2) {
    std::string key = WithoutReturns(lines[i]);
    std::string text = WithoutReturns(lines[i + 1]);
    ReplaceAll(text, "\\n", "\n");
    ReplaceAll(text, "\\r", "\r");
    if (!section->Add(key, std::move(text))) {
      log::Final(StringTable::SubSys.Warning() + "Section " + a_name + " has the key \"" + key + "\" twice.");
    }
  }
  const bool isCutOff = lines.size() % 2 == 1 && !WithoutReturns(lines.back()).empty();
  if (isCutOff) {
    log::Final(StringTable::SubSys.Warning() + "Section " + a_name + " ends with a key without a text: \"" +
               WithoutReturns(lines.back()) + "\".");
  }
  return section;
}

}  // namespace

const std::string* StringSection::Find(const std::string& a_key) const {
  const auto found = m_sectionStrings.find(a_key);
  return found == m_sectionStrings.end() ? nullptr : &found->second;
}

bool StringSection::Add(std::string a_key, std::string a_text) {
  return m_sectionStrings.try_emplace(std::move(a_key), std::move(a_text)).second;
}

// Loads a section and calls the callbacks that wait for it.
class StringParser final : public Object {
 public:
  explicit StringParser(std::string a_sectionName) : m_sectionName(std::move(a_sectionName)) {}

  void Load() { OnStringsLoaded(ReadFile(m_sectionName)); }
  void AddPending(StringTable::StringTableLoadedDelegate a_callback) { m_callbacks.push_back(std::move(a_callback)); }

  // Reads the file in a single step, so that its texts are always in the current language.
  static Routine StartAsyncLoad(Ref<StringParser> a_self) {
    co_await NextFrame();
    a_self->Load();
  }

 private:
  void OnStringsLoaded(const std::optional<std::string>& a_text) {
    StringTable* table = StringTable::Instance();
    if (!table) return;
    if (a_text && !table->GetSection(m_sectionName)) table->AddStringSection(ReadSection(m_sectionName, *a_text));
    const Ref<StringSection> section = table->GetSection(m_sectionName);
    for (size_t i = 0; i < m_callbacks.size(); ++i) {
      // Copied, because the callback may add others.
      const StringTable::StringTableLoadedDelegate callback = m_callbacks[i];
      if (callback) callback(m_sectionName, static_cast<bool>(section));
      if (section) section->AddRef();
    }
    table->RemovePending(m_sectionName);
  }

  std::vector<StringTable::StringTableLoadedDelegate> m_callbacks;
  const std::string m_sectionName;
};

void StringTable::OnCreateInstance() {
  QVLocale::OnTextsChanged.Add(this, &StringTable::OnLocaleChanged);
}

const std::string& StringTable::GetString(const std::string& a_section, const std::string& a_key, bool& a_found) {
  auto entry = m_stringTable.find(a_section);
  if (entry == m_stringTable.end()) {
    New<StringParser>(a_section)->Load();
    entry = m_stringTable.try_emplace(a_section).first;
  }
  const StringSection* section = entry->second.Get();
  const std::string* text = section ? section->Find(a_key) : nullptr;
  a_found = text != nullptr;
  if (text) return *text;
  return m_missing = (section ? "*" : "**") + a_section + STKey::SECTION_SPLIT + a_key;
}

const std::string& StringTable::GetString(const STKey& a_key, bool& a_found) {
  return GetString(a_key.Section(), a_key.Key(), a_found);
}

const std::string& StringTable::GetString(const STKey& a_key) {
  bool isFound;
  return GetString(a_key, isFound);
}

void StringTable::AddArguments(const MadlibBlock& a_block) {
  for (const Ref<MadlibArg>& argument : a_block.ArgumentList()) m_grammar.AddMadlibArg(a_block.GetToken(), *argument);
}

std::string StringTable::FormatString(const std::string& a_formatString, const MadlibBlockList& a_args) {
  m_grammar.ClearParams();
  for (const Ref<MadlibBlock>& block : a_args) AddArguments(*block);
  return m_grammar.Parse(a_formatString);
}

std::string StringTable::FormatString(const std::string& a_formatString, const MadlibBlock& a_args) {
  m_grammar.ClearParams();
  AddArguments(a_args);
  return m_grammar.Parse(a_formatString);
}

std::string StringTable::GetStringWithFormat(const STKey& a_key, const MadlibBlockList& a_args) {
  return FormatString(std::string(GetString(a_key)), a_args);
}

std::string StringTable::GetStringWithFormat(const STKey& a_key, const MadlibBlock& a_args) {
  return FormatString(std::string(GetString(a_key)), a_args);
}

bool StringTable::LoadStringSection(const std::string& a_sectionName, StringTableLoadedDelegate a_callback) {
  const auto pending = m_pendingLoads.find(a_sectionName);
  if (pending != m_pendingLoads.end()) {
    pending->second->AddPending(std::move(a_callback));
  } else if (const Ref<StringSection> section = GetSection(a_sectionName)) {
    section->AddRef();
    if (a_callback) a_callback(a_sectionName, true);
  } else {
    const auto parser = New<StringParser>(a_sectionName);
    parser->AddPending(std::move(a_callback));
    m_pendingLoads[a_sectionName] = parser;
    Runnable::Run(StringParser::StartAsyncLoad(parser), "StringTableLoad");
  }
  return true;
}

bool StringTable::ReleaseStringSection(const std::string& a_sectionName) {
  const auto found = m_stringTable.find(a_sectionName);
  if (found == m_stringTable.end()) return false;
  if (!found->second || found->second->RemoveRef()) m_stringTable.erase(found);
  return true;
}

std::vector<std::string> StringTable::GetLoadedStrings() const {
  std::vector<std::string> names;
  for (const auto& [name, section] : m_stringTable) names.push_back(name);
  std::ranges::sort(names);
  return names;
}

StringSection* StringTable::GetSection(const std::string& a_sectionName) const {
  return FindIn(m_stringTable, a_sectionName);
}

bool StringTable::AddStringSection(Ref<StringSection> a_section) {
  const std::string name = a_section->Name();
  return m_stringTable.try_emplace(name, std::move(a_section)).second;
}

void StringTable::DumpStringTable() const {
  for (const std::string& name : GetLoadedStrings()) {
    const StringSection* section = GetSection(name);
    log::Final(SubSys.DebugLow() + name + (section ? "" : " is missing"));
    if (!section) continue;
    for (const auto& [key, text] : section->Dict()) log::Final(SubSys.DebugLow() + "  " + key + " = " + text);
  }
}

void StringTable::ReplaceSpecialCharacters(std::string& a_text) {
  static constexpr std::string_view replaced[][2] = {
      {"\u2013", "-"}, {"\u2014", "-"},  {"\u2015", "-"},  {"\u2017", "_"},  {"\u2018", "'"},  {"\u2019", "'"},
      {"\u201A", ","}, {"\u201B", "'"},  {"\u201C", "\""}, {"\u201D", "\""}, {"\u201E", "\""}, {"\u2026", "..."},
      {"\u2032", "'"}, {"\u2033", "\""}, {"\uFFFD", " "},  {"\u00A0", " "},
  };
  for (const auto& [special, plain] : replaced) ReplaceAll(a_text, special, plain);
}

}  // namespace qorv
