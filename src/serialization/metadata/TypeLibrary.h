// A library of types without code: TypeWriter builds and saves it, Read gives it back. A type can be changed until it
// is completed. Mistakes throw LibraryError.
//
// The file holds a mark with the format's version, the library's name, its types in the order of their making, and a
// checksum of all that. The same types made in the same order give the same bytes.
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

// A number, switch or text, with the type that it has in the program.
struct LibraryValue {
  std::string type;
  std::string text;  // gives the same number again

  static LibraryValue Of(const ReflectedValue& a_value);
};

// One use of a mark.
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

// Takes no arguments and does nothing.
struct LibraryConstructor {
  uint32_t flags = 0;  // FieldFlags
  uint32_t callingConvention = 0;
};

struct LibraryType {
  enum class Kind : uint32_t {
    Outside,      // of another library; the name is the full one
    Class,        // also a structure, an interface, or an enumeration inside another type
    Enumeration,  // on its own
    Parameter,    // of a generic definition
    Instance,     // made from a generic definition
    Array,
  };

  Kind kind = Kind::Outside;
  std::string name;                     // within the enclosing type
  std::string library;                  // that an outside type belongs to
  uint32_t flags = 0;                   // TypeFlags
  LibraryType* enclosing = nullptr;     // for a parameter its definition
  LibraryType* parent = nullptr;        // for an instance its definition, for an array its element
  std::vector<LibraryType*> arguments;  // of a definition its parameters
  std::vector<LibraryType*> interfaces;
  std::deque<LibraryField> fields;  // a deque, since templates point to them
  std::deque<LibraryConstructor> constructors;
  std::vector<LibraryAttribute> attributes;
  uint32_t number = 0;  // its place in the library, from 1
  bool isComplete = false;

  std::string FullName() const;
  const LibraryField* FindField(std::string_view a_name) const;
  // A class that can still be changed.
  bool IsOpenClass() const { return kind == Kind::Class && !isComplete; }

  void SetParent(LibraryType* a_parent);  // or none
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
  // A type of this library by its full name, or one of another that it refers to.
  const LibraryType* Find(std::string_view a_fullName) const;

  LibraryType& Refer(const ReflectedType& a_type);
  LibraryType& DefineType(std::string a_name, uint32_t a_flags, LibraryType* a_enclosing = nullptr);
  LibraryType& DefineEnum(std::string a_name, uint32_t a_visibility);
  LibraryType& DefineParameter(LibraryType& a_definition, std::string a_name);
  LibraryType& Instantiate(LibraryType& a_definition, std::vector<LibraryType*> a_arguments);
  LibraryType& MakeArray(LibraryType& a_element);

  // Replaces the file. Throws when one of the defined types is not complete.
  void Save(const std::string& a_path);
  // From the bytes of a file. Throws when it is damaged or of another kind.
  static std::unique_ptr<TypeLibrary> Read(std::string_view a_bytes);

 private:
  LibraryType& Make(LibraryType::Kind a_kind, std::string a_name);
  LibraryType& MakeNamed(LibraryType::Kind a_kind, std::string a_name, LibraryType* a_enclosing);

  std::deque<LibraryType> m_types;
  std::unordered_map<std::string, LibraryType*> m_byName;
};

}  // namespace qorv::MetadataGen
