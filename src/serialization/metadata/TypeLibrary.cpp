#include "serialization/metadata/TypeLibrary.h"

#include <fmt/core.h>

#include <algorithm>

#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/text/ByteText.h"
#include "foundation/types/TypeInfo.h"
#include "serialization/metadata/TypeTemplate.h"

namespace qorv::MetadataGen {

LibraryValue LibraryValue::Of(const ReflectedValue& a_value) {
  const Value& value = a_value.value;
  const std::string type = TypeTemplate::GetFullName(*a_value.type);
  switch (value.Type().Kind()) {
    case TypeKind::Float:
      return {type, fmt::format("{}", *value.Get<float>())};
    case TypeKind::Double:
      return {type, fmt::format("{}", *value.Get<double>())};
    case TypeKind::Char:
      return {type, fmt::format("{}", uint32_t(*value.Get<char16_t>()))};
    case TypeKind::Bool:
    case TypeKind::Text:
    case TypeKind::Decimal:
      return {type, value.ToText()};
    default:
      break;
  }
  if (!value.Type().IsInteger()) throw LibraryError("A " + type + " cannot be written as a value.");
  return {type, value.ToText()};
}

std::string LibraryType::FullName() const {
  switch (kind) {
    case Kind::Parameter:
      return name;
    case Kind::Array:
      return parent->FullName() + "[]";
    case Kind::Instance: {
      std::string text;
      for (const LibraryType* argument : arguments) text += (text.empty() ? "<" : ", ") + argument->FullName();
      return parent->FullName() + text + ">";
    }
    default:
      return enclosing ? enclosing->FullName() + "." + name : name;
  }
}

const LibraryField* LibraryType::FindField(std::string_view a_name) const {
  const auto found = std::ranges::find(fields, a_name, &LibraryField::name);
  return found == fields.end() ? nullptr : &*found;
}

void LibraryType::CheckOpen() const {
  if (isComplete) throw LibraryError(FullName() + " is complete.");
}

void LibraryType::SetParent(LibraryType* a_parent) {
  CheckOpen();
  for (const LibraryType* type = a_parent; type; type = type->parent) {
    if (type == this) throw LibraryError(FullName() + " would derive from itself.");
  }
  parent = a_parent;
}

LibraryField& LibraryType::DefineField(std::string a_name, LibraryType& a_type, uint32_t a_flags) {
  CheckOpen();
  return fields.emplace_back(LibraryField{std::move(a_name), &a_type, a_flags, std::nullopt, {}});
}

void LibraryType::Complete() {
  CheckOpen();
  if (parent && (parent->flags & (TypeFlags::Interface | TypeFlags::Sealed))) {
    throw LibraryError(FullName() + " cannot derive from " + parent->FullName() + ".");
  }
  isComplete = true;
}

const LibraryType* TypeLibrary::Find(std::string_view a_fullName) const {
  const auto found = m_byName.find(std::string(a_fullName));
  return found == m_byName.end() ? nullptr : found->second;
}

LibraryType& TypeLibrary::Make(LibraryType::Kind a_kind, std::string a_name) {
  LibraryType& type = m_types.emplace_back();
  type.kind = a_kind;
  type.name = std::move(a_name);
  type.number = static_cast<uint32_t>(m_types.size());
  return type;
}

LibraryType& TypeLibrary::MakeNamed(LibraryType::Kind a_kind, std::string a_name, LibraryType* a_enclosing) {
  std::string fullName = a_enclosing ? a_enclosing->FullName() + "." + a_name : a_name;
  const auto [place, isNew] = m_byName.try_emplace(std::move(fullName));
  if (!isNew) throw LibraryError("There are two types called " + place->first + ".");
  LibraryType& type = Make(a_kind, std::move(a_name));
  type.enclosing = a_enclosing;
  place->second = &type;
  return type;
}

LibraryType& TypeLibrary::Refer(const ReflectedType& a_type) {
  if (const auto known = m_byName.find(a_type.fullName); known != m_byName.end()) return *known->second;
  LibraryType& type = MakeNamed(LibraryType::Kind::Outside, a_type.fullName, nullptr);
  type.library = a_type.module;
  type.flags = a_type.flags;
  return type;
}

LibraryType& TypeLibrary::DefineType(std::string a_name, uint32_t a_flags, LibraryType* a_enclosing) {
  LibraryType& type = MakeNamed(LibraryType::Kind::Class, std::move(a_name), a_enclosing);
  type.flags = a_flags;
  return type;
}

LibraryType& TypeLibrary::DefineEnum(std::string a_name, uint32_t a_visibility) {
  LibraryType& type = MakeNamed(LibraryType::Kind::Enumeration, std::move(a_name), nullptr);
  type.flags = a_visibility | TypeFlags::Sealed;
  type.parent = &Refer(ReflectEnumerationBase());
  return type;
}

LibraryType& TypeLibrary::DefineParameter(LibraryType& a_definition, std::string a_name) {
  LibraryType& type = Make(LibraryType::Kind::Parameter, std::move(a_name));
  type.enclosing = &a_definition;
  a_definition.arguments.push_back(&type);
  return type;
}

LibraryType& TypeLibrary::Instantiate(LibraryType& a_definition, std::vector<LibraryType*> a_arguments) {
  if (a_definition.kind == LibraryType::Kind::Class && a_definition.arguments.size() != a_arguments.size()) {
    throw LibraryError(fmt::format("{} takes {} arguments, not {}.", a_definition.FullName(),
                                   a_definition.arguments.size(), a_arguments.size()));
  }
  LibraryType& type = Make(LibraryType::Kind::Instance, "");
  type.parent = &a_definition;
  type.arguments = std::move(a_arguments);
  return type;
}

LibraryType& TypeLibrary::MakeArray(LibraryType& a_element) {
  LibraryType& type = Make(LibraryType::Kind::Array, "");
  type.parent = &a_element;
  return type;
}

// The functions Exchange define the file format for both writing and reading. Integers are four bytes, little-endian.
// Texts and lists begin with their length, and types are stored by their number.
namespace {

constexpr std::string_view c_mark = "QVTYPES\1";

template <class Stream>
void Exchange(Stream& a_stream, LibraryValue& a_value) {
  a_stream(a_value.type, a_value.text);
}
template <class Stream>
void Exchange(Stream& a_stream, std::pair<std::string, LibraryValue>& a_field) {
  a_stream(a_field.first, a_field.second);
}
template <class Stream>
void Exchange(Stream& a_stream, LibraryAttribute& a_attribute) {
  a_stream(a_attribute.type, a_attribute.arguments, a_attribute.fields);
}
template <class Stream>
void Exchange(Stream& a_stream, LibraryField& a_field) {
  a_stream(a_field.name, a_field.type, a_field.flags, a_field.constant, a_field.attributes);
}
template <class Stream>
void Exchange(Stream& a_stream, LibraryConstructor& a_constructor) {
  a_stream(a_constructor.flags, a_constructor.callingConvention);
}
template <class Stream>
void Exchange(Stream& a_stream, LibraryType& a_type) {
  a_stream(a_type.kind, a_type.name, a_type.library, a_type.flags, a_type.enclosing, a_type.parent, a_type.arguments,
           a_type.interfaces, a_type.fields, a_type.constructors, a_type.attributes);
}

template <class T>
concept Listing = requires(T& a_list) { a_list.emplace_back(); };

struct Saving : ByteWriter {
  template <class... T>
  void operator()(T&... a_values) {
    (Put(a_values), ...);
  }

