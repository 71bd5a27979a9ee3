// The texts in the player's language, by section and key. A section is loaded at the first lookup, or in advance by
// LoadStringSection. A change of the language discards all sections.
//
// The file "Strings/Section.txt" contains keys and texts on alternating lines. "\n" in a text is a line break.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "localisation/Grammar.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;
class MadlibBlock;
class MadlibBlockList;
class STKey;
class StringParser;

class StringSection final : public Object {
 public:
  explicit StringSection(std::string a_name) : m_name(std::move(a_name)) {}

  const std::string& Name() const { return m_name; }
  const std::unordered_map<std::string, std::string>& Dict() const { return m_sectionStrings; }
  const std::string* Find(const std::string& a_key) const;
  // Returns false and keeps the existing text if the key already exists.
  bool Add(std::string a_key, std::string a_text);

  void AddRef() { ++m_refCount; }
  bool RemoveRef() { return --m_refCount < 1; }  // returns true if there are no references left
  int32_t Count() const { return m_refCount; }

 private:
  std::unordered_map<std::string, std::string> m_sectionStrings;
  std::string m_name;
  int32_t m_refCount = 0;
};

class StringTable : public Singleton<StringTable> {
  QORV_TYPE(StringTable, Singleton<StringTable>)
 public:
  using StringTableLoadedDelegate = std::function<void(const std::string& a_sectionName, bool a_isLoaded)>;
  static constexpr const char* STRING_DIRECTORY = "Strings";
  static constexpr const char* STRING_FILE_EXTENSION = ".txt";
  static LogSubSystem& SubSys;

  StringTable() = default;
  void OnCreateInstance() override;

  // Returns "*Section_Key" for an unknown key, and "**Section_Key" if the section has no file. A missing file is not
  // looked for again until Clear(). The returned reference is valid until the next call.
  const std::string& GetString(const std::string& a_section, const std::string& a_key, bool& a_found);
  const std::string& GetString(const STKey& a_key, bool& a_found);
  const std::string& GetString(const STKey& a_key);

  // Evaluates the mark-up of the text and inserts the arguments. a_args may be empty.
  std::string FormatString(const std::string& a_formatString, const MadlibBlockList& a_args);
  std::string FormatString(const std::string& a_formatString, const MadlibBlock& a_args);
  std::string GetStringWithFormat(const STKey& a_key, const MadlibBlockList& a_args);
  std::string GetStringWithFormat(const STKey& a_key, const MadlibBlock& a_args);

  // Loads a section asynchronously. Each call must be followed by a call of ReleaseStringSection, even without a
  // callback. If the section is already loaded, a_callback is called immediately.
  bool LoadStringSection(const std::string& a_sectionName, StringTableLoadedDelegate a_callback = nullptr);
  // Returns false if the section is not loaded. The last release unloads it.
  bool ReleaseStringSection(const std::string& a_sectionName);

  std::vector<std::string> GetLoadedStrings() const;  // sorted; includes sections without a file
  StringSection* GetSection(const std::string& a_sectionName) const;
  // Returns false if the section exists, or if its file was missing.
  bool AddStringSection(Ref<StringSection> a_section);
  void RemovePending(const std::string& a_sectionName) { m_pendingLoads.erase(a_sectionName); }
  void Clear() { m_stringTable.clear(); }
  void DumpStringTable() const;  // writes all texts to the log

  // Replaces typographic dashes, quotation marks and spaces by ASCII characters.
  static void ReplaceSpecialCharacters(std::string& a_text);

 private:
  void OnLocaleChanged() { Clear(); }
  void AddArguments(const MadlibBlock& a_block);

  std::unordered_map<std::string, Ref<StringSection>> m_stringTable;  // null if the file is missing
  std::unordered_map<std::string, Ref<StringParser>> m_pendingLoads;
  Grammar m_grammar;
  std::string m_missing;  // the result of GetString for a text that was not found
};

}  // namespace qorv
