/*
 * Reads the text format into a tree of sections, keys and attributes, edits that tree, merges
 * another one into it and writes it back. Collections own their items through Ref and share the
 * document's IsDirty flag, which changes set and a finished load or save clears. Attribute values
 * go through the document's fields, so a field must be declared before a value for it can be
 * stored; loading, saving and reloading all handle fields first. Patterns in Load and the output
 * of Save describe the same format and must change together.
 */
#include "tools/texts/LocDoc.h"

#include <algorithm>
#include <tuple>

#include "foundation/files/Files.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/patterns/Pattern.h"
#include "foundation/text/CompareText.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "localisation/LocalizationText.h"
#include "localisation/StringTable.h"

namespace qorv {
namespace {

constexpr const char* c_approved = "ApprovedForRelease";
// Used for reading and writing, and the order here is the order of names in the saved text.
constexpr std::pair<FieldLevel, std::string_view> c_levels[] = {
    {FieldLevel::Document, "Document"}, {FieldLevel::Section, "Section"}, {FieldLevel::Key, "Key"}};

// Known bits become names, so 5 gives "Document, Key". With a bit outside the mask 7, the whole
// value is written as a number instead: 9 gives "9", so that no bit is lost.
std::string LevelText(int32_t a_level) {
  if (a_level == 0) return "Unused";
  if (a_level & ~7) return std::to_string(a_level);
  std::string text;
  for (const auto& [level, name] : c_levels) {
    if (a_level & level) text += (text.empty() ? "" : ", ") + std::string(name);
  }
  return text;
}

// Inverse of LevelText: "Document, Key" gives 1 | 4 = 5. Parts that are not a level name are tried
// as numbers.
int32_t ReadLevel(std::string_view a_text) {
  int32_t result = 0;
  for (const std::string_view part : String_Extension::Split(a_text, ",")) {
    int32_t number = 0;
    for (const auto& [level, name] : c_levels) {
      if (Trim(part) == name) number = level;
    }
    if (number == 0) TryParse(part, number);
    result |= number;
  }
  return result;
}

// Text that starts with a digit is true only if it is exactly "1", so "10" and "01" are false.
// Other text must parse as a bool; if it doesn't, the result is false.
bool ReadToggle(std::string_view a_text) {
  if (!a_text.empty() && a_text[0] >= '0' && a_text[0] <= '9') return a_text == "1";
  bool value = false;
  return TryParse(a_text, value) && value;
}

// Erases each pair with everything in it: "a<b>c" becomes "ac". An opening character without a
// closing one ends the loop and stays. The search for the end begins behind the start, which lets
// both characters be the same, as with '$'.
void RemoveBetween(std::string& a_text, char a_open, char a_close) {
  for (size_t start; (start = a_text.find(a_open)) != a_text.npos;) {
    const size_t end = a_text.find(a_close, start + 1);
    if (end == a_text.npos) return;
    a_text.erase(start, end + 1 - start);
  }
}

// The leading space is part of the format, since the patterns in Load demand white space before
// the bracket. UnwrappedValue keeps each value on a single line.
void WriteValues(const LocDocAttributeCollection& a_values, std::string& a_text) {
  for (const Ref<LocDocAttribute>& value : a_values.Items()) {
    a_text += Fill(" [* {0} *]={1}\n", value->Name(), value->UnwrappedValue());
  }
}

}  // namespace

template <class T>
LocDocCollection<T>::LocDocCollection(LocDoc* a_doc) : m_doc(a_doc) {
  if (!a_doc) throw LocDocException("Doc cannot be null");
}

// The first item with a name wins, so callers must go on with the returned pointer, which may not
// be the item they passed. The map holds plain pointers; m_items keeps the objects alive.
template <class T>
T* LocDocCollection<T>::Add(Ref<T> a_item) {
  if (!a_item) return nullptr;
  const auto [entry, isNew] = m_byName.try_emplace(a_item->Name(), a_item.Get());
  if (isNew) {
    m_items.push_back(std::move(a_item));
    m_sorted.clear();
    m_doc->IsDirty = true;
  }
  return entry->second;
}

// The name is needed only for the lookup, so a caller may pass the name of the item itself, even
// if the item is destroyed here. The last line sets the flag and returns true.
template <class T>
bool LocDocCollection<T>::Remove(const std::string& a_name) {
  const auto found = m_byName.find(a_name);
  if (found == m_byName.end()) return false;
  m_sorted.clear();
  T* item = found->second;
  m_byName.erase(found);
  std::erase_if(m_items, [&](const Ref<T>& a_item) { return a_item == item; });
  return m_doc->IsDirty = true;
}

template <class T>
T* LocDocCollection<T>::operator[](const std::string& a_name) const {
  const auto found = m_byName.find(a_name);
  return found == m_byName.end() ? nullptr : found->second;
}

// Sorts on first use after a change. Names that compare as equal stay in the order in which they
// were added. The returned list changes with the next Add or Remove, so don't modify the
// collection while iterating over it.
template <class T>
const std::vector<Ref<T>>& LocDocCollection<T>::SortedItems() const {
  if (m_sorted.empty()) {
    m_sorted = m_items;
    std::ranges::stable_sort(m_sorted, [](const Ref<T>& a_left, const Ref<T>& a_right) {
      return CompareText(a_left->Name(), a_right->Name()) < 0;
    });
  }
  return m_sorted;
}

// Returns copies, which stay valid while the caller removes items; ReloadItems depends on this.
template <class T>
std::vector<std::string> LocDocCollection<T>::SortedNames() const {
  std::vector<std::string> names;
  for (const Ref<T>& item : SortedItems()) names.push_back(item->Name());
  return names;
}

// The member templates are defined in this source file, so other files can only link to the types
// instantiated here. A new item type needs its own line.
template class LocDocCollection<LocDocField>;
template class LocDocCollection<LocDocAttribute>;
template class LocDocCollection<LocDocKey>;
template class LocDocCollection<LocDocSection>;

// Rejects only an empty name. White space is checked by ValidateName, which Load calls before it
// adds a field.
LocDocField::LocDocField(std::string a_name) : m_name(std::move(a_name)) {
  if (m_name.empty()) throw LocDocException("Name cannot be empty");
}

bool LocDocField::ValidateName(std::string_view a_name) {
  return !a_name.empty() && a_name.find_first_of(" \t\r\n") == a_name.npos;
}

LocDocAttribute::LocDocAttribute(Ref<LocDocField> a_field, std::string_view a_value) : m_field(std::move(a_field)) {
  if (!m_field) throw LocDocException("Field cannot be null");
  SetValue(a_value);
}

// An attribute doesn't know its document and can't set IsDirty. Change values through
// LocDocAttributeCollection::SetValue to have the change noticed.
void LocDocAttribute::SetValue(std::string_view a_value) {
  m_value = String_Extension::ConvertNewLineCharacters(a_value);
}

std::string LocDocAttribute::UnwrappedValue() const {
  std::string text;
  for (const char character : m_value) text += character == '\n' ? "\\n" : std::string(1, character);
  return text;
}

bool LocDocAttribute::ToBool() const {
  if (!m_field->IsToggle) throw std::logic_error(Name() + " is not a toggle");
  return ReadToggle(m_value);
}

std::string LocDocAttributeCollection::TryGetValue(const std::string& a_name) const {
  const LocDocAttribute* found = (*this)[a_name];
  return found ? found->Value() : "";
}

// Null can mean that the field is not declared or that an empty value has removed the attribute.
LocDocAttribute* LocDocAttributeCollection::SetValue(const std::string& a_name, std::string_view a_value) {
  LocDocField* field = Doc().Fields[a_name];
  if (!field) return nullptr;
  if (a_value.empty()) {
    Remove(a_name);
    return nullptr;
  }
  LocDocAttribute* found = (*this)[a_name];
  if (!found) return Add(New<LocDocAttribute>(field, a_value));
  // Must be a copy, because Value() refers to the string that SetValue overwrites. Comparing after
  // the conversion of line breaks keeps an equal value from marking the document as changed.
  const std::string before = found->Value();
  found->SetValue(a_value);
  if (found->Value() != before) Doc().IsDirty = true;
  return found;
}

// Runs in the initializer list of LocDocKey, so a null section throws before anything uses it.
static LocDoc* DocOf(LocDocSection* a_section) {
  if (!a_section) throw LocDocException("Section cannot be null");
  return &a_section->Keys.Doc();
}

// Takes the hash as given and doesn't compare it with the text. This is what allows IsOutOfDate to
// find a text that no longer fits its stored hash.
LocDocKey::LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_hashCode, DateTime a_update,
                     std::string a_text)
    : Attributes(DocOf(a_section)),
      m_name(std::move(a_name)),
      m_hashCode(std::move(a_hashCode)),
      m_update(a_update),
      m_text(std::move(a_text)) {
  if (!ValidateName(m_name)) throw LocDocException("Name is empty or contains invalid characters");
}

