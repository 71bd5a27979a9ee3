// The document in which writers keep all texts: sections of keyed texts, each with the hash and the time of its last
// change, so that a text that was changed by hand is noticed. Document, sections and keys carry values of the fields
// that the document declares. Items are valid as long as their document.
#pragma once

#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class LocalizationText;
class LocDoc;
class LocDocSection;

struct LocDocException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Where a field may have a value: a set of bits.
enum FieldLevel : int32_t { Unused = 0, Document = 1, Section = 2, Key = 4 };

// Named items in the order of their adding, and sorted as people read them.
template <class T>
class LocDocCollection {
 public:
  explicit LocDocCollection(LocDoc* a_doc);

  LocDoc& Doc() const { return *m_doc; }
  // Gives the item that is kept: the one that was there first.
  T* Add(Ref<T> a_item);
  bool Remove(const std::string& a_name);
  T* operator[](const std::string& a_name) const;
  size_t Count() const { return m_items.size(); }
  const std::vector<Ref<T>>& Items() const { return m_items; }
  const std::vector<Ref<T>>& SortedItems() const;
  std::vector<std::string> SortedNames() const;

 private:
  LocDoc* m_doc;
  std::vector<Ref<T>> m_items;
  std::map<std::string, T*> m_byName;
  mutable std::vector<Ref<T>> m_sorted;  // empty: to be made
};

class LocDocField final : public Object {
 public:
  explicit LocDocField(std::string a_name);
  static bool ValidateName(std::string_view a_name);  // without white space
  const std::string& Name() const { return m_name; }

  std::string ToolTip;
  int32_t Level = FieldLevel::Unused;
  bool Required = false;
  bool IsToggle = false;

 private:
  const std::string m_name;
};
using LocDocFieldCollection = LocDocCollection<LocDocField>;

class LocDocAttribute final : public Object {
 public:
  LocDocAttribute(Ref<LocDocField> a_field, std::string_view a_value);
  const std::string& Name() const { return m_field->Name(); }
  const std::string& Value() const { return m_value; }
  void SetValue(std::string_view a_value);  // "\n" in two characters becomes a line end
  std::string UnwrappedValue() const;       // and back
  bool ToBool() const;                      // throws for a field that is no toggle

 private:
  Ref<LocDocField> m_field;
  std::string m_value;
};

class LocDocAttributeCollection : public LocDocCollection<LocDocAttribute> {
 public:
  using LocDocCollection::LocDocCollection;
  std::string TryGetValue(const std::string& a_name) const;  // or an empty text
  // An empty value removes it. None without such a field.
  LocDocAttribute* SetValue(const std::string& a_name, std::string_view a_value);
};

class LocDocKey final : public Object {
 public:
  LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_hashCode, DateTime a_update,
            std::string a_text);
  LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_text);  // changed now

  static bool ValidateName(std::string_view a_name);
  static std::string CalcHashCode(std::string_view a_value);

  const std::string& Name() const { return m_name; }
  const std::string& HashCode() const { return m_hashCode; }
  const DateTime& Update() const { return m_update; }
  const std::string& Text() const { return m_text; }
  void SetText(std::string a_text);
  void AppendText(std::string_view a_text) { m_text.append("\n").append(a_text); }
  void Reload(const LocDocKey& a_other);
  bool IsOutOfDate() const { return m_hashCode != CalcHashCode(m_text); }
  std::string ToFormattedString() const;

  LocDocAttributeCollection Attributes;

 private:
  const std::string m_name;
  std::string m_hashCode;
  DateTime m_update;
  std::string m_text;
};
using LocDocKeyCollection = LocDocCollection<LocDocKey>;

class LocDocSection final : public Object {
 public:
  LocDocSection(LocDoc* a_doc, std::string a_name);
  static bool ValidateName(std::string_view a_name);
  const std::string& Name() const { return m_name; }

  LocDocAttributeCollection Attributes;
  LocDocKeyCollection Keys;

 private:
  const std::string m_name;
};
using LocDocSectionCollection = LocDocCollection<LocDocSection>;

class LocDoc final : public Object {
 public:
  LocDoc() : Fields(this), Sections(this), Attributes(this) {}

  // Throws for a text that is no such document; none when a line of it cannot be read.
  static Ref<LocDoc> Load(std::string_view a_contents);
  // An empty one with the same fields.
  static Ref<LocDoc> CreateFromLayout(const LocDoc* a_source);
  void Save(const std::string& a_path);
  std::string Save();  // the content of the file

  std::optional<std::string> GetText(const std::string& a_section, const std::string& a_key) const;
  LocDocKey* GetEntry(const std::string& a_section, const std::string& a_key) const;
  // An empty text removes the key, and with the last key the section.
  void SetText(const std::string& a_section, const std::string& a_key, std::string a_value);

  // Makes this document equal to the other; items that both have stay the same objects.
  void Reload(const LocDoc* a_source);

  void AddDefaultFields();
  int32_t GetStringCount() const;
  int32_t GetWordCount() const;
  static bool IsWord(std::string a_piece);
  std::vector<Ref<LocalizationText>> GetUnapprovedStrings() const;
  std::map<std::string, std::map<std::string, std::string>> ToNameDictionary() const;

  LocDocFieldCollection Fields;
  LocDocSectionCollection Sections;
  LocDocAttributeCollection Attributes;
  bool IsDirty = false;
};

}  // namespace qorv