  void Put(uint32_t& a_number) { Number(a_number); }
  void Put(LibraryType::Kind& a_kind) { Number(static_cast<uint32_t>(a_kind)); }
  void Put(LibraryType*& a_type) { Number(a_type ? a_type->number : 0); }
  void Put(std::string& a_text) {
    Number(a_text.size());
    bytes += a_text;
  }
  void Put(std::optional<LibraryValue>& a_value) {
    Number(a_value.has_value());
    if (a_value) Put(*a_value);
  }
  template <Listing T>
  void Put(T& a_list) {
    Number(a_list.size());
    for (auto& item : a_list) Put(item);
  }
  template <class T>
  void Put(T& a_record) {
    Exchange(*this, a_record);
  }
};

struct Loading : ByteReader<LibraryError> {
  Loading(std::string_view a_bytes, std::deque<LibraryType>& a_types) : ByteReader(a_bytes), types(a_types) {}

  template <class... T>
  void operator()(T&... a_values) {
    (Get(a_values), ...);
  }

  // Every item takes at least one byte. This check keeps a damaged length from allocating much more than the size of
  // the file.
  uint32_t Length() {
    const uint32_t length = Number();
    if (length > rest.size()) throw LibraryError("unexpected end of the file");
    return length;
  }

  void Get(uint32_t& a_number) { a_number = Number(); }
  void Get(LibraryType::Kind& a_kind) {
    a_kind = static_cast<LibraryType::Kind>(Number());
    if (a_kind > LibraryType::Kind::Array) throw LibraryError("The type library has a type of an unknown kind.");
  }
  void Get(LibraryType*& a_type) {
    const uint32_t number = Number();
    if (number > types.size()) throw LibraryError("The type library refers to a type that it does not have.");
    a_type = number == 0 ? nullptr : &types[number - 1];
  }
  void Get(std::string& a_text) { a_text = Take(Length()); }
  void Get(std::optional<LibraryValue>& a_value) {
    if (Number() != 0) Get(a_value.emplace());
  }
  template <Listing T>
  void Get(T& a_list) {
    for (uint32_t left = Length(); left > 0; --left) Get(a_list.emplace_back());
  }
  template <class T>
  void Get(T& a_record) {
    Exchange(*this, a_record);
  }

