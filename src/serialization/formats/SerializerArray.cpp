/*
 * Writes an object graph into a flat list of text lines and builds objects from such a list.
 * Writer and Reader mirror each other: both recurse from a value to its fields or items, and the
 * length at the start of each run lets the Reader leave it early and go on at its end. The
 * instance methods keep the lines and the root type between SetData or Save and GetData or Load,
 * while the static Save and Instantiate work on lines held by the caller.
 */
#include "serialization/formats/SerializerArray.h"

#include <fmt/format.h>

#include <map>

#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "serialization/formats/PropertyList.h"
#include "serialization/formats/PropertyText.h"
#include "serialization/formats/PropertyType.h"
#include "serialization/formats/SerializedList.h"
#include "serialization/formats/SerializedTypes.h"
#include "serialization/formats/SerializerError.h"
#include "serialization/ports/SecureFilePort.h"

namespace qorv {
namespace {

using CacheType = SerializerArray::CacheType;

constexpr std::pair<CacheType, const char*> c_kindNames[] = {
    {CacheType::Null, "Null"},         {CacheType::Class, "Class"},         {CacheType::String, "String"},
    {CacheType::Template, "Template"}, {CacheType::Transform, "Transform"}, {CacheType::Array, "Array"},
    {CacheType::List, "List"}};

std::string NameOf(int a_kind) {
  for (const auto& [kind, name] : c_kindNames) {
    if (static_cast<int>(kind) == a_kind) return name;
  }
  return qorv::ToText(a_kind);
}

// Accepts the number or the name, so "201" and "Class" both give 201. A number is returned
// unchecked, and ReadBody rejects it if it is not a known kind. A text that is neither throws
// here.
int ParseKind(std::string_view a_text) {
  int32_t number;
  if (TryParse(a_text, number)) return number;
  for (const auto& [kind, name] : c_kindNames) {
    if (name == a_text) return static_cast<int>(kind);
  }
  throw SerializerError("Not a CacheType: " + std::string(a_text));
}

}  // namespace

LogSubSystem& SerializerArray::SubSys = LogSubSystem::Create("SerializerArray", LogLevel::All);

std::string_view SerializerArray::CacheFeed::Pop(int a_start, int a_length) {
  if (Left() <= 0 || At >= int64_t{a_start} + a_length) return {};
  return Data[At++];
}

// Unlike Pop, this is bounded by the end of the data alone, since it reads the length line, before
// the limits of the run are known.
int SerializerArray::CacheFeed::PopInt() {
  if (Left() <= 0) return 0;
  int32_t number;
  TryParse(Data[At++], number);
  return number;
}

std::string_view SerializerArray::CacheFeed::Peek(int a_ahead) const {
  return a_ahead < Left() ? std::string_view(Data[At + a_ahead]) : std::string_view();
}

const SerializerArray::ClassInfo& SerializerArray::ClassInfo::FindOrCreate(std::string_view a_className) {
  // References into a std::map stay valid while entries are added. ReadObject relies on this: it
  // keeps its ClassInfo while nested objects may add theirs.
  static std::map<std::string, ClassInfo, std::less<>> classLayouts;
  static const ClassInfo unknown;
  if (const auto found = classLayouts.find(a_className); found != classLayouts.end()) return found->second;
  const TypeInfo* type = SerializedTypes::GetTypeFromName(a_className);
  // An unknown name is not stored, so the next request looks it up again.
  if (!type) return unknown;
  return classLayouts.emplace(a_className, ClassInfo{type, &PropertyList::GetOrCreate(*type)}).first->second;
}

class SerializerArray::Writer {
 public:
  explicit Writer(Lines& a_lines) : m_lines(a_lines) {}

  // Returns false if nothing was written apart from the length of the run.
  bool Write(const Value& a_value, const PropertyType& a_declared) {
    const size_t start = m_lines.size();
    m_lines.emplace_back();
    const bool isWritten = WriteBody(a_value, a_declared);
    m_lines[start] = ToText(static_cast<int32_t>(m_lines.size() - start));
    return isWritten;
  }