// The text is copied, not moved, into the last argument: arguments have no fixed order of
// evaluation, and a move could empty the text before it is hashed.
LocDocKey::LocDocKey(LocDocSection* a_section, std::string a_name, std::string a_text)
    : LocDocKey(a_section, std::move(a_name), CalcHashCode(a_text), Clock::Local(), a_text) {}

// '|' separates the parts of a key line. Without the cast, bytes of UTF-8 characters could be
// negative and count as control characters.
bool LocDocKey::ValidateName(std::string_view a_name) {
  return !a_name.empty() && std::ranges::none_of(a_name, [](char a_character) {
    return static_cast<unsigned char>(a_character) < 0x20 || a_character == '/' || a_character == '|';
  });
}

std::string LocDocKey::CalcHashCode(std::string_view a_value) {
  return qorv::ToText(HashAlgorithms::DJBHash(a_value));
}

// Text, hash and time change together, so the key is up to date afterwards, unlike after
// AppendText, which leaves the hash alone.
void LocDocKey::SetText(std::string a_text) {
  m_text = std::move(a_text);
  m_hashCode = CalcHashCode(m_text);
  m_update = Clock::Local();
  Attributes.Doc().IsDirty = true;
}

// The padding only aligns the columns; Load trims name and hash. Line breaks in the text are
// written as they are, and Load appends the following lines to the key again.
std::string LocDocKey::ToFormattedString() const {
  return Fill("[{0,-30}|{1,11}|{2}] {3}", m_name, m_hashCode, m_update.ToText(), m_text);
}