  std::deque<LibraryType>& types;
};

// Checks a library from a file, so that iterating over its types always ends and never finds null.
void CheckRead(const std::deque<LibraryType>& a_types) {
  const auto check = [](bool a_isSound) {
    if (!a_isSound) throw LibraryError("The type library is inconsistent.");
  };
  constexpr size_t c_longestName = 2000;
  std::vector<size_t> lengths(a_types.size() + 1);  // lengths of the full names, which are limited
  // For each type, the number of the type whose chain of bases last included it; finds cycles.
  std::vector<uint32_t> walks(a_types.size() + 1);
  for (const LibraryType& type : a_types) {
    const auto isEarlier = [&](const LibraryType* a_other) { return a_other && a_other->number < type.number; };
    check(!type.enclosing || (isEarlier(type.enclosing) && type.enclosing->kind == LibraryType::Kind::Class));
    const bool isMade = type.kind == LibraryType::Kind::Instance || type.kind == LibraryType::Kind::Array;
    if (isMade) {
      check(isEarlier(type.parent) && std::ranges::all_of(type.arguments, isEarlier));
    }
    size_t& length = lengths[type.number];
    length = type.name.size() + 2;
    if (isMade) {
      length += lengths[type.parent->number];
      for (const LibraryType* argument : type.arguments) length += lengths[argument->number];
    } else if (type.enclosing && type.kind != LibraryType::Kind::Parameter) {
      length += lengths[type.enclosing->number];
    }
    check(length <= c_longestName);

    const LibraryType* walked = &type;
    for (; walked && walks[walked->number] == 0; walked = walked->parent) walks[walked->number] = type.number;
    check(!walked || walks[walked->number] != type.number);

    const auto checkAttributes = [&](const std::vector<LibraryAttribute>& a_attributes) {
      for (const LibraryAttribute& attribute : a_attributes) check(attribute.type);
    };
    check(std::ranges::find(type.arguments, nullptr) == type.arguments.end());
    check(std::ranges::find(type.interfaces, nullptr) == type.interfaces.end());
    checkAttributes(type.attributes);
    for (const LibraryField& field : type.fields) {
      check(field.type);
      checkAttributes(field.attributes);
    }
  }
}

}  // namespace

void TypeLibrary::Save(const std::string& a_path) {
  Saving saving;
  saving.bytes = c_mark;
  std::string ownName = name;
  saving.Put(ownName);
  saving.Number(m_types.size());
  for (LibraryType& type : m_types) {
    const bool isDefined = type.kind == LibraryType::Kind::Class || type.kind == LibraryType::Kind::Enumeration;
    if (isDefined && !type.isComplete) throw LibraryError(type.FullName() + " is not complete.");
    saving.Put(type);
  }
  saving.Number(Cipher::Crc32(saving.bytes));
  Files::Replace(a_path, saving.bytes);
}

std::unique_ptr<TypeLibrary> TypeLibrary::Read(std::string_view a_bytes) {
  const std::string_view checked = a_bytes.substr(0, a_bytes.size() - std::min<size_t>(a_bytes.size(), 4));
  std::deque<LibraryType> types;
  Loading end(a_bytes.substr(checked.size()), types);
  if (!checked.starts_with(c_mark) || end.Number() != Cipher::Crc32(checked)) {
    throw LibraryError("Not a type library, or a damaged one.");
  }

  Loading loading(checked.substr(c_mark.size()), types);
  std::string name;
  loading.Get(name);
  constexpr size_t c_smallestType = 11 * sizeof(uint32_t);
  const uint32_t count = loading.Number();
  if (count > loading.rest.size() / c_smallestType) throw LibraryError("unexpected end of the file");
  types.resize(count);
  for (uint32_t number = 0; LibraryType & type : types) type.number = ++number;
  for (LibraryType& type : types) {
    loading.Get(type);
    type.isComplete = true;
  }
  if (!loading.rest.empty()) throw LibraryError("Unexpected data after the last type of the library.");
  CheckRead(types);

  auto library = std::make_unique<TypeLibrary>(name);
  library->m_types = std::move(types);
  for (LibraryType& type : library->m_types) {
    if (type.kind <= LibraryType::Kind::Enumeration) library->m_byName.emplace(type.FullName(), &type);
  }
  return library;
}

}  // namespace qorv::MetadataGen
