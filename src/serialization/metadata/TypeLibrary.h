// A library of types without code. TypeWriter builds and saves it; Read loads it from a file. A type can be changed
// until Complete() is called. Errors throw LibraryError.
//
// The file has a header with the format's version, the name of the library, its types in the order of their creation,
// and a checksum. The same types in the same order give an identical file.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace qorv::MetadataGen {

struct LibraryType;
struct ReflectedType;
struct ReflectedValue;

struct LibraryError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A number, bool or text with the name of its type.
struct LibraryValue {
  std::string type;
  std::string text;  // can be converted back to the same number

  static LibraryValue Of(const ReflectedValue& a_value);
};

// A mark on a type or member.
struct LibraryAttribute {
  LibraryType* type = nullptr;
  std::vector<LibraryValue> arguments;
  std::vector<std::pair<std::string, LibraryValue>> fields;
};

struct LibraryField {
  std::string name;
  LibraryType* type = nullptr;
  uint32_t flags = 0;  // FieldFlags
  std::optional<LibraryValue> constant;
  std::vector<LibraryAttribute> attributes;
};

// A constructor without arguments and code.
struct LibraryConstructor {
  uint32_t flags = 0;  // FieldFlags
  uint32_t callingConvention = 0;
};

struct LibraryType {
  enum class Kind : uint32_t {
    Outside,      // a type of another library; name is its full name
    Class,        // includes structures, interfaces, and nested enumerations
    Enumeration,  // an enumeration that is not nested
    Parameter,    // a parameter of a generic definition
    Instance,     // a type made from a generic definition
    Array,
  };

  Kind kind = Kind::Outside;
  std::string name;                     // without the name of the enclosing type
  std::string library;                  // the library of an Outside type
  uint32_t flags = 0;                   // TypeFlags
  LibraryType* enclosing = nullptr;     // for a parameter, its definition
  LibraryType* parent = nullptr;        // for an instance, its definition; for an array, its element type
  std::vector<LibraryType*> arguments;  // for a definition, its parameters
  std::vector<LibraryType*> interfaces;
  std::deque<LibraryField> fields;  // a deque, because MemberTemplate::DynamicInfo points to the elements
  std::deque<LibraryConstructor> constructors;
  std::vector<LibraryAttribute> attributes;
  uint32_t number = 0;  // position in the library, from 1
  bool isComplete = false;

  std::string FullName() const;
  const LibraryField* FindField(std::string_view a_name) const;
  // True for a class that can still be changed.
  bool IsOpenClass() const { return kind == Kind::Class && !isComplete; }

  void SetParent(LibraryType* a_parent);  // may be null
  LibraryField& DefineField(std::string a_name, LibraryType& a_type, uint32_t a_flags);
  void Complete();

 private:
  void CheckOpen() const;
};

class TypeLibrary {
 public:
  explicit TypeLibrary(std::string a_name) : name(std::move(a_name)) {}
  TypeLibrary(const TypeLibrary&) = delete;
  TypeLibrary& operator=(const TypeLibrary&) = delete;

  const std::string name;

  const std::deque<LibraryType>& Types() const { return m_types; }
  // Finds a type of this library, or a type of another library that it refers to. Returns null if there is none.
  const LibraryType* Find(std::string_view a_fullName) const;

  LibraryType& Refer(const ReflectedType& a_type);
  LibraryType& DefineType(std::string a_name, uint32_t a_flags, LibraryType* a_enclosing = nullptr);
  LibraryType& DefineEnum(std::string a_name, uint32_t a_visibility);
  LibraryType& DefineParameter(LibraryType& a_definition, std::string a_name);
  LibraryType& Instantiate(LibraryType& a_definition, std::vector<LibraryType*> a_arguments);
  LibraryType& MakeArray(LibraryType& a_element);

  // Replaces the file. Throws LibraryError if a type of this library is not complete.
  void Save(const std::string& a_path);
  // Throws LibraryError if the data is damaged or is not a type library.
  static std::unique_ptr<TypeLibrary> Read(std::string_view a_bytes);

 private:
  LibraryType& Make(LibraryType::Kind a_kind, std::string a_name);
  LibraryType& MakeNamed(LibraryType::Kind a_kind, std::string a_name, LibraryType* a_enclosing);

  std::deque<LibraryType> m_types;
  std::unordered_map<std::string, LibraryType*> m_byName;
};

}  // namespace qorv::MetadataGen