LocDocSection::LocDocSection(LocDoc* a_doc, std::string a_name)
    : Attributes(a_doc), Keys(a_doc), m_name(std::move(a_name)) {
  if (!ValidateName(m_name)) throw LocDocException("Name is empty or contains invalid characters");
}

// Allows printable ASCII without the four listed characters: "Main Menu" is valid, "main_menu" is
// not.
bool LocDocSection::ValidateName(std::string_view a_name) {
  return !a_name.empty() && std::ranges::all_of(a_name, [](char a_character) {
    return a_character >= 0x20 && a_character <= 0x7E &&
           std::string_view("#/_|").find(a_character) == std::string::npos;
  });
}

// Goes through the lines once: version, then field declarations, then sections with their keys.
// `section` and `key` are the current items, `target` is the collection that receives value lines.
Ref<LocDoc> LocDoc::Load(std::string_view a_contents) {
  static const Pattern declaration(R"(\s\[\*\sField\.(\w+)\s\*\]=(.+))");
  static const Pattern valueLine(R"(\s\[\*\s(\w+)\s\*\]=(.+))");
  static const Pattern keyLine(R"(\[(.*?)\|(.*?)\|([\d\s/:]+)\]\s?(.*))");
  static const Pattern header(R"(^### (.+) ###$)");
  static const Pattern word(R"(^\w+$)");

  // The byte order mark that Save writes would otherwise become part of the version and make the
  // comparison fail.
  if (a_contents.starts_with("\xEF\xBB\xBF")) a_contents.remove_prefix(3);
  if (a_contents.empty()) throw LocDocException("Contents are not recognized");
  const auto doc = New<LocDoc>();
  bool isFirst = true;
  bool isDeclaring = true;
  Ref<LocDocField> field;
  Ref<LocDocSection> section;
  Ref<LocDocKey> key;
  LocDocAttributeCollection* target = &doc->Attributes;
  const String_Extension::Lines lines = String_Extension::SplitToLines(std::string(a_contents));
  for (const std::string_view line : lines) {
    if (isFirst) {
      isFirst = false;
      // Takes the text before the first colon, so "v3 : Generated file" gives "v3". Without a
      // colon, the whole line is the version.
      const std::string version(Trim(line.substr(0, line.find(':'))));
      if (version != "v1" && version != "v2" && version != "v3") {
        throw LocDocException("Version " + version + " not supported");
      }
      continue;
    }
    // Blank lines and comments are skipped only in this phase. The first other line that is no
    // declaration ends the phase for good and is then handled below as content.
    if (isDeclaring) {
      if (line.empty() || line.starts_with("//")) continue;
      if (const auto found = declaration.Find(line)) {
        const std::string_view property = found->groups[1];
        const std::string_view value = found->groups[2];
        if (property == "Name") {
          field = New<LocDocField>(std::string(value));
          // A field with an invalid name is not added but stays current, so the properties that
          // follow it are dropped with it and don't overwrite those of the previous field.
          if (LocDocField::ValidateName(value)) doc->Fields.Add(field);
          continue;
        }
        if (!field) return nullptr;
        if (property == "ToolTip") field->ToolTip = value;
        if (property == "Level") field->Level = ReadLevel(value);
        if (property == "Required") field->Required = value != "0";
        if (property == "IsToggle") field->IsToggle = value != "0";
        continue;
      }
      isDeclaring = false;
    }
    if (const auto found = header.Find(line)) {
      const std::string_view name = found->groups[1];
      if (LocDocSection::ValidateName(name)) {
        section = New<LocDocSection>(doc.Get(), std::string(name));
        // Add returns the existing section if the name occurs again, so a repeated header
        // continues the earlier section.
        section = doc->Sections.Add(section);
        key = nullptr;
        target = &section->Attributes;
        continue;
      }
      // A refused name that is a single word, such as "main_menu", is still taken as a header and
      // skipped. Lines with other refused names go on and can become text of the current key.
      if (word.IsIn(name)) continue;
    }
    if (const auto found = valueLine.Find(line)) {
      // SetValue ignores fields that are not declared. The level of the field is not checked here.
      if (target) target->SetValue(std::string(found->groups[1]), found->groups[2]);
    } else if (const auto parts = keyLine.Find(line)) {
      if (!section) continue;
      // Reset before the checks: if the name is refused, the values and further text lines of this
      // key are dropped and don't end up in the previous key.
      key = nullptr;
      target = nullptr;
      DateTime update;
      if (!DateTime::TryParse(Trim(parts->groups[3]), update)) return nullptr;
      const std::string name(Trim(parts->groups[1]));
      if (!LocDocKey::ValidateName(name)) continue;
      key = New<LocDocKey>(section.Get(), name, std::string(Trim(parts->groups[2])), update,
                           std::string(parts->groups[4]));
      target = &key->Attributes;
      // If the name is a duplicate, the section keeps its first key. This object then lives only
      // through `key`, collects its own values and lines, and disappears with the next key or
      // section.
      section->Keys.Add(key);
    } else if (key) {
      // Further lines of a text with several lines. The hash from the file is kept, as it belongs
      // to the complete text.
      key->AppendText(line);
    }
  }
  // Adding items sets IsDirty, so the flag is cleared last.
  doc->AddDefaultFields();
  doc->IsDirty = false;
  return doc;
}

