/*
 * Turns values described by TypeInfo into Json trees and fills such values from Json trees. Both
 * directions switch on the kind of the type and recurse: a Writer returns the finished node, or
 * nullopt for a looping object that is left out, while a Reader stores into memory it is given or
 * creates the object itself. A converter passed along by a field comes first, then that of the
 * type, then those in the options; the built-in forms apply only where there is none. The objects
 * being written are listed per thread, so loops are found even across nested calls from
 * converters.
 */
#include "foundation/json/JsonRecords.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/json/JsonContract.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonTokens.h"
#include "foundation/text/Decimal.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/Utf16.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/ObjectList.h"
#include "foundation/types/Scratch.h"
#include "foundation/types/Types.h"
#include "foundation/types/Value.h"

namespace qorv {
namespace {

constexpr std::string_view c_tagName = "$type";
constexpr std::string_view c_valuesName = "$values";

// Returns the converter of the type, else the first one in the options that accepts the type, else null.
const JsonConverter* FindConverter(const JsonContract& a_contract, const TypeInfo& a_type,
                                   const JsonOptions& a_options) {
  if (a_contract.converter) return a_contract.converter;
  // The order of the list counts: a converter for a few types must stand before one that accepts
  // many. The returned pointer is not an owner, so the options must outlive its use.
  for (const Ref<JsonConverter>& converter : a_options.converters) {
    if (converter->Converts(a_type)) return converter.Peek();
  }
  return nullptr;
}

// Builds the Json for one call of JsonRecords. The declared type travels beside the real one only
// to decide whether a tag is needed. A result of nullopt passes up to the nearest list, map or
// object, which then leaves out the element or member.
class Writer {
 public:
  explicit Writer(const JsonOptions& a_options) : m_options(a_options) {}

  // Returns nullopt if the value is to be left out.
  std::optional<Json> Write(const TypeInfo& a_type, const void* a_address, const TypeInfo& a_declared,
                            const JsonConverter* a_converter = nullptr);
  // Needs an object that is not null. It skips the search for a converter, so a converter can have
  // its own object written member by member without being called again.
  std::optional<Json> WriteOpened(Object* a_object, const TypeInfo& a_declared);

 private:
  std::optional<Json> WriteObject(Object* a_object, const TypeInfo& a_declared, const JsonConverter* a_converter);
  Json WriteMembers(const TypeInfo& a_type, const void* a_address, const JsonContract& a_contract, bool a_tagged);
  Json WriteList(const TypeInfo& a_type, const void* a_address, bool a_tagged);
  Json WriteMap(const TypeInfo& a_type, const void* a_address, bool a_tagged);
  Json TagList(const TypeInfo& a_type, std::vector<Json> a_items, bool a_tagged) const;

  // Compares addresses, so it relies on one TypeInfo per type. A Derived in a field declared as
  // Ref<Base> gives true. Everywhere makes no difference here; WriteOpened adds that case for
  // objects.
  bool IsTagged(const TypeInfo& a_type, const TypeInfo& a_declared) const {
    return m_options.tags != JsonTypeTags::None && &a_type != &a_declared;
  }
  static Json Tag(const TypeInfo& a_type) { return a_type.FullName() + ", " + a_type.Module(); }