 private:
  bool WriteBody(const Value& a_value, const PropertyType& a_declared) {
    const PropertyForm form = a_declared.Form();
    // The value is tested before the declared form, so a list is written as one even if the field
    // is not declared as a list. The form then selects Array or List.
    if (IsList(a_value)) {
      WriteItems(a_value, a_declared, form == PropertyForm::Array);
      return true;
    }
    switch (form) {
      case PropertyForm::Array:
        // An array field whose value is not a list has no data to write. WriteObject drops such a
        // field.
        return false;
      case PropertyForm::Transform:
        if (a_value.IsNone()) return false;
        Add(CacheType::Transform, GetTransformName(a_value));
        return true;
      case PropertyForm::Asset: {
        const std::string reference = WriteReference(a_value);
        // Unlike an empty transform, an asset without an id is written, as "0", which
        // ReadReference turns into an empty Value.
        Add(CacheType::Template, reference.empty() ? "0" : reference);
        return true;
      }
      case PropertyForm::Text:
        Add(CacheType::String, CastPropertyToString(a_value));
        return true;
      case PropertyForm::Class:
        WriteObject(a_value);
        return true;
      default:
        break;
    }
    throw SerializerError("SerializerXML -- SaveProperty() - Unsupported type:" + a_declared.type->Name());
  }

  void WriteItems(const Value& a_list, const PropertyType& a_declared, bool a_isArray) {
    const Nesting nesting(m_depth);
    Add(a_isArray ? CacheType::Array : CacheType::List, "");
    const size_t countLine = m_lines.size() - 1;
    int32_t count = 0;
    for (const Value& item : ItemsOf(a_list)) {
      // An array of a, null, c gets the count 3, with a "1" in the middle. A list of the same
      // items gets the count 2, and c moves up.
      if (!item.IsNone()) {
        Write(item, a_declared.Of(item));
      } else if (a_isArray) {
        m_lines.emplace_back("1");  // an empty run, which keeps the positions of the following items
      } else {
        continue;
      }
      ++count;
    }
    m_lines[countLine] = ToText(count);
  }

  void WriteObject(const Value& a_object) {
    if (a_object.IsNone()) {
      // Together with the length this gives the run "2", "0", so a null object is stored as a
      // value and its field is counted.
      m_lines.push_back(ToText(static_cast<int32_t>(CacheType::Null)));
      return;
    }
    const Nesting nesting(m_depth);
    const PropertyList& properties = PropertyList::GetOrCreate(a_object.Type());
    Add(CacheType::Class, properties.Name());
    // Runs before the fields are read, so changes that the method makes to them are saved.
    InvokeObjectFunction(a_object, "OnPreSave");
    const size_t countLine = m_lines.size();
    m_lines.emplace_back();
    int32_t count = 0;
    for (const FieldInfo* field : properties.Fields()) {
      const size_t nameLine = m_lines.size();
      m_lines.push_back(field->Name());
      if (Write(GetProperty(*field, a_object), PropertyType(*field))) {
        ++count;
      } else {
        // Removes both the name and the "1" that Write left behind, so that the count matches the
        // stored pairs of name and run.
        m_lines.resize(nameLine);
      }
    }
    m_lines[countLine] = ToText(count);
    InvokeObjectFunction(a_object, "OnPostSave");
  }

  void Add(CacheType a_kind, std::string a_line) {
    m_lines.push_back(ToText(static_cast<int32_t>(a_kind)));
    m_lines.push_back(std::move(a_line));
  }

  Lines& m_lines;
  int m_depth = 0;
};

class SerializerArray::Reader {
 public:
  Reader(const Lines& a_lines, SceneObject* a_owner) : m_feed(a_lines), m_owner(a_owner) {}

  Value ReadRoot(const PropertyType& a_declared, const TypeInfo* a_listType) {
    try {
      const std::string version(m_feed.Pop(0, 1));
      if (version != CURRENT_VERSION) {
        throw SerializerError("SerializedArray cache version " + version + " not recognized.");
      }
      return Read(a_declared, a_listType, nullptr);
    } catch (const std::exception& error) {
      throw SerializerError(fmt::format("{} thrown @ line {} = {}", error.what(), m_feed.At, m_feed.Peek(0)));
    }
  }