// Copies each field with its settings, so the documents share none. Without a source, the result
// has no fields at all, not even the default ones.
Ref<LocDoc> LocDoc::CreateFromLayout(const LocDoc* a_source) {
  const auto doc = New<LocDoc>();
  if (!a_source) return doc;
  for (const Ref<LocDocField>& field : a_source->Fields.Items()) doc->Fields.Add(New<LocDocField>(*field));
  doc->AddDefaultFields();
  doc->IsDirty = false;
  return doc;
}

void LocDoc::Save(const std::string& a_path) {
  const size_t folder = a_path.rfind('/');
  if (folder != a_path.npos && folder > 0) Files::MakeFolders(a_path.substr(0, folder));
  // Save() clears the flag before anything is on disk, so its value is remembered here.
  const bool wasDirty = IsDirty;
  const std::string text = "\xEF\xBB\xBF" + Save();
  IsDirty = wasDirty;  // stays set if writing fails
  Files::Replace(a_path, text);
  IsDirty = false;
}

// The order matters to Load: values belong to the latest section or key above them, so those of
// the document come before the first section. Sections and keys are sorted; fields and values keep
// the order in which they were added.
std::string LocDoc::Save() {
  std::string text =
      "v3 : Generated file. Do not modify text manually. Hashcode in use.\n"
      "//---- Field explanations ----  *NOTE: Leading space is required!\n"
      "// [* Field.Name *]=<Name of field, used as key, no spaces>\n"
      "// [* Field.ToolTip *]=<OPTIONAL: Tool tip to show in editor for this field>\n"
      "// [* Field.Level *]=<OPTIONAL: Level(s) where this field can be specified (separate multiple values with "
      "comma), options are: Document, Section, Key>\n"
      "// [* Field.Required *]=<OPTIONAL: \"1\" if value must be entered in editor for this field.>\n"
      "// [* Field.IsToggle *]=<OPTIONAL: \"1\" if this field represents a toggle (on or off).>\n"
      "//---- End field explanations ----\n";
  const auto declare = [&](const char* a_property, const std::string& a_value) {
    text += Fill(" [* Field.{0} *]={1}\n", a_property, a_value);
  };
  for (const Ref<LocDocField>& field : Fields.Items()) {
    declare("Name", field->Name());
    if (!field->ToolTip.empty()) declare("ToolTip", field->ToolTip);
    declare("Level", LevelText(field->Level));
    if (field->Required) declare("Required", "1");
    if (field->IsToggle) declare("IsToggle", "1");
  }
  WriteValues(Attributes, text);
  for (const Ref<LocDocSection>& section : Sections.SortedItems()) {
    text += "### " + section->Name() + " ###\n";
    WriteValues(section->Attributes, text);
    for (const Ref<LocDocKey>& key : section->Keys.SortedItems()) {
      text += key->ToFormattedString() + "\n";
      WriteValues(key->Attributes, text);
    }
  }
  IsDirty = false;
  return text;
}