  const JsonOptions& m_options;
};

// The objects that are being written on this thread, outermost first. Static, because a converter may itself call
// JsonRecords.
thread_local std::vector<const Object*> s_open;

// Keeps s_open right on every way out, also when a hook or converter throws. An address left
// behind would make a later write of that object on this thread look like a loop.
class Opened {
 public:
  explicit Opened(const Object* a_object) { s_open.push_back(a_object); }
  ~Opened() { s_open.pop_back(); }
  Opened(const Opened&) = delete;
  Opened& operator=(const Opened&) = delete;
};

// The width must match the kind exactly, because the memory is read directly. Kinds not listed are
// read as eight unsigned bytes, so the caller must have dealt with everything that is not an
// integer.
Json WriteInteger(const TypeInfo& a_type, const void* a_address) {
  switch (a_type.Kind()) {
    case TypeKind::SByte:
      return *static_cast<const int8_t*>(a_address);
    case TypeKind::Byte:
      return *static_cast<const uint8_t*>(a_address);
    case TypeKind::Short:
      return *static_cast<const int16_t*>(a_address);
    case TypeKind::UShort:
      return *static_cast<const uint16_t*>(a_address);
    case TypeKind::Int:
      return *static_cast<const int32_t*>(a_address);
    case TypeKind::UInt:
      return *static_cast<const uint32_t*>(a_address);
    case TypeKind::Long:
      return *static_cast<const int64_t*>(a_address);
    default:
      return *static_cast<const uint64_t*>(a_address);
  }
}

// The first switch unwraps references, optionals and Any before a converter is looked for, so the
// search uses the type of the content and not that of the wrapper. What gets past it is a plain
// value, a structure, a list or a map.
std::optional<Json> Writer::Write(const TypeInfo& a_type, const void* a_address, const TypeInfo& a_declared,
                                  const JsonConverter* a_converter) {
  switch (a_type.Kind()) {
    case TypeKind::None:
      return Json();
    case TypeKind::Reference: {
      // If both types are the same, the reference was declared as it stands, and its class is what
      // the object's class must be compared with. Otherwise the caller has already passed the
      // class to compare with.
      const TypeInfo& declared = &a_type == &a_declared ? a_type.Element() : a_declared;
      return WriteObject(As<Object>(a_type.Reference().get(a_address)), declared, a_converter);
    }
    case TypeKind::Class:
      return WriteObject(static_cast<Object*>(const_cast<void*>(a_address)), a_declared, a_converter);
    case TypeKind::Optional: {
      const void* content = a_type.Optional().get(const_cast<void*>(a_address));
      if (!content) {
        // An empty optional has no content to pass on. Its converter is asked only if it has a
        // form of its own for nothing; otherwise the result is null.
        if (!a_converter) a_converter = FindConverter(JsonContract::Of(a_type.Element()), a_type.Element(), m_options);
        return a_converter && a_converter->WritesNone() ? a_converter->Write(Value()) : Json();
      }
      return Write(a_type.Element(), content, &a_type == &a_declared ? a_type.Element() : a_declared, a_converter);
    }
    // The declared type is still the one outside the Value, so a structure, list, map or object in
    // it counts as differing and gets a tag if tags are on. Numbers carry no tag: an int32_t in a
    // Value comes back from ReadAny as an int64_t.
    case TypeKind::Any: {
      const Value& value = *static_cast<const Value*>(a_address);
      if (value.IsNone()) return Json();
      if (value.IsObject()) return WriteObject(value.GetObject(), a_declared, a_converter);
      return Write(value.Type(), value.Data(), a_declared, a_converter);
    }
    default:
      break;
  }

  const JsonContract& contract = JsonContract::Of(a_type);
  if (!a_converter) a_converter = FindConverter(contract, a_type, m_options);
  if (a_converter) return a_converter->Write(Value(a_type, a_address));
  const bool isTagged = IsTagged(a_type, a_declared);
  switch (a_type.Kind()) {
    case TypeKind::Bool:
      return *static_cast<const bool*>(a_address);
    case TypeKind::Float:
      return *static_cast<const float*>(a_address);
    case TypeKind::Double:
      return *static_cast<const double*>(a_address);
    case TypeKind::Char:
      return Value(a_type, a_address).ToText();
    case TypeKind::Text:
      return *static_cast<const std::string*>(a_address);
    case TypeKind::Decimal: {
      const std::string text = static_cast<const Decimal*>(a_address)->ToText();
      // A whole Decimal gets a fraction, so that it does not look like an integer: 5 is written as
      // 5.0, while 5.25 stays as it is.
      return Json::Number(text.find('.') == std::string::npos ? text + ".0" : text);
    }
    case TypeKind::Date:
      return static_cast<const DateTime*>(a_address)->ToText(DateTime::c_iso8601);
    case TypeKind::Span:
      return static_cast<const TimeSpan*>(a_address)->ToText();
    case TypeKind::Enumeration:
      // Written as its number, although ReadEnumeration also accepts the name of a member.
      return WriteInteger(a_type.Underlying(), a_address);
    case TypeKind::Structure:
      return WriteMembers(a_type, a_address, contract, isTagged);
    case TypeKind::List:
      return WriteList(a_type, a_address, isTagged);
    case TypeKind::Map:
      return WriteMap(a_type, a_address, isTagged);
    default:
      return WriteInteger(a_type, a_address);
  }
}

std::optional<Json> Writer::WriteObject(Object* a_object, const TypeInfo& a_declared,
                                        const JsonConverter* a_converter) {
  // A null has no class of its own, so the declared class supplies the converter that may write a
  // special form for it.
  const TypeInfo& type = a_object ? a_object->Type() : a_declared;
  const JsonContract& contract = JsonContract::Of(type);
  if (!a_converter) a_converter = FindConverter(contract, type, m_options);
  if (!a_object && !(a_converter && a_converter->WritesNone())) return Json();
  // With a converter, neither the check for loops nor the hooks run at this point. They run if the
  // converter calls JsonRecords::WriteObject, which leads straight to WriteOpened.
  return a_converter ? a_converter->Write(Value(a_object)) : WriteOpened(a_object, a_declared);
}

std::optional<Json> Writer::WriteOpened(Object* a_object, const TypeInfo& a_declared) {
  const TypeInfo& type = a_object->Type();
  // Only the objects around this one count. An object that two fields share is written twice,
  // because it is closed again after the first time; a child that refers back to its parent is a
  // loop.
  if (std::ranges::find(s_open, a_object) != s_open.end()) {
    if (m_options.leaveOutLoops) return std::nullopt;
    throw JsonError("The object contains itself: " + type.FullName());
  }
  // Counts the open objects of all nested calls on this thread, not the structures or maps between
  // them. It ends a long chain with an error before the recursion can go on without limit.
  if (s_open.size() == JsonTokens::c_maxDepth) throw JsonError("Nested too deeply: " + type.FullName());
  const Opened opened(a_object);
  const JsonContract& contract = JsonContract::Of(type);
  // The hooks run before any field is read, so they can bring fields up to date. The object is
  // already open by then, so a hook that writes the same object meets the check for loops.
  for (const MethodInfo* hook : contract.beforeWrite) hook->Call(a_object);
  const bool isTagged = IsTagged(type, a_declared);
  auto* list = contract.isObjectForm ? nullptr : dynamic_cast<ObjectList*>(a_object);
  // Everywhere adds a tag only in the form with members. A list would need an extra object around
  // its array, so it gets a tag only where the class differs.
  if (!list) return WriteMembers(type, a_object, contract, isTagged || m_options.tags == JsonTypeTags::Everywhere);

  std::vector<Json> items;
  // The count is asked again on each turn, since writing an element can run hooks and converters
  // that change the list.
  for (size_t i = 0; i < list->Count(); ++i) {
    const Value item = list->At(i);
    // The elements are written as Any, so with tags on, objects among them name their class, which
    // ReadAny needs to create them again. An element left out as a loop makes the array shorter
    // than the list.
    if (auto written = Write(TypeOf<Value>(), &item, TypeOf<Value>())) items.push_back(std::move(*written));
  }
  return TagList(type, std::move(items), isTagged);
}

Json Writer::WriteMembers(const TypeInfo& a_type, const void* a_address, const JsonContract& a_contract,
                          bool a_tagged) {
  std::vector<JsonMember> members;
  members.reserve(a_contract.written.size() + 1);
  // The tag must come before the fields, since HasTag looks at no member but the first.
  if (a_tagged) members.push_back({std::string(c_tagName), Tag(a_type)});
  for (const auto& [field, converter] : a_contract.written) {
    std::optional<Json> written;
    if (const void* value = field->Address(a_address)) {
      written = Write(field->Stored(), value, field->Stored(), converter);
    } else {
      // A field without an address is computed by its getter. The result goes through the Any
      // case, where the Value supplies the real type and the field the declared one.
      const Value computed = field->Get(a_address);
      written = Write(TypeOf<Value>(), &computed, field->Type(), converter);
    }
    // A member left out as a loop is missing altogether, not null.
    if (written) members.push_back({field->JsonName(), std::move(*written)});
  }
  return Json::Object(std::move(members));
}

Json Writer::WriteList(const TypeInfo& a_type, const void* a_address, bool a_tagged) {
  std::vector<Json> items;
  const size_t count = a_type.List().count(a_address);
  items.reserve(count);
  for (size_t i = 0; i < count; ++i) {
    const void* item = a_type.List().at(const_cast<void*>(a_address), i);
    if (auto written = Write(a_type.Element(), item, a_type.Element())) items.push_back(std::move(*written));
  }
  return TagList(a_type, std::move(items), a_tagged);
}

// An array has no place for a tag, so a tagged list becomes an object such as {"$type": "...",
// "$values": [1, 2]}. ItemsOf takes it apart again.
Json Writer::TagList(const TypeInfo& a_type, std::vector<Json> a_items, bool a_tagged) const {
  Json list = Json::Array(std::move(a_items));
  if (!a_tagged) return list;
  return Json::Object({{std::string(c_tagName), Tag(a_type)}, {std::string(c_valuesName), std::move(list)}});
}

// The map hands out its entries through a callback that captures nothing, so the writer and the
// members travel in the Context. Keys become plain text, without a converter. An entry whose value
// is left out loses its key as well.
Json Writer::WriteMap(const TypeInfo& a_type, const void* a_address, bool a_tagged) {
  struct Context {
    Writer& writer;
    const TypeInfo& type;
    std::vector<JsonMember> members;
  } context{*this, a_type, {}};
  if (a_tagged) context.members.push_back({std::string(c_tagName), Tag(a_type)});
  a_type.Map().each(a_address, &context, [](void* a_context, const void* a_key, const void* a_value) {
    auto& [writer, type, members] = *static_cast<Context*>(a_context);
    if (auto written = writer.Write(type.Element(), a_value, type.Element())) {
      members.push_back({Value(type.Key(), a_key).ToText(), std::move(*written)});
    }
  });
  return Json::Object(std::move(context.members));
}

// Read fills memory that already exists, and ReadValue returns a new Value; they call each other.
// Read hands references and Any to ReadValue, because the tag may decide what is created, and
// ReadValue hands plain values back to Read with a temporary to fill.
class Reader {
 public:
  explicit Reader(const JsonOptions& a_options) : m_options(a_options) {}

