// The texts of the player's language, by section and key. A section is read from its file at the first look-up, or
// over some frames when somebody asks for it in time; a change of language forgets them all.
//
// The file "Strings/Section.txt" holds a key and its text on alternating lines; "\n" in a text is a line end. The last
// text ends with the file.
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
  // False when the key is there already: the first text stays.
  bool Add(std::string a_key, std::string a_text);

  void AddRef() { ++m_refCount; }
  bool RemoveRef() { return --m_refCount < 1; }  // whether nobody is left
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

  // "*Section_Key" for an unknown key, "**Section_Key" for a section without a file. Such a file is looked for again
  // only after Clear. What it gives holds until the next call.
  const std::string& GetString(const std::string& a_section, const std::string& a_key, bool& a_found);
  const std::string& GetString(const STKey& a_key, bool& a_found);
  const std::string& GetString(const STKey& a_key);

  // Fills the text's variable parts, and reads its mark-up also without any.
  std::string FormatString(const std::string& a_formatString, const MadlibBlockList& a_args);
  std::string FormatString(const std::string& a_formatString, const MadlibBlock& a_args);
  std::string GetStringWithFormat(const STKey& a_key, const MadlibBlockList& a_args);
  std::string GetStringWithFormat(const STKey& a_key, const MadlibBlock& a_args);

  // Each request holds the section until it is released, also one without a callback. Calls back at once when the
  // section is there.
  bool LoadStringSection(const std::string& a_sectionName, StringTableLoadedDelegate a_callback = nullptr);
  // False for a section that is not there. The last release drops it.
  bool ReleaseStringSection(const std::string& a_sectionName);

  std::vector<std::string> GetLoadedStrings() const;  // also sections without a file; sorted
  StringSection* GetSection(const std::string& a_sectionName) const;
  bool AddStringSection(Ref<StringSection> a_section);  // false when there is one, or its file was missing
  void RemovePending(const std::string& a_sectionName) { m_pendingLoads.erase(a_sectionName); }
  void Clear() { m_stringTable.clear(); }
  void DumpStringTable() const;  // to the log

  // Writes dashes, quotation marks and blanks of typesetting as those of a keyboard.
  static void ReplaceSpecialCharacters(std::string& a_text);

 private:
  void OnLocaleChanged() { Clear(); }
  void AddArguments(const MadlibBlock& a_block);

  std::unordered_map<std::string, Ref<StringSection>> m_stringTable;  // none: its file is missing
  std::unordered_map<std::string, Ref<StringParser>> m_pendingLoads;
  Grammar m_grammar;
  std::string m_missing;  // the answer for a text that was not found
};

}  // namespace qorv