LocDocKey* LocDoc::GetEntry(const std::string& a_section, const std::string& a_key) const {
  const LocDocSection* section = Sections[a_section];
  return section ? section->Keys[a_key] : nullptr;
}

std::optional<std::string> LocDoc::GetText(const std::string& a_section, const std::string& a_key) const {
  const LocDocKey* key = GetEntry(a_section, a_key);
  return key ? std::optional(key->Text()) : std::nullopt;
}

void LocDoc::SetText(const std::string& a_section, const std::string& a_key, std::string a_value) {
  LocDocSection* section = Sections[a_section];
  if (a_value.empty()) {
    if (!section) return;
    section->Keys.Remove(a_key);
    // The section's own attributes are lost with it.
    if (section->Keys.Count() == 0) Sections.Remove(a_section);
    return;
  }
  // Done before the comparison below, so that setting the same text again changes neither its time
  // nor IsDirty.
  StringTable::ReplaceSpecialCharacters(a_value);
  if (!section) section = Sections.Add(New<LocDocSection>(this, a_section));
  LocDocKey* key = section->Keys[a_key];
  if (!key) {
    section->Keys.Add(New<LocDocKey>(section, a_key, std::move(a_value)));
  } else if (key->Text() != a_value) {
    key->SetText(std::move(a_value));
  }
}

// Makes a collection equal to another one. `a_take` creates or updates an item.
template <class T, class Take>
static void ReloadItems(LocDocCollection<T>& a_own, const LocDocCollection<T>& a_source, Take a_take) {
  // Removes first, then visits the items of the source. Items that exist in both keep their object
  // and their position.
  for (const std::string& name : a_own.SortedNames()) {
    if (!a_source[name]) a_own.Remove(name);
  }
  for (const Ref<T>& item : a_source.Items()) a_take(*item);
}

static void ReloadValues(LocDocAttributeCollection& a_own, const LocDocAttributeCollection& a_source) {
  ReloadItems(a_own, a_source, [&](const LocDocAttribute& a_value) {
    if (a_own.TryGetValue(a_value.Name()) != a_value.Value()) a_own.SetValue(a_value.Name(), a_value.Value());
  });
}

// Copies the stored hash and time. SetText would compute a new hash, hiding that the text is out
// of date, and would set the time to now.
void LocDocKey::Reload(const LocDocKey& a_other) {
  if (m_hashCode != a_other.m_hashCode || m_text != a_other.m_text || m_update != a_other.m_update) {
    m_hashCode = a_other.m_hashCode;
    m_text = a_other.m_text;
    m_update = a_other.m_update;
    Attributes.Doc().IsDirty = true;
  }
  ReloadValues(Attributes, a_other.Attributes);
}