 private:
  // a_place is the object to fill, if it is a member and cannot be replaced; else null.
  Value Read(const PropertyType& a_declared, const TypeInfo* a_listType, Object* a_place) {
    const int start = m_feed.At;
    const int length = m_feed.PopInt();
    // A length of 1 is the empty run of a null array item. PopInt has already moved past the
    // length line, so there is nothing to skip.
    if (length < 2) return {};
    Value value = ReadBody(start, length, a_declared, a_listType, a_place);
    SkipTo(int64_t{start} + length);
    return value;
  }

  Value ReadBody(int a_start, int a_length, const PropertyType& a_declared, const TypeInfo* a_listType,
                 Object* a_place) {
    const int kind = ParseKind(m_feed.Pop(a_start, a_length));
    switch (static_cast<CacheType>(kind)) {
      case CacheType::Null:
        return {};
      case CacheType::Class:
        return ReadObject(a_start, a_length, a_place);
      case CacheType::String:
        return CastPropertyToType(*a_declared.type, m_feed.Pop(a_start, a_length));
      case CacheType::Template:
        return ReadReference(m_feed.Pop(a_start, a_length));
      case CacheType::Transform:
        if (!m_owner) throw SerializerError("There is no scene object to search.");
        return FindTransform(m_owner, a_declared, m_feed.Pop(a_start, a_length));
      case CacheType::Array:
      case CacheType::List: {
        const int count = ReadCount(kind, m_feed.Pop(a_start, a_length));
        return ReadItems(count, kind, a_declared, a_listType, a_place);
      }
    }
    throw SerializerError(fmt::format("SerializedArray CacheType of {} {} not recognized.", kind, NameOf(kind)));
  }

  Value ReadObject(int a_start, int a_length, Object* a_place) {
    const Nesting nesting(m_depth);
    const ClassInfo& info = ClassInfo::FindOrCreate(m_feed.Pop(a_start, a_length));
    if (!info.ClassType) return {};
    // Only the exact type is filled in place. For another class, even a derived one, MakeObject
    // supplies a separate object, which SetProperty rejects if the field holds its object by
    // value.
    const bool isInPlace = a_place && &a_place->Type() == info.ClassType;
    Value object = isInPlace ? Value(a_place) : MakeObject(*info.ClassType, m_owner);
    if (object.IsNone()) return {};
    InvokeObjectFunction(object, "OnPreLoad");
    const int count = ReadCount(static_cast<int>(CacheType::Class), m_feed.Pop(a_start, a_length));
    for (int i = 0; i < count; ++i) {
      if (const FieldInfo* field = info.Properties->GetFieldInfo(m_feed.Pop(a_start, a_length))) {
        ReadField(*field, object);
      } else {
        // The name has no field in this class, so its run is skipped by its length. Data with
        // fields that the class lacks can therefore still be loaded.
        const int start = m_feed.At;
        const int length = m_feed.PopInt();
        SkipTo(int64_t{start} + length);
      }
    }
    InvokeObjectFunction(object, "OnPostLoad");
    return object;
  }

  void ReadField(const FieldInfo& a_field, Value& a_object) {
    const PropertyType declared(a_field);
    const TypeInfo* listType = nullptr;
    if (declared.type->IsClass()) {
      // The stored list does not contain the type of its items. The list that the constructor created has it.
      const auto current = GetProperty(a_field, a_object).GetObject<SerializedList>();
      if (current) listType = current->GetListType();
    }
    // A member held by value is filled directly through its place; SetProperty then just confirms
    // that the same object came back.
    SetProperty(a_field, a_object, Read(declared, listType, GetPlace(a_field, a_object)));
  }