  void Read(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonConverter* a_converter = nullptr);
  // a_isAsked: use the converter of the class that the tag names, if it has one.
  Ref<Object> ReadObject(const Json& a_json, const TypeInfo& a_declared, bool a_isAsked);

 private:
  Value ReadValue(const Json& a_json, const TypeInfo& a_declared, const JsonConverter* a_converter = nullptr);
  Value ReadAny(const Json& a_json);
  void ReadMembers(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonContract& a_contract);
  void ReadMember(const Json& a_json, const JsonContract::Entry& a_entry, void* a_address);
  void ReadList(const Json& a_json, const TypeInfo& a_type, void* a_address);
  void ReadMap(const Json& a_json, const TypeInfo& a_type, void* a_address);

  // Returns the type that the object's tag names, or null if it has none. Only the first member can be a tag.
  const TypeInfo* FindTagged(const Json& a_json) const;

  const JsonOptions& m_options;
};

// The texts stand in the order of Json::Kind and are picked by its number, so a new kind needs its
// text at the same place. As this never returns, callers may use an optional right after the
// check.
[[noreturn]] void ThrowMismatch(const Json& a_json, const TypeInfo& a_type) {
  static constexpr const char* c_kinds[] = {"null",   "true or false", "a whole number", "a fraction",
                                            "a text", "an array",      "an object"};
  throw JsonError(
      fmt::format("Expected {}, found {}", a_type.FullName(), c_kinds[static_cast<size_t>(a_json.GetKind())]));
}

bool HasTag(const Json& a_json) {
  return !a_json.Members().empty() && a_json.Members().front().name == c_tagName;
}

// The elements of a list, which is written as an array, or as an object with a tag and the array.
const Json& ItemsOf(const Json& a_json) {
  // The options are not consulted, so a tagged list of a known type can be read even with tags set
  // to None. Its tag is then simply passed over.
  return HasTag(a_json) ? a_json[c_valuesName] : a_json;
}

// a_type is named in errors and a_kind decides the form in memory; they differ for enumerations.
// Keys of maps also arrive here, as texts.
void ReadNumber(const Json& a_json, const TypeInfo& a_type, const TypeInfo& a_kind, void* a_address) {
  const std::optional<double> number = a_json.AsNumber();
  const bool isFraction = a_json.GetKind() == Json::Kind::Double;
  Value value;
  if (a_kind.IsInteger()) {
    const std::optional<int64_t> whole = a_json.AsInt64();
    uint64_t large;
    // Numbers above the range of int64_t get a second try as uint64_t. So 18446744073709551615 can
    // still fill an unsigned 64-bit field.
    if (!whole && !isFraction && TryParse(a_json.AsText().value_or(""), large)) {
      value = large;
    } else {
      // A fraction is accepted for an integer if nothing is lost: 3.0 is stored as 3, while 3.5 is
      // cut to 3, differs from it and is refused.
      if (!whole || (isFraction && std::trunc(*number) != *number)) ThrowMismatch(a_json, a_type);
      value = *whole;
    }
  } else {
    if (!number) ThrowMismatch(a_json, a_type);
    value = *number;
  }
  if (!value.StoreTo(a_kind, a_address)) throw JsonError("Number out of range for " + a_type.FullName());
}

// A text is tried as the name of a member first and as a number after that. Numbers are not
// compared with the members, so a value without a name is kept.
void ReadEnumeration(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  if (a_json.IsText()) {
    if (const EnumMember* member = a_type.FindMember(*a_json.AsText(), true)) {
      Value(member->value).StoreTo(a_type.Underlying(), a_address);
      return;
    }
  }
  ReadNumber(a_json, a_type, a_type.Underlying(), a_address);
}

void Reader::Read(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonConverter* a_converter) {
  switch (a_type.Kind()) {
    case TypeKind::Any:
      *static_cast<Value*>(a_address) = ReadValue(a_json, a_type, a_converter);
      return;
    case TypeKind::Reference: {
      // The mark is looked up on the declared class, because an unknown tag yields no class to
      // ask.
      const bool mayBeUnknown = JsonContract::Of(a_type.Element()).mayBeUnknown;
      try {
        if (!ReadValue(a_json, a_type.Element(), a_converter).StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
      } catch (const std::exception&) {
        // Any standard exception counts, also one from a converter or hook. StoreTo comes last in
        // the try block, so the reference has not been changed when reading fails. An error deep
        // inside passes through unmarked references up to the nearest marked one, which is the
        // part that gets lost.
        if (!mayBeUnknown) throw;
      }
      return;
    }
    case TypeKind::Optional:
      if (a_json.IsNull()) {
        a_type.Optional().reset(a_address);
      } else {
        Read(a_json, a_type.Element(), a_type.Optional().emplace(a_address), a_converter);
      }
      return;
    default:
      break;
  }

  const JsonContract& contract = JsonContract::Of(a_type);
  if (!a_converter) a_converter = FindConverter(contract, a_type, m_options);
  if (a_converter) {
    if (!a_converter->Read(a_json, a_type).StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
    return;
  }
  switch (a_type.Kind()) {
    case TypeKind::Bool: {
      const std::optional<bool> value = a_json.AsBool();
      if (!value) ThrowMismatch(a_json, a_type);
      *static_cast<bool*>(a_address) = *value;
      return;
    }
    case TypeKind::Text: {
      // Numbers and booleans are not refused here, only arrays and objects. A value for which
      // AsText gives nothing becomes an empty text.
      if (a_json.IsArray() || a_json.IsObject()) ThrowMismatch(a_json, a_type);
      *static_cast<std::string*>(a_address) = a_json.AsText().value_or("");
      return;
    }
    case TypeKind::Char: {
      const std::u16string units = ToUtf16(a_json.AsText().value_or(""));
      // The field holds one UTF-16 unit. An empty text has none, and a character such as U+1F600
      // needs two, so both are refused.
      if (units.size() != 1) ThrowMismatch(a_json, a_type);
      *static_cast<char16_t*>(a_address) = units[0];
      return;
    }
    case TypeKind::Date: {
      const std::optional<DateTime> date = a_json.AsDate();
      if (!date) ThrowMismatch(a_json, a_type);
      *static_cast<DateTime*>(a_address) = *date;
      return;
    }
    case TypeKind::Decimal:
    case TypeKind::Span:
      if (!a_type.Values().fromText(a_address, a_json.AsDigits().value_or(""))) ThrowMismatch(a_json, a_type);
      return;
    case TypeKind::Enumeration:
      return ReadEnumeration(a_json, a_type, a_address);
    case TypeKind::Structure:
      if (a_json.IsNull()) {  // reset to the default
        Value(a_type, Scratch(a_type).Get()).StoreTo(a_type, a_address);
        return;
      }
      return ReadMembers(a_json, a_type, a_address, contract);
    // The object exists already and is filled in place. Its class is fixed, so a tag is not looked
    // up.
    case TypeKind::Class:
      return ReadMembers(a_json, a_type, a_address, contract);
    case TypeKind::List:
      return ReadList(a_json, a_type, a_address);
    case TypeKind::Map:
      return ReadMap(a_json, a_type, a_address);
    default:
      return ReadNumber(a_json, a_type, a_type, a_address);
  }
}

const TypeInfo* Reader::FindTagged(const Json& a_json) const {
  // With tags set to None, a tag in the text has no say in the class; the declared type alone
  // decides.
  if (m_options.tags == JsonTypeTags::None || !HasTag(a_json)) return nullptr;
  const std::string tag = a_json[c_tagName].AsText().value_or("");
  // The class name ends at the first comma outside brackets.
  size_t comma = 0;
  // Generic names have commas of their own. In "List[a.B, game], core" the depth is 1 at the inner
  // comma, so the loop goes on and stops at index 15, after the bracket. The name is then
  // "List[a.B, game]" and the module "core".
  for (int depth = 0; comma < tag.size() && (depth > 0 || tag[comma] != ','); ++comma) {
    depth += tag[comma] == '[' ? 1 : tag[comma] == ']' ? -1 : 0;
  }
  const std::string_view name = std::string_view(tag).substr(0, comma);
  // Without a comma the search starts at the end of the tag and finds nothing: the module is empty
  // and the whole tag is the name.
  const size_t module = tag.find_first_not_of(", ", comma);
  const TypeInfo* type = m_options.findType ? m_options.findType(module == tag.npos ? "" : tag.substr(module), name)
                                            : Types::FindByFullName(name);
  // Any and Optional are never the type of a value. Reading one would look at the same tag again, endlessly.
  if (!type || type->Kind() == TypeKind::Any || type->Kind() == TypeKind::Optional) {
    throw JsonError("Unknown type: " + tag);
  }
  return type;
}

Value Reader::ReadValue(const Json& a_json, const TypeInfo& a_declared, const JsonConverter* a_converter) {
  // The converter of the declared type is asked before any tag is looked at, so it gets the JSON
  // with the tag still in it.
  if (!a_converter) a_converter = FindConverter(JsonContract::Of(a_declared), a_declared, m_options);
  if (a_converter) return a_converter->Read(a_json, a_declared);
  switch (a_declared.Kind()) {
    case TypeKind::Any:
      return ReadAny(a_json);
    case TypeKind::Class:
    case TypeKind::Interface:
      return a_json.IsNull() ? Value() : ReadObject(a_json, a_declared, true);
    default:
      break;
  }
  // Only kinds that Read handles by itself get here, so the two methods do not call each other
  // endlessly for the same value.
  Scratch value(a_declared);
  Read(a_json, a_declared, value.Get());
  return {a_declared, value.Get()};
}

Value Reader::ReadAny(const Json& a_json) {
  switch (a_json.GetKind()) {
    case Json::Kind::Null:
      return {};
    case Json::Kind::Bool:
      return *a_json.AsBool();
    case Json::Kind::Integer:
      // Integers that may be too long for int64_t go through ReadNumber as uint64_t. Those that do
      // not fit there either end in an error.
      if (a_json.HasManyDigits()) return FromJson<uint64_t>(a_json);
      return *a_json.AsInt64();
    case Json::Kind::Double:
      return *a_json.AsNumber();
    case Json::Kind::Text:
      return *a_json.AsText();
    case Json::Kind::Array: {
      std::vector<Value> items;
      for (const Json& item : a_json.Items()) items.push_back(ReadValue(item, TypeOf<Value>()));
      return items;
    }
    default:
      break;
  }
  const TypeInfo* type = FindTagged(a_json);
  // A tagged list or map also comes this way, and ReadList and ReadMap step over the tag. An
  // object without a usable tag is kept as Json, so its owner can still convert it once the type
  // is known.
  return type ? ReadValue(a_json, *type) : Value(a_json);
}

// JSON may only create data, no scene objects and no singletons (JsonCreation).
bool CanBeCreated(const TypeInfo& a_type) {
  // The nearest mark decides: that of the class itself, then those of its interfaces, then the
  // same for the base class. A class marked as allowed can therefore be created although its base
  // is not. An interface can only forbid; if it allows, the search goes on. Without a mark the
  // answer is yes.
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    for (const Ref<Mark>& mark : type->OwnMarks()) {
      if (auto* creation = As<JsonCreation>(mark.Get())) return creation->isAllowed;
    }
    for (const TypeInfo* interface : type->Interfaces()) {
      if (!CanBeCreated(*interface)) return false;
    }
  }
  return true;
}

Ref<Object> MakeFromText(const TypeInfo& a_type) {
  // The check comes before Create, so that not even the constructor of a forbidden class runs.
  Ref<Object> object = CanBeCreated(a_type) ? a_type.Create() : nullptr;
  if (!object) throw JsonError("Cannot be created from a text: " + a_type.FullName());
  return object;
}

Ref<Object> Reader::ReadObject(const Json& a_json, const TypeInfo& a_declared, bool a_isAsked) {
  const TypeInfo* type = FindTagged(a_json);
  if (!type) type = &a_declared;
  // Checked before a converter is asked or an object is made, so a tag cannot bring in a class
  // that the variable could not hold.
  if (!type->Fits(a_declared))
    throw JsonError(fmt::format("{} is not of type {}", type->FullName(), a_declared.FullName()));
  // If the type is the declared one, ReadValue has already looked for a converter. a_isAsked is
  // false when a converter calls through JsonRecords::ReadObject; asking again would lead back to
  // it endlessly.
  if (a_isAsked && type != &a_declared) {
    const JsonConverter* converter = FindConverter(JsonContract::Of(*type), *type, m_options);
    if (converter) return converter->Read(a_json, *type).GetObject();
  }
  Ref<Object> object = MakeFromText(*type);
  ReadMembers(a_json, *type, object.Get(), JsonContract::Of(*type));
  return object;
}

void Reader::ReadMembers(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonContract& a_contract) {
  // A structure is no Object, so it gets null here. The cast to ObjectList then also gives null,
  // and the structure is read by its members.
  Object* object = a_type.IsClass() ? static_cast<Object*>(a_address) : nullptr;
  if (auto* list = a_contract.isObjectForm ? nullptr : dynamic_cast<ObjectList*>(object)) {
    const Json& items = ItemsOf(a_json);
    if (!items.IsArray()) ThrowMismatch(a_json, a_type);
    // The elements are added after those the list already holds, whereas ReadList clears first.
    // They are read as Any, so an object becomes an instance of its class only if it has a tag
    // that is followed.
    for (const Json& item : items.Items()) list->Add(ReadValue(item, TypeOf<Value>()));
  } else {
    if (!a_json.IsObject()) ThrowMismatch(a_json, a_type);
    // Members are applied in the order of the document, not of the fields. A setter cannot count
    // on other fields being set yet; that is what the hooks after the loop are for. They do not
    // run if a member throws.
    for (const auto& [name, value] : a_json.Members()) {
      const auto entry = a_contract.read.find(name);
      if (entry != a_contract.read.end()) ReadMember(value, entry->second, a_address);
    }
  }
  for (const MethodInfo* hook : a_contract.afterRead) hook->Call(object);
}

void Reader::ReadMember(const Json& a_json, const JsonContract::Entry& a_entry, void* a_address) {
  const FieldInfo& field = *a_entry.field;
  // The member is dropped unread, so even a value of the wrong kind causes no error.
  if (field.IsReadOnly()) return;
  try {
    if (void* value = field.Address(a_address)) {
      Read(a_json, field.Stored(), value, a_entry.converter);
      // Writing straight into the memory goes past any setter, so the field is told afterwards.
      // The other branch passes a finished value to Set instead.
      field.NotifyWritten(a_address);
    } else if (!field.Set(a_address, ReadValue(a_json, field.Type(), a_entry.converter))) {
      ThrowMismatch(a_json, field.Type());
    }
  } catch (const JsonError& error) {
    // Each level puts its name in front, so the message becomes a path such as "player: items:
    // Expected ...". Other exceptions pass through without one.
    throw JsonError(fmt::format("{}: {}", field.JsonName(), error.what()));
  }
}

void Reader::ReadList(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  const ListOperations& list = a_type.List();
  const Json& items = ItemsOf(a_json);
  if (!items.IsArray() && !items.IsNull()) ThrowMismatch(a_json, a_type);
  if (list.append) {
    list.clear(a_address);
    // Each new element is filled before the next one is appended, since appending may move the
    // elements and make the earlier address invalid.
    for (const Json& item : items.Items()) Read(item, a_type.Element(), list.append(a_address));
    return;
  }
  // Without append the size is fixed. Three elements for an array of two are refused before any is
  // stored; fewer leave the rest as they were, and null changes nothing.
  if (items.Items().size() > list.count(a_address)) throw JsonError("Too many elements for " + a_type.FullName());
  for (size_t i = 0; i < items.Items().size(); ++i) Read(items[i], a_type.Element(), list.at(a_address, i));
}

void Reader::ReadMap(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  if (!a_json.IsObject() && !a_json.IsNull()) ThrowMismatch(a_json, a_type);
  // Entries from before do not survive, and null leaves the map empty.
  a_type.Map().clear(a_address);
  const TypeInfo& keyType = a_type.Key();
  // A structure as a key is read from its plain text, even if it has a converter.
  const auto fromText = keyType.Kind() == TypeKind::Structure ? keyType.Values().fromText : nullptr;
  for (const auto& [name, value] : a_json.Members().subspan(HasTag(a_json) ? 1 : 0)) {
    Scratch key(keyType);
    if (!fromText) {
      // The name is read like any JSON text, so "12" can become a number and an enumeration can be
      // given by name.
      Read(name, keyType, key.Get());
    } else if (!fromText(key.Get(), name)) {
      ThrowMismatch(name, keyType);
    }
    Read(value, a_type.Element(), a_type.Map().at(a_address, key.Get()));
  }
}

}  // namespace

Json JsonRecords::Write(const TypeInfo& a_type, const void* a_address, const JsonOptions& a_options,
                        const TypeInfo* a_declared) {
  const TypeInfo* declared = a_declared ? a_declared : &a_type;
  // Without a declared type, a reference is compared with the object's own class. Otherwise a
  // Derived in a Ref<Base> would get a tag at the outermost level.
  if (!a_declared && a_type.Kind() == TypeKind::Reference) {
    const Object* object = a_type.Reference().get(a_address);
    if (object) declared = &object->Type();
  }
  // The outermost value can be left out too, if a converter asks for an object that is already
  // being written. It then becomes null.
  return Writer(a_options).Write(a_type, a_address, *declared).value_or(Json());
}

Json JsonRecords::WriteObject(const Object& a_object, const JsonOptions& a_options) {
  // The cast is needed because hooks take an object they may change. As the declared class is the
  // object's own, the outermost tag appears only with Everywhere.
  return Writer(a_options).WriteOpened(const_cast<Object*>(&a_object), a_object.Type()).value_or(Json());
}

Ref<Object> JsonRecords::ReadObject(const Json& a_json, const TypeInfo& a_declared, const JsonOptions& a_options) {
  return Reader(a_options).ReadObject(a_json, a_declared, false);
}

void JsonRecords::Read(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonOptions& a_options) {
  Reader(a_options).Read(a_json, a_type, a_address);
}

}  // namespace qorv