// Fields come first because SetValue refuses values of undeclared fields. IsDirty is set only by
// actual differences.
void LocDoc::Reload(const LocDoc* a_source) {
  if (!a_source || a_source == this) return;
  ReloadItems(Fields, a_source->Fields, [&](const LocDocField& a_field) {
    LocDocField* own = Fields[a_field.Name()];
    if (!own) own = Fields.Add(New<LocDocField>(a_field.Name()));
    // One list of settings serves for both comparing and assigning. It needs references that can
    // be written, hence the copy of the constant source field.
    const auto settings = [](LocDocField& a_of) {
      return std::tie(a_of.ToolTip, a_of.Level, a_of.Required, a_of.IsToggle);
    };
    LocDocField other(a_field);
    if (settings(*own) == settings(other)) return;
    settings(*own) = settings(other);
    IsDirty = true;
  });
  ReloadItems(Sections, a_source->Sections, [&](const LocDocSection& a_section) {
    LocDocSection* own = Sections[a_section.Name()];
    if (!own) own = Sections.Add(New<LocDocSection>(this, a_section.Name()));
    ReloadValues(own->Attributes, a_section.Attributes);
    ReloadItems(own->Keys, a_section.Keys, [&](const LocDocKey& a_key) {
      LocDocKey* key = own->Keys[a_key.Name()];
      // The hash and the time of the new key are only temporary; Reload replaces them in the next
      // step.
      if (!key) key = own->Keys.Add(New<LocDocKey>(own, a_key.Name(), ""));
      key->Reload(a_key);
    });
  });
  ReloadValues(Attributes, a_source->Attributes);
}

void LocDoc::AddDefaultFields() {
  const auto add = [&](const char* a_name, const char* a_toolTip, FieldLevel a_level, bool a_required,
                       bool a_isToggle) {
    // A field declared by the document keeps its own settings, even if they differ from the
    // defaults.
    if (Fields[a_name]) return;
    LocDocField* field = Fields.Add(New<LocDocField>(a_name));
    field->ToolTip = a_toolTip;
    field->Level = a_level;
    field->Required = a_required;
    field->IsToggle = a_isToggle;
  };
  add("DevOnly", "Specify 1 to not translate", FieldLevel::Section, false, true);
  add("Speaker", "Who is speaking", FieldLevel::Key, false, false);
  add(c_approved, "This line is approved by design for Release candidates", FieldLevel::Key, true, true);
}

int32_t LocDoc::GetStringCount() const {
  size_t count = 0;
  for (const Ref<LocDocSection>& section : Sections.Items()) count += section->Keys.Count();
  return static_cast<int32_t>(count);
}

int32_t LocDoc::GetWordCount() const {
  int32_t count = 0;
  for (const Ref<LocDocSection>& section : Sections.Items()) {
    for (const Ref<LocDocKey>& key : section->Keys.Items()) {
      for (const std::string_view piece : String_Extension::Split(key->Text(), {" ", "\n", "\r"})) {
        count += IsWord(std::string(piece));
      }
    }
  }
  return count;
}

// Needs a letter from a to z outside of $...$ and <...>: "<b>Hi</b>" counts, "$NAME$" and "25"
// don't. Setting the bit 32 turns capital letters into small ones, such as 65 into 97. Pieces with
// only non-ASCII letters don't count.
bool LocDoc::IsWord(std::string a_piece) {
  RemoveBetween(a_piece, '$', '$');
  RemoveBetween(a_piece, '<', '>');
  return std::ranges::any_of(a_piece, [](char a_letter) { return (a_letter | 32) >= 'a' && (a_letter | 32) <= 'z'; });
}

std::vector<Ref<LocalizationText>> LocDoc::GetUnapprovedStrings() const {
  std::vector<Ref<LocalizationText>> texts;
  for (const Ref<LocDocSection>& section : Sections.SortedItems()) {
    for (const Ref<LocDocKey>& key : section->Keys.SortedItems()) {
      const LocDocAttribute* approved = key->Attributes[c_approved];
      // A key without the attribute counts as not approved.
      if (!approved || !approved->ToBool()) texts.push_back(New<LocalizationText>(section->Name(), key->Name()));
    }
  }
  return texts;
}

// Sections without keys don't appear, as an entry is created only along with a key.
std::map<std::string, std::map<std::string, std::string>> LocDoc::ToNameDictionary() const {
  std::map<std::string, std::map<std::string, std::string>> texts;
  for (const Ref<LocDocSection>& section : Sections.Items()) {
    for (const Ref<LocDocKey>& key : section->Keys.Items()) texts[section->Name()][key->Name()] = key->Text();
  }
  return texts;
}

}  // namespace qorv