  Value ReadItems(int a_count, int a_kind, const PropertyType& a_declared, const TypeInfo* a_listType,
                  Object* a_place) {
    const Nesting nesting(m_depth);
    // Either the declaration or the stored kind can make this an array. An array keeps empty
    // items, because their positions count; a list drops them.
    const bool isArray = a_declared.Form() == PropertyForm::Array || a_kind == static_cast<int>(CacheType::Array);
    // ReadCount lets negative numbers through. For a list they mean that no item is read, but for
    // an array they are an error.
    if (isArray && a_count < 0) ThrowCount(a_kind, ToText(a_count));
    // If the declared type is not a list, it does not tell which container to create, so a vector
    // of Value takes the items.
    ListMaker list(a_declared.IsList() ? *a_declared.type : TypeOf<std::vector<Value>>(), a_place);
    PropertyType itemType = a_declared.Item();
    // The item type of a SerializedList comes from the caller and replaces the declared one before
    // the first item is read, so that the texts are converted to it.
    if (auto* serialized = list.List().GetObject<SerializedList>(); serialized && a_listType) {
      serialized->SetListType(a_listType);
      itemType = PropertyType(*a_listType, a_declared.byName);
    }
    for (int i = 0; i < a_count; ++i) {
      const Value item = Read(itemType, nullptr, nullptr);
      if (isArray || !item.IsNone()) list.Add(item);
    }
    return list.Take();
  }

  // Limits the count, so that damaged data cannot cause an endless loop or a huge allocation.
  int ReadCount(int a_kind, std::string_view a_text) const {
    int32_t count;
    // Each item takes at least one line, and each field more, so a valid count cannot exceed the
    // lines left. With 5 lines left, a count of 6 throws.
    if (!TryParse(a_text, count) || count > m_feed.Left()) ThrowCount(a_kind, a_text);
    return count;
  }
  [[noreturn]] static void ThrowCount(int a_kind, std::string_view a_text) {
    throw SerializerError(fmt::format("Unexpected {} count value {}", NameOf(a_kind), a_text));
  }

  void SkipTo(int64_t a_line) {
    // Moves forwards only, and stops at the end of the data so that Left does not become negative.
    if (m_feed.At < a_line) m_feed.At = static_cast<int>(std::min<int64_t>(a_line, m_feed.Data.size()));
  }

  CacheFeed m_feed;
  SceneObject* m_owner;
  int m_depth = 0;
};

std::string SerializerArray::GetData() const {
  if (!m_type || m_dataArray.empty()) return {};
  std::string data = SerializedTypes::GetSerializedName(*m_type) + "\r\n";
  for (const std::string& line : m_dataArray) {
    // SetData would split such a text into two lines, and the run lengths, which count lines,
    // would no longer match.
    if (line.find('\n') != std::string::npos)
      throw SerializerError("This format cannot store a text with a line break.");
    data += line + "\r\n";
  }
  return data;
}

void SerializerArray::SetData(std::string a_data) {
  const std::string data = SecureFilePort::Decode(std::move(a_data));
  Lines lines;
  for (std::string_view line : String_Extension::Split(data, "\n")) {
    // Lines may end in "\r\n" or in "\n" alone.
    if (line.ends_with('\r')) line.remove_suffix(1);
    lines.emplace_back(line);
  }
  const TypeInfo* type = SerializedTypes::GetTypeFromName(lines.front());
  // The current document is replaced after the type is found, so a failure up to here leaves it
  // unchanged.
  if (!type) throw SerializerError("Type not found: " + lines.front());
  lines.erase(lines.begin());
  SetDataArray(std::move(lines), *type);
}

void SerializerArray::SetDataArray(Lines a_lines, const TypeInfo& a_type) {
  m_dataArray = std::move(a_lines);
  m_type = &a_type;
}

void SerializerArray::Save(const Value& a_object) {
  m_type = &a_object.Type();
  Save(a_object, m_dataArray);
}

Value SerializerArray::Load() {
  if (!m_type) return {};
  return Instantiate(m_gameObject.Get(), *m_type, nullptr, m_dataArray);
}

void SerializerArray::Save(const Value& a_object, Lines& a_lines) {
  if (a_object.IsNone()) return;
  // The lines are built separately and moved at the end, so an exception while writing leaves
  // a_lines as it was.
  Lines lines{CURRENT_VERSION};
  Writer(lines).Write(a_object, PropertyType(a_object.Type(), false));
  a_lines = std::move(lines);
}

Value SerializerArray::Instantiate(SceneObject* a_owner, const TypeInfo& a_type, const TypeInfo* a_listType,
                                   const Lines& a_lines) {
  // The Reader refers to a_lines instead of copying them, so they must not change until ReadRoot
  // returns, not even from an OnPreLoad or OnPostLoad method.
  return Reader(a_lines, a_owner).ReadRoot(PropertyType(a_type, false), a_listType);
}

}  // namespace qorv
