// The document with all texts: sections contain texts by key, each with a hash and the time of its last change. The
// hash reveals texts that were edited by hand. The document declares fields, for which itself, its sections and its
// keys can have values. All items are valid as long as their document exists.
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

// The levels at which a field can have a value (bit mask).
enum FieldLevel : int32_t { Unused = 0, Document = 1, Section = 2, Key = 4 };

// Named items in the order in which they were added, or sorted naturally.
template <class T>
class LocDocCollection {
 public:
  explicit LocDocCollection(LocDoc* a_doc);

  LocDoc& Doc() const { return *m_doc; }
  // If there is already an item with this name, keeps and returns that one.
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
  mutable std::vector<Ref<T>> m_sorted;  // empty: must be sorted again
};

class LocDocField final : public Object {
 public:
  explicit LocDocField(std::string a_name);
  static bool ValidateName(std::string_view a_name);  // must not contain white space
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
  void SetValue(std::string_view a_value);  // converts the characters "\n" to a line break
  std::string UnwrappedValue() const;       // converts line breaks back
  bool ToBool() const;                      // throws if the field is not a toggle

 private:
  Ref<LocDocField> m_field;
  std::string m_value;
};

class LocDocAttributeCollection : public LocDocCollection<LocDocAttribute> {
 public:
  using LocDocCollection::LocDocCollection;
  std::string TryGetValue(const std::string& a_name) const;  // an empty text if there is no value
  // An empty value removes the attribute. Returns null if there is no such field.
  LocDocAttribute* SetValue(const std::string& a_name, std::string_view a_value);
};

class LocDocKey final : public Object {
 public:
  LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_hashCode, DateTime a_update,
            std::string a_text);
  LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_text);  // sets the time of the change to now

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

  // Throws if the text is not such a document. Returns null if a line is invalid.
  static Ref<LocDoc> Load(std::string_view a_contents);
  // Returns an empty document with the same fields.
  static Ref<LocDoc> CreateFromLayout(const LocDoc* a_source);
  void Save(const std::string& a_path);
  std::string Save();  // returns the content of the file

  std::optional<std::string> GetText(const std::string& a_section, const std::string& a_key) const;
  LocDocKey* GetEntry(const std::string& a_section, const std::string& a_key) const;
  // An empty text removes the key, and also its section if that becomes empty.
  void SetText(const std::string& a_section, const std::string& a_key, std::string a_value);

  // Makes this document equal to the other one. Keeps the objects of items that exist in both.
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
